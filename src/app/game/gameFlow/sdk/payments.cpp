/*
 * Starts the pay kit, fetches the store's lists, builds orders and brings back the store's
 * verdict. takeList fills the tables of products and subscriptions, and orders and prices look
 * goods up in the product table, so a product list must have come, now or in an earlier run,
 * before anything can be ordered. getPurchaseInfo and getSubscriptonInfo build the order through
 * orderOf; pay sends it and waits for the answer. Goods are tied to the store by a payment ID in
 * the game's tables, from which the store's product ID follows.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/read/paymentRead.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/FirstChargeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "server/ResourceEnum.h"
#include "server/ServerEnum.h"

#include <cstdio>

// Buying: what the store offers, and its verdict on an order.
namespace game {

namespace {

constexpr const char *productListKey = "product_list-string";
constexpr const char *zone = "0";
constexpr auto channelToPayChannel = lookup<std::string_view, int>(
	{{"AppStore", ZVKPexSDKEnum::payChannel::applePay}, {"googleplay", ZVKPexSDKEnum::payChannel::googlePay}});

std::string amount(int64_t hundredths) // 499: "4.99", 500: "5"
{
	// %g drops trailing zeros, and ten significant digits keep the cents up to 99999999.99.
	char text[40];
	std::snprintf(text, sizeof text, "%.10g", static_cast<double>(hundredths) / 100);
	return text;
}

Value businessInfo()
{
	auto &player = ctrl<PlayerBaseCtr>();
	return Value::table({{"gameUid", player.getPlayerID()}, {"zoneId", zone}, {"serverId", player.getServerID()}});
}

bool isDigit(char letter)
{
	return letter >= '0' && letter <= '9';
}

// The pay kit's order for goods of one table.
std::optional<Value> orderOf(const char *table, const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime,
							 Value business, Value &product)
{
	Value goods = gConfig->getServerConfig(table, nGoodsID, true);
	int64_t paymentID = goods["paymentID"].toWhole();
	Value payment = paymentRead::getCfg(paymentID);
	// The caller gets this too, as getSubscriptonInfo takes the currency from it.
	product = gGameSDK->getProductByPaymentID(paymentID);
	// An order needs the goods, their payment and the store's own entry; the log names the first
	// of these that is missing.
	if (!goods || !payment || !product) {
		log("not for sale: " + std::to_string(nGoodsID) + " (" +
			(!goods     ? table
			 : !payment ? "payment_config"
						: "the store's list") +
			")");
		return {};
	}
	using Channel = ZVKPexSDKEnum::payChannel;
	return Value::table({{"productId", paymentRead::getProductID(paymentID)},
						 {"productQuantity", "1"},
						 {"bizInfo", Json::encode(business)},
						 {"gameOrderSn", sOrderID},
						 {"extensionInfo", ""},
						 {"goodsId", std::to_string(nGoodsID)},
						 {"payChannel", int(device().platform == "android" ? Channel::googlePay : Channel::applePay)},
						 {"goodsQuantity", "1"},
						 {"goodsAmount", amount(payment["price"].toWhole())},
						 {"orderCreated", nCreateTime}});
}

} // namespace

// --- listeners, from the start of the client on

Tab GameSDK::tabPayInit()
{
	Value args = Value::table();
	// A channel outside the table starts the pay kit without a payChannel.
	if (auto channel = channelToPayChannel.find(gSDKMgr->getChannel()))
		args.set("payChannel", *channel);
	return Tab{{"s1", [args](Context &c) { c.call("s2", tabSDK(MethodName_PayKit_init, args)); }},
			   {"s2_event", [](Context &, const Value &message) {
					const Value told = message["response"]["args"];
					if (message["event"] == "sdk_event" && told["action"] == int(ZVKPexSDKEnum::paykitCallBackAction::init))
						log(told["success"] ? "the pay kit has started" : "the pay kit doesn't start");
					return false;
				}}};
}

Tab GameSDK::tabRequestBizInfo()
{
	return Tab{{"s1", [](Context &c) { c.call("s2", tabSDK(MethodName_PayKit_requestBizInfo)); }},
			   {"s2_event", [](Context &, const Value &) {
					// Whatever event comes from s2 counts as a request, and its content isn't
					// looked at. Before there is a player, it stays unanswered.
					if (!hasCtrl<PlayerBaseCtr>())
						return false;
					Value info = businessInfo();
					info.set("level", ctrl<PlayerBaseCtr>().getLevel());
					info.set("vipLevel", ctrl<PlayerBaseCtr>().getVIPLevel());
					info.set("goodsDetail", "");
					gPexToSDK->Pex2SDK(MethodName_PayKit_onBizInfoResponse, Value::table({{"bizInfo", Json::encode(info)}}));
					return false;
				}}};
}

// --- what the store offers

// A list that can't be had leaves the old one; one that the store refuses empties it.
Flow<> GameSDK::takeList(Context &c, std::string method, Value args, Value GameSDK::*list)
{
	Value answer = co_await c.call("list", tabSDK(method, args));
	if (!answer)
		co_return;
	// Emptied before the verdict is read, so a refusal leaves no old products behind. The early
	// return above keeps them when no answer came at all.
	this->*list = Value::table();
	const Value told = answer["args"];
	if (!told["isSuccess"]) {
		log("the store gives no list");
		co_return;
	}
	Value products = told["productList"];
	// The products may come as JSON text or as a ready value.
	if (products.isText())
		products = Json::decode(products.text()).value;
	for (const Value &product : products.items())
		(this->*list).set(product["productId"].toText(), product);
	// Subscriptions end here: only the product list is saved and announced. The saved copy is what
	// getProduct reads in a later run until a new list is in.
	if (list != &GameSDK::tProductList || !products)
		co_return;
	localSettings().setItem(productListKey, Json::encode(tProductList));
	send("MESSAGE_TRADE_PRODUCT_LIST_UPDATE");
}

Tab GameSDK::tabGetProductList()
{
	Value args = Value::table({{"productIds", paymentRead::getProductIDList()}});
	return flow(this, &GameSDK::takeList, std::string(MethodName_PayKit_requestProductList), args, &GameSDK::tProductList);
}
Tab GameSDK::tabGetSubscriptionList()
{
	Value args = Value::table({{"productIds", Value::list()}});
	return flow(this, &GameSDK::takeList, std::string(MethodName_PayKit_requestSubscriptionList), args,
				&GameSDK::tSubscriptonList);
}
// Fills the same table as tabGetSubscriptionList, so the later answer of the two replaces the
// earlier one.
Tab GameSDK::tabGetSubscriptionStatus()
{
	Value args = Value::table({{"productIds", Value::list()}});
	return flow(this, &GameSDK::takeList, std::string(MethodName_PayKit_requestSubscriptionStatus), args,
				&GameSDK::tSubscriptonList);
}

bool hasStore()
{
	// A desktop counts as having a store only if its bridge knows the purchase method.
	return !device().isDesktop() || gPexToSDK->knows(MethodName_PayKit_purchase);
}

bool lacksStore(int systemID)
{
	using SystemDef::SystemID;
	if (hasStore())
		return false;
	switch (systemID) {
	case SystemID::TRADE: return true;
	// A first charge reward that is ready to be taken needs no store, so this system stays
	// available then; so does a subscription that is still running.
	case SystemID::FIRSTCHARGE: return ctrl<FirstChargeCtrl>().getRewardStatus() != FirstChargeStatusEnum::HAVE_REWARD;
	case SystemID::SUBSCRIBE: return !ctrl<SubscribeCtrl>().isRunning();
	default: return false;
	}
}

void GameSDK::getProductList()
{
	safeCall(tabGetProductList(), "getProductList");
}

Value GameSDK::getProduct(const Value &productID) const
{
	std::string id = productID.toText();
	// Without a store the saved list isn't consulted, and the result is whatever the current table
	// holds.
	if (tProductList.has(id) || !hasStore())
		return tProductList[id];
	return Json::decode(localSettings().getItem(productListKey).toText()).value[id]; // of an earlier run
}

Value GameSDK::getProductByPaymentID(int64_t paymentID) const
{
	return getProduct(paymentRead::getProductID(paymentID));
}

GameSDK::Price GameSDK::getProductPricrInfo(int64_t paymentID, const std::string &price) const
{
	// The given price stands in when the store has no displayPrice for this product.
	std::string text = getProductByPaymentID(paymentID)["displayPrice"].toText(price), plain;
	for (size_t i = 0; i < text.size(); i++) // commas part thousands; one before the last two digits is a decimal point
		if (text[i] != ',')
			plain += text[i];
		else if (size_t end = text.find_first_not_of("0123456789", i + 1);
				 std::min(end, text.size()) == i + 3 && (end == text.npos || text[end] != ',')) {
			// Points are removed only from the first digit on, so that one in a currency sign
			// stays: "Rs.1.234,56" becomes "Rs.1234.56".
			size_t first = std::min(plain.find_first_of("0123456789"), plain.size());
			plain.erase(std::remove(plain.begin() + long(first), plain.end(), '.'), plain.end()); // these part thousands then
			plain += '.';
		}
	size_t begin = 0;
	while (begin < plain.size() && !isDigit(plain[begin]))
		begin++;
	// The number, the sign before it and the full text: "US$1,234.56" gives 1234.56, "US$" and the
	// text unchanged. A sign behind the number stays in the text only.
	return {std::strtod(plain.c_str() + begin, nullptr), plain.substr(0, begin), text};
}

Value GameSDK::transToGoodsDetail(const Value &content)
{
	Value items = Value::table();
	int64_t gold = 0;
	for (const Value &reward : content.items()) {
		// A reward may be a list, read by place, or a table, read by name.
		auto field = [&](const char *name, int place) { return (reward.isList() ? reward.at(place) : reward[name]).toWhole(); };
		if (field("type", 1) == ResourceTypeEnum::CRYSTAL)
			gold = field("count", 3);
		else
			items.set(Value(field("id", 2)), items[Value(field("id", 2))].toWhole() + field("count", 3));
	}
	return Value::table({{"items", items}, {"gold", gold}});
}

// --- paying

std::optional<Value> GameSDK::getPurchaseInfo(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime) const
{
	if (!hasStore() || !hasCtrl<PlayerBaseCtr>())
		return {};
	Value business = businessInfo(), product;
	// Has to be set before orderOf, which encodes the business values into the order's text.
	if (auto pushID = ctrl<DiamondCtrl>().getGiftPushID(nGoodsID))
		business.set("pushId", *pushID);
	return orderOf("gift_config_new", sOrderID, nGoodsID, nCreateTime, business, product);
}

std::optional<Value> GameSDK::getSubscriptonInfo(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime) const
{
	if (!hasStore() || !hasCtrl<PlayerBaseCtr>())
		return {};
	Value product;
	auto info = orderOf("gift_pay", sOrderID, nGoodsID, nCreateTime, businessInfo(), product);
	// The currency is the one that the store names for the product, not one from the game's
	// tables.
	if (info)
		info->set("goodsCurrency", product["currency"]);
	return info;
}

Flow<GameSDK::Purchase> GameSDK::pay(Context &c, std::string method, std::optional<Value> info)
{
	// Without an order the SDK isn't called, and the caller gets a default Purchase, the same as
	// when no answer comes.
	if (!info)
		co_return Purchase();
	Value args = Value::table({{"payInfo", *info}});
	Value answer = co_await c.call("purchase", tabSDK(method, args));
	if (!answer)
		co_return Purchase();
	const Value told = answer["args"];
	// An answer that names no state gives -1.
	Purchase purchase{told["purchaseState"].toInt(-1), told["message"].toText()};
	log("the store says " + std::to_string(purchase.purchaseState) + " " + purchase.message);
	co_return purchase;
}

TabOf<GameSDK::Purchase> GameSDK::tabPurchase(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime)
{
	// The order is built when the tab is made, not when it runs, so the product must be known by
	// then.
	return flow(this, &GameSDK::pay, std::string(MethodName_PayKit_purchase), getPurchaseInfo(sOrderID, nGoodsID, nCreateTime));
}
TabOf<GameSDK::Purchase> GameSDK::tabSubscribe(const std::string &sOrderID, int64_t nGoodsID, int64_t nCreateTime)
{
	return flow(this, &GameSDK::pay, std::string(MethodName_PayKit_subscribe),
				getSubscriptonInfo(sOrderID, nGoodsID, nCreateTime));
}

void GameSDK::setGameReviewing(bool bReviewing)
{
	log(std::string("the store's review is ") + (bReviewing ? "on" : "off"));
	gPexToSDK->Pex2SDK(MethodName_SDK_setGameReviewing, Value::table({{"isReviewing", bReviewing}}));
}
void GameSDK::restoreTransaction()
{
	// The reply of the bridge isn't used here, nor in setGameReviewing.
	gPexToSDK->Pex2SDK(MethodName_PayKit_restoreTransaction);
}

} // namespace game
