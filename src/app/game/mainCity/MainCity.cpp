#include "app/game/mainCity/MainCity.h"

#include "app/game/mainCity/CityBuild.h"

namespace game {

using namespace engine;

constexpr double sideOffset = 80; // seen only while the picture is pulled beyond its edge

MainCity::MainCity(Node &layout) : baseView(layout)
{
	for (const Ref<Node> &build : child("nodeBuild")->getChildren())
		if (build->find("frameBuildName"))
			build->as<CityBuild>()->onEnterBuild = [this](CityBuild &one) { currentSelectBuild = one.node.getName(); };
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
	double scale = map_->node.getContentSize().height / node.getContentSize().height;
	map_->setMinScale(scale);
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
