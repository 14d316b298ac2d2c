#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/FightReport.h"

namespace game {

// The battle's side towards the game server: asks to begin, reports the end, and keeps what a battle has brought.
//
// Each request is answered by one bus message, refused and lost ones too: MESSAGE_BATTLE_BEGIN_RET, MESSAGE_PVE_END_RET,
// MESSAGE_BATTLE_REBIRTH_RET, MESSAGE_USER_BATTLE_ITEM. The report of a battle's end isn't lost with the link: it goes out
// again until the server has answered, after the next login or start of the game too.
class BattleBaseCtrl : public CtrlBase {
public:
	void req_battleBegin(const Value &battleData, const Value &party);
	void req_battleEnd(int sectionID, const Value &btResult);
	void req_battleRebirth();
	void reqUseBattleItem(int itemID);
	bool hasBegun(const Value &battleData) const;                 // it broke off, and begins again for nothing
	void reqSweep(int sectionID, int count, bool isFree = false); // a won stage again, without a fight; then MESSAGE_PVE_SWEEP
	void markBattleEnd() { isAwaited_ = false; } // it has been left: what the report still brings is shown wherever the player is

	// What the last battle has brought: lists of Item, empty until the server has told.
	Value getFirstReward() const { return battleInfo["firstReward"]; }
	Value getResultReward() const { return battleInfo["resultReward"]; }
	Value getRepeatReward() const { return battleInfo["repeatReward"]; }
	Value getAllReward() const; // one after another
	Value battleInfo;           // the whole answer

	// How fast battles of a kind run, as the player left it (SpeedUpBattleState).
	void storeSpeedUpBattleState(int battleType, int state) const;
	int restoreSpeedUpBattleState(int battleType) const;

	void onMessageRegister() override;
	void onEnterGame() override;
	void resetData(bool backToLogin) override;

private:
	void sendReport();
	void takeEnd(const Value &content);

	FightReport report_{"Battle"}; // of the last battle
	bool isAwaited_ = false;       // the battle's end waits for the report's answer
	int64_t lastAsked_ = 0;        // an answer to an older request counts for nothing
	Value begun_;                  // the content of battleBegunSync
};

} // namespace game
