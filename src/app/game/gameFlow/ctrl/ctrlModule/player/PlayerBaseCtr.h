#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Who the player is: name, level, VIP, and since when.
class PlayerBaseCtr : public CtrlBase {
public:
	std::string getPlayerID() const { return baseInfo["uid"].toText(); } // "" before the login
	bool isOwn(int64_t uid) const { return uid && baseInfo["uid"] == uid; }
	std::string getUserID() const { return baseInfo["userID"].toText(); }
	std::string getPlayerName() const { return baseInfo["nickname"].toText(); }
	bool isNew() const { return baseInfo["isNew"].toBool(); }     // hasn't chosen yet who he is: ProfileCtrl
	bool isNamed() const { return baseInfo["isNamed"].toBool(); } // by himself, so this is the name that he knows
	int getLevel() const { return baseInfo["level"].toInt(); }
	int64_t getExp() const { return baseInfo["exp"].toWhole(); } // since this level began
	int64_t getExpMax() const;                                   // of this level; 0 at the last one
	double getExpPercent() const;                                // 0 to 100
	static Value getPlayerLevelCfg(int level);                   // {levelUpExp, ...} or nothing
	static Value getLevelStringForLevel(int level);              // a deferred text
	int getVIPLevel() const { return baseInfo["vipLevel"].toInt(); }
	int getServerID() const { return baseInfo["serverID"].toInt(); }
	int getCreateDay() const; // whole days since the kingdom was founded
	std::string getCountryStr() const { return baseInfo["country"].toText(); }
	std::string getAllianceName() const;
	int getSex() const { return baseInfo["sex"].toInt(); } // SexEnum, of the king or queen
	bool getSexIsMale() const;
	std::optional<int> getSexualOrientation() const; // SexEnum of the partners that are shown
	Value getDress()
		const; // {headID, suitID, imageHeadID, headFrameID, backgroundID, avatar}; PlayerDressCtr knows what they look like
	static std::string getName(int sex); // a random one
	void requrestLanguageClientSyn();    // tells the server the language

	bool isUpgrade() const { return isUpgrade_; } // a level was gained that hasn't been celebrated yet
	void setUpgradeShown();

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void takeLevel(const Value &content);

	Value baseInfo; // the content of playerBaseSync
	bool isUpgrade_ = false;
};

} // namespace game
