#pragma once

#include "app/game/commonView/figures/CommonTalk.h"

#include <array>

namespace game {

// Two soldiers who say something in turn, about one kind of income. Hiding them ends it, and show() begins it again.
class CollectSoldierChat : public View {
public:
	explicit CollectSoldierChat(Node &on) : View(on) {}
	void show(int collectType);
	void hide();

private:
	void next();
	Value nextText();

	std::array<Ref<Node>, 2> anchors_{child("nodeLeftTip"), child("nodeRightTip")};
	std::array<ViewRef<CommonTalk>, 2> bubbles_;
	Value texts_;
	size_t anchor_ = 1; // the one shown last
	int64_t text_ = 0;  // likewise, from 1
};

} // namespace game
