#include <cstdio>
#include <cstdlib>
#include <thread>

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleTale.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/FileUtils.h"

// Plays stages by itself, for people who tune rows: one battle as a tale, or many as a table.

using namespace battle;
using engine::Value;

namespace {

constexpr const char *usage = R"(battle STAGE [SEED] [--level N]     plays a stage with the sample heroes and tells how it went
battle --balance [STAGE] [--level N]  plays each stage a hundred times and shows how it is balanced

The heroes are the first five of hero_template, at the stage's heroLevel unless told otherwise.
)";

struct Setting {
	Value tables = readBattleTables();
	BattleUnitUtils units{tables};
	std::shared_ptr<const BattleConfig> config = std::make_shared<const BattleConfig>(tables);

	Value party(int level) const
	{
		Value heroes = Value::list();
		for (auto [id, row] : tables["hero_template"].entries())
			if (heroes.size() < 5)
				heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", id}, {"level", level}}));
		return units.makewarPartyPackaging(Value::table({{"heroInfos", heroes}}));
	}
	int levelOf(int stage) const { return tables["battle_section"][stage]["heroLevel"].toInt(20); }
};

void tell(const Setting &setting, int stage, int seed, int level)
{
	auto name = [&](std::initializer_list<const char *> tables) {
		return [&setting, tables = std::vector<const char *>(tables)](int id) {
			for (const char *table : tables)
				if (const Value &row = setting.tables[table][id])
					return row["nickname"].toText();
			return std::string();
		};
	};
	BattleTale tale;
	tale.nameOf = name({"hero_template", "monster_state", "boss_state"});
	tale.skillOf = name({"skill_active"});
	tale.buffOf = name({"skill_buff"});
	Battle battle(setting.config, setting.units.makeStage(stage, setting.party(level), seed));
	BattleAssistant::playOut(battle, *setting.config, [&](const Value &root) { std::fputs(tale.tell(root).c_str(), stdout); });
	std::printf("\nhero          dealt   taken   healed  skills  fell\n");
	for (const Unit &hero : battle.heroes())
		std::printf("%-12s %6lld  %6lld  %6lld  %6d  %4d\n", tale.nameOf(hero.heroID).c_str(), (long long)hero.record.damage,
					(long long)hero.record.hurt, (long long)hero.record.cure, hero.record.skillTimes, hero.record.deadTimes);
	std::printf("by gems and skills together: %lld\n", (long long)battle.stats().totalDamage[0]);
}

void balance(const Setting &setting, int only, int level)
{
	std::printf("stage      level  power  won of 100  rounds  heroes fallen\n");
	std::vector<int> stages;
	for (auto [id, row] : setting.tables["battle_section"].entries())
		if (!only || only == id.toInt())
			stages.push_back(id.toInt());
	if (!only)
		stages.push_back(0); // the heroes against themselves
	for (int stage : stages) {
		Value party = setting.party(level ? level : setting.levelOf(stage));
		struct Sum {
			int won = 0, rounds = 0, fallen = 0;
		};
		std::vector<Sum> sums(std::max(1u, std::min(8u, std::thread::hardware_concurrency())));
		std::vector<std::thread> threads;
		for (size_t part = 0; part < sums.size(); part++)
			threads.emplace_back([&, part,
								  record = stage ? setting.units.makeStage(stage, party, 0)
												 : setting.units.makeVersus(party, party, 0)]() mutable {
				for (size_t seed = part + 1; seed <= 100; seed += sums.size()) {
					record.set("randSeed", seed);
					Battle battle(setting.config, record);
					sums[part].won += BattleAssistant::playOut(battle, *setting.config);
					sums[part].rounds += battle.stats().totalRound;
					for (const Unit &hero : battle.heroes())
						sums[part].fallen += hero.dead;
				}
			});
		Sum all;
		for (size_t part = 0; part < sums.size(); part++) {
			threads[part].join();
			all.won += sums[part].won;
			all.rounds += sums[part].rounds;
			all.fallen += sums[part].fallen;
		}
		std::printf("%-9d %6d %6d %11d %7.1f %14.1f%s\n", stage, level ? level : setting.levelOf(stage),
					setting.units.powerOfTeam(party["teamConfig"].at(1)), all.won, all.rounds / 100.0, all.fallen / 100.0,
					all.won < 40 || all.won > 90 ? "  <--" : "");
	}
}

} // namespace

int main(int count, char **arguments)
{
	int numbers[2] = {}, given = 0, level = 0;
	bool many = false;
	for (int i = 1; i < count; i++) {
		std::string_view argument = arguments[i];
		if (argument == "--balance")
			many = true;
		else if (argument == "--level" && i + 1 < count)
			level = std::atoi(arguments[++i]);
		else if (int number = std::atoi(arguments[i]); number > 0 && given < 2)
			numbers[given++] = number;
		else
			return std::fputs(usage, stderr), 2;
	}
	if (!many && !given)
		return std::fputs(usage, stdout), 0;
	engine::FileUtils files;
	Setting setting;
	for (const std::string &problem : setting.config->problems())
		std::fprintf(stderr, "%s\n", problem.c_str());
	if (given && !setting.tables["battle_section"].has(numbers[0]))
		return std::fprintf(stderr, "no stage %d in battle_section\n", numbers[0]), 1;
	if (many)
		balance(setting, numbers[0], level);
	else
		tell(setting, numbers[0], given > 1 ? numbers[1] : 1, level ? level : setting.levelOf(numbers[0]));
	return 0;
}
