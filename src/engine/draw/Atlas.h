#pragma once

#include "engine/draw/ListedFrame.h"

#include <future>

namespace engine {

// Puts many small pictures and glyphs into a few large textures, so that what a screen shows is drawn in a
// few calls. Once the next page has begun, what is asked for anew moves there (renewed()), and a page ends when nothing
// shows it any more. Until then nothing is taken out of it but pictures that give way to finer ones.
class Atlas {
public:
	// A picture that covers so many square points or more gets a texture of its own: few of them would fill a page.
	explicit Atlas(int pageSize = 2048, double large = 200 * 200) : pageSize_(pageSize), large_(large) {}

	// Scale: pixels a point.
	Ref<SpriteFrame> add(std::string name, Pixels pixels, double scale = 1)
	{
		return put(make<SpriteFrame>(), std::move(name), std::move(pixels), scale);
	}
	Ref<ListedFrame> addListed(std::string name, Pixels pixels, double scale); // its place is free again after it
	void prepare();                                                            // its next page, on another thread
	int pageCount() const { return pages_; }                                   // that have been begun
	int age(const Texture &texture) const { return texture.atlasPage > 0 ? pages_ - texture.atlasPage : 0; } // pages since then
	Ref<SpriteFrame> renewed(const Ref<SpriteFrame> &frame);                                                 // in the latest page

private:
	struct Step { // of the upper edge of what the page holds
		int x, y, width;
	};
	struct Room { // that others have left
		int x, y, width, height;
	};
	using Rooms = std::vector<Room>;
	Ref<SpriteFrame> put(const Ref<SpriteFrame> &frame, std::string name, Pixels pixels, double scale);
	void beginPage();
	bool place(int width, int height, int &x, int &y);
	bool reuse(int width, int height, int &x, int &y);

	int pageSize_;
	double large_;
	Ref<Texture> page_;         // the latest
	std::future<Pixels> spare_; // the next one's, cleared by another thread: it takes milliseconds
	int pages_ = 0;
	std::vector<Step> skyline_;
	std::shared_ptr<Rooms> rooms_; // of the latest page
};

} // namespace engine
