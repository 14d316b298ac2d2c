#pragma once

#include "engine/draw/Painter.h"
#include "engine/node/Node.h"

#include <deque>

namespace engine {

// Leaves a trail where it has been, which fades with time.
class MotionStreak : public Node {
public:
	MotionStreak(double fadeSeconds = 0.5, double width = 20, Color color = {}, const Ref<SpriteFrame> &picture = nullptr);
	const char *kind() const override { return "MotionStreak"; }

	void reset();                                     // clears the trail
	void setUpdateEnabled(bool on) { updates_ = on; } // off: the trail stands still
	bool isUpdateEnabled() const { return updates_; }
	// The trail stays in that node's space and moves with it; without one it stays in the world.
	void setReferenceNode(const Ref<Node> &node);
	void setWidth(double width) { width_ = width; }
	void setFadeTime(double seconds) { fade_ = seconds; }
	// along the trail, its right end in front; none: soft
	void setPicture(const Ref<SpriteFrame> &picture) { picture_ = picture; }
	void update(double seconds);

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<MotionStreak>(fade_, width_); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	struct Place {
		Point at;
		double age;
	};
	std::deque<Place> trail_; // the oldest first
	double fade_, width_;
	bool updates_ = true;
	Ref<SpriteFrame> picture_;
	Ref<Node> reference_;
};

} // namespace engine
