#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// Puts many small pictures and glyphs into a few large textures, so that what a screen shows is drawn in a
// few calls. Nothing is taken out of a page again: once the next one has begun, what is asked for anew moves
// there (renewed()), and a page ends when nothing shows it any more.
class Atlas {
public:
	// A picture that covers so many square points or more gets a texture of its own: few of them would fill a page.
	explicit Atlas(int pageSize = 2048, double large = 200 * 200) : pageSize_(pageSize), large_(large) {}

	// Scale: pixels a point.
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
	double large_;
	Ref<Texture> page_; // the latest
	int pages_ = 0;
	std::vector<Step> skyline_;
};

} // namespace engine
