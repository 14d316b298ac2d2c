#include "app/game/mainCity/CityPicture.h"

namespace game {

constexpr double sideOffset = 80; // seen only while the picture is pulled beyond its edge

void CityPicture::showIn(Node &view)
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
	map_->setContainerScale(scale);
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

} // namespace game
