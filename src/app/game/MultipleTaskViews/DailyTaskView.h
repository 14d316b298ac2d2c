#pragma once

#include "app/common/ui/Presentation.h"
#include "app/game/MultipleTaskViews/TaskPage.h"

namespace game {

// The page of the day's tasks: their list, and the bar of the day's activity with its boxes.
//
// What a task adds flies to the bar, which rises when it arrives.
class DailyTaskView : public TaskPage {
public:
	explicit DailyTaskView(Node &page);

protected:
	void fill() override;
	void onMessageListener() override;

private:
	class Box;
	void buildBoxes();
	void updateTime(); // that is left of the day
	void updateList();
	void updateTopLayout();
	void riseTo(double value);
	void shineOnBar();
	void receive(const Value &taken, int64_t activeVal);
	void showRewardTip(const Box &box);
	void hideRewardTip();

	std::vector<Box *> boxes_;
	double shownActive_ = 0;
	bool comesAnew_ = false; // the next list, row by row
	Presentation activity_{*this, [this] { updateTopLayout(); }};
	Presentation leaving_{*this, [this] { updateList(); }}; // rows whose reward has been taken
};

} // namespace game
