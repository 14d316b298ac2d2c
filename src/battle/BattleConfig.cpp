/*
 * Turns the raw config tables into typed rows by id and can list what is wrong in them. The
 * constructor goes through the tables one by one; for most of them a Reader fetches the fields,
 * supplies defaults and notes names it doesn't know instead of failing. problems() later adds the
 * references between tables that lead nowhere, which can be checked only once everything is
 * loaded. Bad data therefore never stops the loading.
 */
#include "battle/BattleConfig.h"

#include <initializer_list>

#include "battle/BattleEnums.h"

using engine::Value;

namespace battle {

namespace {

// Reads the fields of one row and notes the names it doesn't know.
class Reader {
public:
	// Keeps references to the row and to the list of complaints, so a Reader must not outlive
	// either.
	Reader(const Value &row, std::string where, std::vector<std::string> &unknown)
		: row_(row), where_(std::move(where)), unknown_(unknown)
	{
	}
	// The path grows with each step, so a complaint from inside a shield reads like "skill_buff
	// 12.shield.of: nobody knows ...".
	Reader of(const char *field) const { return {row_[field], where_ + "." + field, unknown_}; }
	explicit operator bool() const { return row_.isTable(); }
	int number(const char *field, int fallback = 0) const
	{
		// Flags may be written as true and false or as numbers; both come out as a number.
		return row_[field].isBool() ? row_[field].toBool() : row_[field].toInt(fallback);
	}
	// A name becomes its place in the list, counted from 0: "own" among the sides gives 1. The
	// order of each list must therefore match the numbers of its enum, and a new name belongs at
	// the end. Numbers pass unchecked; an unknown name is noted and gives the fallback.
	int name(const char *field, std::initializer_list<std::string_view> names, int fallback = 0) const
	{
		const Value &value = row_[field];
		if (!value.isText())
			return value.toInt(fallback);
		int found = 0;
		for (std::string_view known : names) {
			if (known == value.text())
				return found;
			found++;
		}
		complain(field, value);
		return fallback;
	}
	int attribute(const Value &key) const
	{
		// COUNT is the answer for an unknown key, and attributes() below drops such entries.
		int found = BattleUnitAttributeEnum::fromKey(key.text());
		if (found == BattleUnitAttributeEnum::COUNT)
			complain("attribute", key);
		return found;
	}
	std::vector<std::pair<int, int>> attributes(const char *field) const
	{
		std::vector<std::pair<int, int>> list;
		for (auto [key, value] : row_[field].entries())
			if (int known = attribute(key); known < BattleUnitAttributeEnum::COUNT)
				list.emplace_back(known, value.toInt());
		return list;
	}
	std::vector<int> numbers(const char *field) const
	{
		std::vector<int> list;
		for (const Value &item : row_[field].items())
			list.push_back(item.toInt());
		return list;
	}
	SkillEffectList effectList(const char *field) const
	{
		SkillEffectList list;
		// An item is an id or a pair of id and times, and pairs count from 1: [[501, 3], 502]
		// gives 501 three times and 502 once. Times below 1 become 1.
		for (const Value &item : row_[field].items())
			if (item.isList())
				list.emplace_back(item.at(1).toInt(), std::max(1, item.at(2).toInt(1)));
			else
				list.emplace_back(item.toInt(), 1);
		return list;
	}
	EffectRow effect() const
	{
		EffectRow effect;
		const Value &type = row_["type"];
		effect.type = type.isText() ? EffectTypeEnum::fromName(type.text()) : type.toInt();
		// An effect that isn't there, such as the shield of a buff without one, gives type 0 in
		// silence. Only a type that is written but not known is noted.
		if (!effect.type && row_.isTable() && type)
			complain("type", type);
		effect.value = number("value");
		effect.of = name(
			"of", {"attack", "defense", "healthMax", "targetHealthMax", "targetHealthCurrent", "targetHealthLost", "damageDone"});
		effect.add = number("add");
		effect.rate = number("rate", 10000);
		effect.id = number("id");
		effect.count = number("count", 1);
		effect.life = number("life");
		effect.when = name(
			"when", {"always", "targetHealthBelow", "targetHealthAbove", "targetHasDebuff", "selfHealthBelow", "targetFaction"});
		effect.whenValue = number("whenValue");
		effect.good = number("good");
		if (row_.has("attribute"))
			effect.attribute = attribute(row_["attribute"]);
		return effect;
	}
	std::vector<EffectRow> effects(const char *field) const
	{
		std::vector<EffectRow> list;
		// The path has no place in the list, so complaints from any effect of one row look alike.
		for (const Value &item : row_[field].items())
			list.push_back(Reader(item, where_ + "." + field, unknown_).effect());
		return list;
	}
	TargetRow target() const
	{
		TargetRow target;
		// The fallback is the first name of each list, so a row without a target aims at one
		// selected enemy.
		target.side = name("side", {"enemy", "own", "self", "cause", "board"});
		target.pick = name("pick", {"selected", "all", "random", "front", "lowestHealth", "highestHealth", "highestAttack",
									"fullestMana", "around", "fallen"});
		target.count = number("count", 1);
		target.faction = number("faction");
		return target;
	}
	BuffRow buff(int id) const
	{
		BuffRow buff;
		buff.id = id;
		buff.showType = number("showType");
		buff.group = number("group");
		buff.debuff = number("debuff");
		buff.passive = number("passive");
		// At least 1, because addBuff renews an old layer once this many lie there. With 0 it
		// would look for one to renew on a unit that has none.
		buff.layers = std::max(1, number("layers", 1));
		buff.life = number("life", 1);
		// Passive buffs are permanent unless the row says otherwise, so passive must be read
		// before this.
		buff.lifeType = name("lifeType", {"", "ROUND_DECREASE", "PERMANENT", "TRIGGER_DECREASE"},
							 buff.passive ? BuffLifeType::PERMANENT : BuffLifeType::ROUND_DECREASE);
		buff.attributes = attributes("attributes");
		buff.weakPoint = number("weakPoint");
		buff.ghost = number("ghost");
		// Battle::trigger compares this number with the event, so the order here must stay that of
		// the BuffRow events: "never" is 0 and "dead" is 9.
		buff.on = name("on", {"never", "enter", "roundBegin", "roundEnd", "gemAttacked", "attacked", "attack", "cast", "kill",
							  "dead", "allyDead", "segmentLost"});
		buff.rate = number("rate", 10000);
		buff.target = of("target").target();
		buff.effects = effects("effects");
		// Without a shield in the row value and add are 0, which addBuff takes as no shield.
		buff.shield = of("shield").effect();
		return buff;
	}

private:
	void complain(const char *field, const Value &value) const
	{
		unknown_.push_back(where_ + "." + field + ": nobody knows " + value.dump());
	}
	const Value &row_;
	std::string where_;
	std::vector<std::string> &unknown_;
};

} // namespace

BattleConfig::BattleConfig(const Value &tables)
{
	auto each = [&](const char *table, const char *idField, auto &&read) {
		for (auto [key, row] : tables[table].entries()) {
			// The id comes from the table's own id field, else from "ID", else from the key: a row
			// under key "12" with neither gets 12. When two rows share an id, the later one
			// replaces the earlier.
			int id = row[idField].toInt(row["ID"].toInt(key.toInt()));
			read(id, Reader(row, std::string(table) + " " + std::to_string(id), unknown_));
		}
	};
	each("skill_active", "ID", [&](int id, const Reader &row) {
		// The values are filled in by position, here and in the rows below, so their order must
		// follow the fields of each struct.
		skillActive_[id] = {id,
							row.number("activeID"),
							row.number("level", 1),
							bool(row.number("isNormalAttack")),
							row.number("needMana"),
							row.number("cd"),
							row.effectList("skillEffect")};
	});
	each("skill_effect", "ID",
		 [&](int id, const Reader &row) { skillEffect_[id] = {id, row.of("target").target(), row.effects("effects")}; });
	each("skill_buff", "ID", [&](int id, const Reader &row) { buff_[id] = row.buff(id); });
	each("skill_passive", "ID", [&](int id, const Reader &row) {
		skillPassive_[id] = {row.numbers("buffs"), row.numbers("teamBuffs"), row.numbers("enemyBuffs")};
	});
	each("skill_follower", "ID",
		 [&](int id, const Reader &row) { follower_[id] = {id, row.of("health").effect(), row.number("effect")}; });
	each("skill_reincarnation", "ID", [&](int id, const Reader &row) {
		reincarnation_[id] = {id,
							  row.number("skillID"),
							  row.number("life"),
							  row.number("attackPercent"),
							  row.number("defensePercent"),
							  row.number("healthPercent")};
	});
	each("battle_item_skill", "ID", [&](int id, const Reader &row) {
		itemSkill_[id] = {row.number("targetType"), row.number("targetParam"), row.effectList("skillEffect")};
	});
	each("gem_kind", "kind", [&](int kind, const Reader &row) {
		gemKind_[kind] = {row.effectList("boomEffect"), row.effectList("destructEffect"), row.number("ofFoes")};
	});
	// The raw rows are kept beside the parsed ones, as copies, so that they don't hang on the
	// tables passed in.
	for (auto [key, row] : tables["gem_kind"].entries())
		gemKindCfgs_.set(row["kind"].toInt(key.toInt()), row.clone());
	each("field_state", "ID", [&](int id, const Reader &row) { field_[id] = row.numbers("startSkill"); });
	for (auto [key, row] : tables["skill_field"].entries()) {
		FieldSkillRow field{row["ID"].toInt(key.toInt()), row["type"].toInt(FieldSkillType::ROUND_LOOP_SKILL)};
		// For example [[3, 2, 1], 700, 1] gives loopRounds 3, 2, 1, effect 700 and offset 1.
		for (const Value &rounds : row["skillEffect"].at(1).items()) // [[rounds by number of enemies], effect, offset]
			field.loopRounds.push_back(rounds.toInt());
		field.effect = row["skillEffect"].at(2).toInt();
		field.offset = row["skillEffect"].at(3).toInt();
		fieldSkill_[field.id] = field;
	}
	// Items whose parameter isn't a number are left out, and skillOfItem answers 0 for them.
	for (auto [key, row] : tables["item_base"].entries())
		if (row["parameter"].isNumber())
			item_[row["itemID"].toInt(key.toInt())] = row["parameter"].toInt();
	for (auto [key, row] : tables["battle_formula"].entries())
		formula_[row["ID"].toInt(key.toInt())] = engine::fromRecord<Formula>(row);
}

int BattleConfig::skillOfItem(int itemID) const
{
	const int *skill = find(item_, itemID);
	return skill ? *skill : 0;
}

const Formula &BattleConfig::formula(int formulaBattleType) const
{
	// Static, because a reference to it is returned. A battle type without a row of its own gets
	// these default values.
	static const Formula usual;
	const Formula *found = find(formula_, formulaBattleType);
	return found ? *found : usual;
}

std::vector<std::string> BattleConfig::problems() const
{
	// Starts with what the Reader noted during loading; the checks below add to this copy, so
	// calling it again gives the same list.
	std::vector<std::string> lines = unknown_;
	// Writes a line only when the target is absent, such as "skill_passive 30: no skill_buff 41".
	auto need = [&](bool there, const char *from, int id, const char *to, int other) {
		if (!there)
			lines.push_back(std::string(from) + " " + std::to_string(id) + ": no " + to + " " + std::to_string(other));
	};
	auto effectList = [&](const char *from, int id, const SkillEffectList &list) {
		for (auto [effect, times] : list)
			need(skillEffect(effect), from, id, "skill_effect", effect);
	};
	auto effects = [&](const char *from, int id, const std::vector<EffectRow> &list) {
		// What an effect's id points to depends on its type. Types not listed here have their id
		// left unchecked.
		for (const EffectRow &effect : list) {
			if (effect.type == EffectTypeEnum::ADD_BUFF)
				need(buff(effect.id), from, id, "skill_buff", effect.id);
			if (effect.type == EffectTypeEnum::FOLLOWER)
				need(follower(effect.id), from, id, "skill_follower", effect.id);
			if (effect.type == EffectTypeEnum::REINCARNATION)
				need(reincarnation(effect.id), from, id, "skill_reincarnation", effect.id);
			// Kind 1 is accepted without a row in gem_kind.
			if (effect.type == EffectTypeEnum::GEM_KIND && effect.id != 1)
				need(gemKind(effect.id), from, id, "gem_kind", effect.id);
		}
	};
	for (auto &[id, row] : skillActive_)
		effectList("skill_active", id, row.skillEffect);
	for (auto &[id, row] : skillEffect_)
		effects("skill_effect", id, row.effects);
	for (auto &[id, row] : buff_)
		effects("skill_buff", id, row.effects);
	for (auto &[id, row] : skillPassive_)
		for (auto *list : {&row.buffs, &row.teamBuffs, &row.enemyBuffs})
			for (int other : *list)
				need(buff(other), "skill_passive", id, "skill_buff", other);
	for (auto &[id, row] : itemSkill_)
		effectList("battle_item_skill", id, row.skillEffect);
	for (auto &[id, row] : gemKind_) {
		effectList("gem_kind", id, row.boomEffect);
		effectList("gem_kind", id, row.destructEffect);
		// 0 means that there is no such kind, so only other values need a row.
		need(!row.ofFoes || gemKind(row.ofFoes), "gem_kind", id, "gem_kind", row.ofFoes);
	}
	// The same field holds a buff for ATTRIBUTE and a skill effect for other types, so it has to
	// be looked up in the matching table.
	for (auto &[id, row] : fieldSkill_)
		if (row.type == FieldSkillType::ATTRIBUTE)
			need(buff(row.effect), "skill_field", id, "skill_buff", row.effect);
		else
			need(skillEffect(row.effect), "skill_field", id, "skill_effect", row.effect);
	for (auto &[id, skills] : field_)
		for (int skill : skills)
			need(fieldSkill(skill), "field_state", id, "skill_field", skill);
	// A follower may do without an effect, while a reincarnation below must always name an
	// existing skill.
	for (auto &[id, row] : follower_)
		if (row.effect)
			need(skillEffect(row.effect), "skill_follower", id, "skill_effect", row.effect);
	for (auto &[id, row] : reincarnation_)
		need(skillActive(row.skillID), "skill_reincarnation", id, "skill_active", row.skillID);
	// Sorted as text, which gathers the lines of one table but puts "skill_buff 10" before
	// "skill_buff 9".
	std::sort(lines.begin(), lines.end());
	return lines;
}

} // namespace battle
