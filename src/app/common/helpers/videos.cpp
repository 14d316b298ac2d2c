/*
 * Adds a new video to a node and starts it, once its file and looping are set.
 */
#include "app/common/helpers/videos.h"

namespace game {

Ref<VideoSprite> showVideo(Node &place, std::string_view name, bool isLooping)
{
	Ref<VideoSprite> video = make<VideoSprite>();
	video->setFile(videoPath(name));
	video->setLoop(isLooping);
	place.addChild(video);
	video->start();
	return video;
}

} // namespace game
