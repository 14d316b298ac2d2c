#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// A picture that may change while it is shown: it is still being painted, or there is a finer form of it that comes later.
// All nodes have the same frame, so that they change with it.
class ListedFrame : public SpriteFrame {
public:
	bool isPlaceHolder = false;        // the finer one hasn't come yet
	std::shared_ptr<const void> place; // in an atlas page; free again when no frame has it any more

	// That one's pixels in place of its own. They lie in another texture, by which nodes notice it.
	void show(const SpriteFrame &other);
	static bool haveChanged() { return haveChanged_; } // some have: nodes look whether theirs did

	// It is still being painted, and has nothing but its name and size. Who shows it looks again at each drawing.
	bool isAwaited = false;
	static bool isAwaitedIn(const SpriteFrame &frame)
	{
		auto *listed = frame.texture ? nullptr : dynamic_cast<const ListedFrame *>(&frame);
		return listed && listed->isAwaited;
	}

private:
	static inline bool haveChanged_ = false;
};

} // namespace engine
