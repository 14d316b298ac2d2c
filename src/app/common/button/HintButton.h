#pragma once

#include "app/common/ui/baseView.h"
#include "engine/widget/Button.h"

namespace game {

// Shows a red dot on a button or tab while something there waits for the player:
//
//	HintButton::extend(child<Button>("btnLibrary"), gHintType::ACADEMY_LIBRARY);
//
// The dot is the button's child "nodeHint": the layout's own, or one made at the upper right corner.
class HintButton : public baseView {
public:
	explicit HintButton(Node &button) : baseView(button) {}
	static HintButton &extend(const Ref<Button> &button, int hintType, const Ref<Node> &place = {});

	void setFunctionType(int hintType);             // 0: no dot
	void setHintConditionParam(const Value &param); // narrows it to a chapter, a hero, a box...
	void forceUpdate();
	Ref<Node> getOrCreateRedPoint();
	void simulateClick(); // what waits there is opened, as by a tap

protected:
	void onMessageListener() override;

private:
	int hintType_ = 0;
	Value param_;
	Ref<Node> place_, dot_;
};

} // namespace game
