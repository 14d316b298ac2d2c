#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// The banner that says how a battle has ended. It closes by itself, or by a tap once it has been seen.
class BattleResultView : public basePanel {
public:
	static constexpr double darkness = 165; // of its mask over the battle
	struct Args {
		int battleType = 0, resultTag = 0;
		static Args from(const Value &data) { return {data["battleType"].toInt(), data["resultTag"].toInt()}; }
	};
	explicit BattleResultView(Node &layout);
	void onInit(const Args &args);

private:
	bool canClose_ = false;
};

} // namespace game
