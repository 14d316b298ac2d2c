#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/media/VideoSprite.h"

#include <map>
#include <set>

namespace game {

// How a video is shown. Several names are played one after another, as one.
struct VideoParam {
	std::vector<std::string> name;
	bool isLoop = false, isAutoRemove = false; // removed when it has ended
	std::optional<bool> isStopPlayEnd = {};    // stays on its last frame
	bool isPrepared = false;                   // waits for start()
	bool isAdditive = false;
	int startFrame = 0;
	std::optional<int> playFrame = {};   // ends there...
	std::optional<double> playTime = {}; // ...or after so many seconds
	std::optional<Size> size = {};       // else its own
	std::function<void()> onReady = {}, onComplete = {};
	std::function<void(const std::string &event)> onFrameEvent = {}; // only of a single name
	std::function<void(double seconds)> onTimeEvent = {};            // how far it is
};

// Makes all videos of the game, knows those that are there, and plays them at one speed.
//
//	auto glow = videoMgr->newVideo(*this, {.name = {"vfx_ui_visit_flower"}, .isLoop = true});
//
// What must be seen without delay is prepared ahead, hidden, and taken with getPreparVideo(). A video whose file hasn't
// come yet shows nothing and tells nothing, until updateMediaHDRes() brings it. The client owns one.
class VideoMgr {
public:
	VideoMgr(); // sets videoMgr
	~VideoMgr();

	Ref<VideoSprite> newVideo(const Owner &owner, const VideoParam &param); // callbacks end with the owner

	// The events that a video tells from now on, all that are made with that name: as its artist has given them, or a skill.
	void setFrameEvent(const std::string &name, std::vector<VideoSprite::FrameEvent> events)
	{
		frameEvents_[name] = std::move(events);
	}

	// --- prepared ones
	void createVideoPrepareNode(Node &parent);
	void newPreparVideo(const Owner &owner, VideoParam param);
	Ref<VideoSprite> getPreparVideo(const std::string &name); // taken out, and shown; null: there is none
	void cleanPreparVideo(const std::string &name = {});      // all without a name
	Tab tabLoadVideo(const VideoParam &param);                // ends when it can be taken
	Tab tabPrepareVideo(const std::vector<VideoParam> &params);

	void setSpeed(double speed);                    // of all, also of those to come
	void updateMediaHDRes(const std::string &path); // a file has come

	// --- what there is, by name; of a queue its last one
	std::vector<Ref<VideoSprite>> getVideoForName(const std::string &name);
	std::map<std::string, int> getVideoNum();
	std::map<std::string, int> getPlayingVideoNum();
	std::map<std::string, int> getVisibleVideoNum();
	int getUseMemory();
	const std::set<std::string> &getUsedNames() const { return usedNames_; } // all that there have been

private:
	struct Entry {
		Owner::Life life;
		VideoSprite *video;
	};
	void applySpeed(VideoSprite &video) const;
	std::map<std::string, int> count(const std::function<bool(const VideoSprite &)> &counts);
	void forgetEnded();

	std::map<std::string, std::vector<Entry>> videos_;
	std::map<std::string, std::vector<VideoSprite::FrameEvent>> frameEvents_;
	std::set<std::string> usedNames_;
	Ref<Node> prepareNode_;
	double speed_ = 1;
	VideoMgr *former_;
};

extern VideoMgr *videoMgr;

} // namespace game
