#include "app/game/battleView/battleActions/BattleAction.h"

// What developers have changed in a battle: the changes themselves are played as ever.
namespace game::developer {

namespace {

struct BattleActionGMPropertyChange : BattleAction {};
struct BattleActionGMBuffChange : BattleAction {};

const BattleActionClass<BattleActionGMPropertyChange> property{"BattleActionGMPropertyChange"};
const BattleActionClass<BattleActionGMBuffChange> buff{"BattleActionGMBuffChange"};

} // namespace

} // namespace game::developer
