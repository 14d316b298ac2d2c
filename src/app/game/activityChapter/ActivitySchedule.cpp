#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/events/weekPlan.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Codes.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

namespace {

struct Day {
	int weekIndex = 0; // Monday 1 to Sunday 7
	std::string monthTxt;
	bool isNow = false;
	std::vector<Value> activities; // {iconId, tipId}
};

constexpr int64_t secondsOfDay = 86400;

// Whether something of the plan is there on a weekday, which begins at that time.
bool isOn(const Value &row, int weekday, int64_t begin)
{
	for (const Value &one : row["days"].items())
		if (one == weekday)
			return true;
	constexpr int open = 2;
	Activity event = ctrl<ActivityCenterCtrl>().getActivity(row["event"].toInt());
	auto from = event.getTimestamp(open);
	return from && *from < begin + secondsOfDay && event.getTimestamp(open + 1).value_or(event.endTimestamp) > begin;
}

// This week's Monday to Sunday, with what comes again every week.
std::vector<Day> thisWeek()
{
	int64_t now = ctrl<TimeCtrl>().getServerTime();
	int today = weekdayOf(now);
	std::vector<Day> week;
	for (int i = 1; i <= 7; i++) {
		constexpr bool isUtc = true; // as the server's weekdays are
		std::string date = engine::formatDate(i18n("day_and_month"), now + (i - today) * secondsOfDay, isUtc);
		Day &day = week.emplace_back(Day{i, date, i == today, {}});
		for (auto [id, row] : gConfig->getServerTable("activity_time_circulation").entries())
			if (isOn(row, i, now - now % secondsOfDay + (i - today) * secondsOfDay))
				day.activities.push_back(row);
	}
	return week;
}

class activityScheduleItem : public View {
public:
	using Record = Day;
	using View::View;
	void init(const Day &day, int)
	{
		constexpr int monday = 450131;
		child("currentDay")->setVisible(day.isNow);
		child<Label>("txtDay")->setString(day.monthTxt);
		setLocalString(child<Label>("txtWeek"), i18nt(monday + day.weekIndex - 1));
		Ref<Node> row = child("nodeActivity");
		row->removeAllChildren();
		for (const Value &activity : day.activities) {
			Ref<Node> cell = loadLayout("scheduleActivity");
			auto icon = childOf<Sprite>(*cell, "iconActivity");
			icon->setSpriteFrame(resourceRead::getIcon(activity["iconId"].toWhole()), false);
			row->addChild(cell);
			UIUtil::createSpriteResourceTip(icon, {}, {.desc = activity["tipId"]});
		}
		auto scroll = child<ScrollView>("activityScrollView");
		scroll->setInnerContainerSize(row->getContentSize());
		scroll->setTouchEnabled(row->getContentSize().width > scroll->getContentSize().width);
	}
};

// What is on in this week, day by day; an icon tells what it is.
class ActivitySchedule : public touchPanel {
public:
	explicit ActivitySchedule(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		fill();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_MAINSCEN_NEWDAY", [this] { fill(); });
	}
	void onRestore() override { fill(); }
	void fill()
	{
		child<ScrollView>("sectionScrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<activityScheduleItem>(child("commonNode"), thisWeek()),
							   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
	}
};

const Screen<ActivitySchedule> activityScheduleScreen{"ActivitySchedule"};

// What one of them is, for whoever knows its row alone.
class ActivityScheduleDetail : public touchPanel {
public:
	struct Args {
		int64_t weekId = 0;
		static Args from(const Value &data) { return {data["weekId"].toWhole()}; }
	};
	explicit ActivityScheduleDetail(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args)
	{
		const Value &row = gConfig->getServerConfig("activity_time_circulation", args.weekId, true);
		setLocalString(child<Label>("txtItemDesc"), i18nt(row["tipId"]));
	}
};
const Screen<ActivityScheduleDetail> detail{"ActivityScheduleDetail"};

} // namespace

} // namespace game
