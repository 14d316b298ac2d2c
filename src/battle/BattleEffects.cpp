/*
 * Turns one EffectRow into changes on a unit. apply picks the case by effect type. A blow runs
 * from amountOf through blow to hurt, and on to die when health reaches zero; healing runs from
 * amountOf to cure. The Cast travels along and sums up damageDone, so an effect that feeds on
 * damage must come after the one that deals it. Attributes changed outside blows and healing
 * mostly go through change and set, which keep them in range and adjust what depends on them.
 * Deaths and lost segments set off buffs, which may lead back into this code.
 */
#include "battle/Battle.h"

using engine::Value;

// What an effect does to a unit. Every change is told by a node under the one that caused it.
namespace battle {

// Takes a share of the base, puts "add" on top and scales the sum by the cast's share. With attack
// 2000, value 15000, add 100 and a cast share of 5000 that is 3000, then 3100, then 1550.
int64_t Battle::amountOf(const EffectRow &effect, const Cast &cast, const Unit &target) const
{
	int64_t base = 0;
	switch (effect.of) {
	case EffectRow::targetHealthMax: base = target.healthMax(); break;
	case EffectRow::targetHealthCurrent: base = target.health(); break;
	case EffectRow::targetHealthLost: base = target.healthMax() - target.health(); break;
	case EffectRow::damageDone: base = cast.damageDone; break;
	default: {
		auto own = [&](const Unit &unit) {
			return effect.of == EffectRow::defense     ? unit.defense()
				   : effect.of == EffectRow::healthMax ? unit.healthMax()
													   : unit.attack();
		};
		if (const Unit *doer = cast.doer()) {
			base = own(*doer);
		} else { // the board, an item or the field acts with the strength of its side
			// The average over the side, with no check here for who has fallen: attacks of 1000,
			// 2000 and 3000 give 2000. An empty side gives 0, since the divisor is at least 1.
			int64_t count = 0;
			for (const Unit &unit : cast.side ? enemies() : attackers_) {
				base += own(unit);
				count++;
			}
			base /= std::max<int64_t>(1, count);
		}
	}
	}
	// A negative "add" can bring the amount down to 0 but not below, so damage can't turn into
	// healing or the reverse.
	int64_t amount = std::max<int64_t>(0, shareOf(base, effect.value) + effect.add);
	return effect.of == EffectRow::damageDone ? amount : shareOf(amount, cast.share); // the damage has grown already
}

// Seen from the first faction. Dark and holy beat each other, so both directions give RESTRAIN;
// the circle gives RESTRAIN one way and RESTRAINED the other. Equal factions and pairs not listed
// are NORMAL.
int restrainOf(int faction, int other)
{
	using F = GemFactionTypeEnum;
	auto beats = [](int a, int b) { // fire, nature, ice in a circle; dark and holy each other
		return (a == F::FIRE && b == F::NATURE) || (a == F::NATURE && b == F::ICE) || (a == F::ICE && b == F::FIRE) ||
			   (a == F::DARK && b == F::HOLY) || (a == F::HOLY && b == F::DARK);
	};
	return beats(faction, other)   ? RestrainType::RESTRAIN
		   : beats(other, faction) ? RestrainType::RESTRAINED
								   : RestrainType::NORMAL;
}

// The damage that base comes to; plain damage knows neither defence nor elements nor luck.
Battle::Blow Battle::blow(int64_t base, const Cast &cast, int faction, const Unit &target, bool plain)
{
	// The factors multiply one after the other, each working on what the last one left, and the
	// clamp at the end comes after them all.
	Blow blow{base};
	const Unit *doer = cast.doer();
	if (!plain) {
		// Without a doer the strongest attack of the side is measured against the defence, while
		// amountOf takes the side's average for the base.
		int64_t attack = doer ? doer->attack() : 0;
		if (!doer) {
			for (const Unit &unit : cast.side ? enemies() : attackers_)
				attack = std::max(attack, unit.attack());
		}
		// equal attack and defence let the base through as it is
		int64_t defense = target.defense();
		// The factor lies between 0 and 20000: attack 3000 against defence 1000 gives 15000, the
		// other way round 5000. If both are zero it is 10000, which also avoids a division by
		// zero.
		blow.amount = shareOf(blow.amount, attack + defense > 0 ? 20000 * attack / (attack + defense) : 10000);
		// The faction comes from the caller, not from the doer, so a blow without a doer can have
		// an element too.
		blow.restrain = restrainOf(faction, target.faction());
		if (blow.restrain == RestrainType::RESTRAIN)
			blow.amount = shareOf(blow.amount, formula_.restrain);
		if (blow.restrain == RestrainType::RESTRAINED)
			blow.amount = shareOf(blow.amount, formula_.restrained);
		// A blow without a doer can't be critical. The draw is also skipped for plain damage, so
		// moving or adding draws here shifts the results that later ones get from rand_.
		if (doer && rand_.chance(doer->rate(Attribute::CRITICAL_RATE))) {
			blow.critical = true;
			// The attribute adds to the formula's factor: 15000 and 2000 make 17000. A negative
			// attribute counts as 0 and doesn't weaken the critical hit.
			blow.amount = shareOf(blow.amount,
								  formula_.criticalDamage + std::max<int64_t>(0, doer->attributes[Attribute::CRITICAL_DAMAGE]));
		}
		if (formula_.spread > 0)
			blow.amount = shareOf(blow.amount, 10000 + rand_.RandomInt(-formula_.spread, formula_.spread));
	}
	// Plain damage gets this factor and the next as well. They are offsets from 10000, so 2000
	// means a fifth more; at -10000 or less the factor is 0.
	if (doer)
		blow.amount = shareOf(blow.amount, std::max<int64_t>(0, 10000 + doer->attributes[Attribute::DAMAGE_PERCENT]));
	blow.amount = shareOf(blow.amount, std::max<int64_t>(0, 10000 + target.attributes[Attribute::HURT_PERCENT]));
	// Even a blow reduced to nothing does 1 damage. The upper end keeps later sums far from
	// overflow.
	blow.amount = std::clamp<int64_t>(blow.amount, 1, 1'000'000'000'000);
	return blow;
}

// Followers, then shields, then the unit itself take the blow. Gives what the unit lost. gem: what is told of the gem that
// strikes, where one does; it learns what has come of its blow.
int64_t Battle::hurt(Unit &target, const Blow &blow, Cast &cast, ActionNode &parent, Value gem)
{
	// A unit out of reach takes nothing, and no node is added for it.
	if (!target.reachable())
		return 0;
	Unit *doer = cast.doer();
	// Gems, blows without a doer and blows from the own side can't be dodged. A dodged blow passes
	// followers and shields by, but is still told below, with a loss of 0.
	bool isDodge = !gem && doer && doer->side != target.side && rand_.chance(target.rate(Attribute::DODGE_RATE));
	int64_t amount = isDodge ? 0 : followersTake(target, blow.amount, parent);
	int64_t shielded = 0;
	// Shields are used up in list order. A blow of 500 on shields of 200 and 400 removes the first
	// buff and leaves 200 on the second. After a removal i stays put, because the next buff has
	// moved into its place.
	for (size_t i = 0; i < target.buffs.size() && amount > 0;) {
		int64_t taken = std::min(amount, target.buffs[i].shield);
		target.buffs[i].shield -= taken;
		amount -= taken;
		shielded += taken;
		if (taken > 0) {
			// The unit's SHIELD attribute is lowered along with the buff's own shield, so that the
			// two stay in step.
			change(target, Attribute::SHIELD, -taken, parent);
			if (!target.buffs[i].shield) {
				removeBuff(target, i, parent);
				continue;
			}
			tellBuff(ActionEnum::BUFF_PARAMETER_UPDATE, target, target.buffs[i], parent);
		}
		i++;
	}
	// A unit with isNoDead keeps 1 health: with 300 left, a blow of 500 takes 299.
	int64_t lost = std::min(amount, target.isNoDead ? target.health() - 1 : target.health());
	// Filled before the totals change, so oldTakeDmg is the sum before this blow. HP is what got
	// through, or what the shields took if nothing did.
	Value effect = Value::table({{"hpChange"_key, -lost},
								 {"oldTakeDmg"_key, target.taken},
								 {"HP"_key, amount > 0 ? amount : shielded},
								 {"isHit"_key, true},
								 {"isDodge"_key, isDodge},
								 {"isCritical"_key, blow.critical},
								 {"isHitWeakPoint"_key, blow.weakPoint},
								 {"restrainType"_key, blow.restrain},
								 {"effectType"_key, int(EffectTypeEnum::DAMAGE)}});
	if (shielded > 0 && amount == 0)
		effect.set("isShield", true);
	if (gem)
		for (const char *told : {"HP", "isShield"})
			gem.set(told, effect[told]);
	ActionNode damage =
		parent.add(ActionEnum::EFFECT_DAMAGE, Value::table({{"target"_key, target.reference()}, {"effect"_key, effect}}));
	int segments = target.segmentsLeft();
	// Written directly, not through set: set would tell a property change as well and would call
	// die with a cast that has no doer, so nobody would be credited with the kill.
	target.attributes[Attribute::HEALTH_CURRENT] -= lost;
	if (target.isNoDead) // it counts what it would have lost
		lost = amount;
	// For an isNoDead unit the records, damageDone and the result now hold the full 500 of the
	// example, though health fell by 299.
	target.taken += lost;
	target.record.hurt += lost;
	target.record.dodgeTimes += isDodge;
	int side = doer ? doer->side : cast.side;
	// Damage within a side stays out of the battle's totals, but still counts in the doer's own
	// record.
	if (side != target.side) {
		stats_.totalDamage[side] += lost;
		if (cast.direct)
			stats_.directDamage[side] += lost;
	}
	if (doer) {
		doer->record.damage += lost;
		doer->record.critTimes += blow.critical;
	}
	// Adds up over all targets of the cast; DAMAGE_TO_CURE and amounts "of" damageDone read it.
	cast.damageDone += lost;
	// A deadly blow doesn't set off segmentLost, even if it crossed a segment on the way.
	if (target.health() <= 0)
		die(target, cast, damage);
	else if (target.segmentsLeft() < segments)
		trigger(BuffRow::segmentLost, target, doer, damage);
	return lost;
}

// Either turns the unit into a ghost or makes its death final. The state is settled and told
// before buffs are set off, so that what they cause meets a unit that already counts as dead.
void Battle::die(Unit &target, Cast &cast, ActionNode &parent)
{
	// The first buff with ghost rounds is spent to put death off: no kill is counted and no death
	// buffs are set off. The rounds are copied first, since index i no longer means this buff
	// after the removal.
	for (size_t i = 0; i < target.buffs.size(); i++)
		if (int rounds = target.buffs[i].row->ghost; rounds > 0) {
			removeBuff(target, i, parent);
			target.ghostRounds = rounds;
			parent.add(ActionEnum::HERO_BECOME_GHOST, Value::table({{"target", target.reference()}}));
			return;
		}
	// The form goes first, so that a later revival works with the unit's own health maximum and
	// skills.
	if (target.form.row)
		leaveForm(target, parent);
	target.dead = true;
	target.ghostRounds = 0;
	target.attributes[Attribute::HEALTH_CURRENT] = 0;
	target.followers.clear();
	target.record.deadTimes++;
	if (target.side == 1)
		stats_.kills[target.heroID]++;
	Unit *doer = cast.doer();
	if (doer && doer->side != target.side)
		doer->record.killTimes++;
	parent.add(ActionEnum::HERO_DEAD, Value::table({{"target", target.reference()}}));
	removeFallenBuffs(target, parent);
	// Deaths can cause deaths. At depth 0, 1 or 2 they set buffs off; a deeper one is recorded and
	// told but triggers nothing, which ends the chain.
	if (depth_ > 2)
		return;
	depth_++;
	trigger(BuffRow::dead, target, doer, parent);
	// Checked after the fallen unit's own buffs have run, as those may have killed the doer.
	if (doer && !doer->dead && doer->side != target.side)
		trigger(BuffRow::kill, *doer, &target, parent);
	for (Unit &other : team(target.side))
		if (&other != &target && !other.dead)
			trigger(BuffRow::allyDead, other, doer, parent);
	depth_--;
}

// Works on the dead and on ghosts, and does nothing to the living. Health ends up between 1 and
// the maximum, so a revival worth 0 still brings the unit back with 1.
void Battle::revive(Unit &target, int64_t health, ActionNode &parent)
{
	if (!target.dead && !target.ghostRounds)
		return;
	if (target.ghostRounds) {
		target.ghostRounds = 0;
		parent.add(ActionEnum::HERO_GHOST_OVER, Value::table({{"target", target.reference()}}));
	}
	target.dead = false;
	target.attributes[Attribute::HEALTH_CURRENT] = std::clamp<int64_t>(health, 1, target.healthMax());
	parent.add(ActionEnum::HERO_REVIVAL,
			   Value::table({{"target", target.reference()},
							 {"effect", Value::table({{"healthCurrent", target.health()}, {"HP", target.health()}})}}));
}

// Both the healer's and the target's percentages count: 1000 with CURE_PERCENT 2000 and
// CURED_PERCENT -5000 becomes 1200, then 600.
void Battle::cure(Unit &target, int64_t amount, Cast &cast, ActionNode &parent)
{
	if (!target.reachable())
		return;
	Unit *doer = cast.doer();
	amount = std::max<int64_t>(0, amount);
	if (doer)
		amount = shareOf(amount, std::max<int64_t>(0, 10000 + doer->attributes[Attribute::CURE_PERCENT]));
	// UN_CURE makes the amount 0 but doesn't return, so a cure of 0 is still told.
	amount = target.is(Attribute::UN_CURE)
				 ? 0
				 : shareOf(amount, std::max<int64_t>(0, 10000 + target.attributes[Attribute::CURED_PERCENT]));
	// Records count the health really gained, while HP tells the full amount, including what went
	// over the maximum.
	int64_t gained = std::min(amount, target.healthMax() - target.health());
	target.attributes[Attribute::HEALTH_CURRENT] += gained;
	target.record.cured += gained;
	if (doer)
		doer->record.cure += gained;
	Value effect =
		Value::table({{"hpChange", gained}, {"HP", amount}, {"isHit", true}, {"effectType", int(EffectTypeEnum::CURE)}});
	parent.add(ActionEnum::EFFECT_CURE, Value::table({{"target", target.reference()}, {"effect", effect}}));
}

// Takes gains and losses by the sign of amount. UN_MANA and MANA_SPEED affect gains, not losses.
void Battle::gainMana(Unit &target, int64_t amount, int type, ActionNode &parent)
{
	if (target.dead || (target.is(Attribute::UN_MANA) && amount > 0))
		return;
	if (amount > 0)
		amount = shareOf(amount, std::max<int64_t>(0, 10000 + target.attributes[Attribute::MANA_SPEED]));
	int64_t limit = type == GenerateManaType::BE_USED_ITEM ? target.manaMax() : target.manaLimit();
	// With 80 mana and a limit of 100, a gain of 50 becomes 20 and a loss of 100 becomes 80. Mana
	// already over the limit isn't cut by a gain; the upper bound is then 0.
	amount = std::clamp(amount, -target.mana(), std::max<int64_t>(0, limit - target.mana()));
	if (!amount)
		return;
	target.attributes[Attribute::MANA_CURRENT] += amount;
	Value effect = Value::table({{"realAddMana"_key, amount}, {"mana"_key, amount}, {"generateManaType"_key, type}});
	parent.add(ActionEnum::HERO_GENERATE_MANA, Value::table({{"target"_key, target.reference()}, {"effect"_key, effect}}));
}

// Takes no more than the unit has and applies no percentages. The node is added even if nothing
// was taken.
void Battle::costMana(Unit &target, int64_t amount, ActionNode &parent)
{
	amount = std::min(amount, target.mana());
	target.attributes[Attribute::MANA_CURRENT] -= amount;
	parent.add(ActionEnum::HERO_COST_MANA,
			   Value::table({{"target", target.reference()}, {"effect", Value::table({{"realCostMana", -amount}})}}));
}

void Battle::change(Unit &target, int attribute, int64_t delta, ActionNode &parent)
{
	int64_t now = target.attributes[attribute] + delta;
	if (attribute == Attribute::TAUNT_STATUS) { // shown as one more or one less
		// Going from 1 to 3 adds two nodes with attrValue 1, going back adds two with 0. If the
		// limit swallows the change, none is added.
		for (int64_t before = target.attributes[attribute], after = limited(attribute, now); before != after;
			 before += after > before ? 1 : -1)
			parent.add(ActionEnum::HERO_PROPERTY_CHANGE, Value::table({{"target", target.reference()},
																	   {"attrKey", Attribute::key(attribute)},
																	   {"attrValue", after > before ? 1 : 0}}));
		target.attributes[attribute] = limited(attribute, now);
		return;
	}
	set(target, attribute, now, parent);
}

// Writes a value within its range, tells it, then corrects health, mana and skill costs that
// depend on it. Setting health to 0 here kills the unit.
void Battle::set(Unit &target, int attribute, int64_t value, ActionNode &parent)
{
	// The difference is told, too: pictures of two causes may run side by side, and the older one may end last.
	auto tell = [&, before = std::to_array(target.attributes)](int key) mutable {
		// The attributes from UN_SKILL to UN_MANA are counters but are shown as on or off: a
		// second source raising one from 1 to 2 tells 1 with a delta of 0.
		auto shown = [&](int64_t now) { return key >= Attribute::UN_SKILL && key <= Attribute::UN_MANA ? now > 0 : now; };
		int64_t now = shown(target.attributes[key]), old = shown(std::exchange(before[key], target.attributes[key]));
		parent.add(
			ActionEnum::HERO_PROPERTY_CHANGE,
			Value::table(
				{{"target", target.reference()}, {"attrKey", Attribute::key(key)}, {"attrValue", now}, {"delta", now - old}}));
	};
	if (attribute == Attribute::HEALTH_CURRENT && target.ghostRounds)
		return; // it has fallen: only a revival gives it health
	target.attributes[attribute] = limited(attribute, value);
	// Clamped from the raw value, in place of the general limit above. The lower end is 1 for a
	// living isNoDead unit, otherwise 0.
	if (attribute == Attribute::HEALTH_CURRENT)
		target.attributes[attribute] = std::clamp<int64_t>(value, target.isNoDead && !target.dead, target.healthMax());
	if (attribute == Attribute::MANA_CURRENT)
		target.attributes[attribute] = std::clamp<int64_t>(value, 0, target.manaLimit());
	tell(attribute);
	// what hangs on it
	if (target.health() > target.healthMax()) {
		// If the maximum drops from 1000 to 600 while health is 800, health follows to 600 and
		// gets a node of its own.
		target.attributes[Attribute::HEALTH_CURRENT] = target.healthMax();
		tell(Attribute::HEALTH_CURRENT);
	}
	if (target.mana() > target.manaMax()) {
		target.attributes[Attribute::MANA_CURRENT] = target.manaMax();
		tell(Attribute::MANA_CURRENT);
	}
	// Skills that cost mana follow the new maximum. The cap makes the value fit an int.
	if (attribute == Attribute::MANA_MAX)
		for (SkillGroup &group : target.skillGroups)
			if (!group.row->isNormalAttack && group.needMana > 0)
				group.needMana = static_cast<int>(std::min<int64_t>(target.manaMax(), 1'000'000'000));
	// No doer is named, so no unit gets the kill; the opposite side stands as the cause.
	if (attribute == Attribute::HEALTH_CURRENT && !target.health() && target.reachable()) {
		Cast nobody{.side = 1 - target.side};
		die(target, nobody, parent);
	}
}

// The doer may be missing, as with an item or the field, so each case that needs one checks for
// it.
void Battle::apply(const EffectRow &effect, Cast &cast, Unit &target, ActionNode &hit)
{
	using E = EffectTypeEnum;
	Unit *doer = cast.doer();
	int faction = doer ? doer->faction() : 0;
	// REVIVAL is meant for the dead, and DAMAGE_TO_CURE heals the doer even when the target has
	// just died of the damage.
	if (target.dead && effect.type != E::REVIVAL && effect.type != E::DAMAGE_TO_CURE)
		return;
	switch (effect.type) {
	case E::DAMAGE:
	case E::CHASE_DAMAGE: hurt(target, blow(amountOf(effect, cast, target), cast, faction, target, false), cast, hit); break;
	case E::GEM_DAMAGE: { // once for each gem of the faction "id" that lies on the board
		// The count multiplies the base of a single blow: five gems make one hit of five times the
		// amount, with one draw for a critical hit.
		int64_t gems = std::ranges::count(board_.gems(), effect.id, [](const Gem *gem) { return gem->gemFactionType; });
		if (gems > 0)
			hurt(target, blow(gems * amountOf(effect, cast, target), cast, faction, target, false), cast, hit);
		break;
	}
	case E::DIRECT_DAMAGE: hurt(target, blow(amountOf(effect, cast, target), cast, faction, target, true), cast, hit); break;
	case E::SPATTER: spatter(effect, cast, target, hit); break;
	case E::HP_TO_DAMAGE: { // pays with its own health, never all of it
		if (!doer || doer->dead)
			break;
		// With 1000 health and value 3000 it pays 300 and keeps 700. The payment goes through set,
		// so it isn't recorded as damage, and the target then takes a plain blow.
		int64_t paid = std::clamp<int64_t>(shareOf(doer->health(), effect.value), 0, std::max<int64_t>(0, doer->health() - 1));
		if (paid > 0)
			set(*doer, Attribute::HEALTH_CURRENT, doer->health() - paid, hit);
		hurt(target, blow(shareOf(paid + effect.add, cast.share), cast, faction, target, true), cast, hit);
		break;
	}
	case E::MANA_TO_DAMAGE: { // all of the target's mana burns: the fuller it was, the more it hurts
		// Read before gainMana empties it. With 60 of 100 mana an amount of 5000 becomes 3000;
		// multiplying before dividing keeps the fraction.
		int64_t burnt = target.mana();
		gainMana(target, -burnt, cast.manaType, hit);
		if (burnt > 0)
			hurt(target, blow(amountOf(effect, cast, target) * burnt / target.manaMax(), cast, faction, target, false), cast,
				 hit);
		break;
	}
	case E::CURE: cure(target, amountOf(effect, cast, target), cast, hit); break;
	case E::DIRECT_CURE: {
		// A cast without a doer leaves out the healer's CURE_PERCENT and record. The amount still
		// comes from the real cast, and the target's own modifiers still apply.
		Cast plain{.side = cast.side};
		cure(target, amountOf(effect, cast, target), plain, hit);
		break;
	}
	case E::DAMAGE_TO_CURE:
		if (Unit *cured = doer ? doer : &target)
			cure(*cured, shareOf(cast.damageDone, effect.value), cast, hit);
		break;
	case E::HP_PER_CHANGE: {
		// The sign decides between harm and healing: -2000 on a maximum of 5000 is a plain blow of
		// 1000, 2000 a cure of 1000.
		int64_t amount = shareOf(target.healthMax(), std::abs(effect.value));
		ActionNode percent =
			hit.add(ActionEnum::EFFECT_DAMAGE_PERCENT,
					Value::table({{"target", target.reference()}, {"effect", Value::table({{"percent", effect.value}})}}));
		if (effect.value < 0)
			hurt(target, blow(amount, cast, faction, target, true), cast, percent);
		else
			cure(target, amount, cast, percent);
		break;
	}
	case E::INCREASE_MANA:
	case E::DIRECT_MANA: gainMana(target, shareOf(target.manaMax(), effect.value) + effect.add, cast.manaType, hit); break;
	case E::DECREASE_MANA: gainMana(target, -shareOf(target.manaMax(), effect.value) - effect.add, cast.manaType, hit); break;
	case E::ATTR_ADD:
		// The attribute is used as an index, so the default of -1 must not get through.
		if (effect.attribute >= 0 && effect.attribute < Attribute::COUNT)
			change(target, effect.attribute, effect.value + effect.add, hit);
		break;
	case E::ADD_BUFF:
		if (const BuffRow *row = config_->buff(effect.id); row && target.reachable())
			addBuff(target, *row, doer, effect.life, hit, cast.share);
		break;
	case E::DISPERSE:
	case E::STEAL_BUFF:
		// Each turn searches again from the end of the list, passing over passive buffs and those
		// of the wrong kind, and stops early when none is left.
		for (int left = effect.count; left > 0; left--) {
			size_t i = target.buffs.size();
			while (i > 0 && (target.buffs[i - 1].row->passive || target.buffs[i - 1].row->debuff == effect.good))
				i--;
			if (!i)
				break;
			// Copied because the removal takes the original away. A thief gets the buff's row and
			// the rounds it had left, with the thief as its doer.
			Buff taken = target.buffs[i - 1];
			removeBuff(target, i - 1, hit);
			if (effect.type == E::STEAL_BUFF && doer && doer->reachable())
				addBuff(*doer, *taken.row, doer, taken.lifeCurrent, hit);
		}
		break;
	case E::REVIVAL: revive(target, shareOf(target.healthMax(), effect.value) + effect.add, hit); break;
	case E::FOLLOWER: createFollowers(target, effect, cast, hit); break;
	case E::REINCARNATION:
		if (const ReincarnationRow *row = config_->reincarnation(effect.id))
			takeForm(target, *row, effect.life, hit);
		break;
	case E::POSITION_CHANGE: swapPlaces(target, hit); break;
	case E::CD_RESET: // "add" more rounds for every skill, or fewer
		// Clamped to 0 to 99: a counter of 2 with add -3 ends at 0, not -1.
		for (SkillGroup &group : target.skillGroups)
			group.cdCounter = std::clamp(group.cdCounter + effect.add, 0, 99);
		hit.add(ActionEnum::CD_COUNTER_RESET, Value::table({{"target", target.reference()}, {"counters", target.counters()}}));
		break;
	case E::BOARD_RESET:
	case E::BOARD_CHANGE:
	case E::GEM_KIND: boardChange(effect, cast.side, hit); break;
	default: break;
	}
}

// Hits the target's neighbours as well, in an attack of its own.
void Battle::spatter(const EffectRow &effect, Cast &cast, Unit &target, ActionNode &hit)
{
	// The neighbours are chosen before the first blow, so a death or change of place that it sets
	// off doesn't alter who is struck. For index 2 they are 1 and 3; the target itself takes
	// nothing here.
	std::vector<Unit *> near;
	for (Unit &unit : team(target.side))
		if (unit.reachable() && std::abs(unit.index - target.index) == 1)
			near.push_back(&unit);
	if (near.empty())
		return;
	Value references = Value::list();
	for (const Unit *unit : near)
		references.push(unit->reference());
	ActionNode attack = hit.add(ActionEnum::SKILL_ATTACK, Value::table({{"skillID", cast.skillID},
																		{"skillParam", Value::table({{"skillIndex", 1}})},
																		{"targets", references},
																		{"protects", Value::list()},
																		{"isTaunt", 0}}));
	int targetIndex = 0;
	for (Unit *unit : near) {
		Value reference = unit->reference();
		reference.set("targetIndex", ++targetIndex);
		ActionNode attacked =
			attack.add(ActionEnum::SKILL_ATTACKED, Value::table({{"target", reference}, {"isHit", true}, {"isReflex", false}}));
		ActionNode inner = attacked.add(ActionEnum::EFFECT_HIT, Value::table({{"target", unit->reference()}}));
		// The amount is worked out anew for each neighbour, as it may depend on that unit's
		// health. The cast is shared, so damageDone grows with these hits too.
		hurt(*unit, blow(amountOf(effect, cast, *unit), cast, cast.doer() ? cast.doer()->faction() : 0, *unit, false), cast,
			 inner);
	}
}

// --- other forms

static Value formInfo(const Unit &unit, int id)
{
	Value info = Value::table({{"attack", unit.attributes[Attribute::ATTACK]},
							   {"defense", unit.attributes[Attribute::DEFENSE]},
							   {"healthMax", unit.attributes[Attribute::HEALTH_MAX]},
							   {"healthCurrent", unit.health()},
							   {"manaMax", unit.manaMax()},
							   {"manaCurrent", unit.mana()}});
	// An id of 0 stands for the unit's own shape, and then no reincarnationID is told.
	if (id)
		info.set("reincarnationID", id);
	return info;
}

// Its values grow by the form's shares; leaving it takes the same shares away again.
static void scaleForm(Unit &unit, const ReincarnationRow &row, bool enter)
{
	// Read before the maximum changes, so that health keeps its proportion: 1000 of 2000 becomes
	// 1500 of 3000.
	int64_t share = unit.healthShare();
	for (auto [attribute, percent] : std::initializer_list<std::pair<int, int>>{{Attribute::ATTACK, row.attackPercent},
																				{Attribute::DEFENSE, row.defensePercent},
																				{Attribute::HEALTH_MAX, row.healthPercent}}) {
		// The factor is at least 1000, so a form leaves a tenth of a value and the way back can't
		// divide by zero. The way back rounds up to make good what was lost on entering: 1001
		// grown to 1501 at factor 15000 returns as 1001, where rounding down would give 1000.
		int64_t factor = std::max(1000, 10000 + percent), value = unit.attributes[attribute];
		unit.attributes[attribute] = limited(attribute, enter ? shareOf(value, factor) : (value * 10000 + factor - 1) / factor);
	}
	// Health of 0 stays 0, since die leaves the form on its way; a living unit keeps at least 1.
	if (unit.health() > 0)
		unit.attributes[Attribute::HEALTH_CURRENT] = std::clamp<int64_t>(shareOf(unit.healthMax(), share), 1, unit.healthMax());
}

// A unit has one form at a time, so a second one is ignored while the first lasts. A life given by
// the effect goes before the row's.
void Battle::takeForm(Unit &target, const ReincarnationRow &row, int life, ActionNode &parent)
{
	if (target.form.row || !target.reachable())
		return;
	Value before = formInfo(target, 0);
	// The skill groups are saved before the form's skill replaces them, for leaveForm to put back.
	target.form = {&row, life ? life : row.life, target.skillGroups};
	scaleForm(target, row, true);
	if (const SkillActiveRow *skill = config_->skillActive(row.skillID)) {
		std::erase_if(target.skillGroups, [](const SkillGroup &group) { return !group.row->isNormalAttack; });
		// Comes after the scaling, though the unit's mana maximum isn't among the scaled values.
		// Side 0 needs its whole mana, the other side what the row says.
		int needMana = target.side == 0 ? int(std::min<int64_t>(target.manaMax(), 1'000'000'000)) : skill->needMana;
		target.skillGroups.insert(target.skillGroups.begin(), {skill, skill->cd, skill->cd, needMana});
	}
	parent.add(ActionEnum::HERO_REINCARNATION, Value::table({{"target", target.reference()},
															 {"reincarnationInfo", formInfo(target, row.id)},
															 {"tempAttrInfo", before},
															 {"skillGroups", target.groupRecords()}}));
}

// Needs a unit that has a form, as the row is used unchecked. The saved groups return as they were
// on entering, so changes to their counters in the meantime are lost.
void Battle::leaveForm(Unit &target, ActionNode &parent)
{
	Value before = formInfo(target, target.form.row->id);
	scaleForm(target, *target.form.row, false);
	target.skillGroups = target.form.skillGroups;
	target.form = {};
	parent.add(ActionEnum::REMOVE_REINCARNATION, Value::table({{"target", target.reference()},
															   {"originInfo", formInfo(target, 0)},
															   {"tempAttrInfo", before},
															   {"skillGroups", target.groupRecords()}}));
}

// It is pulled to the front, where it may stand already. Bosses fill the middle, and stay there.
void Battle::swapPlaces(Unit &target, ActionNode &parent)
{
	if (target.unitDataType == UnitDataType::Boss)
		return;
	// The smallest y is the front. The comparison is strict, so a unit that shares the front row
	// stays where it is.
	Unit *first = &target;
	for (Unit &unit : team(target.side))
		if (unit.reachable() && unit.unitDataType != UnitDataType::Boss && unit.y < first->y)
			first = &unit;
	if (first == &target)
		return;
	Unit &other = *first;
	// Pairs of old and new index, which must be read before the swap.
	Value changeList = Value::list({target.index, other.index, other.index, target.index});
	// The units stay where they are in the team's container and trade just their places, so
	// pointers held by callers still mean the same units.
	std::swap(target.index, other.index); // and the places on the field that go with them
	std::swap(target.xMin, other.xMin);
	std::swap(target.xMax, other.xMax);
	std::swap(target.y, other.y);
	parent.add(ActionEnum::HERO_POSITION_CHANGE,
			   Value::table({{"battleSide", sideName(target.side)}, {"changeList", changeList}}));
}

} // namespace battle
