/*
 * Lines up the heroes' casts and keeps the enemy the player has picked. Casts enter through
 * addToUseSkillQueue, which starts a single loop on the battle wave; the loop takes them out in
 * order and starts each hero's skill. Apart from that it answers who is shielded by a taunt and
 * passes new cooldown counters on to the units.
 */
#include "app/game/battleView/BattleCasting.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

// --- the queue of casts

bool BattleCasting::isHeroCanUseSkill() const
{
	// The busy board is named first if both causes apply; the cause serves only the log, the
	// answer is the same.
	const char *cause = GameBattle::current()->gemClient->gemBoard.isOperation ? "the board is busy"
						: casterUniqueID_                                      ? "another hero is about to cast"
																			   : nullptr;
	if (cause)
		BattleLogs::tell([&] { return std::string("isHeroCanUseSkill: ") + cause; });
	return !cause;
}

bool BattleCasting::checkAttackerMPFull(int posIndex) const
{
	auto hero = view_.heroView->getHero(posIndex);
	return hero && !hero->isDead && hero->isMPFull;
}

bool BattleCasting::isInQueueOfAttackerUseSkill(int uniqueID) const
{
	return std::find(queueOfAttackerUseSkill_.begin(), queueOfAttackerUseSkill_.end(), uniqueID) !=
		   queueOfAttackerUseSkill_.end();
}

void BattleCasting::addToUseSkillQueue(int uniqueID)
{
	if (isInQueueOfAttackerUseSkill(uniqueID))
		return BattleLogs::tell([&] { return "addToUseSkillQueue: " + std::to_string(uniqueID) + " waits already"; });
	// Queued before the loop is started, since the loop ends as soon as it finds the queue empty.
	// The flag lets a second hero join the running loop and is cleared in final, so a later cast
	// can start a new one.
	queueOfAttackerUseSkill_.push_back(uniqueID);
	if (!std::exchange(isContinuousAttackerUserSkill_, true))
		GameBattle::current()->callOnBattleWave(
			"sContinuousAttackerUserSkill",
			Tab{{"s1",
				 [this](Context &c) {
					 c.call("s2", flow([this](Context &inner) { return tabContinuousAttackerUserSkill(inner); }));
				 }},
				{"final", [this] { isContinuousAttackerUserSkill_ = false; }}});
}

Flow<> BattleCasting::tabContinuousAttackerUserSkill(Context &)
{
	while (!queueOfAttackerUseSkill_.empty()) {
		int uniqueID = queueOfAttackerUseSkill_.front();
		// Taken out before the cast, so the same hero may be queued again while his skill still
		// runs. If he can't be found he is passed over without the pause.
		queueOfAttackerUseSkill_.pop_front();
		auto hero = view_.heroView->getHeroByUniqueID(uniqueID);
		if (!hero)
			continue;
		setCasterUniqueID(uniqueID);
		// Ends the wait for input, which also stops the auto battle's retries and keeps hints from
		// showing.
		view_.isInWaitInputState = false;
		GameBattle::current()->callOnBattleWave("sIdx" + std::to_string(uniqueID) + "_UseSkill", hero->tabUseSkill());
		// The skill runs under its own name and isn't awaited, so the next hero begins 0.4 seconds
		// later even if this one is still casting.
		co_await g_t::delay(0.4);
	}
}

// --- the target

void BattleCasting::selectEnemy(std::optional<int> uniqueID)
{
	selectEnemyUniqueID_ = uniqueID;
	view_.child("btnCancelSelect")->setVisible(uniqueID.has_value());
	// An empty choice equals no ID, so this also takes the mark off every enemy.
	for (auto &enemy : view_.enemyView->getUnitsList())
		enemy->setBgSelectVisible(uniqueID == enemy->uniqueID);
}

void BattleCasting::selectEnemyByPosIdx(int index)
{
	if (auto enemy = view_.enemyView->getHero(index))
		selectEnemy(enemy->uniqueID);
}

void BattleCasting::clearIfEnemySelected(int uniqueID)
{
	if (checkIsEnemySelected(uniqueID))
		clearEnemySelected();
}

Value BattleCasting::getSelectedEnemyIDInfo() const
{
	// An ID whose enemy can't be found gives an empty Value, the same as no choice.
	auto enemy = selectEnemyUniqueID_ ? view_.enemyView->getHeroByUniqueID(*selectEnemyUniqueID_) : nullptr;
	return enemy ? enemy->getIDInfo() : Value();
}

bool BattleCasting::checkIsCharProtected(const std::string &battleSide, int uniqueID) const
{
	// A unit is protected while another living one on its side taunts and it doesn't itself. If
	// only B taunts, A is protected and B is not; if both do, neither is.
	bool othersTaunt = false, itselfTaunts = false;
	for (auto &unit : view_.getLivingUnits(battleSide))
		(unit->uniqueID == uniqueID ? itselfTaunts : othersTaunt) |= unit->state_isTauntStatus();
	return othersTaunt && !itselfTaunts;
}

// --- rounds until enemies strike

void BattleCasting::onBattleAction_CDCounterReset(const Value &record)
{
	auto unit = view_.getCharNodeByInfo(record["target"]);
	if (!unit)
		return;
	// Only groups named in the record's counters are changed, the others keep their count. The
	// display is refreshed once, after all of them.
	for (Value group : unit->data.hero["skillGroups"].items())
		if (const Value &rounds = record["counters"][group["skillGroupID"].toText()])
			group.set("cdCounter", rounds);
	unit->updateCDCounter();
}

} // namespace game
