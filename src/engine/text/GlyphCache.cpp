/*
 * Draws glyphs with FreeType, stores them in the shared atlas and remembers where they are. find
 * answers from pictures_ while an entry is fresh, else it lets rasterize make the pixels and put
 * place them. The time taken adds up in spent; once that reaches patience, new glyphs come back
 * empty and isWhole turns false, which tells that something was left out. The stroker is made at
 * first need and shared by all glyphs.
 */
#include "engine/text/GlyphCache.h"

#include "engine/art/Blur.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <chrono>

namespace engine {

namespace {

// The edge of an eye, like that of an o, grows inwards. Where it is wider than there is room, its border would turn inside
// out and leave a hole, so such eyes go first.
void fillNarrowEyes(FT_Outline &outline, double width)
{
	constexpr double least = 0.5; // pixels from the edge to the middle; a smaller hole is but a smudge
	// TrueType and PostScript outlines turn opposite ways; the sign makes the area of eyes
	// positive in both.
	const double sign = FT_Outline_Get_Orientation(&outline) == FT_ORIENTATION_TRUETYPE ? 1 : -1;
	int points = 0, contours = 0;
	for (int contour = 0, first = 0; contour < outline.n_contours; contour++) {
		const int end = outline.contours[contour] + 1;
		double area = 0, around = 0;
		FT_Vector low = outline.points[first], high = low;
		for (int i = first; i < end; i++) {
			FT_Vector at = outline.points[i], next = outline.points[i + 1 < end ? i + 1 : first];
			// The shoelace formula, with the control points of curves taken as corners, so the
			// area is an estimate.
			area += sign * (double(at.x) * double(next.y) - double(next.x) * double(at.y)) / 2; // above 0 for eyes
			around += std::hypot(next.x - at.x, next.y - at.y);
			low = {std::min(low.x, at.x), std::min(low.y, at.y)};
			high = {std::max(high.x, at.x), std::max(high.y, at.y)};
		}
		// Twice the area over the outline's length is the radius of a circle; for a long slit that
		// is too much, so half the box's sides limit it. 64 units are a pixel: a round eye of
		// radius 128 has room 2, and a border of 2 needs 2.5, so it goes.
		double room = std::min({2 * area / std::max(around, 1.0), (high.x - low.x) / 2.0, (high.y - low.y) / 2.0}) / 64;
		if (area <= 0 || room >= width + least) {
			// Contours that stay move down over those dropped, within the same arrays; their end
			// indices must be written anew to match.
			std::copy(outline.points + first, outline.points + end, outline.points + points);
			std::copy(outline.tags + first, outline.tags + end, outline.tags + points);
			points += end - first;
			outline.contours[contours++] = static_cast<short>(points - 1);
		}
		first = end;
	}
	outline.n_points = static_cast<short>(points);
	outline.n_contours = static_cast<short>(contours);
}

} // namespace

void GlyphCache::clear()
{
	pictures_.clear();
	// The stroker belongs to the FreeType library, so this must run before that closes. The null
	// left behind lets find make a new one.
	if (stroker_)
		FT_Stroker_Done(std::exchange(stroker_, nullptr));
}

// The reference holds until clear, or until put drops entries of old pages, so don't keep it
// across calls.
const GlyphCache::Picture &GlyphCache::find(const Face &face, uint32_t glyph, double pixelSize, int phase, const GlyphLook &look)
{
	static constexpr double largest = 1000; // pixels; no screen needs more, whatever a damaged file says
	// Written this way round, NaN also becomes the largest size, as each comparison with it is
	// false.
	pixelSize = pixelSize < largest ? pixelSize : largest;
	// quarters of a pixel are fine enough for sizes and widths
	auto quarters = [](double value) { return uint64_t(std::lround(std::clamp(value, 0.0, largest) * 4)); };
	// Each part has bits of its own: a size is at most 4000 quarters, which fits in the 16 bits
	// below the glyph. 12.3 and 12.25 both give 49 and share a picture. The 0x80 keeps every glyph
	// apart from the empty key that white() uses.
	Key key{uint64_t(face.id) << 48 | uint64_t(glyph) << 24 | quarters(pixelSize) << 8 | uint64_t(phase),
			quarters(look.width) << 32 | quarters(look.blur) << 8 | uint64_t(look.kind) | 0x80};
	if (auto known = pictures_.find(key); known != pictures_.end() && isFresh(known->second))
		return known->second;
	// Tested before drawing, so the last glyph may overrun the limit. The empty picture isn't
	// stored, and a later call tries again.
	if (spent >= patience) {
		static const Picture none;
		isWhole = false;
		return none;
	}
	if (!stroker_)
		FT_Stroker_New(fonts().library(), &stroker_);
	auto began = std::chrono::steady_clock::now();
	Picture &made = put(key, rasterize(face, glyph, pixelSize, phase, look, stroker_));
	spent += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
	return made;
}

// Letters move to the atlas's latest page with the pictures that they are drawn with.
bool GlyphCache::isFresh(const Picture &picture)
{
	return !picture.texture || director().pictures().atlas().age(*picture.texture) == 0;
}

const GlyphCache::Picture &GlyphCache::white()
{
	if (auto known = pictures_.find({}); known != pictures_.end() && isFresh(known->second))
		return known->second;
	Drawn drawn;
	drawn.pixels = Pixels(4, 4);
	std::fill(drawn.pixels.rgba.begin(), drawn.pixels.rgba.end(), 0xffffffffu);
	return put({}, std::move(drawn));
}

GlyphCache::Picture &GlyphCache::put(const Key &key, Drawn drawn)
{
	Atlas &atlas = director().pictures().atlas();
	if (drawn.pixels.width == 0)
		return pictures_[key];
	auto frame = atlas.add("", std::move(drawn.pixels));
	// When the number of pages changes, pictures more than one page old are dropped. This comes
	// before the new entry is made, so the reference below stays good.
	if (std::exchange(pagesSeen_, atlas.pageCount()) != atlas.pageCount())
		std::erase_if(pictures_, [&](auto &entry) { return entry.second.texture && atlas.age(*entry.second.texture) > 1; });
	Picture &picture = pictures_[key];
	auto width = float(frame->texture->width()), height = float(frame->texture->height());
	picture = {frame->texture, drawn.left, drawn.top, int(frame->area.width), int(frame->area.height)};
	picture.u0 = float(frame->area.x) / width;
	picture.v0 = float(frame->area.y) / height;
	picture.u1 = float(frame->area.right()) / width;
	picture.v1 = float(frame->area.top()) / height;
	return picture;
}

GlyphCache::Drawn GlyphCache::rasterize(const Face &face, uint32_t glyph, double pixelSize, int phase, const GlyphLook &look,
										FT_StrokerRec_ *stroker)
{
	Drawn drawn;
	FT_Face font = face.drawer;
	// FreeType counts in 64ths, and at 72 dpi a point is a pixel; the size is at least one pixel.
	// Every failure returns a drawing without pixels.
	if (!font || FT_Set_Char_Size(font, 0, std::max<FT_F26Dot6>(64, std::lround(pixelSize * 64)), 72, 72) != 0 ||
		FT_Load_Glyph(font, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
		return drawn;
	FT_Glyph picture = nullptr;
	if (FT_Get_Glyph(font->glyph, &picture) != 0)
		return drawn;
	if (look.kind != GlyphLook::Kind::fill && look.width > 0) {
		// An edge lies half on each side of the outline, so a width of 4 needs radius 2; a border
		// grows outwards by its full width.
		double radius = look.kind == GlyphLook::Kind::edge ? look.width / 2 : look.width;
		FT_Stroker_Set(stroker, std::lround(radius * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
		if (look.kind == GlyphLook::Kind::edge)
			FT_Glyph_Stroke(&picture, stroker, true);
		else {
			if (picture->format == FT_GLYPH_FORMAT_OUTLINE)
				fillNarrowEyes(reinterpret_cast<FT_OutlineGlyph>(picture)->outline, radius);
			FT_Glyph_StrokeBorder(&picture, stroker, false, true);
		}
	}
	FT_Vector shift{phase * 64 / phases, 0};
	// On success the outline is freed and picture becomes the bitmap; on failure it stays as it
	// was. Either way one FT_Done_Glyph at the end is right.
	if (FT_Glyph_To_Bitmap(&picture, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
		auto *bitmap = reinterpret_cast<FT_BitmapGlyph>(picture);
		// The blur needs room to spread: 4 gives 6 + 1 = 7 pixels on each side.
		int edge = look.blur > 0 ? int(std::ceil(look.blur * 1.35)) + 1 : 1; // empty pixels around, for smooth scaling
		int width = int(bitmap->bitmap.width), height = int(bitmap->bitmap.rows);
		if (width > 0 && height > 0) {
			int fullWidth = width + 2 * edge, fullHeight = height + 2 * edge;
			std::vector<uint8_t> alpha(size_t(fullWidth * fullHeight));
			// Copied row by row, since pitch, the step between rows, may differ from the width.
			for (int y = 0; y < height; y++)
				std::copy_n(bitmap->bitmap.buffer + y * bitmap->bitmap.pitch, width,
							&alpha[size_t((y + edge) * fullWidth + edge)]);
			if (look.blur > 0)
				blur(alpha, fullWidth, fullHeight, look.blur);
			// The margin moves the corner outwards, so the letter itself stays in place; top
			// counts upwards, hence the plus.
			drawn.left = bitmap->left - edge;
			drawn.top = bitmap->top + edge;
			drawn.pixels = Pixels(fullWidth, fullHeight);
			// The factor repeats the alpha in all four bytes, 0x80 to 0x80808080, which is white
			// with its alpha multiplied in.
			for (size_t i = 0; i < alpha.size(); i++)
				drawn.pixels.rgba[i] = alpha[i] * 0x01010101u;
		}
	}
	FT_Done_Glyph(picture);
	return drawn;
}

} // namespace engine
