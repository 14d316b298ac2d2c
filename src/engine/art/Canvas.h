#pragma once

#include "engine/base/Geometry.h"
#include "engine/draw/Texture.h"

#include <functional>
#include <string_view>
#include <vector>

namespace engine {

// Lines and curves, y down from the top left, as in picture files.
class Path {
public:
	void move(Point to);
	void line(Point to);
	void curve(Point control, Point to);
	void curve(Point control1, Point control2, Point to);
	void close();

	void rectangle(const Rect &r, double radius = 0);
	void ellipse(Point centre, double rx, double ry);
	void arc(Point centre, double radius, double fromDegrees, double toDegrees); // clockwise from the top
	void polygon(Point centre, double radius, int corners, double innerRadius = 0,
				 double turn = 0);    // with an inner radius a star
	bool parse(std::string_view svg); // M L H V Q T C S A-less, Z, capitals and small letters; false: not readable
	void append(const Path &other, const Affine &through);

	Path through(const Affine &transform) const;
	Rect bounds() const; // of the control points
	bool empty() const { return steps_.empty(); }

private:
	friend class Canvas;
	enum class Kind : uint8_t { move, line, quadratic, cubic, close };
	struct Step {
		Kind kind;
		Point p[3];
	};
	std::vector<Step> steps_;
	Point at_, start_;
};

// Colours over a shape: one, or several evenly spread along a direction.
struct Paint {
	enum class Way : uint8_t { down, across, round } way = Way::down;
	std::vector<Color> colors; // alpha counts
	Point centre{0.5, 0.5};    // of round ones, in parts of the shape's box
	double reach = 0.5;        // of round ones, in parts of the larger side
	Paint(Color color) : colors{color} {}
	Paint(std::vector<Color> all, Way how = Way::down) : way(how), colors(std::move(all)) {}
};

// Draws smooth shapes into pixels on the CPU, the same on every machine.
class Canvas {
public:
	Canvas(int width, int height, double pixelsPerUnit = 1);

	// A shape as coverage of pixels, so that one outline is traced once for its fill, shadow and edges.
	struct Mask {
		int x = 0, y = 0, width = 0, height = 0;
		std::vector<uint8_t> cover;
		uint8_t at(int px, int py) const
		{
			return px < x || py < y || px >= x + width || py >= y + height ? 0 : cover[size_t((py - y) * width + px - x)];
		}
	};
	Mask trace(const Path &path) const; // through the present transform, cut to the canvas
	Mask traceLine(const Path &path, double width, double margin = 0) const;

	void fill(const Mask &mask, const Paint &paint, double opacity = 1);
	void fill(const Mask &mask, const std::function<Color(Point)> &colorAt); // by the place, in the recipe's units
	Mask traceSoft(const Path &path, double blur, double uneven) const;      // with edges as of grass or sand
	void shadow(const Mask &mask, Point offset, double blur, Color color);   // below: draw it before the fill
	void inner(const Mask &mask, Point offset, double blur, Color color);    // inside the edge, towards the offset
	void grain(const Mask &mask, double amount, double size, uint32_t seed); // uneven lightness, as of paper or stone
	// As if the shape were round like a body: lit by the sun from the upper left, darker and cooler on the other side.
	// reach: how far its edges curve; strength: 1 is usual.
	void light(const Mask &mask, double reach, double strength);
	void put(const Pixels &picture, int x = 0, int y = 0); // over what is there, its corner at that pixel
	void clipTo(const Mask &mask);                         // within what was clipped before
	void unclip();

	Affine transform;
	std::function<Point(Point)> bend; // where points of shapes go, in pixels, after the transform; none: they stay
	double scale() const;             // pixels per unit here
	Pixels take() { return std::move(pixels_); }
	const Pixels &pixels() const { return pixels_; }
	// What has been painted since then, cut out; the canvas is empty again, and as it was.
	Pixels cutOut(PixelRect &where);

private:
	Mask traceOutline(const Path &path, double strokeWidth, double margin) const;

	void touch(const Mask &mask);

	Pixels pixels_;
	PixelRect touched_{1 << 20, 1 << 20, 0, 0}; // nothing outside of it has been painted
	std::vector<Mask> clips_;
};

} // namespace engine
