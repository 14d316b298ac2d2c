/*
 * Converts places between nodes, world and screen by two tools: the matrix of a node with all its
 * parents, and the meeting of a sight line with a plane. A touch becomes a line from the eye that
 * is cut with the tilted ground; a world point is seen where its line cuts the screen. The 2DOr3D
 * forms choose between this and the flat conversions at each call.
 */
#include "app/common/util/util_3d.h"

#include "app/constdef/GlobalVal.h"
#include "app/constdef/wholeDefine.h"
#include "engine/node/Director.h"

namespace game {
using math::Mat4;

std::optional<Vec3> VellRayIntersectsPlane(const Ray &ray, const Plane &plane)
{
	// The direction needn't have length 1, as its length cancels out. From (0, 0, 10) along (0, 0,
	// -5) to z = 0, d is -5 and the factor -10 / -5 = 2, which gives (0, 0, 0). A line nearly
	// along the plane has no answer.
	double d = ray.direction.dot(plane.normal);
	if (std::abs(d) < 0.000001)
		return {};
	return pAdd3D(ray.origin, pMul3D(ray.direction, pSub3D(plane.pos, ray.origin).dot(plane.normal) / d));
}

Mat4 nodeToWorld3D(const Node &node)
{
	constexpr double radians = math::PI / 180;
	Vec3 turn = node.getRotation3D();
	Mat4 m;
	// Without a turn about x or y the node's own flat transform is enough; z passes through
	// unchanged.
	if (turn.x == 0 && turn.y == 0) {
		Affine flat = node.transform();
		m = {flat.a, flat.b, 0, 0, flat.c, flat.d, 0, 0, 0, 0, 1, 0, flat.tx, flat.ty, 0, 1};
	} else {
		Size size = node.getContentSize();
		Vec3 pivot(node.getAnchorPoint().x * size.width, node.getAnchorPoint().y * size.height), at(node.getPosition());
		// The order matters: a point is first taken relative to the pivot, then scaled, turned
		// about x, y and z, and moved last. Where the anchor isn't honoured the position means the
		// corner, so the pivot is added.
		m.translate(node.isAnchorHonoured() ? at : at.clone().add(pivot));
		Mat4::rotateZ_s(m, m, -turn.z * radians); // nodes turn clockwise
		Mat4::rotateY_s(m, m, turn.y * radians);
		Mat4::rotateX_s(m, m, turn.x * radians);
		m.scale({node.getScaleX(), node.getScaleY(), 1});
		Mat4::transform_s(m, m, pivot.negative());
	}
	// Goes up to the root, so the cost of each conversion grows with the depth of the node.
	return node.getParent() ? nodeToWorld3D(*node.getParent()).multiply(m) : m;
}

Vec3 VellConvertToWorldSpace3D(const Node &node, const Vec3 &pos)
{
	return pos.clone().transformMat4(nodeToWorld3D(node));
}

Vec3 VellConvertToNodeSpace3D(const Node &node, const Vec3 &worldPos)
{
	return worldPos.clone().transformMat4(nodeToWorld3D(node).invert());
}

Vec3 ZadaDConvertToPoint3D(const Node &node1, const Vec3 &pos, const Node &node2)
{
	return VellConvertToNodeSpace3D(node2, VellConvertToWorldSpace3D(node1, pos));
}

// From the eye, which sees the screen's height at an angle of 60 degrees, through a point.
static Ray sight(const Vec3 &through)
{
	Size screen = director().screen().size;
	// At this distance the screen's height just fills the 60 degrees: for 640 it is 320 / tan 30°
	// = 554.3.
	Vec3 eye(screen.width / 2, screen.height / 2, screen.height / 2 / std::tan(math::PI / 6));
	return {eye, pSub3D(through, eye)};
}

static Vec3 groundNormal(double degrees)
{
	double radian = degrees * math::PI / 180;
	// The sign of the tilt is dropped: 30 and -30 both give (0, 0.5, 0.866), and 0 gives the
	// screen's own plane.
	return {0, std::abs(std::sin(radian)), std::abs(std::cos(radian))};
}

std::optional<Vec3> ZadaDGet3DTouchPos(const Node &node, Point touchPos, std::optional<double> rotationX)
{
	return VellRayIntersectsPlane(sight(touchPos),
								  {VellConvertToWorldSpace3D(node, {}), groundNormal(rotationX.value_or(gWorldMapRotation3D_X))});
}

std::optional<Vec3> VellConvertTouchToNodeSpace3D(const Node &node, Point touchPos, std::optional<double> rotationX)
{
	auto world = ZadaDGet3DTouchPos(node, touchPos, rotationX);
	return world ? std::optional(VellConvertToNodeSpace3D(node, *world)) : std::nullopt;
}

std::optional<Vec3> ZadaDConvertScreenPoint2WorldPos3D(Point screenPos)
{
	return VellRayIntersectsPlane(sight(screenPos), {{}, groundNormal(gWorldMapRotation3D_X)});
}

std::optional<Vec3> ZadaDConvertScreenPoint2NodePos3D(const Node &node, Point screenPos)
{
	auto world = ZadaDConvertScreenPoint2WorldPos3D(screenPos);
	return world ? std::optional(VellConvertToNodeSpace3D(node, *world)) : std::nullopt;
}

std::optional<Vec3> ZadaDConvertoScreenPos3D(const Node &node, const Vec3 &pos)
{
	// A point 100 right of the middle and halfway to the eye is seen 200 right of it. A point as
	// far out as the eye has no place; one behind the eye still gets one, mirrored.
	return VellRayIntersectsPlane(sight(VellConvertToWorldSpace3D(node, pos)), {{}, Vec3::UNIT_Z});
}

std::optional<Vec3> ZadaDProject2ScreenPos3D(const Node &node, const Vec3 &pos)
{
	return ZadaDConvertoScreenPos3D(node, pos);
}

Point ZadaDVerticalProject2ScreenPos3D(const Node &node, const Vec3 &pos)
{
	Vec3 world = VellConvertToWorldSpace3D(node, pos);
	return {world.x, world.y};
}

static bool is3D()
{
	// Before the global values exist the flat way is taken.
	return gGlobalVal && gGlobalVal->gEnableWorldMap3D;
}

Vec3 VellConvertToWorldSpace2DOr3D(const Node &node, const Vec3 &pos)
{
	return is3D() ? VellConvertToWorldSpace3D(node, pos) : node.toWorld({pos.x, pos.y});
}

std::optional<Vec3> VellConvertTouchToNodeSpace2DOr3D(const Node &node, Point touchPos, std::optional<double> rotationX)
{
	// The flat way always yields a place; only the tilted one can come back empty.
	return is3D() ? VellConvertTouchToNodeSpace3D(node, touchPos, rotationX) : Vec3(node.toNode(touchPos));
}

Vec3 ZadaDCoverToPoint2DOr3D(const Node &node1, const Vec3 &pos, const Node &node2, std::optional<bool> enable3D)
{
	// A given enable3D overrules the global switch.
	return enable3D.value_or(is3D()) ? ZadaDConvertToPoint3D(node1, pos, node2) : node2.toNode(node1.toWorld({pos.x, pos.y}));
}

std::optional<Vec3> ZadaDConvertoScreenPos2DOr3D(const Node &node, const Vec3 &pos)
{
	return is3D() ? ZadaDConvertoScreenPos3D(node, pos) : Vec3(node.toWorld({pos.x, pos.y}));
}

std::optional<Vec3> ZadaDProjec2ScreenPos2DOr3D(const Node &node, const Vec3 &pos)
{
	return is3D() ? ZadaDProject2ScreenPos3D(node, pos) : Vec3(node.toWorld({pos.x, pos.y}));
}

Point ZadaDVerticalProject2ScreenPos2DOr3D(const Node &node, const Vec3 &pos)
{
	return is3D() ? ZadaDVerticalProject2ScreenPos3D(node, pos) : node.toWorld({pos.x, pos.y});
}

std::optional<Vec3> ZadaDConvertScreenPoint2NodePos2DOr3D(const Node &node, Point screenPos)
{
	return is3D() ? ZadaDConvertScreenPoint2NodePos3D(node, screenPos) : Vec3(node.toNode(screenPos));
}

} // namespace game
