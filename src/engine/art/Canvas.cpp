/*
 * Draws vector shapes into a buffer of premultiplied pixels. A Path collects steps in its own
 * units; tracing sends them through the canvas's transform and bend to FreeType and gives a Mask,
 * a box of coverage bytes with its place on the canvas. The painting methods then lay colour,
 * shadow, light or grain through such a mask, so one trace can serve several of them, and what is
 * painted later lies on top. Clips are masks on a stack, and cutOut takes the finished picture and
 * leaves the canvas clear for the next.
 */
#include "engine/art/Canvas.h"

#include "engine/art/Blur.h"
#include "engine/art/SolidMath.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <charconv>

namespace engine {

// --- paths

void Path::move(Point to)
{
	steps_.push_back({Kind::move, {to}});
	at_ = start_ = to;
}

void Path::line(Point to)
{
	steps_.push_back({Kind::line, {to}});
	at_ = to;
}

void Path::curve(Point control, Point to)
{
	steps_.push_back({Kind::quadratic, {control, to}});
	at_ = to;
}

void Path::curve(Point control1, Point control2, Point to)
{
	steps_.push_back({Kind::cubic, {control1, control2, to}});
	at_ = to;
}

void Path::close()
{
	steps_.push_back({Kind::close, {}});
	// The pen goes back to where the contour began, so that a relative step after closing counts
	// from there.
	at_ = start_;
}

void Path::rectangle(const Rect &r, double radius)
{
	// A radius of more than half the shorter side would make the corners overlap, so it is cut to
	// that half.
	radius = std::clamp(radius, 0.0, std::min(r.width, r.height) / 2);
	// k is how far the control points lie from the corner, 1 - 0.5523 of the radius. With radius
	// 10 they are 4.477 from the corner and 5.523 from the ends of the arc, which comes very close
	// to a quarter circle.
	double left = r.x, top = r.y, right = r.x + r.width, bottom = r.y + r.height, k = radius * 0.4477;
	if (radius <= 0) {
		move({left, top});
		line({right, top});
		line({right, bottom});
		line({left, bottom});
		close();
		return;
	}
	move({left + radius, top});
	line({right - radius, top});
	curve({right - k, top}, {right, top + k}, {right, top + radius});
	line({right, bottom - radius});
	curve({right, bottom - k}, {right - k, bottom}, {right - radius, bottom});
	line({left + radius, bottom});
	curve({left + k, bottom}, {left, bottom - k}, {left, bottom - radius});
	line({left, top + radius});
	curve({left, top + k}, {left + k, top}, {left + radius, top});
	close();
}

void Path::ellipse(Point c, double rx, double ry)
{
	// The usual length of the handles with which four cubic curves imitate an ellipse, as a share
	// of each radius.
	constexpr double k = 0.5523;
	move({c.x, c.y - ry});
	curve({c.x + rx * k, c.y - ry}, {c.x + rx, c.y - ry * k}, {c.x + rx, c.y});
	curve({c.x + rx, c.y + ry * k}, {c.x + rx * k, c.y + ry}, {c.x, c.y + ry});
	curve({c.x - rx * k, c.y + ry}, {c.x - rx, c.y + ry * k}, {c.x - rx, c.y});
	curve({c.x - rx, c.y - ry * k}, {c.x - rx * k, c.y - ry}, {c.x, c.y - ry});
	close();
}

// Angles are in degrees, with 0 at the top and growing clockwise, as y grows downwards. An end
// smaller than the start runs the other way round.
void Path::arc(Point c, double radius, double from, double to)
{
	// No part spans more than 45 degrees, which keeps the curves close to the circle: 100 degrees
	// make three parts.
	int parts = std::max(1, int(std::ceil(std::abs(to - from) / 45)));
	// k is the length of the handles along the tangent. It takes the sign of step, so backward
	// arcs need no case of their own.
	double step = (to - from) / parts * M_PI / 180, angle = (from - 90) * M_PI / 180, k = 4.0 / 3 * std::tan(step / 4) * radius;
	auto on = [&](double a) { return Point{c.x + radius * std::cos(a), c.y + radius * std::sin(a)}; };
	// Starts a contour if the path is empty or its last one is closed. Otherwise a straight line
	// joins the arc to what was drawn before, as for a slice of a pie.
	steps_.empty() || steps_.back().kind == Kind::close ? move(on(angle)) : line(on(angle));
	for (int i = 0; i < parts; i++, angle += step) {
		Point a = on(angle), b = on(angle + step);
		curve({a.x - k * std::sin(angle), a.y + k * std::cos(angle)},
			  {b.x + k * std::sin(angle + step), b.y - k * std::cos(angle + step)}, b);
	}
}

void Path::polygon(Point c, double radius, int corners, double innerRadius, double turn)
{
	corners = std::clamp(corners, 3, 200);
	// With an inner radius the points alternate between the two circles, so 5 corners make a star
	// of 10 points. The first one is on the outer circle, at the top when turn is 0.
	int points = innerRadius > 0 ? corners * 2 : corners;
	for (int i = 0; i < points; i++) {
		double angle = (turn - 90) * M_PI / 180 + 2 * M_PI * i / points, r = innerRadius > 0 && i % 2 ? innerRadius : radius;
		Point p{c.x + r * std::cos(angle), c.y + r * std::sin(angle)};
		i == 0 ? move(p) : line(p);
	}
	close();
}

// Reads path data as SVG writes it, without arcs. On false the steps read up to then stay in the
// path, so the caller should drop it.
bool Path::parse(std::string_view text)
{
	const char *at = text.data(), *end = at + text.size();
	auto skip = [&] {
		while (at < end && (*at == ' ' || *at == ',' || *at == '\t'))
			at++;
	};
	auto number = [&](double &into) {
		skip();
		auto [stop, error] = std::from_chars(at, end, into);
		at = stop;
		return error == std::errc();
	};
	Point lastControl;
	// The command lasts until another letter comes, so "L 1 2 3 4" draws two lines. The former one
	// tells T and S whether there is a control point to mirror.
	char command = 0, former = 0;
	for (skip(); at < end; skip()) {
		if ((*at >= 'a' && *at <= 'z') || (*at >= 'A' && *at <= 'Z'))
			command = *at++;
		bool relative = command >= 'a';
		char kind = relative ? char(command - 'a' + 'A') : command;
		// Relative numbers count from the pen as it stood before the command, absolute ones from
		// zero, so the cases below can add origin in both.
		Point origin = relative ? at_ : Point();
		double n[6];
		int needed = kind == 'Z'                                 ? 0
					 : kind == 'H' || kind == 'V'                ? 1
					 : kind == 'M' || kind == 'L' || kind == 'T' ? 2
					 : kind == 'Q' || kind == 'S'                ? 4
					 : kind == 'C'                               ? 6
																 : -1;
		if (needed < 0)
			return false;
		for (int i = 0; i < needed; i++)
			if (!number(n[i]))
				return false;
		auto point = [&](int i) { return origin + Point{n[i], n[i + 1]}; };
		// The last control point, reflected at the pen, makes the next curve go on smoothly: with
		// the pen at 10,10 and the control at 8,6 it is 12,14. After a command of another family
		// it is the pen itself.
		auto mirrored = [&](const char *kinds) {
			return std::string_view(kinds).find(former) != std::string_view::npos ? at_ * 2 - lastControl : at_;
		};
		switch (kind) {
		case 'Z': close(); break;
		case 'H': line({origin.x + n[0], at_.y}); break;
		case 'V': line({at_.x, origin.y + n[0]}); break;
		case 'M':
			move(point(0));
			// Further pairs of numbers after a move are lines, so "M 0 0 5 5" moves once and then
			// draws.
			command = relative ? 'l' : 'L';
			break;
		case 'L': line(point(0)); break;
		case 'Q':
			lastControl = point(0);
			curve(lastControl, point(2));
			break;
		case 'T': {
			Point control = mirrored("QT"), to = point(0);
			// The mirrored point is kept as the last control, so a chain of T commands carries on
			// from one to the next.
			lastControl = control;
			curve(control, to);
			break;
		}
		case 'C': {
			Point first = point(0), to = point(4);
			lastControl = point(2);
			curve(first, lastControl, to);
			break;
		}
		case 'S': {
			Point first = mirrored("CS"), to = point(2);
			lastControl = point(0);
			curve(first, lastControl, to);
			break;
		}
		}
		former = kind;
	}
	return !steps_.empty();
}

// Must not be given the path itself, as adding to steps_ may move the steps that the loop is
// reading.
void Path::append(const Path &other, const Affine &through)
{
	for (Step step : other.steps_) {
		for (Point &p : step.p)
			p = through(p);
		steps_.push_back(step);
	}
}

Path Path::through(const Affine &transform) const
{
	Path made;
	made.append(*this, transform);
	return made;
}

Rect Path::bounds() const
{
	// Control points count as well, so the box may be larger than the curves but never cuts them
	// off. A path without points gives an empty Rect.
	double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
	for (auto &step : steps_) {
		int count = step.kind == Kind::close ? 0 : step.kind == Kind::quadratic ? 2 : step.kind == Kind::cubic ? 3 : 1;
		for (int i = 0; i < count; i++) {
			left = std::min(left, step.p[i].x);
			right = std::max(right, step.p[i].x);
			top = std::min(top, step.p[i].y);
			bottom = std::max(bottom, step.p[i].y);
		}
	}
	return right < left ? Rect() : Rect{left, top, right - left, bottom - top};
}

// --- coverage

namespace {

// The tracer has no state of its own between two outlines, but serves one thread.
FT_Library tracer()
{
	struct Tracer {
		FT_Library library = nullptr;
		Tracer() { FT_Init_FreeType(&library); }
		~Tracer() { FT_Done_FreeType(library); }
	};
	// Made at a thread's first call and freed when that thread ends.
	thread_local Tracer own;
	return own.library;
}

// They differ between the library's versions.
using Tag = std::remove_pointer_t<decltype(FT_Outline::tags)>;
using ContourEnd = std::remove_pointer_t<decltype(FT_Outline::contours)>;

// Owns the arrays that FreeType reads: points, a tag for each of them, and the index of each
// contour's last point. Points are added first, then end() is called once for each contour, and
// get() comes last.
struct Outline {
	std::vector<FT_Vector> points;
	std::vector<Tag> tags;
	std::vector<ContourEnd> ends;
	void add(Point p, char tag)
	{
		// FreeType counts in 64ths of a pixel, so 1.5 becomes 96. Far points are pulled in to
		// 16000 pixels, which keeps the numbers within the range of its rasteriser.
		auto whole = [](double v) { return FT_Pos(std::lround(std::clamp(v, -16000.0, 16000.0) * 64)); };
		points.push_back({whole(p.x), whole(p.y)});
		tags.push_back(tag);
	}
	void end()
	{
		// Does nothing unless points came since the last call, so an extra call makes no empty
		// contour.
		if (!points.empty() && (ends.empty() || size_t(ends.back()) + 1 < points.size()))
			ends.push_back(short(points.size() - 1));
	}
	// The result points into the vectors. It is valid while this object lives and nothing more is
	// added.
	FT_Outline get()
	{
		FT_Outline outline{};
		outline.n_contours = short(ends.size());
		outline.n_points = short(points.size());
		outline.points = points.data();
		outline.tags = tags.data();
		outline.contours = ends.data();
		// Without flags the fill goes by nonzero winding, so a hole must run in the opposite
		// direction to the contour around it.
		outline.flags = FT_OUTLINE_NONE;
		return outline;
	}
};

// FreeType calls this with the covered runs of one line, in canvas coordinates. They are moved to
// the mask's corner and cut to its box before anything is written.
void span(int y, int count, const FT_Span *spans, void *user)
{
	auto &mask = *static_cast<Canvas::Mask *>(user);
	if (y < mask.y || y >= mask.y + mask.height)
		return;
	uint8_t *row = &mask.cover[size_t(y - mask.y) * size_t(mask.width)];
	for (int i = 0; i < count; i++) {
		int x = int16_t(spans[i].x) - mask.x; // newer versions keep it unsigned, and mean it with its sign all the same
		int from = std::max(0, x), to = std::min(mask.width, x + spans[i].len);
		if (from < to)
			std::fill(row + from, row + to, spans[i].coverage);
	}
}

Canvas::Mask cover(FT_Outline &outline, int width, int height, int margin)
{
	FT_BBox box;
	FT_Outline_Get_CBox(&outline, &box);
	Canvas::Mask mask;
	// The shift rounds down to whole pixels and the 63 below rounds up: 65 of 64 parts begin in
	// pixel 1 and end before 2. The box is also cut to the canvas and its margin, so a huge shape
	// takes no more memory than that.
	mask.x = std::max(-margin, int(box.xMin >> 6));
	mask.y = std::max(-margin, int(box.yMin >> 6));
	mask.width = std::min(width + margin, int((box.xMax + 63) >> 6)) - mask.x;
	mask.height = std::min(height + margin, int((box.yMax + 63) >> 6)) - mask.y;
	if (mask.width <= 0 || mask.height <= 0) {
		mask.width = mask.height = 0;
		return mask;
	}
	mask.cover.resize(size_t(mask.width) * size_t(mask.height));
	FT_Raster_Params params{};
	// Direct mode hands the runs to span instead of filling a bitmap, and the clip box confines
	// them to the mask.
	params.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
	params.gray_spans = span;
	params.user = &mask;
	params.clip_box = {mask.x, mask.y, mask.x + mask.width, mask.y + mask.height};
	FT_Outline_Render(tracer(), &outline, &params);
	return mask;
}

// Scatters the bits of a number, always in the same way, so that grain looks the same each time it
// is drawn.
uint32_t hash(uint32_t x)
{
	x ^= x >> 16;
	x *= 0x7feb352d;
	x ^= x >> 15;
	x *= 0x846ca68b;
	return x ^ x >> 16;
}

} // namespace

Canvas::Canvas(int width, int height, double pixelsPerUnit)
{
	pixels_.width = std::max(1, width);
	pixels_.height = std::max(1, height);
	pixels_.rgba.resize(size_t(pixels_.width) * size_t(pixels_.height));
	transform = {pixelsPerUnit, 0, 0, pixelsPerUnit, 0, 0};
}

double Canvas::scale() const
{
	// The root of how much the transform enlarges areas: stretching by 2 and 8 gives 4. Turning
	// and mirroring don't change it.
	return std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c));
}

Canvas::Mask Canvas::traceOutline(const Path &path, double strokeWidth, double margin) const
{
	Outline outline;
	// The bend works on pixels, after the transform. It moves end points and control points but
	// not what lies between them, so a line stays straight between its ends.
	auto placed = [this](Point p) { return bend ? bend(transform(p)) : transform(p); };
	for (auto &step : path.steps_) {
		switch (step.kind) {
		case Path::Kind::move:
			outline.end();
			outline.add(placed(step.p[0]), FT_CURVE_TAG_ON);
			break;
		case Path::Kind::line: outline.add(placed(step.p[0]), FT_CURVE_TAG_ON); break;
		case Path::Kind::quadratic:
			outline.add(placed(step.p[0]), FT_CURVE_TAG_CONIC);
			outline.add(placed(step.p[1]), FT_CURVE_TAG_ON);
			break;
		case Path::Kind::cubic:
			outline.add(placed(step.p[0]), FT_CURVE_TAG_CUBIC);
			outline.add(placed(step.p[1]), FT_CURVE_TAG_CUBIC);
			outline.add(placed(step.p[2]), FT_CURVE_TAG_ON);
			break;
		// Filled contours are closed by the rasteriser itself. For strokes it matters, and closed
		// further down keeps it.
		case Path::Kind::close: break;
		}
	}
	outline.end();
	// FreeType's counts and indices are stored as short here, which ends at 32767. A path with too
	// many points gives an empty mask.
	if (outline.points.empty() || outline.points.size() > 30000)
		return {};
	FT_Outline filled = outline.get();
	// Margin comes in path units and is turned into pixels. It keeps parts beside the canvas that
	// a later blur can bring into view.
	int around = int(std::ceil(margin * scale()));
	if (strokeWidth <= 0)
		return cover(filled, pixels_.width, pixels_.height, around);

	FT_Stroker stroker = nullptr;
	FT_Stroker_New(tracer(), &stroker);
	// The stroker wants half the width in 64ths of a pixel, thus 32: a width of 2 at scale 1.5
	// gives 96, or 1.5 pixels to each side. The thinnest line has 1.
	FT_Stroker_Set(stroker, std::max(1L, std::lround(strokeWidth * scale() * 32)), FT_STROKER_LINECAP_ROUND,
				   FT_STROKER_LINEJOIN_ROUND, 0);
	// contour by contour: some are closed, some are open lines
	size_t contour = 0, first = 0;
	// One flag for each move. They match outline.ends by position as long as the path opens with a
	// move, since each move begins a contour there as well.
	std::vector<bool> closed;
	for (auto &step : path.steps_) {
		if (step.kind == Path::Kind::move)
			closed.push_back(false);
		else if (step.kind == Path::Kind::close && !closed.empty())
			closed.back() = true;
	}
	FT_UInt pointCount = 0, contourCount = 0;
	std::vector<FT_Vector> points;
	std::vector<Tag> tags;
	std::vector<ContourEnd> ends;
	for (short end : outline.ends) {
		Outline one;
		one.points.assign(outline.points.begin() + long(first), outline.points.begin() + end + 1);
		one.tags.assign(outline.tags.begin() + long(first), outline.tags.begin() + end + 1);
		one.end();
		FT_Outline part = one.get();
		FT_Stroker_Rewind(stroker);
		// The last argument says whether the contour is open: an open one gets round caps at its
		// ends, a closed one an outer and an inner border.
		FT_Stroker_ParseOutline(stroker, &part, contour < closed.size() && !closed[contour]);
		FT_Stroker_GetCounts(stroker, &pointCount, &contourCount);
		FT_Outline into;
		// A contour that would push the total past the limit is left out, and the others are still
		// drawn.
		if (pointCount > 0 && points.size() + pointCount < 30000 &&
			FT_Outline_New(tracer(), pointCount, int(contourCount), &into) == 0) {
			// The new outline comes with its counts already full, and the export appends behind
			// them, so they must be 0 first.
			into.n_points = into.n_contours = 0;
			FT_Stroker_Export(stroker, &into);
			// Each part numbers its points from 0. After 12 points from earlier parts, an end at 7
			// becomes 19.
			auto base = short(points.size());
			points.insert(points.end(), into.points, into.points + into.n_points);
			tags.insert(tags.end(), into.tags, into.tags + into.n_points);
			for (int i = 0; i < into.n_contours; i++)
				ends.push_back(short(into.contours[i] + base));
			FT_Outline_Done(tracer(), &into);
		}
		first = size_t(end) + 1;
		contour++;
	}
	FT_Stroker_Done(stroker);
	if (points.empty())
		return {};
	FT_Outline stroked{};
	stroked.n_contours = short(ends.size());
	stroked.n_points = short(points.size());
	stroked.points = points.data();
	stroked.tags = tags.data();
	stroked.contours = ends.data();
	// The vectors that stroked points to live until this call returns, and the mask keeps nothing
	// of them.
	return cover(stroked, pixels_.width, pixels_.height, around);
}

Canvas::Mask Canvas::trace(const Path &path) const
{
	return traceOutline(path, 0, 0);
}
Canvas::Mask Canvas::traceLine(const Path &path, double width, double margin) const
{
	return traceOutline(path, width, margin);
}

// --- painting

namespace {

// Premultiplied pixels, two channels at a time.
uint32_t part(uint32_t pixel, uint32_t of255)
{
	// Each channel has 16 bits of room for its product. Adding 128 and then a 256th of the sum
	// divides by 255 with rounding: 200 at 128 gives 25728, then 25828, and 100 after the shift.
	uint32_t even = (pixel & 0xff00ff) * of255 + 0x800080, odd = (pixel >> 8 & 0xff00ff) * of255 + 0x800080;
	even = (even + (even >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
	// These two channels came 8 bits down, so leaving out the final shift puts them back in their
	// places.
	odd = (odd + (odd >> 8 & 0xff00ff)) & 0xff00ff00;
	return even | odd;
}

uint32_t premultiplied(Color c)
{
	// Red is the lowest byte and alpha the highest. Alpha starts at 255, so scaling all four gives
	// the colour's own alpha: white at 128 becomes 128 in every byte.
	return part(uint32_t(c.r) | uint32_t(c.g) << 8 | uint32_t(c.b) << 16 | 0xff000000u, c.a);
}

// Lays a premultiplied colour over a pixel. No channel may be larger than its alpha, as the plain
// addition would then carry into the next byte.
void blend(uint32_t &to, uint32_t color, uint32_t cover)
{
	if (cover < 255)
		color = part(color, cover);
	uint32_t alpha = color >> 24;
	to = alpha == 255 ? color : color + part(to, 255 - alpha);
}

} // namespace

namespace {

Color between(const std::vector<Color> &colors, double at)
{
	if (colors.size() == 1)
		return colors[0];
	// Colours are spread evenly: with three of them 0.75 lies at 1.5, halfway from the second to
	// the third. The list must not be empty.
	double place = std::clamp(at, 0.0, 1.0) * double(colors.size() - 1);
	// At the very end this stays one short of the last colour, so that i + 1 exists, and f is then
	// 1.
	size_t i = std::min(size_t(place), colors.size() - 2);
	double f = place - double(i);
	auto mix = [&](uint8_t a, uint8_t b) { return uint8_t(std::lround(a + (b - a) * f)); };
	return {mix(colors[i].r, colors[i + 1].r), mix(colors[i].g, colors[i + 1].g), mix(colors[i].b, colors[i + 1].b),
			mix(colors[i].a, colors[i + 1].a)};
}

} // namespace

// A shape's coverage with so many pixels more on each side.
static std::vector<uint8_t> blurred(const Canvas::Mask &mask, int edge, double radius)
{
	int width = mask.width + 2 * edge, height = mask.height + 2 * edge;
	std::vector<uint8_t> cover(size_t(width) * size_t(height));
	// The shape lands in the middle of a clear frame, which gives the blur room to run out.
	for (int y = 0; y < mask.height; y++)
		std::copy_n(&mask.cover[size_t(y) * size_t(mask.width)], mask.width,
					&cover[size_t(y + edge) * size_t(width) + size_t(edge)]);
	blur(cover, width, height, radius);
	return cover;
}

// Widens the area in use, cut to the canvas, so that cutOut needs to search and clear just that
// part.
void Canvas::touch(const Mask &mask)
{
	touched_.left = std::min(touched_.left, std::max(0, mask.x));
	touched_.top = std::min(touched_.top, std::max(0, mask.y));
	touched_.right = std::max(touched_.right, std::min(pixels_.width, mask.x + mask.width));
	touched_.bottom = std::max(touched_.bottom, std::min(pixels_.height, mask.y + mask.height));
}

Pixels Canvas::cutOut(PixelRect &where)
{
	// A rectangle turned inside out, so the first min and max take over whatever they are given.
	constexpr PixelRect none{1 << 20, 1 << 20, 0, 0};
	PixelRect all = std::exchange(touched_, none);
	where = none; // what isn't clear
	for (int y = all.top; y < all.bottom; y++)
		for (int x = all.left; x < all.right; x++)
			if (pixels_.at(x, y) >> 24 > 2)
				where = {std::min(where.left, x), std::min(where.top, y), std::max(where.right, x + 1),
						 std::max(where.bottom, y + 1)};
	if (where.empty())
		where = {};
	Pixels part(where.right - where.left, where.bottom - where.top);
	for (int y = 0; y < part.height; y++)
		std::copy_n(&pixels_.at(where.left, where.top + y), part.width, &part.at(0, y));
	// Clears the whole touched area, including the faint pixels that were not copied. This must
	// come after the copy.
	for (int y = all.top; y < all.bottom; y++)
		std::fill_n(&pixels_.at(all.left, y), std::max(0, all.right - all.left), 0u);
	return part;
}

void Canvas::fill(const Mask &mask, const Paint &paint, double opacity)
{
	if (mask.cover.empty())
		return;
	touch(mask);
	// Gradients are worked out once in 256 steps, with the opacity in them, and then looked up for
	// each pixel. A single colour needs one entry.
	std::vector<uint32_t> table(paint.colors.size() == 1 ? 1 : 256);
	for (size_t i = 0; i < table.size(); i++) {
		Color color = between(paint.colors, double(i) / 255);
		color.a = uint8_t(std::lround(color.a * std::clamp(opacity, 0.0, 1.0)));
		table[i] = premultiplied(color);
	}
	bool plain = table.size() == 1, round = !plain && paint.way == Paint::Way::round,
		 across = !plain && paint.way == Paint::Way::across;
	auto cx = float(mask.x + mask.width * paint.centre.x), cy = float(mask.y + mask.height * paint.centre.y);
	// Turns a distance in pixels into an index of the table. For a mask 100 wide with a reach of
	// 0.5, the last colour comes 50 pixels from the centre.
	auto perReach = float(255 / std::max(1e-6, std::max(mask.width, mask.height) * paint.reach));
	// The top of the stack is enough, since clipTo has already multiplied the clips below into it.
	const Mask *clip = clips_.empty() ? nullptr : &clips_.back();
	int left = std::max(mask.x, 0), right = std::min(mask.x + mask.width, pixels_.width), top = std::max(mask.y, 0),
		bottom = std::min(mask.y + mask.height, pixels_.height);
	if (clip) {
		left = std::max(left, clip->x);
		right = std::min(right, clip->x + clip->width);
		top = std::max(top, clip->y);
		bottom = std::min(bottom, clip->y + clip->height);
	}
	for (int y = top; y < bottom; y++) {
		// Moved back by the mask's left side, so that the row can be indexed with canvas columns.
		const uint8_t *row = &mask.cover[size_t(y - mask.y) * size_t(mask.width)] - mask.x;
		const uint8_t *cut = clip ? &clip->cover[size_t(y - clip->y) * size_t(clip->width)] - clip->x : nullptr;
		uint32_t *to = &pixels_.rgba[size_t(y) * size_t(pixels_.width)];
		// The gradient that goes down has one colour for a whole row: entry 0 at the top of the
		// mask, 255 in its last row. The others pick theirs for each pixel below.
		uint32_t color = table[plain ? 0 : size_t((y - mask.y) * 255 / std::max(1, mask.height - 1))];
		float dy = (float(y) + 0.5f - cy) * (float(y) + 0.5f - cy);
		for (int x = left; x < right; x++) {
			uint32_t cover = row[x];
			if (cover == 0)
				continue;
			if (cover == 255 && !cut && !round && !across) { // a run within the shape
				int end = x + 1;
				while (end < right && row[end] == 255)
					end++;
				if (uint32_t alpha = color >> 24; alpha == 255)
					std::fill(to + x, to + end, color);
				else
					for (int i = x; i < end; i++)
						to[i] = color + part(to[i], 255 - alpha);
				// The loop's own step then goes on to the first pixel after the run.
				x = end - 1;
				continue;
			}
			if (cut)
				cover = cover * cut[x] / 255;
			if (round) {
				float dx = float(x) + 0.5f - cx;
				// Whatever lies beyond the reach keeps the last colour.
				color = table[std::min<size_t>(255, size_t(std::sqrt(dx * dx + dy) * perReach))];
			} else if (across) {
				color = table[size_t((x - mask.x) * 255 / std::max(1, mask.width - 1))];
			}
			blend(to[x], color, cover);
		}
	}
}

void Canvas::fill(const Mask &mask, const std::function<Color(Point)> &colorAt)
{
	touch(mask);
	const Mask *clip = clips_.empty() ? nullptr : &clips_.back();
	// Takes pixels back to path units, so colorAt sees the coordinates in which the shape was
	// drawn. It is asked at the middle of each pixel.
	Affine back = transform.inverse();
	int left = std::max(mask.x, 0), right = std::min(mask.x + mask.width, pixels_.width);
	for (int y = std::max(mask.y, 0); y < std::min(mask.y + mask.height, pixels_.height); y++) {
		const uint8_t *row = &mask.cover[size_t(y - mask.y) * size_t(mask.width)] - mask.x;
		uint32_t *to = &pixels_.rgba[size_t(y) * size_t(pixels_.width)];
		auto colored = [&](int x) { return premultiplied(colorAt(back({x + 0.5, y + 0.5}))); };
		// colorAt may be slow, so the colour two pixels on is kept and used again when the loop
		// gets there.
		uint32_t ahead = 0;
		int known = -1; // where the one ahead is
		for (int x = left; x < right; x++) {
			uint32_t cover = clip ? row[x] * clip->at(x, y) / 255u : row[x];
			if (cover == 0)
				continue;
			uint32_t color = known == x ? ahead : colored(x);
			blend(to[x], color, cover);
			if (x + 2 < right && row[x + 1] && row[x + 2]) { // every other pixel lies between its neighbours
				ahead = colored(known = x + 2);
				x++;
				// The mean of two pixels in one go: half of each byte, plus the lowest bit where
				// both have it. 5 and 7 give 2 + 3 + 1 = 6, and no byte carries into the next.
				blend(to[x], ((color >> 1) & 0x7f7f7f7f) + ((ahead >> 1) & 0x7f7f7f7f) + (color & ahead & 0x01010101),
					  clip ? row[x] * clip->at(x, y) / 255u : row[x]);
			}
		}
	}
}

Canvas::Mask Canvas::traceSoft(const Path &path, double blurRadius, double uneven) const
{
	// A blur makes three passes that reach 0.45 of the radius each, 1.35 together. One more pixel
	// allows for rounding: a radius of 10 pixels gives 15.
	int edge = int(std::ceil(blurRadius * scale() * 1.35)) + 1;
	Mask sharp = traceOutline(path, 0, 2 * blurRadius), soft;
	if (sharp.cover.empty())
		return soft;
	soft.x = sharp.x - edge;
	soft.y = sharp.y - edge;
	soft.width = sharp.width + 2 * edge;
	soft.height = sharp.height + 2 * edge;
	soft.cover = blurred(sharp, edge, blurRadius * scale());
	Affine back = transform.inverse();
	int left = std::max(0, -soft.x),
		right = std::min(soft.width, pixels_.width - soft.x); // what lies beside the picture isn't seen
	int top = std::max(0, -soft.y), bottom = std::min(soft.height, pixels_.height - soft.y);
	for (int y = top; y < bottom; y++)
		for (int x = left; x < right; x++) {
			uint8_t &cover = soft.cover[size_t(y) * size_t(soft.width) + size_t(x)];
			if (cover == 0 || cover == 255)
				continue;
			// Noise is read in path units and not in pixels, so the uneven rim stays the same at
			// any scale. Seven units make one step of it.
			Point p = back({double(x + soft.x), double(y + soft.y)}) * (1 / 7.0);
			float value = float(cover) / 255 + (solids::noise(float(p.x), float(p.y)) - 0.5f) * float(uneven);
			// Makes the rim three times as steep around one half: 0.4 becomes 0.2, less than a
			// third vanishes and more than two thirds is full.
			cover = uint8_t(std::clamp((value - 0.5f) * 3 + 0.5f, 0.0f, 1.0f) * 255);
		}
	return soft;
}

// Paints a blurred copy of the mask, moved by offset, at once. To lie beneath its shape it must be
// drawn before the shape is filled.
void Canvas::shadow(const Mask &mask, Point offset, double blurRadius, Color color)
{
	double s = scale();
	int edge = int(std::ceil(blurRadius * s * 1.35)) + 1;
	Mask soft;
	// The offset is in path units and rounded to whole pixels, so the mask can be moved without
	// tracing it again.
	soft.x = mask.x - edge + int(std::lround(offset.x * s));
	soft.y = mask.y - edge + int(std::lround(offset.y * s));
	soft.width = mask.width + 2 * edge;
	soft.height = mask.height + 2 * edge;
	if (mask.cover.empty())
		return;
	soft.cover = blurred(mask, edge, blurRadius * s);
	fill(soft, color);
}

void Canvas::inner(const Mask &mask, Point offset, double blurRadius, Color color)
{
	if (mask.cover.empty())
		return;
	double s = scale();
	int dx = int(std::lround(offset.x * s)), dy = int(std::lround(offset.y * s)),
		edge = int(std::ceil(blurRadius * s * 1.35)) + 1;
	int width = mask.width + 2 * edge, height = mask.height + 2 * edge;
	// All of it counts as outside until the moved shape is cut out below, also the strip that the
	// move leaves free. With an offset downwards that strip lies along the top, and there the
	// shade appears.
	std::vector<uint8_t> outside(size_t(width) * size_t(height), 255);
	for (int y = 0; y < mask.height; y++)
		for (int x = 0; x < mask.width; x++)
			if (int ox = x + edge + dx, oy = y + edge + dy; ox >= 0 && oy >= 0 && ox < width && oy < height)
				outside[size_t(oy) * size_t(width) + size_t(ox)] =
					uint8_t(255 - mask.cover[size_t(y) * size_t(mask.width) + size_t(x)]);
	blur(outside, width, height, blurRadius * s);
	Mask edgeMask = mask;
	for (int y = 0; y < mask.height; y++)
		for (int x = 0; x < mask.width; x++) {
			uint8_t &cover = edgeMask.cover[size_t(y) * size_t(mask.width) + size_t(x)];
			// What has spilled in from outside is multiplied by the shape's own cover, so nothing
			// shows beyond its edge.
			cover = uint8_t(cover * outside[size_t(y + edge) * size_t(width) + size_t(x + edge)] / 255);
		}
	fill(edgeMask, color);
}

void Canvas::light(const Mask &mask, double reach, double strength)
{
	if (mask.cover.empty())
		return;
	// the shape's height is its coverage, blurred: its slopes tell which way the surface looks
	double radius = std::max(1.0, reach * scale());
	int edge = int(std::ceil(radius * 1.35)) + 2, width = mask.width + 2 * edge;
	std::vector<uint8_t> raised = blurred(mask, edge, radius);
	// Points to the light, up and to the left and out of the picture, with a length of about 1.
	constexpr float sunX = -0.52f, sunY = -0.62f, sunZ = 0.587f;
	// The frame is wider than this step, so the reads to all four sides stay inside the raised
	// picture even at the mask's edge.
	int step = std::max(1, int(radius / 5)); // slopes of bytes are too coarse between neighbours
	auto steep = float(radius * 1.5 / 255 / (2 * step));
	const Mask *clip = clips_.empty() ? nullptr : &clips_.back();
	for (int y = std::max(0, -mask.y); y < std::min(mask.height, pixels_.height - mask.y); y++) {
		const uint8_t *row = &raised[size_t(y + edge) * size_t(width) + size_t(edge)];
		const uint8_t *above = row - size_t(step) * size_t(width), *below = row + size_t(step) * size_t(width);
		for (int x = std::max(0, -mask.x); x < std::min(mask.width, pixels_.width - mask.x); x++) {
			uint32_t cover = mask.cover[size_t(y) * size_t(mask.width) + size_t(x)];
			if (clip)
				cover = cover * clip->at(x + mask.x, y + mask.y) / 255;
			if (cover == 0)
				continue;
			// The slope points away from the rise: where the shape climbs to the right, nx is
			// negative and the surface looks left, towards the light.
			float nx = float(row[x - step] - row[x + step]) * steep, ny = float(above[x] - below[x]) * steep;
			// Holds the tilt at 0.96, so that nz is at least 0.2 and the root never gets a
			// negative number. Steeper slopes are shortened but keep their direction.
			float flat = std::min(0.96f, nx * nx + ny * ny);
			if (nx * nx + ny * ny > flat) {
				float f = std::sqrt(flat / (nx * nx + ny * ny));
				nx *= f;
				ny *= f;
			}
			// Taking sunZ off again makes a level surface come out as 0, so the inside of a wide
			// shape keeps its colour.
			float nz = std::sqrt(1 - flat),
				  light = (nx * sunX + ny * sunY + nz * sunZ - sunZ) * float(strength) * float(cover) / 255;
			uint32_t &pixel = pixels_.at(x + mask.x, y + mask.y);
			auto alpha = float(pixel >> 24);
			auto channel = [&](int shift, float lit, float shaded) {
				auto value = float(pixel >> shift & 255);
				// Light moves a channel towards alpha, the most that a premultiplied one may have,
				// and shade moves it towards 0.
				value = light > 0 ? value + (alpha - value) * std::min(1.0f, light * lit)
								  : value * std::max(0.0f, 1 + light * shaded);
				return uint32_t(std::clamp(value, 0.0f, alpha)) << shift;
			};
			// Red gains most from light and blue loses least in shade, so lit edges turn warm and
			// dark ones cool. Alpha stays as it was.
			pixel = channel(0, 0.95f, 0.62f) | channel(8, 0.82f, 0.7f) | channel(16, 0.55f, 0.45f) | (pixel & 0xff000000u);
		}
	}
}

void Canvas::grain(const Mask &mask, double amount, double size, uint32_t seed)
{
	const Mask *clip = clips_.empty() ? nullptr : &clips_.back();
	// A cell is at least one pixel wide. Cells are counted from the canvas's corner and not the
	// mask's, so the grain runs on from one shape to the next.
	auto cell = float(std::max(1.0, size * scale()));
	int left = std::max(mask.x, 0), right = std::min(mask.x + mask.width, pixels_.width);
	// Two more than the whole cells, as each pixel also needs the corner to its right: 10 pixels
	// in cells of 4 use corners 0 to 3.
	int columns = int(float(std::max(right, 0)) / cell) + 2, known = -1;
	std::vector<float> above, below; // how light the corners of this row's cells are, -1 to 1
	auto read = [&](int row, std::vector<float> &into) {
		into.resize(size_t(columns));
		for (int i = 0; i < columns; i++)
			into[size_t(i)] = float(hash(uint32_t(i) * 73856093u ^ uint32_t(row) * 19349663u ^ seed) & 255) / 127.5f - 1;
	};
	for (int y = std::max(mask.y, 0); y < std::min(mask.y + mask.height, pixels_.height); y++) {
		int row = int(float(y) / cell);
		// Corners are worked out again when a new row of cells begins, and serve all its lines of
		// pixels.
		if (row != known) {
			read(known = row, above);
			read(row + 1, below);
		}
		float down = float(y) / cell - float(row);
		for (int x = left; x < right; x++) {
			uint32_t cover = mask.cover[size_t(y - mask.y) * size_t(mask.width) + size_t(x - mask.x)];
			if (clip)
				cover = cover * clip->at(x, y) / 255;
			if (cover == 0)
				continue;
			float place = float(x) / cell;
			auto column = size_t(place);
			float along = place - float(column);
			// Mixes the two upper and the two lower corners along x, then both results along y,
			// which leaves no visible cell borders.
			float a = above[column] + (above[column + 1] - above[column]) * along,
				  b = below[column] + (below[column + 1] - below[column]) * along;
			float light = a + (b - a) * down;
			// A light of 0.5 with an amount of 0.1 gives 12. Above zero it is laid on as white of
			// that alpha, otherwise as black.
			auto strength = uint32_t(std::min(255.0f, std::abs(light) * float(amount) * 255));
			blend(pixels_.rgba[size_t(y) * size_t(pixels_.width) + size_t(x)],
				  light > 0 ? strength * 0x01010101u : strength << 24, cover);
		}
	}
}

void Canvas::put(const Pixels &picture, int left, int top)
{
	// Cuts the picture to the canvas, so left and top may be negative. Its pixels must be
	// premultiplied already, and clips play no part here.
	for (int y = std::max(0, -top); y < std::min(picture.height, pixels_.height - top); y++)
		for (int x = std::max(0, -left); x < std::min(picture.width, pixels_.width - left); x++)
			if (uint32_t pixel = picture.at(x, y))
				blend(pixels_.at(x + left, y + top), pixel, 255);
}

void Canvas::clipTo(const Mask &mask)
{
	Mask next = mask;
	if (!clips_.empty())
		for (int y = 0; y < next.height; y++)
			for (int x = 0; x < next.width; x++) {
				uint8_t &cover = next.cover[size_t(y) * size_t(next.width) + size_t(x)];
				// Multiplying by the clip in force makes each entry complete in itself, so the
				// painting methods look at the top one alone.
				cover = uint8_t(cover * clips_.back().at(next.x + x, next.y + y) / 255);
			}
	clips_.push_back(std::move(next));
}

void Canvas::unclip()
{
	// The entry below was never changed, so the former clip is back exactly as it was. One call
	// too many does nothing.
	if (!clips_.empty())
		clips_.pop_back();
}

} // namespace engine
