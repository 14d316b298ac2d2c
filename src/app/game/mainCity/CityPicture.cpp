#include "app/game/mainCity/CityPicture.h"

#include "app/common/ConfigManager.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"

namespace game {

constexpr double depthBefore = 44; // of the place before a house, where people go behind those who stand nearer

static Point pointOf(const Value &pair)
{
	return {pair.at(1).toReal(), pair.at(2).toReal()};
}

CityPicture::CityPicture(Node &layout) : baseView(layout)
{
	addBuildings(layout, layout.getName());
}

void CityPicture::addBuildings(Node &land, std::string_view name)
{
	Ref<Node> ground = land.find("nodeBuild");
	if (!ground) // a damaged layout: the menus still lead everywhere
		return;
	for (auto [buildName, row] : gConfig->getClientTable("city_build").entries()) {
		const Value &place = row[name];
		if (!place)
			continue;
		Ref<Node> build = loadLayout("cityBuild");
		Point at = pointOf(place["at"]);
		if (place["size"])
			build->setContentSize(pointOf(place["size"]).x, pointOf(place["size"]).y);
		build->setPosition(at);
		auto picture = childOf<ScenerySprite>(*build, "picture");
		picture->setPicture(place["picture"].toText());
		Size size = build->getContentSize();
		picture->setPosition(place["pictureAt"] ? pointOf(place["pictureAt"]) : Point{size.width / 2, size.height / 2});
		auto sign = build->find("frameBuildName");
		sign->setPosition(sign->getPosition() - Point{0, place["signLower"].toReal()});
		if (place["bubble"])
			if (Ref<Node> bubble = loadLayout(place["bubble"].toText())) {
				bubble->setPosition(build->getContentSize().width / 2, build->getContentSize().height + 34);
				build->addChild(bubble, 0, place["bubble"].toText());
			}
		ground->addChild(build, static_cast<int>(-at.y - depthBefore), buildName.toText());
	}
}

void CityPicture::showIn(Node &view, double sideOffset)
{
	map_ = view.as<ScrollMap>();
	map_->setMap(Ref<Node>(&node), {sideOffset, 0});
	map_->setScrollVertical(false);
	map_->setScrollScale(false);
	map_->setTouchEnabled(true);
	fit();
}

void CityPicture::fit()
{
	if (!map_)
		return;
	double scale = map_->node.getContentSize().height / node.getContentSize().height;
	map_->setMinScale(scale);
	map_->setMaxScale(scale);
	map_->zoomTo(scale);
}

void CityPicture::focusOn(std::string_view nodeName, bool isAnimation, std::function<void()> callback)
{
	Ref<Node> target = node.find(nodeName);
	if (!target || !map_)
		return;
	Size size = target->getContentSize();
	map_->scrollTo(map_->contentContainer->toNode(target->toWorld({size.width / 2, size.height / 2})), map_->getContainerScale(),
				   isAnimation, std::move(callback));
}

Point CityPicture::getMiddle() const
{
	Size view = map_->node.getContentSize();
	return map_->contentContainer->toNode(map_->node.toWorld({view.width / 2, view.height / 2}));
}

void CityPicture::setMiddle(Point place)
{
	map_->scrollTo(place, map_->getContainerScale());
}

} // namespace game
