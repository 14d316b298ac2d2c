/*
 * Opens the page that belongs to a jump ID. JumpTo() first asks whether the system behind it is
 * unlocked, then pageOf() names the page, from its own list or from SystemDef. Below
 * ACTIVITY_CHALLENGE an ID carries its system in the hundreds, so 1203 would belong to system 12.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/SystemJumpCtrl.h"

#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/SystemUnlockCtrl.h"

namespace game {

const Controller<SystemJumpCtrl> entry{"SystemJumpCtrl", Stage::EARLY};

using JumpDef::JumpID;

// Pages that aren't their system's entry screen, or belong to no system.
static const char *pageOf(int jumpID)
{
	switch (jumpID) {
	case JumpID::LIBRARY: return "AcademyLibraryView";
	case JumpID::SENTRYTOWER: return "SentryTowerMainView";
	case JumpID::ACTIVITY_CYCLE: return "CycleTimeMainView";
	case JumpID::ALLIANCE: return "AllianceMainView";
	case JumpID::SUBSCRIBE: return "SubscribeNewMainView";
	case JumpID::LIMITED_TIME_ACTIVITY: return "LimitedTimeMainView";
	case JumpID::PATH_PROSPER: return "PathProsperityMainView";
	case JumpID::GROWTHFUND: return "GrowthFundMainView";
	case JumpID::DRESS: return "PlayerDressView";
	case JumpID::SKINSHOW: return "HeroSkinShow";
	case JumpID::MYTH_TITAN: return "MythTitanMainView";
	// IDs from ACTIVITY_CHALLENGE on have no system to look up, so 0 is asked for.
	default: return SystemDef::getViewName(jumpID < JumpID::ACTIVITY_CHALLENGE ? jumpID / 100 : 0);
	}
}

bool SystemJumpCtrl::isUnlock(int jumpID) const
{
	// From ACTIVITY_CHALLENGE on, no system lock applies.
	return jumpID >= JumpID::ACTIVITY_CHALLENGE || ctrl<SystemUnlockCtrl>().isUnlock(jumpID / 100);
}

void SystemJumpCtrl::JumpTo(int jumpID, const Value &param) const
{
	// The second question is reached only for a locked system, where it may show the player a tip.
	// IDs below 1 end here without one.
	if (jumpID < 1 || (!isUnlock(jumpID) && !ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(jumpID / 100)))
		return;
	std::string_view page = pageOf(jumpID);
	// A jump without a page still shows something, NotAvailableView.
	gUIMgr->show(page.empty() ? "NotAvailableView" : std::string(page), param);
}

} // namespace game
