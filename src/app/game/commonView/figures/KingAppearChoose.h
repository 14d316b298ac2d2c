#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/owned.h"

#include <array>

namespace game {

// Two dresses of a king, side by side. With a callback the player takes one of them; closing the box takes none. Without it he
// only looks at them.
class KingAppearChoose : public touchPanel {
public:
	struct Args {
		std::vector<int64_t> lookIDs;       // two decorations
		OwnedCall<int> chooseCallback = {}; // 1: the left one, 2
		static Args from(const Value &lookIDs);
	};
	explicit KingAppearChoose(Node &layout);
	void onInit(const Args &args);
	void setCantClose() // only a choice ends it
	{
		setAutoClose(false);
		setCantNavigateBack(true);
	}

protected:
	void showLook(size_t side, int avatarID, const Value &name); // from 0
	void draw(bool isAnimated);
	void askFor(int side, OwnedCall<int> choose); // which is chosen, beginning with that one

private:
	struct Side {
		Ref<Node> node;
		ViewRef<gameUnitBaseView> figure;
	};
	void select(int side);

	OwnedCall<int> choose_;
	std::array<Side, 2> sides_;
	int selected_ = 1;
	bool isTurning_ = false;
};

} // namespace game
