#include "app/game/mainCity/MainCityView.h"

#include "app/common/developer.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/commonView/stages/MapMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/mainCity/ChatNode.h"
#include "app/game/mainCity/CityBuild.h"
#include "app/game/mainCity/CityWays.h"
#include "app/game/mainCity/MainCity.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

#include <optional>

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
	child("nodeWays")->as<CityWays>()->showOn(*this);
}

void MainCityView::onDestroy(bool cleanup, bool byExit)
{
	gUIMgr->getRoot()->as<CityLeftAt>()->middle = mainCity->getMiddle();
	topBottomBarPanel::onDestroy(cleanup, byExit);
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
	for (int part = 1; part <= 10; part++) // the land of the Realm, which is as near, or half the screen would be black
		pictures.push_back("outer_land_" + std::to_string(part));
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
