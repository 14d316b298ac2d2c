#pragma once

#include "app/game/commonView/figures/CommonTalk.h"
#include "engine/media/Skeleton.h"
#include "engine/widget/Button.h"

namespace game {

// The figure of a character, by its avatar: a hero at a desk, a partner in the palace, a guest in a box.
//
//	auto view = gameUnitViewsUtils::createAvatarPalaceView(avatarID);
//	child("nodeHero")->addChild(view->getNode());
//
// Its feet stand at the node's origin. The same view shows one character after another. Tapped, it moves and says
// something, if it is asked to:
//
//	view->enabledClickTalk({.txtList = {i18nt(770154), i18nt(770155)}, .pos = {-60, 320}});
class gameUnitBaseView : public View {
public:
	explicit gameUnitBaseView(Node &on);

	// The figure in this file, so many times as large. "": a stand-in.
	void updateUnitView(int avatarID, const std::string &spine, double scale = 1, Point offset = {});
	int getAvatarID() const { return avatarID_; } // 0: nobody yet
	Ref<Node> getNode() const { return Ref<Node>(&node); }
	const Ref<Skeleton> &getViewNode() const { return figure_; }
	bool isSpineView() const { return figure_->hasBones(); } // else it is one picture
	// False: it is seen from the first frame on, which lasts longer; see Skeleton.
	void setAsyncLoad(bool async) { figure_->setAsyncLoad(async); }
	void enableMask(const Ref<Node> &sprite); // it is seen only where the sprite covers it, wherever that goes

	void setIsFadeInShowAvatar(bool fades, double seconds = 0.2) { fadeSeconds_ = fades ? seconds : 0; }
	void setPlaySpeed(double speed) { figure_->setTimeScale(speed); } // 0: stands still
	void setExtraScale(double scale);
	void setViewFlip(bool flipped);
	Rect getViewBoundingBox() const; // of the figure, in the view's space

	void playAnimation(const std::string &name, bool loop = false); // then it rests as before
	void playOver(const std::string &name);                         // beside whatever it does: a blow shakes who strikes himself
	void playAnimIdle() { playAnimation("idle", true); }
	void playAnimReady() { playAnimation("ready", true); }
	void playAnimAttack() { playAnimation("attack"); }
	void playAnimSkill() { playAnimation("skill"); }
	void playAnimSpecial() { playAnimation("special"); }
	void playAnimWound() { playOver("hit"); }
	void playDeath();                      // and lies there until it is told to do something else
	void addAnimIdle() { rest("idle"); }   // how it stands from the end of its movement on: at ease...
	void addAnimReady() { rest("ready"); } // ...or about to strike
	void playAnimClick() { playAnimation("click"); }
	void playAnimFullHappy() { playAnimation("happy"); }
	void playAnimFullAngry() { playAnimation("angry"); }
	void playAnimFullGrow() { playAnimation("grow"); }
	void startCheatLoadingAnim() { playAnimation("appear"); }

	// --- taps
	void enabledClickAnim(bool moves, std::function<void()> tapped = {});
	void setBtnEnabled(bool enabled);
	void setBtnSwallowTouches(bool swallow = false);
	void setClickBtnArea(const Ref<Node> &area); // whose box is tapped, instead of the figure's

	struct Talk {
		std::vector<Value> txtList = {}; // one of them at a time, never twice the same in a row
		Point pos = {};                  // of the bubble
		double least = 2, most = 2;      // seconds that it stays
		bool autoPlay = false;           // also without a tap...
		double cdTime = 2;               // ...after such a pause
		CommonTalk::Line bubble = {};
	};
	void enabledClickTalk(const Talk &talk);
	void disableClickTalk();
	void showTalk();
	void insertTalk(const Value &text, double seconds = 3); // a line of its own, at once
	void hideTalk();
	Ref<Node> commonTalk() const { return talk_ ? Ref<Node>(&talk_->node) : nullptr; }

private:
	void onEnter() override;
	void place();
	void keepInWindow();
	void rest(const std::string &name);
	void updateClickBtn();
	void onClick();
	Ref<Skeleton> figure_ = make<Skeleton>();
	std::string rest_ = "idle"; // what follows a movement
	int avatarID_ = 0;
	Point offset_; // of the figure from the view's place
	double fadeSeconds_ = 0, scale_ = 1, extraScale_ = 1;
	bool isFlipped_ = false;

	Ref<Button> button_; // made when taps are asked for
	Ref<Node> area_;
	bool movesAtTap_ = false;
	std::function<void()> tapped_;
	std::optional<Talk> lines_;
	ViewRef<CommonTalk> talk_;
	size_t said_ = 0; // the last line, from 1
	Scheduler::Handle next_ = 0;
};

namespace gameUnitViewsUtils {

ViewRef<gameUnitBaseView> createAvatarPalaceView(int avatarID = 0); // whole figures; 0: an empty one
void updateAvatarPalaceView(gameUnitBaseView &view, int avatarID);

ViewRef<gameUnitBaseView> createAvatarBattleView(int avatarID = 0); // who stands on a battlefield
void updateAvatarBattleView(gameUnitBaseView &view, int avatarID);

ViewRef<gameUnitBaseView> createAvatarPlayerView(int avatarID = 0);    // a lord from head to foot; 0: the player
void updateAvatarPlayerView(gameUnitBaseView &view, int avatarID = 0); // PlayerDressCtr tells other lords' avatars

// A cross where the character stands, on developers' screens.
void setDebug(Node &view, bool isMarked);

} // namespace gameUnitViewsUtils

} // namespace game
