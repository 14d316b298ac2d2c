/*
 * Makes the record by which a campaign stage is passed about, judges whether a stage may be
 * fought, and starts the battle. isBattleSection gives the verdict and defaultCheckBattleSection
 * shows its text; fight doesn't check anything itself, so callers ask first.
 */
#include "app/game/battleChapterView/ChapterTool.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterLocalCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "server/ServerEnum.h"

namespace game::ChapterTool {

Value mainChapterData(int sectionID)
{
	return Value::table({{"chapterID", mainSectionRead::getChapter(sectionID)},
						 {"sectionID", sectionID},
						 {"chapterType", ChapterDef::ChapterType::MAIN},
						 {"battleType", BattleTypeEnum::PVE_CHAPTER}});
}

Verdict isBattleSection(const Value &chapterData)
{
	int chapterID = chapterData["chapterID"].toInt(), sectionID = chapterData["sectionID"].toInt();
	// For a stage already won, repeating is all that counts, and the locks below aren't looked at.
	// For the others the first hindrance found is the one told, the stage's own before its
	// chapter's.
	if (ctrl<ChapterBattleCtrl>().isFinishSection(chapterID, sectionID))
		return mainSectionRead::isRepeat(sectionID) ? Verdict() : Verdict{false, 131001};
	if (!ctrl<SectionLocalCtrl>().isUnlock(chapterData))
		return {false, 131002};
	if (ctrl<SectionLocalCtrl>().isClose(chapterData))
		return {false, 131003};
	if (!ctrl<ChapterLocalCtrl>().isUnlock(chapterData))
		return {false, 131004};
	if (ctrl<ChapterLocalCtrl>().isClose(chapterData))
		return {false, 131005};
	return {};
}

bool defaultCheckBattleSection(const Value &chapterData)
{
	Verdict verdict = isBattleSection(chapterData);
	if (!verdict.isAllowed)
		ZadaDShowMsgTip(i18nt(verdict.text));
	return verdict.isAllowed;
}

void fight(const Value &chapterData, const Value &party, OwnedCall<bool> answered)
{
	// A copy, so that the party and the callback don't end up in the caller's record, which may
	// serve for another try.
	Value battle = chapterData.clone();
	battle.set("party", party);
	battle.set("tabProcessFunc", ValueFunction([answered](const ValueList &result) -> Value {
				   answered(result.at(0) == BattleDef::StartBattleErrorCode::Success);
				   return {};
			   }));
	gBattleMgr->StartPVEBattle(battle);
}

} // namespace game::ChapterTool
