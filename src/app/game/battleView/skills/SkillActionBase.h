#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

namespace game {

class BattleChar;
class BattleView;

// Base of the two players of skill effects: of one sub-skill (SkillAction) and of a whole group (SkillGroupAction).
//
// A player finds the script of its effect (skillActionConfig) and runs it as its child "effectShow". The script shows
// what there is to see and triggers the waits of the battle actions: what nobody waits for is lost, so it lets a frame
// pass before its first trigger.
class SkillActionBase : public vandoContext {
public:
	SkillActionBase(Value node, engine::ViewRef<BattleView> view, int index);

	// --- waits by name
	TabOf<Value> tabWaitTriggerEvent(const std::string &key); // puts out what the trigger gives
	void triggerWaitContext(const std::string &key, const Value &params = {});
	Tab tabProxyOfEffectShow(); // until the script has ended; at once when there is none

	// --- who takes part
	Value getTargets() const { return actParam["targets"]; }
	Value getTarget(int targetIndex = 1) const { return actParam["targets"].at(targetIndex); }
	Value getCaster() const { return actParam["caster"]; }
	engine::ViewRef<BattleChar> getCasterNode() const;
	engine::ViewRef<BattleChar> getTargetNode(int targetIndex = 1) const;
	int getCasterAttributeType() const; // its element

	Value actionData, actParam;
	engine::ViewRef<BattleView> battleView;
	int skillIndex;

protected:
	void startEffectShow(const Tab &script) { call("effectShow", script); }
	void releaseAllWaits(); // at the player's end: a script that forgot a target holds up no battle

private:
	std::map<std::string, std::vector<Ref<vandoContext>>> waitTriggerContexts_;
};

} // namespace game
