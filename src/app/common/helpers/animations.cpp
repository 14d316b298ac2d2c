/*
 * Builds nodes from layouts and plays the timelines stored with them. ZadaDPlayCreatorAnim() takes
 * or makes the node, looks up its timeline, sets speed, length and callbacks, and runs it on the
 * moving part; if layout or timeline is missing, endSoon() takes care of the ending.
 * ZadaDCreatAnimation() and ZadaDResetCsbAnimation() share runOn(), which can drive a given node
 * with the timeline of a freshly loaded layout. playLock() and boxShake() are plain rotations.
 */
#include "app/common/helpers/animations.h"

#include "engine/base/Log.h"
#include "engine/base/Zones.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

void playLock(Node &lock)
{
	std::vector<Ref<Action>> turns;
	for (double degrees : {10, -10, 10, -10, 0})
		turns.push_back(rotateTo(0.1, degrees));
	// Stopped first, so that playing again in mid-shake doesn't leave two sequences turning the
	// same node. This ends the lock's other actions too.
	lock.stopAllActions();
	lock.run(sequence(std::move(turns)));
}

Ref<Action> boxShake()
{
	// One round lasts 1.25 + 4/6 + 1, about 2.92 seconds, and ends at 0 degrees so that the next
	// begins upright.
	std::vector<Ref<Action>> shake{delay(1.25)};
	for (double degrees : {5, -5, 5, 0})
		shake.push_back(rotateTo(1.0 / 6, degrees));
	shake.push_back(delay(1));
	return forever(sequence(std::move(shake)));
}

Ref<Node> ZadaDCreateCreatorNode(std::string_view layout)
{
	Zone zone("ZadaDCreateCreatorNode", layout);
	Ref<Node> node = loadLayout(layout);
	if (node)
		node->setName(std::string(layout));
	else
		reportOnce("layout " + std::string(layout), "csb 文件不存在:" + std::string(layout));
	return node;
}

static Ref<Timeline> timelineOf(const Node &node, std::string name = {})
{
	Ref<AnimationManager> manager = node.find<AnimationManager>("_animationManager");
	if (!manager)
		return {};
	auto names = manager->getAnimationNames();
	// Without a name the first timeline in the manager's list is meant.
	if (name.empty() && !names.empty())
		name = names[0];
	return manager->getAnimation(name);
}

static Ref<Node> movingPart(const Ref<Node> &node, const std::string &name)
{
	Ref<Node> part = node->find(name);
	return part ? part : node;
}

// An effect that can't be played is over at once, or who waits for its end would wait for ever.
static void endSoon(const Owner &owner, const Ref<Node> &node, const CreatorAnim &params)
{
	if (params.isAutoRemove)
		director().scheduler().after(owner, 0, [node, done = params.onAutoRemoveHandle] {
			if (node)
				node->removeFromParent();
			if (done)
				done();
		});
}

PlayingAnim ZadaDPlayCreatorAnim(const Owner &owner, CreatorAnim params)
{
	Ref<Node> node = params.target;
	if (!node) {
		// Falls back to the layout, because ZadaDCreateCreatorNode() names a node after it. So a
		// second call with addCheck finds the first node while it is still there.
		const std::string &name = params.targetName.empty() ? params.layout : params.targetName;
		if (params.addCheck && params.addToObj && params.addToObj->find(name))
			return {};
		node = ZadaDCreateCreatorNode(params.layout);
		if (!node) {
			endSoon(owner, {}, params);
			return {};
		}
	}
	if (params.addToObj)
		params.addToObj->addChild(node);
	if (!params.targetName.empty())
		node->setName(params.targetName);

	Ref<Timeline> action = timelineOf(*node, params.animName);
	if (!action) {
		reportOnce("timeline " + node->getName() + params.animName, "no timeline " + params.animName + " in " + node->getName());
		endSoon(owner, node, params);
		return {node, {}, {}};
	}
	Ref<Node> part = movingPart(node, params.animNodeName);
	if (params.speed)
		action->setSpeed(*params.speed);
	if (params.duration)
		action->setDuration(*params.duration);
	if (params.frameCallFunc)
		action->setFrameEventCallback(owner, std::move(params.frameCallFunc));
	// Bound to the node rather than to the owner, so the node is removed even when the owner has
	// ended; only done() depends on the owner's life.
	if (params.isAutoRemove)
		action->setLastFrameCallback(*node,
									 [node = node.get(), life = owner.life(), done = std::move(params.onAutoRemoveHandle)] {
										 node->removeFromParent();
										 if (done && !life.expired())
											 done();
									 });
	action->play(params.loop);
	part->run(action);
	return {node, action, part};
}

// The timeline stands in the layout, which the node may be a changed copy of.
static std::pair<Ref<Node>, Ref<Timeline>> runOn(std::string_view layout, const Ref<Node> &given)
{
	Ref<Node> made = ZadaDCreateCreatorNode(layout), node = given ? given : made;
	if (!made)
		return {given, {}};
	Ref<Timeline> action = timelineOf(*made);
	if (action)
		movingPart(node, "nodeAni")->run(action);
	return {node, action};
}

Ref<Node> ZadaDCreatAnimation(std::string_view layout, const Ref<Node> &given, const AnimationParam &params)
{
	auto [node, action] = runOn(layout, given);
	if (!action)
		return node;
	if (params.speed)
		action->setSpeed(*params.speed);
	// A range needs both ends; with one alone the whole timeline plays.
	if (params.startIndex && params.endIndex)
		action->play(*params.startIndex, *params.endIndex, params.loop);
	else
		action->play(params.loop);
	return node;
}

Ref<Node> ZadaDResetCsbAnimation(std::string_view layout, const Ref<Node> &given, double frame)
{
	auto [node, action] = runOn(layout, given);
	if (action)
		action->hold(frame);
	return node;
}

} // namespace game
