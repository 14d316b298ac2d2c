/*
 * Shows the state of one subscription and offers at most one action for it: fetching today's
 * present or buying. The buttons only send requests through SubscribeCtrl and DiamondCtrl; their
 * results come back as messages, and update() then works out texts and buttons anew from the
 * controllers and the store.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// What a subscription brings, how long it still runs, and today's present. Where no store is, nothing can be bought.
class SubscribeNewMainView : public touchPanel {
public:
	explicit SubscribeNewMainView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnBuy")->setClickCallback([] { ctrl<DiamondCtrl>().buy(month); });
		child<Button>("btnGet")->setClickCallback([] { ctrl<SubscribeCtrl>().reqSubscribeReward(); });
	}
	void onInit()
	{
		// The daily things depend only on the constant product, so they are made once here and
		// left out of update().
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(tradeRead::getSubscriptionCfg(month)["daily"]), .parent = child("rowDaily")});
		update();
		ctrl<DiamondCtrl>().postGiftUIOpen(month);
	}

private:
	// The configuration row, the purchase and the notice that the offer was opened must all name
	// this same product.
	static constexpr int64_t month = 780001;

	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_TRADE_SUBSCRIBE_UPDATE", "MESSAGE_TRADE_PRODUCT_LIST_UPDATE"})
			listen(changed, [this] { update(); });
		// The buy button takes no touches while a payment is loading, and takes them again with
		// the message that it isn't.
		listen("MESSAGE_TRADE_DIAMOND_PAY_STATE",
			   [this](const Value &message) { child<Button>("btnBuy")->setTouchEnabled(!message["isLoad"].toBool()); });
	}
	void onRestore() override { update(); }

	void update()
	{
		constexpr double day = 86400;
		auto &subscription = ctrl<SubscribeCtrl>();
		// Negative once the end has passed, which update() treats like no subscription.
		double left = subscription.getEndTime() - double(ctrl<TimeCtrl>().getServerTime());
		bool isForever = subscription.isSubscribeForever();
		setLocalString(child<Label>("labState"),
					   isForever  ? i18nt("subscribe_forever")
					   : left > 0 ? i18nt("subscribe_left", {{"num", std::max(1, int(std::lround(left / day)))}})
								  : i18nt("subscribe_none"));
		Value ware = tradeRead::getSubscriptionCfg(month);
		bool isSold = bool(gGameSDK->getProductByPaymentID(ware["paymentID"].toWhole()));
		// A present that waits comes first and hides the other two. Then a subscription without
		// end needs no offer; otherwise the store's product decides between the button and the
		// note.
		child("btnGet")->setVisible(subscription.canGet());
		child("btnBuy")->setVisible(!subscription.canGet() && !isForever && isSold);
		child("labNoStore")->setVisible(!subscription.canGet() && !isForever && !isSold);
		Value price = gGameSDK->getProductPricrInfo(ware["paymentID"].toWhole(), ware["price"].toText()).text;
		child<Button>("btnBuy")->setLocalTitleText(i18nt("subscribe_buy", {{"price", price}, {"num", ware["days"]}}));
	}
};

const Screen<SubscribeNewMainView> subscribeNewMainViewScreen{"SubscribeNewMainView"};

} // namespace game
