#pragma once

#include "engine/art/Canvas.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace engine {

// Things of the game's world as solids under one sun: houses, towers, trees, rocks. They are seen from above at an
// angle, with their shadow on the ground, and painted into a picture by the CPU.
//
// x goes to the right, y up, z towards the one who looks; the ground is at y = 0. Recipes build them line by line
// inside of "solids"; res/art/README.md tells the words.
class Solids {
public:
	struct Vec {
		float x = 0, y = 0, z = 0;
		Vec operator+(Vec o) const { return {x + o.x, y + o.y, z + o.z}; }
		Vec operator-(Vec o) const { return {x - o.x, y - o.y, z - o.z}; }
		Vec operator*(float f) const { return {x * f, y * f, z * f}; }
	};
	enum class Kind : uint8_t {
		plain,
		plaster,
		stone,
		tiles,
		planks,
		thatch,
		leaf,
		rock,
		metal,
		glow,
		cloth,
		water,
		grass,
		marble,
		alp
	};
	struct Material {
		Kind kind = Kind::plain;
		Color color, second; // the other colour of stripes, joints and the like
		float size = 6;      // of a stone, a tile, a board
		friend bool operator==(const Material &, const Material &) = default;
	};
	static bool kindNamed(std::string_view name, Kind &into);

	// What follows has this surface and stands at this place, turned by so many degrees to the right.
	void use(const Material &material);
	struct Place {
		Vec at;
		float turn = 0, scale = 1;
	};
	Place place() const { return place_; }
	void enter(const Place &inner); // within the present one
	void leave(const Place &former) { place_ = former; }

	// --- shapes; x and z are their middle, y their lower side
	void box(Vec at, float w, float h, float d, float top = 1); // its upper side is so much smaller
	void gable(Vec at, float w, float h, float d);              // a wall's triangular upper part; its ridge goes along x
	void roof(Vec at, float w, float h, float d, float thick);  // two slopes over it
	void hip(Vec at, float w, float h, float d, float ridge,
			 float bell); // slopes at all four sides, that swing out by bell at the eaves
	void lathe(Vec at, int sides,
			   const std::vector<float> &profile); // radius and height in turn, from below; up to 8 sides are flat
	void ball(Vec at, float rx, float ry, float bumps, uint32_t seed); // bumps: how uneven, as crowns of trees are
	void plate(Vec at, float w, float h, float thick, float face,
			   bool arched);                                     // stands and faces so many degrees to the right of the front
	void crenels(Vec at, float w, float h, float d, float size); // along the edge of a box
	void crown(Vec at, float r, float h, int count);             // the same around a tower
	void sheet(Vec a, Vec b, Vec c, Vec d);                      // four corners in turn, seen from both sides
	void crag(Vec at, float w, float h, float d, float rough, float taper,
			  uint32_t seed); // a rock; taper: how much narrower above

	// The ground's point 0, 0, 0 comes to the origin; a unit is so many pixels. Ink darkens where one thing ends before another;
	// shade is how dark the shadows on the ground are.
	void paint(Canvas &canvas, Point origin, double unit, double ink = 0.5, double shade = 1) const;
	// The same surfaces on the open ground, for what is painted flat: the colour at a place of the picture.
	static std::function<Color(Point)> ground(const Material &material);

private:
	struct Corner {
		Vec at, normal;
		float u = 0, v = 0;
	};
	struct Triangle {
		Corner c[3];
		uint16_t material;
	};
	Vec world(Vec v) const;
	Vec turned(Vec v) const;
	void triangle(const Corner &a, const Corner &b, const Corner &c);
	void quad(const Corner &a, const Corner &b, const Corner &c, const Corner &d);
	void face(Vec a, Vec b, Vec c, Vec d); // flat; counter-clockwise from outside
	void face(Vec a, Vec b, Vec c);

	std::vector<Triangle> triangles_;
	std::vector<Material> materials_;
	uint16_t material_ = 0;
	Place place_;
};

} // namespace engine
