#pragma once

#include "app/common/Hero.h"
#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/FightReport.h"

#include <map>

namespace game {

// A team as widgets show it, by place from 1.
struct TeamData {
	int64_t power = 0;
	std::map<int, HeroPtr> heroObjList;
	struct Troop {
		int troopsID = 0, level = 1;
	};
	std::map<int, Troop> troopObjList;
};

// Who stands against the player: MESSAGE_COMPETITION_ON_MATCH_OPPONENT and others carry it as {opponentInfo, pvpOpponetBtData}.
struct Opponent {
	Value info; // {uid, nickname, trophyNum, rank, playerLev, allianceName, dress...}; nothing: nobody
	Value team; // {heroInfos, troopInfos}
	static Opponent from(const Value &matchInfo) { return {matchInfo["opponentInfo"], matchInfo["pvpOpponetBtData"]}; }
};

// The trophy ladder and the sentry tower.
//
// One search for an opponent is out at a time; further ones are passed over. Each ends in one of four messages, whatever
// becomes of it: MESSAGE_COMPETITION_ON_MATCH_OPPONENT, _MATCH_RETRY (nobody yet), _MATCH_FAIL or _NOMATCHDATA.
class competitionCtrl : public CtrlBase {
public:
	// --- requests
	void competitionGetShowInfo();
	void followSeason();                           // asks how things stand once the ladder has closed or opened; nobody tells it
	void competitionGetOpponentInfo();             // who stands there already, or somebody new
	void competitionMatchOpponent(int matchTimes); // the how manieth attempt, from 0
	void competitionChangeOpponent(int matchTimes = 0);
	void competitionRemainOpponent(int64_t reportID, bool isRevenge); // once more against that report's
	void outpostMatchOpponent(int sectionID,
							  bool isChange = false); // who holds it: MESSAGE_CHAPTER_PVP_GET_SHOW_INFO {sectionID}
	void competitionGetBox(int boxID);
	void getSentryTowerInfo();
	void competitionCollectTower();
	void competitionRevenge(int64_t reportID); // MESSAGE_COMPETITION_REVENGE {content}
	void getRobotInfo(int64_t uid);            // MESSAGE_COMPETITION_ROBOT_DATA {content}
	void clearMatchInfoCache() { opponent_ = {}; }

	// Pays for the fight and starts it, with the party that getSelectedFormationIndex() tells. told: whether it begins; the
	// battle opens when the flow that it gives has ended.
	using Told = std::function<Tab(bool hasBegun)>;
	void startFight(Told told, bool isRevenge)
	{
		startFight(std::move(told), ladderFight, "competitionFight", Value::table({{"isRevenge", isRevenge}}));
	}
	void startFight(Told told, int battleType, const char *request, const Value &asked); // another feature's, of a team as well
	// Reports a fight until the server has answered, also after a lost link or at the next login. Its result is the answer, or
	// nothing when it takes too long.
	Flow<Value> tabReportFight(Context &c, std::string request, Value btResult);

	// --- the ladder
	int64_t getTrophyNum() const { return info_["trophyNum"].toWhole(); }
	int getRank() const { return info_["rank"].toInt(); }
	int getCurRankId() const;
	Value getCurLevelCfg() const;
	const Opponent &getCurrOpponent() const { return opponent_; }
	Value getCurrOpponentInfo() const { return opponent_.info; }
	Value getPvpOpponetBtData() const { return opponent_.team; }
	int getCurCompetitionType() const; // CompetitionConfig: the ladder's, or an outpost's when he holds one
	static int getElimWeightID();      // how often each gem falls in a fight
	static int getInitElimWeightID() { return getElimWeightID(); }      // they lie there alike
	bool hasFightBegun() const { return stakes_["hasBegun"].toBool(); } // it broke off, and begins again for nothing
	int64_t getGrabRes(int resourceType) const;                         // what a victory over him brings
	int getSuccessTrophyUpNum() const { return stakes_["trophyUp"].toInt(); }
	int getFailTrophyUpNum() const { return -stakes_["trophyDown"].toInt(); }
	std::pair<int, int> calculateTrophyChanges() const { return {getSuccessTrophyUpNum(), getFailTrophyUpNum()}; }
	bool getIsShowingErrorTip() const { return false; } // refusals are told in passing, and hold nobody
	int getSelectedFormationIndex() const;
	void setSelectedFormationIndex(int index) const;
	int getProgressNum() const { return info_["progressNum"].toInt(); }
	int getProgressBoxState(int boxID) const; // QuestStateEnum
	struct Time {
		int state = 0; // CompetitionTimeStateEnum: MATCH_CLOSE until it closes, MATCH_NEXT until it opens
		int64_t dieTime = 0;
	};
	std::optional<Time> getCompetitionTime() const;
	bool canFight() const; // it is open, or a fight that broke off can still be ended
	void showSeason();     // opens the boxes of what the last season has brought and of a new one, once

	static TeamData parseTeamData(int teamType, const Value &group); // CompetitionDef::TeamType: an own party, or another's team

	// --- the tower: 1 gold, 2 food
	struct TowerRow {
		int64_t id = 0, produce = 0, storage = 0; // a resource; an hour; at the most
	};
	static std::vector<TowerRow> getTowerData();
	double getCurStorageByIndex(int index) const;               // now
	double getCollectRemainTime() const;                        // seconds until it may be emptied
	double getResFullTime() const;                              // until there is no room for more
	std::optional<std::vector<Value>> getWarReportList() const; // nothing: not known yet
	bool hasNewReport() const { return hasNewReport_; }

	// --- the spirit that fights take
	int64_t getPvpStamina() const;
	double getRestoreMaxTime() const; // seconds until it is full
	void restoreStamina();

	void onMessageRegister() override;
	void onEnterGame() override;
	void resetData(bool backToLogin) override;

private:
	static const int ladderFight; // BattleTypeEnum

	struct Question {
		int number = 0;
		bool isOut = false;
	};
	static std::function<bool()> askOnce(Question &question); // gives whether nothing has been asked since
	void search(const char *name, const Value &asked, bool isChange, int matchTimes)
	{
		search(search_, name, asked, isChange, matchTimes);
	}
	void search(Question &question, const char *name, const Value &asked, bool isChange, int matchTimes,
				const char *found = "MESSAGE_COMPETITION_ON_MATCH_OPPONENT");
	void takeInfo(const Value &info);
	void takeTower(const Value &tower);
	void sendReport();

	Value info_, stakes_, seasonReward_; // the last competitionSync; what the match is about
	int64_t followed_ = 0;               // the last moment that followSeason() has asked about
	Opponent opponent_;
	bool isHolder_ = false; // he holds an outpost
	Question search_, holder_, fight_;
	Value tower_; // {storage, storageTime, collectTime, reports}
	bool hasNewReport_ = false, isNewSeason_ = false,
		 isTelling_ = false;            // isTelling_: the server doesn't know yet that it was shown
	FightReport report_{"Competition"}; // of the last fight
	Value reportAnswer_;                // its result
	bool isAwaited_ = false;            // somebody is about to show it
};

// For BattleSettlement: reports such a fight by that request.
std::function<TabOf<Value>(const Value &btResult)> reportFight(std::string request);

} // namespace game
