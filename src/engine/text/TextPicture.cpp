/*
 * Turns a laid-out text into textured quads and writes them as vertices. draw() checks whether the
 * quads fit the size at which the text is seen, and if not, has build() make them anew from glyph
 * pictures in the cache. build() passes each quad to add(), which groups neighbours of one texture
 * into batches, and draw() writes batch by batch. pixelsPerPoint_ links the steps: at 0 or below,
 * the next drawing that has glyphs and a scale builds again.
 */
#include "engine/text/TextPicture.h"

#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"
#include "engine/text/GlyphCache.h"

namespace engine {

namespace {

constexpr double largestStep = 4;

// Sharp enough for the size at which the text is seen, and few different sizes while it grows or shrinks.
double stepFor(double scale)
{
	// A picture may be stretched by a tenth before the next step is taken: 1.05 still uses 1.0,
	// 1.2 uses 1.5, and 3.4 passes them all and gets 4.
	for (double step : {0.5, 0.75, 1.0, 1.5, 2.0, 3.0})
		if (scale <= step * 1.1)
			return step;
	return largestStep;
}

Color between(Color low, Color high, double at)
{
	at = std::clamp(at, 0.0, 1.0);
	auto mix = [&](uint8_t a, uint8_t b) { return uint8_t(std::lround(a + (b - a) * at)); };
	return {mix(low.r, high.r), mix(low.g, high.g), mix(low.b, high.b), mix(low.a, high.a)};
}

} // namespace

void TextPicture::draw(Painter &painter, const DrawState &state, bool changed, const TextLayout &layout, Point origin)
{
	const Affine &world = state.world;
	double scale = std::sqrt(std::abs(world.a * world.d - world.b * world.c));
	if (scale == 0 || layout.glyphs.empty())
		return;
	double perPoint = director().screen().labelScaleFactor, wanted = perPoint * stepFor(scale), seen = perPoint * world.a;
	bool isUpright = world.b == 0 && world.c == 0 && world.a == world.d && world.a > 0 && world.a <= largestStep;
	if (!isUpright || seen != pixelsPerPoint_) {
		// What rests is drawn in the very size in which it is seen, and so is another text in the size of the former.
		bool rests = isUpright && (!changed || seen == -pixelsPerPoint_);
		// Text in motion keeps its quads while they are large enough and not far too large. With
		// perPoint 2 and a scale of 1.3, a first drawing with changed set builds at 3, the next
		// unchanged one at 2.6. A pixelsPerPoint_ of 0 or less always passes the second test.
		if (rests || wanted > pixelsPerPoint_ * 1.01 || wanted < pixelsPerPoint_ * 0.4) {
			build(layout, rests ? seen : wanted);
			changed = true;
		}
	}
	Affine place = world * Affine{1, 0, 0, 1, origin.x, origin.y};
	if (isUpright && seen == pixelsPerPoint_) { // in that size: on whole pixels
		// build() has put the edges of the glyphs on whole pixels, and only a whole-pixel origin
		// keeps them there.
		place.tx = std::round(place.tx * perPoint) / perPoint;
		place.ty = std::round(place.ty * perPoint) / perPoint;
	}
	for (auto &batch : batches_) {
		Vertex *to = painter.quads(state.material(batch.texture.get()), batch.count, &batch.kept, changed);
		if (!to)
			continue;
		for (size_t i = batch.first; i < batch.first + batch.count; i++) {
			const Quad &q = quads_[i];
			Tint top = state.tintOf(q.top), bottom = q.top == q.bottom ? top : state.tintOf(q.bottom);
			auto corner = [&](float x, float y, float u, float v, const Tint &tint) {
				*to++ = {float(place.a * x + place.c * y + place.tx), float(place.b * x + place.d * y + place.ty), u, v, tint};
			};
			corner(q.left, q.low, q.u0, q.v1, bottom);
			corner(q.right, q.low, q.u1, q.v1, bottom);
			corner(q.left, q.high, q.u0, q.v0, top);
			corner(q.right, q.high, q.u1, q.v0, top);
		}
	}
}

void TextPicture::add(const Ref<Texture> &texture, const Quad &quad)
{
	// Only the last batch is extended, so the drawing order holds and each batch stays one run of
	// quads_: textures A, A, B, A give three batches.
	if (batches_.empty() || !(batches_.back().texture == texture))
		batches_.push_back({texture, quads_.size(), 0, {}});
	batches_.back().count++;
	quads_.push_back(quad);
}

void TextPicture::build(const TextLayout &layout, double pixelsPerPoint)
{
	pixelsPerPoint_ = pixelsPerPoint;
	quads_.clear();
	batches_.clear();
	GlyphCache &cache = fonts().glyphs;
	// Set to true so that it tells about this run alone; the former value is merged back at the
	// end, so an earlier false isn't lost.
	bool wasWhole = std::exchange(cache.isWhole, true);
	double f = pixelsPerPoint, effects = layout.scale * f;

	auto glyph = [&](const TextLayout::Glyph &g, const GlyphLook &look, Color top, Color bottom, Point offset = {}) {
		double size = layout.styles[g.style].size * effects;
		double x = (g.x + offset.x) * f, whole = std::floor(x);
		// Small glyphs keep the fraction of their x in the picture itself: if phases were 4, x =
		// 10.6 would give whole 10 and phase 2. From 40 pixels on the fraction is dropped.
		int phase = size < 40 ? int((x - whole) * GlyphCache::phases) : 0;
		auto &picture = cache.find(*g.face, g.glyph, size, phase, look);
		if (!picture.texture)
			return;
		double left = whole + picture.left, high = std::round((g.y + offset.y) * f) + picture.top;
		Quad quad{float(left / f),
				  float((high - picture.height) / f),
				  float((left + picture.width) / f),
				  float(high / f),
				  picture.u0,
				  picture.v0,
				  picture.u1,
				  picture.v1,
				  top,
				  bottom};
		if (!(top == bottom)) { // the line's colours at the glyph's edges
			// With a line from 0 to 20, a glyph from 5 to 15 gets 75% of the top colour above and
			// 25% below. The minimum keeps a line without height from dividing by zero.
			double span = std::max(1e-3f, g.lineHigh - g.lineLow);
			quad.top = between(bottom, top, (quad.high - g.lineLow) / span);
			quad.bottom = between(bottom, top, (quad.low - g.lineLow) / span);
		}
		add(picture.texture, quad);
	};
	// one layer after the other, so that no letter's edge covers its neighbour
	auto layer = [&](auto has, auto draw) {
		for (size_t s = 0; s < layout.styles.size(); s++)
			if (has(layout.styles[s]))
				for (auto &g : layout.glyphs)
					if (g.style == s)
						draw(g, layout.styles[s]);
	};
	using Kind = GlyphLook::Kind;
	layer([](auto &style) { return style.shadow.has_value(); },
		  [&](auto &g, auto &style) {
			  GlyphLook look{style.outline.width > 0 ? Kind::grown : Kind::fill, style.outline.width * effects,
							 style.shadow->blur * effects};
			  glyph(g, look, style.shadow->color, style.shadow->color, style.shadow->offset);
		  });
	layer([](auto &style) { return style.glow.width > 0; },
		  [&](auto &g, auto &style) {
			  glyph(g, {Kind::grown, style.glow.width * effects, style.glow.width * effects}, style.glow.color, style.glow.color);
		  });
	layer([](auto &style) { return style.outline.width > 0; },
		  [&](auto &g, auto &style) {
			  glyph(g, {Kind::grown, style.outline.width * effects, 0}, style.outline.color, style.outline.color);
		  });
	layer([](auto &style) { return style.hollow.width <= 0; },
		  [&](auto &g, auto &style) {
			  style.gradient ? glyph(g, {}, style.gradient->first, style.gradient->second)
							 : glyph(g, {}, style.color, style.color);
		  });
	layer([](auto &style) { return style.hollow.width > 0; },
		  [&](auto &g, auto &style) {
			  glyph(g, {Kind::edge, style.hollow.width * effects, 0}, style.hollow.color, style.hollow.color);
		  });
	if (!layout.bars.empty()) {
		auto &white = cache.white();
		// One point in the middle serves all corners, so nothing beside the white spot is blended
		// in.
		float u = (white.u0 + white.u1) / 2, v = (white.v0 + white.v1) / 2;
		for (auto &bar : layout.bars) {
			// A bar of 0.3 pixels would round to nothing, hence at least 1.
			double low = std::round(bar.area.y * f) / f, high = low + std::max(1.0, std::round(bar.area.height * f)) / f;
			add(white.texture,
				{float(bar.area.x), float(low), float(bar.area.right()), float(high), u, v, u, v, bar.color, bar.color});
		}
	}
	if (!cache.isWhole) { // again in the next drawing, as if for the first time: else what grows asks for a new size each time
		pixelsPerPoint_ = 0;
		quads_.clear();
		batches_.clear();
	}
	cache.isWhole = cache.isWhole && wasWhole;
}

} // namespace engine
