#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A row of five heads (the layout competitionTeam): one of the player's own parties, whose places open the team choice, or
// anybody's team, whose heroes tell of themselves.
class CompetitionTeamInfoView : public View {
public:
	using Record = int; // the number of an own party, so that it serves as a page
	explicit CompetitionTeamInfoView(Node &row);
	void init(const int &formation, int index = 0);
	void refresh(const TeamData &team, bool isOpponent = false);
	void setScroll(const Ref<ScrollView> &scroll); // no tap while it moves
	void setIsBlockClickHead(bool isBlocked);

private:
	void onSelect(int place);

	int formation_ = 0;
	bool isOpponent_ = false;
};

// The defending team with its guards (the layout competitionDefence); a tap changes it.
class CompetitionTeamNode : public View {
public:
	explicit CompetitionTeamNode(Node &on);
	void init(const TeamData &team);
	void setItemsTouchEnabled(bool enable); // of the heroes
};

// One of the player's own parties with its guards, as a page of a commonPageView: a node with a competitionDefence "bgTeamInfo".
class CompetitionMatchPageItem : public View {
public:
	using Record = int; // the party's number
	using View::View;
	void init(const int &formation, int index);
};

// A lord from head to foot in the node "imgHero", turned to the left or, mirrored, to the right. Without a dress: the player.
void showLordFigure(Node &place, const Value &dress, bool isMirrored);

std::string allianceText(const std::string &name); // or that he is in none
// Cut where it is too wide; then a tap on the button over the label tells all of it.
void showName(const Node &on, const char *label, const char *button, const std::string &name);
Value robotProfile(const Opponent &robot); // what PlayerInfoView tells of a lord without an account

} // namespace game
