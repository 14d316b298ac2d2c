#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/SkillAction.h"

namespace game {

namespace {

// A further attack that this hit sets off has a presentation of its own.
struct BattleActionEffectHit : BattleAction {
	Tab tabSubAction(const Value &child, int index) override
	{
		if (child["actType"] != int(BattleDef::ActType::SKILL_ATTACK))
			return BattleAction::tabSubAction(child, index);
		return flow([this, child, index](Context &c) -> Flow<> {
			Ref<SkillAction> player(
				call<SkillAction>("s_" + std::to_string(index) + "_SkillAction", {}, child, battleView, 1).get());
			c.call("s2", of(child, battleView, player));
			co_return;
		});
	}
};

const BattleActionClass<BattleActionEffectHit> battleActionEffectHitEntry{"BattleActionEffectHit"};

} // namespace

} // namespace game
