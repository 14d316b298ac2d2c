#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// Announces a wave, "2/3" or the last one, and is gone by itself. Touches pass through it.
class BattleNoticeView : public basePanel {
public:
	struct Args {
		int number = 1, numberMax = 1, battleType = 0;
	};
	explicit BattleNoticeView(Node &layout);
	void onInit(const Args &args);
};

} // namespace game
