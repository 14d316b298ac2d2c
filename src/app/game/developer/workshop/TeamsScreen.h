#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/workshop/BattleEmulatorStatisticsView.h"

namespace game::developer {

// What the emulator and the test battle have in common: two teams that are put together by taps, a number, a button that begins,
// and what the latest batch has come to.
class TeamsScreen : public basePanel {
public:
	TeamsScreen(Node &layout, std::vector<HeroData> heroes);

protected:
	void drawSlot(Side side, int slot); // from 1
	void drawTeams();
	double typedTimes(); // what stands in the box, if it is a number from 1 on; else 1 stands there from now on
	virtual void slotChosen() {}
	void onMessageListener() override;

	TeamChoice choice_;

private:
	void choose(Side side, int slot);
	void finishChoosing();
	void showChoice();
	void showResult(const BatchResult &result);

	std::vector<HeroData> heroes_;
	std::vector<ViewRef<BattleEmulatorTeamSlotItem>> slots_[2];
	ViewRef<commonAutoScrollList> list_;
	std::optional<BatchResult> last_;
};

} // namespace game::developer
