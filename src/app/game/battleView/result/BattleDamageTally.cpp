/*
 * Adds up the damage done to the defending side and shows the sum as a rolling number. countBlow
 * reads the damage from a blow's record, finds the tally in the battle view and passes the damage
 * on, and to the boss's own sum as well if the target is a boss that can't fall.
 */
#include "app/game/battleView/result/BattleDamageTally.h"

#include "app/common/helpers/numberTexts.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleBoss.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

namespace game {

void BattleDamageTally::init(int battleType)
{
	node.setVisible(battleType == BattleTypeEnum::MYTH_BOSS);
}

// The number swells and rolls on from the former sum.
void BattleDamageTally::accumulateDamage(const Value &target, int64_t damage)
{
	// Healing comes out as 0 or less and doesn't lower the sum.
	if (target["battleSide"] != BattleDef::BattleSide::DEFENDER || damage <= 0)
		return;
	int64_t before = std::exchange(cumulativeDamage_, cumulativeDamage_ + damage);
	roll(*child<Label>("labCumulativeDamage"), before, cumulativeDamage_);
}

void BattleDamageTally::roll(Label &number, int64_t from, int64_t to)
{
	auto rolling = [from, to](Node &on) {
		// Rounded up on the way and exact at the end: from 100 to 110, a quarter of the way shows
		// 103.
		return [&label = static_cast<Label &>(on), from, to](double part) {
			label.setString(ZadaDGetThousandsDivideStr(double(from) + std::ceil(double(to - from) * part)));
		};
	};
	// A new blow cuts off the former roll, whose end value is where this one starts.
	number.stopAllActions();
	number.run(sequence({scaleTo(0.1, 1.5), change(0.5, rolling)}));
	number.run(sequence({delay(0.35), scaleTo(0.1, 1)}));
}

void BattleDamageTally::countBlow(const BattleView &view, const Value &target, const Value &effect)
{
	auto unit = view.getCharNodeByInfo(target);
	bool isEndless = unit && unit->isNoDead;
	// A change of health of -300 counts as 300.
	int64_t damage = isEndless ? effect["HP"].toWhole() : -effect["hpChange"].toWhole();
	view.child("nodeCumulativeDamage")->as<BattleDamageTally>()->accumulateDamage(target, damage);
	if (auto *boss = isEndless ? dynamic_cast<BattleBoss *>(unit.get()) : nullptr)
		boss->changeCumulativeDamage(damage);
}

} // namespace game
