/*
 * Shows the gem game and judges its limits. onInit builds the view of the gem board and fills the
 * scene from the section; the game then calls tabEnterShow, beginPlay, the round methods and
 * tabEndPlayShow in that order. Score gems fly to the counter, and the landing of the last one
 * that is needed calls EndPlay for the win. Time and moves are watched here, too, but they lose
 * the game only while its own score falls short. The hint loop runs as a part of the game and
 * shows nothing while a move is being resolved.
 */
#include "app/game/TinyGame/TinyGemMatchView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/specialBattleRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "battle/BattleAssistant.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <numbers>

namespace game {

const Screen<TinyGemMatchView> tinyGemMatchViewScreen{"TinyGemMatchView"};

using namespace specialBattleRead;

constexpr double patience = 6; // seconds until a hint

TinyGemMatchView::TinyGemMatchView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	// Without a game the box just closes; a running game is fled from, without the closing show;
	// once it is over the button does nothing, as the game closes the view itself.
	child<Button>("Button_close")->setClickCallback([this] {
		if (!args_.game)
			closePanel();
		else if (!args_.game->getIsGameOver())
			args_.game->EndPlay(false, true);
	});
	child("nodeCharacter")->addChild(avatar_->getNode());
	avatar_->setViewFlip(true);
	avatar_->setExtraScale(0.62);
}

void TinyGemMatchView::onInit(const Args &args)
{
	args_ = args;
	if (!args.game) // somebody only looks at it
		return;
	gemBoardView = std::make_unique<GemBoardView>(GemBoardView::Host{
		.contentNode = child("contentNode"),
		.effectContainer = child("effectContainer"),
		.comboNode = child("comboNode"),
		.mainContext = args.game.get(),
		.notifyUserInput = [gems = args.gems](const GemInput &input) { gems->notifyUserInput(input); },
		.playShakerEffect = [this](double seconds,
								   int strength) { node.as<AnimShaker>()->run(seconds, {.diff_max = strength}); }});
	gemBoardView->flag_isNeedPlayEffectGemDisappear = true;
	gemBoardView->flag_isShowBoomGemColEffect = false; // nobody stands up there
	setLocalString(child<Label>("labelStoryName"), i18nt(section_get_title(section())));
	child<Sprite>("imgScoreGemIcon")->setSpriteFrame(resourceRead::getIcon(section_get_specialIcon(section())), false);
	if (int64_t scene = sceneID()) {
		child<Sprite>("imgBackground")->setSpriteFrame(resourceRead::getIcon(scene));
		fitLand();
	}
	gameUnitViewsUtils::updateAvatarPalaceView(*avatar_, section_get_character(section()));
	gameUnitBaseView::Talk talk{.pos = {-20, 385}, .least = 5, .most = 6};
	for (const Value &text : section_get_getPointTalk(section()).items())
		talk.txtList.push_back(i18nt(text));
	avatar_->enabledClickTalk(talk);
	avatar_->setBtnEnabled(false);
	limits_.node.setVisible(false);
	if (args.game->getMaxGameplayTime())
		limits_.enableTimeLimit();
	if (args.game->getMaxGameplayRound())
		limits_.enableRoundLimit();
	updateScore(false);
}

// The greater scale wins, so the picture covers the screen and 40 more in height: 1000 by 1000 on
// a screen of 750 by 1334 gets max(0.75, 1.374), and its sides hang over.
void TinyGemMatchView::fitLand()
{
	Ref<Node> land = child("imgBackground");
	Size picture = land->getContentSize(), room = director().screen().size;
	land->setScale(std::max(room.width / picture.width, (room.height + 40) / picture.height));
}

// Goes from the small frame at share 0 to the whole screen with 20 more in height at share 1. On
// 750 by 1334 a share of 0.5 gives 525 by 857, a border that is 24 larger each way, and the land
// 37.5 below the middle.
void TinyGemMatchView::growLand(double share)
{
	Size small{300, 360}, full = director().screen().size;
	Size size{small.width + (full.width - small.width) * share, small.height + (full.height + 20 - small.height) * share};
	child("maskHerobackground")->setContentSize(size);
	child("bgHero")->setContentSize(size.width + 24, size.height + 24);
	constexpr double missing = 75; // the land ends above the small frame's lower edge; later the board covers that
	child("imgBackground")->setPosition(size.width / 2, size.height / 2 - missing * (1 - share));
}

void TinyGemMatchView::onResize()
{
	fitLand();
	growLand(1);
}

int64_t TinyGemMatchView::sceneID() const
{
	return gConfig->getServerConfig("field_state", section_get_sectionField(section()), true)["scene"].toWhole();
}

void TinyGemMatchView::onDestroy(bool cleanup, bool byExit)
{
	basePanel::onDestroy(cleanup, byExit);
	// The view may go while the music is faded, so the volume returns to the full setting.
	setMusic(1);
}

// Scales the player's setting without changing it: 80 percent with a share of 0.5 plays at 40.
// Where there is no setting, the configured volume takes its place.
void TinyGemMatchView::setMusic(double share)
{
	auto bgm = SoundDef::MusicType::BGM;
	double percent = soundAux->getVolumePercentBgm().value_or(SoundAux::getVolumeConfig(bgm)) * share;
	audio().setControlValue(Audio::bgm, SoundDef::VolumeInfo[bgm].control, SoundAux::parseVolumePercent(bgm, percent));
}

// --- how it begins: the land grows out of a frame, the music fades and is another one

Tab TinyGemMatchView::tabEnterShow()
{
	return flow(this, &TinyGemMatchView::enterShow);
}

Flow<> TinyGemMatchView::enterShow(Context &)
{
	// Brings the volume back however the flow ends, even if it is stopped in the middle of the
	// fade.
	AtEnd volume{[this] { setMusic(1); }};
	Ref<Node> black = child("imgBlackLayer"), board = child("contentNode"), title = child("bgTitle");
	NodeList late{child("nodeTop"), child("scoreInfoNode"), child("nodeCharacter")};
	for (auto &part : {late[0], late[1], late[2], board}) {
		part->setCascadeOpacityEnabledEx(true);
		part->setOpacity(0);
	}
	title->setCascadeOpacityEnabledEx(true);
	growLand(0);
	black->setVisible(true);
	black->setOpacity(178);
	node.run(change(7.0 / 6, [this](Node &) -> Progress { return [this](double share) { setMusic(1 - share); }; }));
	co_await g_t::delay(7.0 / 6);
	// Changed while the volume is at 0. A scene without music of its own keeps the old one, which
	// fades in again.
	if (std::string music = resourceRead::scene_getBGMRes(sceneID()); !music.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music}});
	title->run(fadeOut(0.2));
	node.run(change(0.2, [this](Node &) -> Progress { return [this](double share) { setMusic(share); }; }));
	co_await g_t::delay(0.2);
	node.run(change(0.35, [this](Node &) -> Progress { return [this](double share) { growLand(share); }; }));
	board->run(fadeIn(0.15));
	// Longer than the 0.35 of the growth, so the frame has its full size when it is hidden. The
	// whole intro takes 7/6 + 0.2 + 0.4 + 0.2, about 1.97 seconds.
	co_await g_t::delay(0.4);
	child("bgHero")->setVisible(false);
	black->setVisible(false);
	for (auto &part : late)
		part->run(fadeIn(0.2));
	co_await g_t::delay(0.2);
}

void TinyGemMatchView::beginPlay()
{
	limits_.node.setVisible(args_.game->getMaxGameplayTime() || args_.game->getMaxGameplayRound());
	if (args_.game->getMaxGameplayTime()) {
		// timer_ has to be set before the first update, which takes it off again if the time is
		// up.
		timer_ = node.schedule([this](double) { updateTimeLimit(); }, 0.5);
		updateTimeLimit();
	}
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_special_start", .addToObj = child("scoreInfoNode"), .isAutoRemove = true});
	if (Value text = section_get_beginTalk(section()))
		avatar_->insertTalk(i18nt(text), 3);
	setBattleHintEnable(true);
}

// --- rounds and limits. Who has enough gems has won, even if the last ones are still flying.

void TinyGemMatchView::onMessageListener()
{
	// From here until the next onGameplay_BeginRound a move is under way; the hints and the time
	// limit both depend on this.
	listen("MESSAGE_BATTLE_GEM_INPUT_SUCCESS", [this] { isInWaitInputState_ = false; });
}

void TinyGemMatchView::onGameplay_BeginRound(int round)
{
	battleHintInterval_ = patience;
	isInWaitInputState_ = true;
	// The current move still counts as left: with a limit of 20, round 1 shows 20 and round 20
	// shows 1.
	limits_.updateRound(args_.game->getMaxGameplayRound() - round + 1);
	send("MESSAGE_BATTLE_WAIT_INPUT");
	// The time ran out during the last move, whose gems were still allowed to count; now it is
	// decided.
	if (isFailTimeOut_)
		lose();
}

void TinyGemMatchView::onGameplay_EndRound(int round)
{
	// Comes before the next BeginRound, which does nothing once the game is lost here.
	if (int limit = args_.game->getMaxGameplayRound(); limit && limit <= round)
		lose();
}

void TinyGemMatchView::updateTimeLimit()
{
	int limit = args_.game->getMaxGameplayTime();
	int64_t passed = std::min<int64_t>(limit, args_.game->getGameplaySeconds());
	limits_.updateTimeLimit(double(passed));
	if (passed < limit)
		return;
	// The timer goes, so this happens once. A move that is still being shown may yet bring the
	// missing gems, so the loss then waits for the next round.
	node.unschedule(timer_);
	inputBlock_->setVisible(true);
	isFailTimeOut_ = true;
	if (isInWaitInputState_)
		lose();
}

// With enough gems burst the game is won as soon as they have landed, so no limit may end it
// first.
void TinyGemMatchView::lose()
{
	if (!args_.game->isReached())
		args_.game->EndPlay(false);
}

// --- the score

void TinyGemMatchView::boomScoreGems(const std::vector<GemPtr> &gems)
{
	if (gems.empty())
		return;
	soundAux->playName(section_get_soundElim(section()));
	for (auto &gem : gems)
		fly(gem);
	if (!args_.game->getIsGameOver())
		avatar_->showTalk();
}

// In a bow, ever faster.
void TinyGemMatchView::fly(const GemPtr &gem)
{
	Ref<Sprite> copy = make<Sprite>(gemRead::getGemIcon(gem->gemFactionType, gem->gemKindType, gem->gemEffectType));
	Rect cell = gemBoardView->convRL2Rect(gem->row, gem->col);
	copy->setContentSize(cell.width * GemNode::gemSpriteShare, cell.height * GemNode::gemSpriteShare);
	nodeScoreIconContainer_->addChild(copy, 10);
	Point from = nodeScoreIconContainer_->toNode(gemBoardView->convRL2PosWP(gem->row, gem->col)), way = from * -1;
	copy->setPosition(from);
	// 365 units a second, but at least 5/6 of a second: 730 away takes 2 seconds, 200 away takes
	// 5/6. The least distance of 1 keeps the division below from 0.
	double distance = std::max(1.0, way.length()), seconds = std::max(distance / 365, 5.0 / 6);
	double aside = (randomWhole(1, 3) > 2 ? 1 : -1) * randomWhole(10, 20) / 100.0 * distance;
	// The bow first leads away from the target, by 15 to 40 percent of the way, and 10 to 20
	// percent to one side. From (300, 0) with 20 back and 10 aside it is (360, -30). {-way.y,
	// way.x} is the way turned by a right angle and just as long, hence the division by distance.
	Point bow = from + way * (-randomWhole(15, 40) / 100.0) + Point{-way.y, way.x} * (aside / distance);
	copy->run(sequence({scaleTo(seconds * 36 / 61, 1.5)}));
	copy->run(sequence({rotateTo(seconds * 16 / 61, 25), rotateTo(seconds * 36 / 61, 0)}));
	// The gem counts only after landing and fading, and the removal comes last because the
	// sequence runs on the copy itself.
	copy->run(sequence({eased(bezierTo(seconds, bow, bow, {}), "inSine"), scaleTo(1.0 / 30, 1), call([this] {
							auto hit = ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_special_puzzle_target",
																	.addToObj = nodeScoreIconContainer_,
																	.isAutoRemove = true});
							if (hit.node)
								hit.node->setRotation(randomReal() * 360);
						}),
						fadeOut(0.1), call([this] { addOneScore(); }), removeSelf()}));
}

void TinyGemMatchView::addOneScore()
{
	soundAux->playName(section_get_soundCollect(section()));
	// More gems may fly than are wanted, so the count stops at the target. Those that land after
	// the win find the game over and don't end it again.
	currScore_ = std::min(currScore_ + 1, args_.game->getMaxScore());
	updateScore(true);
	if (currScore_ < args_.game->getMaxScore() || args_.game->getIsGameOver())
		return;
	soundAux->playName(section_get_soundWin(section()));
	args_.game->EndPlay(true);
}

void TinyGemMatchView::updateScore(bool isAnimated)
{
	constexpr int tag = 5345;
	constexpr double perSecond = 68; // percent
	int target = args_.game->getMaxScore();
	child<Label>("labScore")->setString(groupThousands(currScore_) + "/" + groupThousands(target));
	double percent = 100.0 * currScore_ / target, from = scoreProgressBar_->getPercent();
	// A bar that is still moving stops, and the new move sets out from the percentage it had
	// reached.
	scoreProgressBar_->stopActionByTag(tag);
	Ref<Node> glow = child("nodeEfxScoreProgressBar");
	auto show = [this, glow](double shown) {
		scoreProgressBar_->setPercent(shown);
		glow->setVisible(shown > 0 && shown < 100);
		glow->setPositionX(scoreProgressBar_->getContentSize().width * shown / 100);
	};
	if (!isAnimated || percent == from) {
		show(percent);
		return;
	}
	// From 20 to 54 percent takes half a second. The captures are copies, since the action runs on
	// after the method has returned.
	auto move = change(std::abs(percent - from) / perSecond,
					   [=](Node &) -> Progress { return [=](double share) { show(from + (percent - from) * share); }; });
	scoreProgressBar_->run(move, tag);
}

// --- hints

void TinyGemMatchView::setBattleHintEnable(bool enable)
{
	// Stopping first keeps it at one loop, even when it is enabled twice.
	args_.game->stop("sBattleHintLoop");
	stopHint();
	if (enable)
		args_.game->call("sBattleHintLoop", flow(this, &TinyGemMatchView::hintLoop));
}

// Who hesitates is shown a move, score gems first, again and again.
Flow<> TinyGemMatchView::hintLoop(Context &)
{
	constexpr double step = 0.25, again = 2;
	for (double waited = 0;; waited += step) {
		co_await g_t::delay(step);
		// Goes on below in two cases: the player has waited long enough, or a move is under way,
		// which clears the hint and the count.
		if (isInWaitInputState_ && waited < battleHintInterval_)
			continue;
		stopHint();
		waited = 0;
		if (!isInWaitInputState_)
			continue;
		// The first hint of a round needs the patience that onGameplay_BeginRound sets; later ones
		// follow every 2 seconds.
		battleHintInterval_ = again;
		Value move = battle::BattleAssistant::bestMove(
			args_.game->gemBoard().getAllGemList(), gConfig->getServerTable("gem_kind"),
			[](const battle::Gem &gem) { return gem.gemFactionType == battle::GemFactionTypeEnum::EXTRA ? 20 : 1; });
		// A cell that the move doesn't name is skipped, and so is one without a gem node.
		for (const char *which : {"curGem", "targetGem"})
			if (const Value &cell = move["opParam"][which])
				if (auto gem = gemBoardView->getGemNodeByRC(cell["row"].toInt(), cell["col"].toInt())) {
					gem->showHintAction();
					hinted_.push_back(gem);
				}
	}
}

void TinyGemMatchView::stopHint()
{
	// The list is emptied first, and nodes that have gone since the hint are skipped.
	for (auto &gem : std::exchange(hinted_, {}))
		if (gem)
			gem->stopHintAction();
}

// --- how it ends

Tab TinyGemMatchView::tabEndPlayShow(bool isWin)
{
	return flow(this, &TinyGemMatchView::endPlayShow, bool(isWin));
}

Flow<> TinyGemMatchView::endPlayShow(Context &c, bool isWin)
{
	inputBlock_->setVisible(true);
	Value text = isWin ? section_get_endTalk(section()) : Value(155045);
	if (text)
		avatar_->insertTalk(i18nt(text), 3);
	auto glow =
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_special_end_cycle", .addToObj = nodeScoreIconContainer_, .loop = true});
	glow.node->setLocalZOrder(-1);
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_special_end_target", .addToObj = child("scoreInfoNode"), .isAutoRemove = true});
	Tab tapped = g_t::click(child<Button>("inputBlockGame")); // which lies over everything
	co_await c.call("look", g_t::select(tapped, 1.5));
	avatar_->hideTalk();
	constexpr double seconds = 18 / 14.25;
	// moveTo counts in the parent's coordinates, so the parent converts the screen's centre.
	Point middle = nodeScoreIconContainer_->getParent()->toNode(director().screen().centre());
	nodeScoreIconContainer_->setLocalZOrder(100);
	nodeScoreIconContainer_->run(together({eased(moveTo(seconds, middle), "inOutSine"), scaleTo(seconds, 2)}));
	co_await g_t::delay(seconds);
	// The end of the film stops the wait below, which otherwise lasts 3 seconds.
	auto burst = videoMgr->newVideo(
		*this, {.name = {"vfx_ui_special_end_full1"}, .isAdditive = true, .onComplete = [&c] { c.stop("film"); }});
	burst->setPosition(node.getContentSize().width / 2, node.getContentSize().height / 2);
	node.addChild(burst, 100, "vfx_ui_special_end_full1");
	co_await c.call("film", g_t::delay(3)); // should it never come
}

} // namespace game
