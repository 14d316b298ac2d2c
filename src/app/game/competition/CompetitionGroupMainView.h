#pragma once

#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The group season, as it stands: to sign up, to set the team that the others fight, or to fight them.
class CompetitionGroupMainView : public topBarPanel {
public:
	explicit CompetitionGroupMainView(Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override { initView(); }
	void onDestroy(bool cleanup, bool byExit) override;

	void initView();
	void showStage();
	void updateGroupInfo();
	void updateTime();
	void updateSkill();
	void openTeam(bool isLocked);
	void challenge(const competitionGroupCtrl::Member &member);
	void closeByCommonMsgTip();

	ViewRef<CommonMsgTip> notice_; // why there is nothing to do here now
};

} // namespace game
