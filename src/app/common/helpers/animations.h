#pragma once

#include "engine/layout/Layouts.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Node.h"

namespace game {

// Nodes from layouts and the timelines that stand in these: effects, figures, parts of screens that move.
//
//	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_levelup", .addToObj = child("nodeTop"), .isAutoRemove = true});

// Where a layout lies; "" when there is none.
inline std::string getCCSPath(std::string_view layout)
{
	return layouts().path(layout);
}
// Shakes a lock that the player has tapped.
void playLock(Node &lock);
// A box that waits to be opened: it shakes now and then.
Ref<Action> boxShake();
// The tree of a layout under its name. Without such a layout: nothing, and a line on the console.
Ref<Node> ZadaDCreateCreatorNode(std::string_view layout);

struct CreatorAnim {
	Ref<Node> target = {};                // an existing node that plays, or...
	std::string layout = {};              // ...a new node of this layout
	Ref<Node> addToObj = {};              // its parent
	bool addCheck = false;                // plays nothing when the parent has a node of that name: loops are added once
	std::string targetName = {};          // instead of the layout's
	std::string animNodeName = "nodeAni"; // the part that moves; the whole node when there is none
	std::string animName = {};            // the first of the layout, unless given
	std::optional<double> speed = {}, duration = {};
	bool loop = false;
	std::function<void(const std::string &event)> frameCallFunc = {};
	bool isAutoRemove = false;                     // at the last frame
	std::function<void()> onAutoRemoveHandle = {}; // called after that
};
struct PlayingAnim { // empty when nothing is played
	Ref<Node> node;
	Ref<Timeline> action;
	Ref<Node> nodeAni;
};
PlayingAnim ZadaDPlayCreatorAnim(const Owner &owner, CreatorAnim params); // callbacks end with the owner

// Plays a layout's first timeline, on the given node or on a new one of that layout.
struct AnimationParam {
	bool loop = true;
	std::optional<double> speed = {}, startIndex = {}, endIndex = {}; // frames
};
Ref<Node> ZadaDCreatAnimation(std::string_view layout, const Ref<Node> &node = nullptr, const AnimationParam &params = {});
Ref<Node> ZadaDResetCsbAnimation(std::string_view layout, const Ref<Node> &node = nullptr, double frame = 1); // holds that frame

} // namespace game
