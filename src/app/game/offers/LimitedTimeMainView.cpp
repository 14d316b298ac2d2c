#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CommonDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityLimitedTimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

namespace {

Activity eventOf(int activityID)
{
	return ctrl<ActivityLimitedTimeCtrl>().getActivity(activityID);
}

// One of the event's tasks. When all is over its buttons only say so.
class LimitedTimeMainItem : public TaskRow {
public:
	struct Record {
		int activityID = 0;
		ActivityLimitedTimeCtrl::Task task;
	};
	explicit LimitedTimeMainItem(Node &row) : TaskRow(row) { btnReceive->setSoundName("sound_common_receive"); }
	void init(const Record &record, int)
	{
		record_ = record;
		Value row = activityLimitedTimeRead::getEventCfg(record.task.questID);
		int64_t aim = taskRead::getAim(row["taskID"].toInt());
		show({.title = i18nt(row["describe"], {{"num", aim}}),
			  .reward = row["reward"],
			  .progress = record.task.progress,
			  .aim = aim,
			  .state = record.task.state,
			  .jumpID = row["jumpID"].toInt(),
			  .unSort = true});
		child<Label>("numProgressTask")
			->setString(groupThousands(record.task.progress) + "/" + ZadaDConvertNumberWithIndentation(double(aim)));
	}
	int getQuestID() const { return record_.task.questID; }

private:
	bool isOver()
	{
		if (!eventOf(record_.activityID).isEnd())
			return false;
		showCommonMsgTip(
			*this,
			{.msg = i18nt("offers_over"), .title = i18nt(160000), .tipType = CommonDef::CommonTipType::Ok, .showBtnMask = true});
		return true;
	}
	void onReceive() override
	{
		if (isOver())
			resetBtnReceive();
		else
			ctrl<ActivityLimitedTimeCtrl>().reqGetReward(record_.activityID, record_.task.questID);
	}
	void onGo(int jumpID) override
	{
		if (isOver())
			return;
		if (eventOf(record_.activityID).isOpen(ActivityLimitedTimeCtrl::NOTICE))
			ZadaDShowMsgTip(i18nt("tasks_not_begun"));
		if (eventOf(record_.activityID).isOpen(ActivityLimitedTimeCtrl::SETTLE))
			showCommonMsgTip(*this, {.msg = i18nt(729509), .callBack = [jumpID] { ctrl<SystemJumpCtrl>().JumpTo(jumpID); }});
		else
			ctrl<SystemJumpCtrl>().JumpTo(jumpID);
	}
	Record record_;
};

// Those that can be claimed, then those that run, then the claimed ones.
std::vector<LimitedTimeMainItem::Record> sortedTasks(int activityID)
{
	std::vector<LimitedTimeMainItem::Record> tasks;
	for (const auto &task : ctrl<ActivityLimitedTimeCtrl>().getAllTaskData(activityID))
		tasks.push_back({activityID, task});
	auto place = [](const LimitedTimeMainItem::Record &one) {
		int state = one.task.state;
		return std::pair(state == QuestStateEnum::REWARDED ? 1 : -state, one.task.questID);
	};
	std::sort(tasks.begin(), tasks.end(), [&](auto &one, auto &other) { return place(one) < place(other); });
	return tasks;
}

} // namespace

// The tasks of the week, the time that is left for them, and a way to what is sold beside them.
class LimitedTimeMainView : public topBarPanel {
public:
	struct Args {
		int activityID = 0; // 0: the one that is on
		static Args from(const Value &data) { return {data["activityID"].toInt()}; }
	};
	explicit LimitedTimeMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100651));
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT, ResourceIDEnum::CRYSTAL});
		ZadaDChangeTextToHtml(child<Label>("labTime"));
		child<Button>("btnGift")->setClickCallback([] {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PREFERENTIAL_PACKAGE);
			gSDKMgr->logEvent(ZVKLogEventEnum::Pay::LimitedTimeGiftClick);
		});
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_eventgift_big", .addToObj = child("nodeGiftAni"), .loop = true});
	}
	void onInit(const Args &args)
	{
		activityID_ = args.activityID ? args.activityID : ctrl<ActivityLimitedTimeCtrl>().getFirstActivityID();
		ctrl<ActivityLimitedTimeCtrl>().setCheckRedPoint(activityID_);
		child<Label>("labTime")->as<LiveText>()->show([this] {
			child("iconTime")->setVisible(!eventOf(activityID_).isEnd());
			return stageTimeText(eventOf(activityID_));
		});
		updateView();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_LIMITED_DATA_UPDATE", [this] { updateView(); });
		listen("MESSAGE_TRADE_PACKAGE_UPDATE", [this] { updateGift(); });
		listen("MESSAGE_LIMITED_COMPLETE_ANI", [this](const Value &message) {
			auto list = child<ScrollView>("scrollViewTask")->as<commonScrollAniList>();
			for (const Ref<Node> &cell : list->list().getChildrenByUse())
				if (cell->as<LimitedTimeMainItem>()->getQuestID() == message["questID"].toInt())
					return list->removeItem(*cell, [this] { updateView(); });
			updateView();
		});
	}
	void onRestore() override { updateView(); }

	void updateView()
	{
		Value card = activityCenterRead::getCfgByID(activityID_);
		place("imgName", activityLimitedTimeRead::getTitlePos(activityID_));
		place("nodeTime", activityLimitedTimeRead::getTimePos(activityID_));
		child<Sprite>("imgActivity")->setSpriteFrame(resourceRead::getSceneRes(card["PicID"].toWhole()), false);
		child("imgName")->setVisible(bool(card["imgTitle"]));
		if (card["imgTitle"])
			setLocalSpriteFrame(child<Sprite>("imgName"), i18nt(card["imgTitle"]), false);
		child<Label>("labTime")->as<LiveText>()->refresh();
		updateGift();

		auto tasks = sortedTasks(activityID_);
		auto scroll = child<ScrollView>("scrollViewTask");
		scroll->setVisible(!tasks.empty());
		child("nodeNoTask")->setVisible(tasks.empty());
		if (!tasks.empty())
			scroll->as<commonScrollAniList>()->updateScrollAniData(
				cellsOf<LimitedTimeMainItem>(child("itemTask"), tasks,
											 [scroll](LimitedTimeMainItem &row, const auto &, int) { row.setScroll(scroll); }),
				{.interval = 5, .padding = 15});
	}
	void place(const char *name, const Value &at)
	{
		if (at)
			child(name)->setPosition(at["x"].toReal(), at["y"].toReal());
	}
	void updateGift()
	{
		const Value gifts = activityLimitedTimeRead::getActivityGiftID(activityID_);
		bool isOffered = false, isMarketOpen = ctrl<SystemJumpCtrl>().isUnlock(JumpDef::JumpID::PREFERENTIAL_PACKAGE);
		for (const Value &giftID : gifts.items())
			isOffered = isOffered || !ctrl<DiamondCtrl>().isGiftBuyFull(giftID.toWhole());
		child("btnGift")->setVisible(isOffered && isMarketOpen && !eventOf(activityID_).isEnd());
		if (Value name = activityLimitedTimeRead::getActivityGiftName(activityID_))
			setLocalString(child<Label>("labGiftName"), i18nt(name));
	}

	int activityID_ = 0;
};

const Screen<LimitedTimeMainView> limitedTimeMainViewScreen{"LimitedTimeMainView"};

} // namespace game
