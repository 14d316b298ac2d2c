#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"

#include "app/common/UnlockLogic.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/mainChapterRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"

namespace game {

const Controller<ChapterLocalCtrl> entry{"ChapterLocalCtrl", Stage::EARLY};
const Controller<SectionLocalCtrl> sectionEntry{"SectionLocalCtrl", Stage::EARLY};

constexpr const char *plotsSeen = "Game:ChapterLocal:plotIsPlayed-table";

void ChapterLocalCtrl::onMessageRegister()
{
	listen("MESSAGE_CHAPTER_FINISH", [this](const Value &) { // it may lead to the other world, too
		for (int world : {int(ChapterDef::WorldType::s1), int(ChapterDef::WorldType::s2)})
			for (int id : mainChapterRead::getChaptersByWorld(world))
				if (ctrl<ChapterBattleCtrl>().canOpenChapter(id))
					newUnlock_[world] = id;
	});
}

void ChapterLocalCtrl::resetData(bool)
{
	newUnlock_.clear();
}

bool ChapterLocalCtrl::isUnlock(const Value &chapterData) const
{
	int id = chapterData["chapterID"].toInt();
	return ctrl<ChapterBattleCtrl>().isOpenChapter(id) || ctrl<ChapterBattleCtrl>().canOpenChapter(id);
}

Value ChapterLocalCtrl::getUnlockDesc(const Value &chapterData) const
{
	return UnlockLogic::getUnlockDesc(mainChapterRead::getCfg(chapterData["chapterID"].toInt())["unlock"]);
}

int ChapterLocalCtrl::getNewUnlockChapterID(int world) const
{
	auto found = newUnlock_.find(world);
	return found == newUnlock_.end() ? 0 : found->second;
}

bool ChapterLocalCtrl::getPlotIsPlayed(const Value &chapterData) const
{
	return ZadaDConfigGet(plotsSeen, {.byUID = true})[chapterData["sectionID"].toText()].toBool();
}

void ChapterLocalCtrl::setPlotIsPlayed(const Value &chapterData, bool isPlayed)
{
	Value seen = ZadaDConfigGet(plotsSeen, {.byUID = true});
	seen.set(chapterData["sectionID"].toText(), isPlayed);
	ZadaDConfigSet(plotsSeen, seen, {.byUID = true});
}

bool SectionLocalCtrl::isUnlock(const Value &chapterData) const
{
	return ctrl<ChapterBattleCtrl>().getSectionStatus(chapterData["chapterID"].toInt(), chapterData["sectionID"].toInt()) >
		   ChapterBattleCtrl::SectionStatus::BATTLE_NONE;
}

} // namespace game
