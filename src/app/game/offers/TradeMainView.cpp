#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

namespace {

enum Shelf { CRYSTALS = 1, PACKS };

// Goods for money: what they hold, how often one may still have them, and their price.
class TradeItem : public View {
public:
	using Record = int64_t; // a row of gift_config_new
	explicit TradeItem(Node &on) : View(on)
	{
		child<Button>("btnBuy")->setClickCallback([this] { ctrl<DiamondCtrl>().buy(giftID_); });
	}
	void init(const int64_t &giftID, int)
	{
		giftID_ = giftID;
		Value row = tradeRead::getGiftCfg(giftID);
		int64_t most = row["buyLimit"].toWhole();
		setLocalString(child<Label>("labName"), i18nt(row["name"]));
		child("labLimit")->setVisible(most > 0);
		setLocalString(child<Label>("labLimit"), i18nt("trade_left", {{"num", most - ctrl<DiamondCtrl>().getBuyCount(giftID)}}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["content"]), .parent = child("rowReward"), .scale = 0.74});
		child<Button>("btnBuy")->setVisible(ctrl<DiamondCtrl>().isGiftOnSale(giftID));
		child<Button>("btnBuy")->setTitleText(
			gGameSDK->getProductPricrInfo(row["paymentID"].toWhole(), row["price"].toText()).text);
		UIUtil::updateTotalPayPoint(*child("btnBuy"), giftID);
	}
	void setScroll(const Ref<ScrollView> &list)
	{
		child<Button>("btnBuy")->setSwallowTouches(false);
		child<Button>("btnBuy")->setCheckScroll(list);
	}

private:
	int64_t giftID_ = 0;
};

// What may be bought now. Packs of events and won chapters come and go; those of the event that led here stand first.
std::vector<int64_t> goodsOn(int shelf, int activityID)
{
	std::vector<int64_t> goods;
	if (shelf == PACKS) {
		for (int64_t giftID : tradeRead::getEventGifts(0))
			if (!ctrl<ActivityCenterCtrl>().getActivity(tradeRead::getGiftCfg(giftID)["activityID"].toInt()).isEnd())
				goods.push_back(giftID);
		std::stable_partition(goods.begin(), goods.end(),
							  [&](int64_t giftID) { return tradeRead::getGiftCfg(giftID)["activityID"] == activityID; });
		for (int64_t giftID : ctrl<ChapterBattleCtrl>().getChapterGiftList())
			goods.push_back(giftID);
	}
	const Value row = gConfig->getClientConfig("trade_shelf", shelf, true);
	for (const Value &giftID : row["goodsID"].items())
		goods.push_back(giftID.toWhole());
	std::erase_if(goods, [](int64_t giftID) { return ctrl<DiamondCtrl>().isGiftBuyFull(giftID); });
	return goods;
}

} // namespace

// The shop where crystals and packs are bought for money. On a device without a store it says so, and shows what there would be.
class TradeMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int shelf = 0, activityID = 0; // none: crystals
		static Args from(const Value &data)
		{
			int activityID = data["activityID"].toInt();
			if (int groupID = data["ID"].toInt())
				activityID = gConfig->getServerConfig("cycle_time", groupID, true)["activityID"].toInt();
			return {activityID ? int(PACKS) : data["cfg"]["shelf"].toInt(), activityID};
		}
	};
	explicit TradeMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100628));
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::CRYSTAL});
		std::vector<commonTagNode::Tag> tags;
		for (auto [shelf, row] : gConfig->getClientTable("trade_shelf").entries())
			tags.push_back({shelf, i18nt(row["name"])});
		child("nodeTagParent")
			->as<commonTagNode>()
			->initTagData({.tagList = tags,
						   .tagCallBack = [this](const Value &shelf) { show(shelf.toInt()); },
						   .iconWidth = 200,
						   .isAdaptWidth = false,
						   .isCenter = true});
	}
	void onInit(const Args &args)
	{
		activityID_ = args.activityID;
		child("nodeTagParent")->as<commonTagNode>()->changeCurrentTag(args.shelf ? args.shelf : int(CRYSTALS));
		gGameSDK->reportEnterGameStore();
	}
	void onJump(const Value &param) override { onInit(Args::from(param)); }

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_TRADE_PACKAGE_UPDATE", "MESSAGE_TRADE_PRODUCT_LIST_UPDATE",
									"MESSAGE_ACTIVITY_CENTER_SYNC", "MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT"})
			listen(changed, [this] { refresh(); });
		listen("MESSAGE_TRADE_DIAMOND_PAY_STATE",
			   [this](const Value &message) { child("blockBuying")->setVisible(message["isLoad"].toBool()); });
	}
	void onRestore() override
	{
		child("blockBuying")->setVisible(false);
		refresh();
	}
	void show(int shelf)
	{
		shelf_ = shelf;
		refresh();
		child<ScrollView>("scrollView")->jumpToTop();
		for (int64_t giftID : goodsOn(shelf_, activityID_))
			ctrl<DiamondCtrl>().postGiftUIOpen(giftID);
	}
	void refresh()
	{
		auto goods = goodsOn(shelf_, activityID_);
		bool hasStore =
			std::any_of(goods.begin(), goods.end(), [](int64_t giftID) { return ctrl<DiamondCtrl>().isGiftOnSale(giftID); });
		child("nodeNoStore")->setVisible(!hasStore);
		setLocalString(child<Label>("labNoStore"), i18nt(goods.empty() ? Value("trade_empty") : 470103));
		auto list = child<ScrollView>("scrollView");
		list->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<TradeItem>(child("itemGoods"), goods,
							   [list](TradeItem &item, const int64_t &, int) { item.setScroll(list); }),
			{.paddingTop = 10, .paddingBottom = 10});
	}
	int shelf_ = 0, activityID_ = 0;
};

const Screen<TradeMainView> tradeMainViewScreen{"TradeMainView"};

} // namespace game
