#pragma once

#include "server/Player.h"

namespace server {

// A task, mission or achievement of a player, as the protocol has it. What it asks for is a row of the table "task":
//
//	"5001": {"type": "BATTLE_WON", "aimParam": 3, "text": 250001}
//	"5002": {"type": "STAGE_PASSED", "which": [902010003], "aimParam": 1, "isEver": true, "text": 250002}
//
// "type" is a DeedEnum; "which" and "kind" limit it; with "isEver" all counts that the player has done before.
struct Quest {
	int questID = 0;
	int64_t progress = 0;
	int state = 0; // QuestStateEnum
	FIELDS(questID, progress, state)
};

Quest beginQuest(Player &player, int questID, int taskID);
// Whether the task of this row is for him now: the page to which it leads ("jumpID") is open, the deed "after" which it comes has
// been done, and what it asks for can be done: nobody trains heroes who have learnt all. One that counts what has ever been done
// comes nevertheless. It is worth asking again after a deed that opens tasks.
bool isOffered(Player &player, const Value &row);
bool hasDaysFor(Player &player, const Activity &event, int taskID); // who comes late isn't asked for more days than are left
bool opensTasks(const Happening &deed);
bool countQuest(Player &player, Quest &quest, int taskID, const Happening &deed); // true: it has moved on
void countToday(Player &player, Quest &quest, int taskID);  // a day that it counts has begun for who is there already
bool finishQuest(Player &player, Quest &quest, int taskID); // as if all had been done; false: it had been. For developers

} // namespace server
