/*
 * Gives the themed months two boxes, each written once and registered under several screen names.
 * The announcement finds its month from the name it was opened under, through themeOf and rowOf,
 * and leads on to that month's main view. The box of presents takes its month from the arguments
 * or from the controller, builds a list of days out of the task controller's quests and hands it
 * to showPresentDays. It holds no quest state of its own: a tap sends a request, and later
 * messages make it read everything again.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/events/presentDays.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityTaskCtrl.h"
#include "app/game/months/months.h"
#include "engine/draw/Sprite.h"
#include "server/TaskEnum.h"

// The boxes of the themed months.
namespace game {

using namespace months;

namespace {

// Announces a month: who invites, and when it begins.
class MonthTipView : public touchPanel {
public:
	explicit MonthTipView(Node &layout) : touchPanel(layout)
	{
		ZadaDChangeTextToHtml(child<Label>("labTime"));
		child<Button>("btnLook")->setClickCallback([this] {
			closePanel();
			ctrl<ActivityMonthlyCtrl>().openMainView(themeOf(className()));
		});
	}
	void onInit(const Args &)
	{
		int activityID = themeOf(className());
		const Value row = rowOf(activityID);
		setLocalString(child<Label>("txtTitle"), i18nt(row["name"]));
		setLocalString(child<Label>("labStory"), i18nt(row["story"]));
		child<Sprite>("imgScene")->setSpriteFrame(row["scene"].toText(), false);
		child("nodeFigure")->addChild(gameUnitViewsUtils::createAvatarPalaceView(row["avatar"].toInt())->getNode());
		// The lambda keeps just the id and fetches the activity whenever it is called, so the text
		// follows a change of stage while the box is open.
		child<Label>("labTime")->as<LiveText>()->show(
			[activityID] { return stageTimeText(ctrl<ActivityMonthlyCtrl>().getActivity(activityID)); });
		// Opening alone counts as seen, whether or not the player goes on to the month.
		ctrl<ActivityMonthlyCtrl>().setTipSeen(activityID);
	}
};
constexpr const char *tipLayout = "MonthTipView";
// These names must stand in ActivityMonthlyDef::themes, or themeOf returns 0 and the box has no
// month to show.
const Screen<MonthTipView> vampireTip{"MonthlyVampireTipView", tipLayout}, werewolfTip{"MonthlyWerewolfTipView", tipLayout},
	witcherTip{"MonthlyWitcherTipView", tipLayout}, aliceTip{"MonthlyAliceTipView", tipLayout},
	maleficentTip{"MonthlyMaleficentTipView", tipLayout};

// The presents of the first seven days on which the player looks in. A tap takes what waits.
class MonthPresentsView : public touchPanel {
public:
	struct Args {
		int activityID = 0;
		static Args from(const Value &data) { return {data["activityID"].toInt()}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args)
	{
		// An id of 0 means that the opener named no month, so the current one is taken.
		activityID_ = args.activityID ? args.activityID : ctrl<ActivityMonthlyCtrl>().getCurActivityID();
		refresh();
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_ACTIVITY_MONTHLY_TASK_SYNC", "MESSAGE_ACTIVITY_MONTHLY_TASK_UPDATE",
									"MESSAGE_ACTIVITY_MONTHLY_TASK_REWARD", "MESSAGE_ACTIVITY_MONTHLY_SYNC"})
			listen(changed, [this] { refresh(); });
	}
	void onRestore() override { refresh(); }
	void refresh()
	{
		// This also runs on messages and after a reconnection, so a box left open past the end of
		// the month closes at the next of them.
		if (!isRunning(activityID_))
			return closePanel();
		std::vector<PresentDay> days;
		for (const auto &quest : ctrl<ActivityTaskCtrl>().getTaskActivityData(activityID_))
			if (Value row = activityMonthlyRead::getMonthTaskInfo(quest.questID); row["label"] == presents) {
				// A day shows one thing, the first of its reward. An empty reward gives a blank
				// ItemInfo, since front() of an empty vector is undefined.
				auto things = resItemFactory::thingsOf(row["reward"]);
				// A quest that is neither COMPLETE nor REWARDED leaves both flags false: its day
				// is still to come. The quest's id is copied into the lambda because the loop
				// variable is gone by the time of the tap.
				days.push_back({.thing = things.empty() ? ItemInfo() : things.front(),
								.waits = quest.state == QuestStateEnum::COMPLETE,
								.isTaken = quest.state == QuestStateEnum::REWARDED,
								.take = [this, questID = quest.questID] {
									ctrl<ActivityTaskCtrl>().requestGetActivityTaskReward(activityID_, questID);
								}});
			}
		showPresentDays(*this, days);
	}
	int activityID_ = 0;
};
const Screen<MonthPresentsView> sevenDays{"ActivitySevendaysView", "MonthPresentsView"},
	huntersDays{"MonthlyWitcherSevendaysView", "MonthPresentsView"};

} // namespace

} // namespace game
