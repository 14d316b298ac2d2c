#include "app/game/mainCity/MainCityView.h"

#include "app/common/ui/UIMgr.h"
#include "app/constdef/gameDefines.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

namespace game {

const Screen<MainCityView> screen{"MainCityView"};

MainCityView::MainCityView(engine::Node &layout) : topBottomBarPanel(layout)
{
	setTopBarStyle(1);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::CASTLE);
	child<engine::Button>("btnAcademy")->setClickCallback([] { gUIMgr->showBox("AcademyExpansionView"); });
}

} // namespace game
