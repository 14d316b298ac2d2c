#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/battleActions/BattleAction.h"

// What developers have changed in a battle: the changes themselves are played as ever.
namespace game::developer {

namespace {

struct BattleActionGMPropertyChange : BattleAction {};
struct BattleActionGMBuffChange : BattleAction {
	void play() override
	{
		BattleLogs::tell([this] { return "BattleActionGMBuffChange " + actionData.dump(); });
	}
};

const BattleActionClass<BattleActionGMPropertyChange> property{"BattleActionGMPropertyChange"};
const BattleActionClass<BattleActionGMBuffChange> buff{"BattleActionGMBuffChange"};

} // namespace

} // namespace game::developer
