/*
 * Shows one shelf of goods at a time and turns a tap on a card into a request to buy. The tab bar
 * hands the shelf's number to show(), which stores it in shelf_; fill() then reads that shelf anew
 * and rebuilds the cards and the refresh button from it. Messages about goods, resources and
 * heroes lead back to fill(), so the view keeps no count of its own. Requests carry a copy of the
 * shelf as it stood at the tap.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/ConfigManager.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/things.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/commonView/items/GoodsCard.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

// Below the name: how far its hero is, that nobody needs another one, or how many are left.
Value noteOf(const ShopCtrl::Goods &goods)
{
	// The first match wins: a hero who is here already, then shards still being gathered, then a
	// thing that isn't wanted again, and the plain count last.
	HeroShards hero = shardsOf(Cost::from(goods.thing).id);
	if (hero.isHere)
		return i18nt("shop_hero_here");
	if (hero.heroID)
		return i18nt("shop_shards", {{"num", hero.owned}, {"need", hero.needed}});
	if (!ShopCtrl::isWanted(ItemInfo::from(goods.thing)))
		return i18nt("thing_owned");
	// With a limit of 5 and 3 bought the note counts 2 left; with 5 bought it says sold out.
	return i18nt(goods.bought < goods.limit ? "shop_left" : "shop_sold_out", {{"num", goods.limit - goods.bought}});
}

} // namespace

// The shop for coins: a shelf for each coin. Who taps buys one; only what takes weeks of saving asks first.
class ShopMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int shelf = 1;
		static Args from(const Value &data)
		{
			// The thing he looks for goes before a shelf named in the data. When getShelfWith()
			// gives 0, the shelf in "cfg" counts, and without that it is shelf 1.
			int with = ctrl<ShopCtrl>().getShelfWith(data["thing"].toWhole()); // what he is looking for
			return {with ? with : data["cfg"]["shelf"].toInt(1)};
		}
	};
	explicit ShopMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100615));
		std::vector<commonTagNode::Tag> tags;
		for (auto [shelf, row] : gConfig->getServerTable("shop_shelf").entries())
			tags.push_back({shelf, i18nt(row["name"]), gHintType::SHOP_TAB, shelf});
		child("nodeTagParent")
			->as<commonTagNode>()
			->initTagData({.tagList = tags,
						   .tagCallBack = [this](const Value &shelf) { show(shelf.toInt()); },
						   .iconWidth = 190,
						   .isAdaptWidth = false,
						   .isCenter = true});
		child("labTime")->as<LiveText>()->show([] {
			// Midnight is worked out inside the function, so a call after midnight counts towards
			// the next one and not towards one that has passed.
			int64_t midnight = TimeTools::ConversionTimeToTime_TomorrowZero(serviceFunctions::systemTime());
			return i18nt("shop_new_in", {{"time", timeLeftText(midnight)}});
		});
		btnRefresh->setClickCallback([this] { refresh(); });
	}
	void onInit(const Args &args) { child("nodeTagParent")->as<commonTagNode>()->changeCurrentTag(args.shelf); }
	void onJump(const Value &param) override { onInit(Args::from(param)); }
	Ref<Node> gameGuide_getTarget(const std::string &item) override // "free": what costs nothing today
	{
		if (item != "free")
			return topBarPanel::gameGuide_getTarget(item);
		const auto &goods = shelf_.goods;
		auto free = std::ranges::find_if(goods, [](const auto &one) { return one.isFree() && one.bought < one.limit; });
		// The list counts its children from 1 and the iterator's distance from 0: the third of the
		// goods has distance 2 and is child 4 - 1 = 3. Without free goods, or without a card for
		// them, there is no target.
		Ref<Node> card = free == goods.end() ? nullptr : list()->getChildByIndex(int(free - goods.begin()) + 1);
		return card ? childOf<Node>(*card, "btnBuy") : nullptr;
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_SHOP_DATA_RET", "MESSAGE_SHOP_REFRESH_RET", "MESSAGE_RESOURCE_CHANGE_SYNC",
									"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_NEW_HERO_SYNC"})
			listen(changed, [this] { fill(); });
		listen("MESSAGE_SHOP_GOODS_BUY_RET", [this](const Value &message) {
			TapGuard::screenHasChanged(); // a double click buys one
			fill();
			ZadaDShowCustomMsgTip(thingsOf(message["reward"]));
		});
	}
	void onRestore() override { fill(); }
	commonAutoScrollList *list() { return child<ScrollView>("scrollView")->as<commonAutoScrollList>(); }

	void show(int shelf)
	{
		// The number must be set before fill(), which uses it to fetch the shelf.
		shelf_.shelf = shelf;
		setTopBarResType({gConfig->getServerConfig("shop_shelf", shelf, true)["coin"].at(2).toWhole(), ResourceIDEnum::CRYSTAL});
		fill();
		// Only a choice of shelf goes back to the top. fill() leaves this out, so a purchase far
		// down doesn't send the player up again.
		child<ScrollView>("scrollView")->jumpToTop();
	}
	void fill()
	{
		// The exchange puts the new shelf in place and hands back the old one, so both days can be
		// compared. An old day of 0 means that no shelf had been read yet, and the first fill
		// isn't taken for a renewal.
		if (int64_t before = std::exchange(shelf_, ctrl<ShopCtrl>().getShelf(shelf_.shelf)).day; before && before != shelf_.day)
			renewedAt_ = director().scheduler().now();
		std::vector<Goods> cards;
		for (const ShopCtrl::Goods &one : shelf_.goods)
			cards.push_back({.thing = ItemInfo::from(one.thing),
							 .note = noteOf(one),
							 .price = Cost::from(one.price),
							 .isGone = one.bought >= one.limit || !ShopCtrl::isWanted(ItemInfo::from(one.thing)),
							 .buy = [this, one] { buy(one); }});
		auto scroll = child<ScrollView>("scrollView");
		list()->updateScrollView(
			cellsOf<GoodsCard>(
				child("itemGoods"), cards,
				[this, scroll](GoodsCard &card, const Goods &, int index) {
					// The index counts from 1, the goods from 0. This works only while cards keeps
					// the order and length of shelf_.goods.
					int goodsID = shelf_.goods[size_t(index) - 1].goodsID;
					card.setScroll(scroll);
					card.node.as<ShownRecord>()->id = goodsID;
					HintButton::extend(card.child<Button>("btnBuy"), gHintType::SHOP_ITEM).setHintConditionParam(goodsID);
				}),
			{.columns = 2, .paddingTop = 8, .paddingBottom = 8});
		// A shelf without a renewal price can't be renewed by hand, so its button is hidden.
		btnRefresh->setVisible(bool(shelf_.renewal));
		showPrice(*btnRefresh, Cost::from(shelf_.renewal));
	}
	void buy(const ShopCtrl::Goods &goods)
	{
		constexpr int64_t weeksOfSaving = 500;
		constexpr double unseen = 1.5; // he has chosen among yesterday's goods, and midnight has put others under his finger
		// If the goods changed at 100.0, a tap at 101.2 is turned away and one at 101.5 goes
		// through. Before any change renewedAt_ is empty and holds nothing back.
		if (renewedAt_ && director().scheduler().now() - *renewedAt_ < unseen)
			return ZadaDShowMsgTip(i18nt("shop_goods_gone"));
		Cost price = Cost::from(goods.price);
		// Shelf and goods are copied, because fill() may replace shelf_ while the question is
		// still open.
		auto pay = [shelf = shelf_, goods] { ctrl<ShopCtrl>().reqBuy(shelf, goods); };
		auto ask = [this, price, pay, name = ResourceHelper::getName(ItemInfo::from(goods.thing))] {
			gUIMgr->showBox<ItemBuyTip>(
				{.cost = price, .msg = i18nt("shop_buy_question", {{"name", i18nt(name)}}), .handler = {*this, pay}});
		};
		// Free goods are checked against an empty cost. A price of 499 pays at once, one of 500
		// asks first. The cast to std::function is needed since two different lambdas have no
		// common type for the choice.
		ZadaDShowConditionBuyLimit(*this, {.cost = goods.isFree() ? Value::list() : price.toValue(),
										   .handler = price.count < weeksOfSaving ? std::function<void()>(pay) : ask});
	}
	void refresh()
	{
		ZadaDShowConditionBuyLimit(*this, {.cost = Cost::from(shelf_.renewal).toValue(),
										   .handler = [shelf = shelf_] { ctrl<ShopCtrl>().reqRefresh(shelf); },
										   .titleID = "shop_new_goods",
										   .msg = i18nt("shop_new_question")});
	}

	ShopCtrl::Shelf shelf_; // as it is shown
	// When fill() last saw the day change, in the scheduler's time, which buy() compares with.
	std::optional<double> renewedAt_;
	Ref<Button> btnRefresh = child<Button>("btnRefresh");
};

const Screen<ShopMainView> shopMainViewScreen{"ShopMainView"};

} // namespace game
