#pragma once

#include "server/battles.h"

namespace server {

// The battles of the campaign, or of an event with stages of its own, which are paid for, won, and won again:
//
//	const HostedBattles battles{eventStages(BattleTypeEnum::ADVENTURE_CHAPTER,
//											{.isOpen = ..., .pay = ..., .pass = ..., .rewardOf = ...})};
struct Stages {
	std::function<bool(Player &player, const Value &asked)> isOpen; // asked: {sectionID, party...}
	std::function<bool(Player &player, int sectionID)> pay;         // false: there isn't enough
	std::function<bool(Player &player, int sectionID)> pass;        // it has been won: true for the first time
	std::function<std::vector<Item>(Player &player, int sectionID, bool isFirst)> rewardOf;
	// Won or lost: may tell the client more. battle: what was asked, with rebirthTimes.
	std::function<void(Player &player, const Value &battle, const Value &report, Value &answer)> ended = {};
	std::string refusal = "EVENT_OVER"; // of a stage that isn't open
};
BattleKind eventStages(int battleType, Stages stages);

} // namespace server
