/*
 * Checks single rules of battle on a tiny field whose tables are written out in the tests, so that
 * expected health can be worked out by hand. Field builds the tables, starts the game and sends
 * each further operation through operate, which moves the resulting action trees into roots, where
 * find and the tests look for what happened. An operation empties roots first, so its results must
 * be read before the next one. Shares are in ten-thousandths: 10000 is the whole of attack, health
 * or mana. The seed is fixed, so two fields start with the same board.
 */
#include "battle/Battle.h"

#include <gtest/gtest.h>

#include "engine/files/Json.h"

using namespace battle;
using engine::Value;

namespace {

// Two fire heroes (attack and defence 100, health 1000) against three enemies of the same strength: nature, ice and fire
// from left to right. No luck, and nobody strikes back. Hero 1 casts skill 1, whose effect is the one under test; there are
// things that do what each effect does, too.
struct Field {
	std::vector<Value> roots;
	std::unique_ptr<Battle> battle;

	// Effect n is also the effect of thing n, of which nine are carried, so a test can cast it or
	// use it. Skill 1 names effects 1 and 2, the second for tests that give it a row. With spread
	// and both mana gains at 0, damage has no luck in it and a hero who has cast stays without
	// mana until something fills him.
	explicit Field(const std::string &effects, const std::string &buffs = "{}", int skillLevel = 1, int roundLimit = 0)
	{
		auto read = [](const std::string &json) {
			auto decoded = engine::Json::decode(json);
			EXPECT_TRUE(decoded) << decoded.error << json;
			return decoded.value;
		};
		Value rows; // ids are numbers in tables, texts in JSON
		for (auto [table, json] : std::initializer_list<std::pair<const char *, std::string>>{
				 {"skill_active", R"({"1": {"skillEffect": [1, 2]}})"},
				 {"skill_effect", effects},
				 {"skill_buff", buffs},
				 {"skill_follower", R"({"1": {"health": {"value": 10000}}})"},
				 {"battle_formula", R"({"0": {"spread": 0, "manaPerRound": 0, "manaPerHit": 0}})"}})
			for (auto [id, row] : read(json).entries())
				rows[table] ? Value(rows[table]).set(id.toInt(), row) : rows.set(table, Value::table({{id.toInt(), row}}));
		Value things = Value::list(), skills = Value::table();
		for (auto [id, row] : rows["skill_effect"].entries()) {
			things.push(Value::table({{"itemID", id}, {"num", 9}, {"itemSkillID", id}}));
			skills.set(id, Value::table({{"skillEffect", Value::list({Value::list({id, 1})})}}));
		}
		rows.set("battle_item_skill", skills);
		// Column 0 stands for the heroes, who get skill group 1; the enemies in columns 1 to 3 get
		// none. manaInitPer fills the mana, so hero 1 can cast right after the start.
		auto unit = [skillLevel](int faction, int column) {
			Value hero =
				Value::table({{"heroID", column}, {"faction", faction}, {"attack", 100}, {"defense", 100}, {"healthMax", 1000}});
			hero.set("manaInitPer", 10000);
			hero.set("skillLevel", skillLevel);
			hero.set("skillGroups", column ? Value::list() : Value::list({1}));
			return Value::table({{"hero", hero}, {"xMin", column}, {"xMax", column}, {"y", 1}});
		};
		auto side = [](std::initializer_list<Value> units) {
			return Value::table({{"teamConfig", Value::list({Value::list(units)})}});
		};
		Value heroes = side({unit(1, 0), unit(1, 0)});
		heroes.set("itemInfos", things);
		battle = std::make_unique<Battle>(std::make_shared<const BattleConfig>(rows),
										  Value::table({{"randSeed", 1},
														{"roundLimit", roundLimit},
														{"attacker", heroes},
														{"defender", side({unit(3, 1), unit(2, 2), unit(1, 3)})}}));
		operate(OpType::START_GAME);
	}
	bool operate(int opType, const Value &opParam = {})
	{
		roots.clear();
		bool accepted = battle->operate(opType, opParam);
		for (; !battle->roots.empty(); battle->roots.pop_front())
			roots.push_back(battle->roots.front());
		return accepted;
	}
	bool cast(int target = 1)
	{
		auto reference = [](const char *side, int id) { return Value::table({{"battleSide", side}, {"uniqueID", id}}); };
		return operate(OpType::USE_SKILL,
					   Value::table({{"caster", reference("attacker", 1)}, {"target", reference("defender", target)}}));
	}
	bool use(int thing, int target, bool isForEnemies = false) // 0: nobody in particular
	{
		// targetParam tells whose uniqueID is meant: 1 for the enemies, 2 for the heroes.
		Value on = target ? Value::table({{"uniqueID", target}, {"targetParam", isForEnemies ? 1 : 2}}) : Value::table();
		return operate(OpType::USE_ITEM, Value::table({{"itemID", thing}, {"target", on}}));
	}
	void set(const char *side, int index, const char *attribute, int value)
	{
		EXPECT_TRUE(
			operate(OpType::GM_PROP_CHANGE,
					Value::table({{"battleSide", side}, {"index", index}, {"attrKey", attribute}, {"attrValue", value}})));
	}
	void lay(int buff, int hero) // so that it stays
	{
		EXPECT_TRUE(operate(
			OpType::GM_BUFF_CHANGE,
			Value::table({{"battleSide", "attacker"}, {"index", hero}, {"changeType", 1}, {"buffID", buff}, {"life", 99}})));
	}
	// Needs a board on which a move is left, since both gems of the hint are used.
	bool match() // as the board itself proposes
	{
		GemBoard::Check hint = battle->board().needShuffle();
		auto cell = [](const Gem &at) { return Value::table({{"row", at.row}, {"col", at.col}}); };
		return operate(OpType::SWAP_GEM, Value::table({{"curGem", cell(*hint.gem)}, {"targetGem", cell(*hint.gem2)}}));
	}
	std::string health() const // "heroes | enemies"
	{
		std::string text;
		for (const Unit &unit : battle->heroes())
			text += std::to_string(unit.health()) + " ";
		text += "|";
		for (const Unit &unit : battle->enemies())
			text += " " + std::to_string(unit.health());
		return text;
	}
	Value find(int kind) const // the first node of that kind
	{
		// A node is looked at before its children, and these before its next sibling, so a cause
		// is found ahead of what it led to. The lambda calls itself by name, hence the
		// std::function.
		std::function<Value(const Value &)> search = [&](const Value &node) {
			if (node["actType"].toInt() == kind)
				return node["actParam"];
			for (const Value &child : node["subActions"].items())
				if (Value found = search(child))
					return found;
			return Value();
		};
		for (const Value &root : roots)
			if (Value found = search(root))
				return found;
		return {};
	}
};

} // namespace

TEST(BattleRules, EffectsDoWhatTheirRowsSay)
{
	// A DAMAGE of 20000 is 200 between equals, 300 against nature and 140 against ice.
	// DIRECT_DAMAGE knows no element: 100 and the added 5 take 105 from each. SPATTER passes half
	// of a blow of 100 to the neighbour, and as that one is ice, 35 arrive instead of 50.
	struct {
		const char *effect;
		int target;
		// In the later cases, HP_PER_CHANGE leaves 200 of 1000, which is below 30 percent, so the
		// chase takes another 100. HP_TO_DAMAGE costs the caster 500 and deals 500, of which a
		// fifth comes back: 1000 - 500 + 100 = 600. The heroes who lose 500 each are cured by
		// twice the attack, which makes 700. Of a blow of 150 the follower takes 100 and the enemy
		// 50.
		const char *health;
	} cases[] = {
		// fire beats nature, ice beats fire
		{R"({"target": {}, "effects": [{"type": "DAMAGE", "value": 20000}]})", 1, "1000 1000 | 700 1000 1000"},
		{R"({"target": {}, "effects": [{"type": "DAMAGE", "value": 20000}]})", 2, "1000 1000 | 1000 860 1000"},
		{R"({"target": {}, "effects": [{"type": "DAMAGE", "value": 20000}]})", 3, "1000 1000 | 1000 1000 800"},
		{R"({"target": {"pick": "all"}, "effects": [{"type": "DIRECT_DAMAGE", "value": 10000, "add": 5}]})", 1,
		 "1000 1000 | 895 895 895"},
		{R"({"target": {}, "effects": [{"type": "DAMAGE", "value": 10000}, {"type": "SPATTER", "value": 5000}]})", 3,
		 "1000 1000 | 1000 965 900"},
		{R"({"target": {}, "effects": [{"type": "HP_PER_CHANGE", "value": -8000}, {"type": "CHASE_DAMAGE", "value": 10000, "when": "targetHealthBelow", "whenValue": 3000}]})",
		 3, "1000 1000 | 1000 1000 100"},
		{R"({"target": {}, "effects": [{"type": "HP_TO_DAMAGE", "value": 5000}, {"type": "DAMAGE_TO_CURE", "value": 2000}]})", 3,
		 "600 1000 | 1000 1000 500"},
		{R"({"target": {"side": "own", "pick": "all"}, "effects": [{"type": "HP_PER_CHANGE", "value": -5000}, {"type": "CURE", "value": 20000}]})",
		 1, "700 700 | 1000 1000 1000"},
		// a follower as strong as its owner's attack takes the first hundred
		{R"({"target": {}, "effects": [{"type": "FOLLOWER", "id": 1}, {"type": "DIRECT_DAMAGE", "value": 15000}]})", 1,
		 "1000 1000 | 950 1000 1000"},
	};
	for (const auto &c : cases) {
		Field field("{\"1\": " + std::string(c.effect) + "}");
		ASSERT_TRUE(field.cast(c.target)) << c.effect;
		EXPECT_EQ(field.health(), c.health) << c.effect;
		EXPECT_FALSE(field.cast()) << "its mana is spent";
	}
}

// A skill of level 4 does 30% more, in damage, healing and shields; gems strike as before.
TEST(BattleRules, ABetterSkillDoesMore)
{
	constexpr const char *effects = R"({"1": {"target": {}, "effects": [{"type": "DAMAGE", "value": 20000}]},
		"2": {"target": {"side": "own", "pick": "all"}, "effects": [{"type": "HP_PER_CHANGE", "value": -5000}, {"type": "CURE", "value": 10000},
			{"type": "ADD_BUFF", "id": 1}]}})";
	constexpr const char *shield = R"({"1": {"life": 3, "shield": {"value": 10000}}})";
	// At level 1 the heroes come to 1000 - 500 + 100 = 600 and the enemy loses 200; level 4 makes
	// the cure 130 and the blow 260. What HP_PER_CHANGE takes stays at 500.
	for (auto [level, health, shielded] : {std::tuple(1, "600 600 | 1000 1000 800", 100), {4, "630 630 | 1000 1000 740", 130}}) {
		Field field(effects, shield, level);
		ASSERT_TRUE(field.cast(3));
		EXPECT_EQ(field.health(), health);
		EXPECT_EQ(field.battle->heroes().front().buffs.front().shield, shielded);
	}
	for (auto [level, health] : {std::pair(1, "900 1000 | 1000 1000 900"), {4, "900 1000 | 1000 1000 870"}}) { // he pays the same
		Field field(R"({"1": {"target": {}, "effects": [{"type": "HP_TO_DAMAGE", "value": 1000}]}})", "{}", level);
		ASSERT_TRUE(field.cast(3));
		EXPECT_EQ(field.health(), health);
	}
	// Both have the same board and make the same match, so a difference could only come from the
	// skill level.
	Field plain("{}"), learned("{}", "{}", 4);
	ASSERT_TRUE(plain.match() && learned.match());
	EXPECT_EQ(plain.health(), learned.health());
}

TEST(BattleRules, GemsOfTheirElementStrengthenABlow)
{
	Field field(R"({"1": {"target": {}, "effects": [{"type": "GEM_DAMAGE", "value": 500, "id": 3}]}})");
	// Each gem of type 3, the id in the effect, adds 5 percent of attack: six of them would take
	// 30 and leave 970.
	int gems = 0;
	for (int row = 1; row <= 5; row++)
		for (int col = 1; col <= 7; col++)
			gems += field.battle->board().getGemByRC(row, col)->gemFactionType == 3;
	ASSERT_TRUE(field.cast(3));
	EXPECT_EQ(field.health(), "1000 1000 | 1000 1000 " + std::to_string(1000 - 5 * gems));
}

TEST(BattleRules, ManaIsGivenToWhoCantCastYet)
{
	Field field(
		R"({"1": {"target": {"side": "own", "pick": "fullestMana"}, "effects": [{"type": "INCREASE_MANA", "value": 3000}]}})");
	// The cost is paid before the effect picks, so hero 1 is empty by then. Hero 2 has more mana
	// but no room for any, so the 300 must go to the caster.
	ASSERT_TRUE(field.cast());
	EXPECT_EQ(field.battle->heroes()[0].mana(), 300) << "the other one is full";
}

static Value buffOf(int hero) // the buff 7, laid on him
{
	return Value::table({{"battleSide", "attacker"}, {"index", hero}, {"changeType", 1}, {"buffID", 7}});
}

TEST(BattleRules, WhoseManaAThingHasFilledCastsAgainWhateverStrengthensHim)
{
	Field field(R"({"1": {"target": {}, "effects": [{"type": "DAMAGE", "value": 10000}]}})",
				R"({"7": {"attributes": {"attackPercent": 1000}}})");
	ASSERT_TRUE(field.cast());
	// Mana is written straight into the unit, past operate. If laying the buff brought back an
	// older figure, he would be empty again and the second cast refused.
	auto &hero = const_cast<Unit &>(field.battle->heroes()[0]);
	hero.attributes[Attribute::MANA_CURRENT] = hero.manaMax();
	ASSERT_TRUE(field.operate(OpType::GM_BUFF_CHANGE, buffOf(1)));
	EXPECT_TRUE(field.cast());
}

TEST(BattleRules, WhatStrengthensAllBlowsStrengthensThoseOfGems)
{
	// damagePercent 5000 adds half, so a blow of 30 becomes 45. Both heroes get the buff, so it
	// doesn't matter which of them strikes.
	Field plain("{}"), hot("{}", R"({"7": {"attributes": {"damagePercent": 5000}}})");
	for (int hero : {1, 2})
		ASSERT_TRUE(hot.operate(OpType::GM_BUFF_CHANGE, buffOf(hero)));
	ASSERT_TRUE(plain.match() && hot.match());
	double blow = plain.find(ActionEnum::GEM_ATTACKED)["effect"]["HP"].toReal();
	// Above 10, the added half is more than 5, so a buff without effect can't hide in the
	// tolerance of 2.
	ASSERT_GT(blow, 10);
	EXPECT_NEAR(hot.find(ActionEnum::GEM_ATTACKED)["effect"]["HP"].toReal(), 1.5 * blow, 2);
}

TEST(BattleRules, WhoStandsBehindIsPulledToTheFront)
{
	Field field(R"({"1": {"target": {}, "effects": [{"type": "POSITION_CHANGE"}]}})");
	auto &enemies = const_cast<std::vector<Unit> &>(field.battle->enemies());
	// Enemy 3 keeps y 1 and so stands in front; the pull makes the two change places, giving enemy
	// 2 the 1 and enemy 3 the 9.
	enemies[0].y = 5, enemies[1].y = 9;
	ASSERT_TRUE(field.cast(2));
	EXPECT_EQ(enemies[1].y, 1);
	EXPECT_EQ(enemies[2].y, 9);
	field.operate(OpType::GM_PROP_CHANGE, Value::table({{"battleSide", "attacker"},
														{"index", 1},
														{"attrKey", "manaCurrent"},
														{"attrValue", field.battle->heroes()[0].manaMax()}}));
	ASSERT_TRUE(field.cast(2));
	EXPECT_EQ(enemies[1].y, 1); // who stands there already stays
}

TEST(BattleRules, ABossIsPulledNowhereAndGivesWayToNobody)
{
	Field field(R"({"1": {"target": {"pick": "all"}, "effects": [{"type": "POSITION_CHANGE"}]}})");
	auto &enemies = const_cast<std::vector<Unit> &>(field.battle->enemies());
	// Enemy 3 is no boss, yet it has to keep its column as well, since the bosses don't make room;
	// the columns stay 1, 2 and 3.
	enemies[0].unitDataType = enemies[1].unitDataType = UnitDataType::Boss;
	ASSERT_TRUE(field.cast());
	for (int i = 0; i < 3; i++)
		EXPECT_EQ(enemies[static_cast<size_t>(i)].xMin, i + 1);
}

TEST(BattleRules, WhoTauntsDrawsTheAttackAndShieldsTakeIt)
{
	Field field(R"({"1": {"target": {}, "effects": [{"type": "DIRECT_DAMAGE", "value": 20000}]}})",
				R"({"7": {"attributes": {"tauntStatus": 1}, "shield": {"value": 15000}}})");
	ASSERT_TRUE(field.operate(OpType::GM_BUFF_CHANGE,
							  Value::table({{"battleSide", "defender"}, {"index", 2}, {"changeType", 1}, {"buffID", 7}})));
	// Aimed at enemy 1, the blow goes to enemy 2, who taunts. Of its 200 the shield takes 150, so
	// 50 get through and 950 are left; that he is ice doesn't count for DIRECT_DAMAGE.
	ASSERT_TRUE(field.cast(1));
	Value attack = field.find(ActionEnum::SKILL_ATTACK);
	EXPECT_EQ(attack["isTaunt"].toInt(), 1);
	EXPECT_EQ(attack["targets"].at(1)["uniqueID"].toInt(), 2);
	EXPECT_EQ(attack["protects"].size(), 2u);
	EXPECT_EQ(field.health(), "1000 1000 | 1000 950 1000"); // a buff that nobody cast has the strength of its side
}

TEST(BattleRules, AGemThatAShieldStopsSaysSo)
{
	Field field(R"({"1": {"target": {"pick": "all"}, "effects": [{"type": "ADD_BUFF", "id": 7}]}})",
				R"({"7": {"life": 9, "shield": {"value": 900000}}})");
	ASSERT_TRUE(field.cast());
	// Has to be read before match, which replaces roots. The shield is 9000 strong, so it outlasts
	// the blows of one match.
	int64_t whole = field.find(ActionEnum::BUFF_ADD)["templateInfo"]["shield"].toWhole();
	ASSERT_TRUE(field.match());
	Value struck = field.find(ActionEnum::GEM_ATTACKED);
	ASSERT_TRUE(struck);
	EXPECT_TRUE(struck["effect"]["isShield"].toBool());
	int64_t left = field.find(ActionEnum::BUFF_PARAMETER_UPDATE)["templateInfo"]["shield"].toWhole();
	EXPECT_GT(left, 0);
	EXPECT_LT(left, whole) << "whoever asks is told what is left";
	EXPECT_EQ(field.health(), "1000 1000 | 1000 1000 1000");
}

TEST(BattleRules, BuffsActAndEndWithTheRoundsOfTheirSide)
{
	Field field(
		R"({"1": {"target": {}, "effects": [{"type": "ADD_BUFF", "id": 7}]}})",
		R"({"7": {"life": 2, "on": "roundEnd", "target": {"side": "self"}, "effects": [{"type": "DIRECT_DAMAGE", "value": 1000}]}})");
	ASSERT_TRUE(field.cast(3));
	// With life 2 the buff is still there after the first match and gone after the second; the
	// third shows that nothing of it acts any more.
	for (int buffs : {1, 0, 0}) {
		int64_t before = field.battle->enemies()[2].health(), byGems = 0;
		ASSERT_TRUE(field.match());
		// Gems hurt him too, so their share is taken out: of 47 lost, 37 by gems, 10 are left for
		// the buff. hpChange is negative for a loss, hence the subtraction. An id of 3 can only be
		// an enemy, as there are just two heroes.
		for (const Value &root : field.roots)
			if (root["actType"].toInt() == ActionEnum::ELIMINATE_ATTACK)
				for (const Value &attack : root["subActions"].items())
					for (const Value &attacked : attack["subActions"].items())
						if (attacked["actParam"]["target"]["uniqueID"].toInt() == 3 &&
							attacked["actType"].toInt() == ActionEnum::GEM_ATTACKED)
							byGems -= attacked["subActions"].at(1)["actParam"]["effect"]["hpChange"].toWhole();
		// The sum needs him alive, since a blow that kills may take less health than it is worth.
		ASSERT_FALSE(field.battle->enemies()[2].dead);
		EXPECT_EQ(field.battle->enemies()[2].buffs.size(), size_t(buffs));
		EXPECT_EQ(before - field.battle->enemies()[2].health() - byGems, field.find(ActionEnum::BUFF_TRIGGER_GROUP) ? 10 : 0);
	}
}

TEST(BattleRules, AThingThatWouldDoNothingIsNeverUsedUp)
{
	constexpr const char *effects = R"({
		"1": {"target": {"side": "own"}, "effects": [{"type": "HP_PER_CHANGE", "value": 5000}]},
		"2": {"target": {"side": "own"}, "effects": [{"type": "DIRECT_MANA", "value": 10000}]},
		"3": {"target": {"side": "own", "pick": "fallen"}, "effects": [{"type": "REVIVAL", "value": 5000}]},
		"4": {"target": {"side": "own", "pick": "all"}, "effects": [{"type": "HP_PER_CHANGE", "value": 2000}]},
		"5": {"target": {"side": "enemy"}, "effects": [{"type": "DIRECT_DAMAGE", "value": 10000}]},
		"6": {"target": {"side": "enemy", "pick": "all"}, "effects": [{"type": "DIRECT_DAMAGE", "value": 10000}]}})";
	constexpr int heal = 1, fill = 2, revive = 3, healAll = 4, strike = 5, strikeAll = 6;
	struct Change {
		const char *attribute;
		int value, hero = 1;
	};
	// Heal gives half of full health, so 300 becomes 800, then 1000, and the third use is refused.
	// Heal all gives a fifth: 700, 900, 1000. With nobody chosen, the thing looks for someone it
	// helps: hero 1 can't be cured, so hero 2 goes from 600 to 1000 and the second use finds
	// nobody.
	struct {
		const char *who;
		std::vector<Change> before;
		int thing, target;
		int uses; // that are taken of three in a row
	} cases[] = {
		{"healthy", {}, heal, 1, 0},
		{"healthy, nobody chosen", {}, heal, 0, 0},
		{"hurt", {{"healthCurrent", 300}}, heal, 1, 2},
		{"the other one is hurt", {{"healthCurrent", 300}}, heal, 2, 0},
		{"can't be healed", {{"healthCurrent", 300}, {"unCure", 1}}, heal, 1, 0},
		{"it goes to who can be healed", {{"healthCurrent", 300}, {"unCure", 1}, {"healthCurrent", 600, 2}}, heal, 0, 1},
		{"full", {}, fill, 1, 0},
		{"has cast", {{"manaCurrent", 0}}, fill, 1, 1},
		{"gains none", {{"manaCurrent", 0}, {"unMana", 1}}, fill, 1, 0},
		{"lives", {}, revive, 1, 0},
		{"has fallen", {{"healthCurrent", 0}}, revive, 1, 1},
		{"has fallen", {{"healthCurrent", 0}}, heal, 1, 0},
		{"has fallen", {{"manaCurrent", 0}, {"healthCurrent", 0}}, fill, 1, 0},
		{"all are healthy", {}, healAll, 1, 0},
		{"one of them is hurt", {{"healthCurrent", 700}}, healAll, 1, 2},
		{"one of them can't be healed", {{"healthCurrent", 700}, {"unCure", 1}}, healAll, 1, 0},
	};
	for (const auto &c : cases) {
		Field field(effects);
		for (const Change &change : c.before)
			field.set("attacker", change.hero, change.attribute, change.value);
		int uses = 0;
		for (int i = 0; i < 3; i++) {
			std::string before = field.health();
			int64_t mana = field.battle->heroes()[0].mana();
			bool isTaken = field.use(c.thing, c.target);
			// Taken has to mean that something changed, refused that nothing did. Looking at the
			// mana of hero 1 is enough, since fill is aimed only at him.
			EXPECT_EQ(isTaken, field.health() != before || field.battle->heroes()[0].mana() != mana) << c.who;
			EXPECT_NE(isTaken, field.roots.front()["actParam"]["refused"].toBool()) << c.who;
			uses += isTaken;
		}
		EXPECT_EQ(uses, c.uses) << c.who << ", thing " << c.thing;
		EXPECT_EQ(field.battle->stats().items.contains(c.thing), uses > 0) << c.who;
	}

	Field ghost(effects, R"({"7": {"ghost": 2}})");
	// The buff must be on him before his health reaches 0, or he would simply fall. As a ghost he
	// can be neither healed, filled nor revived, and hero 2 is whole, so heal all helps nobody
	// either.
	ghost.lay(7, 1);
	ghost.set("attacker", 1, "manaCurrent", 0);
	ghost.set("attacker", 1, "healthCurrent", 0);
	for (int thing : {heal, fill, revive, healAll})
		EXPECT_FALSE(ghost.use(thing, 1)) << thing;

	Field taunted(effects);
	// A single blow at enemy 1 would land on enemy 2, who taunts, and is refused; aimed at enemy 2
	// it takes 100. The thing that strikes all is not held up by the taunt and takes 100 from
	// each, which leaves enemy 2 with 800.
	taunted.set("defender", 2, "tauntStatus", 1);
	EXPECT_FALSE(taunted.use(strike, 1, true)) << "the other one would take it";
	EXPECT_TRUE(taunted.use(strike, 2, true));
	EXPECT_TRUE(taunted.use(strikeAll, 1, true));
	EXPECT_EQ(taunted.health(), "1000 1000 | 900 800 900");
}

TEST(BattleRules, WhoFallsAtARoundsEndHasAllRoundsOfHisGhostBeforeHim)
{
	Field field("{}", R"({"7": {"ghost": 2},
		"8": {"on": "roundEnd", "target": {"side": "self"}, "effects": [{"type": "HP_PER_CHANGE", "value": -10000}]}})");
	field.lay(7, 1);
	field.lay(8, 1);
	// Buff 8 takes all his health at the end of the first round, and that round doesn't count
	// against the ghost's 2: he is still there after the second match and dead after the third.
	for (bool isDead : {false, false, true}) {
		ASSERT_TRUE(field.match());
		EXPECT_EQ(field.battle->heroes()[0].dead, isDead);
	}
}

TEST(BattleRules, NobodyIsRevivedForARoundThatDoesNotCome)
{
	// The heroes have round 1, the enemies round 2, and as round 3 begins both heroes fall. With a
	// limit of 3 that round is the last, so the revival is refused; with 4 another one follows and
	// it is granted.
	for (bool isLast : {false, true}) {
		Field field(
			"{}",
			R"({"8": {"on": "roundBegin", "target": {"side": "self"}, "effects": [{"type": "HP_PER_CHANGE", "value": -10000}]}})",
			1, isLast ? 3 : 4); // both sides have theirs
		field.lay(8, 1);
		field.lay(8, 2);
		ASSERT_TRUE(field.match());
		ASSERT_EQ(field.battle->phase(), Battle::Phase::fallen);
		// Has to be looked up before REBIRTH is sent, since that replaces roots.
		EXPECT_EQ(field.find(ActionEnum::REBIRTH_CHECK)["isLastRound"].toBool(), isLast);
		EXPECT_EQ(field.operate(OpType::REBIRTH), !isLast);
	}
}
