#pragma once

#include "engine/draw/Painter.h"
#include "engine/node/Node.h"

namespace engine {

// Shapes drawn by hand: lines, discs, sectors, polygons, curves. They stay until clear(), have soft edges at
// every scale, and are drawn together with the pictures around them. Widths and radii are in points.
class DrawNode : public Node {
public:
	const char *kind() const override { return "DrawNode"; }

	void line(Point from, Point to, Color color, double width = 1);
	void segment(Point from, Point to, double radius, Color color); // with round ends
	void lines(const std::vector<Point> &points, Color color, double width = 1, bool closed = false);
	void point(Point at, double size, Color color); // a square
	void dot(Point at, double radius, Color color); // a disc
	void circle(Point centre, double radius, int segments, Color color, double width = 1, bool lineToCentre = false,
				double startDegrees = 0);
	// Clockwise from the top.
	void sector(Point centre, double radius, double fromDegrees, double toDegrees, Color color);
	void rectangle(const Rect &rect, Color fill, Color border = {0, 0, 0, 0}, double borderWidth = 0);
	void polygon(const std::vector<Point> &points, Color fill, Color border = {0, 0, 0, 0},
				 double borderWidth = 0); // of any shape that does not cross itself
	void bezier(Point from, Point control1, Point control2, Point to, Color color, double width = 1, int segments = 100);
	void clear();
	bool isEmpty() const { return corners_.empty(); }

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<DrawNode>(); }
	void copyTo(Node &copy) const override;

private:
	// A corner lies reach points from its place in the direction that leads outwards, and half a pixel of the screen
	// further out or in, so that edges are soft.
	struct Corner {
		Point at, outwards;
		double reach;
		int8_t edge; // -1, 0, 1
		Color color;
	};
	void fill(std::vector<Point> points, Color color);
	void stroke(const std::vector<Point> &points, Color color, double width, bool closed);

	std::vector<Corner> corners_; // four a quad
	bool redraw_ = true;
	Kept kept_;
};

} // namespace engine
