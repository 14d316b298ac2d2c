#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "engine/node/Node.h"

#include <optional>

// How lists, grids and single nodes come onto the screen. They change what is seen for a moment, and no data:
//
//	UIUtil::playScrollViewAction(cells);
//
// Lists share one run: a new one brings the last to rest at once, and so does stopScrollViewAction(). A cell that ends
// meanwhile ends the run; the others are then as they should be.
namespace game::UIUtil {

// --- lists: their nodes in the order in which they come
struct ScrollAction { // grow a little and light up
	double intervalTime = 0.015, startOpacity = 204, startScale = 0.96, playTime = 0.03;
};
struct ScrollSlide { // slide in from the right
	double intervalTime = 0.04, startOpacity = 0, offectX = 50, playTime = 0.2;
};
struct ScrollRise { // rise into place; hidden ones stay hidden
	double moveTime = 0.15, moveDelayTime = 0.005, appearDelayTime = 0.001, appearShiftScale = 1.5, appearStartOpacity = 0;
};
void playScrollViewAction(const NodeList &items, const ScrollAction &options = {});
void playScrollViewActionStyle2(const NodeList &items); // spring up from half their size
void playScrollViewActionStyle3(const NodeList &items, const ScrollSlide &options = {});
void playScrollViewActionStyle4(const NodeList &items, const ScrollRise &options = {});
void stopScrollViewAction();

// The same for a context of one's own.
Tab tabScrollViewAction(const NodeList &items, const ScrollAction &options = {});
Tab tabScrollViewActionStyle2(const NodeList &items);
Tab tabScrollViewActionStyle3(const NodeList &items, const ScrollSlide &options = {});
Tab tabScrollViewActionStyle4(const NodeList &items, const ScrollRise &options = {});

// --- grids, filled row by row: in waves from the upper left corner
struct TileAction {
	int colNum = 5;
	double startOpacity = 0, startScale = 0.96, intervalTime = 0.01, fadeTime = 0.03, scaleTime = 0.03;
	std::optional<double> delayTime = {}, startDelayTime = {}; // after the last wave, before the first
};
void playScrollTileAction(const NodeList &items, const TileAction &options = {});
void stopScrollTileAction();
Tab tabScrollTileAction(const NodeList &items, const TileAction &options = {});

// --- things won: each plays by itself, when its turn has come
void playRewardAction(const NodeList &items, std::function<void(Node &item)> runAnimation);

// --- any nodes: rise and light up, the later ones more slowly
struct VerticalAni {
	NodeList nodes;
	double moveTime = 0.15, singleHeight = 200, appearShiftScale = 1.5, moveDelayTime = 0.005, appearDelayTime = 0.001;
	int appearStartIndex = 1;
	double appearStartOpacity = 0;
	std::function<void()> finishCallback = {};
};
void showVerticalScrollAni(const Owner &owner, const VerticalAni &options); // the callback ends with its owner

// --- single nodes
struct FadeIn {
	double fadeInTime = 0.44, startOpacity = 0, delayTime = 0.01;
	std::function<void()> callback = {}; // ends with the node
};
void fadeInShowNode(const Ref<Node> &node, const FadeIn &options = {});
void showCommonStarsAni(const Ref<Node> &stars, double starScale = 1); // its children light up one after another
enum class Paging { none, right, left };
// A figure leaves to one side while the next one comes in from the other; update() changes it in between.
void switchAvatarPalaceViewAni(const Ref<Node> &view, Paging direction, std::optional<double> originPosX = {},
							   std::function<void()> update = {});
// Three lights fly from one point of the world to another; arrived() is told at the first one.
void particleFlyAni(const Ref<Node> &target, Point start, Point end, std::function<void()> arrived = {});

} // namespace game::UIUtil
