#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"

namespace game {

// Tells of a place's bounty chest what it holds and how it is opened. While the next one is on its way, crystals bring it at
// once; the alliance's asks for an alliance.
class BountyChestBoxPreView : public touchPanel {
public:
	struct Args {
		int index = 0; // of the place
		static Args from(const Value &data) { return {data.toInt()}; }
	};
	explicit BountyChestBoxPreView(Node &layout);
	void onInit(const Args &args);

protected:
	void onMessageListener() override;

private:
	void refresh();
	static Value describe(const BountyChestCtrl::BountyChestInfo &chest, bool isAsleep);
	void confirm();
	int index_ = 0;
};

} // namespace game
