/*
 * Makes random input for the battle code from a seed: tables() gives the rule tables, battle() a
 * record to start from, and operation() one step of play, which may well be senseless. The parts
 * are tied together by id ranges alone, so a count changed in tables() has to be followed in
 * effect(), unit() and battle(). Some ranges reach past the existing rows, so missing ids are met
 * too. Draws share one generator, and adding or moving one changes what a seed gives after it.
 */
#pragma once

#include "battle/BattleUnit.h"
#include "battle/NRand.h"

using battle::Attribute, battle::OpType, engine::Value;

// Rows and teams by chance, so that every effect meets every other.
struct BattleChance {
	battle::NRand rand;
	explicit BattleChance(int seed) : rand(static_cast<uint64_t>(seed)) {}
	// Both ends are included, which word() relies on when it draws up to the last index.
	int from(int low, int high) { return rand.RandomInt(low, high); }
	bool one(int in) { return from(1, in) == 1; }
	// A word that is listed twice comes twice as often. The list mustn't be empty.
	const char *word(std::initializer_list<const char *> words) { return words.begin()[from(0, int(words.size()) - 1)]; }

	Value effect()
	{
		Value row = Value::table(
			{{"type",
			  word({"CURE",          "ATTR_ADD",      "DAMAGE",          "DAMAGE",         "DAMAGE",        "HP_PER_CHANGE",
					"INCREASE_MANA", "DECREASE_MANA", "ADD_BUFF",        "ADD_BUFF",       "ADD_BUFF",      "DISPERSE",
					"REVIVAL",       "CHASE_DAMAGE",  "SPATTER",         "BOARD_RESET",    "BOARD_CHANGE",  "GEM_KIND",
					"FOLLOWER",      "REINCARNATION", "POSITION_CHANGE", "CD_RESET",       "DIRECT_DAMAGE", "DIRECT_CURE",
					"DIRECT_MANA",   "HP_TO_DAMAGE",  "MANA_TO_DAMAGE",  "DAMAGE_TO_CURE", "STEAL_BUFF"})},
			 {"value", from(-500, 20000)},
			 {"of", word({"attack", "attack", "attack", "defense", "healthMax", "targetHealthMax", "targetHealthLost"})},
			 {"count", from(1, 4)},
			 {"life", from(0, 3)},
			 {"rate", from(3000, 10000)},
			 {"when", word({"always", "always", "always", "targetHealthBelow", "targetHasDebuff", "selfHealthBelow"})},
			 {"whenValue", from(1000, 9000)},
			 {"good", one(2)},
			 {"attribute", Attribute::key(from(0, Attribute::COUNT - 1))}});
		std::string_view type = row["type"].text();
		// What an id refers to depends on the type: up to 40 for the buffs of tables(), up to 3
		// for followers and forms. A GEM_KIND of 1 has no row, as only 2 and 3 are made there.
		row.set("id", type == "BOARD_CHANGE" ? from(1, 5)
					  : type == "GEM_KIND"   ? from(1, 3)
					  : type == "ADD_BUFF"   ? from(1, 40)
											 : from(1, 3));
		if (type == "BOARD_CHANGE")
			row.set("value", from(0, 5));
		if (type == "HP_PER_CHANGE" || type == "ATTR_ADD")
			row.set("value", from(-4000, 4000));
		return row;
	}
	Value effects()
	{
		Value list = Value::list();
		for (int i = from(1, 3); i > 0; i--)
			list.push(effect());
		return list;
	}
	Value target()
	{
		return Value::table({{"side", word({"enemy", "enemy", "enemy", "own", "own", "self", "cause", "board"})},
							 {"pick", word({"selected", "all", "random", "front", "lowestHealth", "highestHealth",
											"highestAttack", "fullestMana", "around", "fallen"})},
							 {"count", from(1, 3)}});
	}
	// Pairs of an effect's id and a number of 1 or 2. With most at 60, the number of effect rows,
	// the id always has a row.
	Value effectList(int most)
	{
		Value list = Value::list();
		for (int i = from(1, 2); i > 0; i--)
			list.push(Value::list({from(1, most), from(1, 2)}));
		return list;
	}
	Value tables()
	{
		Value row;
		Value effectRows, active, buffs, passives, followers, forms, items, kinds, fields;
		for (int id = 1; id <= 60; id++)
			effectRows.set(id, Value::table({{"target", target()}, {"effects", effects()}}));
		// Ids 1 to 10 are normal attacks and cost no mana; of the others about half do. The forms
		// below and unit() choose their skills by this split.
		for (int id = 1; id <= 30; id++)
			active.set(id, Value::table({{"isNormalAttack", id <= 10},
										 {"needMana", id <= 10 || one(2) ? 0 : from(1, 1000)},
										 {"cd", from(0, 3)},
										 {"skillEffect", effectList(60)}}));
		for (int id = 1; id <= 40; id++) {
			Value attributes = Value::table();
			// Up to three draws, but fewer attributes may come of them, as a key drawn twice is
			// set twice and the current values are left out.
			for (int i = from(0, 3); i > 0; i--) {
				int key = from(0, Attribute::COUNT - 1);
				// Keys from TAUNT_STATUS on are switches and get 1; the others get a change of up
				// to 3000 either way.
				bool state = key >= Attribute::TAUNT_STATUS, current = key == Attribute::HEALTH_CURRENT ||
																	   key == Attribute::MANA_CURRENT ||
																	   key == Attribute::FACTION || key == Attribute::SHIELD;
				if (!current)
					attributes.set(Attribute::key(key), state ? 1 : from(-3000, 3000));
			}
			row = Value::table({{"attributes", attributes},
								{"life", from(1, 4)},
								{"lifeType", word({"ROUND_DECREASE", "ROUND_DECREASE", "PERMANENT", "TRIGGER_DECREASE"})},
								{"layers", from(1, 3)},
								{"group", from(0, 4)},
								{"debuff", one(2)},
								{"passive", one(5)},
								{"weakPoint", one(6) ? 5000 : 0},
								{"ghost", one(10) ? 2 : 0},
								{"rate", from(3000, 10000)},
								{"on", word({"never", "enter", "roundBegin", "roundEnd", "gemAttacked", "attacked", "attack",
											 "cast", "kill", "dead", "allyDead"})},
								{"target", target()},
								{"effects", effects()}});
			if (one(4))
				row.set("shield", Value::table({{"type", "CURE"}, {"value", from(1000, 20000)}}));
			buffs.set(id, row);
		}
		// Ids above 40 have no buff, so about half of the enemyBuffs lead nowhere.
		for (int id = 1; id <= 10; id++)
			passives.set(id, Value::table({{"buffs", Value::list({from(1, 40)})},
										   {"teamBuffs", Value::list({from(1, 40)})},
										   {"enemyBuffs", Value::list({from(1, 80)})}}));
		for (int id = 1; id <= 3; id++) {
			followers.set(id, Value::table({{"health", Value::table({{"type", "CURE"}, {"of", "healthMax"}, {"value", 1000}})},
											{"effect", from(0, 60)}}));
			forms.set(id, Value::table({{"skillID", from(11, 30)},
										{"life", from(0, 3)},
										{"attackPercent", from(-5000, 9000)},
										{"healthPercent", from(-5000, 9000)}}));
			items.set(id, Value::table({{"targetParam", from(0, 2)}, {"skillEffect", effectList(60)}}));
			fields.set(id, Value::table(
							   {{"type", from(1, 2)},
								{"skillEffect", Value::list({Value::list({from(2, 5), from(2, 5)}), from(1, 40), from(0, 5)})}}));
		}
		for (int kind = 2; kind <= 3; kind++)
			kinds.set(kind, Value::table({{"kind", kind},
										  {"movable", one(2)},
										  {"matchable", !one(3)},
										  {"hitPoints", from(0, 2)},
										  {"roundPoints", from(0, 4)},
										  {"boomEffect", effectList(60)},
										  {"destructEffect", effectList(60)}}));
		return Value::table({{"skill_effect", effectRows},
							 {"skill_active", active},
							 {"skill_buff", buffs},
							 {"skill_passive", passives},
							 {"skill_follower", followers},
							 {"skill_reincarnation", forms},
							 {"battle_item_skill", items},
							 {"gem_kind", kinds},
							 {"skill_field", fields}});
	}
	Value unit(int place, bool enemy)
	{
		// xMax is drawn from xMin upwards, so the span is never reversed: an xMin of 5 gives an
		// xMax of 5, 6 or 7.
		int xMin = from(1, 7);
		// A skill that isn't a normal attack comes first, then a normal attack. Passives go up to
		// 15 while tables() makes 10, so about a third of them are unknown.
		Value hero = Value::table({{"heroID", 100 + place},
								   {"faction", from(1, 5)},
								   {"attack", from(0, 500)},
								   {"defense", from(0, 500)},
								   {"healthMax", from(1, 8000)},
								   {"manaMax", from(1, 1500)},
								   {"manaInitPer", from(0, 10000)},
								   {"criticalRate", from(0, 5000)},
								   {"dodgeRate", from(0, 3000)},
								   {"reflexRate", one(4) ? 3000 : 0},
								   {"isNoDead", enemy && one(30)},
								   {"skillGroups", Value::list({Value::table({{"skillGroupID", from(11, 30)}}),
																Value::table({{"skillGroupID", from(1, 10)}})})},
								   {"skillPassive", Value::list({from(1, 15)})}});
		return Value::table(
			{{"hero", hero}, {"xMin", xMin}, {"xMax", from(xMin, 7)}, {"y", from(1, 20)}, {"unitDataType", enemy ? 3 : 2}});
	}
	Value team(bool enemy)
	{
		Value list = Value::list();
		// Counts down, so three units get the places 3, 2 and 1. The place makes the heroID, which
		// is thus unique within a team but not over the waves.
		for (int i = from(1, 5); i > 0; i--)
			list.push(unit(i, enemy));
		return list;
	}
	Value battle()
	{
		Value waves = Value::list(), items = Value::list();
		for (int i = from(1, 3); i > 0; i--)
			waves.push(team(true));
		// Items 71 to 73 use the item skills 1 to 3; operation() also asks for 70 and 74, which
		// nobody has.
		for (int id = 1; id <= 3; id++)
			items.push(Value::table({{"itemID", 70 + id}, {"num", from(1, 3)}, {"itemSkillID", id}}));
		Value weights = Value::table({{"rateKind", Value::list({Value::list({2, 300}), Value::list({3, 300})})},
									  {"kindCountLimit", Value::list({Value::list({2, 4})})}});
		Value gems = Value::list(); // some are none that anybody knows
		// Three battles in four name no gems. Otherwise a usual number is like 30100, and one in
		// twenty lies anywhere from -60000 to 1000059999, which still fits a 32-bit int.
		for (int i = one(4) ? from(1, 60) : 0; i > 0; i--)
			gems.push(from(1, 6) * 10000 + (one(20) ? from(-70000, 999'999'999) : 100));
		return Value::table({{"randSeed", from(1, 1'000'000)},
							 {"gemSpawnList", gems},
							 {"roundLimit", one(3) ? from(1, 60) : 0},
							 {"eliminateWeightCfg", weights},
							 {"fieldSkills", one(2) ? Value::list({from(1, 3)}) : Value::list()},
							 {"attacker", Value::table({{"teamConfig", Value::list({team(false)})}, {"itemInfos", items}})},
							 {"defender", Value::table({{"teamConfig", waves}})}});
	}
	Value reference()
	{
		return Value::table({{"battleSide", word({"attacker", "attacker", "defender", "x"})}, {"uniqueID", from(0, 6)}});
	}
	Value operation()
	{
		auto cell = [&] { return Value::table({{"row", from(0, 6)}, {"col", from(0, 8)}}); };
		int type = from(0, 15);
		Value param = Value::table({{"curGem", cell()},
									{"targetGem", cell()},
									{"caster", reference()},
									{"target", reference()},
									{"itemID", from(70, 74)}});
		if (type == OpType::FLEE || type == OpType::OVER || type == OpType::NEW_GAME)
			type = OpType::USE_SKILL; // they would end every battle early
		// Items aim by uniqueID and targetType instead of a side, and one in three gets an empty
		// target.
		if (type == OpType::USE_ITEM)
			param.set("target", one(3)
									? Value::table()
									: Value::table({{"uniqueID", from(0, 6)}, {"targetType", 1}, {"targetParam", from(1, 2)}}));
		// These two take other parameters altogether. The attribute key may be one past the last,
		// and buffID 0 and 41 have no row. Half of the values are multiples of 2 to the 58th: the
		// largest, about 2.9e18, fits an int64_t, but four of them added up would not.
		if (type == OpType::GM_PROP_CHANGE || type == OpType::GM_BUFF_CHANGE)
			param = Value::table({{"battleSide", word({"attacker", "defender"})},
								  {"index", from(0, 6)},
								  {"attrKey", Attribute::key(from(0, Attribute::COUNT))},
								  {"attrValue", one(2) ? from(-10, 5000) : int64_t(from(-10, 10)) << 58},
								  {"changeType", from(0, 4)},
								  {"buffID", from(0, 41)},
								  {"life", from(-1, 5)}});
		// One operation in twenty comes without any parameters.
		return Value::table({{"opType", type}, {"opParam", one(20) ? Value() : param}});
	}
};
