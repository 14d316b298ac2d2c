#include "app/game/commonView/effects/resultGround.h"

#include "app/common/ui/basePanel.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

void showResultGround(basePanel &screen, bool isWin)
{
	constexpr double secondsATurn = 24;
	screen.setBlurBGEnable(true);
	screen.setBlackBlurBG(false);
	screen.setBlurBGActionEnable(false);
	screen.child<Sprite>("dusk")->setSpriteFrame(isWin ? "bg_result_victory" : "bg_result_defeat", false);
	Ref<Node> rays = screen.child("resultRays");
	rays->setVisible(isWin);
	rays->stopAllActions();
	rays->run(forever(rotateBy(secondsATurn, 360)));
}

} // namespace game
