/*
 * Turns shapes into triangles in world units, each carrying normals, surface measures and the
 * index of its material. Shapes give their corners to face(), which derives the normal from their
 * order, or to quad() with normals of their own where the surface is to look round. Both ways end
 * in triangle(), the one step that applies the present place and material. So use() and enter()
 * must come before the shapes they concern, and whoever enters a place keeps the former one for
 * leave().
 */
#include "engine/art/SolidMath.h"

#include <array>

namespace engine {

using Vec = Solids::Vec;
using namespace solids;

bool Solids::kindNamed(std::string_view name, Kind &into)
{
	// In the order of Kind, since the index found is cast to it: "stone" at 2 becomes Kind::stone.
	// An unknown name leaves into as it was.
	constexpr std::string_view names[] = {"plain", "plaster", "stone", "tiles", "planks", "thatch", "leaf", "rock",
										  "metal", "glow",    "cloth", "water", "grass",  "marble", "alp"};
	auto found = std::find(std::begin(names), std::end(names), name);
	if (found == std::end(names))
		return false;
	into = Kind(found - std::begin(names));
	return true;
}

void Solids::use(const Material &material)
{
	auto known = std::find(materials_.begin(), materials_.end(), material);
	// Taken before push_back(), which may invalidate known. For a new material the distance equals
	// the old size, the very index it is about to get.
	material_ = uint16_t(known - materials_.begin());
	if (known == materials_.end())
		materials_.push_back(material);
}

Vec Solids::turned(Vec v) const
{
	// At 90 degrees the front, {0, 0, 1}, becomes the right, {1, 0, 0}.
	float s = std::sin(radians(place_.turn)), c = std::cos(radians(place_.turn));
	return {v.x * c + v.z * s, v.y, v.z * c - v.x * s};
}
Vec Solids::world(Vec v) const
{
	return place_.at + turned(v * place_.scale);
}

void Solids::enter(const Place &inner)
{
	// inner.at is measured in the present place, so it goes through world() while place_ is still
	// the outer one.
	Vec at = world(inner.at);
	place_ = {at, place_.turn + inner.turn, place_.scale * inner.scale};
}

void Solids::triangle(const Corner &a, const Corner &b, const Corner &c)
{
	Triangle made{{a, b, c}, material_};
	for (Corner &corner : made.c) {
		corner.at = world(corner.at);
		corner.normal = turned(corner.normal);
		// Keeps u and v in world units: a wall 10 wide at scale 2 spans 20 of u.
		corner.u *= place_.scale;
		corner.v *= place_.scale;
	}
	triangles_.push_back(made);
}

void Solids::quad(const Corner &a, const Corner &b, const Corner &c, const Corner &d)
{
	triangle(a, b, c);
	triangle(a, c, d);
}

// The surface's own measures: u along it, v up.
void Solids::face(Vec a, Vec b, Vec c, Vec d)
{
	Vec normal = normalized(cross(b - a, d - a));
	// Where a and b coincide, as in a flat lathe starting at radius 0, they span nothing with d,
	// so b, c and d give the normal.
	if (dot(normal, normal) < 0.5f || (b.x == a.x && b.y == a.y && b.z == a.z))
		normal = normalized(cross(c - b, d - b));
	// For a level face the cross product with the up axis would vanish, so u follows x there.
	Vec along = std::abs(normal.y) > 0.99f ? Vec{1, 0, 0} : normalized(cross({0, 1, 0}, normal)), up = cross(normal, along);
	auto corner = [&](Vec p) { return Corner{p, normal, dot(p, along), dot(p, up)}; };
	quad(corner(a), corner(b), corner(c), corner(d));
}

void Solids::face(Vec a, Vec b, Vec c)
{
	Vec normal = normalized(cross(b - a, c - a));
	Vec along = std::abs(normal.y) > 0.99f ? Vec{1, 0, 0} : normalized(cross({0, 1, 0}, normal)), up = cross(normal, along);
	auto corner = [&](Vec p) { return Corner{p, normal, dot(p, along), dot(p, up)}; };
	triangle(corner(a), corner(b), corner(c));
}

// --- shapes

void Solids::box(Vec at, float w, float h, float d, float top)
{
	// Half sizes: w 10 with top 0.8 gives 5 below and 4 above. The underside gets no face.
	float x = w / 2, z = d / 2, tx = x * top, tz = z * top;
	auto low = [&](float sx, float sz) { return at + Vec{sx * x, 0, sz * z}; };
	auto high = [&](float sx, float sz) { return at + Vec{sx * tx, h, sz * tz}; };
	face(low(-1, 1), low(1, 1), high(1, 1), high(-1, 1));
	face(low(1, 1), low(1, -1), high(1, -1), high(1, 1));
	face(low(1, -1), low(-1, -1), high(-1, -1), high(1, -1));
	face(low(-1, -1), low(-1, 1), high(-1, 1), high(-1, -1));
	face(high(-1, 1), high(1, 1), high(1, -1), high(-1, -1));
}

void Solids::gable(Vec at, float w, float h, float d)
{
	// side flips x and z together, a half turn, which keeps the corners counter-clockwise from
	// outside at both ends.
	for (float side : {1.0f, -1.0f})
		face(at + Vec{side * w / 2, 0, side * d / 2}, at + Vec{side * w / 2, 0, -side * d / 2}, at + Vec{side * w / 2, h, 0});
}

void Solids::roof(Vec at, float w, float h, float d, float thick)
{
	float x = w / 2, z = d / 2;
	// The slope is lifted straight up, so thick is its vertical measure, not the one across it.
	Vec up{0, thick, 0};
	for (float side : {1.0f, -1.0f}) { // the slope at the front, then the one behind
		Vec a = at + Vec{-side * x, 0, side * z}, b = at + Vec{side * x, 0, side * z}, c = at + Vec{side * x, h, 0},
			e = at + Vec{-side * x, h, 0};
		face(a + up, b + up, c + up, e + up);
		face(a, b, b + up, a + up);
		face(b, c, c + up, b + up);
		face(e, a, a + up, e + up);
		face(b, a, e, c);
	}
}

void Solids::hip(Vec at, float w, float h, float d, float ridge, float bell)
{
	constexpr int steps = 4;
	float x = w / 2, z = d / 2, r = ridge / 2;
	// how far out the slope is at a height: straight, less the bell in its middle
	auto out = [&](float f) { return (1 - f) - bell * f * (1 - f) * 2; };
	for (int i = 0; i < steps; i++) {
		// With bell 0.3, out(0.5) is 0.5 - 0.3 * 0.25 * 2 = 0.35 instead of 0.5. At the top out is
		// 0, which leaves the ridge line, or a point when ridge is 0.
		float f = float(i) / steps, g = float(i + 1) / steps;
		auto corner = [&](float sx, float sz, float part) {
			return at + Vec{sx * (r + (x - r) * out(part)), h * part, sz * z * out(part)};
		};
		face(corner(-1, 1, f), corner(1, 1, f), corner(1, 1, g), corner(-1, 1, g));
		face(corner(1, 1, f), corner(1, -1, f), corner(1, -1, g), corner(1, 1, g));
		face(corner(1, -1, f), corner(-1, -1, f), corner(-1, -1, g), corner(1, -1, g));
		face(corner(-1, -1, f), corner(-1, 1, f), corner(-1, 1, g), corner(-1, -1, g));
	}
}

void Solids::lathe(Vec at, int sides, const std::vector<float> &profile)
{
	bool flat = sides <= 8;
	sides = std::clamp(sides, 3, 48);
	// The radius reaches to the corners: four sides of radius 10 make a square 14.1 wide.
	float half = flat ? float(M_PI) / float(sides) : 0; // flat ones show a side to the front
	float along = 0;
	// Joins each pair of radius and height to the next, so fewer than four numbers make nothing.
	// An end stays open unless its radius is 0.
	for (size_t i = 0; i + 3 < profile.size(); i += 2) {
		float r = profile[i], y = profile[i + 1], r2 = profile[i + 2], y2 = profile[i + 3];
		float slope = std::hypot(r2 - r, y2 - y), next = along + slope;
		for (int k = 0; k < sides; k++) {
			float a = 2 * float(M_PI) * float(k) / float(sides) - half, b = a + 2 * float(M_PI) / float(sides);
			auto point = [&](float angle, float radius, float height) {
				return at + Vec{std::sin(angle) * radius, height, std::cos(angle) * radius};
			};
			Vec p = point(a, r, y), q = point(b, r, y), s = point(b, r2, y2), t = point(a, r2, y2);
			if (flat) {
				if (r2 <= 0)
					face(p, q, s);
				else
					face(p, q, s, t);
				continue;
			}
			auto corner = [&](Vec v, float angle, float height, float radius) {
				// The normal is the profile's step turned by a quarter: upright walls look
				// straight out, narrowing ones also upwards. Both rings take the wider radius for
				// u, so its lines don't slant.
				return Corner{v, normalized({std::sin(angle) * (y2 - y), r - r2, std::cos(angle) * (y2 - y)}),
							  angle * std::max(r, r2) * 0.9f + 0 * radius, height};
			};
			quad(corner(p, a, along, r), corner(q, b, along, r), corner(s, b, next, r2), corner(t, a, next, r2));
		}
		// v goes on from one section to the next instead of starting anew at each bend.
		along = next;
	}
}

void Solids::ball(Vec at, float rx, float ry, float bumps, uint32_t seed)
{
	int sides = bumps > 0 ? 18 : 16, rings = bumps > 0 ? 11 : 9;
	auto point = [&](int ring, int side) {
		// Ring 0 is the bottom. side % sides makes the last column equal the first, so bumps leave
		// no gap where the ball closes.
		float up = float(M_PI) * float(ring) / float(rings), round = 2 * float(M_PI) * float(side % sides) / float(sides);
		Vec n{std::sin(up) * std::sin(round), -std::cos(up), std::sin(up) * std::cos(round)};
		float out = 1;
		if (bumps > 0)
			out += bumps * (noise(n.x * 2.2f + float(seed % 97), n.y * 2.2f + 31, n.z * 2.2f + float(seed % 53)) - 0.45f);
		// The centre lies ry above at. Bumps move the corner but not its normal, which stays that
		// of a smooth sphere.
		return Corner{at + Vec{n.x * rx * out, ry + n.y * ry * out, n.z * rx * out}, n, n.x * rx, n.y * ry};
	};
	for (int ring = 0; ring < rings; ring++)
		for (int side = 0; side < sides; side++)
			quad(point(ring, side), point(ring, side + 1), point(ring + 1, side + 1), point(ring + 1, side));
}

void Solids::plate(Vec at, float w, float h, float thick, float facing, bool arched)
{
	Place former = place();
	enter({at, facing, 1});
	std::vector<Vec> edge{{-w / 2, 0, thick}, {w / 2, 0, thick}};
	if (arched) {
		// w 10 and h 12 give a half circle of radius 5 above height 7; with h 3 the arch starts at
		// 0 and is flattened to rise 3.
		float r = w / 2, spring = std::max(0.0f, h - r);
		for (int i = 0; i <= 8; i++) {
			float angle = float(M_PI) * float(i) / 8;
			edge.push_back({std::cos(angle) * r, spring + std::sin(angle) * std::min(r, h), thick});
		}
	} else {
		edge.push_back({w / 2, h, thick});
		edge.push_back({-w / 2, h, thick});
	}
	Vec middle{0, h * 0.45f, thick};
	for (size_t i = 0; i < edge.size(); i++) {
		// Each edge gives a triangle to the middle of the front and a strip back to z = 0; the
		// back itself stays open.
		Vec a = edge[i], b = edge[(i + 1) % edge.size()], back{0, 0, thick};
		face(middle, a, b);
		face(a - back, b - back, b, a);
	}
	leave(former);
}

void Solids::crenels(Vec at, float w, float h, float d, float size)
{
	auto row = [&](Vec from, Vec way, float length) {
		// Length 100 and size 6 give int(9.26) = 9 pieces, one every 11.1, each 6.4 long.
		// Stretching the step fills the length evenly.
		int count = std::max(1, int(length / (size * 1.8f)));
		float step = length / float(count);
		for (int i = 0; i < count; i++)
			box(from + way * (step * (float(i) + 0.5f)), way.x != 0 ? step * 0.58f : size * 0.5f, h,
				way.z != 0 ? step * 0.58f : size * 0.5f);
	};
	// Half a piece's thickness, so that its outer side is flush with the box.
	float inset = size * 0.25f;
	for (float side : {1.0f, -1.0f}) {
		row(at + Vec{-w / 2, 0, side * (d / 2 - inset)}, {1, 0, 0}, w);
		row(at + Vec{side * (w / 2 - inset), 0, -d / 2}, {0, 0, 1}, d);
	}
}

void Solids::crown(Vec at, float r, float h, int count)
{
	Place former = place();
	// Each piece takes 0.55 of its share of the circumference. max() only guards the division; a
	// count of 0 builds nothing.
	float width = 2 * float(M_PI) * r / float(std::max(1, count)) * 0.55f;
	for (int i = 0; i < count; i++) {
		float turn = 360 * float(i) / float(count);
		enter({at, turn, 1});
		box({0, 0, r - width * 0.25f}, width, h, width * 0.5f);
		// Needed in each round, as enter() works within the present place and the turns would add
		// up.
		leave(former);
	}
}

void Solids::sheet(Vec a, Vec b, Vec c, Vec d)
{
	face(a, b, c, d);
	face(d, c, b, a);
}

void Solids::crag(Vec at, float w, float h, float d, float rough, float taper, uint32_t seed)
{
	constexpr int sides = 14, rings = 7;
	std::array<std::array<Vec, sides + 1>, rings + 2> points;
	for (int ring = 0; ring <= rings; ring++)
		for (int k = 0; k <= sides; k++) {
			float uneven = std::min(0.7f, rough * 2) *
						   hashed(k % sides, ring, int(seed) + 5); // else its edges would stand above one another
			float f = float(ring) / rings, angle = 2 * float(M_PI) * (float(k % sides) + uneven) / sides;
			// A taper of 0.4 narrows late, to 0.9 at half height; one of 0.8 narrows evenly, to
			// 0.6 there.
			float out =
				(1 - taper * (taper > 0.5f ? f : f * f)) *
				(1 + rough * (noise(std::sin(angle) * 1.8f + float(seed % 89), f * 3 + float(seed % 31), std::cos(angle) * 1.8f) -
							  0.5f));
			// The lowest ring stays at 0, so that the rock meets the ground all around.
			float up = h * f + (ring == 0 ? 0 : h * rough * 0.35f * (hashed(ring, k % sides, int(seed)) - 0.5f));
			points[size_t(ring)][size_t(k)] = at + Vec{std::sin(angle) * w / 2 * out, up, std::cos(angle) * d / 2 * out};
		}
	for (int ring = 0; ring < rings; ring++)
		for (int k = 0; k < sides; k++) {
			auto &low = points[size_t(ring)], &high = points[size_t(ring) + 1];
			auto i = size_t(k);
			// Four uneven corners seldom lie in one plane, so each half gets its own normal.
			// Column 14 repeats column 0 and closes the ring.
			face(low[i], low[i + 1], high[i + 1]);
			face(low[i], high[i + 1], high[i]);
		}
	Vec top = at + Vec{0, h * 1.02f, 0};
	for (size_t k = 0; k < sides; k++)
		face(points[rings][k], points[rings][k + 1], top);
}

} // namespace engine
