/*
 * Turns the callbacks of a Stages into a BattleKind: mayBegin gives "" or the reason for a
 * refusal, begin takes the payment, and end books a win with its reward or, after any other
 * result, gives what failStaReturn lists.
 */
#include "server/eventStages.h"

#include "server/BattleEnum.h"

namespace server {

BattleKind eventStages(int battleType, Stages stages)
{
	auto mayBegin = [stages](Player &player, const Value &asked) -> std::string {
		return player.world().table("battle_section")[asked["sectionID"]] && stages.isOpen(player, asked) ? "" : stages.refusal;
	};
	auto begin = [stages](Player &player, const Value &asked) {
		return stages.pay(player, asked["sectionID"].toInt()) ? Answer() : Answer::refused("NOT_ENOUGH");
	};
	auto end = [stages](Player &player, const Value &battle, const Value &report) {
		int sectionID = battle["sectionID"].toInt();
		Value answer = Value::table();
		if (report["resultTag"] == int(BattleResultEnum::WIN)) {
			// pass() has to run before rewardOf(), as its answer tells a first win from a repeated
			// one.
			bool isFirst = stages.pass(player, sectionID);
			std::vector<Item> reward = stages.rewardOf(player, sectionID, isFirst);
			player.give(reward);
			answer.set(isFirst ? "firstReward" : "resultReward", engine::toRecord(reward));
		} else
			player.give(costs(player.world().table("battle_section")[sectionID]["failStaReturn"]));
		// Optional, and called last, so that it can add to an answer that already holds the
		// reward.
		if (stages.ended)
			stages.ended(player, battle, report, answer);
		return answer;
	};
	return {.battleType = battleType, .mayBegin = mayBegin, .begin = begin, .end = end};
}

} // namespace server
