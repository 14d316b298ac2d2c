#include "battle/BattleUnit.h"

#include "battle/Key.h"

using engine::Value;

namespace battle {

const char *sideName(int side)
{
	return side ? BattleSide::DEFENDER : BattleSide::ATTACKER;
}

int sideNumber(const Value &name)
{
	return name.text() == BattleSide::ATTACKER ? 0 : name.text() == BattleSide::DEFENDER ? 1 : -1;
}

int64_t limited(int attribute, int64_t value)
{
	switch (attribute) {
	case Attribute::HEALTH_MAX:
	case Attribute::MANA_MAX: return std::clamp<int64_t>(value, 1, 1'000'000'000'000);
	case Attribute::HEALTH_ADD: return std::clamp<int64_t>(value, -1'000'000'000'000, 1'000'000'000'000);
	case Attribute::HEALTH_CURRENT:
	case Attribute::MANA_CURRENT:
	case Attribute::SHIELD: return std::clamp<int64_t>(value, 0, 2'000'000'000'000'000);
	case Attribute::ATTACK:
	case Attribute::DEFENSE: return std::clamp<int64_t>(value, 0, 1'000'000'000);
	case Attribute::FACTION: return std::clamp<int64_t>(value, 0, 6);
	case Attribute::TAUNT_STATUS: return std::clamp<int64_t>(value, 0, 20);
	case Attribute::UN_SKILL:
	case Attribute::IN_CONFUSION:
	case Attribute::UN_ATK:
	case Attribute::UN_CURE:
	case Attribute::UN_MANA: return std::clamp<int64_t>(value, 0, 1000);
	case Attribute::ATTACK_ADD:
	case Attribute::DEFENSE_ADD: return std::clamp<int64_t>(value, -1'000'000'000, 1'000'000'000);
	default: return std::clamp<int64_t>(value, -1'000'000, 1'000'000); // shares
	}
}

Unit::Unit(const Value &config, const BattleConfig &rows, int side_, int uniqueID_)
	: side(side_), uniqueID(uniqueID_), index(uniqueID_)
{
	const Value &hero = config["hero"];
	heroID = hero["heroID"].toInt(config["heroID"].toInt());
	avatarID = config["avatarID"].toInt(hero["avatarID"].toInt());
	unitDataType = config["unitDataType"].toInt(side ? UnitDataType::Monster : UnitDataType::Hero);
	level = hero["level"].toInt(1);
	star = hero["star"].toInt();
	quality = hero["quality"].toInt();
	skillLevel = hero["skillLevel"].toInt(1);
	isNoDead = bool(hero["isNoDead"]);
	segments = std::clamp(hero["segments"].toInt(1), 1, 20);
	xMin = std::clamp(config["xMin"].toInt(uniqueID), 1, 7);
	xMax = std::clamp(config["xMax"].toInt(xMin), xMin, 7);
	y = config["y"].toInt(1);
	for (int key = 0; key < Attribute::COUNT; key++)
		attributes[key] = limited(key, hero[Attribute::key(key)].toWhole());
	if (!hero.has("faction"))
		attributes[Attribute::FACTION] = hero["factionType"].toInt();
	if (!hero.has("hitRate"))
		attributes[Attribute::HIT_RATE] = 10000;
	attributes[Attribute::HEALTH_CURRENT] =
		hero.has("healthCurrent") ? std::clamp<int64_t>(health(), 0, healthMax()) : healthMax();
	attributes[Attribute::MANA_MAX] = limited(Attribute::MANA_MAX, hero["manaMax"].toWhole(1000));
	int64_t manaInit =
		hero["manaInit"].toWhole() +
		(hero.has("manaInit") ? 0 : manaMax() * std::clamp<int64_t>(hero["manaInitPer"].toWhole(), 0, 10000) / 10000);
	attributes[Attribute::MANA_CURRENT] = std::clamp<int64_t>(hero["manaCurrent"].toWhole(manaInit), 0, manaMax());
	dead = health() == 0;
	for (const Value &group : hero["skillGroups"].items()) {
		const SkillActiveRow *row = rows.skillActive(group["skillGroupID"].toInt(group.toInt()));
		if (!row)
			continue;
		int cd = group["cd"].toInt(row->cd);
		int needMana =
			row->needMana || row->isNormalAttack || unitDataType != UnitDataType::Hero ? row->needMana : int(manaMax());
		skillGroups.push_back({row, cd, group["cdCounter"].toInt(cd), group["needMana"].toInt(needMana)});
	}
	for (const Value &id : hero["skillPassive"].items())
		passives.push_back(id.toInt());
}

int64_t Unit::effective(int base) const
{
	// each of the three is followed by its percent and its addition
	int64_t percent = std::max<int64_t>(0, 10000 + attributes[base + 1]);
	int64_t value = (attributes[base] * percent + 9999) / 10000 + attributes[base + 2];
	return std::max<int64_t>(base == Attribute::HEALTH_MAX ? 1 : 0, value);
}

SkillGroup *Unit::activeSkill()
{
	for (SkillGroup &group : skillGroups)
		if (!group.row->isNormalAttack)
			return &group;
	return nullptr;
}

SkillGroup *Unit::nextSkillGroup()
{
	bool canCast = !is(Attribute::UN_SKILL) && !is(Attribute::IN_CONFUSION), canAttack = !is(Attribute::UN_ATK);
	std::vector<SkillGroup *> ready;
	for (SkillGroup &group : skillGroups)
		if (!group.row->isNormalAttack && canCast && group.cdCounter <= 0 && mana() >= group.needMana)
			ready.push_back(&group);
	if (!ready.empty())
		return ready[static_cast<size_t>(record.skillTimes) % ready.size()];
	for (SkillGroup &group : skillGroups)
		if (group.row->isNormalAttack && canAttack && group.cdCounter <= 0)
			return &group;
	return nullptr;
}

Value Unit::reference() const
{
	return Value::table({{"battleSide"_key, sideName(side)}, {"uniqueID"_key, uniqueID}, {"index"_key, index}});
}

Value Unit::groupRecords() const
{
	Value list = Value::list();
	for (const SkillGroup &group : skillGroups)
		list.push(Value::table({{"skillGroupID", group.row->id},
								{"isNormalAttack", group.row->isNormalAttack},
								{"needMana", group.needMana},
								{"cd", group.cd},
								{"cdCounter", group.cdCounter}}));
	return list;
}

Value Unit::counters() const
{
	Value table = Value::table();
	for (const SkillGroup &group : skillGroups)
		table.set(std::to_string(group.row->id), group.cdCounter);
	return table;
}

Value Unit::teamRecord() const
{
	Value hero = Value::table({{"heroID", heroID},
							   {"uniqueID", uniqueID},
							   {"index", index},
							   {"level", level},
							   {"star", star},
							   {"quality", quality},
							   {"factionType", faction()},
							   {"isNoDead", isNoDead},
							   {"segments", segments},
							   {"skillGroups", groupRecords()}});
	for (int key = 0; key < Attribute::COUNT; key++)
		if (attributes[key])
			hero.set(Attribute::key(key), attributes[key]);
	return Value::table({{"uniqueID", uniqueID},
						 {"heroID", heroID},
						 {"avatarID", avatarID},
						 {"unitDataType", unitDataType},
						 {"xMin", xMin},
						 {"xMax", xMax},
						 {"y", y},
						 {"hero", hero}});
}

} // namespace battle
