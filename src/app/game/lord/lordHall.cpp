#include "app/game/lord/lordHall.h"

#include "app/common/ConfigManager.h"

namespace game::lord {

lordHall::lordHall(Node &layout) : basePanel(layout)
{
	setBlurBGEnable(false);
	child("nodeFigure")->addChild(figure_->getNode());
}

void lordHall::onShow(bool)
{
	choice_ = ProfileCtrl::getChoice();
	showLook();
}

void lordHall::showLook()
{
	Value look = gConfig->getServerConfig("player_image", choice_.imageHeadID, true);
	gameUnitViewsUtils::updateAvatarPalaceView(*figure_, look["avatar"].toInt());
}

} // namespace game::lord
