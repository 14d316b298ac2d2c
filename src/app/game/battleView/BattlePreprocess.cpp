/*
 * Walks an action tree on arrival and applies to the logical state what playback will show only
 * later. preprocess() handles a node before its children, so handle() can leave flags for the
 * nodes below. Values share their records, so a set() on a copy lands in the node that playback
 * reads. For waves and game over the state is changed before the view is told, so the view finds
 * it up to date.
 */
#include "app/game/battleView/BattlePreprocess.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

#include <set>

namespace game {

using BattleDef::ActType, BattleDef::BattleSide;

// A node of an unknown kind is left out with all below it.
void BattlePreprocess::preprocess(const Value &actionData)
{
	int kind = actionData["actType"].toInt();
	if (!BattleDef::ActTypeConfig(kind))
		return;
	handle(actionData, kind, actionData["actParam"]);
	for (const Value &child : actionData["subActions"].items())
		preprocess(child);
}

void BattlePreprocess::handle(const Value &node, int kind, const Value &shared)
{
	Value param = shared; // the same record
	BattleState &state = gBattleMgr->battleState;
	auto &gems = *GameBattle::current()->gemClient;
	Value target = param["target"];
	std::string side = target["battleSide"].toText();
	int uniqueID = target["uniqueID"].toInt();
	switch (kind) {
	case ActType::BATTLE_BEGIN:
		state.setBattleCount(param["battleCount"].toInt());
		state.setBattleCountEnd(param["battleCount"].toInt(), false);
		battleView_->onPreprocess_BattleAction_BattleWaveBegin();
		break;
	case ActType::BATTLE_END:
		state.setBattleCountEnd(param["battleCount"].toInt(), true);
		battleView_->onPreprocess_BattleAction_BattleWaveEnd();
		break;
	case ActType::ROUND_BEGIN:
		battleView_->onPreprocess_BattleAction_RoundBegin(param["round"].toInt(), param["battleSide"] == BattleSide::ATTACKER);
		break;
	case ActType::ROUND_END:
		battleView_->onPreprocess_BattleAction_RoundEnd(param["round"].toInt(), param["battleSide"] == BattleSide::ATTACKER);
		break;
	case ActType::GAME_OVER:
		gBattleMgr->setIsGameOver(true);
		battleView_->onPreprocess_BattleAction_GameOver();
		break;
	case ActType::ELIMINATE_ATTACK:
		// Taken and cleared at once, so the flag marks a single elimination; several fills before
		// it count as one.
		if (std::exchange(flag_GEM_FILL_AFTER_DESTRUCT_, false))
			param.set("flag_GEM_FILL_AFTER_DESTRUCT", true);
		break;
	case ActType::EFFECT_BOARD_RESET:
	case ActType::EFFECT_BOARD_CHANGE: gems.gemBoard.isOperation = true; break;
	case ActType::GEM_FILL_AFTER_DESTRUCT:
		if (param["nextBoom"] || param["nextBoomAfterShuffle"])
			flag_GEM_FILL_AFTER_DESTRUCT_ = true;
		break;
	case ActType::GEM_ROUND_POINTS_SYNC: gems.gemBoard.isOperation = true; break;
	case ActType::SKILL_GROUP:
		// The wave is stored in the node because the state may be ahead by the time it is played:
		// a group that arrives in wave 1 keeps 1 even if the begin of wave 2 has been preprocessed
		// meanwhile.
		Value(node).set("battleCount", state.getBattleCount());
		if (param["caster"]["battleSide"] == BattleSide::ATTACKER) {
			battleView_->onPreprocess_BattleAction_AttackerSkillGroup(param["caster"]["uniqueID"].toInt());
			send("MESSAGE_BATTLE_SKILL_INPUT_SUCCESS");
		}
		break;
	case ActType::SKILL_ATTACK: onSkillAttack(node); break;
	case ActType::USE_ITEM: battleView_->items->onTaken(param["itemID"].toInt()); break;
	case ActType::ITEM_SKILL_GROUP:
		Value(node).set("battleCount", state.getBattleCount());
		battleView_->onPreprocess_BattleAction_ItemSkillGroup();
		send("MESSAGE_BATTLE_ITEM_INPUT_SUCCESS");
		break;
	case ActType::BUFF_ADD:
		// Without a target there is no unit to keep the buff for. The clone keeps the state's
		// record apart from the node's, so a change to one doesn't reach the other.
		if (target)
			state.logicalAddBuff(side, uniqueID, param.clone());
		break;
	case ActType::BUFF_LIFE_UPDATE:
		if (target)
			state.logicalUpdateBuffLife(side, uniqueID, param.clone());
		break;
	case ActType::BUFF_PARAMETER_UPDATE:
		if (target)
			state.logicalUpdateBuffParam(side, uniqueID, param["buffID"].toInt(), param["templateInfo"].clone());
		break;
	case ActType::BUFF_DESTROY:
		if (target)
			state.logicalRemoveBuff(side, uniqueID, param);
		break;
	case ActType::HERO_DEAD: onHeroDead(target); break;
	case ActType::DATA_SYNC_AFTER_MOVE:
		gBattleMgr->syncBattleData(node);
		if (param["refused"]) // nothing will follow that would let the next hero cast
			battleView_->casting->setCasterUniqueID({});
		// A refusal need not concern an item; without an itemID only the caster is released.
		if (param["refused"] && param["itemID"])
			battleView_->items->onRefused(param["itemID"].toInt());
		break;
	default: break;
	}
}

// Of several blows on one unit only the first may show that it missed.
void BattlePreprocess::onSkillAttack(const Value &node)
{
	// The set lasts for one attack and sees only its direct children. Blows on units 1, 1 and 2 of
	// one side flag just the second; a blow without a side or an ID is neither remembered nor
	// flagged.
	std::set<std::pair<std::string, int>> seen;
	for (const Value &child : node["subActions"].items()) {
		Value param = child["actParam"], target = param["target"];
		if (child["actType"] == int(ActType::SKILL_ATTACKED) && target["battleSide"] && target["uniqueID"] &&
			!seen.emplace(target["battleSide"].toText(), target["uniqueID"].toInt()).second)
			param.set("preprocessFlag_ignoreMissEffectLabel", true);
	}
}

void BattlePreprocess::onHeroDead(const Value &target)
{
	// The selection is dropped now, not when the death is played, so the player doesn't go on
	// aiming at an enemy that is already dead by the rules.
	if (target["battleSide"] == BattleSide::DEFENDER)
		battleView_->casting->clearIfEnemySelected(target["uniqueID"].toInt());
	// There may be no node for the unit; then there is nothing to mark.
	if (auto unit = battleView_->getCharNodeByInfo(target))
		unit->setIsLogicDead(true);
}

} // namespace game
