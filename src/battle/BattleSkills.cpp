#include "battle/Battle.h"
#include "battle/BattleUnitUtils.h"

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
	Cast cast{.caster = &caster,
			  .side = caster.side,
			  .chosen = chosen,
			  .manaType = GenerateManaType::BE_USED_SKILL,
			  .direct = true,
			  .share = row.isNormalAttack ? 10000 : BattleUnitUtils::skillShare(caster.skillLevel)};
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
	if (cast.caster)
		attack.param.set("caster", cast.caster->reference());
	if (row.target.side == TargetRow::board) {
		for (const EffectRow &effect : row.effects)
			if (rand_.chance(effect.rate))
				boardChange(effect, cast.side, attack);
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

	int by = row.pick;
	if (by == TargetRow::selected || by == TargetRow::around || by == TargetRow::fallen) {
		if (auto chosen = std::find(among.begin(), among.end(), cast.chosen); chosen != among.end())
			std::rotate(among.begin(), chosen, chosen + 1);
		else if (by != TargetRow::fallen) // heroes strike in front, enemies anywhere, and help goes to who needs it most
			sortTargets(row.side == TargetRow::own ? TargetRow::lowestHealth
						: side == 0                ? TargetRow::random
												   : TargetRow::front,
						among);
	} else {
		sortTargets(by, among);
		if (by == TargetRow::fullestMana && row.side == TargetRow::own) // a gift, which would be lost on who can cast already
			std::stable_partition(among.begin(), among.end(), [](const Unit *unit) { return unit->mana() < unit->manaLimit(); });
	}
	size_t count = by == TargetRow::all ? among.size() : std::min(among.size(), static_cast<size_t>(std::max(1, row.count)));
	auto taunts = [](const Unit *unit) { return unit->is(Attribute::TAUNT_STATUS); };
	if (row.side == TargetRow::enemy && count < among.size() && std::any_of(among.begin(), among.end(), taunts)) {
		std::stable_partition(among.begin(), among.end(), taunts); // who taunts draws the attack
		found.taunted = true;
	}
	if (by == TargetRow::around) { // and its neighbours
		int middle = among.front()->index;
		count =
			static_cast<size_t>(std::stable_partition(among.begin(), among.end(),
													  [&](Unit *unit) { return std::abs(unit->index - middle) <= row.count; }) -
								among.begin());
	}
	found.units.assign(among.begin(), among.begin() + static_cast<long>(count));
	if (found.taunted)
		std::remove_copy_if(among.begin() + static_cast<long>(count), among.end(), std::back_inserter(found.protects), taunts);
	return found;
}

void Battle::sortTargets(int by, std::vector<Unit *> &units)
{
	auto sort = [&](auto &&value) {
		std::stable_sort(units.begin(), units.end(), [&](const Unit *a, const Unit *b) { return value(*a) < value(*b); });
	};
	switch (by) {
	case TargetRow::random:
		for (size_t i = units.size() - 1; i > 0; i--)
			std::swap(units[i], units[static_cast<size_t>(rand_.RandomInt(0, static_cast<int>(i)))]);
		break;
	case TargetRow::front: sort([](const Unit &unit) { return unit.y; }); break;
	case TargetRow::lowestHealth: sort([](const Unit &unit) { return std::pair(unit.healthShare(), unit.health()); }); break;
	case TargetRow::highestHealth: sort([](const Unit &unit) { return -unit.health(); }); break;
	case TargetRow::highestAttack: sort([](const Unit &unit) { return -unit.attack(); }); break;
	case TargetRow::fullestMana: sort([](const Unit &unit) { return -unit.mana() * 10000 / unit.manaMax(); }); break;
	default: break;
	}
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
