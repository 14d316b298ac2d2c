/*
 * Runs the page of daily tasks, where claimed rows leave the list and their activity raises a bar
 * with reward boxes. Two presentations split the redrawing: leaving_ covers the list, drawn by
 * updateList(), and activity_ the count, bar and boxes, drawn by updateTopLayout(). A claim's
 * message goes to receive(), which removes rows and sends out sparks; a spark that lands calls
 * riseTo(), which moves the bar and opens the boxes it reaches. shownActive_ is the activity on
 * display, and can trail the controller's value while sparks are flying.
 */
#include "app/game/MultipleTaskViews/DailyTaskView.h"

#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/rows.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/CycleQuestCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/TaskEnum.h"

namespace game {

namespace {

class DailyTaskItem : public TaskRow {
public:
	using Record = CycleQuestCtrl::Task;
	using TaskRow::TaskRow;
	void init(const Record &task, int)
	{
		// The quest's own row holds the reward, the jump and the activity; description and aim
		// belong to the task that it names.
		questID = task.questID;
		Value row = taskRead::getDailyTask(questID);
		int taskID = row["taskID"].toInt();
		show({.title = taskRead::getDesc(taskID),
			  .reward = row["reward"],
			  .progress = task.progress,
			  .aim = taskRead::getAim(taskID),
			  .state = task.state,
			  .jumpID = row["jumpID"].toInt()});
		child<Label>("labActive")->setString("+" + row["active"].toText());
	}
	int questID = 0;

private:
	void onReceive() override { ctrl<CycleQuestCtrl>().reqGetReward(questID); }
};

} // namespace

// --- the boxes at the bar

class DailyTaskView::Box : public View {
public:
	using View::View;
	void init(int id)
	{
		activeID = id;
		child<Label>("labNum")->setString(std::to_string(activeTaskRead::getTargetActive(id)));
	}
	// Puts the box into the look of its state. lid_ is the opening animation: it may go on only
	// while the box is COMPLETE, and until it ends the full icon stays hidden, because the handler
	// in open() fades it in.
	void setBoxState(int state)
	{
		// lid_ is cleared along with the removal, so a handler that still comes finds no lid and
		// returns.
		if (lid_ && state != QuestStateEnum::COMPLETE)
			std::exchange(lid_, nullptr)->removeFromParent();
		child("iconBoxClose")->setVisible(state == QuestStateEnum::PROGRESS);
		child("iconBoxFull")->setVisible(state == QuestStateEnum::COMPLETE && !lid_);
		child("iconBoxOpen")->setVisible(state == QuestStateEnum::REWARDED);
		child("bgDot2")->setVisible(state != QuestStateEnum::PROGRESS);
		// buildBoxes() turns the touch off when it sends a claim. Turning it on with each state
		// that is set lets a refused claim be tried again.
		child<Button>("btnGetReward")->setTouchEnabled(true);
		bool isReady = state == QuestStateEnum::COMPLETE;
		// The same readiness again changes nothing here; otherwise each redraw would start the
		// shaking from the beginning.
		if (isReady == isShaking_)
			return;
		isShaking_ = isReady;
		Ref<Node> icon = child("nodeIconBox");
		// A shake that is stopped halfway leaves the icon tilted, hence the rotation back to 0.
		icon->stopAllActions();
		icon->setRotation(0);
		child("nodeBoxShowAni")->removeAllChildren();
		if (!isReady)
			return;
		icon->run(boxShake());
		ZadaDPlayCreatorAnim(*this, {.layout = "taskRewardsBoxShow", .addToObj = child("nodeBoxShowAni"), .loop = true});
	}
	// The bar has reached it: it springs open, and what it holds appears.
	void open()
	{
		constexpr double fades = 0.5;
		// A box that is still opening isn't opened a second time.
		if (lid_)
			return;
		lid_ = make<Skeleton>("spineEffect/action_ui_taskBox_active.skel");
		lid_->setPosition(child("nodeIconBox")->getContentSize().width / 2, 6);
		lid_->setAnimation(0, "idle", false);
		child("nodeIconBox")->addChild(lid_);
		child("iconBoxClose")->setVisible(false);
		// Runs when the idle animation is through. By then setBoxState() may have taken the lid
		// away, which is why lid_ is checked first.
		lid_->setHandler(Skeleton::EventKind::complete, *this, [this](const Skeleton::Event &) {
			if (!lid_)
				return;
			std::exchange(lid_, nullptr)->run(sequence({fadeOut(fades), removeSelf()}));
			// The controller can be ahead of what the page shows: if the reward has been taken
			// meanwhile, the full icon must not appear.
			if (ctrl<CycleQuestCtrl>().getActiveBoxState(activeID) != QuestStateEnum::COMPLETE)
				return;
			Ref<Node> full = child("iconBoxFull");
			full->setVisible(true);
			full->setOpacity(0);
			full->run(fadeIn(fades));
		});
	}
	int activeID = 0;

private:
	Ref<Skeleton> lid_; // while it opens
	bool isShaking_ = false;
};

DailyTaskView::DailyTaskView(Node &page) : TaskPage(page)
{
	hideRewardTip();
	// The mask lets touches through, so the touch that closes the tip still reaches what lies
	// below it.
	child<Button>("maskRewardButton")->setSwallowTouches(false);
	child<Button>("maskRewardButton")->setTouchEvent([this](Button &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			hideRewardTip();
	});
	child<Button>("btnDailyActiveIcon")->setClickCallback([] { ZadaDShowTextTip(790099, Value::list({790100})); });
	child<Button>("btnAllReceive")->setClickCallback([] { ctrl<CycleQuestCtrl>().reqGetAllReward(); });
	buildBoxes();
	node.schedule([this](double) { updateTime(); }, 0.5);
}

void DailyTaskView::updateTime()
{
	// The server's clock is used, so the countdown doesn't depend on how the device's is set.
	int64_t now = ctrl<TimeCtrl>().getServerTime();
	setLocalString(
		child<Label>("labDailyTime"),
		i18nt(480002, {{"time", ZadaDGetRemainTimeString(double(TimeTools::ConversionTimeToTime_TomorrowZero(now) - now))}}));
}

// The point on the bar's middle line at a share of its length. The share is a fraction, 0.5 for
// half, while setPercent() takes 50 for the same. The boxes and the shine both use it, so they
// agree on where a value lies.
static Point placeOn(const Node &bar, double share)
{
	Size size = bar.getContentSize();
	return {placeAlong(share, size.width), size.height / 2};
}

void DailyTaskView::buildBoxes()
{
	Ref<Node> bar = child("progressBarDailyReward"), model = child("nodeBox");
	// Kept as a double so that the division below isn't one of whole numbers: a target of 30 out
	// of 120 gives 0.25, where integers would give 0.
	double full = ctrl<CycleQuestCtrl>().getMaxRewardActive();
	for (int activeID : activeTaskRead::getActiveIDs()) {
		Ref<Node> clone = model->clone();
		clone->setVisible(true);
		clone->setPosition(placeOn(*bar, activeTaskRead::getTargetActive(activeID) / full));
		bar->addChild(clone, 2, "nodeBox" + std::to_string(activeID));
		Box &box = *clone->as<Box>();
		box.init(activeID);
		// The bar owns the clone. boxes_ and the callbacks hold plain pointers and references to
		// its view, so the boxes must stay on the bar for as long as these are used.
		boxes_.push_back(&box);
		// One button does two things: a ready box is claimed when the finger goes up, another one
		// shows what it holds when the finger goes down. The state is asked anew at each event, as
		// it may change between them. The request names no box.
		box.child<Button>("btnGetReward")->setTouchEvent([this, &box](Button &button, TouchPhase phase) {
			bool isReady = ctrl<CycleQuestCtrl>().getActiveBoxState(box.activeID) == QuestStateEnum::COMPLETE;
			if (phase == TouchPhase::ended && isReady) {
				button.setTouchEnabled(false); // until the answer is here
				ctrl<CycleQuestCtrl>().reqGetAllActiveReward();
			}
			if (phase == TouchPhase::began && !isReady)
				showRewardTip(box);
		});
		// The touch callback has already shown the tip when the finger went down; what is left for
		// the long press is to hide it in its later phases.
		box.child<Button>("btnGetReward")->setLongPressCallback([this](Button &, TouchPhase phase) {
			if (phase != TouchPhase::began)
				hideRewardTip();
		});
	}
	model->setVisible(false);
}

// What a box holds: until the next touch, or as long as a finger is held on it.
void DailyTaskView::showRewardTip(const Box &box)
{
	Ref<Node> bubble = child("nodeRewardBG");
	for (const char *part : {"nodeRewardBG", "maskRewardButton"})
		child(part)->setVisible(true);
	// The things come first, because the bubble's width is taken from the node that holds them.
	resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(activeTaskRead::getReward(box.activeID)),
										  .parent = child("nodeRewardTip"),
										  .scale = 0.7});
	constexpr double above = 60, edge = 10, margin = 15;
	bubble->setContentSize(child("nodeRewardTip")->getContentSize().width + 2 * margin, bubble->getContentSize().height);
	Point at = child("nodeDailyContent")->toNode(box.node.toWorld({0, 0}));
	double half = bubble->getContentSize().width / 2, right = child("nodeDailyContent")->getContentSize().width - edge;
	// Keeps the bubble within the right edge, and moves the arrow the other way by as much. With a
	// content width of 600, right is 590; a box at 560 and a bubble 200 wide give a shift of 70.
	// The bubble goes to 490 and the arrow to 170 inside it, so the arrow still points at 560 if
	// the bubble is anchored in its middle.
	double shift = std::max(0.0, at.x + half - right);
	bubble->setPosition(at.x - shift, at.y + above);
	child("sp_direction")->setPositionX(half + shift);
	// Needed each time, since MESSAGE_RESOURCETIP_BEYOND_TOP may have hidden the arrow.
	child("sp_direction")->setVisible(true);
}

void DailyTaskView::hideRewardTip()
{
	for (const char *part : {"nodeRewardBG", "maskRewardButton"})
		child(part)->setVisible(false);
}

// --- filling

void DailyTaskView::fill()
{
	updateTime();
	activity_.refresh();
	leaving_.refresh();
}

void DailyTaskView::updateList()
{
	auto tasks = ctrl<CycleQuestCtrl>().getTaskList();
	Ref<ScrollView> scroll = child<ScrollView>("scrollViewDailyTask");
	child("labEmpty")->setVisible(tasks.empty());
	// Only the first task is looked at, so the button relies on the controller's list having those
	// to be claimed in front.
	child("btnAllReceive")->setVisible(!tasks.empty() && tasks.front().state == QuestStateEnum::COMPLETE);
	// comesAnew_ holds for one fill: the exchange passes it on and puts it back to false.
	scroll->as<commonScrollAniList>()->updateScrollAniData(
		cellsOf<DailyTaskItem>(child("itemDailyTask"), tasks,
							   [scroll](DailyTaskItem &row, const auto &, int) { row.setScroll(scroll); }),
		{.isPlayListAniForce = std::exchange(comesAnew_, false)});
}

void DailyTaskView::updateTopLayout()
{
	// Taking the controller's value here also removes what rounding the summed shares has left in
	// shownActive_.
	shownActive_ = double(ctrl<CycleQuestCtrl>().getActiveVal());
	child<Label>("labDailyActiveCount")->setString(std::to_string(int64_t(shownActive_)));
	child<ProgressBar>("progressBarDailyReward")->setPercent(100 * shownActive_ / ctrl<CycleQuestCtrl>().getMaxRewardActive());
	for (Box *box : boxes_)
		box->setBoxState(ctrl<CycleQuestCtrl>().getActiveBoxState(box->activeID));
}

// --- what has been taken

void DailyTaskView::onMessageListener()
{
	listen("MESSAGE_TASK_DAILT_RECEIVE", [this](const Value &message) {
		// A single claim is put into the form of flagMap, with the quest's ID as key, so that
		// receive() serves both messages.
		receive(Value::table({{message["questID"], true}}), message["activeVal"].toWhole());
		ZadaDShowCustomMsgTip(resItemFactory::thingsOf(message["reward"]));
	});
	listen("MESSAGE_TASK_DAILT_ALL_RECEIVE", [this](const Value &message) {
		receive(message["flagMap"], message["activeVal"].toWhole());
		ZadaDShowCustomMsgTip(gameUtil::IntegrationItems(message["reward"]));
	});
	listen("MESSAGE_TASK_DAILT_RECEIVE_FAIL", [this] { leaving_.refresh(); });
	listen("MESSAGE_TASK_ACTIVE_AWARDS", [this](const Value &message) { // of one box
		activity_.refresh();
		gameUtil::commonShowReward({.rewards = activeTaskRead::getReward(message["data"]["activeID"].toInt())});
	});
	listen("MESSAGE_TASK_ALL_ACTIVE_AWARDS", [this](const Value &message) {
		activity_.refresh();
		gameUtil::commonShowReward({.rewards = message["data"]["reward"]});
	});
	listen("MESSAGE_RESOURCETIP_BEYOND_TOP", [this] { child("sp_direction")->setVisible(false); }); // the tip's own lies there
	listen("MESSAGE_TASK_SYNC", [this](const Value &message) {
		leaving_.refresh();
		if (message["onlyTask"].toBool())
			activity_.refresh(); // a box that was refused can be tapped again
		else
			activity_.finish(); // a new day
	});
}

// Its rows leave, and from those in view sparks bring the activity to the bar, each its share.
void DailyTaskView::receive(const Value &taken, int64_t activeVal)
{
	Ref<ScrollView> scroll = child<ScrollView>("scrollViewDailyTask");
	auto &list = *scroll->as<commonScrollAniList>();
	constexpr size_t most = 5; // with more gone, the list is a new one
	bool isMany = taken.size() > 1;
	// With 5 rows taken the list just closes up; from 6 on, the next fill plays its entry.
	comesAnew_ = taken.size() > most;
	std::vector<Point> starts;
	for (const Ref<Node> &cell : list.list().getChildrenByUse()) {
		DailyTaskItem &row = *cell->as<DailyTaskItem>();
		if (!taken[row.questID])
			continue;
		// A row that is scrolled out of view leaves like the others but sends no spark.
		if (ZadaDIsPosInScroll(row.barInWorld(), *scroll))
			starts.push_back(row.barInWorld());
		list.removeItem(*cell, [playing = leaving_.play()] {}, isMany ? 0.3 : 0.1);
	}
	Ref<Node> icon = child("btnDailyActiveIcon");
	Size size = icon->getContentSize();
	Point end = icon->toWorld({size.width / 2, size.height / 2});
	// The whole activity is split among the sparks in view, so that of hidden rows isn't lost: 3
	// rows taken, 2 of them in view and 50 in all make 25 for each spark. With none in view the
	// divisor is 1 instead of 0, no spark flies, and the refresh below sets the bar.
	double share = double(activeVal) / double(std::max<size_t>(1, starts.size()));
	// isLast is worked out when the spark is sent, by comparing addresses within starts, so that
	// vector must not change during the loop. The bar shines once, not with each spark.
	for (const Point &start : starts)
		UIUtil::particleFlyAni(Ref<Node>(&node), start, end,
							   [this, share, isLast = &start == &starts.back(), playing = activity_.play()] {
								   soundAux->playName("sound_task_exp");
								   riseTo(shownActive_ + share);
								   if (isLast)
									   shineOnBar();
							   });
	// Asked for after the rows and sparks have taken their tokens, so that these redraws wait for
	// them.
	activity_.refresh();
	leaving_.refresh();
}

void DailyTaskView::shineOnBar()
{
	constexpr double scale = 0.45;
	Ref<Node> bar = child("progressBarDailyReward");
	Ref<Node> shine = ZadaDPlayCreatorAnim(*this, {.layout = "taskActiveBar", .addToObj = bar, .isAutoRemove = true}).node;
	// Without a node from the layout there is nothing to place.
	if (!shine)
		return;
	shine->setScale(scale);
	// Activity can go beyond the bar's maximum: 130 of 120 is held at 1, so the shine stays on the
	// bar.
	shine->setPosition(placeOn(*bar, std::min(1.0, shownActive_ / ctrl<CycleQuestCtrl>().getMaxRewardActive())));
}

void DailyTaskView::riseTo(double value)
{
	constexpr double seconds = 0.5;
	// The new value is stored at once, though label and bar take half a second to get there. A
	// spark that lands meanwhile adds its share to this value and not to a halfway one.
	double full = ctrl<CycleQuestCtrl>().getMaxRewardActive(), before = std::exchange(shownActive_, value);
	ZadaDCreateScoreLabel(child<Label>("labDailyActiveCount"), true)->runScoreAnimation(before, value, seconds);
	auto bar = child<ProgressBar>("progressBarDailyReward");
	UIUtil::playBarIncreaseAction(
		{.bar = bar, .toPercent = 100 * value / full, .time = seconds, .finishCallback = [playing = activity_.play()] {}});
	constexpr double rounding = 1e-6; // shares of a sum don't quite add up to it
	// Opens the boxes between the old value, left out, and the new one, included: from 40 to 70
	// those at 50 and 70 open, while one at 40 was opened by the step that reached it. The
	// rounding moves both ends alike. Three shares of a third of 100 may end a hair below 100, and
	// the box at 100 opens all the same, but not again with the next step.
	for (Box *box : boxes_)
		if (double target = activeTaskRead::getTargetActive(box->activeID);
			target > before + rounding && target <= value + rounding) {
			soundAux->playName("sound_task_boxopen");
			box->open();
			ZadaDPlayCreatorAnim(
				*this, {.layout = "taskRewardsBoxActive", .addToObj = box->child("nodeBoxShowAni"), .isAutoRemove = true});
		}
}

} // namespace game
