#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

// What lies over a part of the screen, or over all of it, for a while.
namespace game {

// A spinner over one part of a screen that waits: nothing there can be touched. For the whole game there is gLoadingMgr.
struct CustomizedLoading {
	std::optional<Size> size = {}, colorSize = {}; // what is blocked, what is tinted; as large as the parent unless set
	bool isHideColor = false, isHideBlock = false;
};
Ref<Node> ZadaDShowCustomizedLoading(Node &parent, const CustomizedLoading &look = {});
void ZadaDCloseCustomizedLoading(Node &parent);

// The curtain between two scenes: it falls, and rises when it is closed.
void ZadaDShowSwitcherView();
void ZadaDCloseSwitcherView();
bool isScreenCovered(); // by the curtain, or by a video over everything

// What is said in a video, from one second to another.
struct Subtitle {
	double from = 0, to = 0;
	Value text; // as setLocalString() takes it
};

// A video over everything, on black. There is one at a time: the next one takes its place.
struct FullScreenVideo {
	std::string file;                      // the video's name
	std::function<void()> onComplete = {}; // at its end; one that is missing ends at once
	std::function<void()> onTap = {};
	std::vector<Subtitle> subtitles = {};
	bool canSkip = false;              // a button ends it early, which is an end like any other
	std::function<void()> onSkip = {}; // and comes after this
	std::function<void()> onStop = {}; // another one has taken its place, or it was closed: there is no end then
};
void ZadaDCreateVideoPlayer(const Owner &owner, const FullScreenVideo &video);
void ZadaDCloseVideoPlayer();
// The same in a place of one's own, as large as that is; it goes at the end.
void ZadaDRegisterVideoPlayerCallBack(const Owner &owner, Node &place, const FullScreenVideo &video);

Ref<Node> ZadaDCreateGuideNPC(double scale = 1, std::optional<Point> pos = {}, bool flipX = false); // who leads through the game

} // namespace game
