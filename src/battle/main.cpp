/*
 * Reads the command line, loads the battle tables into one Setting and plays battles through
 * BattleAssistant or BattleBatch, then prints what came of them. Each mode gets its team from
 * Setting, packs it, builds a stage record from it with a seed and plays that record. Stage 0
 * stands for no stage at all: the team then fights a copy of itself. Value copies share their
 * contents, and several functions rely on that to change a record or a table row through a copy.
 */
#include <cstdio>
#include <cstdlib>
#include <map>

#include "battle/BattleAssistant.h"
#include "battle/BattleBatch.h"
#include "battle/BattleTables.h"
#include "battle/BattleTale.h"
#include "battle/BattleUnitUtils.h"
#include "battle/Growth.h"
#include "battle/UnitRows.h"
#include "engine/files/FileUtils.h"

// Plays stages by itself, for people who tune rows: one battle as a tale, or many as a table.

using namespace battle;
using engine::Value;

namespace {

constexpr const char *usage = R"(battle STAGE [SEED] [--level N]     plays a stage and tells how it went
battle --balance [STAGE] [--level N]  plays each stage a hundred times and shows how it is balanced; without a stage events and titans, too
battle --heroes [STAGE] [--level N]   puts each hero into the team in turn: how often it wins then, and what he does for it
battle --titans                       only these: how far heroes of each level come
battle --fit [STAGE] [--wins N]       finds the strength at which each stage is won as often as its kind should be, or N times of 100

The heroes are those with which a new lord comes to the stage, having won each one before it once. With --level they are the
first five of hero_template, at that level. With --with HERO, a heroID, he takes the place of the one of his element. With --take ITEM N
the lord brings so many of a battle item to --balance, and uses them all when the last enemies have come; it may stand there several times.
Stages are played many times as people play them, who see only some of the moves. In the first chapter a newcomer fights, who makes
any move and should win. --fit leaves these stages alone, and those that bar or lend heroes, unless it is given one.
)";

// What the modes share: the tables, what is built from them, and the choices from the command
// line. The order of the members matters, as units and config are initialised from tables, which
// must therefore stand first.
struct Setting {
	Value tables = readBattleTables();
	BattleUnitUtils units{tables};
	std::shared_ptr<const BattleConfig> config = std::make_shared<const BattleConfig>(tables);

	Growth growth;
	int guest = 0;               // who takes the place of the one of his element
	Value items = Value::list(); // taken along: {itemID, num}

	std::vector<int> allStages() const // those of events come last
	{
		std::vector<int> stages = growth.stages(), events = growth.eventStages();
		stages.insert(stages.end(), events.begin(), events.end());
		return stages;
	}
	Value heroes(int stage, int level) const
	{
		// Without a level a stage gets the party that growth works out for it. In other cases it
		// is the first five heroes, at level 20 if none was given, as for stage 0 without --level.
		Value party = !level && stage ? growth.partyAt(stage) : firstFive(level ? level : 20);
		const Value &templates = tables["hero_template"];
		for (Value hero : party["heroInfos"].items())
			if (guest && templates[hero["heroID"]]["faction"] == templates[guest]["faction"]) {
				// The loop's hero shares its contents with the party, so this changes the party
				// itself. The guest keeps the level and place of the hero he replaces, and after
				// the first match the search ends, so at most one is replaced.
				hero.set("heroID", guest);
				break;
			}
		return party;
	}
	Value firstFive(int level) const
	{
		// Takes heroes in the order of the table's entries. Positions count from 1, as the size is
		// read before the push.
		Value heroes = Value::list();
		for (auto [id, row] : tables["hero_template"].entries())
			if (heroes.size() < 5)
				heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", id}, {"level", level}}));
		return Value::table({{"heroInfos", heroes}});
	}
	Value party(int stage, int level) const { return units.makewarPartyPackaging(heroes(stage, level)); }
};

void tell(const Setting &setting, int stage, int seed, int level)
{
	Value texts = engine::readTable("texts/en");
	auto name = [&](std::initializer_list<const char *> tables) {
		// Gives back a function that looks an id up in the listed tables in turn and takes the
		// name from the first that has it, or empty text if none does. It holds references to
		// setting and texts, so it must not outlive this call.
		return [&setting, &texts, tables = std::vector<const char *>(tables)](int id) {
			for (const char *table : tables)
				if (const Value &row = setting.tables[table][id])
					return texts[row["name"]].toText();
			return std::string();
		};
	};
	BattleTale tale;
	tale.nameOf = name({"hero_template", "monster_state", "boss_state"});
	tale.skillOf = name({"skill_active"});
	tale.buffOf = name({"skill_buff"});
	Battle battle(setting.config, setting.units.makeStage(stage, setting.party(stage, level), seed));
	BattleAssistant::playOut(battle, *setting.config, [&](const Value &root) { std::fputs(tale.tell(root).c_str(), stdout); });
	std::printf("\nhero          dealt   taken   healed  skills  fell\n");
	for (const Unit &hero : battle.heroes())
		std::printf("%-12s %6lld  %6lld  %6lld  %6d  %4d\n", tale.nameOf(hero.heroID).c_str(), (long long)hero.record.damage,
					(long long)hero.record.hurt, (long long)hero.record.cure, hero.record.skillTimes, hero.record.deadTimes);
	std::printf("by gems and skills together: %lld\n", (long long)battle.stats().totalDamage[0]);
}

// All heroes in teams of five, one of each element: the first team, then those who are chosen less and know less.
std::vector<Value> allTeams(const Setting &setting, int level)
{
	std::vector<Value> teams;
	std::map<int, size_t> placed; // by element
	for (auto [id, row] : setting.tables["hero_template"].entries()) {
		// The count before the increment is the team's index: the first hero of an element goes to
		// team 0, his third to team 2.
		size_t team = placed[row["faction"].toInt()]++;
		// One new team is enough, since an element's count grows by one at a time and its former
		// hero already sits in the team before this one.
		if (team == teams.size())
			teams.push_back(Value::list());
		// Later teams are at three quarters of the level, rounded down: 10 gives 7 and 80 gives
		// 60. The lower bound keeps a level of 1 from turning into 0.
		int learned = team ? std::max(1, level * 3 / 4) : level;
		teams[team].push(Value::table({{"posID", teams[team].size() + 1}, {"heroID", id}, {"level", learned}}));
	}
	// Packed after all heroes are placed. Later teams may have fewer than five heroes if the
	// elements are not equally common.
	for (Value &team : teams)
		team = setting.units.makewarPartyPackaging(Value::table({{"heroInfos", team}}));
	return teams;
}

// How far heroes of each level come against the titans: the damage of a team's attack, and the grade that it earns alone and with
// all other heroes in more teams.
void titans(const Setting &setting)
{
	constexpr int battles = 12;
	constexpr const char *ways[] = {"easy", "normal", "hard"};
	Value bosses = engine::readTable("tables/server/titan_boss"), grades = engine::readTable("tables/server/titan_grading");
	// Climbs from grade 0 while the next row exists and its damage is reached. Rows are numbered
	// by titan and grade, so titan 2 starts at 201. The rows must rise in damage, as the climb
	// ends at the first one that is out of reach.
	auto gradeOf = [&](int titan, int64_t damage) {
		int grade = 0;
		while (grades[titan * 100 + grade + 1] && grades[titan * 100 + grade + 1]["damage"].toWhole() <= damage)
			grade++;
		return grade;
	};
	std::printf("\ntitan  heroes  easy      normal    hard      rounds  grade  with all teams\n");
	for (int titan = 1; bosses[titan * 100 + 1]; titan++)
		for (int level = 10; level <= 80; level += 10) {
			int64_t best = 0, rounds = 0, others = 0;
			int bestWay = 1;
			std::vector<Value> teams = allTeams(setting, level);
			// Plays one attack and returns the damage of the attacking side. It also adds to
			// rounds as it goes, for which reason the average must be taken before the other teams
			// fight.
			auto attack = [&](const Value &boss, const Value &team, int seed) {
				Battle battle(setting.config, setting.units.makeStage(boss["sectionID"].toInt(), team, seed, true, boss));
				BattleAssistant::playOut(battle, *setting.config);
				rounds += battle.stats().totalRound;
				return battle.stats().totalDamage[0];
			};
			std::printf("%-5d  %6d", titan, level);
			for (int way = 1; way <= int(std::size(ways)); way++) {
				const Value &boss = bosses[titan * 100 + way];
				int64_t damage = 0;
				for (int seed = 1; seed <= battles; seed++)
					damage += attack(boss, teams.front(), seed);
				// A tie keeps the earlier way, and if no way does any damage the first one stays
				// chosen.
				if (damage / battles > best)
					best = damage / battles, bestWay = way;
				std::printf("  %8lld", (long long)(damage / battles));
			}
			// The first team has fought 12 battles in each of three ways by now, so this is the
			// mean over 36.
			double usual = double(rounds) / battles / 3;
			// The other teams fight in the way that was best for the first one, three times each.
			// Every result is divided before it is added, which gives the sum of the teams'
			// average damage.
			for (size_t team = 1; team < teams.size(); team++)
				for (int seed = 1; seed <= 3; seed++)
					others += attack(bosses[titan * 100 + bestWay], teams[team], seed) / 3;
			std::printf("  %6.1f  %5d  %14d  %lld\n", usual, gradeOf(titan, best), gradeOf(titan, best + others),
						(long long)(best + others));
			std::fflush(stdout);
		}
}

// The first chapter teaches how to fight: whoever makes any move should win it.
bool isLesson(int stage)
{
	return stage >= 902010001 && stage <= 902010005;
}

// Stages are for people; in a lesson a newcomer makes any move. The heroes against themselves, no stage, play as auto battle.
AssistantPlan planFor(int stage)
{
	if (!isLesson(stage))
		return stage ? AssistantPlan::ofPerson() : AssistantPlan();
	AssistantPlan newcomer;
	// A single entry in the order of gem choices, random, takes the place of the default order.
	newcomer.gems.typeOrder = {AssistantPlan::Gems::random};
	return newcomer;
}

// On the strongest hero whom it can help, if it is for heroes.
bool useOne(Battle &battle, const Setting &setting)
{
	for (const Value &item : setting.items.items()) {
		Value wish = Value::table({{"itemID", item["itemID"]}});
		// Tries the items in the order they were given. One that the battle turns down is passed
		// over for the next, and the first one accepted ends the search, so a call uses up one
		// item at most.
		std::vector<const Unit *> targets = battle.targetsOfItem(item["itemID"].toInt());
		if (!targets.empty() && targets.front()->side == 0) {
			// Of several heroes with the same attack the first is taken. The list isn't empty
			// here, so there is something to dereference.
			const Unit *chosen = *std::ranges::max_element(targets, {}, &Unit::attack);
			wish.set("target", Value::table({{"uniqueID", chosen->uniqueID}, {"targetParam", int(HeroTargetType::ATTACKER)}}));
		}
		if (battle.operate(OpType::USE_ITEM, wish))
			return true;
	}
	return false;
}

BatchFigures playWithItems(const Setting &setting, const Value &record)
{
	BatchFigures sum;
	// Writes through a temporary copy into the shared record, so the items and, below, the seed
	// reach each Battle made from it although record is const.
	Value(record["attacker"]).set("itemInfos", setting.items);
	// Each entry of the defender's teamConfig is one wave, so their number is also that of the
	// last wave.
	int lastWave = int(record["defender"]["teamConfig"].size());
	AssistantPlan plan = planFor(record["sectionID"].toInt());
	for (int seed = 1; seed <= 100; seed++) {
		Value(record).set("randSeed", seed);
		Battle battle(setting.config, record);
		battle.operate(OpType::START_GAME, {});
		while (Value operation = BattleAssistant::nextOperation(battle, *setting.config, plan)) {
			// Before the last wave the assistant's move is played. From then on an item goes
			// first, and the move that was asked for is dropped: the battle has changed, and the
			// loop asks again.
			if (battle.wave() < lastWave || !useOne(battle, setting))
				battle.operate(operation["opType"].toInt(), operation["opParam"]);
			// Nobody tells these battles, so what they record is thrown away after each step
			// instead of piling up.
			battle.roots.clear();
		}
		sum.add(battle);
	}
	return sum;
}

BatchFigures playOften(const Setting &setting, const Value &record) // a hundred battles
{
	// Items have to be used at a certain moment within a battle, so such battles are stepped
	// through here and not handed to BattleBatch.
	if (!setting.items.empty())
		return playWithItems(setting, record);
	return BattleBatch(setting.config, {.record = record, .times = 100, .plan = planFor(record["sectionID"].toInt())}).figures();
}

void show(const Setting &setting, int stage, const Value &heroes, const Value &party, const BatchFigures &sum)
{
	int levels = 0;
	for (const Value &hero : heroes["heroInfos"].items())
		levels += hero["level"].toInt();
	// Rounds and fallen heroes are divided by the hundred battles of playOften. The arrow marks a
	// lesson won fewer than 99 times, or another stage won fewer than 40 or more than 90 times: 90
	// has no arrow, 91 has one.
	std::printf("%-9d %7.1f %6d %11d %7.1f %14.1f%s\n", stage, levels / std::max(1.0, double(heroes["heroInfos"].size())),
				setting.units.powerOfTeam(party["teamConfig"].at(1)), int(sum.won), double(sum.rounds) / 100,
				double(sum.fallen) / 100, (isLesson(stage) ? sum.won < 99 : sum.won < 40 || sum.won > 90) ? "  <--" : "");
	std::fflush(stdout);
}

void balance(const Setting &setting, int only, int level)
{
	std::printf("stage      levels  power  won of 100  rounds  heroes fallen\n");
	std::vector<int> stages = only ? std::vector<int>{only} : setting.allStages();
	if (!only)
		stages.push_back(0); // the heroes against themselves
	for (int stage : stages) {
		Value heroes = setting.heroes(stage, level), party = setting.units.makewarPartyPackaging(heroes);
		// The record is made for a stage, or for 0 as a trial in which the same party stands on
		// both sides.
		show(setting, stage, heroes, party,
			 playOften(setting, stage ? setting.units.makeStage(stage, party, 1) : makeTrial(setting.units, party, party)));
	}
}

// Each hero in the team in turn, in the last stages of later chapters and against the team without him. What he did is counted in
// one battle of each stage: shares of the team's damage and healing, and how often he cast.
void compareHeroes(Setting &setting, int only, int level)
{
	constexpr int fights = 10;
	std::vector<int> stages{only};
	// The last stage of the list also provides the party for the trial between the teams with and
	// without the hero.
	if (!only)
		stages = {902020006, 902030005, 902040006, 902050005, 902060006, 902520005, 902530006};
	Value texts = engine::readTable("texts/en");
	std::printf("hero        element  won of 100  against the others  damage  healing  casts\n");
	// Packed before the loop changes guest, or the team to beat would contain the hero who is
	// being tested.
	const Value without = setting.party(stages.back(), level);
	for (auto [id, row] : setting.tables["hero_template"].entries()) {
		// From here on setting.party puts this hero in. If he belongs to the team anyway, it stays
		// the same, and in the trial he meets his own team.
		setting.guest = id.toInt();
		int64_t won = 0, damage = 0, allDamage = 0, cure = 0, allCure = 0, casts = 0;
		for (int stage : stages) {
			Value party = setting.party(stage, level);
			won += playOften(setting, setting.units.makeStage(stage, party, 1)).won;
			for (int seed = 1; seed <= fights; seed++) {
				Battle battle(setting.config, setting.units.makeStage(stage, party, seed));
				BattleAssistant::playOut(battle, *setting.config, {}, planFor(stage));
				allDamage += battle.stats().totalDamage[0];
				for (const Unit &hero : battle.heroes()) {
					allCure += hero.record.cure;
					// The team's totals count in each battle, his own share when he is found among
					// the heroes.
					if (hero.heroID == setting.guest)
						damage += hero.record.damage, cure += hero.record.cure, casts += hero.record.skillTimes;
				}
			}
		}
		Value with = setting.party(stages.back(), level);
		// Wins are averaged over the stages: 420 victories in seven stages print as 60. Shares are
		// whole percent, rounded down, and a team that healed nothing divides by 1 instead of 0.
		std::printf("%-12s %6d %11.0f %19d %6lld%% %7lld%% %6.1f\n", texts[row["name"]].toText().c_str(), row["faction"].toInt(),
					double(won) / double(stages.size()), int(playOften(setting, makeTrial(setting.units, with, without)).won),
					(long long)(damage * 100 / std::max<int64_t>(1, allDamage)),
					(long long)(cure * 100 / std::max<int64_t>(1, allCure)), double(casts) / fights / double(stages.size()));
		std::fflush(stdout);
	}
}

std::vector<std::string> problemsOf(const Setting &setting)
{
	std::vector<std::string> all = setting.config->problems(), units = unitProblems(setting.tables);
	all.insert(all.end(), units.begin(), units.end());
	return all;
}

// A chapter's last enemy is the hardest, the first chapter the easiest.
int wantedVictories(int stage, const Value &section, bool isLast)
{
	if (isLesson(stage))
		return 99;
	// Kind 1 asks for 60 victories, kind 2 for 68 and the others for 76. The first chapter adds
	// 12, so 76 becomes 88.
	int kind = section["elite"].toInt(isLast), wanted = kind == 1 ? 60 : kind == 2 ? 68 : 76;
	return section["chapterID"].toInt() == 901000001 ? wanted + 12 : wanted;
}

// Whether a stage bars or lends heroes, of which Growth knows nothing.
bool choosesHeroes(const Value &stage)
{
	// Read at the first call and kept, as fit asks for stage after stage.
	static const Value limits = engine::readTable("tables/server/array_limit");
	const Value &limit = limits[stage["arrayLimitID"]];
	return limit["heroLimit"] || limit["heroSlots"];
}

void fit(Setting &setting, int only, int wins)
{
	std::printf("stage     strength  power  won of 100\n");
	Value sections = engine::readTable("tables/server/main_section");
	for (int stage : only ? std::vector<int>{only} : setting.allStages()) {
		if (!only && (isLesson(stage) || choosesHeroes(setting.tables["battle_section"][stage])))
			continue; // lessons are easier still: newcomers don't always teach their heroes, or let them cast
		Value party = setting.party(stage, 0), row = setting.tables["battle_section"][stage];
		int low = 500, high = 100000, won = 0;
		// A stage without a row under the next number counts as the last of its chapter. A number
		// given with --wins replaces the wanted one for all stages.
		for (int wanted = wins ? wins : wantedVictories(stage, sections[stage], !setting.tables["battle_section"].has(stage + 1));
			 high - low > low / 100;) {
			// Halves the range each time: enough victories raise the lower end, too few bring down
			// the upper one. The first try is 50250. It ends when the range is within a hundredth
			// of its lower end, at 1000 for instance when 10 or less is left.
			int strength = (low + high) / 2;
			row.set("strength", strength); // shared with the table
			won = int(playOften(setting, setting.units.makeStage(stage, party, 1)).won);
			(won >= wanted ? low : high) = strength;
		}
		std::printf("%-9d %8d %6d %11d\n", stage, low, setting.units.powerOfTeam(party["teamConfig"].at(1)), won);
		std::fflush(stdout);
	}
}

} // namespace

int main(int count, char **arguments)
{
	int numbers[2] = {}, given = 0, level = 0, wins = 0, guest = 0;
	Value items = Value::list();
	bool many = false, fits = false, onlyTitans = false, comparesHeroes = false;
	// An option whose value is missing falls through to the number test, where its text reads as
	// 0, so it ends with the usage text and code 2. So does a third number.
	for (int i = 1; i < count; i++) {
		std::string_view argument = arguments[i];
		if (argument == "--balance")
			many = true;
		else if (argument == "--fit")
			fits = true;
		else if (argument == "--titans")
			onlyTitans = true;
		else if (argument == "--heroes")
			comparesHeroes = true;
		else if (argument == "--with" && i + 1 < count)
			guest = std::atoi(arguments[++i]);
		else if (argument == "--take" && i + 2 < count)
			items.push(Value::table({{"itemID", std::atoi(arguments[i + 1])}, {"num", std::atoi(arguments[i + 2])}})), i += 2;
		else if (argument == "--level" && i + 1 < count)
			level = std::atoi(arguments[++i]);
		else if (argument == "--wins" && i + 1 < count)
			wins = std::atoi(arguments[++i]);
		else if (int number = std::atoi(arguments[i]); number > 0 && given < 2)
			numbers[given++] = number;
		else
			return std::fputs(usage, stderr), 2;
	}
	if (!many && !fits && !given && !onlyTitans && !comparesHeroes)
		return std::fputs(usage, stdout), 0;
	engine::FileUtils files;
	Setting setting;
	// Problems in the tables are reported on stderr and don't stop the run.
	for (const std::string &problem : problemsOf(setting))
		std::fprintf(stderr, "%s\n", problem.c_str());
	if (given && !setting.tables["battle_section"].has(numbers[0]))
		return std::fprintf(stderr, "no stage %d in battle_section\n", numbers[0]), 1;
	if (guest && !setting.tables["hero_template"].has(guest))
		return std::fprintf(stderr, "no hero %d in hero_template\n", guest), 1;
	setting.guest = guest;
	setting.items = items;
	// --heroes comes before the other modes and ends the run. Next, --fit wins over --balance if
	// both are given.
	if (comparesHeroes)
		return compareHeroes(setting, numbers[0], level), 0;
	if (fits)
		fit(setting, numbers[0], wins);
	else if (many)
		balance(setting, numbers[0], level);
	// Titans follow a --balance without a stage, or whatever ran before if --titans is given. A
	// tale is told when no other mode was asked for, with seed 1 unless a second number is there.
	if (onlyTitans || (many && !given))
		titans(setting);
	else if (!fits && !many)
		tell(setting, numbers[0], given > 1 ? numbers[1] : 1, level);
	return 0;
}
