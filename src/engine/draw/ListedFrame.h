#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// A picture of which there is a finer form that may come while it is shown. All nodes have the same frame, so that
// they change with it.
class ListedFrame : public SpriteFrame {
public:
	bool isPlaceHolder = false;        // the finer one hasn't come yet
	std::shared_ptr<const void> place; // in an atlas page; free again when no frame has it any more

	// That one's pixels in place of its own. They lie in another texture, by which nodes notice it.
	void show(const SpriteFrame &other);
	static bool haveChanged() { return haveChanged_; } // some have: nodes look whether theirs did

private:
	static inline bool haveChanged_ = false;
};

int64_t textureBytes(); // that all living textures take

} // namespace engine
