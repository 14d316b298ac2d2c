/*
 * Shows a chest event in which points buy openings, and a second kind of chest that falls due
 * after enough openings. A tap ends in open(), which blocks the view and sends a request. The
 * answer arrives as a message, plays the box and bar animations, shows the reward and then asks
 * whether a count chest is due. If so, that chest is requested and animated as well, and the
 * question is put again until nothing is due and the block is lifted. The controller holds the
 * true count; the view remembers what its bar shows, which lags behind during an animation.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/valueAnimations.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/offers/cycleTime.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/ServerEnum.h"

namespace game {

namespace {

constexpr const char *barTask = "CycleTimeUpdateProgress";

// The degrees are absolute angles, not steps, so the last turn of a movement has to go to 0 to
// leave the node upright.
Ref<Action> swing(std::initializer_list<std::pair<double, double>> turns) // {seconds, degrees} each
{
	std::vector<Ref<Action>> steps;
	for (auto [seconds, degrees] : turns)
		steps.push_back(rotateTo(seconds, degrees));
	return sequence(steps);
}

} // namespace

// The event's chest. It is opened for points, once or many times; after so many openings there is one more, which opens by
// itself.
//
// From a tap to the last reward everything else is blocked.
class CycleTimeMainView : public topBarPanel {
public:
	struct Args {
		int groupID = 0; // 0: the one that is on
		static Args from(const Value &data) { return {data["groupID"].toInt()}; }
	};
	explicit CycleTimeMainView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override;
	bool canNavigateBack() override { return !isBusy_ && topBarPanel::canNavigateBack(); }

	void updateViewData();
	void showDeed(const std::string &side, int eventID);
	void showCost(const char *button, int64_t cost);
	void updateCycleEventPoint();
	void updateProgress();
	void updateItemShow(bool isAnimated);
	void setBusy(bool busy);
	void open(int times);
	void startBoxAni(const Value &reward);
	void raiseBar(const Value &reward);
	void showReward(const Value &reward, std::function<void()> next);
	void checkCanOpenCountChest();
	void startItemAni(const Value &reward);
	void showShine();

	// Read afresh from the controller at each call. A value above maxIndex() means that no count
	// chest is left.
	int next() const { return ctrl<ActivityCycleTimeCtrl>().getCountChestIndex(groupID_); }
	int maxIndex() const { return activityCycleTimeRead::getMaxOpenIndex(groupID_); }

	// The level and count that the bar shows now. raiseBar() starts its animation from them, so
	// they must keep the old state until the bar has moved.
	int groupID_ = 0, curShowIndex_ = 1;
	double curShowCount_ = 0;
	bool isBusy_ = false;
	// Made at the first showShine(), afterwards just hidden and shown again.
	Ref<Node> shine_;
};

const Screen<CycleTimeMainView> cycleTimeMainViewScreen{"CycleTimeMainView"};

CycleTimeMainView::CycleTimeMainView(Node &layout) : topBarPanel(layout)
{
	constexpr int keeper = 101300002;
	setTopBarStyle(3, i18nt(100669));
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	// The group is read at the tap, not when the callback is set, because updateViewData() may
	// have put another group in its place by then.
	auto show = [this](const char *button, const char *box) {
		child<Button>(button)->setClickCallback([this, box] { gUIMgr->showBox(box, Value::table({{"groupID", groupID_}})); });
	};
	show("btnDesc", "CycleTimeDescView");
	show("btnBox", "CycleTimeRewardList");
	show("btnBoxProgress", "CycleTimeDetailView");
	child<Button>("btnReceiveOnce")->setClickCallback([this] { open(1); });
	child<Button>("btnReceiveMore")->setClickCallback([this] { open(ctrl<ActivityCycleTimeCtrl>().getMoreOpenTimes(groupID_)); });
	child<Button>("btnGift")->setClickCallback([this] {
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::LIMITPACKAGE, Value::table({{"ID", groupID_}}));
		gSDKMgr->logEvent(ZVKLogEventEnum::Pay::CycleTimeGiftClick);
	});
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_eventgift_big", .addToObj = child("nodeGiftAni"), .loop = true});
	child("nodeAvatar")->addChild(gameUnitViewsUtils::createAvatarPalaceView(keeper)->getNode());
	child("nodeAvatar")->setScale(0.6);
}

void CycleTimeMainView::onInit(const Args &args)
{
	auto &event = ctrl<ActivityCycleTimeCtrl>();
	groupID_ = args.groupID;
	// This has to come before updateViewData(), which takes both buttons as HintButton.
	HintButton::extend(child<Button>("btnReceiveOnce"), gHintType::CYCLE_OPEN_ONCE);
	HintButton::extend(child<Button>("btnReceiveMore"), gHintType::CYCLE_OPEN_MORE);
	updateViewData();
	// updateViewData() has already tried to find another group, so no data here means that no
	// event is on and there is nothing to compare or claim.
	if (!event.getCycleEventData(groupID_))
		return;
	if (event.getPoints(groupID_) >= event.getPrice(groupID_))
		event.setBannerCheckTime();
	if (event.isCountChestDue(groupID_)) // left over from a claim that came to nothing
		node.after(0, [this] { checkCanOpenCountChest(); });
}

void CycleTimeMainView::onMessageListener()
{
	// NORMAL answers the request made in open(), COUNT the one made in checkCanOpenCountChest().
	// FAIL has to lift the block itself, since no reward follows that would lead to the check at
	// the end of the chain.
	listen("MESSAGE_ACTIVITY_CYCLE_EVENT_NORMAL", [this](const Value &message) { startBoxAni(message["reward"]); });
	listen("MESSAGE_ACTIVITY_CYCLE_EVENT_COUNT", [this](const Value &message) { startItemAni(message["reward"]); });
	listen("MESSAGE_ACTIVITY_CYCLE_EVENT_FAIL", [this] {
		setBusy(false);
		updateViewData();
	});
	for (const char *changed : {"MESSAGE_ACTIVITY_CYCLE_DATA_SYNC", "MESSAGE_TRADE_PACKAGE_UPDATE"})
		listen(changed, [this] {
			// A sync during an opening would set the bar and the remembered count to their final
			// state at once, and raiseBar() would have no way left to go.
			if (!isBusy_)
				updateViewData();
		});
}

void CycleTimeMainView::onRestore()
{
	if (!isBusy_) // else a chest is being opened, and its answer shows the rest
		updateViewData();
}

void CycleTimeMainView::setBusy(bool busy)
{
	// The flag stops open(), going back and refreshes; the node is shown and hidden with it, so
	// both should be changed here alone.
	isBusy_ = busy;
	child("blockReceiveView")->setVisible(busy);
}

// --- what it shows

void CycleTimeMainView::updateViewData()
{
	if (!ctrl<ActivityCycleTimeCtrl>().getCycleEventData(groupID_)) // another chest has taken its place
		groupID_ = ctrl<ActivityCycleTimeCtrl>().getFirstCycleEventGroupID();
	// Set anew at each update, as the group may just have changed.
	for (const char *button : {"btnReceiveOnce", "btnReceiveMore"})
		child(button)->as<HintButton>()->setHintConditionParam(groupID_);
	Value row = activityCycleTimeRead::getCycleTimeCfg(groupID_);
	bool isOn = ctrl<ActivityCycleTimeCtrl>().getCycleEventData(groupID_).has_value();
	child("nodeEvent")->setVisible(isOn);
	child("nodeNoEvent")->setVisible(!isOn);
	if (!isOn)
		return;
	setTopBarTitle(i18nt(row["activityName"]));
	child<Sprite>("Image_bg")->setSpriteFrame(row["background"].toText(), false);
	child<Sprite>("iconGift")->setSpriteFrame(resourceRead::getIcon(row["icon"].toWhole()), false);
	setLocalString(child<Label>("labGiftName"), i18nt(row["name"]));
	child("spTitle")->setVisible(row["namePic"].toWhole() > 0);
	if (row["namePic"].toWhole() > 0)
		setLocalSpriteFrame(child<Sprite>("spTitle"), i18nt(row["namePic"]));
	// Lists in a Value count from 1, so these are the first and second entry.
	showDeed("Left", row["eventID"].at(1).toInt());
	showDeed("Right", row["eventID"].at(2).toInt());
	// Whenever the label asks for its text, the clock icon and the gift are set along with it, so
	// they follow the end of the cycle without a full update.
	child<Label>("labTime")->as<LiveText>()->show([this] {
		child("iconTime")->setVisible(!isCycleSettled(groupID_));
		child("nodeGift")
			->setVisible(!isCycleSettled(groupID_) && ctrl<SystemJumpCtrl>().isUnlock(JumpDef::JumpID::LIMITPACKAGE));
		return cycleTimeLeft(groupID_);
	});
	updateProgress();
	updateItemShow(false);
}

void CycleTimeMainView::showDeed(const std::string &side, int eventID)
{
	// The side is part of the node names: "Left" leads to iconEventLeft and labEventLeftTask.
	Value deed = activityCycleTimeRead::getTimeEventCfgByID(eventID);
	child<Sprite>("iconEvent" + side)->setSpriteFrame(deed["icon"].toText(), false);
	setLocalString(child<Label>("labEvent" + side + "Task"), i18nt(deed["taskName"]));
	UIUtil::createSpriteResourceTip(child("iconEvent" + side), {child("labEvent" + side + "Task")},
									{.title = i18nt(deed["taskName"]), .desc = cycleEventRule(eventID)});
}

void CycleTimeMainView::showCost(const char *button, int64_t cost)
{
	// Too few points change how the price and the button look; the refusal with its message is
	// made in open().
	bool isEnough = cost <= ctrl<ActivityCycleTimeCtrl>().getPoints(groupID_);
	showPrice(*child<Button>(button), "icon_activity_score01.png", cost, isEnough);
	child<Button>(button)->setBright(isEnough);
}

// Kept apart from updateProgress() so that startBoxAni() can show the spent points at once while
// the bar still stands at its old place.
void CycleTimeMainView::updateCycleEventPoint()
{
	auto &event = ctrl<ActivityCycleTimeCtrl>();
	child<Label>("labScore")->setString(ZadaDGetThousandsDivideStr(double(event.getPoints(groupID_))));
	showCost("btnReceiveOnce", event.getPrice(groupID_));
}

void CycleTimeMainView::updateProgress()
{
	constexpr Color white{255, 255, 255}, gray{179, 179, 179};
	// The total of openings less those that the earlier chests took. If the first chest needs 5
	// and the second 10, then 8 openings with the second one next give 8 - 5 = 3, shown as 3 of 10
	// and 30 percent.
	int count = ctrl<ActivityCycleTimeCtrl>().getOpenChestCount(groupID_),
		before = activityCycleTimeRead::getPreOpenTime(groupID_, next());
	bool isAll = next() > maxIndex();
	// From here the remembered state and the controller agree again.
	curShowIndex_ = next();
	curShowCount_ = std::max(0, count - before);
	// With all chests claimed there is no next step, so the label shows the whole sum on both
	// sides and the bar is full.
	int step = isAll ? before : activityCycleTimeRead::getShowOpenTimes(groupID_, next());
	// The number is capped at the step, because several openings at once can go beyond a chest
	// that is due but not yet claimed.
	setLocalString(child<Label>("labProgress"),
				   i18nt(140032, {{"num1", isAll ? before : std::min(int(curShowCount_), step)}, {"num2", step}}));
	auto bar = child<ProgressBar>("barProgress");
	bar->loadTexture(isAll ? "progressbar_line_public_02.png" : "progressbar_line_public_03.png");
	bar->setPercent(isAll ? 100 : 100 * curShowCount_ / step);
	setLocalString(child<Label>("labTip"), i18nt(isAll ? 890031 : 890030));
	child<Label>("labTip")->setFontModelName(isAll ? "41_ZENGYI" : "09_CHANGGUI");
	for (const char *mark : {"iconBoxComplete", "iconComplete"})
		child(mark)->setVisible(isAll);
	for (const char *part : {"CommonItemView", "btnBoxProgress", "barProgress"})
		child(part)->setColor(isAll ? gray : white);
	updateCycleEventPoint();
	// The price of the larger button is that of one opening times the number of openings, and the
	// same number stands in its title: 5 openings at 20 points cost 100.
	int times = ctrl<ActivityCycleTimeCtrl>().getMoreOpenTimes(groupID_);
	showCost("btnReceiveMore", ctrl<ActivityCycleTimeCtrl>().getPrice(groupID_) * times);
	child<Button>("btnReceiveMore")->setLocalTitleText(i18nt(890022, {{"num", times}}));
}

// The thing that stands for the next chest; when there is none any more, the last one.
void CycleTimeMainView::updateItemShow(bool isAnimated)
{
	auto thing = child("CommonItemView")->as<CommonItemView>();
	thing->init(ItemInfo::from(activityCycleTimeRead::getTimesReward(groupID_, next())));
	thing->node.setCascadeColorEnabledEx(true); // it turns grey when it has been claimed
	thing->setCustomTouchHandler(
		[this](const ItemInfo &) { gUIMgr->showBox("CycleTimeDetailView", Value::table({{"groupID", groupID_}})); });
	Ref<Node> place = child("nodeRewardItem");
	// A pop that is still running would go on changing the scale set below.
	place->stopAllActions();
	// The animated form grows from nothing to slightly too large and settles at 1 after 0.34
	// seconds.
	place->setScale(isAnimated ? 0 : 1);
	if (isAnimated)
		place->run(sequence({scaleTo(0.2, 1.1), scaleTo(0.14, 1)}));
}

// --- opening it

void CycleTimeMainView::open(int times)
{
	auto &event = ctrl<ActivityCycleTimeCtrl>();
	// Besides a second tap this turns away a count of zero, which would pass the check of the
	// points below.
	if (isBusy_ || times < 1)
		return;
	if (event.getPoints(groupID_) < event.getPrice(groupID_) * times) {
		ZadaDShowMsgTip(i18nt(890033));
		return;
	}
	// The block comes before the request, so that an answer, however quick, finds it in place and
	// can lift it.
	setBusy(true);
	event.requestOpenEventNormalChest(groupID_, times);
}

void CycleTimeMainView::startBoxAni(const Value &reward)
{
	// Four turns of one beat make 0.24 seconds; the opening effect starts between the second and
	// the third, after 0.12.
	constexpr double beat = 0.06;
	child("btnBox")->run(sequence({swing({{beat, 6}, {beat, -6}}), call([this] {
									   ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_cycleBox_open",
																	.addToObj = child("nodeAni"),
																	.isAutoRemove = true});
								   }),
								   swing({{beat, 6}, {beat, 0}})}));
	updateCycleEventPoint();
	// This tests the level last shown. With a chest still ahead the bar has to move first; past
	// the last one there is no bar to raise, and the reward waits just for the box to finish.
	if (curShowIndex_ <= maxIndex())
		return raiseBar(reward);
	updateProgress();
	node.after(4 * beat, [this, reward] { showReward(reward, [this] { checkCanOpenCountChest(); }); });
}

// Through as many chests as the openings have reached.
void CycleTimeMainView::raiseBar(const Value &reward)
{
	// Takes off one full step after another. With steps of 5 and 10, the first chest next and 13
	// openings, 13 is more than 5, which leaves 8 on level 2, and the bar runs to 8 of 10. Exactly
	// 5 stays on level 1 as a full bar, because the comparison is strict. More than all steps
	// together ends at maxIndex() + 1.
	int index = next(), count = ctrl<ActivityCycleTimeCtrl>().getOpenChestCount(groupID_) -
								activityCycleTimeRead::getPreOpenTime(groupID_, next());
	// At least 1, also for the level after the last, so that a step can serve as the full length
	// of a bar.
	auto step = [this](int level) { return std::max(1, activityCycleTimeRead::getShowOpenTimes(groupID_, level)); };
	for (; index <= maxIndex() && count > step(index); index++)
		count -= step(index);
	auto bar = child<ProgressBar>("barProgress");
	UIUtil::playBarChangeAction(
		{.bar = bar,
		 .startLevel = curShowIndex_,
		 .startValue = curShowCount_,
		 .toLevel = index,
		 .toValue = double(count),
		 .levelValue = [step](int level) { return double(step(level)); },
		 .maxLevel = maxIndex() + 1,
		 .isLevelBarFull = true},
		[this, step](double value, double, int level) {
			// Has to be compared before the next line overwrites the old level; each rise means
			// that a chest was passed.
			if (level > curShowIndex_)
				showShine();
			curShowIndex_ = level;
			curShowCount_ = value;
			bool isAll = level > maxIndex();
			int full = isAll ? activityCycleTimeRead::getPreOpenTime(groupID_, level) : step(level);
			setLocalString(child<Label>("labProgress"), i18nt(140032, {{"num1", isAll ? full : int(value)}, {"num2", full}}));
		},
		[this, bar, reward] {
			// A bar that ends exactly full has not risen to a new level, so the callback above did
			// not light the shine for it.
			if (bar->getPercent() >= 100) {
				showShine();
				bar->loadTexture("progressbar_line_public_02.png");
			}
			node.after(0.2, [this, reward] { showReward(reward, [this] { checkCanOpenCountChest(); }); });
		},
		barTask);
}

void CycleTimeMainView::showReward(const Value &reward, std::function<void()> next)
{
	// The parameter next hides the method of that name here. It has to be called without a reward
	// too, or the chain would stop and the view stay blocked.
	if (reward.empty())
		next();
	else
		gameUtil::commonShowReward(*this, {.rewards = reward}, std::move(next));
}

void CycleTimeMainView::checkCanOpenCountChest()
{
	// Both animations end here. While a chest is due the view stays blocked and one more is
	// requested, whose answer leads through startItemAni() back to this check; otherwise the block
	// is lifted and everything is drawn from the true state.
	bool isDue = ctrl<ActivityCycleTimeCtrl>().isCountChestDue(groupID_);
	setBusy(isDue);
	if (!isDue)
		return updateViewData();
	ctrl<ActivityCycleTimeCtrl>().requestOpenEventCountChest(groupID_);
}

void CycleTimeMainView::showShine()
{
	if (!shine_) {
		shine_ = ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_signRecharge_shineWeak",
											  .addToObj = child("nodeItemFgAni"),
											  .targetName = "nodeFgAni",
											  .animName = "effect_ui_signRecharge_shineWeak",
											  .loop = true})
					 .node;
		shine_->setScale(0.9);
	}
	shine_->setVisible(true);
}

// One more chest: the thing that stands for it wobbles and is ticked off, then the next one takes its place.
void CycleTimeMainView::startItemAni(const Value &reward)
{
	constexpr double wobble = 0.44;
	// The turns take 0.38 seconds in all, a little less than the wait below, so the thing stands
	// still when it is ticked off.
	child("nodeRewardItem")->run(swing({{0.1, 8}, {0.1, -8}, {0.06, 10}, {0.06, -10}, {0.06, 0}}));
	node.after(wobble, [this, reward] {
		if (shine_)
			shine_->setVisible(false);
		child("iconComplete")->setVisible(true);
		child("CommonItemView")->setColor({179, 179, 179});
		// With another chest to come, a full bar starts again from empty; after the last one it
		// stays full. A bar that already stands part way into the next step is left alone.
		if (auto bar = child<ProgressBar>("barProgress"); next() <= maxIndex() && bar->getPercent() >= 100) {
			bar->loadTexture("progressbar_line_public_03.png");
			bar->setPercent(0);
		}
		showReward(reward, [this] {
			updateProgress();
			// The check goes before the animated item. When nothing is due it runs
			// updateViewData(), which ends in updateItemShow(false) and would stop the pop if that
			// had been started first.
			checkCanOpenCountChest();
			updateItemShow(true);
		});
	});
}

} // namespace game
