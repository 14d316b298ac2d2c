#include "app/game/battleView/BattleScene.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/commonView/figures/BattleWorld.h"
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
	imgBlack_->schedule([this](double) { updateBlack(); });
}

bool BattleScene::updateFieldEnvironment(bool isFading)
{
	Value field =
		gConfig->getServerConfig("field_state", gBattleMgr->bdb_getGameCfg()["fieldIDs"].at(view_.battleCount).toInt(), true);
	int64_t sceneID = field["scene"].toWhole();
	if (!sceneID)
		return false;
	if (sceneID != sceneID_ && !isSceneKept)
		showScene(sceneID, isFading);
	return true;
}

void BattleScene::showScene(int64_t sceneID, bool isFading)
{
	if (isFading)
		passBy();
	sceneID_ = sceneID;
	isSceneMoveForwardEnabled = world_->showScene(sceneID, bg_);
	Value look = gConfig->getClientConfig("resource", sceneID, true);
	setGembordParam(look["boardParam"]);
	fog_.show(view_, view_.child("nodeParticle"), look["fogParam"]);
	if (std::string music = resourceRead::scene_getBGMRes(sceneID); !music.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music}}); // until the screen below is seen again
}

void BattleScene::setSceneResVAnchor(int anchor)
{
	world_->setFlatPart(BattleWorld::flatPartOf(anchor));
}

static Color colourOf(const Value &channels)
{
	return {uint8_t(channels.at(1).toInt(255)), uint8_t(channels.at(2).toInt(255)), uint8_t(channels.at(3).toInt(255))};
}

// [which slab, [red, green, blue, opacity]]
void BattleScene::setGembordParam(const Value &param)
{
	constexpr const char *slabs[] = {"bg_gemboard_01", "bg_gemboard_02", "bg_gemboard_03", "bg_gemboard_04"};
	size_t slab = static_cast<size_t>(param.at(1).toInt(1) - 1);
	auto board = view_.child<Sprite>("chessBoard");
	board->setSpriteFrame(slabs[slab < std::size(slabs) ? slab : 0], false);
	board->setColor(colourOf(param.at(2)));
	chessBoardOpacity_ = param.at(2).at(4).toReal(255); // which it takes when the gems come
}

void SceneFog::show(View &view, const Ref<Node> &nodeParticle, const Value &fogParam)
{
	if (fogParam.at(1) && !fog_)
		fog_ = ZadaDPlayCreatorAnim(view, {.layout = "effect_ui_battle_edgeFog", .addToObj = nodeParticle, .loop = true}).node;
	if (!fog_)
		return;
	fog_->setVisible(bool(fogParam.at(1)));
	fog_->setPositionY(fogParam.at(1).toReal());
	auto banks = fog_->find("banks");
	banks->setColor(colourOf(fogParam.at(2)));
	banks->setOpacity(fogParam.at(2).at(4).toReal(255));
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

// Each time is a child of the cover, with an opacity of its own, and goes on to its end whoever waits for it is stopped: a skill
// may end the wave in which it is cast. It comes and goes as slowly in a fast battle, or the picture would flash.
Tab BattleScene::tabPlayBlack(double fadeIn, double duration, double fadeOutTime, double alpha)
{
	return Tab{{"s1", [=, this](Context &c) {
					auto time = make<Node>();
					time->setOpacity(0);
					imgBlack_->addChild(time);
					int speed = gBattleMgr->getSpeedStatus();
					time->run(sequence(
						{fadeTo(fadeIn * speed, alpha * 255), delay(duration), fadeOut(fadeOutTime * speed), removeSelf()}));
					updateBlack();
					c.call("s2", g_t::delay(fadeIn + duration + fadeOutTime));
				}}};
}

// As dark as the darkest of them wants it.
void BattleScene::updateBlack()
{
	double opacity = 0;
	for (auto &time : imgBlack_->getChildren())
		opacity = std::max(opacity, time->getOpacity());
	imgBlack_->setOpacity(opacity);
	imgBlack_->setVisible(!imgBlack_->getChildren().empty());
}

void BattleScene::playShakerEffect(double time, int diff_max, double interval)
{
	view_.contentNode->as<AnimShaker>()->run(time, {.diff_max = diff_max, .interval = interval});
	world_->shake(time, diff_max, interval);
}

void BattleScene::stopshakerEffect()
{
	view_.contentNode->as<AnimShaker>()->stop();
	world_->stopShake();
}

} // namespace game
