#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The group season: signing up, the lords of the player's group, their score, and the fights against them.
class competitionGroupCtrl : public ActivityBaseCtrl {
public:
	struct Member {
		int64_t uid = 0;
		std::string nickname;
		int sex = 1, playerLev = 1, score = 0;
		int64_t scoreChangeTime = 0;
		bool isRobot = false, isWin = false; // isWin: the player has beaten him
		int64_t defensePower = 0;
		Value record; // as it came: also his head's fields, allianceName, and defenseParty, his team
	};

	Activity getSeason() const; // an empty one: there is none
	bool isKnown() const;       // not while a link heals
	bool canEnter() const;      // to sign up, or because he has
	bool getGroupIsRegister() const { return info_["isRegister"].toBool(); }
	int getGroupChallengeNum() const { return info_["challengeNum"].toInt(); }
	int getAllChanllengeNum() const { return info_["allChallengeNum"].toInt(); }
	int getCurrentRank() const { return info_["rankID"].toInt(); } // whose rewards the player's place brings
	int64_t getCalculateTimeLimit() const { return info_["calculateTime"].toWhole(); }
	Value getSkillFieldCfg() const; // of the season's battlefield: {showIcon, name, showText}
	static Value getSkillFieldCfg(int fieldID);
	std::vector<Member> getGroupPlayerInfo() const { return members_; } // the highest score first; empty before reqGroupInfo()
	// with whom a fight broke off: it begins again for nothing
	int64_t getBegunFight() const { return info_["begunUID"].toWhole(); }
	int getMyPlace() const; // from 1; 0: in no group
	int getMyGroupScore() const;
	bool isBeChallenged() const { return info_["isChallenged"].toBool(); }
	Value getGroupAttackReport() const { return reports_["attack"]; }
	Value getGroupDefenseReport() const { return reports_["defense"]; }

	void showSeason(); // what the last season has brought, if that hasn't been shown yet
	void reqSignUpGroupPK();
	void reqGroupInfo(bool isSeen = false); // isSeen: he enters the group, and needs no dot for who has attacked him
	void reqGroupScore();
	void reqGroupReport();
	void startFight(int64_t uid, competitionCtrl::Told told); // as competitionCtrl::startFight()

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
	void sortMembers();

	Value info_, reports_;
	bool isTelling_ = false; // the server hasn't heard yet that the reward has been shown
	std::vector<Member> members_;
};

} // namespace game
