/*
 * Mirrors the campaign's chapters from the server's pushes and starts the battle for the current
 * stage. Nothing is changed here when a battle is won; progress moves only with the next pveSync.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"

#include "app/constdef/ChapterDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<ChapterBattleCtrl> entry{"ChapterBattleCtrl", Stage::EARLY};

void ChapterBattleCtrl::onMessageRegister()
{
	push("pveSync", [this](const Value &content) {
		// Each push brings the full list, so a chapter that is missing from it is gone afterwards.
		chapters_.clear();
		for (const Value &chapter : content["chapters"].items())
			chapters_[chapter["chapterID"].toInt()] = chapter;
		send("MESSAGE_CHAPTER_DATA_SYNC");
		send("MESSAGE_CHAPTER_SYNC");
	});
}

Value ChapterBattleCtrl::getChaptersInfo(int chapterID) const
{
	auto found = chapters_.find(chapterID);
	// A clone, so that a caller who changes it leaves the stored chapter alone.
	return found == chapters_.end() ? Value() : found->second.clone();
}

// The map is sorted by ID, so its last entry is the furthest chapter: 3 with 1, 2 and 3 open.
int ChapterBattleCtrl::getCurChapterID() const { return chapters_.empty() ? 0 : chapters_.rbegin()->first; }
int ChapterBattleCtrl::getCurPrgSection(int chapterID) const { return getChaptersInfo(chapterID)["sectionID"].toInt(); }

void ChapterBattleCtrl::battleCurSection()
{
	int chapterID = getCurChapterID();
	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::PVE_CHAPTER},
											 {"chapterType", ChapterDef::ChapterType::MAIN},
											 {"chapterID", chapterID},
											 {"sectionID", getCurPrgSection(chapterID)},
											 {"party", ctrl<HeroPartyCtrl>().getParty()}}));
}

void ChapterBattleCtrl::resetData(bool) { chapters_.clear(); }

} // namespace game
