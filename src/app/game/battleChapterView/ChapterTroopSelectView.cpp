/*
 * Prepares the choice of troops for a campaign stage. onInit gathers the limits, the cost and the
 * scene from the tables and hands them to the base's init; the record it keeps then serves both
 * ways out, back to the stage's box or on into the battle.
 */
#include "app/game/battleChapterView/ChapterTroopSelectView.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"

namespace game {

const Screen<ChapterTroopSelectView> chapterTroopSelectViewScreen{"ChapterTroopSelectView", "troopSelectBase"};

void ChapterTroopSelectView::onInit(const Args &args)
{
	chapterData_ = args.chapterData;
	int sectionID = chapterData_["sectionID"].toInt();
	Value stage = gConfig->getServerConfig("battle_section", sectionID, true);
	// The backdrop is the field of the first wave; waves count from 1.
	Value field = gConfig->getServerConfig("field_state", stage["waves"].at(1)["fieldID"], true);
	init({.battleType = chapterData_["battleType"].toInt(),
		  .arrayLimitID = stage["arrayLimitID"].toInt(),
		  .cost = ChapterBattleCtrl::getChallengeNeed(sectionID),
		  .battle = chapterData_,
		  .powerSug = mainSectionRead::getCfg(sectionID)["powerSug"].toReal(),
		  .powerLimit = mainSectionRead::getPowerLimit(sectionID),
		  .scene = resourceRead::getIcon(field["scene"].toWhole())});
}

void ChapterTroopSelectView::onNavigateBack()
{
	// Read before the panel closes, so that nothing of it is needed afterwards.
	int sectionID = chapterData_["sectionID"].toInt();
	closePanel();
	ctrl<ChapterBattleCtrl>().showSectionInfoView(sectionID);
}

void ChapterTroopSelectView::makewar(const Value &party)
{
	// If the battle isn't let begin, the panel stays and is unlocked for another try.
	ChapterTool::fight(chapterData_, party, {*this, [this](bool hasBegun) { hasBegun ? closePanel() : unlock(); }});
}

} // namespace game
