#pragma once

#include "app/common/helpers/animations.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/View.h"

#include <optional>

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
	SkillActionBase(Value node, ViewRef<BattleView> view, int index);

	// --- waits by name
	TabOf<Value> tabWaitTriggerEvent(const std::string &key); // puts out what the trigger gives
	void triggerWaitContext(const std::string &key, const Value &params = {});
	Tab tabProxyOfEffectShow(); // until the script has ended; at once when there is none

	// --- who takes part
	Value getTargets() const { return actParam["targets"]; }
	Value getTarget(int targetIndex = 1) const { return actParam["targets"].at(targetIndex); }
	int getMainTargetIndex() const;
	Value getCaster() const { return actParam["caster"]; }
	ViewRef<BattleChar> getCasterNode() const;
	ViewRef<BattleChar> getTargetNode(int targetIndex = 1) const;
	int getCasterAttributeType() const; // its element
	std::string getCasterBattleSide() const;
	std::string getTargetBattleSide() const; // of the first one

	// --- effects, from a block of a record: see docs/battle.md
	using OnFrameEvent = std::function<void(const std::string &event, double rotation)>;
	TabOf<double> tabEfx_waitEvent(const Value &param,
								   const OnFrameEvent &onFrameEvent = {}); // up to its "Next"; puts out how it is turned
	TabOf<double> tabEfx_moveToTarget(const Value &param);                 // it flies; up to its arrival
	void playSkillSFX(const std::string &name) const;
	void playBlackEffect(const Value &efxParams) const; // goes on when the player has ended
	void playShakerEffect(const Value &efxParams) const;
	// How they take it: flash {flashTime, flashFadeTime}, both optional.
	void playAttackedOfTarget(int targetIndex, const Value &flash = {}) const;
	void playAttackedOfAllTargets(const Value &flash = {}) const;
	void playNormalAttackWeaponHit(int weapon) const; // sounds like that WeaponCategory

	// --- where they stand, in the space of the battle's content node
	Point getEfxPosByType(const Value &efxPosType, const Value &param) const;
	Ref<Node> getEfxTargetNode(const Value &efxPosType,
							   const Value &param) const; // the parent: a unit, or the layer of effects

	Value actionData, actParam;
	ViewRef<BattleView> battleView;
	int skillIndex;
	const int skillUID; // tells players apart in the log, where they stand side by side

protected:
	void startEffectShow(const Tab &script) { call("effectShow", script); }
	void releaseAllWaits(); // at the player's end: a script that forgot a target holds up no battle

private:
	Flow<double> waitEvent(Context &c, Value param, OnFrameEvent onFrameEvent);
	Flow<double> moveToTarget(Context &c, Value param);
	// What is seen of a block: a layout, or a video on a node of its own.
	struct Effect {
		Ref<Node> node, nodeAni; // as a whole; the part that moves
		Ref<Timeline> timeline;
		Ref<VideoSprite> video;
		double seconds() const; // of the battle's time
		void listen(const Owner &owner, const std::function<void(const std::string &event)> &callback) const;
	};
	Effect addEfxNode(const Value &param, bool isFlying) const;
	Effect addLayout(const Value &param, bool isFlying) const;
	Effect addVideo(const Value &param) const;
	void setEfxNodeTransform(const Effect &effect, const Value &param) const;
	std::optional<double> rotationOf(Point at, const Value &param) const;
	Point scaleOf(const Node &node, Point at, const Value &param) const;
	Point unitPos(const Value &reference, int areaPosition) const;
	Point standInPos(int areaPosition) const;

	std::map<std::string, std::vector<Ref<vandoContext>>> waitTriggerContexts_;
};

} // namespace game
