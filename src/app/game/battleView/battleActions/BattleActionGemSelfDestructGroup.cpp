#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionGemSelfDestructGroup : BattleAction {
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
};

const BattleActionClass<BattleActionGemSelfDestructGroup> battleActionGemSelfDestructGroupEntry{
	"BattleActionGemSelfDestructGroup"};

} // namespace

} // namespace game
