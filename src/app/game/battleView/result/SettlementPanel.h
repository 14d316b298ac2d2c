#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/basePanel.h"

namespace game {

// Base of the screens that end a battle. One stays until the player has chosen where to go; the battle is left for there, and the
// screen goes with it. Its layout may have a "btnMaskView", which covers it from the choice on.
class SettlementPanel : public basePanel {
public:
	struct Args {
		Value outcome; // as BattleSettlement tells it
		static Args from(const Value &outcome) { return {outcome}; }
	};
	explicit SettlementPanel(Node &layout);

	void selectJump(int jumpID, const Value &param = {}); // a page that is closed says why, and everything stays as it is
	Tab tabWaitSelectJump();

protected:
	virtual void onJumpSelected() {}

private:
	bool isChosen_ = false;
};

// For BattleSettlement: shows that screen and waits for the choice.
template <class Panel> Tab settleOn(const Value &outcome)
{
	return flow([outcome](vandoContext &c) -> Flow<> {
		if (auto view = gUIMgr->showBox<Panel>({outcome}))
			co_await c.call("jump", view->tabWaitSelectJump());
	});
}

} // namespace game
