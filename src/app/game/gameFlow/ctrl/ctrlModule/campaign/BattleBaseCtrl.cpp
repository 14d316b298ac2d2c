#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game {

namespace {

constexpr double longestWait = 30; // seconds for an answer: a battle isn't held up by a server that never gives one
constexpr int mostReports = 3;     // while the battle waits

} // namespace

const Controller<BattleBaseCtrl> battleBaseCtrlEntry{"BattleBaseCtrl", Stage::EARLY};

void BattleBaseCtrl::onMessageRegister()
{
	push("battleBegunSync", [this](const Value &content) { begun_ = content; });
}

bool BattleBaseCtrl::hasBegun(const Value &battleData) const
{
	if (!begun_["battleType"])
		return false;
	for (const char *key : {"battleType", "chapterID", "sectionID", "targetUID", "bossID", "titanID", "teamIdx", "hard"})
		if (begun_[key].toWhole() != battleData[key].toWhole())
			return false;
	return true;
}

void BattleBaseCtrl::req_battleBegin(const Value &battleData, const Value &party)
{
	Value asked = Value::table({{"party", party}});
	for (const char *key :
		 {"battleType", "chapterType", "chapterID", "sectionID", "targetUID", "bossID", "titanID", "teamIdx", "hard"})
		asked.set(key, battleData[key]);
	auto answer = [this, battleData, asking = ++lastAsked_](const Value &content, bool result) {
		if (asking != lastAsked_)
			return;
		lastAsked_++;
		send("MESSAGE_BATTLE_BEGIN_RET",
			 {{"result", result}, {"battleType", battleData["battleType"]}, {"battleData", battleData}, {"content", content}});
	};
	if (report_.isOpen()) // the server forgets the last battle when the next one begins
		sendReport();
	stop("patience");
	request(
		"battleBegin", asked, [answer](const Value &content) { answer(content, true); }, [answer](int) { answer({}, false); });
}

// --- the end

void BattleBaseCtrl::req_battleEnd(int sectionID, const Value &btResult)
{
	battleInfo = {};
	report_.open("battleEnd", Value::table({{"sectionID", sectionID}, {"btResult", btResult}}));
	isAwaited_ = true;
	stop("patience");
	call("patience", flow([this](Context &) -> Flow<> {
			 for (int i = 0; i < mostReports && report_.isOpen(); i++) {
				 sendReport();
				 co_await g_t::delay(longestWait);
			 }
			 if (std::exchange(isAwaited_, false)) // the player goes on, and sees the reward after the next login
				 send("MESSAGE_PVE_END_RET", {{"content", Value()}});
		 }));
}

void BattleBaseCtrl::sendReport()
{
	report_.send([this](auto &&...asked) { request(asked...); }, [this](const Value &content) { takeEnd(content); });
}

void BattleBaseCtrl::takeEnd(const Value &content)
{
	battleInfo = content;
	if (std::exchange(isAwaited_, false)) {
		stop("patience");
		send("MESSAGE_PVE_END_RET", {{"content", content}});
	} else if (!getAllReward().empty()) {
		gameUtil::showLateReward(*this, getAllReward());
	}
}

void BattleBaseCtrl::req_battleRebirth()
{
	auto answer = [](int code) { send("MESSAGE_BATTLE_REBIRTH_RET", {{"code", code}, {"success", code == 0}}); };
	int times = gBattleMgr->battleState.getRebirthTimes() + 1;
	request(
		"battleRebirth", Value::table({{"times", times}}), [answer](const Value &) { answer(0); },
		[answer](int code) { answer(code == MsgCenter::notSent ? MsgCenter::linkLost : code); });
}

void BattleBaseCtrl::reqUseBattleItem(int itemID)
{
	auto answer = [itemID](bool result) { send("MESSAGE_USER_BATTLE_ITEM", {{"result", result}, {"itemID", itemID}}); };
	request(
		"battleUseItem", Value::table({{"itemID", itemID}}), [answer](const Value &) { answer(true); },
		[answer](int) { answer(false); });
}

void BattleBaseCtrl::reqSweep(int sectionID, int count, bool isFree)
{
	auto done = [](const Value &content) {
		Value all = Value::list();
		for (const Value &sweep : content["rewards"].items())
			for (const Value &thing : sweep["reward"].items())
				all.push(thing);
		gameUtil::commonShowReward({.rewards = all});
		send("MESSAGE_PVE_SWEEP");
	};
	request("battleSweep", Value::table({{"sectionID", sectionID}, {"count", count}, {"isFree", isFree}}), done,
			[](int) { send("MESSAGE_PVE_SWEEP"); });
}

Value BattleBaseCtrl::getAllReward() const
{
	Value all = Value::list();
	for (const Value &list : {getFirstReward(), getResultReward(), getRepeatReward()})
		for (const Value &reward : list.items())
			all.push(reward);
	return all;
}

static std::string speedSetting(int battleType)
{
	return "Game:Battle:speedUp" + std::to_string(battleType) + "-integer";
}

void BattleBaseCtrl::storeSpeedUpBattleState(int battleType, int state) const
{
	ZadaDConfigSet(speedSetting(battleType), state, {.byUID = true});
}

int BattleBaseCtrl::restoreSpeedUpBattleState(int battleType) const
{
	return ZadaDConfigGet(speedSetting(battleType), {.byUID = true}).toInt(BattleDef::SpeedUpBattleState::Disabled);
}

void BattleBaseCtrl::onEnterGame()
{
	send("MESSAGE_BATTLE_CTRL_ON_ENTER_GAME");
	report_.enter(ctrl<PlayerBaseCtr>().getPlayerID());
	if (report_.isOpen())
		sendReport();
}

void BattleBaseCtrl::resetData(bool backToLogin)
{
	if (!backToLogin) // the battle goes on
		return;
	battleInfo = begun_ = {};
	isAwaited_ = false;
	stop("patience");
}

} // namespace game
