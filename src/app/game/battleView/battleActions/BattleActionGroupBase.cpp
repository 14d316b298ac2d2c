#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/SkillGroupAction.h"

namespace game {

Flow<> BattleActionGroupBase::tabBattleAction(Context &c)
{
	co_await callDetail(c);
	Ref<SkillGroupAction> group(c.call<SkillGroupAction>("s4", {}, actionData, battleView, 1).get());
	int index = 0;
	for (const Value &child : actionData["subActions"].items()) {
		index++;
		c.call("sWait_" + std::to_string(index) + "_sSub", flow([this, group, index, child](Context &inner) -> Flow<> {
				   Value player = co_await inner.call("s2", group->tabWaitSubSkill(index));
				   Ref<SkillAction> skillPlayer = unpack<Ref<SkillAction>>(player);
				   co_await inner.call("s4", of(child, battleView, skillPlayer));
			   }));
	}
}

} // namespace game
