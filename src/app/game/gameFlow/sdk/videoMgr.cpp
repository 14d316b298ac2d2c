/*
 * Builds video sprites from a VideoParam and lists those alive without owning them: an entry is a
 * plain pointer beside the life of its video. So each walk over the list comes after
 * forgetEnded(), which drops the entries whose life has expired. Prepared videos are made by
 * newVideo() too, then wait hidden under one node until they are taken. The speed is shared: new
 * videos get it when made, listed ones when it changes.
 */
#include "app/game/gameFlow/sdk/videoMgr.h"

#include "app/common/tabMachine/g_t.h"

#include "engine/draw/DrawState.h"

#include <filesystem>

namespace game {

VideoMgr *videoMgr = nullptr;

// former_ takes the old videoMgr before the body overwrites it.
VideoMgr::VideoMgr() : former_(videoMgr)
{
	videoMgr = this;
}

VideoMgr::~VideoMgr()
{
	// If a later manager has taken the place, it stays.
	if (videoMgr == this)
		videoMgr = former_;
}

Ref<VideoSprite> VideoMgr::newVideo(const Owner &owner, const VideoParam &param)
{
	auto video = make<VideoSprite>();
	std::vector<std::string> paths;
	for (const std::string &name : param.name)
		paths.push_back(videoPath(name));
	video->setFileQueue(paths);
	video->setName(param.name.empty() ? "video" : param.name.front());
	if (param.size)
		video->setQuad(param.size->width, param.size->height);
	if (param.isAdditive)
		video->setBlendFunc(Blend::additive());
	video->setLoop(param.isLoop);
	if (param.isStopPlayEnd)
		video->setStopOnLastFrame(*param.isStopPlayEnd);
	// playFrame wins when both are given.
	if (param.playFrame)
		video->setPlayFrame(*param.playFrame);
	else if (param.playTime)
		video->setPlayTime(*param.playTime);
	if (param.startFrame)
		video->seekFrame(param.startFrame);
	// The video is the owner of this callback, and the life of the real owner is checked inside.
	// So isAutoRemove still works after the owner has ended; only onComplete is left out then.
	if (param.isAutoRemove || param.onComplete)
		video->setCompleteCallback(
			*video, [node = video.get(), life = owner.life(), done = param.onComplete, isRemoved = param.isAutoRemove] {
				// Holds the video while done() runs, which may drop the last other reference to
				// it.
				Ref<Node> self(node);
				if (done && !life.expired())
					done();
				if (isRemoved)
					self->removeFromParent();
			});
	// Events are copied into the video here, so a later setFrameEvent() doesn't change videos
	// already made.
	if (param.onFrameEvent && param.name.size() == 1) {
		video->setFrameEventCallback(owner, param.onFrameEvent);
		for (auto &event : frameEvents_[param.name.front()])
			video->addFrameEvent(event.frame, event.name);
	}
	if (param.onTimeEvent)
		video->setTimeEventCallback(owner, param.onTimeEvent);
	applySpeed(*video);
	usedNames_.insert(param.name.begin(), param.name.end());
	forgetEnded();
	// Filed under the last name of a queue, while the node is named after the first: {"a", "b"} is
	// found by getVideoForName("b") but by getPreparVideo("a").
	videos_[param.name.empty() ? "" : param.name.back()].push_back({video->life(), video.get()});
	// onReady alone is enough to keep the video from starting; whoever takes it has to call
	// start().
	if (param.isPrepared || param.onReady)
		video->prepare(owner, param.onReady);
	else
		video->start();
	return video;
}

// --- prepared ones

void VideoMgr::createVideoPrepareNode(Node &parent)
{
	if (prepareNode_)
		return;
	prepareNode_ = make<Node>();
	parent.addChild(prepareNode_, -1, "videoPrepare");
}

void VideoMgr::newPreparVideo(const Owner &owner, VideoParam param)
{
	// createVideoPrepareNode() has to come first; without it no video is made and onReady isn't
	// called.
	if (!prepareNode_)
		return;
	param.isPrepared = true;
	auto video = newVideo(owner, param);
	video->setVisible(false);
	prepareNode_->addChild(video);
}

Ref<VideoSprite> VideoMgr::getPreparVideo(const std::string &name)
{
	Ref<VideoSprite> video = prepareNode_ ? prepareNode_->find<VideoSprite>(name) : nullptr;
	if (!video)
		return {};
	// The local Ref keeps the video alive once its parent has let go.
	video->removeFromParent(false);
	video->setVisible(true);
	return video;
}

void VideoMgr::cleanPreparVideo(const std::string &name)
{
	if (!prepareNode_)
		return;
	if (name.empty())
		prepareNode_->removeAllChildren();
	else if (auto video = prepareNode_->find(name))
		video->removeFromParent();
}

Tab VideoMgr::tabLoadVideo(const VideoParam &param)
{
	// The empty event keeps the tab open after s1 has returned, until onReady calls stop(). The
	// context owns the video's callbacks, so they don't reach it after its end.
	return Tab{{"s1",
				[this, param](Context &c) {
					VideoParam prepared = param;
					prepared.onReady = [&c, told = param.onReady] {
						if (told)
							told();
						c.stop();
					};
					newPreparVideo(c, prepared);
				}},
			   {"event", g_t::empty_event}};
}

Tab VideoMgr::tabPrepareVideo(const std::vector<VideoParam> &params)
{
	std::vector<Tab> loads;
	for (const VideoParam &param : params)
		loads.push_back(tabLoadVideo(param));
	return g_t::joinWithArray(loads);
}

// --- all of them

void VideoMgr::applySpeed(VideoSprite &video) const
{
	// The speed goes in as a fraction in tenths, cut and not rounded: 1.5 gives 15/10, 1.25 gives
	// 12/10, and anything from 0 to below 0.1 gives 0/10.
	video.setSpeed(static_cast<int>(speed_ * 10), 10);
}

void VideoMgr::setSpeed(double speed)
{
	speed_ = speed;
	forgetEnded();
	for (auto &[name, entries] : videos_)
		for (Entry &entry : entries)
			applySpeed(*entry.video);
}

void VideoMgr::updateMediaHDRes(const std::string &path)
{
	// The name is the file name without folder and ending: "video/glow.mp4" looks for "glow".
	for (auto &video : getVideoForName(std::filesystem::path(path).stem().string()))
		video->replaceFile(path);
}

void VideoMgr::forgetEnded()
{
	for (auto &[name, entries] : videos_)
		std::erase_if(entries, [](const Entry &entry) { return entry.life.expired(); });
	// Names left without videos go too, or the map would grow with each name ever played.
	std::erase_if(videos_, [](auto &one) { return one.second.empty(); });
}

std::vector<Ref<VideoSprite>> VideoMgr::getVideoForName(const std::string &name)
{
	forgetEnded();
	std::vector<Ref<VideoSprite>> found;
	if (auto videos = videos_.find(name); videos != videos_.end())
		for (Entry &entry : videos->second)
			found.emplace_back(entry.video);
	return found;
}

// A name of which no video counts is missing from the result, not there with 0.
std::map<std::string, int> VideoMgr::count(const std::function<bool(const VideoSprite &)> &counts)
{
	forgetEnded();
	std::map<std::string, int> found;
	for (auto &[name, entries] : videos_)
		for (Entry &entry : entries)
			if (counts(*entry.video))
				found[name]++;
	return found;
}

std::map<std::string, int> VideoMgr::getVideoNum()
{
	return count([](auto &) { return true; });
}
std::map<std::string, int> VideoMgr::getPlayingVideoNum()
{
	return count([](auto &video) { return video.isPlaying(); });
}
std::map<std::string, int> VideoMgr::getVisibleVideoNum()
{
	return count([](auto &video) { return video.isVisible(); });
}

int VideoMgr::getUseMemory()
{
	forgetEnded();
	int bytes = 0;
	for (auto &[name, entries] : videos_)
		for (Entry &entry : entries)
			bytes += entry.video->getUsedBytes();
	return bytes;
}

} // namespace game
