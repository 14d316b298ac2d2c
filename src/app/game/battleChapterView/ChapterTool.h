#pragma once

#include "app/game/commonView/owned.h"
#include "engine/base/Value.h"

// What every kind of chapter asks before a stage is fought. Chapter data is a record {chapterID, sectionID, chapterType,
// battleType}.
namespace game::ChapterTool {

Value mainChapterData(int sectionID); // of a stage of the campaign

struct Verdict {
	bool isAllowed = true;
	int text = 0; // what is told when it isn't
};
Verdict isBattleSection(const Value &chapterData);
bool defaultCheckBattleSection(const Value &chapterData); // the same, and tells the player
// Begins the battle with that party. Told whether the server has let it begin; refusals have been shown.
void fight(const Value &chapterData, const Value &party, OwnedCall<bool> answered = {});

} // namespace game::ChapterTool
