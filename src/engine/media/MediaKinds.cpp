/*
 * Registers figures and videos as kinds of layout nodes, and maps each property of a layout to
 * calls on the node.
 */
#include "engine/layout/Kinds.h"
#include "engine/media/Skeleton.h"
#include "engine/media/VideoSprite.h"

// Figures and videos in layouts.
namespace engine {

namespace {

const auto skeleton = layoutKind<Skeleton>("Skeleton")
						  .set("file", [](Skeleton &s, const std::string &file) { s.load(file + ".skel", file + ".atlas"); })
						  .set("skin", [](Skeleton &s, const std::string &skin) { s.setSkin(skin); })
						  .set("play", [](Skeleton &s, const std::string &name) { s.setAnimation(0, name, true); });

// Only the loop property starts the video, whether its value is true or false.
const auto video = layoutKind<VideoSprite>("Video")
					   .set("file", [](VideoSprite &v, const std::string &name) { v.setFile(videoPath(name)); })
					   .set("loop", [](VideoSprite &v, bool loop) { v.setLoop(loop), v.start(); });

} // namespace

} // namespace engine
