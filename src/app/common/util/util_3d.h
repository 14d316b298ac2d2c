#pragma once

#include "app/common/math/Mat.h"
#include "engine/node/Node.h"

// Places in space, on the screen and in nodes whose ground may be tilted, such as a world map.
//
// The eye stands before the middle of the screen, and the screen is the plane z = 0. The forms that end in 2DOr3D
// look at gEnableWorldMap3D and are the plain flat conversions while it is off.
namespace game {

using math::Vec3;

inline Vec3 pAdd3D(const Vec3 &a, const Vec3 &b)
{
	return a.clone().add(b);
}
inline Vec3 pSub3D(const Vec3 &a, const Vec3 &b)
{
	return a.clone().subtract(b);
}
inline double pDot3D(const Vec3 &a, const Vec3 &b)
{
	return a.dot(b);
}
inline Vec3 pMul3D(const Vec3 &a, double k)
{
	return a.clone().multiplyScalar(k);
}
inline Vec3 pLerp3D(const Vec3 &a, const Vec3 &b, double t)
{
	return a.clone().lerp(b, t);
}

struct Ray {
	Vec3 origin, direction;
};
struct Plane {
	Vec3 pos, normal; // a point of it
};
std::optional<Vec3> VellRayIntersectsPlane(const Ray &ray, const Plane &plane); // also behind the origin

math::Mat4 nodeToWorld3D(const Node &node); // with its turns in space
Vec3 VellConvertToWorldSpace3D(const Node &node, const Vec3 &pos);
Vec3 VellConvertToNodeSpace3D(const Node &node, const Vec3 &worldPos);
Vec3 ZadaDConvertToPoint3D(const Node &node1, const Vec3 &pos, const Node &node2); // from the first's space into the second's

// Where a touch meets the ground, a plane through the node's origin tilted by so many degrees about x: in the world,
// and in the node.
std::optional<Vec3> ZadaDGet3DTouchPos(const Node &node, Point touchPos, std::optional<double> rotationX = {});
std::optional<Vec3> VellConvertTouchToNodeSpace3D(const Node &node, Point touchPos, std::optional<double> rotationX = {});
// The same for the map's own tilt and a ground through the world's origin.
std::optional<Vec3> ZadaDConvertScreenPoint2WorldPos3D(Point screenPos);
std::optional<Vec3> ZadaDConvertScreenPoint2NodePos3D(const Node &node, Point screenPos);

// Where a point of the node is seen, and where it stands without perspective.
std::optional<Vec3> ZadaDConvertoScreenPos3D(const Node &node, const Vec3 &pos);
std::optional<Vec3> ZadaDProject2ScreenPos3D(const Node &node, const Vec3 &pos); // by the camera, which is that eye
Point ZadaDVerticalProject2ScreenPos3D(const Node &node, const Vec3 &pos);

Vec3 VellConvertToWorldSpace2DOr3D(const Node &node, const Vec3 &pos);
std::optional<Vec3> VellConvertTouchToNodeSpace2DOr3D(const Node &node, Point touchPos, std::optional<double> rotationX = {});
Vec3 ZadaDCoverToPoint2DOr3D(const Node &node1, const Vec3 &pos, const Node &node2, std::optional<bool> enable3D = {});
std::optional<Vec3> ZadaDConvertoScreenPos2DOr3D(const Node &node, const Vec3 &pos);
std::optional<Vec3> ZadaDProjec2ScreenPos2DOr3D(const Node &node, const Vec3 &pos);
Point ZadaDVerticalProject2ScreenPos2DOr3D(const Node &node, const Vec3 &pos);
std::optional<Vec3> ZadaDConvertScreenPoint2NodePos2DOr3D(const Node &node, Point screenPos);

} // namespace game
