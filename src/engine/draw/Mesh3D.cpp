/*
 * Builds simple figures as corners and indices about the origin. Each figure goes through
 * corner(), which packs place, texture, normal and colour; ball and cone are stacks of rings that
 * joinRings() makes into triangles. Corners are repeated wherever the texture or the normal
 * differs at the same place.
 */
#include "engine/draw/Mesh3D.h"

namespace engine {

namespace {

Mesh3D::Corner corner(Vec3 at, Point texture, Vec3 normal, Color c)
{
	// Premultiplies: 200 with alpha 128 becomes 100.
	auto part = [&](uint8_t value) { return uint8_t(value * c.a / 255); };
	return {float(at.x),     float(at.y),     float(at.z), float(texture.x), float(texture.y), float(normal.x),
			float(normal.y), float(normal.z), part(c.r),   part(c.g),        part(c.b),        c.a};
}

// Rings of corners, each joined to the next.
void joinRings(Mesh3D &mesh, int rings, int around)
{
	for (int ring = 0; ring < rings; ring++)
		for (int i = 0; i < around; i++) {
			// A ring has around + 1 corners, the last at the place of the first, so that the
			// texture can end at 1 there. With 12 around, ring 1 starts at 13 and the next at 26:
			// triangles 13, 14, 26 and 26, 14, 27.
			int at = ring * (around + 1) + i, above = at + around + 1;
			for (int index : {at, at + 1, above, above, at + 1, above + 1})
				mesh.indices.push_back(uint16_t(index));
		}
}

} // namespace

Ref<Mesh3D> Mesh3D::plane(Point pictures)
{
	auto mesh = make<Mesh3D>();
	for (Point p : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}})
		mesh->corners.push_back(corner({p.x - 0.5, p.y - 0.5, 0}, {p.x * pictures.x, (1 - p.y) * pictures.y}, {}, {}));
	// Counter-clockwise seen from +z. The normals are left zero, so a plane takes no light.
	mesh->indices = {0, 1, 2, 2, 1, 3};
	return mesh;
}

Ref<Mesh3D> Mesh3D::box(Color color)
{
	auto mesh = make<Mesh3D>();
	for (int axis = 0; axis < 3; axis++)
		for (double side : {-0.5, 0.5}) {
			size_t first = mesh->corners.size();
			for (Point p : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}}) {
				double place[3], normal[3] = {0, 0, 0};
				place[axis] = side;
				// Mirrored on the negative side, so that both faces run counter-clockwise seen
				// from outside; otherwise hidesBack would drop the wrong ones.
				place[(axis + 1) % 3] = (p.x - 0.5) * (side > 0 ? 1 : -1);
				place[(axis + 2) % 3] = p.y - 0.5;
				normal[axis] = side * 2;
				mesh->corners.push_back(
					corner({place[0], place[1], place[2]}, {p.x, 1 - p.y}, {normal[0], normal[1], normal[2]}, color));
			}
			for (size_t index : {0, 1, 2, 2, 1, 3})
				mesh->indices.push_back(uint16_t(first + index));
		}
	return mesh;
}

Ref<Mesh3D> Mesh3D::ball(Color color)
{
	constexpr int rings = 10, around = 16;
	auto mesh = make<Mesh3D>();
	for (int ring = 0; ring <= rings; ring++)
		for (int i = 0; i <= around; i++) {
			double up = M_PI * ring / rings, turn = 2 * M_PI * i / around;
			// Rings run from the bottom, y = -1, to the top. This is the normal, of length 1; half
			// of it is the place.
			Vec3 out{std::sin(up) * std::cos(turn), -std::cos(up), -std::sin(up) * std::sin(turn)};
			mesh->corners.push_back(
				corner({out.x / 2, out.y / 2, out.z / 2}, {double(i) / around, 1 - double(ring) / rings}, out, color));
		}
	joinRings(*mesh, rings, around);
	return mesh;
}

Ref<Mesh3D> Mesh3D::cone(Color color, double top)
{
	constexpr int around = 12;
	auto mesh = make<Mesh3D>();
	// How far the side's normal leans up: 0.5 for a pointed cone, 0 for a cylinder with top 1.
	double slope = (1 - top) / 2;
	// bottom's middle, its edge, the same edge as part of the side, the upper edge, the top's middle
	struct Ring {
		// out and up are the sideways and upright parts of the normal. Edges stand twice with
		// different ones, which keeps them sharp; the triangles between such twins have no area.
		double radius, y, out, up;
	} rings[] = {{0, -0.5, 0, -1},         {0.5, -0.5, 0, -1},   {0.5, -0.5, 1, slope},
				 {top / 2, 0.5, 1, slope}, {top / 2, 0.5, 0, 1}, {0, 0.5, 0, 1}};
	for (auto &ring : rings)
		for (int i = 0; i <= around; i++) {
			double turn = 2 * M_PI * i / around, x = std::cos(turn), z = -std::sin(turn);
			mesh->corners.push_back(corner({x * ring.radius, ring.y, z * ring.radius}, {double(i) / around, 0.5 - ring.y},
										   {x * ring.out, ring.up, z * ring.out}, color));
		}
	joinRings(*mesh, 5, around);
	return mesh;
}

Ref<Mesh3D> Mesh3D::of(const std::vector<Line> &lines)
{
	auto mesh = make<Mesh3D>();
	mesh->lines = true;
	for (auto &line : lines)
		for (Vec3 end : {line.from, line.to}) {
			mesh->indices.push_back(uint16_t(mesh->corners.size()));
			mesh->corners.push_back(corner(end, {}, {}, line.color));
		}
	return mesh;
}

void Mesh3D::onDispose()
{
	// The GPU names are handed over only while the list still lives. Clearing gpu afterwards keeps
	// them from being handed over twice.
	if (auto dropped = gpu.dropped.lock())
		dropped->push_back(gpu);
	gpu = {};
}

} // namespace engine
