#include "app/game/mainCity/MainCity.h"

#include "app/game/mainCity/CityBuild.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"

namespace game {


constexpr double sideOffset = 80; // seen only while the picture is pulled beyond its edge

MainCity::MainCity(Node &layout) : baseView(layout)
{
	for (const Ref<Node> &build : nodeBuild->getChildren())
		if (build->find("frameBuildName"))
			build->as<CityBuild>()->onEnterBuild = [this](CityBuild &one) { currentSelectBuild = one.node.getName(); };
	initWaterfallVideo();
	initWaterfallShader();
	initWater();
	initCloud();
	initBoats();
	initBirds();
	initSmoke();
	initMills();
	initFlags();
	initWalkers();
}

void MainCity::paintAhead()
{
	Ref<Node> city = loadLayout("mainCity");
	if (!city)
		return;
	std::vector<std::pair<double, std::string>> pictures; // what is seen first comes first
	double middle = city->getContentSize().width / 2;
	std::function<void(Node &)> collect = [&](Node &of) {
		if (auto scenery = dynamic_cast<ScenerySprite *>(&of))
			pictures.emplace_back(std::abs(scenery->toWorld({scenery->getContentSize().width / 2, 0}).x - middle), scenery->getPicture());
		for (auto &child : of.getChildren())
			collect(*child);
	};
	collect(*city);
	std::stable_sort(pictures.begin(), pictures.end(), [](auto &one, auto &other) { return one.first < other.first; });
	std::vector<std::string> names;
	for (auto &[distance, name] : pictures)
		names.push_back(name);
	director().pictures().scenery().paintAhead(names);
}

void MainCity::showIn(Node &view)
{
	map_ = view.as<ScrollMap>();
	map_->setMap(Ref<Node>(&node), {sideOffset, 0});
	map_->setScrollVertical(false);
	map_->setScrollScale(false);
	map_->setTouchEnabled(true);
	fit();
}

void MainCity::fit()
{
	if (!map_)
		return;
	double scale = map_->node.getContentSize().height / node.getContentSize().height;
	map_->setMinScale(scale);
	map_->setMaxScale(scale);
	map_->setContainerScale(scale);
}

void MainCity::focusOn(std::string_view nodeName, bool isAnimation, std::function<void()> callback)
{
	Ref<Node> target = node.find(nodeName);
	if (!target || !map_)
		return;
	Size size = target->getContentSize();
	map_->scrollTo(map_->contentContainer->toNode(target->toWorld({size.width / 2, size.height / 2})), map_->getContainerScale(),
				   isAnimation, std::move(callback));
}

} // namespace game
