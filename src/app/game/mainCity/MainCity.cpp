#include "app/game/mainCity/MainCity.h"

#include "app/game/mainCity/CityBuild.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"

namespace game {

MainCity::MainCity(Node &layout) : CityPicture(layout)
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
	director().pictures().scenery().paintAhead(getPictures());
}

std::vector<std::string> MainCity::getPictures()
{
	Ref<Node> city = loadLayout("mainCity");
	if (!city)
		return {};
	addBuildings(*city, "mainCity");
	std::vector<std::pair<double, std::string>> pictures; // what is seen first comes first
	double middle = city->getContentSize().width / 2;
	std::function<void(Node &)> collect = [&](Node &of) {
		if (auto scenery = dynamic_cast<ScenerySprite *>(&of))
			pictures.emplace_back(std::abs(scenery->toWorld({scenery->getContentSize().width / 2, 0}).x - middle),
								  scenery->getPicture());
		for (auto &child : of.getChildren())
			collect(*child);
	};
	collect(*city);
	std::stable_sort(pictures.begin(), pictures.end(), [](auto &one, auto &other) { return one.first < other.first; });
	std::vector<std::string> names;
	for (auto &[distance, name] : pictures)
		names.push_back(name);
	return names;
}

} // namespace game
