#include "app/game/battleView/BattleScene.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

using namespace engine;

BattleScene::BattleScene(BattleView &view) : view_(view), bg_(view.child("bg_qx_top")), imgBlack_(view.child("imgBlack"))
{
	imgBlack_->setVisible(false);
}

bool BattleScene::updateFieldEnvironment(bool isFading)
{
	const Value &fieldIDs = gBattleMgr->bdb_getGameCfg()["fieldIDs"];
	isSceneMoveForwardEnabled = battle::BattleCfgUtils::checkIsSceneChangeForWave(fieldIDs).second;
	Value field = gConfig->getServerConfig("field_state", fieldIDs.at(view_.battleCount).toInt(), true);
	if (!field)
		return false;
	std::string scene = resourceRead::getIcon(field["scene"].toWhole());
	if (scene.empty())
		scene = "bg_battle_1";
	if (scene == fieldScene_)
		return true;
	if (isFading) { // the old field passes by
		auto old = bg_->clone();
		bg_->getParent()->addChild(old, bg_->getLocalZOrder());
		old->run(sequence({together({scaleTo(0.6, 1.3 * old->getScale()), fadeOut(0.6)}), removeSelf()}));
	}
	fieldScene_ = scene;
	static_cast<Sprite &>(*bg_).setSpriteFrame(scene, false);
	return true;
}

Tab BattleScene::tabMoveForward()
{
	return flow([this](Context &) -> Flow<> {
		soundAux->playName("sound_battle_footstep");
		bg_->stopAllActions();
		double size = bg_->getScale();
		bg_->run(sequence({eased(scaleTo(0.7, size * 1.12), "EaseSineInOut"), eased(scaleTo(0.35, size), "EaseSineInOut")}));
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
