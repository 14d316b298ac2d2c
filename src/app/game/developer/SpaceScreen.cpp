/*
 * Passes drags on "touchArea" to the virtual onDrag and onDragEnd of the derived screen, and
 * offers helpers for turning, axes, lines and quaternions. A screen that turns something calls
 * turnByDrag during the drag and keepTurn at its end.
 */
#include "app/game/developer/SpaceScreen.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"

namespace game::developer {

SpaceScreen::SpaceScreen(Node &layout) : basePanel(layout)
{
	child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
	director().touches().listen(*child("touchArea"), {.began = [](const Touch &) { return true; },
													  .moved = [this](const Touch &touch) { onDrag(touch); },
													  .ended =
														  [this](const Touch &touch) {
															  // Logs how far the touch went and how many pixels
															  // make one point.
															  const ScreenMetrics &screen = director().screen();
															  log("distance ----- = " + format("%f", {touch.travel()}));
															  log(format("%f", {screen.sizeInPixels.width / screen.size.width}));
															  onDragEnd();
														  },
													  .cancelled = [this](const Touch &) { onDragEnd(); },
													  .swallow = true});
}

void SpaceScreen::turnByDrag(const Touch &touch, Node &thing) const
{
	// Measured from the start of the touch, not from the last move: 160 points to the right give
	// 135 degrees. turned_ must therefore stay unchanged during the drag, and without keepTurn at
	// the end the next drag would begin at the old angle.
	double degrees = (touch.current.x - touch.start.x) / 320 * 270;
	// A turn of one degree or less is ignored, so a slightly unsteady tap doesn't move the thing.
	if (std::abs(degrees) > 1)
		thing.setRotation3D({0, turned_ + degrees, 0});
}

void VellDraw3DAxis(Node &node)
{
	constexpr double far = 10000;
	// The red and green lines begin at the origin, while the blue one runs through it to both
	// sides.
	auto axes = make<Model3D>(
		Mesh3D::of({{{}, {far, 0, 0}, {255, 0, 0}}, {{}, {0, far, 0}, {0, 255, 0}}, {{0, 0, -far}, {0, 0, far}, {0, 0, 255}}}));
	node.addChild(axes, -100, node.getName() + "_debugDrawNode");
}

void VellDraw3DLineList(Node &parent, const std::vector<Vec3> &points)
{
	// A line needs two points; from there on, n points give n - 1 pieces.
	if (points.size() < 2)
		return;
	std::vector<Mesh3D::Line> lines;
	for (size_t i = 1; i < points.size(); i++)
		lines.push_back({points[i - 1], points[i], {255, 0, 0}});
	parent.addChild(make<Model3D>(Mesh3D::of(lines)), -100, parent.getName() + "_debugDrawNode");
}

math::Quat getRotationQuat(const Matrix &matrix)
{
	math::Vec3 axes[3];
	// Normalizing each axis takes the scale out of the matrix, so that only the turn goes into the
	// quaternion.
	for (int column = 0; column < 3; column++)
		axes[column] = math::Vec3(matrix.at(column, 0), matrix.at(column, 1), matrix.at(column, 2)).normalize();
	math::Quat turn;
	return math::Quat::fromAxes_s(turn, axes[0], axes[1], axes[2]);
}

void setRotationQuat(Node &node, const math::Quat &turn)
{
	math::Vec3 axis;
	// The call fills in axis and returns the angle; the turning matrix made from both then yields
	// the degrees that the node takes.
	double angle = math::Quat::getAxisAngle_s(axis, turn);
	node.setRotation3D(Matrix::turning({axis.x, axis.y, axis.z}, angle).degrees());
}

} // namespace game::developer
