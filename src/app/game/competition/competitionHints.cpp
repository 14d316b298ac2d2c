/*
 * Defines when the competition screens have something to tell the player. Each Hint joins a type,
 * a function that returns a count, with 0 for nothing to tell, and the messages that concern it.
 * The functions ask the controllers when they are called, so no state is kept here. The two
 * HintSum objects gather such types into larger ones, up to COMPETITION_MAIN.
 */
#include "app/common/read/DuelRead.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/TaskEnum.h"

namespace game {

namespace {

// A box of the day is full.
const Hint trophyBox{gHintType::COMPETITION_TROPHY_BOX,
					 [](const Value &boxID) {
						 // The argument picks the box, so one hint serves them all; anyBox below
						 // counts them together.
						 return int(ctrl<competitionCtrl>().getProgressBoxState(boxID.toInt()) == QuestStateEnum::COMPLETE);
					 },
					 {"MESSAGE_COMPETITION_ON_GET_SHOW_INFO", "MESSAGE_COMPETITION_ON_GET_BOX"}};

// There are free places in the defending team, and heroes for them.
bool hasFreePlaces(int partyType)
{
	size_t standing = ctrl<HeroPartyCtrl>().getParty(partyType)["heroInfos"].size();
	// The smaller of places and owned heroes is the limit. With 3 heroes owned and 3 standing
	// there is no hint, even if places are left.
	return standing < std::min(size_t(HeroPartyCtrl::places), ctrl<heroCtrl>().getHeroArray().size());
}
const Hint team{gHintType::COMPETITION_TROPHY_TEAM,
				[](const Value &) { return int(hasFreePlaces(HeroPartyCtrl::PartyType::PVP)); },
				{"MESSAGE_PVP_DEFENSE_SYNC", "MESSAGE_HERO_PARTY_SYNC", "MESSAGE_NEW_HERO_SYNC"}};
const Hint groupTeam{
	gHintType::COMPETITION_GROUP_TEAM,
	[](const Value &) { // on the days of fights it is locked
		bool isLocked = ctrl<competitionGroupCtrl>().getSeason().isOpen(gActivityGroupState::FIGHT);
		return int(!isLocked && hasFreePlaces(HeroPartyCtrl::PartyType::GROUP));
	},
	{"MESSAGE_HERO_PARTY_RESET", "MESSAGE_HERO_PARTY_SYNC", "MESSAGE_NEW_HERO_SYNC", "MESSAGE_ACTIVITY_GROUP_SYNC"}};

// The watchtower has something to tell.
const Hint tower{gHintType::PVP_TROPHY,
				 [](const Value &) { return int(ctrl<competitionCtrl>().hasNewReport()); },
				 {"MESSAGE_COMPETITION_BT_REDDOT"}};

bool canStrike(int duelID)
{
	auto &duels = ctrl<DuelCtrl>();
	// The order of the tests matters: a duelID of 0 means no duel and ends here, before the
	// controller is asked about it.
	return duelID && !duels.getPower(duelID).isBeaten() && duels.getDuelCanFightHeroCount(duelID) > 0;
}

// The rival of the day stands, and somebody can strike him.
const Hint duel{gHintType::DUEL_NEXT,
				[](const Value &) { return int(canStrike(ctrl<DuelCtrl>().getDailyDuelID())); },
				{"MESSAGE_DUEL_RESPONSE_INFO"}};

// So does the one who holds the outpost that comes next in its chapter.
const Hint outpost{gHintType::SECTION_DUEL,
				   [](const Value &sectionID) {
					   int stage = sectionID.toInt(), chapterID = mainSectionRead::getChapter(stage);
					   // Outposts already taken or not yet reached have another status and give 0,
					   // even if their holder could be beaten.
					   bool isNext = ctrl<ChapterBattleCtrl>().getSectionStatus(chapterID, stage) ==
									 ChapterBattleCtrl::SectionStatus::BATTLE_ING;
					   return int(isNext && canStrike(DuelRead::getSectionDuel(stage)["duelID"].toInt()));
				   },
				   {"MESSAGE_DUEL_RESPONSE_INFO", "MESSAGE_CHAPTER_DATA_SYNC"}};

// Returns how many boxes are full, not just whether one is: each true comparison adds 1, so two
// full boxes give 2.
const Hint anyBox{gHintType::COMPETITION_ALL,
				  [](const Value &) {
					  int full = 0;
					  for (const Value &row : competitionRead::progress_getAllCfgs())
						  full += ctrl<competitionCtrl>().getProgressBoxState(row["boxID"].toInt()) == QuestStateEnum::COMPLETE;
					  return full;
				  },
				  {"MESSAGE_COMPETITION_ON_GET_SHOW_INFO", "MESSAGE_COMPETITION_ON_GET_BOX"}};

// COMPETITION_TROPHY_BOX is not listed, since COMPETITION_ALL already counts the same boxes.
const HintSum ladder{
	gHintType::COMPETITION_TROPHY,
	[] { return std::vector<int>{gHintType::COMPETITION_ALL, gHintType::COMPETITION_TROPHY_TEAM, gHintType::PVP_TROPHY}; }};
// Takes in the ladder's sum as a whole, so a full box gets here by way of COMPETITION_ALL and
// COMPETITION_TROPHY.
const HintSum all{gHintType::COMPETITION_MAIN, [] {
					  return std::vector<int>{gHintType::COMPETITION_TROPHY, gHintType::COMPETITION_GROUP, gHintType::DUEL_NEXT};
				  }};

} // namespace

} // namespace game
