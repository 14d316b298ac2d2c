#pragma once

#include "engine/media/Skeleton.h"
#include "engine/node/View.h"

namespace game {

// The figure of a character, by its avatar: a hero at a desk, a partner in the palace, a guest in a box.
//
//	auto view = gameUnitViewsUtils::createAvatarPalaceView(avatarID);
//	child("nodeHero")->addChild(view->getNode());
//
// Its feet stand at the node's origin. The same view shows one character after another.
class gameUnitBaseView : public View {
public:
	explicit gameUnitBaseView(Node &on);

	// The figure in this file, so many times as large. "": a stand-in.
	void updateUnitView(int avatarID, const std::string &spine, double scale = 1);
	int getAvatarID() const { return avatarID_; } // 0: nobody yet
	Ref<Node> getNode() const { return Ref<Node>(&node); }
	const Ref<Skeleton> &getViewNode() const { return figure_; }

	void setIsFadeInShowAvatar(bool fades, double seconds = 0.2) { fadeSeconds_ = fades ? seconds : 0; }
	void setPlaySpeed(double speed) { figure_->setTimeScale(speed); } // 0: stands still
	void setExtraScale(double scale);
	void setViewFlip(bool flipped);
	Rect getViewBoundingBox() const; // of the figure, in the view's space

	void playAnimation(const std::string &name, bool loop = false); // then it goes on breathing
	void playAnimIdle() { playAnimation("idle", true); }
	void playAnimClick() { playAnimation("click"); }
	void playAnimFullHappy() { playAnimation("happy"); }

private:
	void place();
	Ref<Skeleton> figure_ = make<Skeleton>();
	int avatarID_ = 0;
	double fadeSeconds_ = 0, scale_ = 1, extraScale_ = 1;
	bool isFlipped_ = false;
};

namespace gameUnitViewsUtils {

ViewRef<gameUnitBaseView> createAvatarPalaceView(int avatarID = 0); // whole figures; 0: an empty one
void updateAvatarPalaceView(gameUnitBaseView &view, int avatarID);

ViewRef<gameUnitBaseView> createAvatarBattleView(int avatarID = 0); // who stands on a battlefield
void updateAvatarBattleView(gameUnitBaseView &view, int avatarID);

ViewRef<gameUnitBaseView> createAvatarPlayerView(int avatarID = 0); // a lord from head to foot; 0: the player
void updateAvatarPlayerView(gameUnitBaseView &view, int avatarID = 0); // PlayerDressCtr tells other lords' avatars

} // namespace gameUnitViewsUtils

} // namespace game
