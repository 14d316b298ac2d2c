/*
 * Draws triangles by depth, lights them and packs them into pixels. Solids::paint() makes a
 * SolidPainter for one layer: its constructor has SunView record what is nearest to the sun, see()
 * note the nearest triangle at each fine point, the ground cover what lies below it, and
 * findSoftShade() derive the coarse shade from that. paint() comes last, since pixel() and
 * lightAt() read all of these. Larger depths are nearer, to the eye and to the sun alike.
 * Solids::ground() colours bare ground by the same sun and sky, without those pictures.
 */
#include "engine/art/SolidLooks.h"

#include <memory>

// Solids become a picture here. All of them are flat triangles in a picture that is twice as fine as the one wanted;
// the nearest one counts at each of its points. A second such picture, taken from the sun, tells what lies in the shade.
namespace engine {

using namespace solids;

namespace {

constexpr float slant = 35 * float(M_PI) / 180; // how far from above things are seen
// A point stands y * up - z * away high in the picture, and its depth is y * away + z * up.
// pointAt() can turn both back because the squares of the two factors add up to 1.
const float up = std::cos(slant), away = std::sin(slant);
// Three directions of length 1 at right angles: dot products with the last two give a place in the
// sun's view, the one with sun gives the depth there.
const Vec sun = normalized({-0.72f, 0.80f, 0.34f}), sunSide = normalized(cross({0, 1, 0}, sun)), sunUp = cross(sun, sunSide);
constexpr Rgb sunLight{1.95f, 1.48f, 0.92f}, skyLight{0.44f, 0.50f, 0.74f}, earthLight{0.34f, 0.25f, 0.18f},
	shade{0.006f, 0.006f, 0.02f};

// pixel() counts on 2: its weights and the points it skips fit just four points.
constexpr int fine = 2;        // points of a pixel, either way
constexpr int cell = fine * 2; // of the coarse pictures, for what is soft
constexpr uint32_t none = UINT32_MAX;

// Bright things don't burn out.
Rgb film(Rgb light)
{
	// Light of 1 becomes 0.73 and 3 becomes 1.62. Up to about 1.5 it stays below 1; packed() cuts
	// off the rest.
	auto one = [](float f) { return f * (1 + f * 0.18f) / (1 + f * 0.62f); };
	return {one(light.r), one(light.g), one(light.b)};
}

// A value that changes evenly over the picture.
struct Plane {
	float start = 0, x = 0, y = 0;
	float at(float px, float py) const { return start + x * px + y * py; }
};

// A triangle as it lies in a picture.
struct Flat {
	float x[3], y[3], area = 0;

	void finish() { area = (x[1] - x[0]) * (y[2] - y[0]) - (x[2] - x[0]) * (y[1] - y[0]); }
	Plane through(float a, float b, float c) const
	{
		// Solves for both slopes from two sides of the triangle, so area, which is twice the true
		// one, must not be zero. Corners (0, 0), (4, 0), (0, 2) have 8; values 1, 3, 2 there give
		// slopes of 0.5 and 0.5 and a start of 1.
		float dx = ((b - a) * (y[2] - y[0]) - (c - a) * (y[1] - y[0])) / area,
			  dy = ((c - a) * (x[1] - x[0]) - (b - a) * (x[2] - x[0])) / area;
		return {a - dx * x[0] - dy * y[0], dx, dy};
	}
	template <class Row> void rows(int width, int height, Row row) const // row(y, from, to) for each that it covers
	{
		float low = std::min({y[0], y[1], y[2]}), high = std::max({y[0], y[1], y[2]});
		int first = std::max(0, int(std::ceil(low - 0.5f))), last = std::min(height - 1, int(std::ceil(high - 0.5f)) - 1);
		for (int line = first; line <= last; line++) {
			float at = float(line) + 0.5f, left = 1e9f, right = -1e9f;
			for (int i = 0; i < 3; i++) {
				int k = (i + 1) % 3;
				// Both ends lie on one side, so there is no cut. Level sides go here too, which
				// would divide by zero below.
				if ((y[i] <= at) == (y[k] <= at))
					continue;
				float cut = x[i] + (x[k] - x[i]) * (at - y[i]) / (y[k] - y[i]);
				left = std::min(left, cut);
				right = std::max(right, cut);
			}
			int from = std::max(0, int(std::ceil(left - 0.5f))), to = std::min(width, int(std::ceil(right - 0.5f)));
			if (from < to)
				row(line, from, to);
		}
	}
};

template <class T> struct Grid {
	int width, height;
	std::vector<T> all;
	Grid(int w, int h, T value = {}) : width(w), height(h), all(size_t(w) * size_t(h), value) {}
	T *row(int y) { return &all[size_t(y) * size_t(width)]; }
	T &at(int x, int y) { return row(y)[x]; }
};

// Between the cells' middles.
float softAt(Grid<float> &grid, int x, int y)
{
	// Point 5 has its middle at 5.5, which is 0.875 of the way from the middle of cell 0, at 2, to
	// that of cell 1, at 6. Outside the outermost middles the edge value holds.
	float fx = std::max(0.0f, (float(x) + 0.5f) / cell - 0.5f), fy = std::max(0.0f, (float(y) + 0.5f) / cell - 0.5f);
	int ix = std::min(grid.width - 1, int(fx)), iy = std::min(grid.height - 1, int(fy)), nx = std::min(grid.width - 1, ix + 1);
	const float *low = grid.row(iy), *high = grid.row(std::min(grid.height - 1, iy + 1));
	fx -= float(ix);
	float a = low[ix] + (low[nx] - low[ix]) * fx, b = high[ix] + (high[nx] - high[ix]) * fx;
	return a + (b - a) * (fy - float(iy));
}

void blur(Grid<float> &grid, int reach)
{
	std::vector<float> line(size_t(std::max(grid.width, grid.height)));
	// Moves a running sum along, so that a wide reach costs little more than a small one. The
	// means wait in line because the sum must still subtract the old values.
	auto along = [&](float *from, int count, int step) {
		auto value = [&](int i) { return from[std::clamp(i, 0, count - 1) * step]; };
		float sum = 0;
		for (int i = -reach; i <= reach; i++)
			sum += value(i);
		for (int i = 0; i < count; i++) {
			line[size_t(i)] = sum / float(2 * reach + 1);
			sum += value(i + reach + 1) - value(i - reach);
		}
		for (int i = 0; i < count; i++)
			from[i * step] = line[size_t(i)];
	};
	// The second pass makes a slope of the flat mean: with reach 1, the row 0 0 9 0 0 becomes 0 3
	// 3 3 0, then 1 2 3 2 1.
	for (int pass = 0; pass < 2; pass++) {
		for (int y = 0; y < grid.height; y++)
			along(grid.row(y), grid.width, 1);
		for (int x = 0; x < grid.width; x++)
			along(&grid.at(x, 0), grid.height, grid.width);
	}
}

// The solids as the sun sees them.
class SunView {
public:
	template <class Triangles> SunView(const Triangles &triangles, float pixelsPerUnit) // 0: nothing shades anything
	{
		// left_ and low_ stay at 1e9 then, so ordinary points fall outside the single cell and
		// reaches() gives 1.
		if (pixelsPerUnit <= 0)
			return;
		float right = -1e9f, top = -1e9f;
		for (auto &t : triangles)
			for (auto &c : t.c) {
				left_ = std::min(left_, dot(c.at, sunSide));
				right = std::max(right, dot(c.at, sunSide));
				low_ = std::min(low_, dot(c.at, sunUp));
				top = std::max(top, dot(c.at, sunUp));
			}
		// Limits the sun's picture to about 900 points a side: 299 units at 4 points each would
		// need 1196, but 900 / 300 allows 3, which makes 897. The 1 avoids a division by zero for
		// solids without extent.
		scale_ = std::min({pixelsPerUnit, 900 / (right - left_ + 1), 900 / (top - low_ + 1)});
		depth_ = Grid<float>(int((right - left_) * scale_ + 2 * rim) + 1, int((top - low_) * scale_ + 2 * rim) + 1, -1e9f);
		for (auto &t : triangles) {
			Flat flat;
			for (int k = 0; k < 3; k++) {
				flat.x[k] = (dot(t.c[k].at, sunSide) - left_) * scale_ + rim;
				flat.y[k] = (dot(t.c[k].at, sunUp) - low_) * scale_ + rim;
			}
			flat.finish();
			if (std::abs(flat.area) < 1e-3f)
				continue;
			Plane depth = flat.through(dot(t.c[0].at, sun), dot(t.c[1].at, sun), dot(t.c[2].at, sun));
			flat.rows(depth_.width, depth_.height, [&](int y, int from, int to) {
				float value = depth.at(float(from) + 0.5f, float(y) + 0.5f), *row = depth_.row(y);
				for (int x = from; x < to; x++, value += depth.x)
					row[x] = std::max(row[x], value);
			});
		}
	}
	// How much of it reaches a point. Slack: what is so near may not shade it.
	float reaches(Vec p, float slack)
	{
		float x = (dot(p, sunSide) - left_) * scale_ + rim, y = (dot(p, sunUp) - low_) * scale_ + rim,
			  depth = dot(p, sun) + slack;
		constexpr float spread[5][2] = {{0, 0}, {-1.3f, -0.5f}, {0.5f, -1.3f}, {1.3f, 0.5f}, {-0.5f, 1.3f}};
		int lit = 0;
		for (auto &s : spread) {
			int ix = int(x + s[0]), iy = int(y + s[1]);
			// Outside the picture nothing stands before the sun, so that counts as lit. Five
			// places give shadow edges in steps of a fifth.
			lit += ix < 0 || iy < 0 || ix >= depth_.width || iy >= depth_.height || depth_.at(ix, iy) <= depth;
		}
		return float(lit) / 5;
	}

private:
	static constexpr float rim = 3;
	float left_ = 1e9f, low_ = 1e9f, scale_ = 1;
	Grid<float> depth_{1, 1};
};

// What a triangle has at each point of the picture.
struct Slopes {
	// Planes suffice because the view is parallel: what changes evenly over a triangle does so in
	// the picture too.
	Plane u, v, nx, ny, nz;
	uint16_t material = 0;
};

class SolidPainter {
public:
	template <class Triangles> SolidPainter(const Triangles &triangles, const std::vector<Solids::Material> &materials,
											Pixels &into, Point origin, double unit, double ink, double dark)
		: into_(into), scale_(float(unit) * fine), ox_(float(origin.x) * fine), oy_(float(origin.y) * fine), ink_(float(ink)),
		  dark_(float(dark)), surfaces_(materials.begin(), materials.end()), slopes_(triangles.size()),
		  depth_(into.width * fine, into.height * fine, -1e9f), seen_(into.width * fine, into.height * fine, none),
		  sun_(triangles, isShaded(materials) ? float(unit) : 0), open_((into.width + 1) / 2, (into.height + 1) / 2),
		  ground_(open_)
	{
		for (uint32_t i = 0; i < triangles.size(); i++)
			see(triangles[i].c, triangles[i].material, i);
		// Hides what is level with the ground or below it. Afterwards depth_ has a real depth
		// everywhere, without which the means in findSoftShade() would be ruined by the -1e9 of
		// empty points.
		for (int y = 0; y < depth_.height; y++)
			for (int x = 0; x < depth_.width; x++)
				if (depth_.at(x, y) <= groundDepth(float(y) + 0.5f)) {
					depth_.at(x, y) = groundDepth(float(y) + 0.5f);
					seen_.at(x, y) = none;
				}
		findSoftShade();
	}
	void paint()
	{
		for (int y = 0; y < into_.height; y++)
			for (int x = 0; x < into_.width; x++)
				into_.at(x, y) = pixel(x, y);
	}

private:
	// Mountains are too large for that; the view would be too coarse.
	static bool isShaded(const std::vector<Solids::Material> &materials)
	{
		return std::any_of(materials.begin(), materials.end(), [](auto &m) { return m.kind != Solids::Kind::alp; });
	}
	// How far away the ground is that would be seen there.
	float groundDepth(float py) const { return (py - oy_) / scale_ / away * up; }
	Vec pointAt(float px, float py, float depth) const
	{
		float level = (oy_ - py) / scale_;
		return {(px - ox_) / scale_, level * up + depth * away, depth * up - level * away};
	}
	template <class Corner> void see(const Corner *c, uint16_t material, uint32_t index)
	{
		Flat flat;
		for (int k = 0; k < 3; k++) {
			flat.x[k] = ox_ + c[k].at.x * scale_;
			flat.y[k] = oy_ - (c[k].at.y * up - c[k].at.z * away) * scale_;
		}
		flat.finish();
		// y runs down in the picture, so corners that go counterclockwise for the viewer give a
		// negative area. Triangles seen edge-on drop out too, before through() divides by it.
		if (flat.area >= -1e-3f) // turned away
			return;
		auto slope = [&](auto value) { return flat.through(value(c[0]), value(c[1]), value(c[2])); };
		Plane depth = slope([](const Corner &k) { return k.at.y * away + k.at.z * up; });
		slopes_[index] = {slope([](const Corner &k) { return k.u; }),        slope([](const Corner &k) { return k.v; }),
						  slope([](const Corner &k) { return k.normal.x; }), slope([](const Corner &k) { return k.normal.y; }),
						  slope([](const Corner &k) { return k.normal.z; }), material};
		flat.rows(depth_.width, depth_.height, [&](int y, int from, int to) {
			float value = depth.at(float(from) + 0.5f, float(y) + 0.5f), *row = depth_.row(y);
			uint32_t *seen = seen_.row(y);
			for (int x = from; x < to; x++, value += depth.x)
				if (value > row[x]) {
					row[x] = value;
					seen[x] = index;
				}
		});
	}

	// Corners get less of the sky: there the surroundings are nearer to the eye on the whole. On the ground only
	// what stands low counts.
	void findSoftShade()
	{
		// ground_ is still all zero, so touching stays 0 where bare ground is seen.
		Grid<float> touching = ground_;
		for (int y = 0; y < open_.height; y++)
			for (int x = 0; x < open_.width; x++) {
				int px = std::min(x * cell + cell / 2, depth_.width - 1), py = std::min(y * cell + cell / 2, depth_.height - 1);
				float depth = depth_.at(px, py), ground = groundDepth(float(py));
				open_.at(x, y) = depth - ground;
				// The negative slack lets surfaces level with the ground, or just beneath it,
				// shade it as well.
				ground_.at(x, y) = 0.5f * (1 - sun_.reaches(pointAt(float(px), float(py), ground), -0.6f));
				if (seen_.at(px, py) != none)
					touching.at(x, y) = std::max(0.0f, 1 - pointAt(float(px), float(py), depth).y / 12);
			}
		// A cell is two pixels wide, so this reaches about three units either way: at 4 pixels a
		// unit, 6 cells or 12 pixels.
		int reach = std::max(1, int(std::lround(1.5f * scale_ / fine)));
		blur(open_, reach);
		blur(touching, reach);
		blur(ground_, 1);
		float rim = 14 * scale_ / cell; // shadows fade out before the picture ends
		for (int y = 0; y < ground_.height; y++)
			for (int x = 0; x < ground_.width; x++) {
				float inside = float(std::min({x, y, ground_.width - 1 - x, ground_.height - 1 - y})) / rim;
				// With full shade, 0.5, and touching at 0.4 the sum is 0.68, which is cut to 0.62
				// before the fading and dark_ apply.
				ground_.at(x, y) = std::min(0.62f, ground_.at(x, y) + 0.45f * touching.at(x, y)) * std::min(1.0f, inside) * dark_;
			}
	}

	Rgb lightAt(int x, int y, uint32_t seen)
	{
		float depth = depth_.at(x, y), px = float(x) + 0.5f, py = float(y) + 0.5f;
		const Slopes &s = slopes_[seen];
		Vec p = pointAt(px, py, depth), n = normalized({s.nx.at(px, py), s.ny.at(px, py), s.nz.at(px, py)});
		Look look = surfaces_[s.material].at(s.u.at(px, py), s.v.at(px, py), p);
		// What glows takes neither shade nor ink.
		if (look.glow > 0)
			return look.color * look.glow;
		// If the surroundings average 10 before the ground and this point is 3 before it, corner
		// is 7 / 14 = 0.5, which takes 35 percent off the light of sky and earth.
		float corner = std::clamp((softAt(open_, x, y) - (depth - groundDepth(py))) / 14, 0.0f, 1.0f);
		float facing = dot(n, sun) + look.bump, direct = std::clamp(facing, 0.0f, 1.0f);
		// Asks from 0.9 off the surface, and with slack, so that a surface doesn't shade itself in
		// the coarse picture of the sun.
		if (direct > 0)
			direct *= sun_.reaches(p + n * 0.9f, 0.3f);
		Rgb color =
			look.color * (sunLight * direct + between(earthLight, skyLight, n.y * 0.5f + 0.5f) * (1.15f * (1 - 0.7f * corner)));
		if (look.shine > 0) {
			static const Vec half = normalized(sun + Vec{0, away, up});
			float mirror = std::max(0.0f, dot(n, half));
			// The ninth power after these two lines, squared again below: 0.9 leaves 0.15, which
			// keeps the gleam small.
			mirror *= mirror * mirror;
			mirror *= mirror * mirror;
			color = color + sunLight * (look.shine * mirror * mirror * (0.3f + 0.7f * direct)) +
					skyLight * (look.shine * 0.12f * std::max(0.0f, n.y));
		}
		return color * (1 - ink_ * edge(x, y, depth));
	}

	// Whether it ends here before something that lies well behind.
	float edge(int x, int y, float depth)
	{
		if (ink_ <= 0 || x < fine || y < fine || x + fine >= depth_.width || y + fine >= depth_.height)
			return 0;
		// Looks a whole pixel away, so the line falls on the nearer of two things. The border was
		// left out above because these places would lie outside the grid.
		float behind = std::min({depth_.at(x - fine, y), depth_.at(x + fine, y), depth_.at(x, y - fine), depth_.at(x, y + fine)});
		return depth - behind > 7;
	}

	uint32_t pixel(int x, int y)
	{
		Rgb sum;
		float cover = 0;
		const uint32_t *seen = &seen_.at(x * fine, y * fine), *below = seen + seen_.width, first = *seen;
		// One triangle at all four points needs only the two on a diagonal, at half the weight
		// each.
		bool isOne = seen[1] == first && below[0] == first && below[1] == first;
		if (isOne && first == none) {
			float dark = softAt(ground_, x * fine, y * fine);
			return dark > 0.01f ? packed(shade * dark, dark) : 0;
		}
		for (int i = 0; i < fine * fine; i++) {
			if (isOne && (i == 1 || i == 2)) // its two other points do for a plain place
				continue;
			int px = x * fine + i % fine, py = y * fine + i / fine;
			float weight = isOne ? 0.5f : 0.25f;
			if (uint32_t one = seen_.at(px, py); one != none) {
				Rgb light = lightAt(px, py, one);
				// The film comes before the averaging, so that one glaring point can't outweigh
				// the others at an edge.
				sum = sum + film(light) * weight;
				cover += weight;
			} else if (float dark = softAt(ground_, px, py); dark > 0.01f) {
				sum = sum + shade * (dark * weight);
				cover += dark * weight;
			}
		}
		return cover > 0 ? packed(sum, cover) : 0;
	}
	static uint32_t packed(Rgb sum, float cover)
	{
		// sum is already weighted by cover, which is divided out before the root and multiplied in
		// again after it: 0.125 at cover 0.5 gives a root of 0.5 and the byte 64, beside an alpha
		// of 128. cover must be above zero.
		auto byte = [&](float f) { return uint32_t(std::sqrt(std::min(1.0f, f / cover)) * cover * 255 + 0.5f); };
		return byte(sum.r) | byte(sum.g) << 8 | byte(sum.b) << 16 | uint32_t(cover * 255 + 0.5f) << 24;
	}

	Pixels &into_;
	const float scale_, ox_, oy_, ink_, dark_;
	std::vector<Surface> surfaces_;
	std::vector<Slopes> slopes_;
	Grid<float> depth_;
	Grid<uint32_t> seen_;
	SunView sun_;
	// The order matters: ground_ starts as a copy of open_.
	Grid<float> open_, ground_; // coarse
};

} // namespace

std::function<Color(Point)> Solids::ground(const Material &material)
{
	// The function holds its own Surface, so it doesn't depend on how long the material lives.
	return [surface = Surface(material)](Point at) {
		// Undoes the slanted view: 10 down the picture is about 17.4 along the ground.
		Vec p{float(at.x), 0, float(at.y) / away};
		Look look = surface.at(p.x, -p.z, p);
		Rgb color = film(look.color * (sunLight * std::max(0.0f, sun.y + look.bump * 0.5f) + skyLight * 1.15f));
		auto byte = [](float f) { return uint8_t(std::sqrt(std::clamp(f, 0.0f, 1.0f)) * 255 + 0.5f); };
		return Color{byte(color.r), byte(color.g), byte(color.b), 255};
	};
}

void Solids::paint(Canvas &canvas, Point origin, double unit, double ink, double dark) const
{
	Pixels layer(canvas.pixels().width, canvas.pixels().height);
	SolidPainter(triangles_, materials_, layer, origin, unit, ink, dark).paint();
	canvas.put(layer);
}

} // namespace engine
