/*
 * Keeps one achievement per type as the server reports it, sorted for display, and answers
 * questions by joining that entry with its configuration row. A sync replaces the whole list,
 * while updates and claim answers go through change(), which replaces only a known entry. Progress
 * tips are worked out against the kept entry, so they must come before it is overwritten; tips
 * that come too early are queued until the task system opens.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/AchievementCtrl.h"

#include "app/common/read/taskRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/TargetTipDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

const Controller<AchievementCtrl> achievementCtrlEntry{"AchievementCtrl", Stage::EARLY};

namespace {

// Claimable ones lead, those that are over trail.
bool sortRule(const AchievementCtrl::Achievement &a, const AchievementCtrl::Achievement &b)
{
	auto place = [](const AchievementCtrl::Achievement &one) {
		int byState = one.state == QuestStateEnum::COMPLETE ? 0 : one.state == QuestStateEnum::PROGRESS ? 1 : 2;
		// The parts are compared from left to right, with isTop negated so that the larger value
		// leads. An entry in progress with isTop 1 and sortNum 9 gives (-1, 1, 9) and stands
		// before a claimable one with (0, 0, 2): the state decides only among equal isTop.
		return std::tuple(-one.isTop, byState, one.sortNum);
	};
	return place(a) < place(b);
}

void setOrder(AchievementCtrl::Achievement &one)
{
	Value order = achievementRead::get(one.curAchievementID)["Sort"];
	one.isTop = order.at(1).toInt();
	one.sortNum = order.at(2).toInt();
}

} // namespace

// --- asking

std::vector<AchievementCtrl::Achievement> AchievementCtrl::getProgressList() const
{
	std::vector<Achievement> shown;
	for (const Achievement &one : achievementList) {
		// A nonzero achievementShow is the id of another achievement, which must be complete or
		// rewarded before this one is listed. Zero sets no such condition.
		int first = achievementRead::get(one.curAchievementID)["achievementShow"].toInt();
		bool isSeen = !first || std::any_of(achievementList.begin(), achievementList.end(), [&](const Achievement &other) {
			return other.curAchievementID == first && other.state >= QuestStateEnum::COMPLETE;
		});
		if (one.state != QuestStateEnum::REWARDED && isSeen)
			shown.push_back(one);
	}
	return shown;
}

std::optional<AchievementCtrl::Achievement> AchievementCtrl::get(int type) const
{
	auto found =
		std::find_if(achievementList.begin(), achievementList.end(), [type](auto &one) { return one.achievementType == type; });
	return found == achievementList.end() ? std::nullopt : std::optional(*found);
}
AchievementCtrl::Achievement *AchievementCtrl::find(int type)
{
	auto found =
		std::find_if(achievementList.begin(), achievementList.end(), [type](auto &one) { return one.achievementType == type; });
	return found == achievementList.end() ? nullptr : &*found;
}

int64_t AchievementCtrl::getCurProgress(int type) const
{
	return get(type).value_or(Achievement()).progress;
}
int AchievementCtrl::getAchievementID(int type) const
{
	// An unknown type falls back to a default Achievement, so the id is 0. The getters below test
	// the row before they read it, and answer with 0, an empty text or an empty list when there is
	// none.
	return get(type).value_or(Achievement()).curAchievementID;
}
Value AchievementCtrl::getAchievement(int type) const
{
	return achievementRead::get(getAchievementID(type));
}
int64_t AchievementCtrl::getCompleteValue(int type) const
{
	Value row = getAchievement(type);
	return row ? taskRead::getAim(row["taskID"].toInt()) : 0;
}
Value AchievementCtrl::getDesc(int type) const
{
	Value row = getAchievement(type);
	return row ? taskRead::getDesc(row["taskID"].toInt()) : Value("");
}
Value AchievementCtrl::getReward(int type) const
{
	Value row = getAchievement(type);
	return row ? row["reward"] : Value::list();
}
bool AchievementCtrl::isComplete(int type) const
{
	return get(type).value_or(Achievement()).state == QuestStateEnum::COMPLETE;
}
std::optional<AchievementCtrl::Achievement> AchievementCtrl::hasComplete() const
{
	// The list is kept sorted, so the first match is also the one shown highest.
	for (const Achievement &one : achievementList)
		if (one.state == QuestStateEnum::COMPLETE)
			return one;
	return std::nullopt;
}
int AchievementCtrl::getCompleteCount() const
{
	return int(std::count_if(achievementList.begin(), achievementList.end(),
							 [](auto &one) { return one.state == QuestStateEnum::COMPLETE; }));
}

// --- what the server tells

void AchievementCtrl::onMessageRegister()
{
	push("achievementDataSync",
		 [this](const Value &content) { sync(fromRecord<std::vector<Achievement>>(content["achievementData"])); });
	push("achievementDataUpdate", [this](const Value &content) {
		auto told = fromRecord<Achievement>(content["achievementData"]);
		// This must run before change(): it takes the old progress from the list, and afterwards
		// both values would be equal and no tip would appear.
		showTaskTip(told);
		if (!change(told))
			return;
		sort();
		// The entry is looked up again by its type, because sort() may have moved it, and what is
		// sent is the kept one.
		send("MESSAGE_TASK_ACHIEVEMENT_UPDATE", {{"achievementData", toRecord(*get(told.achievementType))}});
	});
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) {
		// The queue is emptied before its tips run, so a waiting tip is shown once even if the
		// message comes again.
		if (message["systemID"] == SystemDef::SystemID::TASK)
			for (const auto &show : std::exchange(taskTipUnlockTemp, {}))
				show();
	});
}

void AchievementCtrl::sync(std::vector<Achievement> all)
{
	// Entries without a row are dropped first, since their order and texts are read from it.
	std::erase_if(all, [](const Achievement &one) { return !achievementRead::get(one.curAchievementID); });
	achievementList = std::move(all);
	for (Achievement &one : achievementList)
		setOrder(one);
	sort();
	send("MESSAGE_TASK_ACHIEVEMENT_SYNC", {{"onlyTask", true}});
}

bool AchievementCtrl::change(const Achievement &told)
{
	Achievement *known = find(told.achievementType);
	// Nothing is added here: a type that isn't in the list can only come with a sync.
	if (!known || !achievementRead::get(told.curAchievementID))
		return false;
	*known = told;
	// The assignment has also overwritten isTop and sortNum, which aren't among the record's
	// fields. They are read again, from the row of an id that may have changed.
	setOrder(*known);
	return true;
}

void AchievementCtrl::sort()
{
	std::stable_sort(achievementList.begin(), achievementList.end(), sortRule);
}

void AchievementCtrl::showTaskTip(const Achievement &told)
{
	const Achievement *known = find(told.achievementType);
	Value row = achievementRead::get(told.curAchievementID);
	if (!row || !known || told.state > QuestStateEnum::COMPLETE || told.progress == known->progress) // a login tells all
		return;
	bool isComplete = told.state == QuestStateEnum::COMPLETE;
	// A complete achievement counts as having reached its aim, whatever progress was told. With an
	// aim of 10 and 7 known, completion shows 10 of 10 with 3 added.
	int64_t aim = taskRead::getAim(row["taskID"].toInt()), progress = isComplete ? aim : told.progress;
	TaskProgress tip{.isComplete = isComplete,
					 .curProgress = progress,
					 .addProgress = progress - known->progress,
					 .allProgress = aim,
					 .what = taskRead::getDesc(row["taskID"].toInt())};
	// The tip is captured by value, so one that waits still shows the step it was made for, even
	// if the list has moved on.
	auto show = [id = told.curAchievementID, tip] { ZadaDShowTaskTip(gTargetTipDef::TaskType::Achievement, id, tip); };
	if (ctrl<SystemUnlockCtrl>().isShow(SystemDef::SystemID::TASK))
		show();
	else
		taskTipUnlockTemp.push_back(show);
}

// --- claims

void AchievementCtrl::reqGetAchievementReward(int achievementID)
{
	auto failed = [achievementID] { send("MESSAGE_TASK_ACHIEVEMENT_RECEIVE_FAIL", {{"achievementID", achievementID}}); };
	requestAlone(
		"reqGetAchievementReward", Value::table({{"achievementID", achievementID}}),
		[this, achievementID, failed](const Value &content) {
			auto now = fromRecord<Achievement>(content["achievementData"]);
			// An answer that fits no known entry is reported like a failed request, so whoever
			// waits for the claim hears of it either way.
			if (!change(now))
				return failed();
			// The reward comes from the row of the claimed id, since the entry may already hold
			// the next achievement of its chain.
			Value row = achievementRead::get(achievementID);
			if (row["rewardTipsType"] == 1)
				gameUtil::commonShowReward({.rewards = row["reward"]});
			else
				ZadaDShowCustomMsgTip(resItemFactory::thingsOf(row["reward"]));
			send("MESSAGE_TASK_ACHIEVEMENT_RECEIVE", {{"achievementData", toRecord(now)}});
			sort();
		},
		[failed](int) { failed(); }); // also when the link is lost
}

void AchievementCtrl::reqAchievementProgress()
{
	request("reqAchievementProgress", Value::table());
}

void AchievementCtrl::resetData(bool)
{
	// Tips left in the queue would otherwise appear in the next session, once its tasks open.
	taskTipUnlockTemp.clear();
}

} // namespace game
