#include "app/game/battleView/skills/SkillActionBase.h"

#include "app/game/battleView/BattleChar.h"
#include "app/game/battleView/BattleView.h"

namespace game {

SkillActionBase::SkillActionBase(Value node, engine::ViewRef<BattleView> view, int index)
	: actionData(std::move(node)), actParam(actionData["actParam"]), battleView(std::move(view)), skillIndex(index)
{
}

TabOf<Value> SkillActionBase::tabWaitTriggerEvent(const std::string &key)
{
	return Tab{{"s1",
				[this, player = life(), key](Context &c) {
					if (player.expired() || isStopped())
						c.stop();
					else
						waitTriggerContexts_[key].emplace_back(&c);
				}},
			   {"event", g_t::empty_event}};
}

void SkillActionBase::releaseAllWaits()
{
	for (auto &[key, contexts] : std::exchange(waitTriggerContexts_, {}))
		for (auto &waiting : contexts)
			waiting->stop();
}

void SkillActionBase::triggerWaitContext(const std::string &key, const Value &params)
{
	for (auto &waiting : std::exchange(waitTriggerContexts_[key], {}))
		if (waiting->alive()) {
			waiting->output(params);
			waiting->stop();
		}
}

Tab SkillActionBase::tabProxyOfEffectShow()
{
	return hasSub("effectShow") ? tabProxy("effectShow") : Tab();
}

engine::ViewRef<BattleChar> SkillActionBase::getCasterNode() const { return battleView->getCharNodeByInfo(getCaster()); }

engine::ViewRef<BattleChar> SkillActionBase::getTargetNode(int targetIndex) const
{
	return battleView->getCharNodeByInfo(getTarget(targetIndex));
}

int SkillActionBase::getCasterAttributeType() const
{
	auto caster = getCasterNode();
	return caster && caster->factionType ? caster->factionType : 1;
}

} // namespace game
