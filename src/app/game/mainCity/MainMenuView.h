#pragma once

#include "app/common/ui/basePanel.h"

#include <map>

namespace game {

// What stands at the sides of the main screen: the player's head with name, level and power, and two columns of
// buttons, for what one does every day and for what there is to win. Each column folds.
//
// UIMgrAux::showMainMenuView() shows it; the buttons are the rows of mainUIRead. An activity brings its own button with
// MESSAGE_MAIN_BTN_SHOW_HIDE {activityID, isShow, clickHandler, time}.
class MainMenuView : public basePanel {
public:
	explicit MainMenuView(Node &layout);
	void playSideAction(bool in) override;
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "btnSystem38", or what unfolds its side

private:
	struct Side {
		int group;
		Ref<Node> column;
		int direction; // in which further columns stand
		bool isUnfolded = false;
		std::vector<Value> folded = {}; // rows of the buttons that aren't seen
		Scheduler::Handle later = 0;    // is filled, when no finger is on it
	};
	void onMessageListener() override;
	void fill(Side &side);
	void fillSides();
	void updateFoldDot(Side &side);
	void updateFoldDots();
	void updateActivities();
	void onActivityButton(const Value &message);
	void updatePlayer();
	void showPower();
	void tellChangesSoon();
	void tellChanges();

	Side left_{1, child("nodeLeft"), 1}, right_{2, child("nodeRight"), -1};
	std::map<int, Value> activities_; // that have a button now, by id
	Scheduler::Handle changes_ = 0;   // are told soon
};

} // namespace game
