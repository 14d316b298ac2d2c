/*
 * Lays buffs on units, takes them off, lets them age and lets them act. addBuff applies a buff's
 * attributes and shield through change(), and removeBuff applies the same amounts negated, so both
 * must stay mirror images. What happens is told as nodes under the parent action, with changes
 * hanging under the buff they come from. ageBuffs counts down by rounds, while trigger runs the
 * effects of buffs waiting for an event and can be entered again by those effects, which depth_
 * limits.
 */
#include "battle/Battle.h"

using engine::Value;

// What lies on units: it changes their attributes while it lasts, and some of it acts by itself.
namespace battle {

static Value buffRecord(const Unit &target, const Buff &buff)
{
	Value templateInfo = Value::table();
	if (buff.weakColumn)
		templateInfo.set("weakPointPos", buff.weakColumn);
	// Without a caster the target's own attack stands in.
	if (!buff.row->effects.empty()) // the strength it acts with, for those who tell of it
		templateInfo.set("attack", (buff.caster ? *buff.caster : target).attack());
	if (buff.shield)
		templateInfo.set("shield", buff.shield);
	return Value::table({{"target", target.reference()},
						 {"buffID", buff.row->id},
						 {"lifeCurrent", buff.lifeCurrent},
						 {"lifeCfg", buff.lifeCfg},
						 {"templateInfo", templateInfo}});
}

void Battle::tellBuff(int kind, const Unit &target, const Buff &buff, ActionNode &parent)
{
	parent.add(kind, buffRecord(target, buff));
}

void Battle::addBuff(Unit &target, const BuffRow &row, const Unit *caster, int life, ActionNode &parent, int share)
{
	// Passive buffs are never resisted, and for them and for helpful ones no chance is drawn.
	if (row.debuff && !row.passive && rand_.chance(target.rate(Attribute::BUFF_RESIST_RATE))) {
		parent.add(ActionEnum::BUFF_RESIST, Value::table({{"target", target.reference()}, {"buffID", row.id}}));
		return;
	}
	// Another buff of the same group gives way to the new one, while layers of the same row stay
	// for the check below. Group 0 means no group. Going backwards keeps the indices still to come
	// valid while removeBuff erases.
	for (size_t i = target.buffs.size(); i-- > 0;)
		if (row.group && target.buffs[i].row->group == row.group && target.buffs[i].row != &row)
			removeBuff(target, i, parent);

	Buff buff{&row, caster};
	// A given life goes before the row's, and the result is at least 1: life 0 with a row life of
	// 3 gives 3. Permanent buffs carry 0, which nothing counts down.
	buff.lifeCurrent = buff.lifeCfg = row.lifeType == BuffLifeType::PERMANENT ? 0 : std::max(1, life ? life : row.life);
	if (row.shield.value || row.shield.add) {
		Cast cast{.caster = const_cast<Unit *>(caster), .side = caster ? caster->side : target.side, .share = share};
		buff.shield = amountOf(row.shield, cast, target);
	}
	auto same = [&](const Buff &other) { return other.row == &row; };
	if (std::count_if(target.buffs.begin(), target.buffs.end(), same) >= row.layers) { // the oldest is renewed
		// New buffs go to the end of the list, so the first match is the oldest.
		Buff &old = *std::find_if(target.buffs.begin(), target.buffs.end(), same);
		// Only the difference is added: from 300 to 500 the unit gains 200. A weaker shield
		// changes nothing. old.shield has to follow, because removeBuff takes off exactly that
		// amount.
		if (buff.shield > old.shield) {
			change(target, Attribute::SHIELD, buff.shield - old.shield, parent);
			old.shield = buff.shield;
			tellBuff(ActionEnum::BUFF_PARAMETER_UPDATE, target, old, parent);
		}
		if (row.lifeType == BuffLifeType::PERMANENT)
			return;
		// A renewal never shortens: 4 rounds left and a new life of 2 stay 4.
		old.lifeCurrent = std::max(old.lifeCurrent, buff.lifeCurrent);
		old.lifeCfg = std::max(old.lifeCfg, buff.lifeCfg);
		tellBuff(ActionEnum::BUFF_LIFE_UPDATE, target, old, parent);
		return;
	}
	// Chosen only for a buff that is really added, so a renewal leaves the old weak point where it
	// is.
	if (row.weakPoint)
		buff.weakColumn = weakColumnOf(target);
	target.buffs.push_back(buff);
	ActionNode added = parent.add(ActionEnum::BUFF_ADD, buffRecord(target, buff));
	// Applied anew for each layer, as each layer is removed on its own.
	for (auto [attribute, value] : row.attributes)
		change(target, attribute, value, added);
	if (buff.shield)
		change(target, Attribute::SHIELD, buff.shield, added);
}

void Battle::removeBuff(Unit &target, size_t index, ActionNode &parent)
{
	// A copy, because the erase below destroys the original while its row and shield are still
	// needed. Later buffs move down one place, so callers must not go on using old references or
	// iterators.
	Buff buff = target.buffs[index];
	target.buffs.erase(target.buffs.begin() + static_cast<long>(index));
	ActionNode removed =
		parent.add(ActionEnum::BUFF_DESTROY, Value::table({{"target", target.reference()}, {"buffID", buff.row->id}}));
	for (auto [attribute, value] : buff.row->attributes)
		change(target, attribute, -value, removed);
	if (buff.shield)
		change(target, Attribute::SHIELD, -buff.shield, removed);
}

void Battle::removeFallenBuffs(Unit &target, ActionNode &parent)
{
	for (size_t i = target.buffs.size(); i-- > 0;)
		if (!target.buffs[i].row->passive)
			removeBuff(target, i, parent);
}

// At the end of a side's round: its buffs, forms and ghosts have one round less.
void Battle::ageBuffs(int side, ActionNode &parent)
{
	for (Unit &unit : team(side)) {
		if (unit.dead)
			continue;
		// The index stays put after a removal, since the next buff has moved into its place. A
		// life of 1 falls to 0 and the buff goes; 3 becomes 2 and is told.
		for (size_t i = 0; i < unit.buffs.size();) {
			Buff &buff = unit.buffs[i];
			if (buff.row->lifeType != BuffLifeType::ROUND_DECREASE) {
				i++;
			} else if (--buff.lifeCurrent <= 0) {
				removeBuff(unit, i, parent);
			} else {
				tellBuff(ActionEnum::BUFF_LIFE_UPDATE, unit, buff, parent);
				i++;
			}
		}
		// Only a positive count runs down, so a form with 0 left isn't ended here. The ghost
		// rounds below work alike.
		if (unit.form.row && unit.form.left > 0 && --unit.form.left == 0)
			leaveForm(unit, parent);
		if (unit.ghostRounds > 0 && --unit.ghostRounds == 0) {
			parent.add(ActionEnum::HERO_GHOST_OVER, Value::table({{"target", unit.reference()}}));
			// No caster, only the opposing side; sides are 0 and 1.
			Cast nobody{.side = 1 - side};
			die(unit, nobody, parent);
		}
	}
}

// Lets the owner's buffs act that wait for this.
void Battle::trigger(int on, Unit &owner, Unit *cause, ActionNode &parent)
{
	// Effects can trigger further buffs. Depths 0 to 3 run and a fifth nested call returns at
	// once, which stops buffs that keep setting each other off. A dead owner acts only on his own
	// death.
	if (depth_ > 3 || (owner.dead && on != BuffRow::dead))
		return;
	std::vector<const BuffRow *> waiting; // the effects may change the list itself
	for (const Buff &buff : owner.buffs)
		if (buff.row->on == on)
			waiting.push_back(buff.row);
	depth_++;
	for (const BuffRow *row : waiting) {
		// Searched anew each time, as effects may have removed the buff or moved the list. Two
		// layers put their row into waiting twice, and each turn finds the first one still lying.
		auto lies = [&] {
			return std::find_if(owner.buffs.begin(), owner.buffs.end(), [&](const Buff &buff) { return buff.row == row; });
		};
		auto buff = lies();
		// The chance comes last, so a buff that is gone draws none.
		if (buff == owner.buffs.end() || (owner.dead && on != BuffRow::dead) || !rand_.chance(row->rate))
			continue;
		// The owner acts, but power points to whoever laid the buff.
		Cast cast{.caster = &owner, .power = const_cast<Unit *>(buff->caster), .side = owner.side, .cause = cause};
		Targets targets = choose(row->target, cast);
		std::erase_if(targets.units, [&](Unit *unit) {
			return std::none_of(row->effects.begin(), row->effects.end(),
								[&](const EffectRow &effect) { return holds(effect, cast, *unit); });
		});
		// With nobody to hit, the buff isn't told as triggered and loses no life.
		if (targets.units.empty())
			continue;
		Value references = Value::list();
		for (const Unit *unit : targets.units)
			references.push(unit->reference());
		ActionNode group =
			parent.add(ActionEnum::BUFF_TRIGGER_GROUP, Value::table({{"caster", owner.reference()}, {"buffID", row->id}}));
		ActionNode attack = group.add(ActionEnum::BUFF_ATTACK, Value::table({{"caster", owner.reference()},
																			 {"buffID", row->id},
																			 {"targets", references},
																			 {"protects", Value::list()},
																			 {"isTaunt", 0}}));
		int targetIndex = 0;
		for (Unit *target : targets.units) {
			Value reference = target->reference();
			reference.set("targetIndex", ++targetIndex);
			ActionNode attacked = attack.add(ActionEnum::BUFF_ATTACKED, Value::table({{"target", reference}, {"isHit", true}}));
			ActionNode hit = attacked.add(ActionEnum::EFFECT_HIT, Value::table({{"target", target->reference()}}));
			for (const EffectRow &effect : row->effects)
				if (happens(effect, cast, *target))
					apply(effect, cast, *target, hit);
		}
		if (row->lifeType == BuffLifeType::TRIGGER_DECREASE)
			if (auto now = lies(); now != owner.buffs.end()) {
				// Counted after the effects, on a fresh search, because they may have taken the
				// buff away.
				if (--now->lifeCurrent <= 0)
					removeBuff(owner, static_cast<size_t>(now - owner.buffs.begin()), parent);
				else
					tellBuff(ActionEnum::BUFF_LIFE_UPDATE, owner, *now, parent);
			}
	}
	// The loop above skips with continue only. A return inside it would leave the depth raised and
	// in time silence all triggers.
	depth_--;
}

int Battle::weakColumnOf(const Unit &target)
{
	return rand_.RandomInt(target.xMin, target.xMax);
}

void Battle::moveWeakPoints(int side, ActionNode &parent)
{
	if (round_ == 1)
		return; // just shown
	for (Unit &unit : team(side))
		for (Buff &buff : unit.buffs)
			if (buff.weakColumn && unit.reachable()) {
				buff.weakColumn = weakColumnOf(unit);
				Value record = buffRecord(unit, buff);
				// buffRecord puts the column into templateInfo; here it stands at the top level
				// too.
				record.set("weakPointPos", buff.weakColumn);
				parent.add(ActionEnum::BUFF_PARAMETER_UPDATE, record);
			}
}

} // namespace battle
