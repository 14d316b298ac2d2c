#include "engine/text/GlyphCache.h"

#include "engine/art/Blur.h"
#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace engine {

GlyphCache::~GlyphCache()
{
	if (stroker_)
		FT_Stroker_Done(stroker_);
}

GlyphCache::Drawn GlyphCache::rasterize(const Face &face, uint32_t glyph, double pixelSize, int phase, const GlyphLook &look, FT_StrokerRec_ *stroker)
{
	Drawn drawn;
	FT_Face font = face.drawer;
	if (!font || FT_Set_Char_Size(font, 0, std::max<FT_F26Dot6>(64, std::lround(pixelSize * 64)), 72, 72) != 0 ||
		FT_Load_Glyph(font, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
		return drawn;
	FT_Glyph picture = nullptr;
	if (FT_Get_Glyph(font->glyph, &picture) != 0)
		return drawn;
	if (look.kind != GlyphLook::Kind::fill && look.width > 0) {
		double radius = look.kind == GlyphLook::Kind::edge ? look.width / 2 : look.width;
		FT_Stroker_Set(stroker, std::lround(radius * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
		if (look.kind == GlyphLook::Kind::edge)
			FT_Glyph_Stroke(&picture, stroker, true);
		else
			FT_Glyph_StrokeBorder(&picture, stroker, false, true);
	}
	FT_Vector shift{phase * 64 / phases, 0};
	if (FT_Glyph_To_Bitmap(&picture, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
		auto *bitmap = reinterpret_cast<FT_BitmapGlyph>(picture);
		int edge = look.blur > 0 ? int(std::ceil(look.blur * 1.35)) + 1 : 0;
		int width = int(bitmap->bitmap.width), height = int(bitmap->bitmap.rows);
		if (width > 0 && height > 0) {
			int fullWidth = width + 2 * edge, fullHeight = height + 2 * edge;
			std::vector<uint8_t> alpha(size_t(fullWidth * fullHeight));
			for (int y = 0; y < height; y++)
				std::copy_n(bitmap->bitmap.buffer + y * bitmap->bitmap.pitch, width, &alpha[size_t((y + edge) * fullWidth + edge)]);
			if (edge > 0)
				blur(alpha, fullWidth, fullHeight, look.blur);
			drawn.left = bitmap->left - edge;
			drawn.top = bitmap->top + edge;
			drawn.pixels.width = fullWidth;
			drawn.pixels.height = fullHeight;
			drawn.pixels.rgba.reserve(alpha.size());
			for (uint8_t a : alpha)
				drawn.pixels.rgba.push_back(a * 0x01010101u);
		}
	}
	FT_Done_Glyph(picture);
	return drawn;
}

} // namespace engine
