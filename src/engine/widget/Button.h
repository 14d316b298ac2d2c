#pragma once

#include "engine/widget/ButtonGroup.h"
#include "engine/widget/PressLook.h"
#include "engine/widget/Widget.h"

#include <array>

namespace engine {

class Label;
class ScrollView;
class Sprite;

// What a player presses. It has a picture for each state, a title, a press look and a sound.
//
// Listeners get the touch phases of a press, then one click if the finger was lifted on the button or has hardly moved, the
// press wasn't a long one, and neither setCheckScroll(), setMovableClickDisabled(), setButtonGroup() nor the
// app's hooks (TouchDispatcher::buttons) forbid the click. A state without a picture shows the normal one,
// darker while the button is pressed and gray while it is disabled.
class Button : public Widget {
public:
	enum State { normal, pressed, disabled };

	Button();
	explicit Button(std::string_view normalPicture, std::string_view pressedPicture = {}, std::string_view disabledPicture = {});
	~Button() override;
	const char *kind() const override { return "Button"; }

	// --- look
	void loadTextures(std::string_view normalPicture, std::string_view pressedPicture = {},
					  std::string_view disabledPicture = {});
	void loadTexture(State state, std::string_view picture); // "": none
	const Ref<Sprite> &getRenderer(State state);             // made when it is asked for the first time
	const Ref<Label> &getTitleRenderer();                    // gets smaller where the button has no room for it
	void setTitleText(const std::string &text);
	std::string getTitleText() const;
	// A plain text or a deferred one, which follows the language.
	void setLocalTitleText(const Value &text, bool upper = false);
	void setBright(bool bright); // false: looks disabled but still works
	bool isBright() const { return bright_; }
	State shownState() const { return state_; }
	void setContentSize(Size size) override; // from then on independent of the picture's
	using Node::setContentSize;
	void setAdapted(bool adapted); // true, as at first: as large as the normal picture
	bool isAdapted() const { return adapted_; }

	// --- clicks
	void setClickCallback(std::function<void()> callback);
	void setClickCallback(std::function<void()> callback, const char *cue); // with a sound of its own
	void setClickCallback(std::function<void()> callback, const std::string &cue)
	{
		setClickCallback(std::move(callback), cue.c_str());
	}
	void setClickCallback(std::function<void()> callback, double seconds); // ignores clicks for that long after each click
	using ButtonCallback = std::function<void(Button &, TouchPhase)>;
	void setTouchEvent(ButtonCallback callback);
	void setLongPressCallback(ButtonCallback callback); // "began" after 0.4 seconds, then the later phases of the press
	void simulateClick();                               // as a tap would, without the look
	bool isHeard() const;                               // somebody listens to its clicks, touches or long presses

	// a press that has slid too far for a tap is no click
	void setMovableClickDisabled(bool off) { movableClickDisabled_ = off; }
	// For buttons on a list: a drag that begins on the button moves the list and is no click.
	void passDrags()
	{
		setSwallowTouches(false);
		setMovableClickDisabled(true);
	}
	void setCheckScroll(const Ref<ScrollView> &view); // no click while it is dragged, or outside its box
	void setCheckReconnect(bool check) { checkReconnect_ = check; }
	void setButtonGroup(const Ref<ButtonGroup> &group) { group_ = group; }

	void enableClickAction(bool enabled, double scale = 0.94);
	// This node shrinks on a press instead of the button, even where the layout has switched that off for the button.
	void setActionTarget(const Ref<Node> &node);
	bool hidesPress() const { return actionTarget_ && !clickAction_; } // has a target, but the press look was switched off later
	void enableClickSound(bool enabled) { soundOn_ = enabled; }
	void setSoundName(std::string_view cue);
	void setSoundConfig(const std::string &category, int index, double delay = 0);

protected:
	bool liftedOn(const Touch &touch) const override;
	void onTouch(TouchPhase phase, const Touch &touch) override;
	void onEnabled() override { showState(); }
	void onExit() override;
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<Button>(); }
	void copyTo(Node &copy) const override;

private:
	void showState();
	void place();
	void look(bool down);
	bool isClean(const Touch &touch) const;
	bool mayClick() const;
	void click();

	std::array<Ref<Sprite>, 3> pictures_;
	Ref<Label> title_;
	State state_ = normal;
	bool bright_ = true, adapted_ = true, down_ = false;
	bool movableClickDisabled_ = false, checkReconnect_ = true, clickAction_ = true, soundOn_ = true;
	bool moved_ = false, ignored_ = false, longPressed_ = false; // of the running press

	std::function<void()> click_;
	ButtonCallback touchEvent_, longPress_;
	double interval_ = 0, lastClick_ = -1e9, pressScale_ = 0.94;
	Scheduler::Handle longPressTimer_ = 0;
	Ref<ScrollView> scroll_;
	Ref<ButtonGroup> group_;
	Ref<Node> actionTarget_;
	PressLook pressLook_;
	Hidden<ButtonSound> sound_; // none: the usual one
};

} // namespace engine
