#include "server/World.h"

#include "battle/NRand.h"
#include "engine/base/Log.h"
#include "engine/files/Table.h"

#include <algorithm>
#include <exception>

namespace server {

namespace {

constexpr int64_t secondsOfDay = 86400;
constexpr int highestLevel = 60, highestQuality = 6;

const Value &oneOf(battle::NRand &random, const Value &list)
{
	return list.at(random.RandomInt(1, static_cast<int>(list.size())));
}

} // namespace

Value readOrEmpty(const std::string &table)
{
	try {
		return engine::readTable(table);
	} catch (const std::exception &problem) {
		engine::log(std::string("server: ") + problem.what());
		return Value::table();
	}
}

Hero *Lord::hero(int heroID)
{
	for (Hero &hero : heroInfos)
		if (hero.heroID == heroID)
			return &hero;
	return nullptr;
}

int64_t Lord::combat() const
{
	int64_t power = 0;
	for (const Hero &hero : heroInfos)
		power += int64_t(100 + 25 * hero.level) * (4 + hero.quality) / 4 + 60 * (hero.skillLv - 1) + 150 * hero.breakLv;
	return power;
}

World::World(const Value &settings)
	: seed_(static_cast<uint64_t>(settings["seed"].toWhole(1))), day_(settings["born"].toWhole() / secondsOfDay)
{
	for (int uid = 1; uid <= settings["lords"].toInt(); uid++)
		makeLord(uid, settings);
	fillAlliances(settings);
}

void World::makeLord(int uid, const Value &settings)
{
	battle::NRand random(seed_ * 1000003 + static_cast<uint64_t>(uid));
	auto lord = std::make_shared<Lord>();
	lord->uid = uid;
	lord->sex = random.RandomInt(1, 2);
	lord->nickname = oneOf(random, settings["names"][lord->sex == 1 ? "male" : "female"]).toText() + " " +
					 oneOf(random, settings["names"]["family"]).toText();
	lord->playerLev = random.RandomInt(5, 40);
	lord->headID = lord->suitID = lord->imageHeadID = lord->headFrameID = lord->clothesID = lord->sex;
	lord->createTime = (day_ - random.RandomInt(10, 300)) * secondsOfDay;
	lord->trophyNum = random.RandomInt(0, 10 * lord->playerLev);
	lord->region = oneOf(random, settings["regions"]).toText();
	Value heroes = Value::list();
	for (auto [heroID, row] : table("hero_template").entries())
		heroes.push(heroID);
	for (int i = 1; i <= 8 && !heroes.empty(); i++) {
		int at = random.RandomInt(1, static_cast<int>(heroes.size()));
		int level = std::clamp(lord->playerLev + random.RandomInt(-5, 3), 10, 30);
		lord->heroInfos.push_back({.id = i, .heroID = heroes.at(at).toInt(), .level = level, .quality = 1 + level / 12});
		heroes.remove(at);
	}
	lords_.push_back(std::move(lord));
}

// Who is in none yet may join one of those that are not a person's own.
void World::fillAlliances(const Value &settings)
{
	for (const Value &record : settings["alliances"].items()) {
		auto alliance = engine::fromRecord<Alliance>(record);
		for (int64_t uid : alliance.members)
			if (Lord *member = lord(uid))
				member->allianceID = alliance.aid;
		alliances_.push_back(std::move(alliance));
	}
	battle::NRand random(seed_);
	std::vector<Alliance *> open;
	for (Alliance &alliance : alliances_)
		if (!alliance.members.empty() && lord(alliance.members.front()))
			open.push_back(&alliance);
	for (auto &lord : lords_) {
		auto at = static_cast<size_t>(random.RandomInt(0, static_cast<int>(open.size()) + 3));
		if (lord->allianceID || at >= open.size())
			continue;
		open[at]->members.push_back(lord->uid);
		lord->allianceID = open[at]->aid;
	}
}

void World::live(int64_t now)
{
	for (; day_ < now / secondsOfDay; day_++)
		for (auto &lord : lords_)
			if (lord->isRobot)
				actOneDay(*lord, day_);
}

void World::actOneDay(Lord &lord, int64_t day) const
{
	battle::NRand random(seed_ ^ (static_cast<uint64_t>(lord.uid) << 32) ^ static_cast<uint64_t>(day));
	if (random.chance(1500)) // stays away
		return;
	lord.loginTime = day * secondsOfDay + random.RandomInt(0, secondsOfDay - 1);
	lord.trophyNum = std::max(0, lord.trophyNum + random.RandomInt(-12, 12));
	lord.winNum += random.RandomInt(0, 3);
	if (lord.playerLev < highestLevel && random.chance(400))
		lord.playerLev++;
	if (lord.heroInfos.empty())
		return;
	Hero &hero = lord.heroInfos[static_cast<size_t>(random.RandomInt(0, static_cast<int>(lord.heroInfos.size()) - 1))];
	if (hero.level < lord.playerLev && random.chance(2500))
		hero.level++;
	if (hero.quality < std::min(highestQuality, 1 + hero.level / 10) && random.chance(500))
		hero.quality++;
}

Lord *World::lord(int64_t uid) const
{
	for (auto &lord : lords_)
		if (lord->uid == uid)
			return lord.get();
	return nullptr;
}

Alliance *World::alliance(int64_t aid)
{
	for (Alliance &alliance : alliances_)
		if (alliance.aid == aid)
			return &alliance;
	return nullptr;
}

int World::rank(const Lord &lord) const
{
	return 1 + static_cast<int>(
				   std::count_if(lords_.begin(), lords_.end(), [&](auto &other) { return other->trophyNum > lord.trophyNum; }));
}

const Value &World::table(const std::string &name)
{
	auto [found, isNew] = tables_.try_emplace(name);
	if (isNew)
		found->second = readOrEmpty("tables/server/" + name);
	return found->second;
}

void World::enter(std::shared_ptr<Lord> lord)
{
	std::erase_if(lords_, [&](auto &other) { return other->uid == lord->uid; });
	lords_.push_back(std::move(lord));
}

} // namespace server
