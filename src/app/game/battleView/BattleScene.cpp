#include "app/game/battleView/BattleScene.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/commonView/BattleWorld.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/RenderTexture.h"
#include "engine/node/Actions.h"

namespace game {

BattleScene::BattleScene(BattleView &view)
	: view_(view), scene_(view.child("nodeScene")), bg_(view.child("bg_qx_top")), imgBlack_(view.child("imgBlack")),
	  world_(view.child("nodeWorld")->as<BattleWorld>())
{
	imgBlack_->setVisible(false);
	world_->setHiddenBy({640, 700}); // by the board and the heroes
}

bool BattleScene::updateFieldEnvironment(bool isFading)
{
	Value field = gConfig->getServerConfig("field_state", gBattleMgr->bdb_getGameCfg()["fieldIDs"].at(view_.battleCount).toInt(), true);
	int64_t sceneID = field["scene"].toWhole();
	if (!sceneID)
		return false;
	if (sceneID == sceneID_)
		return true;
	if (isFading)
		passBy();
	sceneID_ = sceneID;
	isSceneMoveForwardEnabled = world_->showScene(sceneID);
	bg_->setVisible(!isSceneMoveForwardEnabled);
	if (std::string picture = resourceRead::getIcon(sceneID); !isSceneMoveForwardEnabled && !picture.empty())
		static_cast<Sprite &>(*bg_).setSpriteFrame(picture, false);
	return true;
}

void BattleScene::passBy()
{
	constexpr double time = 0.6;
	Size size = scene_->getContentSize();
	auto former = make<RenderTexture>(int(size.width), int(size.height));
	former->drawOnce(scene_);
	former->setAnchorPoint({0.5, world_->getHorizon() / size.height});
	former->setPosition(size.width / 2, world_->getHorizon());
	scene_->addChild(former, 1);
	former->run(sequence({together({scaleTo(time, 1.3), fadeOut(time)}), removeSelf()}));
}

Tab BattleScene::tabMoveForward()
{
	return world_->tabMoveForward();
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

void BattleScene::playShakerEffect(double time, int diff_max)
{
	view_.contentNode->as<AnimShaker>()->run(time, {.diff_max = diff_max});
	world_->shake(time, diff_max);
}

void BattleScene::stopshakerEffect()
{
	view_.contentNode->as<AnimShaker>()->stop();
	world_->stopShake();
}

} // namespace game
