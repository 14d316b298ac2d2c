#pragma once

#include "engine/media/VideoSprite.h"

namespace game {

// Light that plays behind or over something: a video of res/media, in the middle of its place, again and again or once.
Ref<VideoSprite> showVideo(Node &place, std::string_view name, bool isLooping = true);

} // namespace game
