/*
 * Keeps the player's heroes as the server's pushes tell them, and works out from them the best
 * team and who should grow next. A full sync replaces the whole roster, a change only single
 * records; requests alter nothing here themselves. Heroes are replaced as a whole and not edited,
 * so a pointer given out earlier still shows the former state.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/bestTeam.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroQualityUpCtrl.h"
#include "battle/BattleUnitUtils.h"

#include <algorithm>
#include <set>

namespace game {

const Controller<heroCtrl> heroCtrlEntry{"heroCtrl", Stage::EARLY};

std::vector<HeroPtr> heroCtrl::getHeroArray() const
{
	std::vector<HeroPtr> all;
	for (auto &[id, hero] : heroes_)
		all.push_back(hero);
	return all;
}

HeroPtr heroCtrl::getHeroInfoByID(int heroID) const
{
	// The map's key is the unique id, so a search by heroID has to walk through it.
	for (auto &[id, hero] : heroes_)
		if (hero->heroID == heroID)
			return hero;
	return nullptr;
}

int heroCtrl::getHeroID(int64_t uniqueID) const
{
	auto found = heroes_.find(uniqueID);
	return found == heroes_.end() ? 0 : found->second->heroID;
}

int heroCtrl::getHeroAvatarID(int heroID) const
{
	HeroPtr own = getHeroInfoByID(heroID);
	return own ? own->getAvatarID() : heroRead::getHeroAvatar(heroID);
}

int heroCtrl::getHeroPower(const Hero &hero)
{
	battle::BattleUnitUtils units(Value::table({{"hero_template", gConfig->getServerTable("hero_template")}}));
	return units.powerOf({hero.heroID, hero.level, hero.quality, hero.breakLv, hero.talentLv, hero.positionLv});
}

std::vector<HeroPtr> heroCtrl::getStrongestHeroes(size_t count) const
{
	std::vector<std::pair<int, HeroPtr>> powers;
	for (auto &[id, hero] : heroes_)
		powers.emplace_back(getHeroPower(*hero), hero);
	// Powers are worked out once for each hero, before the sort. Equal ones keep the map's order,
	// the lower unique id first.
	std::stable_sort(powers.begin(), powers.end(), [](auto &a, auto &b) { return a.first > b.first; });
	powers.resize(std::min(count, powers.size()));
	std::vector<HeroPtr> strongest;
	for (auto &[power, hero] : powers)
		strongest.push_back(hero);
	return strongest;
}

std::vector<HeroPtr> heroCtrl::getBestTeam() const
{
	// The whole roster goes in, not only the strongest, so that a healer from further down can be
	// found. Without a section the elements don't count.
	return chooseTeam(getStrongestHeroes(heroes_.size()), HeroPartyCtrl::places);
}

int heroCtrl::getHeroTopFiveTotalPower() const
{
	Value heroes = Value::list();
	// The list's size is read before the push, so posID runs from 1.
	for (auto &hero : getBestTeam())
		heroes.push(Value::table({{"heroID", hero->heroID}, {"posID", heroes.size() + 1}}));
	return HeroPartyCtrl::getPower(Value::table({{"heroInfos", heroes}}));
}

// --- growing

bool heroCtrl::canLevelUp(const Hero &hero) const
{
	std::vector<ItemInfo> need = heroRead::getLevelUpNeed(hero.level);
	// An empty need has to be refused by itself, since none_of would pass it as paid.
	return isHeroHas(hero.heroID) && !need.empty() && hero.level < heroRead::getHeroMaxLevel(hero.getRarity(), hero.quality) &&
		   std::ranges::none_of(need, isMissing);
}

bool heroCtrl::isNextToGrow(const Hero &hero) const
{
	constexpr int ahead = 3;
	auto &growth = ctrl<heroQualityUpCtrl>();
	auto canRise = [&](const Hero &one) { return canLevelUp(one) || growth.canGrow(one, HeroGrowthEnum::QUALITY); };
	auto strongest = getBestTeam();
	// Only members of the best team qualify. At level 13 a hero waits for a member at level 10 who
	// can rise or lacks only gold for his quality; at 12 he needn't wait.
	return canRise(hero) && std::ranges::any_of(strongest, [&](auto &other) { return other->heroID == hero.heroID; }) &&
		   std::ranges::none_of(strongest, [&](auto &other) {
			   return hero.level >= other->level + ahead && (canRise(*other) || growth.isSavedFor(*other));
		   });
}

void heroCtrl::reqHeroLevelUp(int heroID, int count)
{
	request("heroLevelUp", Value::table({{"heroID", heroID}, {"count", count}}));
}

void heroCtrl::onMessageRegister()
{
	// Others ask by unique id, which is turned into a heroID first. An unknown one becomes 0,
	// finds no hero and gives nullopt.
	gGlobalVal->ownedHero = [](int64_t id) -> std::optional<GlobalVal::OwnedHero> {
		HeroPtr own = ctrl<heroCtrl>().getHeroInfoByID(ctrl<heroCtrl>().getHeroID(id));
		return own ? std::optional(GlobalVal::OwnedHero{own->quality, own->heroID}) : std::nullopt;
	};
	push("heroSync", [this](const Value &content) {
		heroes_.clear();
		for (const Value &record : content["heroInfos"].items())
			heroes_[record["id"].toWhole()] = std::make_shared<const Hero>(fromRecord<Hero>(record));
		send("MESSAGE_HERO_INFO_SYNC");
	});
	push("heroChange", [this](const Value &content) { change(content); });
}

void heroCtrl::change(const Value &content)
{
	// in the order of heroGrown
	constexpr int Hero::*levels[] = {&Hero::level, &Hero::quality, &Hero::skillLv, &Hero::breakLv, &Hero::talentLv};
	std::set<std::string> news;
	for (const Value &record : content["heroInfos"].items()) {
		// The reference belongs to hero alone; former is a copy and keeps the old state when the
		// entry is replaced. For an unseen id the map makes a null entry, which marks the hero as
		// new.
		HeroPtr &hero = heroes_[record["id"].toWhole()], former = hero;
		hero = std::make_shared<const Hero>(fromRecord<Hero>(record));
		if (!former)
			news.insert("MESSAGE_NEW_HERO_SYNC");
		else if (hero->skinID != former->skinID)
			news.insert("MESSAGE_HERO_SKIN_CHANGE");
		// Only a rise is told: from level 20 to 25 is one message, and a quality that rose in the
		// same record adds its own. A new hero has nothing to compare with.
		for (size_t i = 0; former && i < std::size(levels); i++)
			if ((*hero).*levels[i] > (*former).*levels[i])
				news.insert(heroGrown[i]);
	}
	for (const Value &id : content["delIDs"].items()) {
		heroes_.erase(id.toWhole());
		news.insert("MESSAGE_NEW_HERO_SYNC");
	}
	// Sent once the whole push is taken in, so that listeners find the final roster. The set tells
	// each message once, however many heroes it concerns.
	for (const std::string &message : news)
		send(message);
}

void heroCtrl::resetData(bool)
{
	heroes_.clear();
}

} // namespace game
