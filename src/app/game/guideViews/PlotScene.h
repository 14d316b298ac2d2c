#pragma once

#include "app/game/guideViews/PlotStage.h"
#include "engine/draw/ListedFrame.h"
#include "engine/draw/Sprite.h"

namespace game {

// What a story shows behind its words: a place, those who stand there, and a camera that moves over both.
//
// Nothing waits for it. What still moves when the next thing is asked for gives way to that, and whoever wants calm sees places
// fade into one another and nothing else.
class PlotScene : public View {
public:
	static ViewRef<PlotScene> create();
	explicit PlotScene(Node &layout);

	void showPlace(const std::string &picture, int effect); // by a PlotBgEffectType; the first one is there at once
	void showPlaceOf(const PlotScene &other);
	// A CameraEffectType; None: back to where it stood. A scene that is still fading in shakes once it is seen.
	void moveCamera(int effect, bool isFadingIn);
	PlotStage &people() { return *child("nodeStage")->as<PlotStage>(); }

	// Once the place is there, so that nobody sees a hole; after so many seconds anyway.
	void runWhenPainted(Node &on, const Ref<Action> &action, double patience = 10) const;
	static bool isPainted(const Ref<SpriteFrame> &picture) { return !picture || !ListedFrame::isAwaitedIn(*picture); }

private:
	void onResize() override;
	void settle();

	Ref<Node> camera_ = child("nodeCamera");
	Ref<Sprite> place_ = child<Sprite>("bgScene");
};

} // namespace game
