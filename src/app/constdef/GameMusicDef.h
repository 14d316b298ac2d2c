/*
 * Two compile-time tables tie a screen's name to its sounds: one gives the background track, the
 * other a layer of ambience. They are independent, so a screen may stand in both, as
 * ChapterMapView does with BGM0003 and battleamb, or in one alone, as SectionInfoView does with
 * ambience only. The keys are plain text, so a screen that is renamed must be renamed here too;
 * the compiler won't notice a mismatch.
 */
#pragma once

#include "engine/base/Enum.h"

// The music and the ambience of screens, by their names.
namespace game::GameMusicDef {

// Many screens share a track: MainCityView and HeroListView both give BGM0001, while HaremMainView
// gives BGM0002. A screen's neighbours don't count, only its own row, so a new screen needs one
// even if it should sound like the screen that opens it.
inline constexpr auto bgm = lookup<std::string_view, const char *>({{"MainCityView", "BGM0001"},
																	{"GovernmentMainView", "BGM0001"},
																	{"CollectView", "BGM0001"},
																	{"ProduceMainView", "BGM0001"},
																	{"CouncilMainView", "BGM0001"},
																	{"AcademyMainView", "BGM0001"},
																	{"AcademyLibraryView", "BGM0001"},
																	{"RankEntranceView", "BGM0001"},
																	{"HeroListView", "BGM0001"},
																	{"ChatView", "BGM0001"},
																	{"RoleView", "BGM0001"},
																	{"TradeMainView", "BGM0001"},
																	{"MailListView", "BGM0001"},
																	{"HaremMainView", "BGM0002"},
																	{"BeautyListView", "BGM0002"},
																	{"PartnerView", "BGM0002"},
																	{"ChildMainView", "BGM0002"},
																	{"GuardMainView", "BGM0002"},
																	{"ChangeGenderView", "BGM0002"},
																	{"ChapterMapView", "BGM0003"},
																	{"ChapterTroopSelectView", "BGM0003"},
																	{"CustomizeTroopSelectView", "BGM0003"},
																	{"ActivityChapterTroopSelectView", "BGM0003"},
																	{"BossPartySelectView", "BGM0003"},
																	{"PvpTroopSelectView", "BGM0003"},
																	{"OuterCityView", "BGM0004"},
																	{"VisitMainView", "BGM0004"},
																	{"VisitBuildView", "BGM0004"},
																	{"VisitPartnerView", "BGM0004"},
																	{"HuntHallView", "BGM0004"},
																	{"PrisonMainView", "BGM0007"},
																	{"CompetitionMainView", "BGM0009"},
																	{"TournamentEntranceView", "BGM0009"},
																	{"CompetitionSettlementView", "BGM0016"},
																	{"CheckInView", "BGM0027"},
																	{"ShopMainView", "BGM0029"},
																	{"MiniGameDogMainView", "BGM0029"},
																	{"TinySaveDogView", "BGM0029"},
																	{"ActivityChapterView", "BGM0033"},
																	{"ActivityDungeonsView", "BGM0033"},
																	{"TroopRandomView", "BGM0039"},
																	{"RecruitMainView", "BGM0039"},
																	{"RecruitHeroView", "BGM0039"},
																	{"SummonDrawingView", "BGM0039"},
																	{"ChildBornView", "cg01_unisex_BGM"},
																	{"ImageSelectView", "cg01_unisex_BGM"}});

// Keys are spelled as in bgm, but the values are names of another kind, without the BGM numbers.
inline constexpr auto ambience = lookup<std::string_view, const char *>({{"ChapterMapView", "battleamb"},
																		 {"HaremMainView", "haremamb"},
																		 {"OuterCityView", "outeramb"},
																		 {"SectionInfoView", "battleamb"}});

} // namespace game::GameMusicDef
