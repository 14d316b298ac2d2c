#pragma once

#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/competition/MatchingSign.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The trophy ladder's home: its ranks on a wheel, the box of the day, the defending team, and the way to an opponent.
class CompetitionTrophyMainView : public topBarPanel {
public:
	explicit CompetitionTrophyMainView(Node &layout);
	void onInit(const Args &);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void onDestroy(bool cleanup, bool byExit) override;

	void showAll();
	void updatePlayerCupInfo();
	void updateWeeklyAwardView();
	void updateDefenseTeam();
	void updateTime();
	void iniBoxProgress();
	void updateBoxes();
	void onBox(int boxID);
	void createWheel();
	void selectRankSegment(int rankID, double seconds = 0);
	void selectRankSegmentPre();
	void selectRankSegmentNext();
	void match();
	void retryMatchOpponent(const Value &message);

	ViewRef<commonScrollView> wheel_;
	int curRankID_ = -1, ownRankID_ = -1; // on the wheel, and the player's as it was last told
	std::map<int, Ref<Node>> boxes_;      // by their id
	MatchingSign matching_;
};

} // namespace game
