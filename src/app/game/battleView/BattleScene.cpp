#include "app/game/battleView/BattleScene.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {


BattleScene::BattleScene(BattleView &view) : view_(view), bg_(view.child("bg_qx_top")), imgBlack_(view.child("imgBlack"))
{
	imgBlack_->setVisible(false);
}

bool BattleScene::updateFieldEnvironment(bool isFading)
{
	Value field = gConfig->getServerConfig("field_state", gBattleMgr->bdb_getGameCfg()["fieldIDs"].at(view_.battleCount).toInt(), true);
	if (!field)
		return false;
	std::string scene = resourceRead::getIcon(field["scene"].toWhole());
	if (scene.empty())
		scene = "bg_battle_1";
	if (scene == fieldScene_)
		return true;
	if (isFading)
		passBy();
	fieldScene_ = scene;
	static_cast<Sprite &>(*bg_).setSpriteFrame(scene, false);
	return true;
}

void BattleScene::passBy()
{
	constexpr double time = 0.9, horizon = 0.84; // of the picture's height
	passing_ = bg_->clone();
	bg_->getParent()->addChild(passing_, bg_->getLocalZOrder());
	passing_->setPosition(passing_->getPosition() + Point{0, (horizon - 0.5) * passing_->getContentSize().height});
	passing_->setAnchorPoint({0.5, horizon});
	passing_->run(sequence({together({eased(scaleTo(time, 1.45), "EaseSineInOut"), eased(fadeOut(time), "EaseSineIn")}), removeSelf()}));
}

Tab BattleScene::tabMoveForward()
{
	return flow([this](Context &) -> Flow<> {
		soundAux->playName("sound_battle_footstep");
		if (!passing_ || !passing_->getParent())
			passBy();
		co_await g_t::delay(0.7);
	});
}

Tab BattleScene::tabPlayBlack(double fadeIn, double duration, double fadeOutTime, double alpha)
{
	return Tab{{"s1",
				[=, this](Context &c) {
					imgBlackCount_++;
					imgBlack_->setVisible(true);
					imgBlack_->stopAllActions();
					imgBlack_->run(sequence({fadeTo(fadeIn, alpha * 255), delay(duration), fadeOut(fadeOutTime)}));
					c.call("s2", g_t::delay(fadeIn + duration + fadeOutTime));
				}},
			   {"final", [this, life = view_.life()] {
					if (!life.expired() && --imgBlackCount_ == 0)
						imgBlack_->setVisible(false);
				}}};
}

void BattleScene::playShakerEffect(double time, int diff_max) { view_.contentNode->as<AnimShaker>()->run(time, {.diff_max = diff_max}); }
void BattleScene::stopshakerEffect() { view_.contentNode->as<AnimShaker>()->stop(); }

} // namespace game
