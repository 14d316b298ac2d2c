#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// Puts many small pictures and glyphs into a few large textures, so that what a screen shows is drawn in a
// few calls. Nothing is taken out of a page again: once the next one has begun, what is asked for anew moves
// there (renewed()), and a page ends when nothing shows it any more.
class Atlas {
public:
	explicit Atlas(int pageSize = 2048) : pageSize_(pageSize) {}

	// Scale: pixels a point. A picture too large for a page gets a texture of its own.
	Ref<SpriteFrame> add(std::string name, const Pixels &pixels, double scale = 1);
	int pageCount() const { return pages_; } // that have been begun
	int age(const Texture &texture) const { return texture.atlasPage > 0 ? pages_ - texture.atlasPage : 0; } // pages since then
	Ref<SpriteFrame> renewed(const Ref<SpriteFrame> &frame);                                                 // in the latest page

private:
	struct Step { // of the upper edge of what the page holds
		int x, y, width;
	};
	bool place(int width, int height, int &x, int &y);

	int pageSize_;
	Ref<Texture> page_; // the latest
	int pages_ = 0;
	std::vector<Step> skyline_;
};

} // namespace engine
