/*
 * Shows the invitation tasks, the number of lottery draws and the buttons to the invitation boxes,
 * and defines the two hints that count what waits there. InvitationCtrl owns the data; messages
 * tell the view which part to bring up to date. A full sync rebuilds everything, while changes to
 * single tasks go straight to the row concerned, found by rowOf(). A row not in use then catches
 * up in its init(), which asks InvitationCtrl for the present task.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/rows.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/invitationRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/InvitationCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

namespace {

constexpr int waits = 13702; // the city's dot: draws, and tasks' rewards

// The count is the number of draws, so the dot goes out when the last one is used.
const Hint lottery{gHintType::INVITATION_LOTTERY,
				   [](const Value &) { return ctrl<InvitationCtrl>().getLotteryTimes(); },
				   {"MESSAGE_INVITATION_DATA_SYNC", "MESSAGE_INVITATION_LOTTERY_UPDATE"}};
// Adds both kinds: 2 rewards and 3 draws count as 5. It therefore listens for changes to tasks as
// well as to draws.
const Hint rewards{waits,
				   [](const Value &) { return ctrl<InvitationCtrl>().getRewardNum() + ctrl<InvitationCtrl>().getLotteryTimes(); },
				   {"MESSAGE_INVITATION_DATA_SYNC", "MESSAGE_INVITATION_TASK_UPDATE", "MESSAGE_INVITATION_TASK_RECEIVE",
					"MESSAGE_INVITATION_LOTTERY_UPDATE"}};

// What invited lords shall do, how many have, and what that brings. Each row shows the present task of its group.
class InvitationMainItem : public View {
public:
	using Record = InvitationCtrl::Task;
	explicit InvitationMainItem(Node &row) : View(row)
	{
		child<Button>("btnReceive")->as<EachTapCounts>();
		// Asks for the ID at the tap, because receiveUpdate() can put another task into the same
		// row.
		child<Button>("btnReceive")->setClickCallback([this] { ctrl<InvitationCtrl>().reqTaskRewrd(getTaskID()); });
		child<Button>("btnNoComplete")->setClickCallback([] { ZadaDShowMsgTip(i18nt(480128)); });
	}
	void setScroll(const Ref<ScrollView> &list)
	{
		scroll_ = list;
		for (const char *name : {"btnReceive", "btnNoComplete"}) {
			// Lets a drag that begins on a button move the list too.
			child<Button>(name)->setSwallowTouches(false);
			child<Button>(name)->setCheckScroll(list);
		}
	}
	void init(const Record &task, int)
	{
		group_ = invitationRead::getGroupID(task.questID);
		// The list keeps the records it was built with, while receiveUpdate() and updateState()
		// change only the row on screen. So a row that is filled again looks for its group's task
		// instead of trusting the record.
		for (const Record &now : ctrl<InvitationCtrl>().getTaskData()) // it has gone on since the list was made
			if (invitationRead::getGroupID(now.questID) == group_)
				return initData(now);
		initData(task);
	}
	// Needs group_ to be set already, since fill() reads it. receiveUpdate() can come here
	// directly because the next task belongs to the same group.
	void initData(const Record &task)
	{
		updateState(task);
		fill(task);
	}
	// Renews only progress and buttons; texts and reward icons stay, as they depend on the task
	// and not on how far it has come.
	void updateState(const Record &task)
	{
		task_ = task;
		// A missing target counts as 1, so that the division below has something to divide by.
		int64_t target = invitationRead::getTaskCfg(task.questID)["target"].toWhole(1);
		// 30 of 40 gives 75; from 100 on the bar takes its other texture.
		double percent = 100.0 * double(task.progress) / double(target);
		child<Label>("numTask")->setString(groupThousands(task.progress) + "/" + groupThousands(target));
		child<ProgressBar>("progressBarTask")->setPercent(percent);
		child<ProgressBar>("progressBarTask")
			->loadTexture(percent >= 100 ? "progressbar_line_public_02.png" : "progressbar_line_public_03.png");
		child("btnReceive")->setVisible(task.state == QuestStateEnum::COMPLETE);
		child("btnNoComplete")->setVisible(task.state == QuestStateEnum::PROGRESS);
		child("imgComplete")->setVisible(task.state == QuestStateEnum::REWARDED);
	}
	void receiveUpdate(const Record &next) // the old task leaves to the right, the next one comes from the left
	{
		constexpr double seconds = 0.4, gap = 30;
		double width = node.getContentSize().width;
		auto content = child("nodeAchievement");
		// The copy must be made before initData() below, while the content still shows the old
		// task.
		auto leaving = content->clone();
		node.addChild(leaving);
		leaving->setCascadeOpacityEnabledEx(true);
		leaving->setOpacity(255);
		// The place of rest is worked out from the row's width, not read from the content, which
		// may be in the middle of a move.
		Point home{width / 2, content->getPositionY()};
		leaving->setPosition(home.x, home.y); // it may have been on its way itself
		// In a row 600 wide the copy goes from 300 to 930 and the new content from -330 to 300:
		// both travel 630, so the gap between them stays 30. The copy removes itself at the end.
		leaving->run(sequence({together({moveTo(seconds, {1.5 * width + gap, home.y}), fadeOut(seconds)}), removeSelf()}));
		content->setCascadeOpacityEnabledEx(true);
		content->setPosition(-width / 2 - gap, home.y);
		content->setOpacity(0);
		content->run(together({moveTo(seconds, home), fadeIn(seconds)}));
		initData(next);
	}
	int getGroup() const { return group_; }
	int getTaskID() const { return task_.questID; }

private:
	void fill(const Record &task) const
	{
		Value cfg = invitationRead::getTaskCfg(task.questID);
		// The present task counts as done unless it is still in progress: an index of 3 gives 2
		// while it runs and 3 once it is complete or rewarded.
		int done = invitationRead::getTaskIndex(group_, task.questID) - int(task.state == QuestStateEnum::PROGRESS);
		Value aim = taskRead::get(invitationRead::getTaskTypeCfg(group_)["taskConfigID"].toInt())["aimParam"];
		setLocalString(child<Label>("txtAchievementTask"), i18nt(164000, {{"num1", cfg["target"]},
																		  {"num2", aim.toWhole()},
																		  {"num3", done},
																		  {"num4", invitationRead::getMaxTaskNum(group_)}}));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(cfg["reward"]),
											  .parent = child("rewardItemLayout"),
											  .scale = 0.6,
											  .scrollView = scroll_});
	}
	Record task_;
	int group_ = 0;
	Ref<ScrollView> scroll_;
};

} // namespace

// What inviting others brings: tasks that count how they do, draws of a lottery; and the ways to one's own code and to a
// friend's.
class InvitationMainView : public topBarPanel {
public:
	explicit InvitationMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(2, i18nt(160248));
		setTopBarResType({});
		HintButton::extend(child<Button>("btnRewards"), gHintType::INVITATION_LOTTERY);
		child<Button>("btnRewards")->setClickCallback([] { gUIMgr->showBox("InvitationRewardView"); });
		child<Button>("btnAccept")->setClickCallback([] { gUIMgr->showBox("InvitationAcceptView"); });
		child<Button>("btnInvite")->setClickCallback([] { gUIMgr->showBox("InvitationCodeView"); });
		// When the time runs out no message is needed: updateBind() asks again whether a code can
		// still be entered.
		child<Label>("labTimeCD")->as<TimeText>()->setTimeEndCallback([this] { updateBind(); });
		// Has to come before updateLottery(), which writes rich text into this label.
		ZadaDChangeTextToHtml(child<Label>("labDesc"));
		updateList();
		updateLottery();
		updateBind();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_INVITATION_DATA_SYNC", [this] {
			updateList();
			updateLottery();
			updateBind();
		});
		listen("MESSAGE_INVITATION_BIND_CODE", [this] { updateBind(); });
		listen("MESSAGE_INVITATION_LOTTERY_UPDATE", [this] { updateLottery(); });
		listen("MESSAGE_INVITATION_TASK_RECEIVE", [this](const Value &message) {
			auto next = fromRecord<InvitationCtrl::Task>(message["data"]["nextQuest"]);
			// The next task has an ID that no row knows yet, so its row is found by the group.
			if (auto row = rowOf([&](auto &item) { return item.getGroup() == invitationRead::getGroupID(next.questID); }))
				row->receiveUpdate(next);
		});
		listen("MESSAGE_INVITATION_TASK_UPDATE", [this](const Value &message) {
			for (const auto &task : fromRecord<std::vector<InvitationCtrl::Task>>(message["data"]["questList"]))
				if (auto row = rowOf([&](auto &item) { return item.getTaskID() == task.questID; }))
					row->updateState(task);
		});
	}

	// Searches only the rows in use and gives null if none fits. Use the pointer at once and don't
	// keep it, as the list can give its rows other tasks.
	InvitationMainItem *rowOf(const std::function<bool(const InvitationMainItem &)> &fits)
	{
		for (const Ref<Node> &row : child("scrollViewAchievement")->as<commonAutoScrollList>()->getChildrenByUse())
			if (auto item = row->has<InvitationMainItem>(); item && fits(*item))
				return item;
		return nullptr;
	}
	void updateList()
	{
		auto tasks = ctrl<InvitationCtrl>().getTaskData();
		// Tasks without a configuration are left out, since the rows take target, text and reward
		// from it.
		std::erase_if(tasks, [](auto &task) { return !invitationRead::getTaskCfg(task.questID); });
		// Stable, so tasks of one group keep the order in which they came.
		std::stable_sort(tasks.begin(), tasks.end(), [](auto &a, auto &b) {
			return invitationRead::getGroupID(a.questID) < invitationRead::getGroupID(b.questID);
		});
		auto scroll = child<ScrollView>("scrollViewAchievement");
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<InvitationMainItem>(
			child("itemAchievement"), tasks, [scroll](InvitationMainItem &row, const auto &, int) { row.setScroll(scroll); }));
	}
	void updateLottery()
	{
		auto &own = ctrl<InvitationCtrl>();
		setLocalString(child<Label>("labPros"), i18nt(164028, {{"num", own.getLotteryTimes()}}));
		Value draws = Value::table({{"num1", invitationRead::getBaseCfg()["raffleLimit"]}, {"num2", own.getGainTimes()}});
		constexpr double room = 130;
		child<Label>("labDesc")->setString(i18n_rich_html(164001) + "\n" + i18n_rich_html(164002, draws));
		// Comes after the text is set, because the fitting size depends on it.
		UIUtil::labelHeightFontSize(*child<Label>("labDesc"), room);
	}
	void updateBind()
	{
		auto &own = ctrl<InvitationCtrl>();
		bool isOpen = own.canBind();
		constexpr double alone = 20; // higher when no time stands beside it
		child("btnAccept")->setVisible(isOpen);
		// Reckoned from the stored height each time, so repeated calls don't push the button
		// further up.
		child("btnInvite")->setPositionY(inviteY_ + (isOpen ? 0 : alone));
		// After the accept button is shown or hidden, so that the row is centred with what is
		// left.
		ZadaDToCenter(*child("layoutBtn"), 30);
		// The end is the time of registration plus the limit: 1000 and 600 give 1600. Without a
		// registration time no countdown runs, though the button stays.
		if (isOpen && own.getRegTime())
			child<Label>("labTimeCD")
				->as<TimeText>()
				->startTimestamp(double(own.getRegTime() + invitationRead::getBaseCfg()["timeLimit"].toWhole()));
		else
			child<Label>("labTimeCD")->as<TimeText>()->stop();
	}

	// Read from the layout before the constructor's body runs, and so before updateBind() first
	// moves the button.
	double inviteY_ = child("btnInvite")->getPositionY();
};

const Screen<InvitationMainView> invitationMainViewScreen{"InvitationMainView"};

} // namespace game
