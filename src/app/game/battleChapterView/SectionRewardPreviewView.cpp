/*
 * Lists the groups of things that a stage may drop, one cell for each group. onInit() takes the
 * group ids from the stage's rewardDetail, looks each up in the drop_group table and hands the
 * rows to the scroll list, whose cells fill themselves through init().
 */
#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/text/Label.h"

namespace game {

namespace {

// A group of things of which one comes at a time.
class RewardPoolItem : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &pool, int)
	{
		setLocalString(child<Label>("labPoolName"), i18nt(pool["name"]));
		setLocalString(child<Label>("labPoolDesc"), i18nt(pool["desc"]));
		Value things = Value::list();
		// The first two fields of an entry are left out; fields 2, 3 and 4 make up the thing to
		// show, so an entry needs at least five.
		for (const Value &item : pool["items"].items())
			things.push(Value::list({item.at(2), item.at(3), item.at(4)}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(things), .parent = child("layoutReward"), .scale = 0.8});
	}
};

// What a stage may bring besides its rewards.
class SectionRewardPreviewView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		static Args from(const Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit SectionRewardPreviewView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		setLocalString(child<Label>("txtTitle"), i18nt(724999));
	}
	void onInit(const Args &args)
	{
		std::vector<Value> pools;
		// Groups appear in the order of the stage's own list, and a group named twice there is
		// shown twice.
		for (const Value &id : mainSectionRead::getCfg(args.sectionID)["rewardDetail"].items())
			pools.push_back(gConfig->getServerConfig("drop_group", id, true));
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<RewardPoolItem>(child("nodeChest"), pools));
	}
};
const Screen<SectionRewardPreviewView> sectionRewardPreviewViewScreen{"SectionRewardPreviewView"};

} // namespace

} // namespace game
