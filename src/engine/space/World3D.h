#pragma once

#include "engine/space/Node3D.h"

namespace engine {

// An eye in a World3D, which looks along its own -z.
//
// What it sees fills the world's place among the flat nodes, or a texture that sprites can show. A hidden one sees nothing.
class Camera3D : public Node3D {
public:
	const char *kind() const override { return "Camera3D"; }

	void setPerspective(double degrees, double aspect, double near, double far); // degrees: the vertical field of view
	void lookAt(Vec3 target, Vec3 up = {0, 1, 0});                               // both in the parent's space
	void setFlag(uint16_t flag) { flag_ = flag; }                                // draws what has it in its camera mask
	void setDepth(int depth) { depth_ = depth; }                                 // the lower ones draw first
	int getDepth() const { return depth_; }
	void setTarget(const Ref<Texture> &texture, Color clear = {0, 0, 0, 0}); // none: the picture itself
	const Ref<Texture> &getTarget() const { return target_; }
	// Where a point of the world is seen, in points of the world's place; nothing when it is behind the eye.
	std::optional<Point> project(Vec3 point) const;

	void see(Painter &painter, const DrawState &state, const View3D::Frame &frame, const std::function<void()> &walk) const;

protected:
	Ref<Node> makeClone() const override { return make<Camera3D>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Matrix lens_ = Matrix::perspective(60, 1, 0.1, 1000);
	uint16_t flag_ = 1 << 1;
	int depth_ = 0;
	Ref<Texture> target_;
	Color clear_;
};

// A world in space among the flat nodes: what its cameras see is drawn at its place in their order.
//
// Its content size is the frame that a camera's picture fills, or the screen when it has none. The world doesn't end there:
// it goes on as far as anything is drawn, unless the node clips.
class World3D : public Node {
public:
	const char *kind() const override { return "World3D"; }
	Rect frame() const;

protected:
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	Ref<Node> makeClone() const override { return make<World3D>(); }
};

} // namespace engine
