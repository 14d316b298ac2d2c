/*
 * Sells what won chapters and the raiders' event have put on offer, in two scrolling lists and
 * through a button on the map. Both lists ask their controller for gift IDs in getGifts, and the
 * shared base turns these into rows, so a subclass decides which goods there are and which stand
 * first. The order is worked out anew at every refill, so the preferred goods stay on top after a
 * message has changed the stock. The button passes its chapter on to the first list.
 */
#include "app/game/battleChapterView/ChapterPackageNode.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>

namespace game {

namespace {

class PackageItem : public View {
public:
	using Record = int64_t; // a row of gift_config_new
	explicit PackageItem(Node &on) : View(on)
	{
		// The gift is read at the tap and not here, where giftID_ is still 0; init has to run
		// before a row can sell anything.
		child<Button>("btnBuy")->setClickCallback([this] { ctrl<DiamondCtrl>().buy(giftID_); });
	}
	void init(const int64_t &giftID, int)
	{
		giftID_ = giftID;
		Value row = tradeRead::getGiftCfg(giftID);
		setLocalString(child<Label>("labName"), i18nt(row["name"]));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["content"]), .parent = child("layoutReward"), .scale = 0.74});
		// The SDK is asked by payment ID and also gets the price of the table; what the button
		// shows is the text it gives back.
		child<Button>("btnBuy")->setTitleText(
			gGameSDK->getProductPricrInfo(row["paymentID"].toWhole(), row["price"].toText()).text);
	}

private:
	int64_t giftID_ = 0;
};

// A list of goods, as long as they are on sale.
class PackageList : public touchPanel {
protected:
	explicit PackageList(Node &layout) : touchPanel(layout) {}
	virtual std::vector<int64_t> getGifts() const = 0;
	// To be called from onInit once the subclass has stored what getGifts sorts by. Later messages
	// go to fill alone, so postGiftUIOpen runs once per gift at the opening and not again with
	// each change of the stock.
	void open()
	{
		fill();
		for (int64_t giftID : getGifts())
			ctrl<DiamondCtrl>().postGiftUIOpen(giftID);
	}
	void fill()
	{
		auto gifts = getGifts();
		child("labEmpty")->setVisible(gifts.empty());
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<PackageItem>(child("itemPackage"), gifts));
	}
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_TRADE_PACKAGE_UPDATE", "MESSAGE_ACTIVITY_BATTLE_MAP_SYNC"})
			listen(changed, [this] { fill(); });
		listen("MESSAGE_TRADE_DIAMOND_PAY_STATE", [this](const Value &message) {
			child<ScrollView>("scrollView")->setTouchEnabled(!message["isLoad"].toBool()); // the store is busy
		});
	}
};

// What won chapters have put on sale, those of one chapter first.
class PackageListMainCityView : public PackageList {
public:
	struct Args {
		int chapterID = 0;
		static Args from(const Value &data) { return {data["chapterID"].toInt()}; }
	};
	explicit PackageListMainCityView(Node &layout) : PackageList(layout) {}
	void onInit(const Args &args)
	{
		chapterID_ = args.chapterID;
		open();
	}

private:
	std::vector<int64_t> getGifts() const override
	{
		auto gifts = ctrl<ChapterBattleCtrl>().getChapterGiftList();
		// Stable, so both groups keep the controller's order: gifts of chapters 3, 5, 3, 7 become
		// 5, 3, 3, 7 when chapterID_ is 5. With 0 the gifts of numbered chapters don't match and
		// stay in the order they came in.
		std::stable_partition(gifts.begin(), gifts.end(),
							  [this](int64_t giftID) { return tradeRead::getGiftCfg(giftID)["chapterID"] == chapterID_; });
		return gifts;
	}
	int chapterID_ = 0;
};
const Screen<PackageListMainCityView> packages{"PackageListMainCityView"};

// What is sold while raiders are about.
class VikingPackageView : public PackageList {
public:
	struct Args {
		int64_t giftID = 0; // stands first
		// The data is the bare gift ID here, not a table with a named field as in the list of the
		// chapters.
		static Args from(const Value &data) { return {data.toWhole()}; }
	};
	explicit VikingPackageView(Node &layout) : PackageList(layout) {}
	void onInit(const Args &args)
	{
		first_ = args.giftID;
		open();
	}

private:
	std::vector<int64_t> getGifts() const override
	{
		auto gifts = ctrl<ActivityBattleMapCtrl>().getGiftList();
		// An ID that is no longer in the list matches nothing: no row is added for it and the
		// order stays as it was.
		std::ranges::stable_partition(gifts, [this](int64_t giftID) { return giftID == first_; });
		return gifts;
	}
	int64_t first_ = 0;
};
const Screen<VikingPackageView> raidersPackages{"VikingPackageView"};

} // namespace

ChapterPackageNode::ChapterPackageNode(Node &layout) : baseView(layout)
{
	child<Button>("btnPackage")->setActionTarget(child("packageBody"));
	child("nodePackageAni")->addChild(ZadaDCreatAnimation("effect_talent_point_back"));
	child<Button>("btnPackage")->setClickCallback([this] {
		gUIMgr->showBox("PackageListMainCityView", Value::table({{"chapterID", chapterID_}}));
	});
}

void ChapterPackageNode::onMessageListener()
{
	for (const char *changed : {"MESSAGE_TRADE_PACKAGE_UPDATE", "MESSAGE_TRADE_PRODUCT_LIST_UPDATE", "MESSAGE_CHAPTER_DATA_SYNC"})
		listen(changed, [this] { update(); });
	// The messages tell of changes alone, so the present state has to be fetched once at the
	// start.
	update();
}

void ChapterPackageNode::setChapterID(int chapterID)
{
	chapterID_ = chapterID;
	update();
	Ref<Node> body = child("packageBody");
	body->setCascadeOpacityEnabledEx(true);
	// Ends a run that is still going when the chapter changes quickly; otherwise two of them would
	// work on the same opacity and scale.
	body->stopAllActions();
	body->setOpacity(0);
	body->setScale(0.3);
	// The body grows from 0.3 to 1.2 in 0.27 seconds, fully visible by then, and settles at 1 in
	// another 0.17.
	body->run(together({fadeIn(0.27), sequence({scaleTo(0.27, 1.2), scaleTo(0.17, 1)})}));
}

void ChapterPackageNode::update()
{
	auto gifts = ctrl<ChapterBattleCtrl>().getChapterGiftList(chapterID_);
	// While a guide runs the node stays hidden even if there are goods.
	node.setVisible(!gifts.empty() && !gGameGuide->hasGuide());
	// front() needs a list that isn't empty. For a chapter the first gift lends its name; for the
	// whole map, chapter 0, a common text stands there.
	if (!gifts.empty())
		setLocalString(child<Label>("labPackageName"),
					   i18nt(chapterID_ ? tradeRead::getGiftCfg(gifts.front())["name"] : Value(870026)));
}

} // namespace game
