#pragma once

#include "server/Player.h"

namespace server {

// A task, mission or achievement of a player, as the protocol has it. What it asks for is a row of the table "task":
//
//	"5001": {"type": "BATTLE_WON", "aimParam": 3, "text": 250001}
//	"5002": {"type": "STAGE_PASSED", "which": [902010003], "aimParam": 1, "isEver": true, "text": 250002}
//
// "type" is a DeedEnum; "which" and "kind" limit it; with "isEver", deeds from before the task began count, too.
struct Quest {
	int questID = 0;
	int64_t progress = 0;
	int state = 0; // QuestStateEnum
	FIELDS(questID, progress, state)
};

Quest beginQuest(Player &player, int questID, int taskID);
// Whether the player can get this row's task now: the page that it leads to ("jumpID") is unlocked, the deed in "after" is done,
// and the task is possible (heroes at their highest level can't be trained). A task with "isEver" needn't be possible, as past
// deeds count for it. The answer may change after a deed for which opensTasks() is true.
bool isOffered(Player &player, const Value &row);
bool isLeftToday(Player &player, int taskID); // false: too few of the day's tasks can still be claimed, or the coach is away
bool hasDaysFor(Player &player, const Activity &event, int taskID); // false: the task asks for more login days than are left
bool opensTasks(const Happening &deed);
bool countQuest(Player &player, Quest &quest, int taskID, const Happening &deed); // true: the task has changed
void countToday(Player &player, Quest &quest, int taskID);  // counts today's login if it came before the task's start
bool finishQuest(Player &player, Quest &quest, int taskID); // for developers: completes the task; false: it was complete already

} // namespace server
