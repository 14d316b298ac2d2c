#include "app/game/mainCity/MainCityView.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerResourceCtr.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<MainCityView> screen{"MainCityView"};

MainCityView::MainCityView(engine::Node &layout) : basePanel(layout)
{
	child<engine::Button>("btnAcademy")->setClickCallback([] { gUIMgr->showBox("AcademyExpansionView"); });
}

void MainCityView::onMessageListener()
{
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { showResources(); });
	showResources();
}

void MainCityView::showResources() { txtCrystals->setString(std::to_string(ctrl<PlayerResourceCtr>().getDiamond())); }

} // namespace game
