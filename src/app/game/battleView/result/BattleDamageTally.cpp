#include "app/game/battleView/result/BattleDamageTally.h"

#include "app/common/helpers/numberTexts.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

namespace game {

void BattleDamageTally::init(int battleType)
{
	node.setVisible(battleType == BattleTypeEnum::MYTH_BOSS);
}

// The number swells and rolls on from the former sum.
void BattleDamageTally::accumulateDamage(const Value &target, int64_t damage)
{
	if (target["battleSide"] != BattleDef::BattleSide::DEFENDER || damage <= 0)
		return;
	int64_t from = cumulativeDamage_, to = cumulativeDamage_ += damage;
	auto number = child<Label>("labCumulativeDamage");
	number->stopAllActions();
	auto roll = [from, to](Node &on) {
		return [&label = static_cast<Label &>(on), from, to](double part) {
			label.setString(ZadaDGetThousandsDivideStr(double(from) + std::ceil(double(to - from) * part)));
		};
	};
	number->run(sequence({scaleTo(0.1, 1.5), change(0.5, roll)}));
	number->run(sequence({delay(0.35), scaleTo(0.1, 1)}));
}

} // namespace game
