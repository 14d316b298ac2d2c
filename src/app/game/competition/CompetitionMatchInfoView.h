#pragma once

#include "app/game/commonView/lists/commonPageView.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/competition/MatchingSign.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// Whether the player has the spirit for a fight against a lord, or has paid it already. Else the ways to more open.
bool canPayFight();

// Before a fight against another lord's stored team: both sides, what is at stake, another opponent, the fight itself.
//
// Whoever opens it says whom: {opponentInfo, pvpOpponetBtData} as the server tells it, and what kind of fight it is.
class CompetitionMatchInfoView : public topBarPanel {
public:
	struct Args {
		Opponent opponent = {};
		int matchType = 1; // CompetitionConfig: the ladder, a group's fight, an outpost's
		bool isRevenge = false;
		bool isRetryBattle = false;
		int64_t reportID = 0;                                  // of the fight that is repeated
		std::function<void(competitionCtrl::Told)> fight = {}; // begins another kind than the ladder's
		int sectionID = 0;                                     // the outpost
	};
	explicit CompetitionMatchInfoView(Node &layout);
	void onInit(const Args &args);
	void initMatchInfo(const Args &args);
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "fight": its button, while he can pay the fight

private:
	void onMessageListener() override;
	void onRestore() override;
	void onNavigateBack() override;
	void onShow(bool first) override;
	bool canNavigateBack() override { return !isFighting_ && topBarPanel::canNavigateBack(); }

	bool isForTrophies() const; // else nothing but the victory itself is at stake
	void showSelf();
	void selectFormation(int formation);
	void updateCost();
	void change();
	void searchAnother();
	void retry(const Value &message);
	void challenge();
	void startFight(bool isSure = false);
	Tab leaveForFight();
	void showOpponentDetail();
	void showChangeOpponent(bool isOn);
	void endSearch();
	void playEnter();
	void playSwitch();

	Args match_;
	TeamData selfTeam_;
	ViewRef<commonPageView> pages_;
	MatchingSign matching_;
	bool isChanging_ = false, isFighting_ = false, hasEntered_ = false, isBlockBtnChange_ = false;
	int formation_ = 0; // the page that is shown; 0: none yet
};

} // namespace game
