#pragma once

#include "engine/draw/Texture.h"

#include <unordered_map>

struct FT_StrokerRec_;

namespace engine {

class Face;

// What of a glyph a picture shows: the letter, the letter grown by a width, or only its edge; blurred or not.
struct GlyphLook {
	enum class Kind : uint8_t { fill, grown, edge } kind = Kind::fill;
	double width = 0, blur = 0; // pixels
};

// Glyphs as white pictures in the shared atlas pages, drawn when a text needs them for the first time.
// Belongs to the fonts and ends with them.
class GlyphCache {
public:
	static constexpr int phases = 4; // places between two pixels at which small letters are drawn

	struct Picture {
		Ref<Texture> texture;  // none: the glyph is blank
		int left = 0, top = 0; // of its upper-left corner from the pen, y up, in pixels
		int width = 0, height = 0;
		float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
	};

	void clear(); // before the fonts' library goes
	const Picture &find(const Face &face, uint32_t glyph, double pixelSize, int phase, const GlyphLook &look);
	const Picture &white(); // for lines

	// A drawing that has spent so many seconds on new glyphs leaves out the rest of them, and isn't whole: see Gpu::patience.
	double patience = 1e9, spent = 0;
	bool isWhole = true;

	struct Drawn {
		Pixels pixels; // white, premultiplied
		int left = 0, top = 0;
	};
	static Drawn rasterize(const Face &face, uint32_t glyph, double pixelSize, int phase, const GlyphLook &look,
						   FT_StrokerRec_ *stroker);

private:
	static bool isFresh(const Picture &picture);
	struct Key {
		uint64_t glyph, look;
		friend bool operator==(const Key &, const Key &) = default;
	};
	struct Hash {
		size_t operator()(const Key &key) const
		{
			return size_t((key.glyph * 0x9e3779b97f4a7c15u) ^ (key.look * 0xc2b2ae3d27d4eb4fu) ^ (key.glyph >> 29));
		}
	};
	Picture &put(const Key &key, Drawn drawn);

	std::unordered_map<Key, Picture, Hash> pictures_;
	int pagesSeen_ = 0;
	FT_StrokerRec_ *stroker_ = nullptr;
};

} // namespace engine
