#pragma once

#include "app/common/tabMachine/Flow.h"

namespace game {

class BattleView;

// How a wave comes: its enemies are made, the battlefield moves on, the wave is announced, the board arrives, the enemies
// join in, and the player is asked to act. The actions of the wave call these in that order.
class BattleWaves {
public:
	explicit BattleWaves(BattleView &view) : view_(view) {}

	void updateBattleCountView();
	Tab tabAttackerTeamEnter(int /*battleCount*/) { return {}; }
	Tab tabDefenderTeamEnter(int battleCount);
	Tab tabActualWaveBegan(const Value &actParam); // {allGemList, gem, gem2}
	Tab tabChangeCharacterPositionOfTeam(const std::string &battleSide, const Value &changeList);

private:
	Flow<> actualWaveBegan(Context &c, Value actParam);
	Tab tabWaveNotice();

	BattleView &view_;
};

} // namespace game
