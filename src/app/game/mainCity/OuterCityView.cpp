#include "app/game/mainCity/OuterCityView.h"

#include "app/constdef/GameMusicDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintDoor.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/UIMgrAux.h"
#include "app/game/mainCity/CityBuild.h"
#include "app/game/mainCity/CityPicture.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Screen<OuterCityView> outerCityViewScreen{"OuterCityView"};

// Houses that stand in the city as well tell it there.
const HintSum outside{gHintType::OUTSIDE, [] {
						  std::vector<int> own = CityBuild::hintsIn("outerCity"), city = CityBuild::hintsIn("mainCity");
						  std::erase_if(own, [&](int hint) { return std::ranges::find(city, hint) != city.end(); });
						  return own;
					  }};
const HintDoor outerHouses{gHintType::OUTSIDE, [](int hint) { return CityBuild::isOpenFor("outerCity", hint); }};

OuterCityView::OuterCityView(Node &layout) : topBottomBarPanel(layout), picture_(child("outerCity")->as<CityPicture>())
{
	setCantNavigateBack();
	setCache(true, UIMgr::TIME_FOREVER);
	setTopBarStyle(1);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::PVP_STA, ResourceIDEnum::BOSS_STA, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::OUTSIDE);
	for (const Ref<Node> &build : child("nodeBuild")->getChildren())
		if (build->find("frameBuildName"))
			build->as<CityBuild>();
	picture_->showIn(*child("nodeMap"), 200);
}

void OuterCityView::onMessageListener()
{
	listen("MESSAGE_MAINBOTTOM_SWITCH_ACTION", [this] {
		child("nodeBuild")->setCascadeOpacityEnabledEx(true);
		child("nodeBuild")->setOpacity(0);
		child("nodeBuild")->run(fadeIn(0.4));
	});
}

void OuterCityView::onShow(bool)
{
	if (!ambience_)
		ambience_ = soundAux->playName(GameMusicDef::ambience["OuterCityView"]);
	picture_->focusOn("nodeFocus");
}

void OuterCityView::onHide()
{
	stopAmbience();
}

void OuterCityView::onDestroy(bool cleanup, bool byExit)
{
	stopAmbience();
	topBottomBarPanel::onDestroy(cleanup, byExit);
}

void OuterCityView::stopAmbience()
{
	if (ambience_)
		soundAux->stopByID(std::exchange(ambience_, 0));
}

void OuterCityView::onResize()
{
	picture_->fit();
}

void OuterCityView::recoverBars()
{
	topBottomBarPanel::recoverBars();
	if (isFront())
		UIMgrAux::showMainMenuView(true, !std::exchange(isSideMenuIn_, true));
}

void OuterCityView::leaveBars()
{
	topBottomBarPanel::leaveBars();
	isSideMenuIn_ = false;
	UIMgrAux::showMainMenuView(false, false);
}

} // namespace game
