/*
 * Checks the battle in two ways. Battles drawn from a seed get legal and illegal operations, and a
 * mirror that sees only the told action trees must agree with the battle after each one. Battles
 * built from the sample rows are played out by the assistant, and their winners, casts and order
 * of events are checked. In both, the trees are what is examined: roots are drained or handed to a
 * callback, then searched from parent to child. The battles get their seeds explicitly, so a
 * failure can be played again.
 */
#include "battle/BattleServer.h"

#include <gtest/gtest.h>

#include <regex>

#include "battle/BattleAssistant.h"
#include "battle/BattleChance.h"
#include "battle/BattleMirror.h"
#include "battle/BattleTables.h"
#include "battle/BattleThread.h"
#include "battle/BattleUnitUtils.h"
#include "battle/Growth.h"
#include "battle/UnitRows.h"
#include "battle/gem/GemMatchUtils.h"
#include "engine/files/FileUtils.h"

using namespace battle;
using engine::Value;

namespace {

// Changes with anything that could matter later.
uint64_t state(const Battle &battle)
{
	// Each value is xored in before the multiplication, so the order of values counts as well as
	// the values. A field that isn't mixed in here can change during a refused operation without
	// playByChance noticing, so new state of a battle belongs here too.
	uint64_t hash = 1;
	auto mix = [&](int64_t value) { hash = (hash ^ static_cast<uint64_t>(value)) * 0x100000001b3; };
	for (int row = 1; row <= 5; row++)
		for (int col = 1; col <= 7; col++)
			if (const Gem *gem = battle.board().getGemByRC(row, col))
				mix(gem->pack()), mix(gem->gemId);
	mix(battle.round()), mix(battle.randomTimes()), mix(int(battle.phase()));
	for (const auto *team : {&battle.heroes(), &battle.enemies()})
		for (const Unit &unit : *team) {
			for (int64_t value : unit.attributes)
				mix(value);
			for (const SkillGroup &group : unit.skillGroups)
				mix(group.cdCounter);
			for (const Buff &buff : unit.buffs)
				mix(buff.row->id), mix(buff.lifeCurrent), mix(buff.shield);
		}
	return hash;
}

bool tellsSkillOf(const Value &node, const Value &caster)
{
	// Searches depth first and stops at the first hit. Casters are compared by uniqueID alone, so
	// the other fields of the two may differ.
	if (node["actType"].toInt() == ActionEnum::SKILL_GROUP && node["actParam"]["caster"]["uniqueID"] == caster["uniqueID"])
		return true;
	for (const Value &child : node["subActions"].items())
		if (tellsSkillOf(child, caster))
			return true;
	return false;
}

// One battle with legal and illegal operations by chance; gives what went wrong.
std::string playByChance(int seed, std::map<int, int> &kinds)
{
	BattleChance chance(seed);
	auto config = std::make_shared<const BattleConfig>(chance.tables());
	Battle battle(config, chance.battle());
	BattleMirror mirror;
	auto operate = [&](const Value &operation) -> std::string {
		// Taken before the operation, since a refusal is judged by comparing this hash with the
		// one afterwards.
		uint64_t before = state(battle);
		bool accepted = battle.operate(operation["opType"].toInt(), operation["opParam"]);
		if (battle.roots.empty())
			return "no answer";
		// Only an accepted USE_SKILL has to be answered by a skill node of its caster; for all
		// else this starts as true. The loop below may then find that node in any of the roots.
		bool answered = operation["opType"].toInt() != OpType::USE_SKILL || !accepted;
		// Every root goes to the mirror, also those of a refused operation, because the mirror
		// knows the battle from nothing else. Emptying the queue also makes sure that the roots
		// seen next time belong to the next operation.
		for (; !battle.roots.empty(); battle.roots.pop_front()) {
			answered = answered || tellsSkillOf(battle.roots.front(), operation["opParam"]["caster"]);
			mirror.play(battle.roots.front());
		}
		if (!answered)
			return "the skill was not answered";
		if (!accepted && state(battle) != before)
			return "a refused operation changed something";
		// The look-ahead board is checked only while the battle waits for input. At that point a
		// player must have a move, and no match may be left standing.
		GemBoard board = battle.board().lookAhead();
		if (battle.phase() == Battle::Phase::input && (board.needShuffle().needShuffle || board.allBoom(true)))
			return "the board has no move, or a match";
		return mirror.compare(battle);
	};
	std::string wrong = operate(Value::table({{"opType", int(OpType::START_GAME)}}));
	// Ends at the first error or when the battle is over. The assistant's operations bring the
	// battle forward, while those by chance try what a player shouldn't do.
	for (int turn = 0; wrong.empty() && battle.phase() != Battle::Phase::over; turn++) {
		if (turn > 3000)
			return "no end";
		Value operation = chance.one(3) ? BattleAssistant::nextOperation(battle, *config) : chance.operation();
		// A fallen team needs an answer, so REBIRTH or OVER is often put in place of the drawn
		// operation. At other times the drawn one stays, which tries ordinary operations in this
		// phase too.
		if (battle.phase() == Battle::Phase::fallen && chance.one(2))
			operation = Value::table({{"opType", int(chance.one(4) ? OpType::REBIRTH : OpType::OVER)}});
		if (wrong = operate(operation); !wrong.empty())
			wrong += "\nafter " + operation.dump();
	}
	// The battle can be over without having told so: the phase ended the loop, but the mirror must
	// have seen the end in the trees as well.
	if (wrong.empty() && !mirror.gameOver)
		wrong = "no report";
	// Added up across battles, since a single one needn't show every kind of action. A battle that
	// returns early with "no end" adds nothing.
	for (auto [kind, count] : mirror.kinds)
		kinds[kind] += count;
	return wrong;
}

} // namespace

TEST(Battle, BattlesByChanceEndAndTellEverything)
{
	int count = std::getenv("BATTLES") ? std::atoi(std::getenv("BATTLES")) : 200; // 10,000 once by hand
	constexpr int threadCount = 4;
	std::map<int, int> kinds[threadCount];
	std::string wrong[threadCount];
	std::vector<std::thread> threads;
	// Each thread takes every fourth seed: part 0 plays 1, 5, 9 and so on, part 3 plays 4, 8, 12.
	// Together they cover 1 to count once each. A thread stops at its first failing seed and
	// writes only to its own kinds and wrong, so no lock is needed.
	for (int part = 0; part < threadCount; part++)
		threads.emplace_back([&, part] {
			for (int seed = part + 1; seed <= count && wrong[part].empty(); seed += threadCount)
				if (std::string text = playByChance(seed, kinds[part]); !text.empty())
					wrong[part] = "seed " + std::to_string(seed) + ": " + text;
		});
	// All threads must be joined before the results are read, as nothing else orders their writes
	// before these reads.
	for (std::thread &thread : threads)
		thread.join();
	for (const std::string &text : wrong)
		EXPECT_EQ(text, "");
	// A kind that no thread has met reads as 0 and fails. With a small BATTLES count, this can
	// fail merely because too few battles were played.
	for (int kind = 1; kind < ActionEnum::COUNT; kind++)
		EXPECT_GT(kinds[0][kind] + kinds[1][kind] + kinds[2][kind] + kinds[3][kind], 0)
			<< ActionEnum::name(kind) << " was never told";
}

namespace {

// Everything that one battle tells, in one text.
template <class Server> std::string treesOf(int seed)
{
	// The operations are drawn without looking at any answer, so both kinds of server get exactly
	// the same sequence for a seed.
	BattleChance chance(seed);
	auto config = std::make_shared<const BattleConfig>(chance.tables());
	Server server(config);
	auto send = [&](int opType, const Value &opParam) {
		server.BattleC2SMsg(
			Value::table({{"msgType", int(BattleMsgType::BATTLE_OP)}, {"gameID", 5}, {"opType", opType}, {"opParam", opParam}}));
	};
	send(OpType::NEW_GAME, chance.battle());
	send(OpType::START_GAME, {});
	for (int i = 0; i < 150; i++) {
		Value operation = chance.operation();
		if (chance.one(2)) { // most moves by chance are refused
			// The column stops at 6 because the partner is the right neighbour: 6 pairs with 7,
			// the last column.
			int row = chance.from(1, 5), col = chance.from(1, 6);
			operation =
				Value::table({{"opType", int(OpType::SWAP_GEM)},
							  {"opParam", Value::table({{"curGem", Value::table({{"row", row}, {"col", col}})},
														{"targetGem", Value::table({{"row", row}, {"col", col + 1}})}})}});
		}
		send(operation["opType"].toInt(), operation["opParam"]);
	}
	// The loop below stops at the first empty take, so the threaded server has to be finished
	// before its trees are collected.
	if constexpr (std::is_same_v<Server, BattleThread>)
		server.finish();
	std::string all;
	while (auto root = server.take())
		all += root->actionData.dump(40) + "\n";
	return all;
}

size_t treesHash()
{
	// Two seeds go into one number, short enough to be passed on as a line of output. Both
	// processes run the same executable and so the same hash function.
	return std::hash<std::string>()(treesOf<BattleServer>(3) + treesOf<BattleServer>(4));
}

} // namespace

TEST(Battle, TheSameOperationsGiveTheSameTreesOnAnyThreadAndInAnyProcess)
{
	std::string trees = treesOf<BattleServer>(3);
	// Guards the comparisons below: two empty or very short texts would be equal without proving
	// anything. The last comparison, with another seed, does the same by demanding a difference.
	EXPECT_GT(trees.size(), 50000u);
	EXPECT_TRUE(trees == treesOf<BattleServer>(3));
	EXPECT_TRUE(trees == treesOf<BattleThread>(3));
	EXPECT_FALSE(trees == treesOf<BattleServer>(4));

	// The shell's parent is this test process, so /proc/$PPID/exe starts the same executable
	// again. The shard variables are removed because the child would inherit them and might leave
	// out the one test it is started for. That test is disabled, hence the flag.
	FILE *other = popen("env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX /proc/$PPID/exe --gtest_also_run_disabled_tests "
						"--gtest_filter=Battle.DISABLED_PrintTreesHash",
						"r");
	char line[200];
	size_t hash = 0;
	// The child also prints the test framework's own lines. They don't begin with "trees", so
	// sscanf leaves hash as it is. If the line never comes, hash stays 0.
	while (other && std::fgets(line, sizeof line, other))
		std::sscanf(line, "trees %zu", &hash);
	pclose(other);
	EXPECT_EQ(hash, treesHash());
}

TEST(Battle, DISABLED_PrintTreesHash) // for the test above
{
	// The wording must match the sscanf pattern in the test above.
	std::printf("trees %zu\n", treesHash());
}

// --- the sample rows

namespace {

// The sample rows with all that is built from them. Members are initialised in the order they are
// declared, so tables has to stand before config and units, and files is there before the tables
// are read.
struct Sample {
	engine::FileUtils files;
	Value tables = readBattleTables();
	std::shared_ptr<const BattleConfig> config = std::make_shared<const BattleConfig>(tables);
	BattleUnitUtils units{tables};
	Growth growth;

	Value stage(int id, int seed) const // 0: the heroes against themselves
	{
		// A versus fight has no stage to take a party from, so id 0 borrows the party of stage
		// 902020006 and puts it on both sides.
		Value party = units.makewarPartyPackaging(growth.partyAt(id ? id : 902020006));
		return id ? units.makeStage(id, party, seed) : units.makeVersus(party, party, seed);
	}
};

} // namespace

TEST(BattleRows, FitTogether)
{
	Sample sample;
	// ADD_FAILURE doesn't end the test, so one run lists all problems of the rows.
	for (const std::string &problem : sample.config->problems())
		ADD_FAILURE() << problem;
	for (const std::string &problem : unitProblems(sample.tables))
		ADD_FAILURE() << problem;
}

TEST(BattleRows, WhatAHeroAnEnemyOrAStageLacksIsNamed)
{
	Value hero = Value::table(
		{{"heroID", 5}, {"faction", 1}, {"name", 77}, {"avatar", 8}, {"skillActive", 12}, {"skillPassive", Value::list({9})}});
	Value wave = Value::table({{"monsters", Value::list({Value::table({{"id", 6}})})}});
	Value tables = Value::table({{"hero_template", Value::table({{5, hero}})},
								 {"boss_state", Value::table({{7, Value::table({{"avatarID", 1}})}})},
								 {"battle_section", Value::table({{3, Value::table({{"waves", Value::list({wave})}})}})}});
	// Avatar 1 is known and avatar 8 isn't, so only the hero's is reported. The boss has no name
	// at all, which leaves the blank at the end of its message. Waves are counted from 1.
	EXPECT_EQ(unitProblems(tables, Value::table({{1, true}}), Value::table()),
			  (std::vector<std::string>{"hero_template 5: no skill_active 12", "hero_template 5: no skill_passive 9",
										"hero_template 5: no avatar 8", "hero_template 5: no text 77", "boss_state 7: no name ",
										"battle_section 3 wave 1: no enemy 6"}));
}

TEST(BattleRows, StagesAreNeitherLostNorWonBeforeTheyBegin)
{
	Sample sample;
	for (int stage : {902030005, 902020006, 0}) {
		int won = 0;
		for (int seed = 1; seed <= 30; seed++) {
			Battle battle(sample.config, sample.stage(stage, seed));
			won += BattleAssistant::playOut(battle, *sample.config, {}, stage ? AssistantPlan::ofPerson() : AssistantPlan());
		}
		// Of 30 battles, 12 to 27 may be won, which is 40 to 90 percent. A change of the rows that
		// makes a stage hopeless or a walkover falls outside.
		EXPECT_GE(won, 12) << stage;
		EXPECT_LE(won, 27) << stage;
	}
}

TEST(BattleRows, NewcomersWinTheFirstChapterWithAnyMoves)
{
	Sample sample;
	AssistantPlan anyMove;
	// With random as the only entry, no better kind of move is preferred, so even a careless
	// player has to win all 60 battles.
	anyMove.gems.typeOrder = {AssistantPlan::Gems::random};
	for (int stage = 902010001; stage <= 902010005; stage++)
		for (int seed = 1; seed <= 12; seed++) {
			Battle battle(sample.config, sample.stage(stage, seed));
			EXPECT_TRUE(BattleAssistant::playOut(battle, *sample.config, {}, anyMove)) << stage << " with seed " << seed;
		}
}

// Calls with every node below a root, and the root itself.
static void eachNode(const Value &node, const std::function<void(int kind, const Value &param)> &call)
{
	// The parent is called before its children. Callers that remember something from a skill node
	// while its effects follow depend on this order.
	call(node["actType"].toInt(), node["actParam"]);
	for (const Value &child : node["subActions"].items())
		eachNode(child, call);
}

TEST(BattleRows, ATitanCastsAllThatHisPageTellsOf)
{
	constexpr int nocthar = 300500003, his = 905000003;
	Sample sample;
	std::set<int> cast;
	Battle battle(sample.config,
				  sample.units.makeStage(his, sample.units.makewarPartyPackaging(sample.growth.partyAt(902060006)), 1));
	BattleAssistant::playOut(battle, *sample.config, [&](const Value &root) {
		eachNode(root, [&](int kind, const Value &param) {
			// Only the defender's casts count, as the heroes cast skill groups too.
			if (kind == ActionEnum::USE_SKILL_GROUP && param["caster"]["battleSide"] == BattleSide::DEFENDER)
				cast.insert(param["skillGroupID"].toInt());
		});
	});
	// One battle with one seed must be long enough for every active skill in the titan's row. The
	// loop reports each missing skill by its ID.
	for (const Value &skill : sample.tables["monster_state"][nocthar]["skillActive"].items())
		EXPECT_TRUE(cast.count(skill.toInt())) << skill.toInt();
}

// The battlefield strikes the heroes of both, neighbours are those beside each other, and nobody lays flasks for his rival.
TEST(BattleRows, AmongLordsBothSidesAreHeroes)
{
	constexpr int ignace = 200100006, rockfall = 150200902, flask = 5, fuse = 4;
	Sample sample;
	Value party = sample.growth.partyAt(902060006);
	Value(party["heroInfos"].at(1)).set("heroID", ignace);
	party = sample.units.makewarPartyPackaging(party);
	Value fight = sample.units.makeVersus(party, party, 1, Value::table({{"fieldIDs", Value::list({rockfall})}}));
	// Each rival must begin to the right of where the one before ended: after one that ends in
	// column 2, the next may begin in 3 but not in 2. Starting from 0 demands a first column of at
	// least 1.
	int column = 0;
	for (const Value &rival : fight["defender"]["teamConfig"].at(1).items()) {
		EXPECT_GT(rival["xMin"].toInt(), column);
		column = rival["xMax"].toInt();
	}
	std::set<std::string> struck;
	std::map<std::string, std::set<int>> laid;
	for (int seed = 1; seed <= 3; seed++) {
		fight.set("randSeed", seed);
		Battle battle(sample.config, fight);
		// Holds the side of the latest skill's caster across nodes and roots. It is empty before
		// the first skill of a battle and after one whose caster has no side; only then does a hit
		// count as struck.
		std::string caster;
		BattleAssistant::playOut(battle, *sample.config, [&](const Value &root) {
			eachNode(root, [&](int kind, const Value &param) {
				if (kind == ActionEnum::USE_SKILL_GROUP || kind == ActionEnum::FIELD_SKILL_GROUP)
					caster = param["caster"]["battleSide"].toText();
				if (kind == ActionEnum::SKILL_ATTACKED && caster.empty())
					struck.insert(param["target"]["battleSide"].toText());
				if (kind == ActionEnum::GEM_CHANGE_KIND_TYPE)
					laid[caster].insert(param["kindType"].toInt());
			});
		});
	}
	EXPECT_EQ(struck.size(), 2u);
	// The whole sets are compared, so each side must have laid its own kind at least once in the
	// three battles, and no other kind.
	EXPECT_EQ(laid[BattleSide::ATTACKER], std::set{flask});
	EXPECT_EQ(laid[BattleSide::DEFENDER], std::set{fuse});
}

TEST(Battle, RunsInWavesAndRoundsInTheOrderThatIsShown)
{
	Sample sample;
	std::string order; // a letter a root
	Battle battle(sample.config, sample.stage(902010002, 4));
	BattleAssistant::playOut(battle, *sample.config, [&](const Value &root) {
		// Roots without a battleSide count as not the attacker's, which matters only for the
		// letters that differ by side.
		bool attacker = root["actParam"]["battleSide"].text() == BattleSide::ATTACKER;
		switch (root["actType"].toInt()) {
		case ActionEnum::GAME_BEGIN: order += '{'; break;
		case ActionEnum::BATTLE_BEGIN: order += '['; break;
		case ActionEnum::TEAM_ENTER: order += attacker ? 'A' : 'D'; break;
		case ActionEnum::GEM_BOARD: order += 'G'; break;
		case ActionEnum::ROUND_BEGIN: order += attacker ? '(' : '<'; break;
		case ActionEnum::ROUND_END: order += attacker ? ')' : '>'; break;
		case ActionEnum::CHARACTER_MOVE: order += attacker ? 's' : 'm'; break;
		case ActionEnum::ELIMINATE_ATTACK: order += 'e'; break;
		case ActionEnum::BATTLE_END: order += ']'; break;
		case ActionEnum::REBIRTH_CHECK: order += 'r'; break;
		case ActionEnum::GAME_OVER: order += '}'; break;
		default: order += '?'; break;
		}
	});
	// a wave: full rounds of both sides, then one in which the last enemy falls
	std::regex shown(R"(\{(\[ADG(\([se]*e\)<m>)*(\([se]*\)|\([se]*\)<m?>)\]){3}\})");
	// The whole text has to match. For example, {[ADG(e)<m>(se)][ADG(e)][ADG(e)<>]} passes: the
	// first wave has one full round before its last, and the other two end in their first round.
	// An r or ? anywhere fails, as the pattern has no place for them.
	EXPECT_TRUE(std::regex_match(order, shown)) << order;
}
