#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "engine/node/View.h"

#include <set>

namespace game {

class BattleView;

// What the rules have decided so far, which is ahead of what the screen shows.
class BattleState {
public:
	void setBattleCount(int wave) { battleCount_ = wave; }
	int getBattleCount() const { return battleCount_; }
	void setBattleCountEnd(int wave, bool ended) { ended ? void(endedWaves_.insert(wave)) : void(endedWaves_.erase(wave)); }
	bool getBattleCountEnd(int wave) const { return endedWaves_.contains(wave); }
	int getRebirthTimes() const { return rebirthTimes_; }
	void setRebirthTimes(int times) { rebirthTimes_ = times; }

	// Buffs by unit: {buff id: record}, kept live. A record counts its layers, and goes with the last one.
	void logicalAddBuff(const std::string &side, int uniqueID, const Value &buff);
	void logicalUpdateBuffLife(const std::string &side, int uniqueID, const Value &buff);
	void logicalUpdateBuffParam(const std::string &side, int uniqueID, int buffID, const Value &templateInfo);
	void logicalRemoveBuff(const std::string &side, int uniqueID, const Value &buff);
	Value getUnitLogicalBuffDatas(int wave, const std::string &side, int uniqueID);

private:
	Value &buffsOf(int wave, const std::string &side, int uniqueID);
	int battleCount_ = 1, rebirthTimes_ = 0;
	std::set<int> endedWaves_;
	std::map<std::string, Value> buffs_;
};

// Starts battles, holds the data of the one that runs, and says what it allows.
//
//	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::PVE_CHAPTER}, {"chapterID", ...},
//											 {"sectionID", ...}, {"party", ...}}));
//
// battleData is the record that it was started with: besides these what the kind of battle needs (bossID, titanID, hard,
// teamIdx...). The server may give the battle limits, enemies and a stage of its own (battleBegin in res/protocol/battle.sproto).
// The game configuration (bdb_getGameCfg) is the record that the rules play: {randSeed, fieldIDs, attacker {teamConfig,
// itemInfos}, defender {teamConfig by wave}}.
class BattleMgr : public MgrBase {
public:
	BattleMgr();
	~BattleMgr() override;

	// --- starting. battleData may hold tabProcessFunc, a function that is told the StartBattleErrorCode.
	void StartPVEBattle(const Value &battleData); // nothing while another one starts or runs
	void stopStarting() { stop("start"); }        // the server hasn't answered, and nobody waits for it any more
	bool isBattleRunning() const;

	// --- the running battle's data
	int getBattleType() const { return data_.battleData["battleType"].toInt(); }
	const Value &getBattleData() const { return data_.battleData; }
	const Value &getChapterData() const { return data_.battleData; }
	int getSectionID() const { return data_.battleData["sectionID"].toInt(); }
	const Value &bdb_getGameCfg() const { return data_.gameCfg; }
	const Value &bdb_GetForceParty() const { return data_.gameCfg["attacker"]; }
	Value bdb_getGameBattleTeamOfWave(const std::string &side, int wave) const;
	Value bdb_getGameBattleUnit(const std::string &side, int wave, int index) const; // nothing when nobody stands there
	const Value &getItemInfos() const { return data_.gameCfg["attacker"]["itemInfos"]; }
	int64_t bdb_GetRandSeed() const { return data_.gameCfg["randSeed"].toWhole(); }
	int bdb_GetWaveIndex() const { return 1; }
	bool getIsPVP() const { return data_.gameCfg["formulaBattleType"].toInt() == 2; }
	// only its feature reports it, if anybody
	bool getIsLocalBattle() const { return data_.battleData["isLocal"].toBool() || data_.battleData["begin"]; }

	// --- waves
	int getWaveCount() const { return static_cast<int>(data_.gameCfg["defender"]["teamConfig"].size()); }
	int getDefenderEnterType(int wave) const { return section()["waves"].at(wave)["enterType"].toInt(); }
	Value getWaveAlarmChief(
		int wave) const; // {_, monster id, its title, {scale in percent, x, y}}: the stage's, or any boss with a title
	int getSectionWavePlot(int wave) const { return section()["waves"].at(wave)["plot"].toInt(); } // 0: no story
	int getFormationArrayID(int wave) const { return section()["waves"].at(wave)["formationID"].toInt(); }

	// --- limits: of time in seconds, of rounds
	bool getIsTimeLimit() const { return getTimeLimit() > 0; }
	int getTimeLimit() const { return data_.begin["timeLimit"].toInt(section()["timeLimit"].toInt()); }
	bool getIsRoundLimit() const { return getRoundLimit() > 0; }
	int getRoundLimit() const { return data_.gameCfg["roundLimit"].toInt(); }

	bool getIsBattleItemBan() const { return section()["isItemBan"].toInt() != 0 || data_.battleData["begin"]; }

	// --- auto battle and speed: whether battles of the kind offer them at all, and whether the player is ready for them
	bool isAutoBattleAvailable() const;
	bool isSpeedUpBattleAvailable() const;
	bool isAutoBattleUnlocked(bool showTip = false) const;
	int getAutoBattleRemember(int battleType) const; // AutoBattleState, as the player left it
	void rememberAutoBattle(int battleType, int state) const;
	void markAutomaticStatus() { data_.isAutomatic = true; }
	bool getAutomaticStatus() const { return data_.isAutomatic; }          // the battle has played by itself, if only for a while
	bool isAutoBattleSpeedUnlocked(int state, bool showTip = false) const; // SpeedUpBattleState, by the player's level
	void enableBattleSpeedUp(bool isX3);
	void disableBattleSpeedUp();
	int getSpeedStatus() const { return data_.speed; } // times as fast
	// What both switches make of the time in this battle; developers try others than 2 and 3.
	void setSpeedUpTimeScales(double x2, double x3) { data_.scaleX2 = x2, data_.scaleX3 = x3; }

	// --- how it ends
	void setIsGameOver(bool over) { data_.isGameOver = over; }
	bool getIsGameOver() const { return data_.isGameOver; }
	void markFailFlee() { data_.failFlee = true; }
	bool getFailFlee() const { return data_.failFlee; }
	void markFailTimeOut() { data_.failTimeOut = true; }
	bool getFailTimeOut() const { return data_.failTimeOut; }
	void markFailRoundLimit() { data_.failRoundLimit = true; }
	bool getFailRoundLimit() const { return data_.failRoundLimit; }
	void bdb_markIsRebirthCanceled() { data_.isRebirthCanceled = true; } // the player would not revive his heroes
	bool getIsBattleTimeOut() const { return getIsTimeLimit() && data_.seconds >= getTimeLimit(); }
	bool bdb_getIsRebirthCanceled() const { return data_.isRebirthCanceled; }
	bool bdb_getIsSectionAlreadyCleared() const { return data_.isSectionAlreadyCleared; } // before this battle
	int64_t getBattleEndPlot() const; // a story for either player, told after the first victory; 0: none
	void setBattleEndJumpData(int jumpID, const Value &param = {});
	// 0: back to where it was started
	std::pair<int, Value> getBattleEndJumpData() const { return {data_.jumpID, data_.jumpParam}; }
	void doBattleEndJump(int jumpID, const Value &param = {}); // leaves the battle and goes there

	// All that is known of the battle, for those who look into it: {battleData, begin, gameCfg, units}. The last is what the
	// units had left when the enemies had moved, {attacker, defender: {uniqueID, healthCurrent, manaCurrent}...}.
	Value getBattleDatabase() const;
	void syncBattleData(const Value &node); // a DATA_SYNC_AFTER_MOVE

	// --- figures for the report
	void markBattleStartTimestamp();
	void updateGameplayTime(double seconds, double scaled);
	double getGameplayDuration_Real() const { return data_.seconds; }
	double getGameplayDuration_Mock() const { return data_.scaledSeconds; }
	void increaseGotoBackgroundCount() { data_.backTimes++; }
	int getGotoBackgroundCount() const { return data_.backTimes; }

	void setBattleView(const ViewRef<BattleView> &view) { data_.battleView = view; }
	const ViewRef<BattleView> &battleView() const { return data_.battleView; }
	BattleState battleState;

private:
	Flow<> tabStartBattle(Context &c, Value battleData);
	Value makeGameCfg(const Value &battleData, const Value &begin) const;
	Value section() const;

	struct Data {
		Value battleData, begin, gameCfg, units;
		bool isGameOver = false, failFlee = false, failTimeOut = false, failRoundLimit = false, started = false;
		bool isRebirthCanceled = false, isSectionAlreadyCleared = false, isAutomatic = false;
		int speed = 1;
		double scaleX2 = 2, scaleX3 = 3;
		int jumpID = 0, backTimes = 0;
		Value jumpParam;
		double seconds = 0, scaledSeconds = 0;
		ViewRef<BattleView> battleView;
	};
	Data data_; // of one battle
};

extern BattleMgr *gBattleMgr;

} // namespace game
