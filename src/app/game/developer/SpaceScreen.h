#pragma once

#include "app/common/math/Quat.h"
#include "app/common/ui/basePanel.h"
#include "engine/node/Touch.h"
#include "engine/space/Node3D.h"

namespace game::developer {

// Base of the screens that show things in space: a way back, and drags that turn or move what stands there.
class SpaceScreen : public basePanel {
protected:
	explicit SpaceScreen(Node &layout);
	virtual void onDrag(const Touch &) {}
	virtual void onDragEnd() {}

	// Drags to the side turn a thing about its upright axis, 270 degrees in 320 points. They add up.
	void turnByDrag(const Touch &touch, Node &thing) const;
	void keepTurn(const Node &thing) { turned_ = thing.getRotation3D().y; }

private:
	double turned_ = 0; // at the end of the last drag
};

// Red to the right, green upwards, blue towards the viewer.
void VellDraw3DAxis(Node &node);
void VellDraw3DLineList(Node &parent, const std::vector<Vec3> &points); // a red line from each to the next

// Turns as quaternions.
math::Quat getRotationQuat(const Matrix &matrix);
void setRotationQuat(Node &node, const math::Quat &turn);

} // namespace game::developer
