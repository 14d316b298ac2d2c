#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"

namespace game {

namespace titan {
inline MythTitanCtrl &data() // of its screens
{
	return ctrl<MythTitanCtrl>();
}
} // namespace titan

// The three pages of the titan event's screen. Each lives on its node there and listens as long as the screen is open.
class TitanPage : public baseView {
public:
	using baseView::baseView;
	virtual void onBeVisible() {} // its tab has been chosen
	virtual void onRestore() {}   // the link is back
};

// The titan, and the player's teams that go against him.
class mythTitanPageMainView : public TitanPage {
public:
	explicit mythTitanPageMainView(Node &on);
	void onBeVisible() override { show(false); }
	void onRestore() override;
	void strike(int difficulty); // with the team that is shown

private:
	void onMessageListener() override;
	void show(bool isInfoSync);
	void showWhatIsKnown(bool isInfoSync);
	void showTitan();
	void showTime();
	void showTeams();
	void showTeam();
	void showTeamNews();
	void showScores(bool isRolling);
	void showRank(const char *caption, const char *value, int rankType, int rank, int count);
	void chooseTeam(int team);
	void editTeam();
	void clearTeams();
	void showSkills();
	void openChooser();
	int teamsCount() const;

	ViewRef<class gameUnitBaseView> figure_;
	int team_ = 1;
	std::map<std::string, int64_t> scores_; // the totals that are shown, or roll up to it
	bool isAsked_ = false, hasRolled_ = false, hasAppeared_ = false;
};

// The player's own standing: grades, ranking, rewards.
class mythTitanPagePersonal : public TitanPage {
public:
	explicit mythTitanPagePersonal(Node &on);
	void onBeVisible() override;
	void onRestore() override { onBeVisible(); }

private:
	void onMessageListener() override;
	void showHeader();
	void showNews(); // there, and in the list that is seen
	void appear();

	ViewRef<class gameUnitBaseView> figure_;
	class TitanSubPages *pages_ = nullptr;
	bool isFirstInfo_ = true, hasAppeared_ = false;
};

// The page of the player's alliance: ranking, rewards, members.
class mythTitanPageAlliance : public TitanPage {
public:
	explicit mythTitanPageAlliance(Node &on);
	void onBeVisible() override;
	void onRestore() override;

private:
	void onMessageListener() override;
	void appear();

	class TitanSubPages *pages_ = nullptr;
	bool hasAppeared_ = false;
};

// The badge of a grade on nodes "border" and "pic"; one without a row leaves what is there.
void showTitanGrading(const View &on, const char *border, const char *pic, int titanID, int grading);
void showTitanFigure(class gameUnitBaseView &figure, int titanID);

} // namespace game
