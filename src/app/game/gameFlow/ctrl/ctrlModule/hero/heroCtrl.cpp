#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"

#include <algorithm>

namespace game {

const Controller<heroCtrl> entry{"heroCtrl", Stage::EARLY};

std::vector<HeroPtr> heroCtrl::getHeroArray() const
{
	std::vector<HeroPtr> all;
	for (auto &[id, hero] : heroes_)
		all.push_back(hero);
	return all;
}

HeroPtr heroCtrl::getHeroInfoByID(int heroID) const
{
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
	battle::BattleUnitUtils units(battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
	Value alone = Value::table({{"heroInfos", Value::list({toRecord(hero)})}});
	return units.powerOfTeam(units.makewarPartyPackaging(alone)["teamConfig"].at(1));
}

std::vector<std::pair<int, HeroPtr>> heroCtrl::powers() const
{
	std::vector<std::pair<int, HeroPtr>> all;
	for (auto &[id, hero] : heroes_)
		all.emplace_back(getHeroPower(*hero), hero);
	std::stable_sort(all.begin(), all.end(), [](auto &a, auto &b) { return a.first > b.first; });
	return all;
}

std::vector<HeroPtr> heroCtrl::getStrongestHeroes(size_t count) const
{
	std::vector<HeroPtr> strongest;
	for (auto &[power, hero] : powers())
		if (strongest.size() < count)
			strongest.push_back(hero);
	return strongest;
}

int heroCtrl::getHeroTopFiveTotalPower() const
{
	int sum = 0, count = 0;
	for (auto &[power, hero] : powers())
		sum += count++ < 5 ? power : 0;
	return sum;
}

void heroCtrl::onMessageRegister()
{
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
	bool isNew = false, isLevelUp = false, isQualityUp = false;
	for (const Value &record : content["heroInfos"].items()) {
		HeroPtr &hero = heroes_[record["id"].toWhole()], former = hero;
		hero = std::make_shared<const Hero>(fromRecord<Hero>(record));
		isNew |= !former;
		isLevelUp |= former && hero->level > former->level;
		isQualityUp |= former && hero->quality > former->quality;
	}
	for (const Value &id : content["delIDs"].items())
		heroes_.erase(id.toWhole());
	if (isNew || !content["delIDs"].empty())
		send("MESSAGE_NEW_HERO_SYNC");
	if (isLevelUp)
		send("MESSAGE_HERO_LEVELUP");
	if (isQualityUp)
		send("MESSAGE_HERO_QUALITYUP");
}

void heroCtrl::resetData(bool)
{
	heroes_.clear();
}

} // namespace game
