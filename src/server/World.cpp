#include "server/World.h"

#include "battle/BattleUnitUtils.h"
#include "battle/NRand.h"
#include "engine/base/Log.h"
#include "engine/files/Table.h"
#include "server/AllianceEnum.h"
#include "server/Feature.h"
#include "server/heroGrowth.h"
#include "server/lordNames.h"

#include <algorithm>
#include <exception>

namespace server {

namespace {

constexpr int64_t secondsOfHour = 3600, secondsOfDay = World::secondsOfDay;
constexpr int64_t longestAbsence = 60 * secondsOfDay; // what was due before that is skipped
constexpr int mondayOffset = 3;                       // day 0 was a Thursday
constexpr int highestLevel = 60, highestHeroLevel = 80;

const Value &oneOf(battle::NRand &random, const Value &list)
{
	return list.at(random.RandomInt(1, static_cast<int>(list.size())));
}

// He grows as people do: quickly at first, then each level takes longer, and his five first heroes go before the others. A few
// are as keen as somebody who plays an hour a day, who so has rivals for months. Most are less, and whoever is new passes them.
void train(Lord &lord, battle::NRand &random)
{
	constexpr int party = 5;
	int keen = battle::NRand(static_cast<uint64_t>(lord.uid) * 7919).RandomInt(0, 100);
	int zeal = keen * keen * keen * keen / 10000; // of 10000
	// The keenest gains the same share each day of what he lacks to a level that lies above the highest.
	auto rise = [&](int &level, int highest, int towards, int days) {
		int gain = std::max(0, towards - level) * zeal / days; // in ten-thousandths of a level
		level = std::max(level, std::min(highest, level + gain / 10000 + random.chance(gain % 10000)));
	};
	rise(lord.playerLev, highestLevel, 65, 70);
	for (size_t i = 0; i < lord.heroInfos.size(); i++) {
		Hero &hero = lord.heroInfos[i];
		rise(hero.level, highestHeroLevel, 92, i < party ? 22 : 42);
		hero.quality = std::max(hero.quality, rivalQuality(hero.level));
	}
}

} // namespace

Hero *Lord::hero(int heroID)
{
	for (Hero &hero : heroInfos)
		if (hero.heroID == heroID)
			return &hero;
	return nullptr;
}

// The power that battles know, so that it is the same number wherever it is shown.
int64_t Hero::combat() const
{
	static std::optional<battle::BattleUnitUtils> units;
	if (!units)
		units.emplace(Value::table({{"hero_template", engine::readTable("tables/server/hero_template")}}));
	return units->powerOf({heroID, level, quality, breakLv, talentLv, positionLv});
}

int64_t Lord::combat() const
{
	int64_t power = 0;
	for (const Hero &hero : heroInfos)
		power += hero.combat();
	return power;
}

int Alliance::position(int64_t uid) const
{
	if (uid == leader())
		return AlliancePositionEnum::LEADER;
	if (auto officer = officers.find(uid); officer != officers.end())
		return officer->second;
	return std::find(members.begin(), members.end(), uid) == members.end() ? 0 : AlliancePositionEnum::ORDINARY;
}

void Alliance::remove(int64_t uid)
{
	bool wasLeader = uid == leader();
	std::erase(members, uid);
	officers.erase(uid);
	if (!wasLeader || members.empty())
		return;
	auto next = std::min_element(members.begin(), members.end(), [this](int64_t a, int64_t b) {
		auto rank = [this](int64_t one) {
			return officers.contains(one) ? officers.at(one) : int(AlliancePositionEnum::ORDINARY);
		};
		return rank(a) < rank(b);
	});
	std::rotate(members.begin(), next, next + 1);
	officers.erase(leader());
}

World::World(const Value &settings, const std::map<RecordName, Value> &kept, std::function<int64_t()> now)
	: Records(changed_, 0), settings_(settings), now_(std::move(now)), seed_(static_cast<uint64_t>(settings["seed"].toWhole(1)))
{
	for (auto &[name, content] : kept) // uid and aid stand in the record, too, but only its name is sure to be right
		if (name.state == "lord")
			(lords_[name.key] = std::make_shared<Lord>(engine::fromRecord<Lord>(content)))->uid = name.key;
		else if (name.state == "alliance")
			(alliances_[name.key] = std::make_shared<Alliance>(engine::fromRecord<Alliance>(content)))->aid = name.key;
		else if (name.state == "calendar")
			calendar_.take(content);
		else
			take(name, content);
	const Value &life = std::as_const(*this).state("life");
	born_ = life["born"].toWhole(now_());
	lived_ = life["lived"].toWhole(born_);
	correctLife();
	for (int uid = 1; uid <= settings["lords"].toInt(); uid++)
		if (!lords_.contains(uid))
			makeLord(uid);
	if (life["lived"])
		return;
	if (alliances_.empty()) // else only the record of its life was lost
		fillAlliances();
	state("life").set("born", born_);
	state("life").set("lived", lived_);
}

World::~World() = default;

// One wrong digit there would skip years, or live them again. But some lord looks in every hour: the third last one tells it.
void World::correctLife()
{
	constexpr int64_t longest = 7 * secondsOfDay;
	constexpr size_t third = 2;
	std::vector<int64_t> seen;
	for (auto &[uid, lord] : lords_)
		seen.push_back(lord->loginTime);
	std::ranges::sort(seen, std::greater());
	if (seen.size() > third && std::abs(lived_ - seen[third]) > longest)
		lived_ = seen[third];
}

Value World::recordOf(const RecordName &name) const
{
	if (const Player *person = name.owner ? player(name.owner) : nullptr)
		return person->recordOf(name);
	if (name.state == "lord")
		return lords_.contains(name.key) ? engine::toRecord(*lords_.at(name.key)) : Value();
	if (name.state == "alliance")
		return alliances_.contains(name.key) ? engine::toRecord(*alliances_.at(name.key)) : Value();
	return name.state == "calendar" ? calendar_.toRecord() : stored(name);
}

void World::changeAll()
{
	Records::changeAll();
	changes_.add({0, "calendar"});
	for (auto &[uid, lord] : lords_)
		if (lord->isRobot)
			changes_.add({0, "lord", uid});
	for (auto &[aid, alliance] : alliances_)
		changes_.add({0, "alliance", aid});
	for (auto &person : people_) {
		person->changeAll();
		for (const char *part : {"account", "lord", "things"})
			changes_.add({person->uid(), part});
	}
}

// --- how it begins

void World::makeLord(int uid)
{
	battle::NRand random(seed_ * 1000003 + static_cast<uint64_t>(uid));
	auto lord = std::make_shared<Lord>();
	lord->uid = uid;
	lord->sex = random.RandomInt(1, 2);
	const Value &families = settings_["names"]["family"];
	std::string name = oneOf(random, settings_["names"][lord->sex == 1 ? "male" : "female"]).toText() + " ";
	lord->nickname = name + oneOf(random, families).toText();
	auto isTaken = [&](auto &other) { return other.second->nickname == lord->nickname; };
	for (int64_t i = 1; i <= int64_t(families.size()) && std::any_of(lords_.begin(), lords_.end(), isTaken); i++)
		lord->nickname = name + families.at(i).toText();
	lord->playerLev = random.RandomInt(5, 40);
	lord->headID = lord->suitID = lord->headFrameID = lord->clothesID = lord->sex;
	lord->imageHeadID = lord->sex + 2 * (uid % 6); // one of six faces: player_image
	lord->createTime = (born_ / secondsOfDay - random.RandomInt(10, 300)) * secondsOfDay;
	lord->loginTime = born_ - random.RandomInt(0, 2 * secondsOfDay);
	lord->trophyNum = random.RandomInt(0, 10 * lord->playerLev);
	lord->winNum = random.RandomInt(0, 30 * lord->playerLev);
	lord->region = oneOf(random, settings_["regions"]).toText();
	Value heroes = Value::list();
	for (auto [heroID, row] : table("hero_template").entries())
		heroes.push(heroID);
	constexpr int levelsPerHero = 4; // who has ruled for long has met more of them
	for (int i = 1, count = random.RandomInt(5, 8) + lord->playerLev / levelsPerHero; i <= count && !heroes.empty(); i++) {
		int at = random.RandomInt(1, static_cast<int>(heroes.size()));
		int level = std::clamp(lord->playerLev + random.RandomInt(-5, 3), 10, highestLevel);
		lord->heroInfos.push_back({.id = i, .heroID = heroes.at(at).toInt(), .level = level, .quality = rivalQuality(level)});
		heroes.remove(at);
	}
	lords_[uid] = std::move(lord);
	changes_.add({0, "lord", uid});
}

// Who is in none yet may join one of those that are not a person's own.
void World::fillAlliances()
{
	std::vector<int64_t> open;
	std::set<int64_t> applied; // they wait for an answer
	for (const Value &record : settings_["alliances"].items()) {
		auto alliance = std::make_shared<Alliance>(engine::fromRecord<Alliance>(record));
		for (Alliance::Apply &apply : alliance->applies) {
			apply.applyTime = born_;
			applied.insert(apply.uid);
		}
		for (int64_t uid : alliance->members)
			if (auto member = lords_.find(uid); member != lords_.end())
				member->second->allianceID = alliance->aid;
		if (auto leader = lords_.find(alliance->leader()); leader != lords_.end()) {
			open.push_back(alliance->aid);
			if (int64_t away = record["leaderAway"].toWhole()) { // he travels
				leader->second->loginTime = born_ - away;
				leader->second->awayUntil = born_ + longestAbsence;
			}
		}
		changes_.add({0, "alliance", alliance->aid});
		alliances_[alliance->aid] = std::move(alliance);
	}
	battle::NRand random(seed_);
	for (auto &[uid, lord] : lords_) {
		auto at = static_cast<size_t>(random.RandomInt(0, static_cast<int>(open.size()) + 3));
		if (!lord->allianceID && !applied.contains(uid) && at < open.size())
			join(uid, open[at]);
	}
}

void World::enter(std::shared_ptr<Player> player)
{
	auto &lord = player->lord_;
	lords_[lord->uid] = lord;
	for (auto &[aid, alliance] : alliances_) // the settings may have kept a place for somebody else's uid
		if (aid != lord->allianceID)
			alliance->remove(lord->uid);
	if (auto alliance = alliances_.find(lord->allianceID); alliance == alliances_.end())
		lord->allianceID = 0;
	else if (auto &members = alliance->second->members; std::find(members.begin(), members.end(), lord->uid) == members.end()) {
		members.push_back(lord->uid);
		changes_.add({0, "alliance", alliance->first});
	}
	players_[lord->uid] = player.get();
	people_.push_back(std::move(player));
}

std::string World::freeName(const Lord &lord) const
{
	const Value &names = settings_["names"][lord.sex == 1 ? "male" : "female"];
	const NamesOfOthers taken(*this, lord.uid);
	std::string name = lord.nickname;
	for (int64_t i = 1; taken.has(name); i++) {
		auto turn = (lord.uid + i) % static_cast<int64_t>(names.size() + 1);
		name = turn ? names.at(turn).toText() : lord.nickname + " " + std::to_string(lord.uid + i);
	}
	return name;
}

// --- who and what is in it

std::vector<const Lord *> World::lords() const
{
	std::vector<const Lord *> all;
	for (auto &[uid, lord] : lords_)
		all.push_back(lord.get());
	return all;
}

const Lord *World::lord(int64_t uid) const
{
	auto found = lords_.find(uid);
	return found == lords_.end() ? nullptr : found->second.get();
}

Lord *World::lord(int64_t uid)
{
	auto found = lords_.find(uid);
	if (found == lords_.end())
		return nullptr;
	auto &lord = found->second;
	changes_.lend(lord->isRobot ? RecordName{0, "lord", uid} : RecordName{uid, "lord"}, [&] {
		auto before = std::make_shared<const Lord>(*lord);
		return Changes::Step{[lord, before] { *lord = *before; }, [lord, before] { return !(*lord == *before); }};
	});
	return lord.get();
}

Player *World::player(int64_t uid) const
{
	auto found = players_.find(uid);
	return found == players_.end() ? nullptr : found->second;
}

std::vector<const Alliance *> World::alliances() const
{
	std::vector<const Alliance *> all;
	for (auto &[aid, alliance] : alliances_)
		all.push_back(alliance.get());
	return all;
}

const Alliance *World::alliance(int64_t aid) const
{
	auto found = alliances_.find(aid);
	return found == alliances_.end() ? nullptr : found->second.get();
}

Alliance *World::alliance(int64_t aid)
{
	auto found = alliances_.find(aid);
	if (found == alliances_.end())
		return nullptr;
	auto &alliance = found->second;
	changes_.lend({0, "alliance", aid}, [&] {
		Alliance before = *alliance;
		return Changes::Step{[this, alliance, before] { *(alliances_[before.aid] = alliance) = before; },
							 [this, alliance, before] { return !alliances_.contains(before.aid) || !(*alliance == before); }};
	});
	return alliance.get();
}

Alliance &World::found(Alliance alliance)
{
	Value life = state("life");
	int64_t last = std::max(life["lastAlliance"].toWhole(), alliances_.empty() ? 0 : alliances_.rbegin()->first);
	int64_t aid = alliance.aid = last + 1; // never one that a former alliance had: others may still keep things under it
	life.set("lastAlliance", aid);
	changes_.lend({0, "alliance", aid},
				  [&] { return Changes::Step{[this, aid] { alliances_.erase(aid); }, [] { return true; }}; });
	return *(alliances_[aid] = std::make_shared<Alliance>(std::move(alliance)));
}

void World::dissolve(int64_t aid)
{
	Alliance *alliance = this->alliance(aid);
	if (!alliance)
		return;
	for (int64_t uid : std::vector(alliance->members))
		join(uid, 0);
	alliances_.erase(aid);
	for (auto &feature : features())
		if (feature.dissolved)
			feature.dissolved(*this, aid);
}

void World::join(int64_t uid, int64_t aid)
{
	Lord *lord = this->lord(uid);
	if (!lord || (aid && !alliance(aid)))
		return;
	if (Alliance *old = alliance(lord->allianceID))
		old->remove(uid);
	lord->allianceID = aid;
	if (aid)
		alliance(aid)->members.push_back(uid);
}

int World::rank(const Lord &lord) const
{
	auto isBefore = [&](const auto &other) { // equal ones as in the rankings
		const Lord &his = *other.second;
		return his.trophyNum != lord.trophyNum ? his.trophyNum > lord.trophyNum : his.uid < lord.uid;
	};
	return 1 + static_cast<int>(std::count_if(lords_.begin(), lords_.end(), isBefore));
}

const Value &World::table(const std::string &name) const
{
	if (auto known = tables_.find(name); known != tables_.end())
		return known->second;
	try {
		return tables_[name] = engine::readTable("tables/server/" + name);
	} catch (const engine::UnreadableTable &problem) {
		problem_ = problem.what();
		if (changes_.isOpen()) // nothing is made of it
			throw;
		return tables_[name] = Value::table();
	}
}

void World::readTables()
{
	if (std::exchange(areTablesRead_, true))
		return;
	const std::string folder = "tables/server";
	attempt("reading the rules", [&] {
		for (const std::string &name : engine::tablesIn(folder))
			table(name.substr(folder.size() + 1));
		engine::readTable("tables/client/alliance_rank"); // says who may do what
		return true;
	});
}

bool World::attempt(const std::string &what, const std::function<bool()> &work)
{
	if (changes_.isOpen()) // within another one, which fails as a whole
		return work();
	if (!problem_.empty())
		return false;
	bool isDone = false;
	changes_.begin();
	try {
		isDone = work();
	} catch (const engine::UnreadableTable &problem) {
		problem_ = problem.what();
	} catch (const std::exception &problem) {
		engine::reportTrouble("server: " + what + " failed: " + problem.what());
	}
	changes_.end(!isDone);
	return isDone;
}

// --- the clock

int64_t World::latest() const
{
	int64_t latest = lived_;
	for (auto &player : people_)
		if (player->leftTime() < lived_ + secondsOfDay) // else it has a wrong digit: the world notes each hour
			latest = std::max(latest, player->leftTime());
	return latest;
}

void World::live()
{
	int64_t now = now_();
	if (now < next_ || !problem_.empty())
		return;
	lived_ = std::max(lived_, now - longestAbsence);
	if (!next_) { // its start: there may be new rows
		moment_ = lived_;
		calendar_.move();
	}
	while ((next_ = nextMoment()) <= now && problem_.empty()) {
		moment_ = lived_ = next_;
		state("life").set("lived", lived_); // what has been done isn't done again
		while (!later_.empty() && later_.begin()->first <= lived_) {
			auto work = later_.extract(later_.begin()).mapped();
			attempt("what was due later", [&] { return work(), true; });
		}
		if (lived_ % secondsOfHour == 0)
			hour();
		calendar_.move();
	}
	moment_ = 0;
}

// The next full hour, or the stage of an event that comes before.
int64_t World::nextMoment()
{
	int64_t next = std::min((lived_ / secondsOfHour + 1) * secondsOfHour, calendar_.nextChange(lived_));
	return later_.empty() ? next : std::min(next, std::max(later_.begin()->first, lived_ + 1));
}

void World::later(int64_t seconds, std::function<void()> work)
{
	int64_t moment = now() + seconds;
	later_.emplace(moment, std::move(work));
	next_ = std::min(next_, moment);
}

void World::hour()
{
	int64_t day = today();
	bool isNewDay = lived_ % secondsOfDay == 0, isNewWeek = isNewDay && (day + mondayOffset) % 7 == 0;
	auto tell = [&](const char *what, bool isDue, auto Feature::*ofWorld, auto Feature::*ofPlayer) {
		for (const Feature &feature : features()) {
			if (isDue && feature.*ofWorld)
				attempt(feature.name + what, [&] { return (feature.*ofWorld)(*this), true; });
			for (size_t i = 0; isDue && feature.*ofPlayer && i < people_.size(); i++)
				attempt(feature.name + what, [&] { return (feature.*ofPlayer)(*people_[i]), true; });
		}
	};
	tell(": new day", isNewDay, &Feature::newDay, &Feature::playerNewDay);
	tell(": new week", isNewWeek, &Feature::newWeek, &Feature::playerNewWeek);
	int64_t hour = lived_ % secondsOfDay / secondsOfHour;
	for (auto &[uid, lord] : lords_)
		if (lord->isRobot &&
			static_cast<int64_t>((static_cast<uint64_t>(uid) * 7919 + static_cast<uint64_t>(day) * 31) % 24) == hour)
			attempt("a lord's day", [&, &lord = lord] { return actOneDay(*lord, day), true; });
}

void World::actOneDay(Lord &lord, int64_t day)
{
	if (lord.awayUntil > now())
		return;
	changes_.add({0, "lord", lord.uid});
	battle::NRand random(seed_ ^ (static_cast<uint64_t>(lord.uid) << 32) ^ static_cast<uint64_t>(day));
	if (random.chance(1500)) // stays away
		return;
	lord.loginTime = now();
	train(lord, random);
	for (const Feature &feature : features())
		if (feature.lordActs)
			feature.lordActs(*this, lord, random);
}

} // namespace server
