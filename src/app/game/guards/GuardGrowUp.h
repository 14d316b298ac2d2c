#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// A troop has risen: its levels, and what it adds to its hero now.
class GuardGrowUp : public touchPanel {
public:
	struct Args {
		int troopsID = 0, oldLevel = 1, newLevel = 1;
		static Args from(const Value &data)
		{
			return {data["troopsID"].toInt(), data["oldLevel"].toInt(1), data["newLevel"].toInt(1)};
		}
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args);

private:
	void onExitPanel() override;

	Args grown_;
};

} // namespace game
