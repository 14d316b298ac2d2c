/*
 * Sends the requests of a battle, from its beginning to its end or a sweep, and turns their
 * outcomes into messages. A refusal sends the same message as a success, so a screen that waits
 * for it is released either way. battleInfo holds the last battle's result, from the answer to
 * battleEnd until the next battleEnd or a reset.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/BattleBaseCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<BattleBaseCtrl> entry{"BattleBaseCtrl", Stage::EARLY};

void BattleBaseCtrl::req_battleBegin(const Value &battleData, const Value &party)
{
	Value asked = Value::table({{"party", party}});
	// Only these keys go to the server. The whole battleData stays in the lambda and comes back
	// with the message, so the receiver needn't keep it.
	for (const char *key : {"battleType", "chapterType", "chapterID", "sectionID", "targetUID", "bossID", "titanID", "teamIdx", "hard"})
		asked.set(key, battleData[key]);
	auto answer = [battleData](const Value &content, bool result) {
		send("MESSAGE_BATTLE_BEGIN_RET",
			 {{"result", result}, {"battleType", battleData["battleType"]}, {"battleData", battleData}, {"content", content}});
	};
	request("battleBegin", asked, [answer](const Value &content) { answer(content, true); }, [answer](int) { answer({}, false); });
}

void BattleBaseCtrl::req_battleEnd(int sectionID, const Value &btResult)
{
	// Cleared before the request, so that nobody reads the previous battle's result while this one
	// is open.
	battleInfo = {};
	auto answer = [this](const Value &content) {
		battleInfo = content;
		send("MESSAGE_PVE_END_RET", {{"content", content}});
	};
	// A refusal runs through the same lambda with empty content: battleInfo stays empty, and the
	// message still goes out.
	request("battleEnd", Value::table({{"sectionID", sectionID}, {"btResult", btResult}}), answer, [answer](int) { answer({}); });
}

void BattleBaseCtrl::req_battleRebirth()
{
	// Code 0 stands for success; a refusal passes its own code on.
	auto answer = [](int code) { send("MESSAGE_BATTLE_REBIRTH_RET", {{"code", code}, {"success", code == 0}}); };
	request("battleRebirth", Value::table(), [answer](const Value &) { answer(0); }, answer);
}

void BattleBaseCtrl::reqUseBattleItem(int itemID)
{
	auto answer = [itemID](bool result) { send("MESSAGE_USER_BATTLE_ITEM", {{"result", result}, {"itemID", itemID}}); };
	request("battleUseItem", Value::table({{"itemID", itemID}}), [answer](const Value &) { answer(true); }, [answer](int) { answer(false); });
}

void BattleBaseCtrl::reqSweep(int sectionID, int count, bool isFree)
{
	auto done = [](const Value &content) {
		// Each sweep has a reward list of its own. They are joined into one for a single reward
		// screen: two sweeps with 2 and 3 things give 5 entries, and equal things aren't added up.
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
	// The order is first, result, repeat; an empty list adds nothing.
	for (const Value &list : {getFirstReward(), getResultReward(), getRepeatReward()})
		for (const Value &reward : list.items())
			all.push(reward);
	return all;
}

// Each battle type has its own key, type 3 for example "Game:Battle:speedUp3-integer". Storing and
// restoring must both build it here and both use byUID, or the state isn't found again.
static std::string speedSetting(int battleType) { return "Game:Battle:speedUp" + std::to_string(battleType) + "-integer"; }

void BattleBaseCtrl::storeSpeedUpBattleState(int battleType, int state) const
{
	ZadaDConfigSet(speedSetting(battleType), state, {.byUID = true});
}

int BattleBaseCtrl::restoreSpeedUpBattleState(int battleType) const
{
	return ZadaDConfigGet(speedSetting(battleType), {.byUID = true}).toInt(BattleDef::SpeedUpBattleState::Disabled);
}

void BattleBaseCtrl::onEnterGame() { send("MESSAGE_BATTLE_CTRL_ON_ENTER_GAME"); }
void BattleBaseCtrl::resetData(bool) { battleInfo = {}; }

} // namespace game
