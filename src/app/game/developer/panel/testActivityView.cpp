/*
 * Lists events that are running or about to start, and opens a box with the details of one.
 * Running events come from ActivityCenterCtrl, upcoming ones are worked out from the
 * activity_config table, and both become ActivityRow, so sorting, filtering and the detail box
 * treat them alike. The main screen's show() reads both drop-downs, takes the matching list,
 * narrows it by type and hands the rows to cells. A cell's button passes its row on to the detail
 * box, which asks the controller for the live event and uses the table if the event isn't running.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/developer/panel/cheatCommands.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/Fields.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/text/Label.h"
#include "server/ActivityEnum.h"
#include "server/Calendar.h"

#include <algorithm>

// The events that are on, or that come next, and all that the client knows of one.
namespace game::developer {

namespace {

// Both times are in seconds and on the server's clock, so they can be compared with now()
// directly.
struct ActivityRow {
	int activityID = 0, activityType = 0;
	int64_t beginTime = 0, endTime = 0;
	FIELDS(activityID, activityType, beginTime, endTime)
	static ActivityRow from(const Value &data) { return fromRecord<ActivityRow>(data); }
};

int64_t now()
{
	return ctrl<TimeCtrl>().getServerTime();
}
std::string nameOf(int activityID)
{
	std::string name = gActivityMapName(activityID);
	return name.empty() ? "未知活动" : name;
}
std::string lengthText(int64_t seconds)
{
	// Each remainder is split by the next smaller unit. 93784 seconds are 1 day with 7384 left,
	// then 2 hours with 184 left, then 3 minutes and 4 seconds: 01天02时03分04秒.
	constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
	return format("%02d天%02d时%02d分%02d秒", {seconds / day, seconds % day / hour, seconds % hour / minute, seconds % minute});
}
void showClock(const Ref<Label> &label)
{
	// The callback reads the clock anew at each call; a string built once here would stand still.
	label->as<LiveText>()->show([] { return Value("当前时间: " + dateText(now())); });
}
int typeOf(const Value &row)
{
	// The table names the type by the text of an enum member. A text that the enum lacks becomes
	// 0, and such a row shows only while no type filter is set.
	return membersOf<ActivityTypeEnum>().value(row["type"].text()).value_or(0);
}

std::vector<ActivityRow> openNow()
{
	std::vector<ActivityRow> rows;
	// An event without a first timestamp gets 0 as its beginning, which sorts it before real
	// dates.
	for (auto &[id, activity] : ctrl<ActivityCenterCtrl>().getActivityList())
		rows.push_back({id, activity.getActivityType(), activity.getTimestamp(1).value_or(0), activity.getEndTimestamp()});
	return rows;
}
std::vector<ActivityRow> openSoon() // within four weeks
{
	constexpr int64_t soon = 28 * 86400;
	std::vector<ActivityRow> rows;
	for (auto [id, row] : gConfig->getServerTable("activity_config").entries()) {
		auto run = server::runAt(row, now());
		// A run that has begun belongs to the other list, so the lookup is repeated from its end
		// to find the next run of a repeating event.
		if (run && run->begin <= now())
			run = server::runAt(row, run->end);
		// The beginning is tested again because the second lookup may have replaced the run. One
		// that starts exactly 28 days from now is still listed, one second later it isn't.
		if (run && run->begin > now() && run->begin <= now() + soon)
			rows.push_back({id.toInt(), typeOf(row), run->begin, run->end});
	}
	return rows;
}

// --- one event

class testActivityDetailView : public touchPanel {
public:
	using Args = ActivityRow;
	explicit testActivityDetailView(Node &layout) : touchPanel(layout)
	{
		showClock(child<Label>("labCurTime"));
		setLocalString(child<Label>("txtQuit"), i18nt(440008));
	}
	void onInit(const ActivityRow &row) { initData(row); }

	void initData(const ActivityRow &row)
	{
		log("testActivityDetailView:initData " + Json::encode(toRecord(row)));
		const std::string none(27, '-');
		Activity activity = ctrl<ActivityCenterCtrl>().getActivity(row.activityID);
		// Both halves are needed: the controller must know the event, and this run must have
		// begun, since the row may describe a future run.
		bool isOpen = activity && row.beginTime < now();
		const Value &cfg = gConfig->getServerTable("activity_config")[row.activityID];
		std::vector<int64_t> stages = activity.stageTimestamp;
		// Without a live event the stage times are the table's offsets added to the beginning of
		// this run. If the table has none, the beginning itself counts as the only stage.
		if (!isOpen) {
			stages.clear();
			for (const Value &offset : cfg["stage"].items())
				stages.push_back(row.beginTime + server::secondsOf(offset));
			if (stages.empty())
				stages.push_back(row.beginTime);
		}
		child<Label>("labActivityName")->setString(nameOf(row.activityID));
		std::vector<std::pair<std::string, std::string>> lines{
			{"活动ID:", std::to_string(row.activityID)},
			{"是否已开启:", isOpen ? "是" : "否"},
			{"开始时间:", dateText(row.beginTime, false)},
			{"结束时间:", dateText(row.endTime, false)},
			{"持续时间:", lengthText(row.endTime - row.beginTime)},
			{"阶段数量:", std::to_string(stages.size())},
			{"当前阶段:", std::to_string(isOpen ? activity.getStageCurrent() : 0)},
			{"是否循环:", cfg["cycle"] ? "是" : "否"},
			{"活动轮次:", isOpen ? std::to_string(activity.getRoundCurrent()) : none},
			{"活动类型:", std::to_string(isOpen ? activity.getActivityType() : typeOf(cfg))}};
		// With nine stages the count above says 9, but only the first seven get a line.
		for (size_t i = 0; i < std::min<size_t>(stages.size(), 7); i++)
			lines.emplace_back("阶段时间点" + std::to_string(i + 1) + ":", dateText(stages[i], false));
		Value parameter = isOpen ? activity.parameter : cfg["parameter"];
		lines.emplace_back("活动参数:", Json::encode(parameter ? parameter : Value::table()));
		lines.emplace_back("活动Data:", isOpen ? Json::encode(activity.data) : none);
		// The nth line of one label belongs to the nth line of the other, so both strings must
		// gain one line break per pair.
		std::string titles, values;
		for (auto &[title, value] : lines) {
			titles += title + "\n";
			values += value + "\n";
		}
		child<Label>("labTitles")->setString(titles);
		child<Label>("labValues")->setString(values);
	}
};

const Screen<testActivityDetailView> detail{"testActivityDetailView"};

// --- all of them

class activityRow : public View {
public:
	using Record = ActivityRow;
	explicit activityRow(Node &row) : View(row) {}
	void init(const ActivityRow &row, int)
	{
		child<Label>("labActivityName")->setString(nameOf(row.activityID));
		child<Label>("labActivityID")->setString(std::to_string(row.activityID));
		child<Label>("labBeginTime")->setString(dateText(row.beginTime, false));
		child<Label>("labEndTime")->setString(dateText(row.endTime, false));
		auto button = child<Button>("btnDetail");
		button->passDrags();
		// The handler keeps its own copy of the row, as the reference given to init needn't
		// outlive the call.
		button->setClickCallback([row] { gUIMgr->showBox<testActivityDetailView>(row); });
	}
};

class testActivityView : public touchPanel {
public:
	explicit testActivityView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
		showClock(child<Label>("labCurrentTime"));
		states_->initData({{"开启中", 1}, {"即将开启", 2}}, [this](const Value &) { show(); });
		states_->setChooseTag(1);
		std::vector<commonDropDownBox::Entry> all{{"所有类型", 0}};
		// The enum's number serves as both title and tag. Tag 0 is taken by the entry for all
		// types.
		for (auto &member : membersOf<ActivityTypeEnum>())
			all.push_back({std::to_string(member.value), member.value});
		types_->initData(std::move(all), [this](const Value &) { show(); });
		types_->setChooseTag(0);
		// This comes last because show() reads the tags of both boxes.
		show();
	}

private:
	void show()
	{
		bool isOpen = states_->getSelectTag() == 1;
		auto &kept = isOpen ? open_ : soon_; // as they were when the screen asked for the first time
		if (!kept) {
			kept = isOpen ? openNow() : openSoon();
			// Sorted once, when the list is first fetched. Events that begin together keep the
			// order in which they were found.
			std::stable_sort(kept->begin(), kept->end(), [](auto &a, auto &b) { return a.beginTime < b.beginTime; });
		}
		// The filter works on a copy, so another type chosen later still finds its rows in the
		// kept list.
		std::vector<ActivityRow> rows = *kept;
		if (int wanted = types_->getSelectTag().toInt())
			std::erase_if(rows, [wanted](const ActivityRow &row) { return row.activityType != wanted; });
		Value told = Value::list();
		for (const ActivityRow &row : rows)
			told.push(toRecord(row));
		log("testActivityView:updateViewData " + Json::encode(told));
		auto list = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
		list->updateScrollView(cellsOf<activityRow>(child("itemDetails"), std::move(rows)));
		list->_jumpIndexToTop();
	}

	ViewRef<commonDropDownBox> states_ = child("boxState")->as<commonDropDownBox>(),
							   types_ = child("boxType")->as<commonDropDownBox>();
	// An unset optional means not asked for yet. A list that was fetched and came out empty is
	// set, and isn't fetched again.
	std::optional<std::vector<ActivityRow>> open_, soon_;
};

const Screen<testActivityView> testActivityViewScreen{"testActivityView"};

} // namespace

} // namespace game::developer
