/*
 * Counts what waits to be collected in the campaign, for the hints on its buttons. Each static
 * Hint joins a type, a counting function and the messages after which its count may differ. The
 * chest counts come down to isBoxFull, which compares the chapter's reward rows with what
 * ChapterBattleCtrl knows of the player, and the battle dot adds the training reward to them.
 */
#include "app/common/read/mainChapterRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

// Full means that the row exists, has not been received and asks for no more sections than are
// finished: a row that asks for 6 counts at 6 finished sections, not at 5.
bool isBoxFull(int chapterID, int index)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	Value row = mainChapterRead::getProgressReward(chapterID).at(index);
	return row && !campaign.isReceivedProgressReward(chapterID, index) &&
		   row.at(1).toInt() <= campaign.getFinishSectionNum(chapterID);
}

// Of one chest, "901000001,2": the chapter, and which one it is there.
int hasBox(const Value &param)
{
	std::string text = param.toText();
	size_t comma = text.find(',');
	return comma != std::string::npos && isBoxFull(Value(text.substr(0, comma)).toInt(), Value(text.substr(comma + 1)).toInt());
}

// Chests that can be opened; without a chapter those of all.
int countBoxes(const Value &chapterID)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int count = 0;
	for (int world : {int(ChapterDef::WorldType::s1), int(ChapterDef::WorldType::s2)})
		for (int id : campaign.getAllChaptersInfo(world)) {
			if (chapterID && chapterID != id)
				continue;
			for (int index = 1; index <= int(mainChapterRead::getProgressReward(id).size()); index++)
				count += isBoxFull(id, index);
		}
	return count;
}

int hasTrainReward()
{
	return ctrl<NoviceTrainCtrl>().hasReward();
}

constexpr int trainHint = 13007;
// Must stand before the hints that take it, since objects of one source file are built in the
// order they are written.
const std::vector<const char *> after{"MESSAGE_CHAPTER_DATA_SYNC", "MESSAGE_PVE_PROGRESS_REWARD"};
const Hint box{gHintType::CHAPTER_BOX, hasBox, after};
const Hint chapter{gHintType::CHAPTER_BTN, countBoxes, after};
const Hint freeSweep{gHintType::CHAPTER_BATTLE_FREE_SWEEP,
					 [](const Value &) { return int(ctrl<ChapterBattleCtrl>().isFreeSweeUI()); },
					 {"MESSAGE_FREE_SWEEP_UPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_TRADE_SUBSCRIBE_UPDATE"}};
const Hint training{trainHint, [](const Value &) { return hasTrainReward(); }, {"MESSAGE_NOVICE_TRAIN_HINT"}};
// A sum of two sources, so it needs the messages of both: 3 full chests and a training value of 1
// give 4.
const Hint battleDot{gHintType::BATTLE,
					 [](const Value &) { return countBoxes({}) + hasTrainReward(); },
					 {"MESSAGE_CHAPTER_DATA_SYNC", "MESSAGE_PVE_PROGRESS_REWARD", "MESSAGE_NOVICE_TRAIN_HINT"}};

} // namespace

} // namespace game
