#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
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
		child<Label>("labTime")->as<LiveText>()->show(
			[activityID] { return stageTimeText(ctrl<ActivityMonthlyCtrl>().getActivity(activityID)); });
		ctrl<ActivityMonthlyCtrl>().setTipSeen(activityID);
	}
};
constexpr const char *tipLayout = "MonthTipView";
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
		if (!isRunning(activityID_))
			return closePanel();
		int day = 0;
		for (const auto &quest : ctrl<ActivityTaskCtrl>().getTaskActivityData(activityID_))
			if (Value row = activityMonthlyRead::getMonthTaskInfo(quest.questID); row["label"] == presents)
				if (Ref<Node> cell = node.find("day" + std::to_string(++day)))
					show(*cell, day, quest, row);
		child("nodeMain")->setContentSize(600, 148 + 164 * ((day + 2) / 3)); // three in a row
		for (int place = 1; Ref<Node> cell = node.find("day" + std::to_string(place)); place++)
			cell->setVisible(place <= day); // who comes late finds fewer
	}
	void show(Node &cell, int day, const ActivityTaskCtrl::Quest &quest, const Value &row)
	{
		bool waits = quest.state == QuestStateEnum::COMPLETE;
		setLocalString(cell.find<Label>("labDay"), i18nt("month_day", {{"day", day}}));
		auto things = resItemFactory::thingsOf(row["reward"]);
		auto item = cell.find("CommonItemView")->as<CommonItemView>();
		item->init(things.empty() ? ItemInfo() : things.front());
		resItemFactory::markItem(Ref<Node>(&item->node), waits                                     ? resItemFactory::Mark::glows
														 : quest.state == QuestStateEnum::REWARDED ? resItemFactory::Mark::taken
																								   : resItemFactory::Mark::none);
		auto btnTake = cell.find<Button>("btnTake");
		btnTake->setVisible(waits);
		btnTake->setTouchEnabled(true);
		btnTake->setClickCallback([this, btnTake, questID = quest.questID] {
			btnTake->setTouchEnabled(false);
			node.after(patience, [btnTake] { btnTake->setTouchEnabled(true); });
			ctrl<ActivityTaskCtrl>().requestGetActivityTaskReward(activityID_, questID);
		});
	}
	int activityID_ = 0;
};
const Screen<MonthPresentsView> sevenDays{"ActivitySevendaysView", "MonthPresentsView"},
	huntersDays{"MonthlyWitcherSevendaysView", "MonthPresentsView"};

} // namespace

} // namespace game
