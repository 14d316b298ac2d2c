#pragma once

#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The growth funds, one at a time: their goals, with a reward for everybody and one for who has bought the fund.
class GrowthFundMainView : public topBarPanel {
public:
	explicit GrowthFundMainView(Node &layout);
	void onInit(const Args &);

protected:
	void onMessageListener() override;
	void onRestore() override { refresh(); }

private:
	void buildTabs();
	void refresh();
	void showClaimAll();
	void claimAll();
	void scrollToOpen();

	int curMainID_ = 0;
	ViewRef<commonTagNode> bar_;
};

} // namespace game
