/*
 * Fills the achievement page with a row for each entry of the controller's progress list, and lets
 * a row leave once its reward has been received. A claim goes from the row to AchievementCtrl,
 * whose message comes back to the page and starts the removal there. The listeners end in
 * leaving_.refresh(), so the list is rebuilt in one place, updateList().
 */
#include "app/game/MultipleTaskViews/AchievementView.h"

#include "app/common/read/taskRead.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/AchievementCtrl.h"

namespace game {

namespace {

class AchievementItem : public TaskRow {
public:
	using Record = AchievementCtrl::Achievement;
	using TaskRow::TaskRow;
	void init(const Record &achievement, int)
	{
		auto &all = ctrl<AchievementCtrl>();
		type = achievement.achievementType;
		// The aim is at least 1: a complete value of 0 gives an aim of 1, not an empty range.
		show({.title = all.getDesc(type),
			  .reward = all.getReward(type),
			  .progress = achievement.progress,
			  .aim = std::max<int64_t>(1, all.getCompleteValue(type)),
			  .state = achievement.state,
			  .jumpID = all.getAchievement(type)["jumpID"].toInt()});
		// The claim is sent with this ID, while the listener finds the row by its type.
		id_ = achievement.curAchievementID;
	}
	int type = 0;

private:
	void onReceive() override { ctrl<AchievementCtrl>().reqGetAchievementReward(id_); }
	int id_ = 0;
};

} // namespace

void AchievementView::onMessageListener()
{
	listen("MESSAGE_TASK_ACHIEVEMENT_RECEIVE", [this](const Value &message) {
		auto list = child<ScrollView>("scrollViewAchievement")->as<commonScrollAniList>();
		// The callback has nothing to do but hold the token from play(), so that the row's exit
		// counts as still playing.
		for (const Ref<Node> &cell : list->list().getChildrenByUse())
			if (cell->as<AchievementItem>()->type == message["achievementData"]["achievementType"])
				list->removeItem(*cell, [playing = leaving_.play()] {});
		leaving_.refresh();
	});
	for (const char *changed :
		 {"MESSAGE_TASK_ACHIEVEMENT_RECEIVE_FAIL", "MESSAGE_TASK_ACHIEVEMENT_SYNC", "MESSAGE_TASK_ACHIEVEMENT_UPDATE"})
		listen(changed, [this] { leaving_.refresh(); });
}

void AchievementView::updateList()
{
	auto achievements = ctrl<AchievementCtrl>().getProgressList();
	auto scroll = child<ScrollView>("scrollViewAchievement");
	child("labAllAchieved")->setVisible(achievements.empty());
	scroll->as<commonScrollAniList>()->updateScrollAniData(cellsOf<AchievementItem>(
		child("itemAchievement"), achievements, [scroll](AchievementItem &row, const auto &, int) { row.setScroll(scroll); }));
}

} // namespace game
