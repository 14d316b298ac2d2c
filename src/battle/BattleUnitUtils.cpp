/*
 * Turns configuration rows and what is known of a player's heroes into the records a battle starts
 * from. Strength comes first: base values grow with the level and are multiplied by one share in
 * ten-thousandths, and a hero's power uses the same sum. Single units are then gathered into a
 * side, and makeStage or makeVersus set that side against enemies. Lists count from 1. A copied
 * Value still writes into the same table, so makeStage and makeVersus clone the sides they are
 * given before changing them.
 */
#include "battle/BattleUnitUtils.h"

#include "battle/BattleUnit.h"

using engine::Value;

namespace battle {

int BattleUnitUtils::breakShare(int breakLv)
{
	return 500 * breakLv;
}
int BattleUnitUtils::talentShare(int talentLv)
{
	return 300 * talentLv;
}
int BattleUnitUtils::familyShare(int members)
{
	// The hero itself is among the members, so 0 and 1 both add nothing and 3 add 400.
	return 200 * std::max(0, members - 1);
}
int BattleUnitUtils::skillShare(int level)
{
	return 10000 + 1000 * (std::clamp(level, 1, 100) - 1);
}

BattleUnitUtils::Strength BattleUnitUtils::strengthOf(const Value &row, const HeroState &hero, int familyMembers)
{
	auto sound = [](int level) { return std::clamp(level, 0, 1000); }; // whatever a server tells
	// The parts add up instead of multiplying: quality 3 on a row of quality 1 with breakLv 2 and
	// nothing else comes to 10000 + 1600 + 1000 = 12600. A quality below the row's takes nothing
	// away.
	int64_t share = 10000 + 800 * std::max(0, sound(hero.quality) - row["quality"].toInt(1)) + breakShare(sound(hero.breakLv)) +
					talentShare(sound(hero.talentLv)) + 100 * sound(hero.positionLv) + familyShare(familyMembers);
	// Level 1 is the bare base. The growth loses its fraction before the share is applied, and the
	// result again: base 100, growth 2.5, level 5 and share 12600 give (100 + 10) x 12600 / 10000
	// = 138.
	auto grown = [&](const char *base, const char *grow) {
		return (row[base].toWhole() + static_cast<int64_t>(row[grow].toReal() * (sound(hero.level) - 1))) * share / 10000;
	};
	return {grown("attack", "attackGrow"), grown("defense", "defenseGrow"), grown("healthMax", "healthGrow")};
}

// Groups are named by their group id and level, or by the row's own id.
Value BattleUnitUtils::skillGroups(const Value &groups, int level) const
{
	Value list = Value::list();
	auto add = [&](int id) {
		// A row's own id wins and is taken whatever its level; only otherwise is the id looked for
		// as activeID.
		int found = tables_["skill_active"].has(id) ? id : 0;
		// Picks the highest level that isn't above the wanted one: of levels 1, 3 and 5, a wanted
		// 4 finds 3. A wanted level below 1 is taken as 1, and an id without a match adds nothing.
		if (!found)
			for (auto [rowID, skill] : tables_["skill_active"].entries())
				if (skill["activeID"].toInt() == id && skill["level"].toInt(1) <= std::max(1, level) &&
					(!found || skill["level"].toInt(1) > row("skill_active", found)["level"].toInt(1)))
					found = rowID.toInt();
		if (found)
			list.push(Value::table({{"skillGroupID", found}}));
	};
	if (groups.isNumber())
		add(groups.toInt());
	for (const Value &id : groups.items())
		add(id.toInt());
	return list;
}

// Looks up the hero's row, works out strength and skills from it, then adds the troop's attributes
// on top. Empty when hero_template has no such hero, which makewarPartyPackaging uses to leave him
// out.
Value BattleUnitUtils::createCombatUnit(const Value &unitData, const Value &troop, const Value &family) const
{
	int heroID = unitData["unitID"].toInt(unitData["heroID"].toInt());
	const Value &cfg = row("hero_template", heroID);
	if (!cfg)
		return {};
	int level = std::max(1, unitData["level"].toInt(cfg["level"].toInt(1)));
	int quality = unitData["quality"].toInt(cfg["quality"].toInt(1));
	HeroState state{.heroID = heroID,
					.level = level,
					.quality = quality,
					.breakLv = unitData["breakLv"].toInt(),
					.talentLv = unitData["talentLv"].toInt(),
					.positionLv = unitData["positionLv"].toInt()};
	Strength strength = strengthOf(cfg, state, family["num"].toInt());
	int skillLevel = unitData["skillLevel"].toInt(unitData["skillLv"].toInt(1));
	Value groups = skillGroups(cfg["skillActive"], skillLevel);
	for (const Value &normal : skillGroups(cfg["skillNormal"], 1).items())
		groups.push(normal);
	Value hero = Value::table({{"heroID", heroID},
							   {"level", level},
							   {"quality", quality},
							   {"star", unitData["breakLv"].toInt()},
							   {"skillLevel", skillLevel},
							   {"talentLv", state.talentLv},
							   {"familyNum", family["num"].toInt()},
							   {"faction", cfg["faction"].toInt()},
							   {"attack", strength.attack},
							   {"defense", strength.defense},
							   {"healthMax", strength.health},
							   {"criticalRate", cfg["criticalRate"].toInt()},
							   {"manaMax", cfg["manaMax"].toInt(1000)},
							   {"manaInitPer", cfg["manaInitPer"].toInt()},
							   {"skillGroups", groups},
							   {"skillPassive", cfg["skillPassive"] ? cfg["skillPassive"].clone() : Value::list()}});
	// the troop beside the hero: [[AttributeTypeEnum or an attribute's own key, value]]
	static constexpr int ofTroops[] = {Attribute::ATTACK_PERCENT, Attribute::DEFENSE_PERCENT, Attribute::HEALTH_PERCENT,
									   Attribute::CRITICAL_RATE,  Attribute::MANA_SPEED,      Attribute::CURED_PERCENT};
	for (const Value &add : troopLevel(troop["troopsID"].toInt(), troop["level"].toInt(1))["upAttribute"].items()) {
		int number = add.at(1).toInt();
		// A text is the attribute's key itself, a number from 1 to 6 picks from ofTroops (1 is
		// ATTACK_PERCENT), and anything else gives an empty key and is passed over.
		std::string key = add.at(1).isText()           ? add.at(1).toText()
						  : number >= 1 && number <= 6 ? Attribute::key(ofTroops[number - 1])
													   : "";
		if (!key.empty())
			hero.set(key, hero[key].toWhole() + add.at(2).toWhole());
	}
	const Value &worn = row("decorate", unitData["skinID"].toInt());
	return Value::table({{"hero", hero},
						 {"posID", unitData["posID"].toInt(1)},
						 {"avatarID", (worn["heroID"] == heroID ? worn : cfg)["avatar"].toInt()},
						 {"unitDataType", int(UnitDataType::Hero)}});
}

Value BattleUnitUtils::createMonster(int id, int strength) const
{
	// boss_state goes first: an id found in both tables makes a boss, and unitDataType follows
	// from the same choice.
	const Value &boss = row("boss_state", id), &cfg = boss ? boss : row("monster_state", id);
	if (!cfg)
		return {};
	auto scaled = [&](const char *key) { return cfg[key].toWhole() * strength / 10000; };
	Value hero = Value::table({{"heroID", id},
							   {"level", cfg["level"].toInt(1)},
							   {"faction", cfg["faction"].toInt()},
							   {"isNoDead", cfg["undead"].toInt() != 0},
							   {"segments", cfg["segments"].toInt(1)},
							   {"attack", scaled("attack")},
							   {"defense", scaled("defense")},
							   {"healthMax", scaled("healthMax")},
							   {"criticalRate", cfg["criticalRate"].toInt()},
							   {"manaMax", cfg["manaMax"].toInt(1000)},
							   {"manaInitPer", cfg["manaInitPer"].toInt()},
							   {"skillGroups", skillGroups(cfg["skillActive"], 1)},
							   {"skillPassive", cfg["skillPassive"] ? cfg["skillPassive"].clone() : Value::list()}});
	return Value::table({{"hero", hero},
						 {"heroID", id},
						 {"avatarID", cfg["avatarID"].toInt()},
						 {"unitDataType", boss ? int(UnitDataType::Boss) : int(UnitDataType::Monster)}});
}

Value BattleUnitUtils::makewarPartyPackaging(const Value &party) const
{
	Value families = BattleCfgUtils::make_familyInfoMap_from_heroInfos(party["heroInfos"], tables_["hero_template"]);
	std::vector<Value> units;
	for (const Value &info : party["heroInfos"].items()) {
		Value troop;
		// Troops belong to a hero by posID. Without a match the troop stays empty; with several
		// the last one counts.
		for (const Value &other : party["troopInfos"].items())
			if (other["posID"].toInt() == info["posID"].toInt())
				troop = other;
		if (Value unit = createCombatUnit(info, troop, families[info["heroID"].toInt()]))
			units.push_back(unit);
	}
	std::stable_sort(units.begin(), units.end(),
					 [](const Value &a, const Value &b) { return a["posID"].toInt() < b["posID"].toInt(); });
	Value items = Value::list();
	for (const Value &item : party["itemInfos"].items())
		items.push(Value::table({{"itemID", item["itemID"].toInt()}, {"num", item["num"].toInt(item["count"].toInt(1))}}));
	return Value::table({{"teamConfig", Value::list({Value(units)})},
						 {"troopInfos", party["troopInfos"] ? party["troopInfos"].clone() : Value::list()},
						 {"itemInfos", items}});
}

// Each unit takes so much more or less of every blow.
static void correctBlows(const Value &teams, const Value &correction)
{
	if (!correction)
		return;
	for (const Value &team : teams.items())
		for (const Value &unit : team.items()) {
			Value hero = unit["hero"];
			// 10000 is neutral: 12000 adds 2000 to hurtPercent, 8000 takes 2000 off.
			hero.set("hurtPercent", hero["hurtPercent"].toWhole() + correction.toWhole() - 10000);
		}
}

Value BattleUnitUtils::makeStage(int sectionID, const Value &forceParty, int64_t randSeed, bool male, const Value &setting) const
{
	const Value &section = row("battle_section", sectionID);
	if (!section)
		return {};
	int strength = setting["strength"].toInt(section["strength"].toInt(10000));
	Value waves = Value::list(), fieldIDs = Value::list();
	for (const Value &wave : section["waves"].items()) {
		Value team = Value::list();
		// A monster without a row is left out, and those behind it move up, which matters for
		// leftHp below.
		for (const Value &place : wave["monsters"].items())
			if (Value unit = createMonster(place["id"].toInt(), strength)) {
				for (const char *key : {"xMin", "xMax", "y"})
					unit.set(key, place[key].toInt(1));
				if (const Value &mana = place["manaInitPer"])
					Value(unit["hero"]).set("manaInitPer", mana);
				team.push(unit);
			}
		waves.push(team);
		// Must follow the push: the size is then this wave's number from 1, which picks its entry
		// of the setting's fieldIDs before the wave's own is used.
		fieldIDs.push(setting["fieldIDs"].at(waves.size()).toInt(wave["fieldID"].toInt()));
	}
	size_t place = 0;
	// Goes by order among the enemies actually made, from 1; surplus entries find no hero and are
	// ignored.
	for (const Value &left : setting["leftHp"].items()) // of the last wave
		if (Value hero = waves.at(waves.size()).at(++place)["hero"])
			hero.set("healthCurrent", left);
	Value attacker = forceParty.clone();
	// Crosswise: what heroes deal is corrected on the enemies who take it, and what enemies deal
	// on the attacker's units.
	correctBlows(waves, setting["heroCorrection"]);
	correctBlows(attacker["teamConfig"], setting["titanCorrection"]);
	const Value &weights = row("elim_weight", setting["elimWeightID"].toInt(section["elimWeightID"].toInt()));
	const Value &spawn = row("gem_spawn", weights["spawnListID"].toInt());
	return Value::table({{"sectionID", sectionID},
						 {"randSeed", randSeed},
						 {"formulaBattleType", 1},
						 {"roundLimit", setting["roundLimit"].toInt(section["roundLimit"].toInt())},
						 {"fieldIDs", fieldIDs},
						 {"eliminateWeightCfg", weights ? weights.clone() : Value()},
						 {"gemSpawnList", spawn ? spawn[male ? "male" : "female"].clone() : Value()},
						 {"attacker", attacker},
						 {"defender", Value::table({{"teamConfig", waves}})}});
}

Value BattleUnitUtils::makeVersus(const Value &forceParty, const Value &defenderForceParty, int64_t randSeed,
								  const Value &setting) const
{
	static constexpr int places[][3] = {{1, 2, 1}, {6, 7, 1}, {4, 4, 1}, {3, 3, 10}, {5, 5, 10}}; // xMin, xMax, y
	std::vector<Value> defenders;
	for (const Value &unit : defenderForceParty["teamConfig"].at(1).items()) {
		const int *at = places[defenders.size() % 5];
		Value &placed = defenders.emplace_back(unit.clone());
		placed.set("xMin", at[0]);
		placed.set("xMax", at[1]);
		placed.set("y", at[2]);
	}
	// Five defenders given as 1 to 5 have xMin 1, 6, 4, 3, 5 and so end up in the order 1, 4, 3,
	// 5, 2.
	std::stable_sort(defenders.begin(), defenders.end(), // as they stand: whose numbers follow each other are neighbours
					 [](const Value &a, const Value &b) { return a["xMin"].toInt() < b["xMin"].toInt(); });
	Value record = Value::table({{"randSeed", randSeed},
								 {"formulaBattleType", 2},
								 {"attacker", forceParty.clone()},
								 {"defender", Value::table({{"teamConfig", Value::list({Value(defenders)})}})}});
	for (const char *key : {"fieldIDs", "roundLimit", "cdCounterInit"})
		record.set(key, setting[key].clone());
	record.set("eliminateWeightCfg", row("elim_weight", setting["elimWeightID"].toInt()).clone());
	return record;
}

int BattleUnitUtils::calculateTroopAddPower(int troopsID, int level) const
{
	return troopLevel(troopsID, level)["power"].toInt();
}

int BattleUnitUtils::powerOf(const Value &unit) const
{
	const Value &hero = unit["hero"];
	// Strength is used here only for its formula: attack 100, defense 50 and healthMax 1000 give
	// 200 + 50 + 100 = 350.
	return Strength{hero["attack"].toWhole(), hero["defense"].toWhole(), hero["healthMax"].toWhole()}.power();
}

int BattleUnitUtils::powerOf(const HeroState &hero) const
{
	const Value &cfg = row("hero_template", hero.heroID);
	return cfg ? strengthOf(cfg, hero, 1).power() : 0;
}

int BattleUnitUtils::powerOfTeam(const Value &team) const
{
	int sum = 0;
	for (const Value &unit : team.items())
		sum += powerOf(unit);
	return sum;
}

void BattleUnitUtils::ceilUnitAttributeValue(const Value &teams) const
{
	for (const Value &team : teams.items())
		for (const Value &unit : team.items())
			for (auto [key, value] : unit["hero"].entries())
				if (value.kind() == Value::Kind::real) {
					// Whole numbers and texts are left as they are. The key exists already, so the
					// loop only sees its value replaced, 2.1 by 3.
					Value hero = unit["hero"];
					hero.set(key, static_cast<int64_t>(std::ceil(value.toReal())));
				}
}

std::pair<bool, bool> BattleCfgUtils::checkIsSceneChangeForWave(const Value &fieldIDs)
{
	// Comparing with the first is enough: 3, 3, 5 gives {true, false}. An empty list has no change
	// and gives {false, true}.
	bool changes = false;
	for (const Value &id : fieldIDs.items())
		changes = changes || id != fieldIDs.at(1);
	return {changes, !changes};
}

Value BattleCfgUtils::make_familyInfoMap_from_heroInfos(const Value &heroInfos, const Value &heroTemplates)
{
	// Heroes without a family gather under 0 here, and the second pass skips them. It must come
	// after the first, as the counts are only then complete.
	std::map<int, int> members;
	for (const Value &info : heroInfos.items())
		members[heroTemplates[info["heroID"].toInt()]["familyID"].toInt()]++;
	Value map = Value::table();
	for (const Value &info : heroInfos.items())
		if (int family = heroTemplates[info["heroID"].toInt()]["familyID"].toInt())
			map.set(info["heroID"].toInt(), Value::table({{"familyID", family}, {"num", members[family]}}));
	return map;
}

Value BattleCfgUtils::getShowSkillGroup(const Value &skillGroups, int64_t mana)
{
	// The first that is ready wins. One that costs mana needs only the mana, whatever its
	// cooldown; one that costs none must have its cooldown at 0 or below.
	for (const Value &group : skillGroups.items())
		if (!group["isNormalAttack"].toBool() && group["needMana"].toWhole() <= mana &&
			(group["needMana"].toWhole() > 0 || group["cdCounter"].toInt() <= 0))
			return group;
	for (const Value &group : skillGroups.items())
		if (group["isNormalAttack"].toBool())
			return group;
	return skillGroups.at(1);
}

} // namespace battle
