#pragma once

#include "engine/node/Touch.h"

namespace engine {

// A node that a player can touch: panels, pictures, buttons, lists. Off until setTouchEnabled(true).
//
// It takes touches only while it and all its parents are visible, and within the clipping ones of them;
// a second finger on it is swallowed and ignored. Each press ends exactly once: with "ended" when the
// finger is lifted on it, with "cancelled" when it is lifted elsewhere or has been taken away.
class Widget : public Node {
public:
	Widget();
	~Widget() override;
	const char *kind() const override { return "Widget"; }

	using TouchCallback = std::function<void(Widget &, TouchPhase)>;
	void addTouchEventListener(TouchCallback callback); // one a widget: the latest wins
	bool hasTouchEventListener() const;
	// Watches the touches before the listener; the tutorial's.
	void setMildGuideCallBack(TouchCallback callback);

	void setTouchEnabled(bool enabled); // views of the node are asked first (View::onSetTouchEnabled)
	bool isTouchEnabled() const;
	void setSwallowTouches(bool swallow); // on by default
	bool isSwallowTouches() const;
	void setEnabled(bool enabled); // off: takes no touches and looks like it
	bool isEnabled() const { return enabled_; }

	bool isPressed() const;              // a finger that landed on it is down
	Point getTouchBeganPosition() const; // of the last or running press, in the world
	Point getTouchMovePosition() const;
	Point getTouchEndPosition() const;

protected:
	virtual bool takes(const Touch &touch) const;                                           // landing here
	virtual bool liftedOn(const Touch &touch) const { return canBeTouched(touch.current); } // else the press is cancelled
	virtual void onTouch(TouchPhase phase, const Touch &touch) { tell(phase, touch); }
	virtual void onEnabled() {}
	virtual bool watchesTouches() const { return false; } // see TouchDispatcher::Listener
	void tell(TouchPhase phase, const Touch &touch);
	TouchDispatcher::Id listenerId() const;
	bool canBeTouched(Point world) const; // by everything but the touch switch
	static void showGray(Node &part, bool gray);
	void draw(Painter &painter, const DrawState &state, bool) override { drawParts(painter, state); }
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<Widget>(); }
	void copyTo(Node &copy) const override;

private:
	// Most widgets, texts and pictures above all, are never touched.
	struct Touching;
	Touching &touching();
	void listen();

	Hidden<Touching> touching_;
	bool enabled_ = true;
};

} // namespace engine
