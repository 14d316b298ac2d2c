/*
 * Chooses the player's next operation and can play a battle to its end with such choices. playOut
 * loops over nextOperation, which first looks for a hero whose skill can be cast and would be of
 * use, and otherwise has bestMove find a swap or a tap. bestMove makes its moves on the board it
 * is given, so nextOperation hands it a look-ahead board instead of the battle's own. An empty
 * operation means that there is nothing to do, and it is what ends playOut.
 */
#include "battle/BattleAssistant.h"

#include "battle/gem/GemMatchUtils.h"

using engine::Value;

namespace battle {

Value BattleAssistant::bestMove(GemBoard &board, const Worth &worth, const Rank &rank)
{
	int64_t best = -1;
	std::vector<int64_t> bestRank;
	GemCoord from, to; // no "to": a tap
	auto weigh = [&](GemCoord a, GemCoord b) {
		std::vector<int64_t> own = rank ? rank(*board.getGemByRC(a.row, a.col), board.getGemByRC(b.row, b.col)) : bestRank;
		// Ranks compare place by place and come before worth: {0, 9} beats {1, 0} whatever bursts.
		// Without a rank function own is a copy of bestRank, so the two are equal and the sum
		// alone decides.
		if (best >= 0 && own > bestRank)
			return;
		int64_t sum = 0;
		for (const Gem &gem : board.getBoomArray())
			sum += worth(gem);
		// A quarter on top, in whole numbers: 100 becomes 125, while 3 stays 3.
		if (board.needCreateSpecialGems()) // it will be worth something later
			sum += sum / 4;
		if (sum > best || own < bestRank) {
			best = sum;
			bestRank = std::move(own);
			from = a;
			to = b;
		}
	};
	for (int row = 1; row <= board.numRow(); row++)
		for (int col = 1; col <= board.numCol(); col++) {
			Gem *gem = board.getGemByRC(row, col);
			if (!gem)
				continue;
			// Looking right and down is enough to meet each pair of neighbours once.
			for (GemCoord next : {GemCoord{row, col + 1}, GemCoord{row + 1, col}})
				if (Gem *other = board.getGemByRC(next.row, next.col); other && board.exchangeGem(gem, other)) {
					weigh({row, col}, next);
					// The next move must start from the same board, so the swap is undone as soon
					// as it is weighed.
					board.takeBack(gem, other);
				}
			if (gem->isSpecial() && board.useGem(gem))
				weigh({row, col}, {});
		}
	// The first move weighed lifts best from -1, even when it is worth 0, so this means that no
	// move was found.
	if (best < 0)
		return {};
	auto cellOf = [](GemCoord at) { return Value::table({{"row", at.row}, {"col", at.col}}); };
	Value opParam = Value::table({{"curGem", cellOf(from)}});
	// Rows count from 1, so row 0 marks a tap.
	if (to.row)
		opParam.set("targetGem", cellOf(to));
	return Value::table({{"opType", to.row ? int(OpType::SWAP_GEM) : int(OpType::USE_GEM)}, {"opParam", opParam}});
}

Value BattleAssistant::bestMove(const Value &allGemList, const Value &gemKindCfgs, const Worth &worth)
{
	GemBoard board;
	board.initBoardData(allGemList, gemKindCfgs);
	return bestMove(board, worth);
}

static bool hasBuffs(const Unit &unit, int kinds)
{
	// Counts different rows, not layers: two layers of one buff and one of another make 2.
	std::vector<const BuffRow *> found;
	for (const Buff &buff : unit.buffs)
		if (!buff.row->passive && std::find(found.begin(), found.end(), buff.row) == found.end())
			found.push_back(buff.row);
	return int(found.size()) >= kinds;
}

// Healing waits until somebody needs it, revival until somebody has fallen, and who only lays buffs until somebody has room.
static bool useful(const Unit &hero, const Battle &battle, const BattleConfig &config, const AssistantPlan::Hero &plan)
{
	const SkillGroup *group = const_cast<Unit &>(hero).activeSkill();
	for (auto [id, times] : group->row->skillEffect)
		if (const SkillEffectRow *row = config.skillEffect(id)) {
			const std::vector<Unit> &reached = row->target.side == TargetRow::own ? battle.heroes() : battle.enemies();
			// The whole team is looked at, not the targets the skill would pick; one living unit
			// with too few buffs keeps the effect in play.
			if (plan.buffsEnough && std::all_of(reached.begin(), reached.end(),
												[&](const Unit &unit) { return unit.dead || hasBuffs(unit, plan.buffsEnough); }))
				continue;
			if (row->target.side != TargetRow::own)
				return true;
			for (const EffectRow &effect : row->effects)
				for (const Unit &other : battle.heroes()) {
					// Healing needs a living hero under the limit: a healBelow of 60 is compared
					// as 6000. Effects that neither heal nor revive need just a living hero.
					bool heals = effect.type == EffectTypeEnum::CURE || effect.type == EffectTypeEnum::DIRECT_CURE;
					if (effect.type == EffectTypeEnum::REVIVAL
							? other.dead
							: !other.dead && (!heals || other.healthShare() < plan.healBelow * 100))
						return true;
				}
		}
	return false;
}

Value BattleAssistant::nextOperation(const Battle &battle, const BattleConfig &config, const AssistantPlan &plan)
{
	if (battle.phase() == Battle::Phase::fallen)
		return Value::table({{"opType", int(OpType::OVER)}, {"opParam", Value::table()}});
	if (battle.phase() != Battle::Phase::input)
		return {};
	static const AssistantPlan::Hero unplanned;
	for (const Unit &hero : battle.heroes())
		if (battle.canCast(hero) && useful(hero, battle, config, plan.hero(hero) ? *plan.hero(hero) : unplanned)) {
			Value opParam = Value::table({{"caster", hero.reference()}});
			if (const Unit *target = plan.targetOf(hero, battle))
				opParam.set("target", target->reference());
			return Value::table({{"opType", int(OpType::USE_SKILL)}, {"opParam", opParam}});
		}

	int64_t strength[8] = {}, mana[8] = {};
	for (const Unit &hero : battle.heroes())
		if (!hero.dead) {
			strength[hero.faction() & 7] += 100;
			mana[hero.faction() & 7] += hero.mana() < hero.manaMax() ? 60 : 0;
		}
	int64_t reach[8][8] = {}; // by column and faction
	for (const Unit &enemy : battle.enemies())
		if (enemy.reachable())
			for (int col = enemy.xMin; col <= enemy.xMax; col++)
				for (int faction = 1; faction <= 5; faction++) {
					// With two living heroes of a faction the base is 230, which makes 690, 460 or
					// 230. Where enemies share a column, the highest value stands.
					int restrain = restrainOf(faction, enemy.faction());
					int64_t value = (30 + strength[faction]) * (restrain == RestrainType::RESTRAIN     ? 3
																: restrain == RestrainType::RESTRAINED ? 1
																									   : 2);
					reach[col][faction] = std::max(reach[col][faction], value);
				}
	GemBoard board = battle.board().lookAhead();
	Rank rank;
	if (!plan.gems.typeOrder.empty() || plan.seen < 100)
		rank = [&](const Gem &from, const Gem *to) { return plan.rankOf(board, from, to, battle); };
	// The 1 lets a bigger burst win where nothing else counts. With two living heroes of the gem's
	// faction, both short of mana, and a restrained enemy in its column: 1 + 690 + 120 = 811.
	return bestMove(
		board, [&](const Gem &gem) { return 1 + reach[gem.col & 7][gem.gemFactionType & 7] + mana[gem.gemFactionType & 7]; },
		rank);
}

bool BattleAssistant::playOut(Battle &battle, const BattleConfig &config, const std::function<void(const Value &root)> &told,
							  const AssistantPlan &plan)
{
	if (battle.phase() == Battle::Phase::ready)
		battle.operate(OpType::START_GAME, {});
	while (true) {
		// Emptied before the next operation is sought, so the roots of the last one are told
		// before the result is returned. Without a listener they are just dropped.
		for (; !battle.roots.empty(); battle.roots.pop_front())
			if (told)
				told(battle.roots.front());
		Value operation = nextOperation(battle, config, plan);
		if (!operation)
			return battle.won();
		battle.operate(operation["opType"].toInt(), operation["opParam"]);
	}
}

} // namespace battle
