/*
 * Fills the boxes that explain a cycle event: the deeds that bring points, the chests for repeated
 * openings, and what one opening may bring. The first two share CycleTimeBox and call its begin()
 * before anything else, because it stores the groupID_ that they read afterwards. Names, rules and
 * rewards come from activityCycleTimeRead, the player's progress from ActivityCycleTimeCtrl. The
 * box of deeds also follows later data through its message; the third hands the event's row to
 * BountyChestRewardListView.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/bountyChestViews/BountyChestRewardListView.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/offers/cycleTime.h"
#include "engine/draw/Sprite.h"

namespace game {

namespace {

// What explains the event's chest: its name, its banner, and how long it is still there.
class CycleTimeBox : public touchPanel {
public:
	struct Args {
		int groupID = 0;
		static Args from(const Value &data) { return {data["groupID"].toInt()}; }
	};

protected:
	explicit CycleTimeBox(Node &layout) : touchPanel(layout) {}
	void begin(int groupID)
	{
		groupID_ = groupID;
		Value row = activityCycleTimeRead::getCycleTimeCfg(groupID);
		setLocalString(child<Label>("txtTitle"), i18nt(row["activityName"]));
		// The picture of the name is optional: a row without a positive namePic hides it, and the
		// written title is set in either case.
		child("imgTitle")->setVisible(row["namePic"].toWhole() > 0);
		if (row["namePic"].toWhole() > 0)
			setLocalSpriteFrame(child<Sprite>("imgTitle"), i18nt(row["namePic"]));
		child<Sprite>("bgBanner")->setSpriteFrame(row["tipsPic"].toText(), false);
		// The clock icon is switched in the same function that gives the text, so both change
		// together when the event settles while the box is open.
		child<Label>("labTime")->as<LiveText>()->show([this, groupID] {
			child("iconTime")->setVisible(!isCycleSettled(groupID));
			return cycleTimeLeft(groupID);
		});
	}
	void onRestore() override { child<Label>("labTime")->as<LiveText>()->refresh(); }
	int groupID_ = 0;
};

// Which deeds bring points, how often the player has done them, and the points that came of it.
class CycleTimeDescView : public CycleTimeBox {
public:
	explicit CycleTimeDescView(Node &layout) : CycleTimeBox(layout) {}
	void onInit(const Args &args)
	{
		begin(args.groupID);
		update();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_CYCLE_DATA_SYNC", [this] { update(); });
	}
	void update()
	{
		auto deeds = ctrl<ActivityCycleTimeCtrl>().getEventDataList(groupID_);
		if (deeds.empty()) // the event is over: they stay as they were
			return;
		// Two lines are filled, so further deeds are cut off. This has to come after the check for
		// an empty list, because resize would turn that into two blank deeds and overwrite what is
		// shown.
		deeds.resize(2);
		for (size_t i = 0; i < deeds.size(); i++) {
			Value row = activityCycleTimeRead::getTimeEventCfgByID(deeds[i].eventID);
			Ref<Node> line = child("nodeDeed" + std::to_string(i + 1));
			setLocalString(line->find<Label>("labTaskName"), i18nt(row["taskName"]));
			setLocalString(line->find<Label>("labRule"), cycleEventRule(deeds[i].eventID));
			line->find<Label>("labTotal")->setString(groupThousands(deeds[i].total));
			// The points aren't part of the deed's data; they are worked out from its count and
			// its row.
			line->find<Label>("labScore")->setString(ZadaDGetThousandsDivideStr(cyclePointsOf(deeds[i].total, row)));
		}
	}
};
const Screen<CycleTimeDescView> desc{"CycleTimeDescView"};

// A chest that comes after so many openings: ticked when it has been claimed, marked when it is the next one.
class CycleTimeDetailItem : public View {
public:
	struct Record {
		int index = 0, openTimes = 0, countChestIndex = 0;
		ItemInfo reward;
	};
	using View::View;
	void init(const Record &chest, int)
	{
		constexpr double dim = 125, full = 255;
		// Chests before countChestIndex have been claimed. With 3, chests 1 and 2 are ticked and
		// dimmed, 3 is marked as the next, and 4 onwards look plain. An index beyond the last
		// chest leaves them all ticked and none marked.
		bool isTaken = chest.index < chest.countChestIndex;
		child<Label>("labNum")->setString("x" + std::to_string(chest.openTimes));
		child("nodeChosen")->setVisible(chest.index == chest.countChestIndex);
		child("spHook")->setVisible(isTaken);
		Ref<Node> thing = child("CommonItemView");
		thing->as<CommonItemView>()->init(chest.reward);
		// Needed for the opacity to reach the parts of the item and not stop at its outer node.
		thing->setCascadeOpacityEnabledEx(true);
		thing->setOpacity(isTaken ? dim : full);
	}
};

// The chests that come after so many openings.
class CycleTimeDetailView : public CycleTimeBox {
public:
	explicit CycleTimeDetailView(Node &layout) : CycleTimeBox(layout) {}
	void onInit(const Args &args)
	{
		begin(args.groupID);
		Value row = activityCycleTimeRead::getCycleTimeCfg(groupID_);
		setLocalString(child<Label>("labDesc"), i18nt(row["rewardDes"]));
		std::vector<CycleTimeDetailItem::Record> chests;
		// Chests count from 1 up to and including the highest index; if that is 0, the list stays
		// empty. Each record carries the same countChestIndex, so that a cell can tell its state
		// without asking the controller.
		for (int i = 1; i <= activityCycleTimeRead::getMaxOpenIndex(groupID_); i++)
			chests.push_back({i, activityCycleTimeRead::getOpenTime(groupID_, i),
							  ctrl<ActivityCycleTimeCtrl>().getCountChestIndex(groupID_),
							  ItemInfo::from(activityCycleTimeRead::getTimesReward(groupID_, i))});
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<CycleTimeDetailItem>(child("nodeItem"), chests));
	}
};
const Screen<CycleTimeDetailView> detail{"CycleTimeDetailView"};

// What one opening may bring, pool by pool.
class CycleTimeRewardList : public BountyChestRewardListView {
public:
	using Args = CycleTimeBox::Args;
	explicit CycleTimeRewardList(Node &layout) : BountyChestRewardListView(layout) {}
	void onInit(const Args &args)
	{
		// The base view expects a row of pools and this screen is opened with a group, so the
		// group's row is looked up first.
		BountyChestRewardListView::onInit({.cfg = activityCycleTimeRead::getCycleTimeCfg(args.groupID)});
	}

private:
	void onExitPanel() override { gUIMgr->resetNextDelayHideTime(); }
};
const Screen<CycleTimeRewardList> pools{"CycleTimeRewardList", "BountyChestRewardListView"};

} // namespace

} // namespace game
