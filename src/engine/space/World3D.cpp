/*
 * Draws a world in space once for each visible camera below it. World3D::drawChildren gathers the
 * cameras, sorts them and hands each one a frame and a walk over the children; Camera3D::see opens
 * a view around that walk, on the current picture or on a texture.
 */
#include "engine/space/World3D.h"

#include "engine/draw/Painter.h"
#include "engine/node/Director.h"

namespace engine {

void Camera3D::setPerspective(double degrees, double aspect, double near, double far)
{
	lens_ = Matrix::perspective(degrees, aspect, near, far);
}

void Camera3D::lookAt(Vec3 target, Vec3 up)
{
	// Works from the position of this moment, so place the camera first and call again after it
	// moves.
	setRotation3D(Matrix::looking(getPosition3D(), target, up).degrees());
}

void Camera3D::setTarget(const Ref<Texture> &texture, Color clear)
{
	target_ = texture;
	clear_ = clear;
}

std::optional<Point> Camera3D::project(Vec3 point) const
{
	const Node *world = getParent();
	while (world && !dynamic_cast<const World3D *>(world))
		world = world->getParent();
	// Dividing by depth gives -1 to 1 across the frame: 0.5 in a frame 800 wide lands at 600. At
	// or behind the eye the division would make no sense, so nothing is returned.
	auto [at, depth] = (lens_ * worldMatrix().inverse()).homogeneous(point);
	if (!world || depth <= 0)
		return {};
	Rect frame = static_cast<const World3D *>(world)->frame();
	return Point{frame.x + (at.x / depth + 1) / 2 * frame.width, frame.y + (at.y / depth + 1) / 2 * frame.height};
}

void Camera3D::see(Painter &painter, const DrawState &state, const View3D::Frame &frame, const std::function<void()> &walk) const
{
	Matrix toEye = worldMatrix().inverse();
	if (!target_) {
		View3D view(painter, toEye, lens_, {frame.points, state.world}, flag_);
		walk();
		return;
	}
	Rect whole{0, 0, double(target_->width()), double(target_->height())};
	painter.beginTexture(target_, whole, clear_);
	{
		// The block ends the view before endTexture, while the texture is still being drawn to.
		View3D view(painter, toEye, lens_, {whole, {}}, flag_);
		walk();
	}
	painter.endTexture();
}

// The target isn't copied, so a clone draws to the picture itself until it gets a texture of its
// own.
void Camera3D::copyTo(Node &copy) const
{
	auto &other = static_cast<Camera3D &>(copy);
	other.lens_ = lens_;
	other.flag_ = flag_;
	other.depth_ = depth_;
	Node3D::copyTo(copy);
}

void Camera3D::onDispose()
{
	target_ = nullptr;
	Node3D::onDispose();
}

Rect World3D::frame() const
{
	Size size = getContentSize();
	if (size.width <= 0 || size.height <= 0)
		size = director().screen().realSize;
	return {0, 0, size.width, size.height};
}

static void findCameras(const Node &below, std::vector<const Camera3D *> &into)
{
	for (auto &child : below.getChildren()) {
		// A hidden node hides the cameras in its whole branch.
		if (!child->isVisible())
			continue;
		if (auto camera = dynamic_cast<const Camera3D *>(child.get()))
			into.push_back(camera);
		findCameras(*child, into);
	}
}

void World3D::drawChildren(Painter &painter, const DrawState &state, size_t, size_t last)
{
	// A call that stops short of the last child draws nothing; the one that reaches it draws from
	// child 0.
	if (last < getChildren().size())
		return; // all of them at once
	std::vector<const Camera3D *> cameras;
	findCameras(*this, cameras);
	// Stable, so cameras of equal depth keep their order in the tree.
	std::stable_sort(cameras.begin(), cameras.end(), [](auto a, auto b) { return a->getDepth() < b->getDepth(); });
	for (auto camera : cameras)
		camera->see(painter, state, {frame(), {}}, [&] { Node::drawChildren(painter, state, 0, last); });
}

} // namespace engine
