#include "app/game/mainCity/MainCityView.h"

#include "app/common/developer.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/commonView/stages/MapMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/mainCity/ChatNode.h"
#include "app/game/mainCity/CityBuild.h"
#include "app/game/mainCity/MainCity.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>

namespace game {

const Screen<MainCityView> mainCityViewScreen{"MainCityView"};

// Where the player has left the city: there he finds it again, but nobody who logs in after him. Stands on the node that holds
// all screens.
struct CityLeftAt : View {
	explicit CityLeftAt(Node &screens) : View(screens)
	{
		listen(*this, "MESSAGE_USER_RELOAD", [this](const Value &) { middle.reset(); });
	}
	std::optional<Point> middle;
};

MainCityView::MainCityView(Node &layout) : topBottomBarPanel(layout), mainCity(child("mainCity")->as<MainCity>())
{
	setCantNavigateBack();
	setTopBarStyle(1);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::CASTLE);
	mainCity->showIn(*child("nodeMap"), 80);
	if (auto left = gUIMgr->getRoot()->as<CityLeftAt>()->middle)
		mainCity->setMiddle(*left);
	else
		mainCity->focusOn("nodeFocus");
	showWays();
}

void MainCityView::onDestroy(bool cleanup, bool byExit)
{
	gUIMgr->getRoot()->as<CityLeftAt>()->middle = mainCity->getMiddle();
	topBottomBarPanel::onDestroy(cleanup, byExit);
}

// Off the houses' signs and the chat's last line: a little towards the middle, or up.
static void moveOff(const NodeList &signs, Node &arrow, double inwards)
{
	constexpr double step = 10, highest = 200, farthest = 120;
	constexpr double room = 10; // as far as it sways
	Size size = arrow.getContentSize();
	Point middle = arrow.toWorld({size.width / 2, size.height / 2});
	auto isFree = [&](Point shift) {
		Rect place{middle.x + shift.x - size.width / 2 - room, middle.y + shift.y - size.height / 2, size.width + 2 * room,
				   size.height};
		return std::ranges::none_of(signs, [&](const Ref<Node> &sign) {
			if (!sign->isVisible())
				return false;
			Point low = sign->toWorld({0, 0}),
				  high = sign->toWorld({sign->getContentSize().width, sign->getContentSize().height});
			Rect shared = place.intersect({low.x, low.y, high.x - low.x, high.y - low.y});
			return shared.width > 0 && shared.height > 0;
		});
	};
	for (double up = 0; up <= highest; up += step)
		for (double aside = 0; aside <= farthest; aside += step)
			if (Point shift{inwards * aside, up}; isFree(shift))
				return arrow.setPosition(arrow.getPosition() + shift);
}

void MainCityView::showWays()
{
	constexpr const char *moved = "Game:MainCityView:IsMoved-bool";
	static constexpr double sway = 10, seconds = 0.6, farEnough = 120;
	Ref<Node> ways = child("nodeWays");
	auto &buildings = mainCity->child("nodeBuild")->getChildren();
	ways->setVisible(!buildings.empty() && !ZadaDConfigGet(moved, {.byUID = true}).toBool());
	if (!ways->isVisible())
		return;
	auto byPlace = [](const Ref<Node> &a, const Ref<Node> &b) { return a->getPositionX() < b->getPositionX(); };
	auto [first, last] = std::ranges::minmax(buildings, byPlace);
	for (auto [name, end] : {std::pair("wayLeft", first), {"wayRight", last}})
		child<Button>(name)->setClickCallback([this, end = end->getName()] {
			leadsFor_ = 1;
			mainCity->focusOn(end, true);
		});
	auto chat = [this] { return child("placeChat")->find("chatNode"); };
	auto isBeyond = [this](const Node &end) { // the window's edges
		double x = end.toWorld({end.getContentSize().width / 2, 0}).x;
		return x < 0 || x > node.getContentSize().width;
	};
	auto swing = [this, chat, isBeyond, first, last] { // at the edges of the window as it is now, and where the city stands now
		NodeList signs;
		for (const Ref<Node> &house : mainCity->child("nodeBuild")->getChildren())
			if (Ref<Node> sign = house->find("frameBuildName"))
				signs.push_back(sign);
		if (chat())
			signs.push_back(chat());
		for (auto [name, way, end] : {std::tuple("wayLeft", -sway, first), {"wayRight", sway, last}}) {
			Ref<Node> arrow = child(name);
			arrow->setVisible(isBeyond(*end));
			arrow->stopAllActions();
			arrow->as<Aligned>()->align();
			moveOff(signs, *arrow, way < 0 ? 1 : -1);
			arrow->run(forever(sequence(
				{eased(moveBy(seconds, {way, 0}), "EaseSineInOut"), eased(moveBy(seconds, {-way, 0}), "EaseSineInOut")})));
		}
	};
	auto place = [this] { return mainCity->node.toWorld({0, 0}).x; };
	ways->schedule([this, ways = ways.get(), place, swing, chat, start = std::optional<double>(),
					former = std::pair<Size, bool>()](double passed) mutable {
		std::pair now(node.getContentSize(), chat() && chat()->isVisible());
		ways->setVisible(!gGameGuide->hasGuide()); // they would lie over a house that it shows
		bool isOther = std::exchange(former, now) != now;
		if (isOther)
			swing();
		leadsFor_ = std::max(0.0, leadsFor_ - passed);
		if (isOther || leadsFor_ > 0 || !isFront() || !ways->isVisible())
			return start.reset();
		if (!start) { // a guide may have moved it
			start = place();
			swing();
		}
		if (std::abs(place() - *start) < farEnough)
			return;
		ZadaDConfigSet(moved, true, {.byUID = true});
		ways->setVisible(false);
		node.after(0, [seen = Ref<Node>(ways)] { seen->removeFromParent(); });
	});
}

void MainCityView::showChat()
{
	std::string look = SkinMgr::getSkinSubName(SkinDef::SkinMainComponent::ChatNode);
	if (std::exchange(chatLook_, look) == look)
		return;
	child("placeChat")->removeAllChildren();
	Ref<Node> chat = loadLayout(look);
	child("placeChat")->addChild(chat, 0, "chatNode");
	chat->as<ChatNode>();
}

void MainCityView::onResize()
{
	mainCity->fit();
}

// A new city is enough for one frame: the bars slide in from the next one on, then the menus.
void MainCityView::recoverBars()
{
	if (isSideMenuIn_ || !director().pictures().isPaintedBeside()) {
		topBottomBarPanel::recoverBars();
		showSides();
		return;
	}
	node.unschedule(barsToCome_);
	barsToCome_ = node.after(0, [this] {
		topBottomBarPanel::recoverBars();
		barsToCome_ = node.after(0, [this] { showSides(); });
	});
}

// The campaign's map is what most see next. Without the dusk over closed lands all would look open for a moment.
static void paintCampaignAhead()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int world = campaign.getCacheMapType().value_or(ChapterDef::WorldType::s1);
	MapMgr places(world);
	std::vector<std::string> pictures{places.getThumbnail()};
	for (int chapterID : mainChapterRead::getChaptersByWorld(world))
		if (auto shade = places.getChapterShadeProperty(chapterID); shade && !campaign.isOpenChapter(chapterID))
			pictures.push_back(shade->picture);
	director().pictures().scenery().paintAhead(pictures);
}

void MainCityView::showSides()
{
	if (!isFront())
		return;
	showChat();
	bool isFirst = !std::exchange(isSideMenuIn_, true);
	if (isFirst && director().pictures().isPaintedBeside())
		paintCampaignAhead();
	UIMgrAux::showMainMenuView(true, isFirst);
	if (!developer::isOn("testMainIsHide"))
		gUIMgr->showMenu("BountyChestMainView", Value::table({{"slidesIn", isFirst}}));
}

void MainCityView::leaveBars()
{
	topBottomBarPanel::leaveBars();
	UIMgrAux::showMainMenuView(false, false);
	gUIMgr->closeByName("BountyChestMainView");
}

Ref<Node> MainCityView::gameGuide_getTarget(const std::string &item)
{
	Ref<Node> target = topBottomBarPanel::gameGuide_getTarget(item);
	return target && target->has<CityBuild>() ? target->find("btn") : target;
}

} // namespace game
