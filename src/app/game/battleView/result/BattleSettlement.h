#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/base/Claim.h"

#include <map>

namespace game {

// What follows a feature's battles, in place of the stages' reward screen: mostly a SettlementPanel, entered in its .cpp:
//
//	const BattleSettlement entry{BattleTypeEnum::ALLIANCE_BOSS, settleOn<AllianceBossRewardView>};
//
// outcome: {isWin, resultTag, battleType, battleData, report: what the game server was told, or is to be told by the feature
// itself, info: what it has answered, recordData: who did what}. The battle is left when the flow has ended; where to is what
// gBattleMgr->setBattleEndJumpData was told.
struct BattleSettlement {
	using Show = std::function<Tab(const Value &outcome)>;
	BattleSettlement(int battleType, Show show, Place place = Place::current())
	{
		claim("settlement of battles", battleType, place);
		all()[battleType] = std::move(show);
	}
	static std::map<int, Show> &all() // by BattleTypeEnum
	{
		static std::map<int, Show> shows;
		return shows;
	}
};

} // namespace game
