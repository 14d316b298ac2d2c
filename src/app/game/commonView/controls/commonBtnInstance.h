#pragma once

#include "engine/node/Action.h"
#include "engine/node/View.h"
#include "engine/widget/Widget.h"

namespace engine {
class ScrollView;
}

namespace game {

// Gives any widget what buttons have: clicks with a sound, or something that happens when it is held down. Its touch
// listener is taken.
//
//	child<Widget>("rowSort")->as<commonBtnInstance>()->setHandle([this](auto &, auto) { sort(); });
//
// There is one callback; once a long one is set, a press of 0.4 seconds calls it, and a tap only after setHandle().
class commonBtnInstance : public View {
public:
	using Handle = std::function<void(Widget &widget, TouchPhase phase)>; // ended: a tap; began: a long press

	explicit commonBtnInstance(Node &widget);

	void setHandle(Handle handle);
	void setLongHandle(Handle handle);
	void setItemInfo(const Ref<Node> &parent, int64_t itemID,
					 int64_t itemCount); // held down it tells of the item, or the buff
	std::pair<int64_t, int64_t> getData() const { return {itemID_, itemCount_}; }

	void setTouchSwitch(bool on) { widget().setTouchEnabled(on); }
	void openClickActSwitch(const Ref<Action> &customAct = nullptr);    // it moves under the finger
	void setScroll(const Ref<ScrollView> &scroll) { scroll_ = scroll; } // touches beside it don't count
	void setIgnoreMove() { ignoresMove_ = true; }                       // else a press that has moved is no tap
	void setTipParent(const Ref<Node> &parent) { tipParent_ = parent; } // where the tip stands; the widget unless set
	void setOffsetX(double margin) { offsetX_ = margin; }               // between the tip and the parent's edges
	void setSoundConfig(std::string classify, int index, double delay = 0) { sound_ = {{}, std::move(classify), index, delay}; }
	void testClick(); // as a tap would, without the sound

private:
	Widget &widget() const { return static_cast<Widget &>(node); }
	void onTouch(TouchPhase phase);
	void onPress(TouchPhase phase);
	void onTap(bool isSimulated);
	bool isInView(Point world) const;
	void holdDown();
	void showItemTip();
	void hideItemTip();
	void runCustomAct();
	void playSound() const;
	void tell(TouchPhase phase);

	ButtonSound sound_;
	Handle handle_;
	Ref<ScrollView> scroll_;
	Ref<Action> customAct_;
	Ref<Node> tipParent_, tip_;
	int64_t itemID_ = 0, itemCount_ = 0;
	double scale_, offsetX_ = 0;
	bool isSpecialEvent_ = false, isLongTouch_ = false, isLong_ = false, ignoresMove_ = false, hasMoved_ = false,
		 isClickAct_ = false;
};

} // namespace game
