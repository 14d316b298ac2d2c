#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionEffectDamagePercent : BattleAction {}; // its children show what it does

const BattleActionClass<BattleActionEffectDamagePercent> battleActionEffectDamagePercentEntry{"BattleActionEffectDamagePercent"};

} // namespace

} // namespace game
