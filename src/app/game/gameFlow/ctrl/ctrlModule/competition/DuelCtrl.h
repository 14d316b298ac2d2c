#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "battle/DuelPower.h"

#include <map>
#include <optional>
#include <set>

namespace game {

// Duels as the server knows them: where each rival stands, and who can still strike him today.
//
// Every request ends in its message {success, code, content}, also when it was refused or lost (code MsgCenter::linkLost); what
// the getters tell is current by then.
class DuelCtrl : public CtrlBase {
public:
	struct HeroFight {
		int heroID = 0;
		int64_t power = 0; // what his blow takes from the rival
		bool canFight = true;
		int reviveCount = 0; // today
	};
	struct Partner {
		int64_t partnerID = 0;
		int64_t powerValue = 0; // ten-thousandths for heroes of her element
		bool isUnlock = false;
	};

	battle::DuelPower getPower(int duelID) const; // untouched, if he was never fought
	int64_t getDuelPowerIdx(int duelID) const { return getPower(duelID).powerIdx; }
	int64_t getDuelRivalLeftPower(int duelID) const { return getPower(duelID).leftPower; }
	Value getDuelInfo(int duelID) const;    // {powerIdx, leftPower, duelHeros: {heroID: {usable}}}
	void checkAndInitDuelInfo(int) const {} // there is one of every rival, also of who was never fought
	std::vector<HeroFight> getHeroFightInfoList(int duelID, bool isWeakestFirst = false) const; // who can fight first
	int64_t getDuelCanFightHeroTotalPower(int duelID) const;
	int getDuelCanFightHeroCount(int duelID) const;
	int64_t getDuelHeroTotalPower(int duelID) const;                    // of all, also those who have fought
	std::vector<Partner> getAllBeautyList(int faction) const;           // the rarest last
	int getDailyDuelID() const { return sync_["dailyDuelID"].toInt(); } // the rival of the day; 0: none

	bool getDuelHasEntered(int duelID) const { return entered_.contains(duelID); }
	void setDuelHasEntered(int duelID) { entered_.insert(duelID); }
	std::optional<int64_t> getDuelOldBattleCount(int duelID) const; // the segment that the player has seen last
	void setDuelOldBattleCount(int duelID, int64_t powerIdx) { seen_[duelID] = powerIdx; }

	void req_duelBattleReq(int duelID, int heroID); // MESSAGE_DUEL_RESPONSE_HERO_BATTLE
	void req_duelReviveReq(int duelID, int heroID); // MESSAGE_DUEL_RESPONSE_HERO_REVIVE
	void req_duelBattleSkipReq(int duelID);         // MESSAGE_DUEL_RESPONSE_BATTLESKIPREQ
	void req_duelOverReq() const {}                 // the server knows each blow, and keeps nothing open

	void onMessageRegister() override;
	void onEnterGame() override { send("MESSAGE_DUEL_CTRL_ON_ENTER_GAME"); }
	void resetData(bool backToLogin) override;

private:
	void ask(const char *name, const Value &asked, const char *message);
	Value duel(int duelID) const;

	Value sync_;
	std::set<int> entered_;
	std::map<int, int64_t> seen_;
	int asked_ = 0;
};

} // namespace game
