/*
 * Opens the screen that a jump or a system leads to. pageOf() turns a jumpID into a Page,
 * screenOf() finds the name of its view, and open() checks the lock, the screen and the event's
 * begin before it shows anything. JumpTo() and enterSystem() both go through open(), so the same
 * checks hold for both, while isUnlock() and hasScreen() use the lookups without showing anything.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/UIMgrAux.h"
#include "app/game/mainBars/showPage.h"
#include "server/ActivityEnum.h"
#include "server/DiplomacyEnum.h"

namespace game {

const Controller<SystemJumpCtrl> systemJumpCtrlEntry{"SystemJumpCtrl", Stage::EARLY};

using JumpDef::JumpID;
using SystemDef::SystemID;

namespace {

// Pages that aren't their system's entry screen, or stand in the block of a feature.
struct Page {
	// A systemID of 0 means that the page belongs to no system, and open() then skips the lock.
	int jumpID, systemID;
	const char *view = nullptr; // none: the system's entry screen
};
// Searched from the top, and the first match counts. Where several rows share a system that has no
// other entry screen, the order decides which view viewOf() gives: for TEAMASSIST that would be
// AssistTroopSelectView, not AssistTroopResultView.
constexpr Page pages[] = {{JumpID::BATTLE_S2, SystemID::BATTLE, "ChapterMapView"},
						  {JumpID::COMPETITION, SystemID::COMPETITION, "CompetitionTrophyMainView"},
						  {JumpID::SENTRYTOWER, SystemID::SENTRYTOWER, "SentryTowerMainView"},
						  {JumpID::LIBRARY, SystemID::LIBRARY, "AcademyLibraryView"},
						  {JumpID::ACTIVITY_CYCLE, SystemID::CYCLE_TIME, "CycleTimeMainView"},
						  {JumpID::ACTIVITY_CHALLENGE, 0, "ActivityChallengeView"},
						  {JumpID::SUBSCRIBE, SystemID::SUBSCRIBE},
						  {JumpID::LIMITED_TIME_ACTIVITY, SystemID::LIMITED_TIME_EVENT, "LimitedTimeMainView"},
						  {JumpID::PATH_PROSPER, JumpID::PATH_PROSPER, "PathProsperityMainView"},
						  {JumpID::ACTIVITY_BATTLEPASS, JumpID::ACTIVITY_BATTLEPASS, "ActivityBattlePassView"},
						  {DiplomacyPostEnum::DIPLOMACY_ONE, DiplomacyPostEnum::DIPLOMACY_ONE, "DiplomacyMainView"},
						  {JumpID::GROWTHFUND, SystemID::GROWTH_FUND, "GrowthFundMainView"},
						  {JumpID::KINGDOM_POWER, SystemID::KINGDOM_POWER},
						  {JumpID::WELFARE_CENTER, SystemID::WELFARECENTER},
						  {JumpID::INVITATION, SystemID::INVITATION},
						  {JumpID::PAYTOTAL, SystemID::PAYTOTAL},
						  {JumpID::SKINSHOW, 0, "HeroSkinShow"},
						  {JumpID::DRESS, 0, "PlayerDressView"},
						  {JumpID::PRINCE_DRESS, SystemID::BEDROOM, "PartnerDressUpView"},
						  {JumpID::COMMUNITY, SystemID::COMMUNITY},
						  {JumpID::UNIVERSAL, SystemID::UNIVERSAL},
						  {JumpID::NOVICE_TRAIN, SystemID::NOVICE_TRAIN},
						  {JumpID::VIKING_PACKAGE, 0, "VikingPackageView"},
						  {JumpID::MONTH_VAMPIRE_TASK, SystemID::MONTHLY_ACTIVITY, "MonthlyVampireMainView"},
						  {JumpID::MONTH_WEREWOLF_TASK, SystemID::MONTHLY_ACTIVITY, "MonthlyWerewolfMainView"},
						  {JumpID::MONTH_WITCHER_TASK, SystemID::MONTHLY_ACTIVITY, "MonthlyWitcherMainView"},
						  {JumpID::MONTH_ALICE_TASK, SystemID::MONTHLY_ACTIVITY, "MonthlyAliceMainView"},
						  {JumpID::MONTH_MALEFICENT_TASK, SystemID::MONTHLY_ACTIVITY, "MonthlyMaleficentMainView"},
						  {JumpID::ADVENTURECHAPTER, SystemID::ADVENTURE, "AdventureChapterMainView"},
						  {JumpID::TOURNAMENT_ENTRANCE, SystemID::TOURNAMENT, "CompetitionMainView"},
						  {JumpID::TOURNAMENT_MAIN, SystemID::TOURNAMENT, "CompetitionMainView"},
						  {JumpID::MYTH_TITAN, SystemID::MYTH_TITAN, "MythTitanMainView"},
						  {JumpID::MINIGAME_DOG, SystemID::MINIGAME_DOG},
						  {JumpID::PREFERENTIAL_PACKAGE, SystemID::TRADE},
						  {JumpID::PREFERENTIAL_PACKAGE_PREFERENTIAL, SystemID::TRADE},
						  {JumpID::PREFERENTIAL_PACKAGE_WEEKLY, SystemID::TRADE},
						  {JumpID::PREFERENTIAL_PACKAGE_MUST, SystemID::TRADE},
						  {JumpID::PREFERENTIAL_PACKAGE_DAILY, SystemID::TRADE},
						  {JumpID::LIMITPACKAGE, SystemID::TRADE},
						  {JumpID::ASSISTTROOP, SystemID::TEAMASSIST, "AssistTroopSelectView"},
						  {JumpID::ASSISTRESULY, SystemID::TEAMASSIST, "AssistTroopResultView"}};

Page pageOf(int jumpID)
{
	for (const Page &page : pages)
		if (page.jumpID == jumpID)
			return page;
	// Jumps without a row carry their system in the hundreds as long as they are below
	// ACTIVITY_CHALLENGE: 1203 would give system 12. From there on they have no system.
	return {jumpID, jumpID < JumpID::ACTIVITY_CHALLENGE ? jumpID / 100 : 0};
}

// An event's pages that are closed until it begins, whichever way somebody comes.
constexpr std::pair<std::string_view, int> eventViews[] = {{"ActivityChallengeView", ActivityTypeEnum::CHALLENGE},
														   {"LimitedTimeMainView", ActivityTypeEnum::LIMITED_TIME}};

// Only views listed in eventViews can be held back; for others the answer is false.
bool isOnlyAnnounced(const std::string &view)
{
	for (auto &[page, event] : eventViews)
		if (view == page)
			return getBeginOfAnnounced(ctrl<ActivityCenterCtrl>().getActivityByType(event)).has_value();
	return false;
}

constexpr const char *allianceViews[] = {"AllianceInitialView", "AllianceMainView"}; // without and with one

// Systems whose screen depends on the state of the player or the event come first, then the fixed
// entry screen, then the table above. The name is empty when none of them has one.
std::string viewOf(int systemID)
{
	// The bool serves as index: false gives AllianceInitialView, true AllianceMainView.
	if (systemID == SystemID::ALLIANCE)
		return allianceViews[ctrl<AllianceCtrl>().isJoinAlliance()];
	if (systemID == SystemID::MYTH_TITAN)
		return ctrl<MythTitanCtrl>().getEventView();
	if (systemID == SystemID::MONTHLY_ACTIVITY)
		return ctrl<ActivityMonthlyCtrl>().getMainView();
	// This tests for an empty name, not for a null pointer, so getViewName() has to return a
	// string for whatever ID it gets.
	if (auto view = SystemDef::getViewName(systemID); *view)
		return view;
	// Without the test of systemID, 0 would match the first row that has no system and give its
	// view.
	for (const Page &page : pages) // an event's
		if (systemID && page.systemID == systemID && page.view)
			return page.view;
	return "";
}

Value withConfig(int jumpID, const Value &param)
{
	Value cfg = gConfig->getClientConfig("jump_config", jumpID, true)["specificParameter"];
	if (!cfg)
		return param;
	// The cfg goes into a clone, so the caller's own param doesn't get it.
	Value whole = param ? param.clone() : Value::table();
	whole.set("cfg", cfg);
	return whole;
}

std::string screenOf(const Page &page)
{
	// A view named in the row wins over the system's own: MONTH_ALICE_TASK leads to
	// MonthlyAliceMainView, whatever getMainView() would say.
	return page.view ? page.view : viewOf(page.systemID);
}

// Returns false when the page is locked, has no screen or hasn't begun, and the player gets a tip.
// The order matters: the mark of a new system is cleaned, and other screens are closed, only after
// the last check has passed.
bool open(const Page &page, const Value &param)
{
	if (page.systemID && !ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(page.systemID))
		return false;
	std::string view = screenOf(page);
	if (!Screens::find(view)) {
		ZadaDShowMsgTip(i18nt(SystemUnlockCtrl::notHereYet));
		return false;
	}
	if (isOnlyAnnounced(view)) {
		ZadaDShowMsgTip(i18nt(781016));
		return false;
	}
	ctrl<SystemUnlockCtrl>().cleanNewSystem(page.systemID);
	if (page.systemID == SystemID::ALLIANCE) // what he has come from doesn't fit any more
		for (const char *other : {allianceViews[0], allianceViews[1], "AllianceRecommendView"})
			if (view != other)
				gUIMgr->closeByName(other, true);
	// Main scenes are switched to by name, and param doesn't reach them this way.
	if (UIMgrAux::showMainScene(view))
		return true;
	// Has to be asked before showPage(), after which the view is there in either case. A page that
	// was open already is told of the jump by onJump(); a new one has only the param given to
	// showPage().
	bool wasOpen = bool(gUIMgr->getByName(view));
	auto shown = UIMgrAux::showPage(view, param);
	if (auto target = dynamic_cast<JumpTarget *>(shown.get()); target && wasOpen)
		target->onJump(param);
	return true;
}

} // namespace

// The silent counterpart of the checks in open(), which also asks whether the system needs a store
// that is lacking. It doesn't ask whether an event has begun, so a page that is only announced can
// pass here.
bool SystemJumpCtrl::isUnlock(int jumpID) const
{
	Page page = pageOf(jumpID);
	return Screens::find(screenOf(page)) && !lacksStore(page.systemID) &&
		   (!page.systemID || ctrl<SystemUnlockCtrl>().isUnlock(page.systemID));
}

bool SystemJumpCtrl::JumpTo(int jumpID, const Value &param) const
{
	if (jumpID == JumpID::ALLIANCE && param["aid"]) { // another one, from a card in the chat
		gUIMgr->showBox("AllianceDetailView", param);
		return true;
	}
	// IDs below 1 are no jumps; enterSystem() uses 0 for a page without one.
	if (jumpID < 1 || !open(pageOf(jumpID), withConfig(jumpID, param)))
		return false;
	// The map is told which of the battle jumps it was, since they may share this view. It gets
	// the caller's param, without the cfg. The cast is to a reference, so a ChapterMapView that is
	// no CampaignMap would throw std::bad_cast.
	if (jumpID >= JumpID::BATTLE && jumpID <= JumpID::BATTLE_SWEEP)
		if (auto map = gUIMgr->getByName("ChapterMapView"))
			dynamic_cast<CampaignMap &>(*map).onCampaignJump(jumpID, param);
	return true;
}

bool SystemJumpCtrl::hasScreen(int systemID) const
{
	// Asks neither for the lock nor for the event's begin, so true doesn't mean that enterSystem()
	// will open it.
	return Screens::find(viewOf(systemID));
}

bool SystemJumpCtrl::enterSystem(int systemID, const Value &param) const
{
	// With no view in the Page, screenOf() falls back to viewOf(). No cfg is added, as there is no
	// jump to look it up by.
	return open({0, systemID}, param);
}

} // namespace game
