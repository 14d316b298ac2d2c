#pragma once

#include "app/game/commonView/items/owned.h"
#include "engine/base/Claim.h"
#include "engine/base/Value.h"

namespace game {

// Who answers for the stages of one kind of chapter: the campaign, those of events, dungeons. Its controller enters it:
//
//	const ChapterKind kind{{.chapterType = ChapterDef::ChapterType::ACTIVITY, .isFinishSection = ..., .getRefusal = ...}};
struct ChapterKind {
	struct Answers {
		int chapterType = 0;
		std::function<bool(int chapterID)> isFinishChapter = {};
		std::function<bool(int chapterID, int sectionID)> isFinishSection = {};
		std::function<bool(int sectionID)> isRepeat = {}; // a won stage may be fought again; without it none may
		std::function<int(const Value &chapterData)> getRefusal =
			{}; // why one that isn't won can't be fought now: a text; 0: it can
	};
	explicit ChapterKind(Answers answers, Place place = Place::current());
};

// What every kind of chapter asks before a stage is fought. Chapter data is a record {chapterID, sectionID, chapterType,
// battleType}; without a type it is the campaign's.
namespace ChapterTool {

Value mainChapterData(int sectionID); // of a stage of the campaign

bool isFinishChapter(int chapterType, int chapterID);
bool isFinishSection(const Value &chapterData);

struct Verdict {
	bool isAllowed = true;
	Value text = {}; // what is told when it isn't, deferred
};
Verdict isBattleSection(const Value &chapterData);
bool defaultCheckBattleSection(const Value &chapterData);    // the same, and tells the player
Verdict isSweepSection(const Value &chapterData, int count); // of the campaign: won again so many times, without a fight

// The story that comes before a stage's first battle, once, and then what follows; without one that follows at once.
void tellPlotBefore(const Value &chapterData, int64_t genderPlotID, std::function<void()> next);

// Begins the battle with that party. Told whether the server has let it begin; refusals have been shown.
void fight(const Value &chapterData, const Value &party, OwnedCall<bool> answered = {});

void openRulePopup(const Value &chapter);  // its row, with instructionType and parameter
Value getUnlockDesc(const Value &chapter); // a deferred text: all that its row's "unlock" asks for, a line each

} // namespace ChapterTool

} // namespace game
