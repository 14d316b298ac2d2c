/*
 * Chooses the next operation for a side that plays by itself. A hero whose skill is ready goes
 * first; otherwise each gem gets a value from the living heroes and enemies, and BattleAssistant
 * picks the move by these values.
 */
#include "app/game/battleView/BattleAssistantUtils.h"

#include "app/common/ConfigManager.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "battle/BattleAssistant.h"

namespace game::BattleAssistantUtils {

Value getAutoBattleOPCmd(const BattleView &view)
{
	if (auto hero = view.heroView->getCanPlaySkillHero())
		return Value::table(
			{{"opType", int(BattleDef::OpType::USE_SKILL)}, {"opParam", Value::table({{"caster", hero->getIDInfo()}})}});
	return getBestMove(view);
}

// Gems count for the enemies in their column, the more the better their element suits, and for the heroes who gain mana.
Value getBestMove(const BattleView &view, bool onlyForHeroes)
{
	// Indexed by faction and by column; the & 7 keeps each index within the 8 places. A hero with
	// full mana adds less, since he gains less from more: one full and one not full of the same
	// faction make 260.
	int64_t strength[8] = {}, reach[8][8] = {};
	for (auto &hero : view.heroView->getLivingUnits())
		strength[hero->factionType & 7] += hero->isMPFull ? 100 : 160;
	for (auto &enemy : view.enemyView->getLivingUnits())
		for (int col = enemy->hitRange_xMin; col <= enemy->hitRange_xMax; col++)
			for (int faction = 1; faction <= 5; faction++) {
				int restrain = battle::restrainOf(faction, enemy->factionType);
				int64_t factor = restrain == BattleDef::RestrainType::RESTRAIN     ? 3
								 : restrain == BattleDef::RestrainType::RESTRAINED ? 1
																				   : 2;
				// Enemies that share a column don't add up, the best target counts. With strength
				// 260 against an enemy this faction beats, it is 3 * (30 + 260) = 870.
				reach[col & 7][faction] = std::max(reach[col & 7][faction], factor * (30 + strength[faction]));
			}
	Value board = GameBattle::current()->gemClient->gemBoard.getAllGemList();
	return battle::BattleAssistant::bestMove(board, gConfig->getServerTable("gem_kind"), [&](const battle::Gem &gem) -> int64_t {
		if (onlyForHeroes && !strength[gem.gemFactionType & 7])
			return -1; // of such alone no move is worth anything
		// Following that example, a gem there is worth 1 + 870 + 260 / 4 = 936. The 1 keeps gems
		// that reach nobody above zero.
		return 1 + reach[gem.col & 7][gem.gemFactionType & 7] + strength[gem.gemFactionType & 7] / 4;
	});
}

} // namespace game::BattleAssistantUtils
