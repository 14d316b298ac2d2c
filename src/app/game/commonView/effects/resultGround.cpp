#include "app/game/commonView/effects/resultGround.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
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

void showResultWord(const Ref<Label> &word, Outcome outcome)
{
	constexpr Color amber{255, 196, 64}, steel{138, 160, 216}, brown{74, 26, 18}, navy{20, 24, 58};
	bool isWin = outcome == Outcome::victory;
	word->enableGradient({255, 255, 255}, isWin ? amber : steel);
	word->enableOutline(isWin ? brown : navy, 5);
	setLocalString(word, i18nt(isWin ? 130001 : outcome == Outcome::defeat ? 130002 : 130084));
}

} // namespace game
