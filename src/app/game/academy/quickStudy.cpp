/*
 * Decides who reads at which free seat when all are sent at once. chooseReaders gives remembered
 * heroes their old seats and fills the others by rank; rememberReaders stores who has finished
 * where, and the next choice starts from that.
 */
#include "app/game/academy/quickStudy.h"

#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"

namespace game::academy {

namespace {

constexpr const char *rememberedKey = "Game:AcademyLibraryView:saveDefaultHeros-table";

std::map<int, int> remembered() // seat to hero
{
	std::map<int, int> heroes;
	for (auto [pos, hero] : ZadaDConfigGet(rememberedKey, {.byUID = true}).entries())
		heroes[pos.toInt()] = hero.toInt();
	return heroes;
}

bool canRead(int heroID)
{
	return ctrl<heroCtrl>().isHeroHas(heroID) && ctrl<AcademyCtrl>().getHeroStudyState(heroID) == AcademyCtrl::studyState::none &&
		   !ctrl<CouncilCtrl>().isReachingMax(heroID);
}

// Those who know most come first.
std::vector<int> candidates(const std::set<int> &excluded)
{
	std::vector<HeroPtr> heroes = ctrl<heroCtrl>().getHeroArray();
	std::erase_if(heroes, [&](auto &hero) { return excluded.contains(hero->getHeroID()) || !canRead(hero->getHeroID()); });
	auto order = [](const HeroPtr &hero) {
		// Negated values put the greater first. The hero's ID settles what is still equal, so the
		// order doesn't vary.
		return std::tuple(-ctrl<CouncilCtrl>().getMinisterLevel(hero->getHeroID()), -hero->getLevel(), -hero->getRarity(),
						  hero->getHeroID());
	};
	std::sort(heroes.begin(), heroes.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
	std::vector<int> ids;
	for (auto &hero : heroes)
		ids.push_back(hero->getHeroID());
	return ids;
}

} // namespace

std::vector<AcademyCtrl::Dispatch> chooseReaders()
{
	std::vector<AcademyCtrl::Dispatch> chosen;
	std::vector<int> free = ctrl<AcademyCtrl>().getEmptyPos();
	std::set<int> placed;
	// The seat is struck off last, so only a hero who will take it uses it up. With seats 1, 2 and
	// 3 free and hero 7 remembered at 2, he gets 2, and 1 and 3 remain. If his seat is taken, he
	// joins the others below.
	for (auto &[pos, heroID] : remembered())
		if (canRead(heroID) && !placed.contains(heroID) && std::erase(free, pos) > 0) {
			chosen.push_back({pos, heroID});
			placed.insert(heroID);
		}
	std::vector<int> others = candidates(placed);
	// The shorter list sets the end: seats stay free, or the lowest heroes go without.
	for (size_t i = 0; i < std::min(free.size(), others.size()); i++)
		chosen.push_back({free[i], others[i]});
	return chosen;
}

void rememberReaders(const std::vector<AcademyCtrl::Over> &over)
{
	std::map<int, int> heroes = remembered();
	for (auto &one : over) {
		// A hero keeps one seat only: if 7 was remembered at 2 and has now read at 5, the entry
		// for 2 goes. Whoever was remembered at 5 is replaced.
		std::erase_if(heroes, [&](auto &entry) { return entry.second == one.heroID; });
		heroes[one.posID] = one.heroID;
	}
	Value table = Value::table();
	for (auto &[pos, hero] : heroes)
		table.set(pos, hero);
	ZadaDConfigSet(rememberedKey, table, {.byUID = true});
}

} // namespace game::academy
