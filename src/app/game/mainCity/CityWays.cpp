#include "app/game/mainCity/CityWays.h"

#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/mainCity/MainCity.h"
#include "app/game/mainCity/MainCityView.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"

#include <algorithm>
#include <cmath>

namespace game {

constexpr const char *movedSetting = "Game:MainCityView:IsMoved-bool";
constexpr double arrowSway = 10;

void CityWays::showOn(const MainCityView &screen)
{
	auto &houses = screen.mainCity->child("nodeBuild")->getChildren();
	node.setVisible(!houses.empty() && !ZadaDConfigGet(movedSetting, {.byUID = true}).toBool());
	if (!node.isVisible())
		return;
	screen_ = &screen;
	auto byPlace = [](const Ref<Node> &a, const Ref<Node> &b) { return a->getPositionX() < b->getPositionX(); };
	auto [first, last] = std::ranges::minmax(houses, byPlace);
	ways_ = {{child<Button>("wayLeft"), first, -1}, {child<Button>("wayRight"), last, 1}};
	for (const Way &way : ways_)
		way.arrow->setClickCallback([this, &way] { lead(way); });
	node.schedule([this](double passed) { follow(passed); });
}

void CityWays::lead(const Way &way)
{
	leadsFor_ = 1;
	screen_->mainCity->focusOn(way.end->getName(), true);
}

void CityWays::follow(double passed)
{
	node.setVisible(!gGameGuide->hasGuide()); // they would lie over a house that it shows
	leadsFor_ = std::max(0.0, leadsFor_ - passed);
	if (hasOtherRoom())
		placeArrows();
	else if (leadsFor_ == 0 && screen_->isFront() && node.isVisible())
		return watchFinger();
	stoodAt_.reset();
}

bool CityWays::hasOtherRoom()
{
	std::pair room(screen_->node.getContentSize(), chat() && chat()->isVisible());
	return std::exchange(room_, room) != room;
}

void CityWays::watchFinger()
{
	constexpr double farEnough = 120;
	double standsAt = screen_->mainCity->node.toWorld({0, 0}).x;
	if (!stoodAt_) { // an arrow or a guide may have moved it
		stoodAt_ = standsAt;
		placeArrows();
	}
	if (std::abs(standsAt - *stoodAt_) < farEnough)
		return;
	ZadaDConfigSet(movedSetting, true, {.byUID = true});
	node.removeFromParent();
}

Ref<Node> CityWays::chat() const
{
	return screen_->child("placeChat")->find("chatNode");
}

NodeList CityWays::signs() const
{
	NodeList all;
	for (const Ref<Node> &house : screen_->mainCity->child("nodeBuild")->getChildren())
		if (Ref<Node> sign = house->find("frameBuildName"))
			all.push_back(sign);
	if (chat())
		all.push_back(chat());
	return all;
}

static bool isCovered(const Rect &place, const Node &sign)
{
	Size size = sign.getContentSize();
	Point low = sign.toWorld({0, 0}), high = sign.toWorld({size.width, size.height});
	Rect shared = place.intersect({low.x, low.y, high.x - low.x, high.y - low.y});
	return sign.isVisible() && shared.width > 0 && shared.height > 0;
}

// Off all signs: a little towards the middle, or up.
static void moveOff(const NodeList &signs, Node &arrow, int inwards)
{
	constexpr double step = 10, highest = 200, farthest = 120;
	Size size = arrow.getContentSize();
	Point middle = arrow.toWorld({size.width / 2, size.height / 2});
	Rect place{middle.x - size.width / 2 - arrowSway, middle.y - size.height / 2, size.width + 2 * arrowSway, size.height};
	for (double up = 0; up <= highest; up += step)
		for (double aside = 0; aside <= farthest; aside += step) {
			Point shift{inwards * aside, up};
			Rect there{place.x + shift.x, place.y + shift.y, place.width, place.height};
			if (std::ranges::none_of(signs, [&there](const Ref<Node> &sign) { return isCovered(there, *sign); }))
				return arrow.setPosition(arrow.getPosition() + shift);
		}
}

void CityWays::placeArrows()
{
	constexpr double seconds = 0.6;
	const NodeList all = signs();
	for (const auto &[arrow, end, side] : ways_) {
		double x = end->toWorld({end->getContentSize().width / 2, 0}).x;
		arrow->setVisible(x < 0 || x > screen_->node.getContentSize().width);
		arrow->stopAllActions();
		arrow->as<Aligned>()->align();
		moveOff(all, *arrow, -side);
		arrow->run(forever(sequence({eased(moveBy(seconds, {side * arrowSway, 0}), "EaseSineInOut"),
									 eased(moveBy(seconds, {-side * arrowSway, 0}), "EaseSineInOut")})));
	}
}

} // namespace game
