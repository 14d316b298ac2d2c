/*
 * Works out the next step of a hero in each kind of growth, whether it is open and whether the
 * player can pay for it, and feeds the hints of the heroes' page with that. The steps come from
 * the server's own rules, run here over the client's tables. stepOf is the base of canGrow and
 * isSavedFor, and the hints ask these for the members of heroCtrl's best team.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroQualityUpCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/things.h"
#include "app/constdef/FunctionDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "server/ResourceEnum.h"
#include "server/heroGrowth.h"

#include <algorithm>

namespace game {

const Controller<heroQualityUpCtrl> heroQualityUpCtrlEntry{"heroQualityUpCtrl", Stage::EARLY};

bool isMissing(const ItemInfo &need)
{
	return getResourceOrItemNum(need.id) < need.count;
}

// The rules are the server's, who knows heroes by the same fields.
static server::Hero known(const Hero &hero)
{
	return fromRecord<server::Hero>(toRecord(hero));
}

static bool isOpen(int kind)
{
	// Only breaking limits and quality have to be unlocked; the other kinds are open from the
	// start.
	return kind == HeroGrowthEnum::BREAK     ? ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::HEROLIMITBREAKER)
		   : kind == HeroGrowthEnum::QUALITY ? ctrl<FunctionUnlockCtrl>().isShowFunction(FunctionDef::FunctionID::HeroQualityUp)
											 : true;
}

heroQualityUpCtrl::Step heroQualityUpCtrl::stepOf(const Hero &hero, int kind) const
{
	server::HeroStep next = server::nextStep(known(hero), kind, [](const char *table) { return gConfig->getServerTable(table); });
	// Level 0 means that no step is left, and the default Step says INVALID.
	if (!next.level)
		return {};
	Step step{.level = next.level, .price = thingsOf(next.needRes)};
	bool isReady = next.first.empty() && isOpen(kind);
	// What comes first outweighs the price: a locked step is FORBID even if the player could pay.
	// The price is filled in either way.
	step.state = !isReady                                     ? gQualityUpHeroState::FORBID
				 : std::ranges::any_of(step.price, isMissing) ? gQualityUpHeroState::CANNOT
															  : gQualityUpHeroState::READY;
	return step;
}

bool heroQualityUpCtrl::isSavedFor(const Hero &hero) const
{
	Step step = stepOf(hero, HeroGrowthEnum::QUALITY);
	// CANNOT says that something is missing, and the test that it is nothing but gold. For 100
	// gold and 5 items, 40 gold and 5 items give true, 40 gold and 4 items false; enough of both
	// is READY and gives false, too.
	return step.state == gQualityUpHeroState::CANNOT && std::ranges::all_of(step.price, [](const ItemInfo &need) {
			   return need.id == ResourceIDEnum::GOLD || !isMissing(need);
		   });
}

void heroQualityUpCtrl::reqGrow(const Hero &hero, int kind)
{
	// The level sent is the one the hero has now in this kind, not the one he is to reach.
	request("heroGrow", Value::table({{"heroID", hero.heroID}, {"kind", kind}, {"level", known(hero).*server::levelOf(kind)}}));
}

// --- what waits on the heroes' page

using Test = bool (*)(const Hero &hero);

// How many of the best team; or whether the one asked for is among these.
static Hint::Count ofStrongest(Test can)
{
	return [can](const Value &heroID) {
		auto strongest = ctrl<heroCtrl>().getBestTeam();
		// Without a heroID this counts up to the whole team; with one it gives 1 or 0, and 0 also
		// for a hero outside the team.
		return int(
			std::ranges::count_if(strongest, [&](auto &hero) { return (!heroID || heroID == hero->heroID) && can(*hero); }));
	};
}

template <int... kinds> static bool canGrowIn(const Hero &hero)
{
	return (ctrl<heroQualityUpCtrl>().canGrow(hero, kinds) || ...);
}

// Has to stand above the hints: objects of one file are built from top to bottom, and each hint is
// given this list. Resources are in it because the prices depend on them.
static const std::vector<const char *> news = [] {
	std::vector<const char *> all{"MESSAGE_HERO_INFO_SYNC", "MESSAGE_NEW_HERO_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC"};
	all.insert(all.end(), std::begin(heroGrown), std::end(heroGrown));
	return all;
}();

const Hint quality{gHintType::HERO_QUALITY_UP, ofStrongest(canGrowIn<HeroGrowthEnum::QUALITY>), news};
const Hint skill{gHintType::HERO_SKILL_UP, ofStrongest(canGrowIn<HeroGrowthEnum::SKILL>), news};
const Hint limits{gHintType::HERO_BREAK, ofStrongest(canGrowIn<HeroGrowthEnum::BREAK>), news};
// isNextToGrow covers level and quality, with its brake on those far ahead; the other three kinds
// count without it.
const Hint heroes{gHintType::HERO, ofStrongest([](const Hero &hero) {
					  return ctrl<heroCtrl>().isNextToGrow(hero) ||
							 canGrowIn<HeroGrowthEnum::SKILL, HeroGrowthEnum::BREAK, HeroGrowthEnum::TALENT>(hero);
				  }),
				  news};

} // namespace game
