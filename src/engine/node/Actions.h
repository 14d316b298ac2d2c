#pragma once

#include "engine/node/Action.h"
#include "engine/node/Easing.h"

#include <functional>
#include <vector>

namespace engine {

// What nodes do over time: node.run(sequence({moveTo(0.3, {100, 0}), call([this] { arrived(); }), removeSelf()}));
//
// run() itself applies the value at time 0, so a change of 0 seconds is done when run() returns. The rest follows
// from the next frame on. Time that a step leaves over counts for the next step, so loops of equal length stay
// together. A wait of 0 seconds ends on the next frame. One object serves one node: copy() it for others.

Ref<Action> moveTo(double seconds, Point position);
Ref<Action> moveBy(double seconds, Point distance); // adds up with other moves of the node
Ref<Action> bezierTo(double seconds, Point control1, Point control2, Point end);
Ref<Action> jumpTo(double seconds, Point position, double height, int jumps = 1);
Ref<Action> jumpBy(double seconds, Point distance, double height, int jumps = 1);
Ref<Action> scaleTo(double seconds, double scale);
Ref<Action> scaleTo(double seconds, double x, double y);
Ref<Action> rotateTo(double seconds, double degrees);
Ref<Action> rotateBy(double seconds, double degrees);
Ref<Action> rotateTo(double seconds, Vec3 degrees);
Ref<Action> rotateBy(double seconds, Vec3 degrees);
Ref<Action> fadeIn(double seconds); // to 255
Ref<Action> fadeOut(double seconds);
Ref<Action> fadeTo(double seconds, double opacity);
Ref<Action> tintTo(double seconds, Color color);

Ref<Action> place(Point position);
Ref<Action> show();
Ref<Action> hide();
Ref<Action> delay(double seconds);
Ref<Action> call(std::function<void()> callback);
Ref<Action> removeSelf();

Ref<Action> sequence(std::vector<Ref<Action>> actions);
Ref<Action> together(std::vector<Ref<Action>> actions);
Ref<Action> repeat(int times, Ref<Action> action);
Ref<Action> forever(Ref<Action> action); // a pass that takes no time runs once a frame
Ref<Action> eased(Ref<Action> action, Easing easing);
Ref<Action> eased(Ref<Action> action, std::string_view easing, double rate = 2);

// Any other change: begin() is called at the start and returns what applies each fraction: 0 to 1, with some easings beyond.
using Progress = std::function<void(double fraction)>;
Ref<Action> change(double seconds, std::function<Progress(Node &)> begin);

} // namespace engine
