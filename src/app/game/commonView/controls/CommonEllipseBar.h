#pragma once

#include "engine/draw/ClippingNode.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

#include <optional>

namespace game {

// A ring that fills from its top, with a spark at its end and a glow within. set3DRotation() lays it down, so that it looks like
// an ellipse. It stands on the layout of its name, or on a node that has the same children.
//
// The layout's own filling is always whole; setFrameBar(), or setFrameBarVideo() for one that moves, brings one that grows.
class CommonEllipseBar : public View {
public:
	static ViewRef<CommonEllipseBar> create(); // on a layout of its own
	explicit CommonEllipseBar(Node &layout);

	void setPercent(double percent);
	double getPercent() const { return percent_; }
	void setRadius(double radius); // and empties it
	void setDir(int dir);          // 1: as the layout has it; else it turns the other way, as at first in Arabic
	void set3DRotation(Vec3 degrees = {73, 0, 0}) { node.setRotation3D(degrees); }
	void setNodeEffectVisible(bool visible) { effect_->setVisible(visible); }

	void setFrameBarBase(const std::string &picture = "frame_xy_jd_02.png") { base_->setSpriteFrame(picture, false); }
	void setFrameBar(const std::string &picture = "frame_xy_jd_01.png");
	void setFrameBarVideo(const Ref<Node> &video, std::optional<Point> at = {}); // an ended one changes nothing
	// Flames on both sides of the filling: frames by the format's number, over and over.
	void setFrameAnimation(const std::string &picture = "dh_xueyuanyjf1_00.png",
						   const std::string &format = "dh_xueyuanyjf1_%.2d.png", int first = 0, int last = 14);

private:
	void setFilling(const Ref<Node> &filling);

	Ref<Sprite> base_ = child<Sprite>("frame_base");
	Ref<Node> bar_ = child("Node_bar"), effect_ = child("Node_effect"), light_ = child("Node_light");
	Ref<ClippingNode> mask_ = make<ClippingNode>();
	Ref<DrawNode> sector_ = make<DrawNode>();
	double percent_ = 0, radius_ = 0;
	int dir_ = 1;
};

} // namespace game
