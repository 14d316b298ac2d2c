/*
 * Begins an exercise from its row of novice_train, and the guide that goes with a stage.
 * startNoviceTrainGuide gathers the row, the rules common to the exercises and a lent party into
 * one table for the battle manager. The trainID in that table is the thread through it all: when
 * the battle ends, the settlement reads it back from the battle data and reports a won exercise as
 * done.
 */
#include "app/game/commonView/stages/NoviceTrainConfig.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "server/BattleEnum.h"

namespace game {

namespace {

// Turns each digit into 10000 times itself plus 100 and leaves out the spaces, so "13 2" gives
// 10100, 30100, 20100. The text may hold nothing but digits and spaces, as another character would
// be reckoned like a digit.
Value gemsOf(const std::string &board) // "13524 24135": elements
{
	constexpr int element = 10000, plain = 100;
	Value gems = Value::list();
	for (char digit : board)
		if (digit != ' ')
			gems.push(element * (digit - '0') + plain);
	return gems;
}

// Nothing more is told: his place in the list has a tick.
const BattleSettlement settlement{BattleTypeEnum::LOCAL_NOVICE_TRAIN, [](const Value &) { return Tab(); },
								  [](const Value &btResult) {
									  // A lost exercise reports nothing, so it stays as it was in
									  // the list.
									  if (btResult["resultTag"] == BattleResultEnum::WIN)
										  ctrl<NoviceTrainCtrl>().reqDone(gBattleMgr->getBattleData()["trainID"].toInt());
									  return TabOf<Value>();
								  }};

} // namespace

void NoviceTrainConfig::startNoviceTrainGuide(int id)
{
	Value row = gConfig->getServerTable("novice_train")[id], rules = gConfig->getServerTable("novice_train_variable")[1];
	// This comes before the auto battle state is written, so a start that is refused leaves that
	// state alone.
	if (!row || gBattleMgr->isBattleRunning())
		return;
	bool isFast = ctrl<NoviceTrainCtrl>().isFastPass();
	// Written both ways at each start, so a fast exercise doesn't leave auto battle on for the
	// next one that has lessons.
	gBattleMgr->rememberAutoBattle(BattleTypeEnum::LOCAL_NOVICE_TRAIN,
								   isFast ? BattleDef::AutoBattleState::Enabled : BattleDef::AutoBattleState::Disabled);
	// A fast exercise gets an empty value for its lessons, since the battle then plays by itself
	// and has no use for a finger. The party and its level come from the rules and not from the
	// player's own heroes.
	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::LOCAL_NOVICE_TRAIN},
											 {"chapterType", ChapterDef::ChapterType::CT_NOVICE_TRAINING},
											 {"trainID", id},
											 {"sectionID", rules["sectionID"]},
											 {"party", HeroPartyCtrl::getLentParty(rules["heroes"], rules["level"].toInt())},
											 {"begin", Value::table({{"randSeed", ctrl<TimeCtrl>().getServerTime()}})},
											 {"gemSpawnList", gemsOf(row["board"].toText())},
											 {"isManaFull", row["isManaFull"]},
											 {"lessons", isFast ? Value() : row["lessons"]},
											 {"chartBefore", row["chartBefore"].toInt()},
											 {"isLocal", true}}));
}

void NoviceTrainConfig::startActivityGuide(int64_t guideID)
{
	if (!ctrl<guideCtrl>().isGuideFinished(guideID))
		gGameGuide->startTriggerGuide(guideID);
}

} // namespace game
