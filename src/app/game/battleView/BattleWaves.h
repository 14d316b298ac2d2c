#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleDef.h"

namespace game {

class BattleView;

// How a wave comes: its enemies are made, the battlefield moves on while the wave is announced and the board arrives, a boss
// is warned of, the enemies join in, a story may be told, and the player is asked to act. The actions of the wave call
// these in that order.
class BattleWaves {
public:
	explicit BattleWaves(BattleView &view) : view_(view) {}

	void onBattleBegin(int battleCount); // what is announced from now on
	void updateBattleCountView();
	Tab tabAttackerTeamEnter(int /*battleCount*/) { return {}; } // they are made with the first enemies
	Tab tabDefenderTeamEnter(int battleCount);
	Tab tabActualWaveBegan(const Value &actParam); // {allGemList, gem, gem2}
	Tab tabChangeCharacterPositionOfTeam(const std::string &battleSide, const Value &changeList);
	void setFlag_isNeedPlayWaveNotice(bool needed) { flag_isNeedPlayWaveNotice_ = needed; }

private:
	Flow<> actualWaveBegan(Context &c, Value actParam);
	Tab tabWaveNotice() const;
	Tab tabBossAppear() const;

	BattleView &view_;
	Value alarmChief_; // {_, monster id, title, {scale %, x, y}} when the wave has a boss to warn of
	bool flag_isNeedPlayWaveNotice_ = true;
};

} // namespace game
