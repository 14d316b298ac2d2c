#pragma once

#include "engine/draw/Texture.h"

#include <string_view>
#include <vector>

namespace engine {

class Action;

// Pictures that follow one another on a sprite: node.run(animate(animation)), forever(animate(...)) for a loop.
// Kept by name in director().pictures() for those who share one.
class Animation : public Object {
public:
	std::vector<Ref<SpriteFrame>> frames;
	double secondsPerFrame = 0.1;
	bool restore = false; // the sprite shows its former picture afterwards
};

// "et_leaf_%.2d.png" from 1 to 10; a picture that does not exist is left out.
Ref<Animation> animationOf(std::string_view pattern, int first, int last, double secondsPerFrame);
Ref<Action> animate(const Ref<Animation> &animation);

} // namespace engine
