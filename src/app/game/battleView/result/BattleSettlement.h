#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/base/Claim.h"

#include <map>

namespace game {

// What follows a feature's battles, in place of the stages' reward screen: mostly a SettlementPanel, entered in its .cpp:
//
//	const BattleSettlement entry{BattleTypeEnum::ALLIANCE_BOSS, settleOn<AllianceBossRewardView>};
//
// outcome: {isWin, resultTag, battleType, battleData, report: how the battle went, as the game server is told, info: what it has
// answered, recordData: who did what}. The battle is left when the flow has ended; where to is what
// gBattleMgr->setBattleEndJumpData was told.
//
// A feature that tells the game server by a request of its own gives that to the entry as its third argument. It is sent beside
// the banner, so whoever closes the game there has fought; what it puts out is outcome's answer, in place of info.
struct BattleSettlement {
	using Show = std::function<Tab(const Value &outcome)>;
	using Report = std::function<TabOf<Value>(const Value &btResult)>;
	BattleSettlement(int battleType, Show show, Report report = {}, Place place = Place::current())
	{
		claim("settlement of battles", battleType, place);
		all()[battleType] = std::move(show);
		if (report)
			reports()[battleType] = std::move(report);
	}
	static std::map<int, Show> &all() // by BattleTypeEnum
	{
		static std::map<int, Show> shows;
		return shows;
	}
	static std::map<int, Report> &reports()
	{
		static std::map<int, Report> own;
		return own;
	}
};

} // namespace game
