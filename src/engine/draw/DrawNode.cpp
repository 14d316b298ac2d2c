/*
 * Turns shapes into quads of four corners each, which are kept until clear(). The public methods
 * work out outlines and hand them to fill() for surfaces or to stroke() for lines. Both store a
 * corner as a place, a direction outwards, a reach and an edge mark. draw() makes vertices of them
 * and works out the width of the soft edge from the present scale, so a shape need not be built
 * again when its node is enlarged.
 */
#include "engine/draw/DrawNode.h"

#include "engine/node/Director.h"

namespace engine {

namespace {

double cross(Point a, Point b)
{
	return a.x * b.y - a.y * b.x;
}

Point unit(Point p)
{
	double length = p.length();
	return length > 0 ? p * (1 / length) : Point();
}

// To the right of a direction: outwards for points that run counter-clockwise.
Point right(Point direction)
{
	return {direction.y, -direction.x};
}

// Where two edges meet, outwards, so long that lines beside both meet too.
Point mitre(Point before, Point after)
{
	Point sum = right(before) + right(after);
	double square = sum.x * sum.x + sum.y * sum.y;
	// The result is 2 / sqrt(square) long, so this limit keeps a sharp corner from sticking out
	// more than about 4.5 times the reach. At a right angle the sum is (1, 1), square is 2 and the
	// result (1, 1), which lies 1 away from both edges.
	if (square < 0.2) // nearly back the same way
		return right(before);
	return sum * (2 / square);
}

std::vector<Point> arc(Point centre, double radius, double fromDegrees, double toDegrees, int segments)
{
	std::vector<Point> points;
	// Both ends count, so there is one point more than segments, and a full circle has its first
	// point twice until the caller drops the last. Angle 0 is at the top, 90 at the right.
	for (int i = 0; i <= segments; i++) {
		double angle = (fromDegrees + (toDegrees - fromDegrees) * i / segments) * M_PI / 180;
		points.push_back({centre.x + radius * std::sin(angle), centre.y + radius * std::cos(angle)});
	}
	return points;
}

int segmentsFor(double radius)
{
	// A radius of 20 gives 42 segments.
	return std::clamp(int(radius * 1.5) + 12, 12, 120);
}

bool inside(Point p, Point a, Point b, Point c)
{
	// The corners must run counter-clockwise; a point on an edge counts as inside.
	return cross(b - a, p - a) >= 0 && cross(c - b, p - b) >= 0 && cross(a - c, p - c) >= 0;
}

// Triangles of a polygon whose points run counter-clockwise, as positions in it.
std::vector<std::array<size_t, 3>> triangles(const std::vector<Point> &points)
{
	std::vector<std::array<size_t, 3>> all;
	std::vector<size_t> left(points.size());
	for (size_t i = 0; i < left.size(); i++)
		left[i] = i;
	// Cuts off one ear at a time: a corner that does not bend inwards and whose triangle holds
	// none of the other points. So n points give n - 2 triangles.
	while (left.size() > 3) {
		size_t count = left.size(), ear = count;
		for (size_t i = 0; i < count && ear == count; i++) {
			size_t a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
			if (cross(points[b] - points[a], points[c] - points[b]) < 0)
				continue;
			bool free = true;
			for (size_t other : left)
				free = free && (other == a || other == b || other == c || points[other] == points[a] ||
								points[other] == points[c] || !inside(points[other], points[a], points[b], points[c]));
			if (free)
				ear = i;
		}
		if (ear == count)
			ear = 0; // it crosses itself: some picture is better than none
		all.push_back({left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
		left.erase(left.begin() + long(ear));
	}
	if (left.size() == 3)
		all.push_back({left[0], left[1], left[2]});
	return all;
}

} // namespace

void DrawNode::line(Point from, Point to, Color color, double width)
{
	stroke({from, to}, color, width, false);
}

void DrawNode::segment(Point from, Point to, double radius, Color color)
{
	// Clockwise from the top, as arc() counts. For a segment that goes straight up the angle is 0:
	// the first half circle runs from the right over the top to the left, the second from the left
	// under the bottom back to the right, and together they close the outline.
	double angle = std::atan2(to.x - from.x, to.y - from.y) * 180 / M_PI;
	int round = std::clamp(int(radius) + 4, 4, 40);
	auto points = arc(to, radius, angle + 90, angle - 90, round), back = arc(from, radius, angle - 90, angle - 270, round);
	points.insert(points.end(), back.begin(), back.end());
	fill(points, color);
}

void DrawNode::lines(const std::vector<Point> &points, Color color, double width, bool closed)
{
	stroke(points, color, width, closed);
}

void DrawNode::point(Point at, double size, Color color)
{
	rectangle({at.x - size / 2, at.y - size / 2, size, size}, color);
}

void DrawNode::dot(Point at, double radius, Color color)
{
	// From 360 down to 0 the points run counter-clockwise, as fill() wants them. The last one
	// equals the first and goes.
	auto points = arc(at, radius, 360, 0, segmentsFor(radius));
	points.pop_back();
	fill(points, color);
}

void DrawNode::circle(Point centre, double radius, int segments, Color color, double width, bool lineToCentre,
					  double startDegrees)
{
	auto points = arc(centre, radius, startDegrees + 360, startDegrees, std::max(3, segments));
	points.pop_back();
	stroke(points, color, width, true);
	if (lineToCentre)
		stroke({centre, points.front()}, color, width, false);
}

void DrawNode::sector(Point centre, double radius, double fromDegrees, double toDegrees, Color color)
{
	double span = std::clamp(toDegrees - fromDegrees, 0.0, 360.0);
	if (span <= 0)
		return;
	if (span >= 360) {
		dot(centre, radius, color);
		return;
	}
	// A quarter with a radius of 20 takes int(42 * 90 / 360) = 10 segments.
	auto points = arc(centre, radius, fromDegrees + span, fromDegrees, std::max(2, int(segmentsFor(radius) * span / 360)));
	points.push_back(centre);
	fill(points, color);
}

void DrawNode::rectangle(const Rect &rect, Color fill, Color border, double borderWidth)
{
	polygon({{rect.x, rect.y}, {rect.right(), rect.y}, {rect.right(), rect.top()}, {rect.x, rect.top()}}, fill, border,
			borderWidth);
}

void DrawNode::polygon(const std::vector<Point> &points, Color color, Color border, double borderWidth)
{
	if (color.a > 0)
		fill(points, color);
	if (border.a > 0 && borderWidth > 0)
		stroke(points, border, borderWidth, true);
}

void DrawNode::bezier(Point from, Point control1, Point control2, Point to, Color color, double width, int segments)
{
	std::vector<Point> points;
	for (int i = 0; i <= std::max(1, segments); i++) {
		double t = double(i) / std::max(1, segments), r = 1 - t;
		points.push_back(from * (r * r * r) + control1 * (3 * r * r * t) + control2 * (3 * r * t * t) + to * (t * t * t));
	}
	stroke(points, color, width, false);
}

void DrawNode::clear()
{
	corners_.clear();
	redraw_ = true;
}

void DrawNode::fill(std::vector<Point> points, Color color)
{
	size_t count = points.size();
	if (count < 3)
		return;
	// Twice the area, with a sign: below 0 the points run clockwise and are reversed, because
	// triangles() and mitre() count on the other order.
	double area = 0;
	for (size_t i = 0; i < count; i++)
		area += cross(points[i], points[(i + 1) % count]);
	if (area < 0)
		std::reverse(points.begin(), points.end());
	std::vector<Point> outwards(count);
	for (size_t i = 0; i < count; i++)
		outwards[i] = mitre(unit(points[i] - points[(i + count - 1) % count]), unit(points[(i + 1) % count] - points[i]));
	auto corner = [&](size_t i, int8_t edge) { corners_.push_back({points[i], outwards[i], 0, edge, color}); };
	// Each triangle becomes a quad whose third corner is given twice, so that its second half has
	// no surface.
	for (auto &[a, b, c] : triangles(points)) {
		corner(a, -1);
		corner(b, -1);
		corner(c, -1);
		corner(c, -1);
	}
	// A band along the outline, from half a pixel inside to half a pixel outside, where draw()
	// lets it fade to nothing.
	for (size_t i = 0, next = 1; i < count; i++, next = (next + 1) % count) {
		corner(i, -1);
		corner(next, -1);
		corner(i, 1);
		corner(next, 1);
	}
	redraw_ = true;
}

void DrawNode::stroke(const std::vector<Point> &given, Color color, double width, bool closed)
{
	std::vector<Point> points;
	// Points that repeat are left out, since an edge without length has no direction.
	for (Point p : given)
		if (points.empty() || !(points.back() == p))
			points.push_back(p);
	if (closed && points.size() > 1 && points.front() == points.back())
		points.pop_back();
	size_t count = points.size();
	if (count < 2 || width <= 0)
		return;
	closed = closed && count > 2;
	std::vector<Point> side(count);
	for (size_t i = 0; i < count; i++) {
		Point before = unit(points[i] - points[(i + count - 1) % count]), after = unit(points[(i + 1) % count] - points[i]);
		// An open line has no edge before its first point and none after its last. The one edge
		// there stands for both, which cuts the end off square.
		if (!closed && i == 0)
			before = after;
		if (!closed && i == count - 1)
			after = before;
		side[i] = mitre(before, after);
	}
	double reach = width / 2;
	auto corner = [&](size_t i, double to, int8_t edge) { corners_.push_back({points[i], side[i] * to, reach, edge, color}); };
	// An open line of n points has n - 1 pieces, a closed one n. Each piece takes three quads.
	for (size_t i = 0; i + 1 < count + (closed ? 1 : 0); i++) {
		size_t next = (i + 1) % count;
		// the line itself, then its soft edge on either side
		corner(i, 1, -1);
		corner(next, 1, -1);
		corner(i, -1, -1);
		corner(next, -1, -1);
		for (double to : {1.0, -1.0}) {
			corner(i, to, -1);
			corner(next, to, -1);
			corner(i, to, 1);
			corner(next, to, 1);
		}
	}
	redraw_ = true;
}

void DrawNode::draw(Painter &painter, const DrawState &state, bool changed)
{
	Vertex *to = painter.quads(state.material(nullptr), corners_.size() / 4, &kept_, std::exchange(redraw_, false) || changed);
	if (!to)
		return;
	const Affine &m = state.world;
	double scale = std::sqrt(std::abs(m.a * m.d - m.b * m.c));
	// At a scale of 2 and a contentScaleFactor of 2 this is 0.125.
	double half = scale > 0 ? 0.5 / (scale * director().screen().contentScaleFactor) : 0; // half a pixel, here
	Tint tint;
	Color tinted{0, 0, 0, 0};
	tint = state.tintOf(tinted);
	for (const Corner &corner : corners_) {
		if (corner.color != tinted) {
			tinted = corner.color;
			tint = state.tintOf(tinted);
		}
		// a line thinner than a pixel is fainter instead
		double out = corner.reach + corner.edge * half, faint = corner.reach > 0 && corner.reach < half ? corner.reach / half : 1;
		// The inner side must not cross the middle of the line, and the faded side stays at least
		// a whole pixel away from it. With half = 0.5 and a reach of 0.25 they lie at 0 and 1, and
		// faint is 0.5.
		if (corner.reach > 0)
			out = corner.edge < 0 ? std::max(0.0, out) : std::max(2 * half, out);
		Point at = m(corner.at + corner.outwards * out);
		*to = {float(at.x), float(at.y), Vertex::plain, 0, tint};
		// The tint is premultiplied, so all four parts have to be 0 for it to vanish.
		if (corner.edge > 0)
			to->tint.r = to->tint.g = to->tint.b = to->tint.a = 0;
		else if (faint < 1)
			for (uint8_t *part : {&to->tint.r, &to->tint.g, &to->tint.b, &to->tint.a})
				*part = uint8_t(*part * faint);
		to++;
	}
}

void DrawNode::copyTo(Node &copy) const
{
	static_cast<DrawNode &>(copy).corners_ = corners_;
	Node::copyTo(copy);
}

} // namespace engine
