#pragma once

#include "engine/node/View.h"

namespace engine {
class ParallaxNode;
} // namespace engine

namespace game {

// A land in seven layers that move as the device is tilted, the near ones farther than the far ones. It stands on a layout with a
// "mapLayer", and in it "layer1", the farthest, to "layer7", each where it stands while the device is held straight.
class BattleBackground : public View {
public:
	explicit BattleBackground(Node &layout);
	~BattleBackground() override;
	// So many points farther, but never farther than that from where it began. A tilt does it by itself.
	void push(Point by, Point most = {15, 5});

private:
	Ref<ParallaxNode> parallax_;
	Point target_;
	bool isOdd_ = false;
};

} // namespace game
