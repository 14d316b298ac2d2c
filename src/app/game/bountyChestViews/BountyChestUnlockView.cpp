#include "app/common/helpers/animations.h"
#include "app/common/ui/touchPanel.h"

namespace game {

namespace {

// Tells that bounty chests have come to the city. BountyChestCtrl opens it.
class BountyChestUnlockView : public touchPanel {
public:
	explicit BountyChestUnlockView(Node &layout) : touchPanel(layout) {}
	void onInit()
	{
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_item_unlock", .addToObj = child("itemUnlock"), .isAutoRemove = true});
	}

private:
	void onExitPanel() override { send("MESSAGE_BOUNTYCHEST_UNLOCKVIEW_CLOSE"); }
};

const Screen<BountyChestUnlockView> bountyChestUnlockViewScreen{"BountyChestUnlockView"};

} // namespace

} // namespace game
