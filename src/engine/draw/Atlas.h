#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// Puts many small pictures and glyphs into a few large textures, so that what a screen shows is drawn in a
// few calls. Nothing is taken out again; clear() starts anew.
class Atlas {
public:
	static constexpr int pageSize = 2048;

	// Scale: pixels a point. A picture too large for a page gets a texture of its own.
	Ref<SpriteFrame> add(std::string name, const Pixels &pixels, double scale = 1);
	const std::vector<Ref<Texture>> &pages() const { return pages_; }
	void clear() { pages_.clear(), skyline_.clear(); }

private:
	struct Step { // of the upper edge of what the last page holds
		int x, y, width;
	};
	bool place(int width, int height, int &x, int &y);

	std::vector<Ref<Texture>> pages_;
	std::vector<Step> skyline_;
};

} // namespace engine
