#include "app/game/mainCity/MainCityView.h"

#include "app/common/ui/UIMgr.h"
#include "app/constdef/gameDefines.h"
#include "app/game/mainCity/MainCity.h"
#include "server/ServerEnum.h"

namespace game {

const Screen<MainCityView> screen{"MainCityView"};

MainCityView::MainCityView(Node &layout) : topBottomBarPanel(layout), mainCity(child("mainCity")->as<MainCity>())
{
	setCantNavigateBack();
	setTopBarStyle(1);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::CASTLE);
	mainCity->showIn(*child("nodeMap"));
	mainCity->focusOn("btnThrone");
}

void MainCityView::onResize() { mainCity->fit(); }

void MainCityView::recoverBars()
{
	topBottomBarPanel::recoverBars();
	if (isFront())
		UIMgrAux::showMainMenuView(true, !gUIMgr->isVisible("MainMenuView"));
}

void MainCityView::leaveBars()
{
	topBottomBarPanel::leaveBars();
	UIMgrAux::showMainMenuView(false, false);
}

} // namespace game
