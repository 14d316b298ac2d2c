/*
 * Rewrites a battle's configuration before it begins and applies the remaining switches when a
 * turn begins. In prepare(), what a local battle asks for comes first and the developer's settings
 * after it, so the latter win. A time scale set while no battle runs is kept until turnBegins()
 * finds one.
 */
#include "app/game/developer/workshop/BattleTestData.h"

#include "app/common/ConfigManager.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game::developer {

BattleTestData &BattleTestData::current()
{
	static BattleTestData data;
	return data;
}

static void beginWithWave(const Value &gameCfg, int wave)
{
	// Teams and fields are cut alike, so that they still match. Wave 3 of 5 removes the first
	// entry twice and leaves 3, 4, 5; the last entry stays even if wave is larger than the list.
	for (Value waves : {gameCfg["defender"]["teamConfig"], gameCfg["fieldIDs"]})
		for (int i = 1; i < wave && waves.size() > 1; i++)
			waves.remove(1);
}

static void setWaveCount(const Value &gameCfg, int count) // those that there are, again and again
{
	constexpr int most = 50;
	for (Value waves : {gameCfg["defender"]["teamConfig"], gameCfg["fieldIDs"]}) {
		// A copy, because clear() empties the shared list. Two waves and a count of 5 give 1, 2,
		// 1, 2, 1, each a clone of its own, so that a change to one wave does not show in its
		// repetitions.
		Value all = waves.clone();
		if (all.empty())
			continue;
		waves.clear();
		for (int i = 0; i < std::clamp(count, 1, most); i++)
			waves.push(all.at(int64_t(size_t(i) % all.size()) + 1).clone());
	}
}

Value BattleTestData::prepare(const Value &battleData, const Value &gameCfg)
{
	Value cfg = gameCfg; // shared
	// Returned before the developer's settings are looked at, so none of them touch such a battle.
	// In the other cases the caller's own table is changed and returned.
	if (const Value &whole = battleData["gameCfg"]; whole && battleData["isLocal"])
		return whole.clone();
	const BattleTestData &data = current();
	if (battleData["isLocal"]) {
		auto weights = [&](const char *field) {
			return gConfig->getServerConfig("elim_weight", battleData[field].toInt(), true);
		};
		if (battleData["randSeed"])
			cfg.set("randSeed", battleData["randSeed"]);
		if (battleData["waveCount"])
			setWaveCount(cfg, battleData["waveCount"].toInt());
		if (Value row = weights("elimWeightID"))
			cfg.set("eliminateWeightCfg", row.clone());
		if (Value row = weights("initElimWeightID"))
			cfg.set("initWeightCfg", row["weightConfigInit"].clone());
	}
	// Stands after the local block, so this seed replaces one from battleData.
	if (data.randSeed)
		cfg.set("randSeed", *data.randSeed);
	// Counts in the list as setWaveCount has left it, repetitions included.
	if (data.waveIndex)
		beginWithWave(cfg, *data.waveIndex);
	if (data.gemSpawnList)
		cfg.set("gemSpawnList", data.gemSpawnList.clone());
	return cfg;
}

void BattleTestData::setTimeScale(double scale)
{
	auto battle = GameBattle::current();
	// With a battle running nothing is kept, which also drops a scale that was still waiting.
	current().timeScale_ = battle ? std::nullopt : std::optional(scale);
	if (!battle)
		return;
	gBattleMgr->setSpeedUpTimeScales(scale, scale);
	battle->setBattleTimeScale(scale);
}

void BattleTestData::turnBegins()
{
	auto view = gBattleMgr->battleView();
	if (!view)
		return;
	// Happens once: setTimeScale clears the waiting value as soon as it finds the running battle.
	if (auto scale = current().timeScale_)
		setTimeScale(*scale);
	if (current().Flag_autoFight && !view->autoBattle->getIsAutoBattleEnable())
		view->autoBattle->setAutoBattleEnable(true);
	if (current().Flag_BattleSpeedUp && gBattleMgr->getSpeedStatus() == 1)
		gBattleMgr->enableBattleSpeedUp(true);
}

} // namespace game::developer
