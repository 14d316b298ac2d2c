#include "battle/BattleAssistant.h"

#include "battle/gem/GemMatchUtils.h"

using engine::Value;

namespace battle {

Value BattleAssistant::bestMove(GemBoard &board, const Worth &worth)
{
	int64_t best = -1;
	GemCoord from, to; // no "to": a tap
	auto weigh = [&](GemCoord a, GemCoord b) {
		int64_t sum = 0;
		for (const Gem &gem : board.getBoomArray())
			sum += worth(gem);
		if (board.needCreateSpecialGems()) // it will be worth something later
			sum += sum / 4;
		if (sum > best) {
			best = sum;
			from = a;
			to = b;
		}
	};
	for (int row = 1; row <= board.numRow(); row++)
		for (int col = 1; col <= board.numCol(); col++) {
			Gem *gem = board.getGemByRC(row, col);
			if (!gem)
				continue;
			for (GemCoord next : {GemCoord{row, col + 1}, GemCoord{row + 1, col}})
				if (Gem *other = board.getGemByRC(next.row, next.col); other && board.exchangeGem(gem, other)) {
					weigh({row, col}, next);
					board.takeBack(gem, other);
				}
			if (gem->isSpecial() && board.useGem(gem))
				weigh({row, col}, {});
		}
	if (best < 0)
		return {};
	auto cellOf = [](GemCoord at) { return Value::table({{"row", at.row}, {"col", at.col}}); };
	Value opParam = Value::table({{"curGem", cellOf(from)}});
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

// Healing waits until somebody needs it, revival until somebody has fallen.
static bool useful(const Unit &hero, const Battle &battle, const BattleConfig &config)
{
	const SkillGroup *group = const_cast<Unit &>(hero).activeSkill();
	for (auto [id, times] : group->row->skillEffect)
		if (const SkillEffectRow *row = config.skillEffect(id)) {
			if (row->target.side != TargetRow::own)
				return true;
			for (const EffectRow &effect : row->effects)
				for (const Unit &other : battle.heroes()) {
					bool heals = effect.type == EffectTypeEnum::CURE || effect.type == EffectTypeEnum::DIRECT_CURE;
					if (effect.type == EffectTypeEnum::REVIVAL ? other.dead
															   : !other.dead && (!heals || other.healthShare() < 7500))
						return true;
				}
		}
	return false;
}

Value BattleAssistant::nextOperation(const Battle &battle, const BattleConfig &config)
{
	if (battle.phase() == Battle::Phase::fallen)
		return Value::table({{"opType", int(OpType::OVER)}, {"opParam", Value::table()}});
	if (battle.phase() != Battle::Phase::input)
		return {};
	for (const Unit &hero : battle.heroes())
		if (battle.canCast(hero) && useful(hero, battle, config))
			return Value::table({{"opType", int(OpType::USE_SKILL)}, {"opParam", Value::table({{"caster", hero.reference()}})}});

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
					int restrain = restrainOf(faction, enemy.faction());
					int64_t value = (30 + strength[faction]) * (restrain == RestrainType::RESTRAIN     ? 3
																: restrain == RestrainType::RESTRAINED ? 1
																									   : 2);
					reach[col][faction] = std::max(reach[col][faction], value);
				}
	GemBoard board = battle.board().lookAhead();
	return bestMove(
		board, [&](const Gem &gem) { return 1 + reach[gem.col & 7][gem.gemFactionType & 7] + mana[gem.gemFactionType & 7]; });
}

bool BattleAssistant::playOut(Battle &battle, const BattleConfig &config, const std::function<void(const Value &root)> &told)
{
	if (battle.phase() == Battle::Phase::ready)
		battle.operate(OpType::START_GAME, {});
	while (true) {
		for (; !battle.roots.empty(); battle.roots.pop_front())
			if (told)
				told(battle.roots.front());
		Value operation = nextOperation(battle, config);
		if (!operation)
			return battle.won();
		battle.operate(operation["opType"].toInt(), operation["opParam"]);
	}
}

} // namespace battle
