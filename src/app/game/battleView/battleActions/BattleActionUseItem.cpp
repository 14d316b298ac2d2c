#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

// A thing is used in the battle: what its skill does follows as this action's children.
struct BattleActionUseItem : BattleAction {
	Flow<> tabAction(Context &c) override
	{
		co_await c.call("use", flow([this](Context &inner) { return BattleAction::tabAction(inner); }));
		battleView->items->onShown(actParam["itemID"].toInt());
	}
};

const BattleActionClass<BattleActionUseItem> battleActionUseItemEntry{"BattleActionUseItem"};

} // namespace

} // namespace game
