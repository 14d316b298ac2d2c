/*
 * Fills the list of bounty chests and the bar that counts towards the next great one, and plays
 * what follows a claim. refresh() reads both from BountyChestCtrl. A reward message starts
 * unpack(), then comeNearer() and, if the great chest has been reached, giveChest(). They hand on
 * one Playing token, which keeps the page from being redrawn until the last step has let go of it.
 * nextElement_ links the two sides: it is the great chest on display, and comparing it with the
 * controller's tells that a new one is due.
 */
#include "app/game/MultipleTaskViews/BountyChestView.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/bountyChestViews/BountyChestBoxPreView.h"
#include "app/game/bountyChestViews/BountyChestRewardListView.h"
#include "app/game/commonView/boxes/commonDesListTip.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/TaskRow.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// A row that shows its chest's task, the rest after a claim, or sleep while the controller reports
// Freeze. init() stores rest_ and isAsleep, and the timer reads them twice a second, so the
// countdowns go on without the list being filled again.
class BountyChestView::Item : public TaskRow {
public:
	using Record = BountyChestCtrl::BountyChestInfo;
	explicit Item(Node &row) : TaskRow(row)
	{
		// Both buttons open the same box. The index is read at the tap, so a row that has since
		// been filled with another chest opens the right one.
		for (const char *button : {"btnRefresh", "btnSpeedUp"}) {
			child<Button>(button)->setClickCallback([this] { gUIMgr->showBox<BountyChestBoxPreView>({index}); });
			buttons_.push_back(child<Button>(button));
		}
		node.schedule([this](double) { showRest(); }, 0.5);
	}
	void init(const Record &chest, int)
	{
		constexpr double comes = 0.24;
		// unpack() shrinks the claimed row to 0 and giveChest() leaves it there. A row that is
		// filled again has to grow back, or it would stay out of sight.
		if (node.getScale() < 1) // the last one has been unpacked
			node.run(scaleTo(comes, 1));
		index = chest.index;
		rest_ = chest.cooldownTimestamp;
		Value row = bountyChestRead::getTaskCfg(chest.chestID);
		int taskID = row["taskID"].toInt();
		isAsleep = ctrl<BountyChestCtrl>().getItemState(chest.index) == BountyChestCtrl::ItemState::Freeze;
		// Sleep goes before rest: a frozen chest that also has a cooldown is shown as asleep.
		bool isResting = rest_ != 0 && !isAsleep;
		// A chest that rests or sleeps gets jumpID 0, whatever its config row says.
		show({.title = taskRead::getDesc(taskID),
			  .reward = bountyChestRead::getReward(chest.chestID),
			  .progress = chest.progress,
			  .aim = taskRead::getAim(taskID),
			  .state = chest.state,
			  .jumpID = isResting || isAsleep ? 0 : row["jumpID"].toInt()});
		child("labAsleep")->setVisible(isAsleep);
		setLocalString(child<Label>("labChest"), i18nt(row["boxTitle"]));
		showElement(row["element"].toInt(), isResting);
		child("labRank")->setVisible(row["type"] == int(bountyChestRead::competition) && !isResting);
		setLocalString(
			child<Label>("labRank"),
			i18nt("chest_rank", {{"rank", competitionRead::rank_getRankName(ctrl<competitionCtrl>().getCurRankId())}}));
		child("nodeCalmDown")->setVisible(isResting);
		for (const char *part : {"labTask", "progressBarTask", "numProgressTask"})
			child(part)->setVisible(!isResting);
		// Called here as well as by the timer, or the labels would keep their old text for up to
		// half a second.
		showRest();
	}
	int index = 0;
	bool isAsleep = false; // the alliance's, without one, or with a new one

private:
	void showElement(int element, bool isResting) // 0: none; a great chest has its ground, and shines once it is there
	{
		constexpr const char *light = "effect_bountychests_element";
		child<Sprite>("bgItem")->setSpriteFrame(element ? "bg_greatchest_" + std::to_string(element) : "bg_row_01", false);
		child("nodeElement")->setVisible(element);
		child("nodeElementAni")->setVisible(element && !isResting);
		if (!element)
			return;
		child<Sprite>("glowElement")->setSpriteFrame(gemRead::get_iconCamp(element), false);
		// The light is started for a resting chest too. Its holder is merely hidden then, and the
		// next fill after the rest shows it.
		ZadaDPlayCreatorAnim(*this, {.layout = light, .addToObj = child("nodeElementAni"), .addCheck = true, .loop = true});
	}
	void showRest()
	{
		// An end that has passed counts as 0: with an end of 100 and a server time of 130 the
		// result is 0, not -30.
		auto left = [](int64_t end) { return double(std::max<int64_t>(0, end - ctrl<TimeCtrl>().getServerTime())); };
		if (rest_)
			setLocalString(child<Label>("labCalmDown"), i18nt(725040, {{"time", ZadaDGetRemainTimeString(left(rest_))}}));
		if (!isAsleep)
			return;
		// Sleep is counted down to the controller's own cooldown time, not to the chest's rest_.
		// With nothing left, a text without a time takes over.
		double sleeps = left(ctrl<BountyChestCtrl>().getCooldownTimestamp());
		setLocalString(child<Label>("labAsleep"),
					   sleeps > 0 ? i18nt(725041, {{"time", ZadaDGetRemainTimeString(sleeps)}}) : i18nt(725042));
	}
	void onReceive() override { ctrl<BountyChestCtrl>().reqGetChestReward(index); }
	int64_t rest_ = 0;
};

BountyChestView::BountyChestView(Node &page) : TaskPage(page)
{
	child<Button>("btnElementPreview")->setClickCallback([] {
		// An ID of 0 means that there is no next great chest; the tap then does nothing.
		if (int next = ctrl<BountyChestCtrl>().getNextElementId())
			gUIMgr->showBox<BountyChestRewardListView>({next});
	});
	child<Button>("btnElementBox")->setClickCallback([this] { explainElements(); });
}

void BountyChestView::explainElements()
{
	// The icon follows nextElement_, the chest on display, which can lag behind the controller
	// while a claim is being played. The number is the controller's current one.
	std::string camp = gemRead::get_iconCamp(bountyChestRead::getTaskCfg(nextElement_)["element"].toInt());
	Value icon = Value::table({{"img", "#" + camp}, {"width", 30}, {"height", 30}, {"offsety", 2}});
	commonDesListTip::Line comes{725082, Value::table({{"num", ctrl<BountyChestCtrl>().getNextElementNum()}}),
								 Value::table({{"simgElement", icon}})};
	if (auto tips = gUIMgr->showTip<commonDesListTip>({.descList = {comes, {725083}, {725084}}}))
		tips->adjustTips(*child("btnElementBox"));
}

void BountyChestView::onMessageListener()
{
	for (const char *changed :
		 {"MESSAGE_BOUNTYCHEST_DATA", "MESSAGE_BOUNTYCHEST_UNLOCK", "MESSAGE_BOUNTYCHEST_DATAUPDATE",
		  "MESSAGE_ALLIANCE_EXIT_SUCCEED", "MESSAGE_ALLIANCE_CREATEORJOIN_SUCCEED", "MESSAGE_ALLIANCE_KICKEDOUT"})
		listen(changed, [this] { updateView(); });
	// A claim goes to unpack() and not to updateView(), because the sparks start from the claimed
	// chest's row, which must still be there.
	listen("MESSAGE_BOUNTYCHEST_GET_CHEST_REWARD",
		   [this](const Value &message) { unpack(message["chestIndex"].toInt(), message["rewards"]); });
}

void BountyChestView::refresh()
{
	auto &chests = ctrl<BountyChestCtrl>();
	auto scroll = child<ScrollView>("scrollViewChests");
	scroll->as<commonScrollAniList>()->updateScrollAniData(cellsOf<Item>(
		child("nodeItem"), chests.getChestInfos(), [scroll](Item &row, const auto &, int) { row.setScroll(scroll); }));

	// From here on comeNearer() compares the controller's next chest with this one.
	nextElement_ = chests.getNextElementId();
	if (child("iconElement")->getOpacity() < 255) // the next great chest takes the place of the last one
		child("iconElement")->run(fadeTo(0.35, 255));
	Value next = bountyChestRead::getTaskCfg(nextElement_);
	// The controller tells how many claims are missing, the bar shows how many are done: with a
	// guarantee of 10 and 3 missing, done is 7 and the bar stands at 70 percent. The guarantee is
	// a divisor below, so it must not be 0.
	int full = bountyChestRead::getGuarantees(), done = full - chests.getNextElementNum();
	child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(next["element"].toInt()), false);
	setLocalString(child<Label>("labNextTitle"), i18nt(725080, {{"name", i18nt(next["boxTitle"])}}));
	setLocalString(child<Label>("labNextDesc"), i18nt(725081, {{"num", chests.getNextElementNum()}}));
	child<ProgressBar>("progressBarElement")->setPercent(100.0 * done / full);
	resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(bountyChestRead::getReward(nextElement_)),
										  .parent = child("nodeRewardShow"),
										  .scale = 0.6});
}

// The page stays as it is until the reward has been seen and the sparks have landed. Whatever ends that early shows it at once.
void BountyChestView::unpack(int chestIndex, const Value &rewards)
{
	// Taken before the reward is shown, and copied into the callbacks that follow. A step that
	// failed to pass it on would let the page be redrawn in the middle of the show.
	auto playing = chests_.play();
	gameUtil::commonShowReward(*this, {.rewards = rewards}, [this, chestIndex, playing] {
		auto list = child<ScrollView>("scrollViewChests")->as<commonScrollAniList>();
		Ref<Node> bar = child("progressBarElement");
		Size size = bar->getContentSize();
		// The row is looked up by index only after the reward has been seen. If none matches, no
		// sparks fly, and the token goes with this callback.
		for (const Ref<Node> &cell : list->list().getChildrenByUse())
			if (Item &row = *cell->as<Item>(); row.index == chestIndex) {
				constexpr double goes = 0.24;
				// The row itself travels along as a Ref, since giveChest() needs its place after
				// the sparks have landed.
				UIUtil::particleFlyAni(Ref<Node>(&node), row.barInWorld(), bar->toWorld({size.width / 2, size.height / 2}),
									   [this, cell, playing] { comeNearer(cell, playing); });
				cell->run(scaleTo(goes, 0));
			}
	});
}

// The great chest comes nearer. With the last claim that it takes it shakes, and goes to the place that has got free.
void BountyChestView::comeNearer(const Ref<Node> &freePlace, const Presentation::Playing &playing)
{
	struct Turn {
		double seconds, degrees, scale;
	};
	soundAux->playName("sound_task_exp");
	auto &chests = ctrl<BountyChestCtrl>();
	int next = chests.getNextElementId();
	// A changed ID means that this claim was the last one missing. The controller's count then
	// belongs to the new chest: with a guarantee of 10 and 10 missing, the bar would fall to 0
	// just when it should fill up. So done is set to full in that case.
	bool isHere = next != std::exchange(nextElement_, next); // once, though another claim's sparks may be on their way
	double full = bountyChestRead::getGuarantees(), done = isHere ? full : full - chests.getNextElementNum();
	std::vector<Ref<Action>> shake;
	// In a turn, rotation and scaling run side by side; the turns follow one another and take 0.92
	// seconds together. The last one brings the icon back to 0 degrees and scale 1, so it stands
	// straight when giveChest() takes its place as the start of the sparks.
	for (const Turn &turn : {Turn{0.16, 6, 1}, Turn{0.2, -8, 1.1}, Turn{0.2, 8, 1}, Turn{0.2, -13, 1.16}, Turn{0.16, 0, 1}})
		shake.push_back(together({rotateTo(turn.seconds, turn.degrees), scaleTo(turn.seconds, turn.scale)}));
	shake.push_back(call([this, freePlace, playing] { giveChest(freePlace, playing); }));
	// Unless the great chest is here, nothing follows the bar, and the token ends with this
	// callback.
	UIUtil::playBarIncreaseAction({.bar = child<ProgressBar>("progressBarElement"),
								   .toPercent = 100 * done / full,
								   .time = 0.5,
								   .finishCallback = [this, playing, isHere, shake] {
									   if (isHere)
										   child("iconElement")->run(sequence(shake));
								   }});
}

void BountyChestView::giveChest(const Ref<Node> &freePlace, const Presentation::Playing &playing)
{
	Ref<Node> chest = child("iconElement");
	Size size = chest->getContentSize(), place = freePlace->getContentSize();
	freePlace->setScale(1); // a moment ago it had shrunk to nothing, and a node of no size is nowhere
	Point goal = freePlace->toWorld({place.width / 2, place.height / 2});
	freePlace->setScale(0);
	// The icon stays at opacity 0 until refresh() finds it so and fades in the next chest.
	chest->run(fadeTo(0.3, 0));
	// The empty callback keeps the token until these sparks have landed, so the free place isn't
	// filled before.
	UIUtil::particleFlyAni(Ref<Node>(&node), chest->toWorld({size.width / 2, size.height / 2}), goal, [playing] {});
}

} // namespace game
