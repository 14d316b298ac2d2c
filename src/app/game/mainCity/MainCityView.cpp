#include "app/game/mainCity/MainCityView.h"

#include "app/common/ui/UIMgr.h"
#include "app/constdef/gameDefines.h"
#include "app/game/mainCity/ChatNode.h"
#include "app/game/mainCity/CityBuild.h"
#include "app/game/mainCity/MainCity.h"
#include "server/ResourceEnum.h"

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
	child("chatNode")->as<ChatNode>();
}

void MainCityView::onResize()
{
	mainCity->fit();
}

void MainCityView::recoverBars()
{
	topBottomBarPanel::recoverBars();
	if (!isFront())
		return;
	UIMgrAux::showMainMenuView(true, !std::exchange(isSideMenuIn_, true));
	gUIMgr->showMenu("BountyChestMainView");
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
	if (!target || !target->has<CityBuild>())
		return target;
	constexpr double margin = 60;
	double x = node.toNode(target->toWorld({target->getContentSize().width / 2, 0})).x;
	if (x > margin && x < node.getContentSize().width - margin)
		return target->find("btn");
	mainCity->focusOn(item);
	return {};
}

} // namespace game
