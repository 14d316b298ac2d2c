/*
 * Translates between systems and the screens that open them, in both directions, from a single
 * table. From system to screen it is a lookup by key; the way back walks the rows and compares
 * names. The two aren't exact inverses, because some systems share a screen. Nothing here changes
 * at run time, so calls may come in any order.
 */
#include "app/constdef/SystemDef.h"

namespace game::SystemDef {

// One row for each system. Two screens appear twice: MultipleTaskView for TASK and
// CHAPTER_MISSION, TournamentEntranceView for COMPETITION and TOURNAMENT. A further shared screen
// makes the way back ambiguous for its systems as well.
static constexpr auto EntryScreens = lookup<int, const char *>({{SystemID::BATTLE, "ChapterMapView"},
																{SystemID::HERO, "HeroListView"},
																{SystemID::ROLE, "RoleView"},
																{SystemID::COLLECT, "CollectView"},
																{SystemID::CASTLE, "MainCityView"},
																{SystemID::OUTSIDE, "OuterCityView"},
																{SystemID::CONGRESS, "GovernmentMainView"},
																{SystemID::HAREM, "HaremMainView"},
																{SystemID::RECRUIT, "RecruitMainView"},
																{SystemID::MAIL, "MailListView"},
																{SystemID::BAG, "BagView"},
																{SystemID::RANKING, "RankEntranceView"},
																{SystemID::SETTING, "SettingMainView"},
																{SystemID::PRODUCE, "ProduceMainView"},
																{SystemID::SHOP, "ShopMainView"},
																{SystemID::PRINCE, "ChildMainView"},
																{SystemID::BEDROOM, "BeautyListView"},
																{SystemID::ACTIVITYCHAPTER, "ActivityDungeonsView"},
																{SystemID::TASK, "MultipleTaskView"},
																{SystemID::CHAT, "ChatView"},
																{SystemID::BOSS, "InvadeMainView"},
																{SystemID::COMPETITION, "TournamentEntranceView"},
																{SystemID::COUNCIL, "CouncilMainView"},
																{SystemID::FRIEND, "FriendMainView"},
																{SystemID::VIP, "VipInfoView"},
																{SystemID::MIRACLE, "MiracleView"},
																{SystemID::TRADE, "TradeMainView"},
																{SystemID::NEW_PLAYER_TASK, "NewbieTaskMainView"},
																{SystemID::GROUPPK, "CompetitionGroupMainView"},
																{SystemID::SEVENLOGIN, "SevendaysLoginView"},
																{SystemID::ACTIVITY_CENTER, "ActivityCenterView"},
																{SystemID::FIRSTCHARGE, "FirstChargeMainViewNew"},
																{SystemID::QUESTIONNAIRE, "QuestionnaireView"},
																{SystemID::VISIT_NEW, "VisitMainView"},
																{SystemID::DAILY_CHECKIN, "CheckInView"},
																{SystemID::LIBRARY, "AcademyMainView"},
																{SystemID::PRISON, "PrisonMainView"},
																{SystemID::HUNT, "HuntHallView"},
																{SystemID::GUARD, "GuardMainView"},
																{SystemID::ARRAY, "CustomizeTroopSelectView"},
																{SystemID::ADREWARD, "AdvertisementMainView"},
																{SystemID::TRAINCAMP, "TrainingMainView"},
																{SystemID::SUBSCRIBE, "SubscribeNewMainView"},
																{SystemID::NOVICE_HERO_PACK, "NoviceHeroPackView"},
																{SystemID::GROWTH_FUND, "GrowthFundGuide"},
																{SystemID::SENTRYTOWER, "SentryTowerMainView"},
																{SystemID::CHAPTER_MISSION, "MultipleTaskView"},
																{SystemID::KINGDOM_POWER, "KingdomPowerMainView"},
																{SystemID::WELFARECENTER, "WelfareCenterView"},
																{SystemID::FUNCTION_PREVIEW, "FunctionPreviewView"},
																{SystemID::PAYTOTAL, "PayTotalView"},
																{SystemID::TAILOR, "TailorMainView"},
																{SystemID::SEASON_ACTIVITY, "SeasonNavigationView"},
																{SystemID::INVITATION, "InvitationMainView"},
																{SystemID::COMMUNITY, "CommunityMainView"},
																{SystemID::UNIVERSAL, "UniversalMainView"},
																{SystemID::NOVICE_TRAIN, "NoviceTrainMainView"},
																{SystemID::TOURNAMENT, "TournamentEntranceView"},
																{SystemID::NOVICE_ACTIVITY, "NoviceActivityMainView"},
																{SystemID::MINIGAME_DOG, "MiniGameDogMainView"},
																{SystemID::TEAMASSIST, "AssistTroopRequestRecordView"},
																{SystemID::VIKING_ENTRANCE, "VikingNavigationView"}});

// For SystemID::BAG this gives "BagView". The names in the table are literals, so the caller may
// keep the pointer and must not free it.
const char *getViewName(int sysID)
{
	return EntryScreens[sysID];
}

// Finds the system by its screen's name. The result is empty if no row has that name, so test it
// before use; a screen that is opened only from within another has no row of its own.
std::optional<int> getSysIDForViewName(std::string_view viewName)
{
	// The comparison is by content and exact: "BagView" finds BAG, "bagview" finds nothing. The
	// first match ends the search, so TASK and CHAPTER_MISSION, turned into a name and back, both
	// come out as the same one of the two.
	for (auto &[system, view] : EntryScreens)
		if (viewName == view)
			return system;
	// An empty optional rather than a number, so that no system ID has to be set aside to mean
	// "none".
	return {};
}

} // namespace game::SystemDef
