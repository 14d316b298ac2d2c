/*
 * Keeps a line of bounty chests beside the city in step with BountyChestCtrl. Messages about
 * chests, unlocked systems and the alliance lead to updateBountyChests, which makes lines as
 * needed and hands each shown one its chest. A line draws itself by the chest's state and, when
 * tapped, claims the reward or opens the preview. New chests play an arrival effect, and the first
 * ones fade in one after another.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/taskRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/constdef/SystemDef.h"
#include "app/game/bountyChestViews/BountyChestBoxPreView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

namespace {

using State = BountyChestCtrl::ItemState;

// A place in a line: how far its task is, or when the next chest comes. A tap opens a full chest, and tells about any other.
class bountyChestListItem : public View {
public:
	explicit bountyChestListItem(Node &line) : View(line)
	{
		child<Button>("btnChest")->setActionTarget(Ref<Node>(&node));
		// The state is asked at the tap, not remembered from the last drawing, so a chest
		// completed since then is claimed at once.
		child<Button>("btnChest")->setClickCallback([this] {
			if (ctrl<BountyChestCtrl>().getItemState(index) == State::Complete)
				ctrl<BountyChestCtrl>().reqGetChestReward(index);
			else
				gUIMgr->showBox<BountyChestBoxPreView>({index});
		});
	}
	void initData(const BountyChestCtrl::BountyChestInfo &chest)
	{
		// Set first: the state below is asked by it, and the tap and the arrival effect later rely
		// on it.
		index = chest.index;
		int state = ctrl<BountyChestCtrl>().getItemState(index);
		bool isResting = state == State::CalmDown, isComplete = state == State::Complete, isLocked = state == State::Freeze;
		Value row = bountyChestRead::getTaskCfg(chest.chestID);
		// Capped, so that 7 of 5 is shown as 5 of 5 and a full bar.
		int64_t aim = taskRead::getAim(row["taskID"].toInt()), done = std::min(chest.progress, aim);
		setLocalString(child<Label>("labTitle"), i18nt(row["title"]));
		child("labTitle")->setVisible(!isResting);
		auto bar = child<ProgressBar>("progressBar");
		bar->setVisible(!isResting);
		bar->loadTexture(isComplete ? "progressbar_line_bounty_02.png" : "progressbar_line_bounty_01.png");
		bar->setPercent(100 * double(done) / double(aim));
		// A locked chest keeps its bar but loses the numbers; a resting one loses both and shows
		// the time instead.
		child("labProgress")->setVisible(!isResting && !isLocked);
		setLocalString(child<Label>("labProgress"), i18nt(140032, {{"num1", done}, {"num2", aim}}));
		child("labTime")->setVisible(isResting);
		// The countdown is started just for a resting chest, as the label is hidden in other
		// states.
		if (isResting)
			child<Label>("labTime")->as<TimeText>()->startTimestamp(double(chest.cooldownTimestamp));
		child("iconElement")->setVisible(bool(row["element"]));
		if (row["element"])
			child<Sprite>("iconElement")->setSpriteFrame(gemRead::get_iconCamp(row["element"].toInt()), false);
		child("iconLock")->setVisible(isLocked);
		child<Sprite>("iconChest")->setOpacity(isResting || isLocked ? 120 : 255);
		shake(isComplete);
	}
	void showUnlockBarAni()
	{
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_bountyChest_refresh", .addToObj = child("nodeAni"), .isAutoRemove = true});
	}
	int index = 0;

private:
	// Turns the shaking and the light on or off, acting on a change alone.
	void shake(bool isComplete)
	{
		Ref<Node> icon = child("iconChest");
		// exchange stores the new state and returns the old. A second update with a complete chest
		// finds true and true and returns, so the running animation doesn't jump back to its
		// start.
		if (std::exchange(isShaking_, isComplete) == isComplete)
			return;
		icon->stopAllActions();
		// The action may have been stopped in mid-turn, which would leave the chest tilted.
		icon->setRotation(0);
		child("nodeLight")->removeAllChildren();
		if (!isComplete)
			return;
		icon->run(boxShake());
		ZadaDPlayCreatorAnim(*this, {.layout = "taskRewardsBoxShow", .addToObj = child("nodeLight"), .loop = true});
	}
	bool isShaking_ = false;
};

// The bounty chests at the side of the city, as long as it is in front.
class BountyChestMainView : public basePanel {
public:
	struct Args {
		bool slidesIn = false; // with the city's other side buttons
		static Args from(const Value &data) { return {data["slidesIn"].toBool()}; }
	};
	explicit BountyChestMainView(Node &layout) : basePanel(layout)
	{
		// The city behind stays visible and can still be touched, since this panel lies over it
		// all the time.
		setIsHidePrePanel(false);
		setSwallowTouches(false);
		// nodeLine is just the pattern that lines are cloned from.
		child("nodeLine")->setVisible(false);
	}
	void onInit(const Args &args)
	{
		if (!args.slidesIn)
			return;
		UIUtil::fadeInShowNode(child("nodeBountyChest"), {.fadeInTime = 0.13, .delayTime = 0.32});
		ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node), .animNodeName = "nodeBountyChest"});
	}

private:
	void onMessageListener() override
	{
		for (const char *changed :
			 {"MESSAGE_BOUNTYCHEST_DATA", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_SYSTEM_UNLOCK_SYNC", "MESSAGE_ALLIANCE_GETINFO",
			  "MESSAGE_ALLIANCE_EXIT_SUCCEED", "MESSAGE_ALLIANCE_CREATEORJOIN_SUCCEED", "MESSAGE_ALLIANCE_KICKEDOUT"})
			listen(changed, [this] { updateBountyChests(); });
		// Updates first, so that a line for a new chest exists and carries its index before the
		// effect looks for it.
		listen("MESSAGE_BOUNTYCHEST_DATAUPDATE", [this](const Value &message) {
			updateBountyChests();
			for (bountyChestListItem *line : bountyChests)
				if (message["isNew"].toBool() && message["chestData"]["index"] == line->index)
					line->showUnlockBarAni();
		});
		listen("MESSAGE_BOUNTYCHEST_UNLOCKVIEW_CLOSE", [this] { showUnlockAni(); });
		listen("MESSAGE_BOUNTYCHEST_GETAWARD",
			   [](const Value &message) { gameUtil::commonShowReward({.rewards = message["reward"]}); });
		// The first filling, so the lines don't wait for a message.
		updateBountyChests();
	}
	void onRestore() override { updateBountyChests(); }

	void showUnlockAni() // the first chests come one after the other
	{
		// Seconds: lines start at 0, 0.2, 0.4 and so on. As a fade lasts 0.24, the next begins
		// 0.04 before the last has ended.
		constexpr double apart = 0.2, comes = 0.24;
		for (size_t i = 0; i < bountyChests.size(); i++) {
			Node &line = bountyChests[i]->node;
			line.setCascadeOpacityEnabledEx(true);
			// Made transparent at once, or a later line would stand in full view until its delay
			// is over.
			line.setOpacity(0);
			line.run(
				sequence({delay(double(i) * apart), fadeIn(comes), call([one = bountyChests[i]] { one->showUnlockBarAni(); })}));
		}
	}

	void updateBountyChests()
	{
		// Stays empty while the system is locked, which hides the ground and the lines below.
		std::vector<BountyChestCtrl::BountyChestInfo> chests;
		if (ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::BOUNTYCHEST))
			chests = ctrl<BountyChestCtrl>().getChestInfos();
		child("nodeBountyChest")->setVisible(!chests.empty()); // its ground has an edge
		// Lines are added but not removed: after a drop from 3 chests to 2 the third is hidden and
		// used again later.
		while (bountyChests.size() < chests.size()) {
			Ref<Node> line = child("nodeLine")->clone();
			child("nodeBountyChest")->addChild(line, 0, "chest" + std::to_string(bountyChests.size() + 1));
			bountyChests.push_back(line->as<bountyChestListItem>());
		}
		for (size_t i = 0; i < bountyChests.size(); i++) {
			// A clone comes from the hidden pattern, so it has to be made visible here.
			bountyChests[i]->node.setVisible(i < chests.size());
			if (i < chests.size())
				bountyChests[i]->initData(chests[i]);
		}
	}

	// Plain pointers that own nothing: the line nodes belong to nodeBountyChest. Removing one
	// there would need its entry here removed too.
	std::vector<bountyChestListItem *> bountyChests;
};

const Screen<BountyChestMainView> bountyChestMainViewScreen{"BountyChestMainView"};

} // namespace

} // namespace game
