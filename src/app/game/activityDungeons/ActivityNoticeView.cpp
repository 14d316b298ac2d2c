#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/events/weekPlan.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>
#include <array>
#include <set>

namespace game {

constexpr int64_t secondsOfDay = 86400;

int weekdayOf(int64_t time)
{
	return int((time / secondsOfDay + 3) % 7) + 1; // the first day of all was a Thursday
}

// The harder one that he has come to; else the first.
static int chapterOfSchedule(const std::vector<int> &chain)
{
	for (int chapterID : std::vector<int>(chain.rbegin(), chain.rend()))
		if (ctrl<ActivityChapterCtrl>().getHasChapterData(chapterID))
			return chapterID;
	return chain.front();
}

WeekPlan makeWeekPlan(int today)
{
	constexpr int firstSchedule = 100, lastSchedule = 112, weekendSchedule = 14, saturday = 6;
	auto &events = ctrl<ActivityChapterCtrl>();
	WeekPlan plan;
	std::set<int> seen; // who has won a chapter already finds the next one later in the week
	for (int schedule = firstSchedule; schedule <= lastSchedule; schedule++) {
		auto chain = activityChapterRead::getChapterIDsByScheduleID(schedule);
		if (chain.empty())
			continue;
		int weekday = activityConfigRead::getScheduleParam(schedule) + 1;
		auto &column = activityConfigRead::getScheduleTime(schedule) == "8:00:00" ? plan.morning : plan.afternoon;
		int chapterID = column[weekday] = chapterOfSchedule(chain);
		auto dungeon = events.getActivityChapterData(activityConfigRead::getScheduleActivityID(schedule));
		if (weekday > today && dungeon && dungeon->stageCurrent >= gActivityChapterStage::OPEN) // last Sunday's, still open
			seen.insert(chapterID);
	}
	for (int weekday = 1; weekday <= 7; weekday++)
		for (auto *column : {&plan.morning, &plan.afternoon}) {
			auto place = column->find(weekday);
			if (place == column->end() || seen.insert(place->second).second || weekday <= today)
				continue;
			int next = activityChapterRead::getNextChapterID(place->second);
			if (next > 0 && events.isFinishChapter(place->second))
				place->second = next;
		}
	if (auto card = events.getActivityChapterData(activityConfigRead::getScheduleActivityID(weekendSchedule)))
		plan.morning[saturday] = card->chapterID;
	return plan;
}

namespace {

struct Day {
	int weekday = 0, morning = 0, afternoon = 0; // chapters; 0: none
};

class DayRow : public View {
public:
	using View::View;
	void show(const Day &day)
	{
		constexpr int monday = 781108;
		setLocalString(child<Label>("labDate"), i18nt(monday + day.weekday - 1));
		showChapter("iconAm", "labAmDesc", day.morning);
		showChapter("iconPm", "labPmDesc", day.afternoon);
		appear(*child("nodeDetail"), day.weekday, {});
	}
	static void appear(Node &node, int position, std::function<void()> then)
	{
		node.setCascadeOpacityEnabledEx(true);
		node.setOpacity(0);
		node.run(sequence({delay((position - 1) * 0.03 + 0.2), fadeIn(0.3), call([then] {
							   if (then)
								   then();
						   })}));
	}

private:
	void showChapter(const char *icon, const char *name, int chapterID)
	{
		child(icon)->setVisible(chapterID != 0);
		child(name)->setVisible(chapterID != 0);
		if (!chapterID)
			return;
		setLocalString(child<Label>(name), activityChapterRead::getTitle(chapterID));
		child<Sprite>(icon)->setSpriteFrame(resourceRead::getIcon(activityChapterRead::getCfg(chapterID)["icon"].toWhole()),
											false);
	}
};

// The dungeons of the week: which open at 8 and which at 14 o'clock, day by day.
class ActivityNoticeView : public touchPanel {
public:
	explicit ActivityNoticeView(Node &layout) : touchPanel(layout)
	{
		int today = weekdayOf(ctrl<TimeCtrl>().getServerTime());
		WeekPlan plan = makeWeekPlan(today);
		Ref<Node> model = child("nodeDay"), rows = child("layoutDetails");
		model->setVisible(false);
		double height = model->getContentSize().height;
		auto at = [&](int weekday) { return rows->getContentSize().height - (weekday - 0.5) * height; };
		for (int weekday = 1; weekday <= 7; weekday++) {
			Ref<Node> row = model->clone();
			row->setVisible(true);
			row->setPosition(rows->getContentSize().width / 2, at(weekday));
			rows->addChild(row);
			auto chapterIn = [&](const std::map<int, int> &column) { return column.contains(weekday) ? column.at(weekday) : 0; };
			row->as<DayRow>()->show({weekday, chapterIn(plan.morning), chapterIn(plan.afternoon)});
		}
		Ref<Node> choose = child("nodeChoose");
		choose->setPositionY(rows->getPositionY() - rows->getContentSize().height * rows->getAnchorPoint().y + at(today));
		DayRow::appear(*choose, today, [this] {
			ZadaDPlayCreatorAnim(
				*this, {.layout = "effect_system_preview_flash", .addToObj = child("nodeChooseAni"), .isAutoRemove = true});
		});
		child<Button>("btnSchedule")->setClickCallback([] { gUIMgr->showBox("ActivitySchedule"); });
		child("labTime")->as<LiveText>()->show([] {
			int64_t minutes = ctrl<TimeCtrl>().getServerTime() % secondsOfDay / 60;
			auto two = [](int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
			return i18nt(781107, {{"time", two(minutes / 60) + ":" + two(minutes % 60) + " UTC"}});
		});
	}
};

const Screen<ActivityNoticeView> activityNoticeViewScreen{"ActivityNoticeView"};

} // namespace

} // namespace game
