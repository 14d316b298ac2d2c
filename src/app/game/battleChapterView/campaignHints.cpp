#include "app/common/read/mainChapterRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

// Chests that can be opened; without a chapter those of all.
int countBoxes(const Value &chapterID)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int count = 0;
	for (int world : {int(ChapterDef::WorldType::s1), int(ChapterDef::WorldType::s2)})
		for (int id : campaign.getAllChaptersInfo(world)) {
			if (chapterID && chapterID != id)
				continue;
			int won = campaign.getFinishSectionNum(id), index = 0;
			for (const Value &row : mainChapterRead::getProgressReward(id).items())
				count += !campaign.isReceivedProgressReward(id, ++index) && row.at(1).toInt() <= won;
		}
	return count;
}

const std::vector<const char *> after{"MESSAGE_CHAPTER_DATA_SYNC", "MESSAGE_PVE_PROGRESS_REWARD"};
const Hint chapter{gHintType::CHAPTER_BTN, countBoxes, after};
const Hint freeSweep{gHintType::CHAPTER_BATTLE_FREE_SWEEP,
					 [](const Value &) { return int(ctrl<ChapterBattleCtrl>().isFreeSweeUI()); },
					 {"MESSAGE_FREE_SWEEP_UPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_TRADE_SUBSCRIBE_UPDATE"}};
const Hint battle{gHintType::BATTLE, [](const Value &) { return countBoxes({}); }, after};

} // namespace

} // namespace game
