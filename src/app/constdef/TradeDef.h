/*
 * Gives the shop's code shared numbers for tabs, packs and lists, with tables that turn such a
 * number into a view name, a list type, an unlocking function or an activity. A skin number leads
 * to a list type and a tile view, a gift type to a details view and an activity. The tables are
 * compile-time constants, so nothing has to be loaded before they are read. Several leave out some
 * numbers, so a reader must allow for one without an entry.
 */
#pragma once

#include "app/constdef/FunctionDef.h"
#include "engine/base/Geometry.h"
#include "server/ResourceEnum.h"

// The shop: its pages, its gift packs and how they are shown.
namespace game::TradeDef {

using serverEnum::GiftTypeEnum;
using serverEnum::PaySyncTypeEnum;

ENUM(TagMainType, Recommand = 1, GiftPack, Diamond, MonthlyCard, Main = 9);
// Counts on from 1001, so Fund is 1011. Diamond is 1008 here but 3 in TagMainType, so the two
// levels can't stand in for each other.
ENUM(TagSubType, Recommend = 1001, Novice, Growing, Daily, Weekly, Month, Permanent, Diamond, MonthlyCard, Subscribe, Fund);
ENUM(GiftTag, Hot = 1, Discount);
ENUM(GoodsType, ITEM = 1, GOLD, FOOD, FEAT, PVE_STA, PVP_STA, BOSS_STA, HERO_SEAT, PARTY, LIBRARY, CHILD, BUILD);
ENUM(BuyType, GIFT = 1, ITEM, DISCOUNT);
ENUM(TagType, RECOMMEND = 1, DIAMOND, RESOURCE, ITEM);
ENUM(PackageAlignment, Top = 1, Buttom, TopAndBack);
ENUM(PackageResourceType, Sprite = 1, Effect, Video, Spine);
ENUM(PackageGiftGroupType, Sprite = 1, Effect, Video);
ENUM(GroupType, NORMAL = 1, LADDER, OPTIONAL, TILE, ALLIANCE, VIKING);
ENUM(ListMainViewPackageType, Level = 1, Lucky, Chapter);
// The member's name: type 2 gives GOLD. Renaming a member changes this text too.
inline std::string_view GoodsTypev2k(int type)
{
	return membersOf<GoodsType>().name(type);
}

// The table below has bare numbers for these members, so a new member or another order needs the
// same change there. Its names follow no pattern: only the one for 2 ends in View.
ENUM(CelebrationType, Common = 1, Christmas, Romance, Halloween, SpringTime);
inline constexpr auto CelebrationViewName = lookup<int, const char *>({{1, "CommonCelebration"},
																	   {2, "ChristmasCelebrationView"},
																	   {3, "RomanceCelebration"},
																	   {4, "HalloweenCelebration"},
																	   {5, "SpringTimeCelebration"}});

// How a list of packs looks: by the skin that its row names.
ENUM(ListType, COMMON = 1, TILE_1, TILE_2, TILE_3, TILE_4, TILE_5, TILE_6, TILE_7, TILE_8, TILE_9);
// Skins and tiles don't run in step: 1001002 gives TILE_1, 1001003 and 1001004 share TILE_2,
// 1001005 gives TILE_3, and 1001001 gives TILE_8. So the type can't be computed from the last
// digits.
inline constexpr auto ListSkinType = lookup<int, int>({{0, ListType::COMMON},
													   {1001002, ListType::TILE_1},
													   {1001003, ListType::TILE_2},
													   {1001004, ListType::TILE_2},
													   {1001005, ListType::TILE_3},
													   {1001006, ListType::TILE_4},
													   {1001007, ListType::TILE_5},
													   {1001008, ListType::TILE_6},
													   {1001009, ListType::TILE_7},
													   {1001001, ListType::TILE_8},
													   {1001010, ListType::TILE_9}});
// The two skins that share TILE_2 share the Titan view as well; the other seven have the common
// one. Skins 0 and 1001010 have a list type but no view here.
inline constexpr auto TileViewName = lookup<int, const char *>({{1001003, "PackageAdvancedGiftTitanView"},
																{1001004, "PackageAdvancedGiftTitanView"},
																{1001001, "PackageAdvancedGiftView"},
																{1001002, "PackageAdvancedGiftView"},
																{1001005, "PackageAdvancedGiftView"},
																{1001006, "PackageAdvancedGiftView"},
																{1001007, "PackageAdvancedGiftView"},
																{1001008, "PackageAdvancedGiftView"},
																{1001009, "PackageAdvancedGiftView"}});
inline constexpr auto MythBossViewName = lookup<int, const char *>({{62001001, "mythicalTitanPackageView"}});

// MUST is 1 and its LEFT, RIGHT and TOP forms are 5 to 7, yet the table below gives all four the
// same function, so they unlock together.
ENUM(TabBtnType, MUST = 1, DAILY, WEEK, PREFERENT, MUST_LEFT, MUST_RIGHT, MUST_TOP);
// The switch that unlocks a tab.
inline constexpr auto PageFunctionID = lookup<int, int>({{TabBtnType::DAILY, FunctionDef::FunctionID::PackageTab_D},
														 {TabBtnType::WEEK, FunctionDef::FunctionID::PackageTab_W},
														 {TabBtnType::PREFERENT, FunctionDef::FunctionID::PackageTab_P},
														 {TabBtnType::MUST, FunctionDef::FunctionID::PackageTab_M},
														 {TabBtnType::MUST_LEFT, FunctionDef::FunctionID::PackageTab_M},
														 {TabBtnType::MUST_RIGHT, FunctionDef::FunctionID::PackageTab_M},
														 {TabBtnType::MUST_TOP, FunctionDef::FunctionID::PackageTab_M}});

// Found by the effect's exact name; the points follow no rule, so a new effect needs its own row.
inline constexpr auto DiamondEffectPos = lookup<std::string_view, Point>({{"effect_ui_trade_diamond_01", {121, 122}},
																		  {"effect_ui_trade_diamond_02", {113, 115}},
																		  {"effect_ui_trade_diamond_03", {75, 78}},
																		  {"effect_ui_trade_diamond_04", {109, 106}},
																		  {"effect_ui_trade_diamond_05", {99, 93}},
																		  {"effect_ui_trade_diamond_06", {92, 134}}});

// Gift packs, the screen with a pack's details and its activity.
ENUM(GiftType, GoalGift = 1, ChallengeLight, ChallengeFire, ChallengeNature, NoviceHero, NovicePack1, LimitTimeA1, LimitTimeA2,
	 LimitTimeB1 = 9, LimitTimeB2, LimitTimeC1, LimitTimeC2, NovicePack2, ResourcePack, DrawPack1, DrawPack2, DrawPack3,
	 AdvancedPack3 = 18, STAPack, AdvancedPackCommon, ChallengeIce, ChallengeDark, PathProsper);
// The five Challenge types share one view, so that view has to learn the type in some other way.
// The LimitTime types, 7 to 12, and PathProsper, 23, have no entry.
inline constexpr auto GiftDetailName = lookup<int, const char *>({{GiftType::GoalGift, "BattlePackView"},
																  {GiftType::ChallengeLight, "ChallengePackView"},
																  {GiftType::ChallengeFire, "ChallengePackView"},
																  {GiftType::ChallengeNature, "ChallengePackView"},
																  {GiftType::NoviceHero, "NoviceHeroPackView"},
																  {GiftType::NovicePack1, "CommonPackWithAvatarView"},
																  {GiftType::NovicePack2, "CommonPackWithAvatarView"},
																  {GiftType::ResourcePack, "CommonPackBuyView"},
																  {GiftType::DrawPack1, "CommonPackWithAvatarView"},
																  {GiftType::DrawPack2, "CommonPackWithAvatarView"},
																  {GiftType::DrawPack3, "CommonPackWithAvatarView"},
																  {GiftType::AdvancedPack3, "CommonPackBuyView"},
																  {GiftType::STAPack, "CommonPackBuyView"},
																  {GiftType::AdvancedPackCommon, "CommonPackBuyView"},
																  {GiftType::ChallengeIce, "ChallengePackView"},
																  {GiftType::ChallengeDark, "ChallengePackView"}});
// Has the same keys as GiftDetailName, so a type with a details view also has an activity; keep
// the two in step. The id is 8500 plus the type, as 22 gives 8522, except for NovicePack1, which
// is 6 and has 8512. So look it up rather than add.
inline constexpr auto GiftActiVityID = lookup<int, int>({{GiftType::GoalGift, 8501},
														 {GiftType::ChallengeLight, 8502},
														 {GiftType::ChallengeFire, 8503},
														 {GiftType::ChallengeNature, 8504},
														 {GiftType::NoviceHero, 8505},
														 {GiftType::NovicePack1, 8512},
														 {GiftType::NovicePack2, 8513},
														 {GiftType::ResourcePack, 8514},
														 {GiftType::DrawPack1, 8515},
														 {GiftType::DrawPack2, 8516},
														 {GiftType::DrawPack3, 8517},
														 {GiftType::AdvancedPack3, 8518},
														 {GiftType::STAPack, 8519},
														 {GiftType::AdvancedPackCommon, 8520},
														 {GiftType::ChallengeIce, 8521},
														 {GiftType::ChallengeDark, 8522}});

} // namespace game::TradeDef
