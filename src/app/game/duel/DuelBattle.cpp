/*
 * Runs one duel as a set of flows. play() opens the view and awaits rounds(), where each pass
 * picks a hero, waits for a wish and carries it out through strike() or revive(), or lets skip()
 * settle the fight in one request. Wishes come in through wish(), while skipping, auto mode and
 * leaving are flags that the flows test. The rival's power is read anew from DuelCtrl, since
 * answers change it. StopPlay() ends the duel, and final() tidies up and may lead back to the
 * chapter.
 */
#include "app/game/duel/DuelBattle.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/LoadingDef.h"
#include "app/game/commonView/reward/levelUp.h"
#include "app/game/duel/DuelBattleView.h"
#include "app/game/duel/duelBoxes.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/window/Window.h"
#include "server/BattleEnum.h"

namespace game {

const Playable<DuelBattle> duelBattleEntry{"DuelBattle"};

namespace {

constexpr double timeScale = 1.3, untilAskedAgain = 3, longestAside = 3;
constexpr const char *others[] = {"DuelPreBattleView", "DuelHeroChooseView", "CommonRewardPreview", "DuelBattleDefeatView"};

} // namespace

Ref<DuelBattle> DuelBattle::current()
{
	return gGamePlay->getPlay<DuelBattle>("DuelBattle");
}

void DuelBattle::s1()
{
	call("clock", g_t::schedulerCtrl(*this));
}

void DuelBattle::BeginPlay(const Value &data)
{
	call("play", flow(this, &DuelBattle::play, data));
}

Flow<> DuelBattle::play(Context &c, Value data)
{
	// Kept for final(), which looks in it for the chapter to go back to.
	data_ = data.clone();
	duelID_ = data["duelID"].toInt();
	auto &duels = ctrl<DuelCtrl>();
	// Taken before the first blow, because the settlement is told how things stood on entry.
	onEnter_ = duels.getPower(duelID_);
	// With an unknown rival, or one already beaten, it ends before there is a view, which is why
	// final() tests view_.
	if (!DuelRead::rival_getCfg(duelID_) || onEnter_.isBeaten()) {
		StopPlay({});
		co_return;
	}
	getScheduler()->setTimeScale(timeScale);
	keepScreenOn(true); // heroes fight by themselves
	listenToEnds();
	view_ = gUIMgr->showBox<DuelBattleView>({.duelID = duelID_});
	endWith(view_);
	soundAux->loadBattleSheets();
	// The view runs on the duel's own clock, so the time scale holds for it too.
	view_->node.setTiming(getScheduler()->getVandoScheduler(), getScheduler()->getActionManager());
	if (!duels.getDuelHasEntered(duelID_)) {
		auto versus = gUIMgr->showBox<DuelPreBattleView>({.duelID = duelID_});
		// The factor makes up for the faster clock: 2.6 of its seconds are 2 real ones.
		co_await g_t::delay(2 * timeScale);
		gUIMgr->closeByName("DuelPreBattleView");
		// Noted only after the box has been shown, so a duel broken off earlier shows it again.
		duels.setDuelHasEntered(duelID_);
	}
	co_await c.call("rounds", flow(this, &DuelBattle::rounds));
	gLoadingMgr->closeLoading(LoadingDef::Tag::Duel_BattleSkip); // he may have fallen before the skip was asked for
	if (!hasLeft_)
		co_await c.call("chest", chestSeen());
	closeOthers();
	if (duels.getPower(duelID_).isBeaten() && !hasLeft_) {
		auto settlement = gUIMgr->showBox<DuelSettlementView>({.duelID = duelID_, .onEnter = onEnter_, .rewards = rewards_});
		// Only an outpost waits for the settlement to be closed; for other types the play ends
		// right after showing it.
		if (DuelRead::rival_get_duelType(duelID_) == DuelEnum::OUTPOST) {
			co_await c.call("settlement", settlement->closed());
			co_await c.call("level", flow(gameUtil::tabPlayerUpgrade)); // before a guide leads to what it opens
		}
	}
	StopPlay({});
}

// --- rounds

Flow<> DuelBattle::rounds(Context &c)
{
	auto &duels = ctrl<DuelCtrl>();
	for (bool isFirst = true; !duels.getPower(duelID_).isBeaten(); isFirst = false) {
		// skipBattle() only sets the flag. The request is made here, between two passes, so it
		// can't overlap a strike.
		if (isSkipping_) {
			co_await c.call("skip", flow(this, &DuelBattle::skip));
			continue;
		}
		auto heroes = duels.getHeroFightInfoList(duelID_, isWeakestFirst_);
		// Only the front of the list is looked at, so those who can fight must come first in it. 0
		// means that nobody can strike.
		heroID_ = !heroes.empty() && heroes.front().canFight ? heroes.front().heroID : 0;
		Tab change = view_->tabChangeHero(heroID_), enter = isFirst ? view_->tabEnter() : Tab();
		co_await c.call("enter", g_t::join(change, enter));
		// On the first pass nobody has fallen in this play yet, so no defeat is shown.
		if (!heroID_ && !isFirst) {
			co_await c.call("chest", chestSeen());
			showDefeat();
		}
		// Choosing a hero stays in this loop. A blow, a skip, or a revival when nobody could
		// strike leads back to the outer one, which reads the heroes again.
		for (bool isStruck = false; !isStruck && !isSkipping_;) {
			// Without a hero, auto mode would wish for a blow that can't be struck, over and over
			// and without a pause.
			if (isAuto_ && !heroID_)
				switchAutoFight();
			view_->enableFight(true);
			isWaiting_ = true;
			wish_ = isAuto_ ? Wish::FIGHT : Wish::NONE;
			while (wish_ == Wish::NONE && !isSkipping_)
				co_await g_t::delay(0);
			isWaiting_ = false;
			view_->enableFight(false);
			Wish what = std::exchange(wish_, Wish::NONE);
			// A skip asked for during the wait goes before any wish.
			if (isSkipping_)
				break;
			if (what == Wish::FIGHT && heroID_) {
				co_await c.call("strike", flow(this, &DuelBattle::strike));
				isStruck = true;
			} else if (what == Wish::CHOOSE) {
				heroID_ = wishedHero_;
				Tab chosen = view_->tabChangeHero(heroID_);
				co_await c.call("change", chosen);
			} else if (what == Wish::REVIVE) {
				bool isRevived = co_await c.call("revive", flow(this, &DuelBattle::revive, int(wishedHero_)));
				if (isRevived && !heroID_)
					break; // he may be the one who strikes next
			}
		}
	}
}

void DuelBattle::wish(Wish what, int heroID)
{
	// Heard only while rounds() waits, and the first wish counts: a second tap before it is taken
	// up is dropped.
	if (!isWaiting_ || wish_ != Wish::NONE)
		return;
	wish_ = what;
	wishedHero_ = heroID;
}

// The blow is shown while the server is asked; what it has done is shown when both are through.
Flow<> DuelBattle::strike(Context &c)
{
	auto &duels = ctrl<DuelCtrl>();
	battle::DuelPower before = duels.getPower(duelID_);
	// Looked up before the request, since the answer may change the hero's power. It stays 0 if he
	// isn't in the list.
	int64_t damage = 0;
	for (const auto &hero : duels.getHeroFightInfoList(duelID_))
		if (hero.heroID == heroID_)
			damage = hero.power;
	auto segments = int64_t(DuelRead::rival_get_duelPower(duelID_).size());
	// Foretells the end so that the right attack can be shown before the answer is in. With 3
	// segments, a blow of 500 against 500 left kills in segment 3, but not in segment 2, nor if
	// the rival is endless.
	bool isKill = before.powerIdx == segments && !DuelRead::rival_get_isEndless(duelID_) && before.leftPower <= damage;
	auto shown = c.call("attack", view_->tabAttack(isKill));
	Value answer = co_await c.call(
		"answer", ask(c, "MESSAGE_DUEL_RESPONSE_HERO_BATTLE", [this] { ctrl<DuelCtrl>().req_duelBattleReq(duelID_, heroID_); }));
	co_await shown;
	rewards_ = answer["content"]["duelReward"];
	battle::DuelPower after = duels.getPower(duelID_);
	Tab effect = view_->tabTakeEffect(damage, after, rewards_);
	co_await c.call("effect", effect);
	for (const auto &hero : duels.getHeroFightInfoList(duelID_))
		if (hero.heroID == heroID_ && hero.canFight && !answer["success"].toBool() && isAuto_)
			switchAutoFight(); // he would be refused again and again
	co_await c.call("rival", nextRival());
}

Tab DuelBattle::nextRival() const
{
	battle::DuelPower now = ctrl<DuelCtrl>().getPower(duelID_); // others of the alliance may have struck meanwhile
	// If the view already shows the right rival, or he is beaten, a short pause takes the place of
	// the change.
	return now.isBeaten() || view_->showsRivalOf(now.powerIdx) ? g_t::delay(0.1) : view_->tabChangeRival(now.powerIdx);
}

// What was in a chest can be looked at for a while before a larger box covers it.
Tab DuelBattle::chestSeen()
{
	// Ends with the aside or after longestAside, whichever is first, and at once if nothing is
	// playing.
	return hasSub("aside") ? g_t::select(tabProxy("aside"), longestAside) : Tab();
}

Flow<> DuelBattle::skip(Context &c)
{
	// Kept for the defeat box, since DuelCtrl holds the later power once the answer is in.
	beforeSkip_ = ctrl<DuelCtrl>().getPower(duelID_);
	Value answer = co_await c.call(
		"answer", ask(c, "MESSAGE_DUEL_RESPONSE_BATTLESKIPREQ", [this] { ctrl<DuelCtrl>().req_duelBattleSkipReq(duelID_); }));
	rewards_ = answer["content"]["duelReward"];
	gLoadingMgr->closeLoading(LoadingDef::Tag::Duel_BattleSkip);
	// Cleared only now, so that skipBattle() turns down a second skip meanwhile. Left set, it
	// would make rounds() skip again.
	isSkipping_ = false;
	hasSkipped_ = true;
	view_->showRivalPower(ctrl<DuelCtrl>().getPower(duelID_));
	co_await c.call("rival", nextRival());
	if (!isAuto_ && !ctrl<DuelCtrl>().getPower(duelID_).isBeaten()) // whoever is left goes on by himself
		switchAutoFight();
}

Flow<bool> DuelBattle::revive(Context &c, int heroID)
{
	constexpr int mostTimes = 3;
	Value answer =
		co_await c.call("answer", ask(
									  c, "MESSAGE_DUEL_RESPONSE_HERO_REVIVE",
									  [this, heroID] { ctrl<DuelCtrl>().req_duelReviveReq(duelID_, heroID); }, mostTimes));
	co_return answer["success"].toBool();
}

// Asks until the server has answered: again when the link is back, or after a while.
Flow<Value> DuelBattle::ask(Context &c, std::string message, std::function<void()> send, int mostTimes)
{
	for (int times = 1;; times++) {
		// The wait begins before the sending, so an answer that comes at once isn't missed.
		auto waiting = c.call("waiting", g_t::waitMessage(message));
		send();
		Value answer = co_await waiting;
		// Only a lost link is asked again; a refusal is an answer like any other. A mostTimes
		// below 1 is never reached, so then there is no limit.
		if (answer["code"] != MsgCenter::linkLost || times == mostTimes)
			co_return answer;
		Tab back = g_t::waitMessage("MESSAGE_DUEL_CTRL_ON_ENTER_GAME");
		co_await c.call("again", g_t::select(back, untilAskedAgain));
	}
}

// --- wishes that are heard at any time

void DuelBattle::leaveBattle()
{
	// Set before the stop, because play() goes on after the rounds and tests it.
	hasLeft_ = true;
	if (auto playing = getSub("play"))
		playing->stop("rounds");
}

void DuelBattle::skipBattle()
{
	if (isSkipping_ || ctrl<DuelCtrl>().getPower(duelID_).isBeaten())
		return;
	constexpr double longest = 30;
	// Auto mode is off during the skip, and skip() turns it on again if the rival still stands.
	isAuto_ = false;
	isSkipping_ = true;
	view_->updateAutoFight();
	gLoadingMgr->showLoading({.tag = LoadingDef::Tag::Duel_BattleSkip, .loadingMsg = i18nt(141096), .timeOut = longest});
}

void DuelBattle::switchAutoFight()
{
	isAuto_ = !isAuto_;
	view_->updateAutoFight();
	// The rounds may already be waiting for a wish, so the blow is asked for now.
	if (isAuto_ && heroID_)
		fight();
}

// --- boxes

void DuelBattle::showHeroChoice() const
{
	gUIMgr->showBox<DuelHeroChooseView>({.duelID = duelID_});
}

void DuelBattle::showDefeat()
{
	closeOthers();
	// Used up here, so only the first defeat after a skip is measured from the power before it.
	bool isAfterSkip = std::exchange(hasSkipped_, false);
	gUIMgr->showBox<DuelBattleDefeatView>({.duelID = duelID_,
										   .before = isAfterSkip ? beforeSkip_ : ctrl<DuelCtrl>().getPower(duelID_),
										   .rewards = rewards_,
										   .isAfterSkip = isAfterSkip});
}

void DuelBattle::playAside(const Tab &show)
{
	// Only one aside plays at a time, and chestSeen() finds it by this name.
	stop("aside");
	call("aside", show);
}

void DuelBattle::closeOthers() const
{
	view_->hidePartnerDetail();
	for (const char *name : others)
		gUIMgr->closeByName(name);
}

// --- the end

void DuelBattle::listenToEnds()
{
	for (const char *name : {"MESSAGE_DUEL_ACTIVITY_TIMEOVER", "MESSAGE_DUEL_ACTIVITY_CLOSE"})
		listen(*this, name, [this](const Value &message) {
			// The message may be about another duel.
			if (message["duelID"] != duelID_)
				return;
			ZadaDShowMsgTip(i18nt(550066));
			closeOthers();
			StopPlay({});
		});
	listen(*this, "MESSAGE_ALLIANCE_KICKEDOUT", [this](const Value &) {
		if (DuelRead::rival_get_duelType(duelID_) != DuelEnum::ALLIANCE)
			return;
		closeOthers();
		StopPlay({});
	});
}

void DuelBattle::StopPlay(const Value &data)
{
	// Ends can overlap, as when time runs out while play() is finishing; only the first counts.
	if (std::exchange(isStopped_, true))
		return;
	isReplaced_ = bool(data["isReplaced"]);
	stop();
}

void DuelBattle::final()
{
	// The duel may be stopped in the middle of a skip, with the loading still shown.
	gLoadingMgr->closeLoading(LoadingDef::Tag::Duel_BattleSkip);
	if (view_) {
		keepScreenOn(false);
		soundAux->quitBattle();
		view_->restoreMusic();
		if (!view_->isClosed())
			gUIMgr->close(ViewRef<basePanel>(view_), true);
	}
	send("MESSAGE_DUEL_BATTLE_FINAL", {{"duelID", duelID_}});
	// A play stopped with isReplaced doesn't jump back to the chapter.
	if (data_["chapterID"] && !isReplaced_)
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::BATTLE, Value::table({{"ani", false}, {"chapterID", data_["chapterID"]}}));
}

} // namespace game
