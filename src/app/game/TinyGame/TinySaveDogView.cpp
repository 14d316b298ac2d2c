/*
 * Ties the finger, the stage and the rules of the game together and shows how they stand.
 * resetGameplay() begins an attempt with a fresh stage, a touch listener and a timer that calls
 * update(). Touches go to stage_ for the geometry and to mainContext for what is allowed, and a
 * finished line passes through commitDrawLineEnd(). startGameplay() adds a second timer for the
 * time to survive; its end or a contact that hurts is reported to mainContext as victory or
 * defeat. Until a line is begun, a loop may show a hand that traces the guide line.
 */
#include "app/game/TinyGame/TinySaveDogView.h"

#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/miniGameDogRead.h"
#include "app/common/spline/BezierPath.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/TinyGame/MiniGameDogResultView.h"
#include "app/game/TinyGame/TinySaveDogDefines.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

#include <numbers>

namespace game {

const Screen<TinySaveDogView> tinySaveDogViewScreen{"TinySaveDogView"};

using TinySaveDogDefines::EPhysicsBodyTag;

namespace {

// In the order of Idle, Hurt and Cry, which are the indexes into it.
constexpr const char *heads[] = {"img_tinygame_savedog_head_001.png", "img_tinygame_savedog_head_002.png",
								 "img_tinygame_savedog_head_003.png"};
constexpr int Idle = 0, Hurt = 1, Cry = 2;

void showHead(const Ref<Node> &doge, int state)
{
	// The head is the character's first child; if that is no sprite, or there is none, nothing
	// changes.
	if (!doge->getChildren().empty())
		if (auto head = dynamic_cast<Sprite *>(doge->getChildren().front().get()))
			head->setSpriteFrame(heads[state], false);
}

} // namespace

TinySaveDogView::TinySaveDogView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	child<Button>("btnBack")->setClickCallback([this] { onClick_btnBack(); }, "sound_common_back");
	child<Button>("btnReset")->setClickCallback([this] { onClick_btnReset(); });
	setLocalString(child<Label>("labMissionGoalTitle"), i18nt(155056));
	// With this the fades in tabEnterShow() take the children along.
	nodeMissionGoal_->setCascadeOpacityEnabledEx(true);
	if (developer::isBuild()) {
		double right = director().screen().size.width - 80;
		developer::showButton(node, "Toggle Debug", {right, 30}, [] {
			auto &world = physicsWorld();
			world.setDebugDraw(!world.getSettings().debugDraw);
		});
		developer::showButton(node, "Win Box", {right - 170, 30}, [this] { inner_testGameSettlementView(); });
	}
}

void TinySaveDogView::onInit(const Args &args)
{
	args_ = args;
	// No world is borrowed then, and the methods of play must not be called, as they use
	// mainContext without asking. The two buttons do ask.
	if (!args.mainContext) // somebody only looks at it
		return;
	physics_.emplace();
	if (Value section = miniGameDogRead::getSectionCfg(args.sectionID))
		setLocalString(child<Label>("labTitle"), i18nt(section["name"]));
	setLocalString(child<Label>("labMissionGoalText1"),
				   i18nt(miniGameDogRead::getSectionNum(args.sectionID) == 1 ? 155068 : 155000));
	child("btnBack")->setVisible(!gGameGuide->hasMainStep());
}

void TinySaveDogView::onDestroy(bool cleanup, bool byExit)
{
	basePanel::onDestroy(cleanup, byExit);
	stopSound(sfxBeeFly_);
	stopSound(sfxDrawLine_);
	physics_.reset();
}

// --- an attempt

void TinySaveDogView::resetGameplay()
{
	// Characters, wasps, the touch listener and the stage's step timer all hang on this node, so
	// the old attempt ends with it. stage_ points into it and is renewed below.
	if (nodeStageRoot_)
		nodeStageRoot_->removeFromParent();
	nodeStageRoot_ = make<Node>();
	nodeMain_->addChild(nodeStageRoot_, 0, "nodeStageRoot");
	stage_ = nodeStageRoot_->as<TinySaveDogStage>();
	stage_->initStage(args_.mapData, args_.physicsConfigs);
	stage_->onDanger = [this](const Ref<Node> &doge, const PhysicsBody &danger, const PhysicsContact &contact) {
		onDanger(doge, danger, contact);
	};
	for (auto &doge : stage_->dogeList())
		showHead(doge, Idle);
	// Lets through only the finger that draws. Once touch_ is empty, further moves of a finger
	// that is still down are ignored, so a line ended by time or length does not go on.
	auto held = [this](auto handler) {
		return [this, handler](const Touch &touch) {
			if (touch_ == touch.id)
				handler(touch);
		};
	};
	director().touches().listen(*nodeStageRoot_, {.began = [this](const Touch &touch) { return onTouchBegan(touch); },
												  .moved = held([this](const Touch &touch) { onTouchMoved(touch); }),
												  .ended = held([this](const Touch &) { commitDrawLineEnd(); }),
												  .cancelled = held([this](const Touch &) {
													  touch_.reset();
													  stage_->dropLine();
												  })});
	hurted_.clear();
	bitten_.clear();
	touch_.reset();
	hasWarned_ = false;
	// No number that is ever shown, so the first one of the attempt is not taken for a repeat.
	shownSeconds_ = -1;
	nodeLastTime_->setVisible(false);
	node.unschedule(survivalTimer_);
	stopSound(sfxBeeFly_);
	updateDrawLineBars();
	setDrawLineCountAniEnabled(false);
	// A reset may come in the middle of an attempt, and two timers would count its time twice.
	node.unschedule(gameplayTimer_);
	gameplayTimer_ = node.schedule([this](double seconds) { update(seconds); });
	(*physics_)->setGravity({});
	(*physics_)->setAutoStep(true);
}

Tab TinySaveDogView::tabEnterShow()
{
	auto begin = [this](Context &c) {
		mask_->setVisible(true);
		soundAux->playName("sound_minigame_readyGo");
		fade_->setVisible(true);
		fade_->setOpacity(180);
		// The layer, the goal and the step "s2" all end at 2.5 seconds: 2.3 + 0.2 here and 0.3 + 2
		// + 0.2 for the goal. Change one and the others have to follow.
		fade_->run(sequence({delay(2.3), fadeOut(0.2)}));
		nodeMissionGoal_->setVisible(true);
		nodeMissionGoal_->setOpacity(0);
		nodeMissionGoal_->run(sequence({fadeIn(0.3), delay(2), fadeOut(0.2)}));
		auto word = child<Label>("labMissionGoalText2");
		auto land = [] { return sequence({scaleTo(0.3, 0.9), scaleTo(0.2, 1)}); };
		setLocalString(word, i18nt(155057));
		word->setScale(2);
		word->setOpacity(255);
		word->run(land());
		// Runs beside the first landing, which is over after 0.5 seconds. The text is changed at
		// 1.5, when the word is invisible, and the second landing ends at 2.
		word->run(sequence({delay(1.3), fadeOut(0.2), engine::call([word, land] {
								setLocalString(word, i18nt(155058));
								word->setScale(2);
								word->run(land());
							}),
							fadeIn(0.3)}));
		c.call("s2", g_t::delay(2.5));
	};
	auto end = [this] {
		for (auto &shown : {fade_, mask_, nodeMissionGoal_})
			shown->setVisible(false);
	};
	return Tab{{"s1", begin}, {"final", end}};
}

void TinySaveDogView::beginPlay()
{
	// For a map without a guide line this only ends a hint that is still running.
	setGameplayHintEnable(updateGuideDrawLineCfg());
}

void TinySaveDogView::startGameplay()
{
	stage_->startGameplay();
	stopSound(sfxBeeFly_);
	sfxBeeFly_ = soundAux->playName("sound_minigame_beeFly");
	// The handle is stored before the first call, because updateTimeLimit() may already take the
	// timer away. That call shows the number at once and not only after 0.2 seconds.
	survivalTimer_ = node.schedule([this](double) { updateTimeLimit(); }, 0.2);
	updateTimeLimit();
}

void TinySaveDogView::stopGameplaySFX()
{
	stopSound(sfxBeeFly_);
	// Wasps may still touch characters after the result; the stage checks for an empty function
	// and then reports nothing.
	stage_->onDanger = {}; // the next attempt has a stage of its own
}

void TinySaveDogView::update(double seconds)
{
	TinySaveDog &game = *args_.mainContext;
	game.updateGameplayTime(seconds);
	// The timer ends itself here and resetGameplay() starts a new one. The drawing sound has to be
	// stopped by hand, since updateDrawSound() is not reached any more.
	if (game.getIsGameOver()) {
		stopSound(sfxDrawLine_);
		node.unschedule(gameplayTimer_);
		return;
	}
	if (!game.getIsGamePlayStarted() && game.getLimitDrawLineTime() > 0) {
		game.updateDrawLineTime();
		double left = game.safeGetDrawLineRemainTime();
		// The time is tested first, so hasWarned_ is set only when the warning is due, and the
		// nests shake for it once an attempt.
		if (left <= 1 && !std::exchange(hasWarned_, true))
			stage_->playShakeWaspComb();
		// This also works when no finger is down: with fewer than two points no body is made, and
		// the game still hears that drawing is over.
		if (left <= 0)
			commitDrawLineEnd();
	}
	updateDrawLineBars();
	updateDrawSound();
}

void TinySaveDogView::updateTimeLimit()
{
	double left = args_.mainContext->safeGetSurvivalRemainTime();
	// An attempt that is lost stops here, so time running out later cannot turn it into a victory.
	if (args_.mainContext->getIsGameOver()) {
		node.unschedule(survivalTimer_);
		return;
	}
	// Rounded up: 4.2 seconds are shown as 5, and 0 appears only when the time is over.
	showRemainTime(int(std::ceil(left)));
	if (left > 0)
		return;
	node.unschedule(survivalTimer_);
	args_.mainContext->markLogicGameOver_Success();
}

void TinySaveDogView::showRemainTime(int seconds)
{
	// The timer comes about five times for each number; only a new number may start the animation
	// again.
	if (std::exchange(shownSeconds_, seconds) == seconds)
		return;
	nodeLastTime_->setVisible(true);
	for (auto &label : {labelLastTime_, labelLastTimeUE_}) {
		label->setString(std::to_string(seconds));
		label->stopAllActions();
	}
	labelLastTime_->setScale(1.7);
	// Takes 0.95 seconds in all, so it is through before the next number.
	labelLastTime_->run(sequence({scaleTo(0.15, 1.1), delay(0.15), scaleTo(0.65, 1)}));
	labelLastTimeUE_->setScale(1.1);
	labelLastTimeUE_->setOpacity(0);
	// An echo of the number: it waits unseen for 0.15 seconds, jumps to 153 of 255, grows and is
	// gone after 0.45.
	labelLastTimeUE_->run(
		sequence({delay(0.15), fadeTo(0, 153), scaleTo(0.1, 1.54), together({scaleTo(0.2, 1.7), fadeOut(0.2)})}));
}

// --- what hurts

void TinySaveDogView::onDanger(const Ref<Node> &doge, const PhysicsBody &danger, const PhysicsContact &contact)
{
	TinySaveDog &game = *args_.mainContext;
	// After a victory nobody cries, while after a defeat further hits are still shown. An empty
	// doge only ends the attempt.
	if (doge && !(game.getIsGameOver() && game.isGameWin())) {
		soundAux->playName("sound_minigame_girlCry");
		// A wasp has its own effect and sound; water and nests change the head once for each
		// character.
		if (danger.tag == EPhysicsBodyTag::Wasp)
			onBite(doge, danger, contact);
		else if (hurted_.insert(doge.get()).second)
			showHead(doge, Cry);
	}
	game.markLogicGameOver_Fail();
}

void TinySaveDogView::onBite(const Ref<Node> &doge, const PhysicsBody &wasp, const PhysicsContact &contact)
{
	Point dogeAt = doge->toWorld({}), way = dogeAt - wasp.node.toWorld({});
	// Several wasps may hit at once: the sound comes at most once in 0.3 seconds for each
	// character, the effect below with each contact. The pointer serves only as a key.
	if (bitten_.insert(doge.get()).second) {
		soundAux->playName("sound_minigame_bite");
		doge->after(0.3, [this, who = doge.get()] { bitten_.erase(who); });
	}
	auto hit = ZadaDPlayCreatorAnim(*this, {.layout = "effect_tinygame_hit", .addToObj = nodeStageRoot_, .isAutoRemove = true});
	if (hit.node) {
		hit.node->setLocalZOrder(10);
		// A contact without points is shown at the character's own place.
		hit.node->setPosition(nodeStageRoot_->toNode(contact.points.empty() ? dogeAt : contact.points.front()));
		// The effect is turned along the way from wasp to character: straight up gives 90 - 90 =
		// 0, to the right 90 - 0 = 90.
		hit.node->setRotation(90 - std::atan2(way.y, way.x) * 180 / std::numbers::pi);
	}
	// Only the first hurt of an attempt changes the face, so one who already cries because of
	// water or a nest does not go back to Hurt.
	if (!hurted_.insert(doge.get()).second)
		return;
	showHead(doge, Hurt);
	doge->after(0.5, [doge] {
		soundAux->playName("sound_minigame_girlCry");
		showHead(doge, Cry);
	});
}

// --- buttons

void TinySaveDogView::onClick_btnBack()
{
	if (args_.mainContext)
		args_.mainContext->leave();
	else
		closePanel();
}

void TinySaveDogView::onClick_btnReset()
{
	if (!args_.mainContext || args_.mainContext->hasStopped())
		return;
	TinySaveDog &game = *args_.mainContext;
	// The settlement of the finished attempt may still be under way and must not reach into the
	// new one.
	if (game.getIsGameOver())
		game.forceStopPlayGameSettlement();
	game.resetGameplay();
	beginPlay();
}

// A victory's box for developers to look at: with things in it at once, or after a while as when the server is slow.
void TinySaveDogView::inner_testGameSettlementView()
{
	Value reward = Value::list();
	for (int count = 1; count <= 5; count++)
		reward.push(Value::table({{"type", ResourceTypeEnum::ITEM}, {"id", 10003}, {"count", count}}));
	Value record = Value::table({{"sectionID", args_.sectionID}, {"isWin", true}, {"score", 100}, {"reward", reward}});
	auto box = MiniGameDogResultView::show(true);
	// Half of the time the data comes at once, otherwise after 1 to 4 seconds, and so before the
	// box is closed at 5. The box may be gone by then, hence the checks.
	node.after(randomWhole(0, 1) ? randomWhole(1, 4) : 0, [box, record] {
		if (box)
			box->initData(record);
	});
	node.after(5, [box] {
		if (box)
			box->closePanel();
	});
}

// --- the line

bool TinySaveDogView::onTouchBegan(const Touch &touch)
{
	TinySaveDog &game = *args_.mainContext;
	// beginLine() has to be the last question, as it already stores and shows the first point. A
	// second finger is turned away before that.
	if (touch_ || !game.checkBeginDrawLine() || !stage_->beginLine(touch.current))
		return false;
	game.beginDrawLine();
	setDrawLineCountAniEnabled(true);
	setGameplayHintEnable(false);
	touch_ = touch.id;
	return true;
}

void TinySaveDogView::onTouchMoved(const Touch &touch)
{
	TinySaveDog &game = *args_.mainContext;
	if (game.checkContinueDrawLine()) {
		if (!stage_->extendLine(touch.current))
			return;
		// The length is added up only where it is limited; otherwise the game is told 0.
		game.updateDrawLineLength(game.getLimitDrawLineLength() > 0 ? stage_->lineLength() : 0);
	}
	// Asked again, because the new piece may have used up the length. The line then ends though
	// the finger is still down.
	if (!game.checkContinueDrawLine())
		commitDrawLineEnd();
}

void TinySaveDogView::commitDrawLineEnd()
{
	// Emptied first, so that what the finger still does is ignored. The body is made before
	// endDrawLine(), so the line is in the world when the game goes on.
	touch_.reset();
	setDrawLineCountAniEnabled(false);
	stage_->commitLine();
	args_.mainContext->endDrawLine();
}

void TinySaveDogView::updateDrawLineBars()
{
	TinySaveDog &game = *args_.mainContext;
	auto show = [](const Ref<Node> &bar, double left, double limit) {
		// A limit of 0 means none: the bar is hidden and nothing is divided by it. With 150 left
		// of 600 it shows 25; a last piece that goes past the limit counts as 0 left.
		bar->setVisible(limit > 0);
		if (limit > 0)
			bar->find<ProgressBar>("progressBar")->setPercent(std::max(0.0, left) / limit * 100);
	};
	show(barLength_, game.getRemainLength(), game.getLimitDrawLineLength());
	show(barTime_, game.safeGetDrawLineRemainTime(), game.getLimitDrawLineTime());
	if (!game.getIsGameOver())
		labScore_->setString(groupThousands(game.getScore()));
}

void TinySaveDogView::setDrawLineCountAniEnabled(bool enable)
{
	Ref<Node> icon = childOf<Node>(*barTime_, "iconInfoType");
	// Stopping may leave the icon half turned, so it is set upright.
	icon->stopAllActions();
	icon->setRotation(0);
	if (enable)
		ZadaDShowCountDownIconAni(icon);
}

// It is heard while the line grows.
void TinySaveDogView::updateDrawSound()
{
	size_t points = touch_ ? stage_->touchPoints().size() : 0;
	// Compared with the last frame: from 5 points to 7 it sounds, still 7 in the next frame and it
	// stops. The first point alone is silent, and without a finger the count is 0.
	bool grows = points > std::max<size_t>(1, heardPoints_);
	heardPoints_ = points;
	if (!grows)
		stopSound(sfxDrawLine_);
	else if (!sfxDrawLine_)
		sfxDrawLine_ = soundAux->playName("sound_minigame_draw");
}

void TinySaveDogView::stopSound(SoundAux::Id &id)
{
	// 0 stands for no sound, so stopping twice does nothing.
	if (id)
		soundAux->stopByID(std::exchange(id, 0));
}

// --- the hand

bool TinySaveDogView::updateGuideDrawLineCfg()
{
	guideDrawLineCfg_ = TinySaveDogMapUtils::safeRequireGuidePathLineData()[args_.mapID];
	return bool(guideDrawLineCfg_);
}

void TinySaveDogView::setGameplayHintEnable(bool enable, bool hintImmediately)
{
	TinySaveDog &game = *args_.mainContext;
	// The old loop has to end before a new one starts, or two of them would show and hide the same
	// hand. It runs in the game's context, not in this view.
	game.stop("sGameplayHintLoop");
	hideGuideDrawLine();
	if (enable)
		game.call("sGameplayHintLoop", flow(this, &TinySaveDogView::tabGameplayHintLoop, bool(hintImmediately)));
}

Flow<> TinySaveDogView::tabGameplayHintLoop(Context &, bool hintImmediately)
{
	double playTime = guideDrawLineCfg_["playTime"].toReal(1);
	if (!hintImmediately)
		co_await g_t::delay(3);
	// Has no end of its own; setGameplayHintEnable() stops it. With a playTime of 1, the line is
	// seen for 2 seconds and gone for 3.
	for (;;) {
		showGuideDrawLine();
		co_await g_t::delay(2 * playTime); // the hand is through after half of it
		nodeGuideDrawLine_->setVisible(false);
		co_await g_t::delay(3);
	}
}

void TinySaveDogView::showGuideDrawLine()
{
	using namespace spline;
	BezierPath path({}, false, PathSpace::xy);
	path.InitWithLineData(guideDrawLineCfg_);
	int segments = path.GetNumSegments();
	// The whole part of way picks the segment, the rest is the place in it: 2.25 is a quarter
	// through the third. At the very end, 3 of 3, min() keeps the last segment with 1 as the
	// place. GetPointsInSegment() counts from 1.
	auto at = [path, segments](double way) {
		int segment = std::min(segments - 1, int(way));
		Vector3 point = CubicBezierUtility::EvaluateCurve(path.GetPointsInSegment(segment + 1), way - segment);
		return Point{point.x, point.y};
	};
	nodeGuideDrawLine_->setVisible(true);
	if (!pathDrawNode_) {
		pathDrawNode_ = make<DrawNode>();
		nodeGuideDrawLine_->addChild(pathDrawNode_, -10, "pathDrawNode");
	}
	// Cleared before the return, so an empty path does not leave the line of an earlier one.
	pathDrawNode_->clear();
	if (!segments)
		return;
	std::vector<Point> points;
	// 25 points for each segment. The loop stops short of the end, which is added after it.
	for (double way = 0; way < segments; way += 0.04)
		points.push_back(at(way));
	points.push_back(at(segments));
	pathDrawNode_->lines(points, {0, 0, 0, 60}, TinySaveDogStage::WIDTH_LINE);
	guideHand_->stopAllActions();
	guideHand_->setVisible(true);
	// The path is captured by value, as the action lives on after this method. Each segment gets
	// the same share of playTime, however long it is.
	auto trace = change(guideDrawLineCfg_["playTime"].toReal(1), [at, segments](Node &hand) -> Progress {
		return [at, segments, &hand](double share) { hand.setPosition(at(share * segments)); };
	});
	guideHand_->run(sequence({trace, hide()}));
}

void TinySaveDogView::hideGuideDrawLine()
{
	guideHand_->stopAllActions();
	nodeGuideDrawLine_->setVisible(false);
}

} // namespace game
