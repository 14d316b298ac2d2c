#include "battle/Battle.h"

using engine::Value;

// Skills and whom they reach.
namespace battle {

void Battle::castGroup(Unit &caster, SkillGroup &group, Unit *chosen, ActionNode &parent)
{
	const SkillActiveRow &row = *group.row;
	Value skill = Value::table({{"caster", caster.reference()}, {"skillGroupID", row.id}});
	ActionNode use = parent.add(ActionEnum::USE_SKILL_GROUP, skill.clone());
	if (group.needMana > 0)
		costMana(caster, group.needMana, use);
	ActionNode effects = use.add(ActionEnum::SKILL_GROUP, skill);
	group.cdCounter = group.cd;
	(row.isNormalAttack ? caster.record.normalTimes : caster.record.skillTimes)++;
	Cast cast{
		.caster = &caster, .side = caster.side, .chosen = chosen, .manaType = GenerateManaType::BE_USED_SKILL, .direct = true};
	if (caster.is(Attribute::IN_CONFUSION)) // strikes at its own
		cast.side = 1 - caster.side;
	runEffects(row.skillEffect, cast, effects);
	if (!caster.dead)
		trigger(row.isNormalAttack ? BuffRow::attack : BuffRow::cast, caster, nullptr, use);
}

void Battle::runEffects(const SkillEffectList &list, Cast &cast, ActionNode &group)
{
	int skillIndex = 0; // lists are numbered without gaps
	for (auto [id, times] : list) {
		const SkillEffectRow *row = config_->skillEffect(id);
		if (!row)
			continue;
		bool told = false;
		for (int time = 0; time < std::min(times, 20); time++) {
			cast.skillID = id;
			size_t before = group.size();
			skillAttack(*row, skillIndex + 1, cast, group);
			told = told || group.size() > before;
		}
		skillIndex += told;
	}
}

// One use of an effect row: SKILL_ATTACK with a SKILL_ATTACKED for each target.
void Battle::skillAttack(const SkillEffectRow &row, int skillIndex, Cast &cast, ActionNode &parent)
{
	Targets targets = choose(row.target, cast);
	if (targets.units.empty() && row.target.side != TargetRow::board)
		return;
	Value reached = Value::list(), protects = Value::list();
	for (const Unit *unit : targets.units)
		reached.push(unit->reference());
	for (const Unit *unit : targets.protects)
		protects.push(unit->reference());
	ActionNode attack =
		parent.add(ActionEnum::SKILL_ATTACK, Value::table({{"skillID", cast.skillID},
														   {"skillParam", Value::table({{"skillIndex", skillIndex}})},
														   {"targets", reached},
														   {"protects", protects},
														   {"isTaunt", targets.taunted ? 1 : 0}}));
	if (row.target.side == TargetRow::board) {
		for (const EffectRow &effect : row.effects)
			if (rand_.chance(effect.rate))
				boardChange(effect, attack);
		return;
	}
	int targetIndex = 0;
	for (Unit *target : targets.units) {
		Value reference = target->reference();
		reference.set("targetIndex", ++targetIndex);
		bool foe = cast.doer() && target->side != cast.doer()->side;
		bool isHit = !foe || rand_.chance(cast.doer()->rate(Attribute::HIT_RATE));
		ActionNode attacked =
			attack.add(ActionEnum::SKILL_ATTACKED, Value::table({{"target", reference}, {"isHit", isHit}, {"isReflex", false}}));
		if (!isHit)
			continue;
		if (foe)
			cast.doer()->record.hitTimes++;
		ActionNode hit = attacked.add(ActionEnum::EFFECT_HIT, Value::table({{"target", target->reference()}}));
		int64_t before = cast.damageDone;
		for (const EffectRow &effect : row.effects)
			if (happens(effect, cast, *target))
				apply(effect, cast, *target, hit);
		int64_t done = cast.damageDone - before;
		if (done <= 0 || !foe || depth_ > 2)
			continue;
		depth_++;
		if (int rate = target->rate(Attribute::REFLEX_RATE); rate > 0 && cast.doer()->reachable() && !target->dead) {
			attacked.param.set("isReflex", true);
			Cast back{.caster = target, .side = target->side};
			hurt(*cast.doer(), {std::max<int64_t>(1, shareOf(done, rate))}, back, hit);
		}
		if (!target->dead)
			trigger(BuffRow::attacked, *target, cast.doer(), attacked);
		depth_--;
	}
}

Battle::Targets Battle::choose(const TargetRow &row, const Cast &cast)
{
	Targets found;
	if (row.side == TargetRow::board)
		return found;
	if (row.side == TargetRow::self || row.side == TargetRow::cause) {
		Unit *only = row.side == TargetRow::self ? cast.caster : cast.cause;
		if (only && (only->reachable() || row.pick == TargetRow::fallen))
			found.units.push_back(only);
		return found;
	}
	int side = row.side == TargetRow::own ? cast.side : 1 - cast.side;
	std::vector<Unit *> among;
	for (Unit &unit : team(side))
		if ((row.pick == TargetRow::fallen ? unit.dead : unit.reachable()) && (!row.faction || unit.faction() == row.faction))
			among.push_back(&unit);
	if (among.empty())
		return found;

	auto first = [&](auto &&less) {
		std::stable_sort(among.begin(), among.end(), [&](Unit *a, Unit *b) { return less(*a, *b); });
	};
	auto chosen = std::find(among.begin(), among.end(), cast.chosen);
	int pick = row.pick;
	if ((pick == TargetRow::selected || pick == TargetRow::around || pick == TargetRow::fallen) && chosen != among.end())
		std::rotate(among.begin(), chosen, chosen + 1);
	else if (pick == TargetRow::random ||
			 ((pick == TargetRow::selected || pick == TargetRow::around) && side == 0 && row.side == TargetRow::enemy))
		for (size_t i = among.size() - 1; i > 0; i--)
			std::swap(among[i], among[static_cast<size_t>(rand_.RandomInt(0, static_cast<int>(i)))]);
	else if (pick == TargetRow::front ||
			 ((pick == TargetRow::selected || pick == TargetRow::around) && row.side == TargetRow::enemy))
		first([](const Unit &a, const Unit &b) { return a.y < b.y; });
	else if (pick == TargetRow::lowestHealth || pick == TargetRow::selected)
		first([](const Unit &a, const Unit &b) { return a.healthShare() < b.healthShare(); });
	else if (pick == TargetRow::highestHealth)
		first([](const Unit &a, const Unit &b) { return a.health() > b.health(); });
	else if (pick == TargetRow::highestAttack)
		first([](const Unit &a, const Unit &b) { return a.attack() > b.attack(); });
	else if (pick == TargetRow::fullestMana)
		first([](const Unit &a, const Unit &b) { return a.mana() * b.manaMax() > b.mana() * a.manaMax(); });

	size_t count = pick == TargetRow::all ? among.size() : static_cast<size_t>(std::max(1, row.count));
	if (row.side == TargetRow::enemy && count < among.size()) { // who taunts draws the attack
		auto taunts = [](const Unit *unit) { return unit->is(Attribute::TAUNT_STATUS); };
		if (std::any_of(among.begin(), among.end(), taunts)) {
			std::stable_partition(among.begin(), among.end(), taunts);
			found.taunted = true;
			for (Unit *unit : among)
				if (!taunts(unit))
					found.protects.push_back(unit);
		}
	}
	if (pick == TargetRow::around) { // and its neighbours
		int middle = among.front()->index;
		std::erase_if(among, [&](Unit *unit) { return std::abs(unit->index - middle) > row.count; });
		count = among.size();
	}
	among.resize(std::min(count, among.size()));
	found.units = std::move(among);
	return found;
}

// Whether an effect's condition is met; happens() adds its luck.
bool Battle::holds(const EffectRow &effect, const Cast &cast, const Unit &target)
{
	switch (effect.when) {
	case EffectRow::targetHealthBelow: return target.healthShare() < effect.whenValue;
	case EffectRow::targetHealthAbove: return target.healthShare() > effect.whenValue;
	case EffectRow::targetHasDebuff:
		return std::any_of(target.buffs.begin(), target.buffs.end(), [](const Buff &buff) { return buff.row->debuff; });
	case EffectRow::selfHealthBelow: return cast.caster && cast.caster->healthShare() < effect.whenValue;
	case EffectRow::targetFaction: return target.faction() == effect.whenValue;
	default: return true;
	}
}

bool Battle::happens(const EffectRow &effect, const Cast &cast, const Unit &target)
{
	return holds(effect, cast, target) && rand_.chance(effect.rate);
}

} // namespace battle
