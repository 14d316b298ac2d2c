/*
 * Carries a move on the gem board through to its end, from matches to bursts, blows and mana.
 * eliminate() clears the board round by round and hands the burst gems to gemAttacks(), which
 * works out the strength of the factions and lets gemAttack() strike gem by gem. Effects that
 * alter the board go through boardChange(), and gems with a countdown through gemRounds(). Both
 * set boardStirred_ when new matches arise, and eliminate() takes that flag up, so it has to be
 * called after them for the matches to burst.
 */
#include "battle/Battle.h"

using engine::Value;

// The gem board in a battle: what a move sets going, and the attacks of the gems that burst.
namespace battle {

static Value place(const Gem &gem)
{
	return Value::table({{"row"_key, gem.row}, {"col"_key, gem.col}, {"gemFactionType"_key, gem.gemFactionType}});
}

void Battle::eliminate()
{
	// Without the flag, the loop below starts from matches that the board must have found before
	// this call.
	if (boardStirred_) { // by an effect: what matches now counts as a new move
		boardStirred_ = false;
		board_.combo = 0;
		stirs_++;
		if (!board_.allBoom())
			return;
	}
	for (bool more = true; more;) {
		for (auto [length, faction] : board_.getMatches()) {
			// Longer matches share the last slot: a length of 7 counts as 5. The mask keeps the
			// faction within the eight entries.
			stats_.matches[std::min(length, 5)]++;
			stats_.factions[faction & 7].matches[std::min(length, 5)]++;
		}
		// Slot 1 counts special gems set off, slot 0 those newly made. The first must be read
		// before board_.eliminate() works through the list.
		for (const Gem &gem : board_.getTriggerBoomSList())
			stats_.specials[gem.gemEffectType][1]++;
		ActionNode root(ActionEnum::ELIMINATE_ATTACK, board_.eliminate());
		for (const Value &made : root.param["specialGems"].items())
			stats_.specials[made["gemEffectType"].toInt()][0]++;
		gemAttacks(root, board_.getBoomArray());
		tell(root);
		// allBoom() finds the matches for the next turn of the loop, so it is asked as soon as the
		// board reports more to come.
		more = (root.param["nextBoom"].toBool() || root.param["nextBoomAfterShuffle"].toBool()) && board_.allBoom();
	}
	stats_.combos[std::min(board_.combo, 31)]++;
	// The effects of burst gems run inside gemAttacks() and may have stirred the board. The repeat
	// starts a new combo, and the limit on stirs_ in boardChange() keeps such chains from going on
	// endlessly.
	if (boardStirred_) // by a gem that burst
		eliminate();
}

void Battle::gemAttacks(ActionNode &root, const std::vector<Gem> &burst)
{
	// how strong a gem of each faction is: its heroes together, or a part of the average one
	int64_t power[8] = {}, all = 0, count = 0;
	bool haveHero[8] = {};
	for (const Unit &hero : attackers_)
		if (!hero.dead) {
			int64_t attack = hero.attack();
			// The two bonuses multiply: an attack of 1000 with 2000 and 1000 becomes 1200 and then
			// 1320. The floor of 0 keeps a malus beyond -10000 from making the attack negative.
			for (int percent : {Attribute::GEM_DAMAGE_PERCENT, Attribute::DAMAGE_PERCENT})
				attack = shareOf(attack, std::max<int64_t>(0, 10000 + hero.attributes[percent]));
			power[hero.faction() & 7] += attack;
			haveHero[hero.faction() & 7] = true;
			all += attack;
			count++;
		}
	int64_t combo = formula_.comboFactor(board_.combo);
	for (int faction = 1; faction < 8; faction++) {
		// A faction without a living hero strikes with a share of the average attack. The divisor
		// is at least 1, so that a team with nobody alive gives 0 and not a division by zero.
		power[faction] = haveHero[faction] ? shareOf(power[faction], formula_.gemDamage)
										   : shareOf(all / std::max<int64_t>(1, count), formula_.noHeroDamage);
		power[faction] = shareOf(power[faction], combo);
	}
	for (const Gem &gem : burst) {
		if (gem.hitPoints >= 0)
			continue; // it withstood
		stats_.eliminateTotalNum++;
		stats_.columns[gem.col & 7].eliminateNum++;
		stats_.factions[gem.gemFactionType & 7].eliminateNum++;
		// The effect of the gem's kind runs before its own blow, so it may already have changed
		// who can be struck.
		if (const GemKindRow *kind = gem.gemKindType != GemKindTypeEnum::NORMAL ? config_->gemKind(gem.gemKindType) : nullptr;
			kind && !kind->boomEffect.empty()) {
			ActionNode group = root.add(ActionEnum::GEM_BOARD_SKILL_GROUP, Value::table({{"gem", place(gem)}}));
			Cast cast{.side = 0};
			runEffects(kind->boomEffect, cast, group);
		}
		// Gems of other factions count in the figures above but strike nobody. A special gem adds
		// its bonus to the whole: with a specialDamage of 5000, a power of 200 becomes 300.
		if (gem.gemFactionType >= GemFactionTypeEnum::FIRE && gem.gemFactionType <= GemFactionTypeEnum::HOLY)
			gemAttack(root, gem,
					  gem.isSpecial() ? shareOf(power[gem.gemFactionType], 10000 + formula_.specialDamage)
									  : power[gem.gemFactionType],
					  haveHero[gem.gemFactionType]);
	}
}

// A gem flies up its column and strikes the first enemy there.
void Battle::gemAttack(ActionNode &root, const Gem &gem, int64_t power, bool haveHero)
{
	Unit *target = nullptr;
	// The smallest y wins; on a tie the earlier unit in the team stays the target.
	for (Unit &enemy : team(1))
		if (enemy.reachable() && enemy.covers(gem.col) && (!target || enemy.y < target->y))
			target = &enemy;
	Value targets = Value::list();
	if (target)
		targets.push(target->reference());
	ActionNode attack = root.add(ActionEnum::GEM_ATTACK, Value::table({{"gem"_key, place(gem)}, {"targets"_key, targets}}));
	if (target) {
		Cast cast{.side = 0};
		Blow strike = blow(power, cast, gem.gemFactionType, *target, false);
		// Several buffs on the same column build on one another: with two of 5000, a blow of 1000
		// grows to 1500 and then to 2250.
		for (const Buff &buff : target->buffs)
			if (buff.weakColumn == gem.col) {
				strike.weakPoint = true;
				strike.amount += shareOf(strike.amount, buff.row->weakPoint);
			}
		Value effect = Value::table({{"HP"_key, strike.amount},
									 {"isHit"_key, true},
									 {"isCritical"_key, strike.critical},
									 {"isHitWeakPoint"_key, strike.weakPoint},
									 {"restrainType"_key, strike.restrain},
									 {"bHaveAttrHero"_key, haveHero}});
		ActionNode attacked =
			attack.add(ActionEnum::GEM_ATTACKED,
					   Value::table({{"target"_key, target->reference()}, {"gem"_key, place(gem)}, {"effect"_key, effect}}));
		// The effect told above carries the full blow, while the figures below count what hurt()
		// gives back.
		int64_t done = hurt(*target, strike, cast, attacked, effect);
		BattleStats::Faction &faction = stats_.factions[gem.gemFactionType];
		faction.hitNum++;
		faction.critNum += strike.critical;
		faction.damage += done;
		faction.maxDamage = std::max(faction.maxDamage, done);
		stats_.columns[gem.col & 7].damage += done;
		// The count moves on weak point hits alone, and equality makes the stun come on the hit
		// that reaches stunHits, not again on those beyond it.
		if (strike.weakPoint && ++target->weakHits == formula_.stunHits)
			target->stunned = true;
		// The blow may have felled the target, so it is asked again before it gains mana or its
		// buffs answer.
		if (target->reachable()) {
			gainMana(*target, shareOf(target->manaMax(), formula_.manaPerHit), GenerateManaType::BE_HIT_BY_GEM, attacked);
			trigger(BuffRow::gemAttacked, *target, nullptr, attacked);
		}
	}
	// Heroes of the gem's faction gain mana even if the gem found no target. The difference of
	// before and after counts what really arrived.
	for (Unit &hero : attackers_)
		if (hero.faction() == gem.gemFactionType && !hero.dead) {
			int64_t before = hero.mana();
			gainMana(hero, shareOf(hero.manaMax(), formula_.manaPerGem), GenerateManaType::GEM, attack);
			stats_.columns[gem.col & 7].gemMana += hero.mana() - before;
		}
}

// An effect on the board itself: gems change their faction or kind, or all are shuffled.
void Battle::boardChange(const EffectRow &effect, int side, ActionNode &parent)
{
	if (stirs_ > 20) // gems that change gems when they burst could go on for ever
		return;
	if (effect.type != EffectTypeEnum::BOARD_RESET) {
		Value changed = Value::list();
		std::vector<Gem *> gems = board_.gems();
		bool kind = effect.type == EffectTypeEnum::GEM_KIND;
		// A kind laid by side 1 may have a variant of its own: ofFoes, unless it is 0, takes the
		// place of the effect's id.
		const GemKindRow *laid = kind && side == 1 ? config_->gemKind(effect.id) : nullptr;
		// What stays can be changed: for a kind, normal gems that aren't special; for a faction,
		// gems that don't have the new one yet and match the value if there is one.
		std::erase_if(gems, [&](Gem *gem) { // "value" names the faction that changes; 0: any
			return kind ? gem->gemKindType != GemKindTypeEnum::NORMAL || gem->isSpecial()
						: gem->gemFactionType == effect.id || (effect.value && gem->gemFactionType != effect.value);
		});
		for (int left = effect.count; left > 0 && !gems.empty(); left--) {
			// A chosen gem leaves the list, so none is drawn twice, and the loop ends early when
			// the list runs out.
			size_t at = static_cast<size_t>(rand_.RandomInt(0, static_cast<int>(gems.size()) - 1));
			Gem &gem = *gems[at];
			gems.erase(gems.begin() + static_cast<long>(at));
			if (kind) {
				board_.setupGemKindType(gem, laid && laid->ofFoes ? laid->ofFoes : effect.id);
				parent.add(ActionEnum::GEM_CHANGE_KIND_TYPE, Value::table({{"gem", place(gem)}, {"kindType", gem.gemKindType}}));
			} else {
				gem.gemFactionType = std::clamp(effect.id, 1, 5);
				changed.push(gem.record());
			}
		}
		// needShuffle() is asked just when nothing matches. A stuck board goes on to the shuffle
		// below, as BOARD_RESET does directly.
		bool matches = board_.allBoom(true), isStuck = !matches && board_.needShuffle().needShuffle;
		if (!kind)
			parent.add(ActionEnum::EFFECT_BOARD_CHANGE, Value::table({{"changeList", changed},
																	  {"allGemList", board_.packAllGemList()},
																	  {"nextBoomAfterChange", matches},
																	  {"resetAfterChange", isStuck}}));
		boardStirred_ = boardStirred_ || matches;
		if (!isStuck)
			return;
	}
	Value moves = Value::list(), param = Value::table({{"shuffleMoveList", moves}});
	board_.shuffleBoard(moves);
	bool matches = board_.allBoom(true);
	Value now = board_.refused(); // the hint pair, as for a board at rest
	// A board that matches goes on bursting by itself, so the hint is given just for one at rest.
	for (const char *gem : {"gem", "gem2"})
		if (!matches)
			param.set(gem, now[gem]);
	param.set("allGemList", now["allGemList"]);
	param.set("nextBoomAfterShuffle", matches);
	parent.add(ActionEnum::EFFECT_BOARD_RESET, param);
	boardStirred_ = boardStirred_ || matches;
}

// Gems that count their rounds down go off by themselves at the end, against the heroes.
void Battle::gemRounds(ActionNode &parent)
{
	Value counted = Value::list();
	std::vector<Gem> over;
	for (Gem *gem : board_.gems())
		if (gem->roundPoints > 0) {
			gem->roundPoints--;
			counted.push(Value::table({{"row", gem->row}, {"col", gem->col}, {"roundPoints", gem->roundPoints}}));
			if (gem->roundPoints == 0)
				over.push_back(*gem);
		}
	if (counted.empty())
		return;
	parent.add(ActionEnum::GEM_ROUND_POINTS_SYNC, Value::table({{"roundPointChangeGems", counted}}));
	if (over.empty())
		return;
	ActionNode all = parent.add(ActionEnum::GEM_SELF_DESTRUCT_GROUP);
	for (const Gem &gem : over) {
		ActionNode one = all.add(ActionEnum::GEM_SELF_DESTRUCT, Value::table({{"gemRow", gem.row}, {"gemCol", gem.col}}));
		if (const GemKindRow *kind = config_->gemKind(gem.gemKindType); kind && !kind->destructEffect.empty()) {
			ActionNode group = one.add(ActionEnum::GEM_BOARD_SKILL_GROUP, Value::table({{"gem", place(gem)}}));
			Cast cast{.side = 1};
			runEffects(kind->destructEffect, cast, group);
		}
		board_.destruct(gem);
		board_.applyBoomList();
	}
	// The board is tidied and refilled once, after the last of these gems is gone: the rest drop
	// first, then new ones are made, and settle() writes the outcome into param.
	board_.cleanupAfterBoom();
	board_.gemsDrop();
	board_.createNewGems();
	Value param = Value::table();
	board_.settle(param);
	bool matches = param["nextBoom"].toBool() || param["nextBoomAfterShuffle"].toBool();
	parent.add(ActionEnum::GEM_FILL_AFTER_DESTRUCT, param);
	boardStirred_ = boardStirred_ || matches;
}

} // namespace battle
