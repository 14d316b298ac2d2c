#pragma once

#include "engine/base/Enum.h"

#include <cstdint>

namespace server {

// What players do, as tasks, ranks, achievements and passes count it. Rows name a deed by its text, and so do the accounts,
// so new ones may stand anywhere.
ENUM(DeedEnum,
	 LOGGED_IN = 1,                                              // on a day, once
	 PLAYER_LEVEL, KINGDOM_POWER,                                // reached
	 RESOURCE_GOT, RESOURCE_SPENT, ITEM_GOT, ITEM_SPENT,         // which: its id
	 MONEY_PAID, GOODS_BOUGHT,                                   // in hundredths; which: the goods
	 BATTLE_FOUGHT, BATTLE_WON, STAGE_PASSED, STAGE_SWEPT,       // which: the stage; kind: its BattleTypeEnum
	 HERO_GOT, HERO_LEVEL, HERO_QUALITY, HERO_SKILL, HERO_BREAK, // which: the hero; all but the first: reached
	 HERO_TRAINED, RECRUITED, DISPATCHED, SKIN_GOT, BOOK_READ, TOUR_MADE, ACADEMY_LEVEL, KNOWLEDGE_GOT, MINISTER_APPOINTED,
	 COLLECTED, SYNTHESISED, VISIT_MADE, PARTNER_MET, PARTNER_GOT, PARTNER_GIFT, PARTNER_LEVEL, CHILD_BORN, CHILD_TRAINED,
	 CHILD_GROWN, GUARD_GOT, GUARD_MERGED, GUARD_LEVEL, PRISONER_CAUGHT, PRISONER_TRIED, LADDER_FOUGHT, LADDER_WON, DUEL_FOUGHT,
	 DUEL_WON, GROUP_FOUGHT, GROUP_WON, OUTPOST_TAKEN, ALLIANCE_APPLIED, ALLIANCE_JOINED, ALLIANCE_BOSS_FOUGHT, ALLIANCE_GIFT,
	 FRIEND_MADE, FRIEND_GIFT, HELP_GIVEN, EVENT_STAGE_PASSED, TITAN_FOUGHT, TASK_DONE, CHEST_OPENED,
	 HUNTED,          // beasts, whether fought or hunted quickly
	 AFFAIR_DECIDED); // which: its quality, gReportQualityType

struct Happening {
	DeedEnum::Number what;
	int64_t count = 1;
	int64_t which = 0;    // the stage, hero, item...
	int kind = 0;         // of a battle: its BattleTypeEnum
	bool isLevel = false; // count tells how far it has come, not how much more it is
};

} // namespace server
