#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The titan event: who has come, how far the player and his alliance have got, what each of his teams has done. The teams
// themselves are parties of HeroPartyCtrl.
//
// Each request ends in its message, or, refused, in none. Titans have the numbers of MythTitanDef::CampType; 0: nobody knows.
class MythTitanCtrl : public ActivityBaseCtrl {
public:
	Activity getTitanActivity() const; // an empty one while there is none
	int getTitanActivityID() const;
	int getTitanID() const;
	int getLastTitanID() const { return data_.lastTitanID; } // whose grades the notice tells
	const char *getEventView() const;                        // its notice, or once it has begun its screen
	void openEvent() const;                                  // that; nothing when it is over

	std::optional<int> getGrading() const { return data_.grading; } // 0: no grade yet
	int getRecordGrading() const;                                   // the one that the player has been told of in this event
	void updateRecordGrading();
	int getRank() const { return data_.main.rank; } // 0: none
	int getTotalCount() const { return data_.main.totalCount; }
	int getARank() const { return data_.main.aRank; }
	int getATotalCount() const { return data_.main.aTotalCount; }
	int64_t getTotalDamage() const { return data_.main.totalDamage; }
	int64_t getADamage() const { return data_.main.aDamage; }
	int64_t getTeamDamage() const; // of all teams as they stand now
	std::string getBestName() const { return data_.main.bestName; }
	int64_t getBestDamage() const { return data_.main.bestDamage; }
	struct TeamInfo {
		int teamIdx = 0;
		int64_t damage = 0;
		FIELDS(teamIdx, damage)
	};
	TeamInfo getTeamInfo(int team) const;

	std::optional<int> getBattleTeamIdx() const { return battleTeamIdx_; } // who has fought last
	void resetBattleTeamIdx() { battleTeamIdx_.reset(); }
	Value genBattleData_PVE_MythBoss(int titanID, int team, int difficulty); // for gBattleMgr, which begins the battle with it

	Value getPersonalRankList() const { return data_.lords.clone(); } // as the protocol's RankEntry
	Value getAllianceRankList() const { return data_.alliances.clone(); }
	Value getAllianceMemberList() const { return data_.members.clone(); }

	void requestMythBossGetActivityInfo();
	void requestMythBossGetMainInfo();
	void requestMythBossRankingInfo(int rankType);
	void requestMythBossMemberInfo(int64_t aid);
	void requestMythBossTeamInfo(int64_t uid, const Value &extraData); // MESSAGE_MYTHTITAN_TEAM_INFO {teamInfo, extraData}
	void requestMythBossResetAllTeam();

	// What the last event has brought at its end, until it has been looked at: mythBossSettle of the protocol, or nothing.
	Value getSettlement() const { return data_.settlement; }
	void setSettlementSeen();

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &mine) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
	void takeTeams(const Value &teams);

	struct MainInfo {
		int rank = 0, totalCount = 0, aRank = 0, aTotalCount = 0;
		int64_t totalDamage = 0, aDamage = 0, bestDamage = 0;
		std::string bestName;
		FIELDS(rank, totalCount, aRank, aTotalCount, totalDamage, aDamage, bestDamage, bestName)
	};
	struct Data {
		int lastTitanID = 0;
		std::optional<int> grading;
		MainInfo main;
		std::vector<TeamInfo> teams;
		Value lords = Value::list(), alliances = Value::list(), members = Value::list();
		Value settlement;
	};
	Data data_;                        // of one login
	std::optional<int> battleTeamIdx_; // a battle may outlive its link
};

} // namespace game
