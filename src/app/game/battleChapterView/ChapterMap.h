#pragma once

#include "app/game/commonView/lists/ScrollMap.h"
#include "app/game/commonView/stages/MapMgr.h"

namespace game {

// One world's map under the fingers: its picture, and the dusk over lands that aren't open yet. The content that it moves is
// the world's container, which puts markers on it.
//
// Pieces of the picture are painted when they come into sight, and forgotten some time after they have left it. Zooms are for the
// whole map and for one chapter, where the container raises the limits.
class ChapterMap : public ScrollMap {
public:
	using ScrollMap::ScrollMap;
	void init(int world, const Ref<Node> &content);
	const MapMgr &places() const { return *places_; }

	void updateMapDefaultScale(); // as the chapters that are won say
	void scrollToChapter(int chapterID, bool isAnimation, bool showSection = false);
	void scrollToPosition(Point onMap, bool isAnimation, std::optional<double> scale = {});
	void setScrollChapterCompletedCallback(std::function<void()> callback) { arrived_ = std::move(callback); } // once

	// The dusk over a land, with a lock and its name.
	Ref<Node> createShadeNode(int chapterID); // the one that stands, or a new one; nothing without a place
	Ref<Node> getShadeNode(int chapterID) const;
	void removeShadeNode(int chapterID);
	void showBright(int chapterID);                // the light over one land; 0: over none
	void showShades(bool shows, bool isAnimation); // both

	static constexpr double MAP_DEFAULT_SCALE = 0.62, MAP_SECTION_SCALE = 1.1, MAP_MAX_SCALE = 0.8, MAP_MAX_DRAGSCALE = 0.9;

private:
	void onResize() override;
	double wholeScale() const; // the default one, but nowhere beside the map

	std::optional<MapMgr> places_;
	int world_ = 0;
	double defaultScale_ = MAP_DEFAULT_SCALE;
	Ref<Node> content_, shadeNode, bright_;
	int brightChapter_ = 0;
	std::function<void()> arrived_;
};

} // namespace game
