/*
 * Fights the same battle many times on several threads and adds up what came of it. Each thread
 * draws battle numbers from one shared counter, has BattleAssistant::playOut play them, and adds
 * each finished battle to a sum that it alone writes. figures() joins the threads and only then
 * merges their sums, which is why the sums need no lock. record() turns the totals into a table
 * with shares per battle, and makeTrial builds a battle record from two teams, filling in the
 * settings that are absent.
 */
#include "battle/BattleBatch.h"

#include "battle/BattleAssistant.h"
#include "battle/BattleUnitUtils.h"

#ifdef __linux__
#include <sys/resource.h>
#endif

using engine::Value;

namespace battle {

namespace {

template <class Record> void addUnits(std::vector<UnitRecord> &sums, const std::vector<Record> &units)
{
	// Grows to the larger team and never shrinks, so places that one battle lacks keep what others
	// added.
	sums.resize(std::max(sums.size(), units.size()));
	for (size_t i = 0; i < units.size(); i++) {
		const UnitRecord *one;
		if constexpr (std::is_same_v<Record, Unit>)
			one = &units[i].record;
		else
			one = &units[i];
		UnitRecord &sum = sums[i];
		// Only the figures named in these two lists are summed; a new one in UnitRecord has to be
		// added here.
		for (auto figure : {&UnitRecord::normalTimes, &UnitRecord::skillTimes, &UnitRecord::hitTimes, &UnitRecord::dodgeTimes,
							&UnitRecord::critTimes, &UnitRecord::killTimes, &UnitRecord::deadTimes})
			sum.*figure += one->*figure;
		for (auto figure : {&UnitRecord::damage, &UnitRecord::hurt, &UnitRecord::cure, &UnitRecord::cured})
			sum.*figure += one->*figure;
	}
}

void addBoard(BatchFigures &sum, const BattleStats::Column (&columns)[8], const BattleStats::Faction (&factions)[8])
{
	for (int i = 0; i < 8; i++) {
		sum.columns[i].eliminateNum += columns[i].eliminateNum;
		sum.columns[i].damage += columns[i].damage;
		sum.columns[i].gemMana += columns[i].gemMana;
		BattleStats::Faction &to = sum.factions[i];
		const BattleStats::Faction &from = factions[i];
		to.eliminateNum += from.eliminateNum;
		to.hitNum += from.hitNum;
		to.critNum += from.critNum;
		to.damage += from.damage;
		// The highest single value, not a sum: 500 and 800 give 800.
		to.maxDamage = std::max(to.maxDamage, from.maxDamage);
		for (int length = 0; length < 8; length++)
			to.matches[length] += from.matches[length];
	}
}

// Beside a game that is to stay smooth: the system gives it the cores first.
void giveWay()
{
#ifdef __linux__
	setpriority(PRIO_PROCESS, 0, 10); // of this thread alone. Lower ones would keep the game waiting for what they hold
#endif
}

} // namespace

void BatchFigures::add(const Battle &battle)
{
	const BattleStats &stats = battle.stats();
	// battles still holds the count before this battle, so this must come before the increment.
	// For the first battle the initial 0 has to be replaced, or it would remain the minimum
	// forever: 12 and then 9 rounds give 12, then 9.
	minRound = battles ? std::min<int64_t>(minRound, stats.totalRound) : stats.totalRound;
	maxRound = std::max<int64_t>(maxRound, stats.totalRound);
	battles++;
	won += battle.won();
	rounds += stats.totalRound;
	for (const Unit &hero : battle.heroes())
		fallen += hero.dead;
	addBoard(*this, stats.columns, stats.factions);
	for (int i = 0; i < 32; i++)
		combos[i] += stats.combos[i];
	addUnits(heroes, battle.heroes());
	addUnits(enemies, battle.enemies());
}

void BatchFigures::add(const BatchFigures &others)
{
	// A thread may find all numbers taken and finish without a battle. Its minRound of 0 must not
	// reach the minimum below.
	if (!others.battles)
		return;
	minRound = battles ? std::min(minRound, others.minRound) : others.minRound;
	maxRound = std::max(maxRound, others.maxRound);
	battles += others.battles;
	won += others.won;
	rounds += others.rounds;
	fallen += others.fallen;
	addBoard(*this, others.columns, others.factions);
	for (int i = 0; i < 32; i++)
		combos[i] += others.combos[i];
	addUnits(heroes, others.heroes);
	addUnits(enemies, others.enemies);
}

Value BatchFigures::record() const
{
	// Dividing by at least 1 gives 0 for a batch without battles. A sum of 30 over 4 battles gives
	// 7.5.
	auto share = [this](int64_t sum) { return double(sum) / double(std::max<int64_t>(1, battles)); };
	auto entry = [&](const Value &figures) { // each with its share of a battle
		// The names are read from figures while the clone grows, so the new ...Per entries aren't
		// walked themselves.
		Value table = figures.clone();
		for (auto [name, sum] : figures.entries())
			table.set(name.toText() + "Per", share(sum.toWhole()));
		return table;
	};
	auto units = [&](const std::vector<UnitRecord> &team) {
		Value map = Value::table();
		for (size_t i = 0; i < team.size(); i++)
			map.set(std::to_string(i + 1), entry(engine::toRecord(team[i])));
		return map;
	};
	Value colDataMap = Value::table(), gemDataMap = Value::table(), comboData = Value::table(), comboDataPer = Value::table();
	// Index 0 is added up but not told. Columns and factions that burst no gem are left out.
	for (int i = 1; i < 8; i++) {
		if (const BattleStats::Column &column = columns[i]; column.eliminateNum)
			colDataMap.set(std::to_string(i),
						   entry(Value::table(
							   {{"eliminateNum", column.eliminateNum}, {"damage", column.damage}, {"gemMana", column.gemMana}})));
		const BattleStats::Faction &faction = factions[i];
		if (!faction.eliminateNum)
			continue;
		Value gem = entry(Value::table({{"eliminateNum", faction.eliminateNum},
										{"hitNum", faction.hitNum},
										{"critNum", faction.critNum},
										{"damage", faction.damage}}));
		// Set after entry() has run, because a maximum has no meaningful share per battle.
		gem.set("maxDamage", faction.maxDamage);
		Value countData = Value::table(), countDataPer = Value::table();
		// Only these four lengths are told, though addBoard sums all eight places.
		for (int length : {1, 3, 4, 5}) {
			countData.set(std::to_string(length), faction.matches[length]);
			countDataPer.set(std::to_string(length), share(faction.matches[length]));
		}
		gem.set("countData", countData);
		gem.set("countDataPer", countDataPer);
		gemDataMap.set(std::to_string(i), gem);
	}
	for (int i = 1; i < 32; i++)
		if (combos[i]) {
			comboData.set(std::to_string(i), combos[i]);
			comboDataPer.set(std::to_string(i), share(combos[i]));
		}
	return Value::table({{"battleTimes", battles},
						 {"winTimes", won},
						 {"maxRound", maxRound},
						 {"minRound", minRound},
						 {"averageRound", share(rounds)},
						 {"colDataMap", colDataMap},
						 {"gemDataMap", gemDataMap},
						 {"comboData", comboData},
						 {"comboDataPer", comboDataPer},
						 {"attackerHeroData", units(heroes)},
						 {"defenderHeroData", units(enemies)}});
}

BattleBatch::BattleBatch(std::shared_ptr<const BattleConfig> config, Order order)
	: config_(std::move(config)), order_(std::move(order))
{
	// A negative number becomes 0: no thread starts, and isOver() is true at once.
	order_.times = std::max(0, order_.times);
	// hardware_concurrency may return 0 when it can't tell, hence at least 1.
	unsigned cores = order_.cores ? order_.cores : std::max(1u, std::thread::hardware_concurrency());
	// No more threads than battles: 8 cores and 3 battles make 3. The size must be final before
	// the first thread starts, since each thread keeps a reference to its element.
	sums_.resize(std::min<size_t>(cores, size_t(order_.times)));
	for (BatchFigures &sum : sums_) // each thread with a record of its own, since a battle's contents aren't locked
		threads_.emplace_back([this, &sum, record = order_.record.clone()] {
			// Has to run inside the new thread, as it lowers the priority of its caller.
			giveWay();
			fight(record, sum);
		});
}

BattleBatch::~BattleBatch()
{
	// Set before joining, so that each thread ends after its current battle instead of fighting
	// all that remain.
	isStopped_ = true;
	for (std::thread &thread : threads_)
		thread.join();
}

void BattleBatch::fight(Value record, BatchFigures &sum)
{
	int64_t first = record["randSeed"].toWhole(1);
	// The atomic increment hands out each number once. At the end every thread draws one number
	// too high and stops, so next_ may pass times.
	for (int number; !isStopped_ && (number = next_++) < order_.times;) {
		// The seed depends on the number, not on the thread: with a randSeed of 100, number 3
		// fights with 103 wherever it runs.
		record.set("randSeed", first + number);
		Battle battle(config_, record);
		std::function<void(const Value &)> tell;
		// With told at 2, numbers 0 and 1 are told as battles 1 and 2; for the rest tell stays
		// empty.
		if (number < order_.told)
			tell = [this, number](const Value &root) { order_.tell(number + 1, root); };
		BattleAssistant::playOut(battle, *config_, tell, order_.plan);
		sum.add(battle);
		// Raised after the sum is written, so a counted battle is already in the figures.
		done_++;
	}
}

const BatchFigures &BattleBatch::figures()
{
	for (std::thread &thread : threads_)
		thread.join();
	// A thread can be joined only once, so the destructor and a second call must find none here.
	// The sums are cleared below for the same reason: a second call adds nothing and returns the
	// same totals.
	threads_.clear();
	for (const BatchFigures &sum : sums_)
		all_.add(sum);
	sums_.clear();
	return all_;
}

Value evenWeights()
{
	// Called once for each table, so that the two don't share one list.
	auto rows = [] {
		Value list = Value::list();
		for (int faction = 1; faction <= 5; faction++)
			list.push(Value::list({faction, 3000, 0, 0, 0}));
		return list;
	};
	return Value::table({{"weightID", 999900001},
						 {"spawnListID", 0},
						 {"weightConfigInit", rows()},
						 {"weightConfig", rows()},
						 {"rateKind", Value::list()},
						 {"rateMatch4", Value::list()},
						 {"rateMatch5", Value::list()},
						 {"kindCountLimit", Value::list()}});
}

Value makeTrial(const BattleUnitUtils &units, const Value &attacker, const Value &defender, const Value &setting)
{
	constexpr int field = 150200103, pve = 1, cdInitPVP = 1;
	// A copy, so the defaults below don't end up in the caller's setting.
	Value own = setting ? setting.clone() : Value::table();
	if (!own["fieldIDs"])
		own.set("fieldIDs", Value::list({field}));
	if (!own["cdCounterInit"])
		own.set("cdCounterInit", Value::list({cdInitPVP}));
	Value record = units.makeVersus(attacker, defender, 1, own);
	record.set("formulaBattleType", own["formulaBattleType"].toInt(pve));
	record.set("eliminateWeightCfg", own["weightConfig"] ? own["weightConfig"] : evenWeights());
	return record;
}

} // namespace battle
