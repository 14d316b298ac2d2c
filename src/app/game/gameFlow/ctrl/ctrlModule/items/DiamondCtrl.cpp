/*
 * Takes a purchase from the click to the store's answer, and shows what was delivered. buy checks
 * whether a purchase may start and runs order as a sub of the UI context; order asks the server
 * for an order, hands it to the store and tells the result by message. The goods themselves come
 * later by push, so paid_ bridges the time between payment and delivery. The counts in bought_
 * come only from the server and decide on limits and on whether a payment has arrived.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/uiDeque.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "engine/files/Codes.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/Http.h"

namespace game {

const Controller<DiamondCtrl> diamondCtrlEntry{"DiamondCtrl", Stage::EARLY};

void DiamondCtrl::buy(int64_t goodsId, const std::string &request, const Value &fields)
{
	if (!gSDKMgr->isOpenPay()) // of test builds
		return ZadaDShowMsgTip(i18nt("pay_closed"));
	if (lacksStore(SystemDef::SystemID::TRADE))
		return ZadaDShowMsgTip(i18nt(470103));
	// The sub's name is the lock: while order runs under it, further calls end here without a
	// word.
	if (gUIContext->hasSub("payOrder")) // one at a time: a second tap pays for nothing
		return;
	if (isOnItsWay(goodsId))
		ZadaDShowMsgTip(i18nt("pay_on_its_way"));
	else
		gUIContext->call("payOrder", tabCreatorPayOrder(goodsId, request, fields));
}

bool DiamondCtrl::isOnItsWay(int64_t goodsId) const
{
	constexpr int64_t longest = 10; // seconds; then he may buy it again, whatever has become of it
	// If he had bought it twice and paid at 100, it is on its way until the count is no longer 2
	// or the server's time reaches 110.
	auto paid = paid_.find(goodsId);
	return paid != paid_.end() && paid->second.before == getBuyCount(goodsId) &&
		   ctrl<TimeCtrl>().getServerTime() < paid->second.time + longest;
}

Tab DiamondCtrl::tabCreatorPayOrder(int64_t goodsId, const std::string &request, const Value &fields)
{
	return flow(this, &DiamondCtrl::order, goodsId, request, fields);
}

// The request and the fields are taken by value, because the coroutine goes on after its caller's
// arguments are gone.
Flow<> DiamondCtrl::order(Context &c, int64_t goodsId, std::string request, Value fields)
{
	gSDKMgr->logEvent(ZVKLogEventEnum::Pay::PurchaseSource,
					  Value::table({{"source", ctrl<SourceMgr>().getSource()}, {"goodsId", goodsId}}));
	// A clone, so that goodsId isn't written into the caller's table.
	Value message = fields ? fields.clone() : Value::table();
	message.set("goodsId", goodsId);
	send("MESSAGE_TRADE_DIAMOND_PAY_STATE", {{"isLoad", true}});
	// Has to be read before the order. The count may rise while the store is still open, and read
	// afterwards it would make delivered goods look as if they were on their way.
	int64_t before = getBuyCount(goodsId);
	RequestResult made = co_await c.call("order", gGameServer->tabRequest(request, message));
	GameSDK::Purchase purchase;
	if (made.code < 0) // nothing was ordered
		ZadaDShowMsgTip(i18nt("pay_no_answer"));
	// A code above 0 skips both branches: there is no tip from here and the store isn't opened,
	// but the two messages below still go out.
	if (made.code == 0) {
		if (int64_t pushID = made.content["pushID"].toWhole())
			pushIDs_[goodsId] = pushID;
		std::string orderId = made.content["orderId"].toText();
		int64_t now = ctrl<TimeCtrl>().getServerTime();
		auto store = tradeRead::getSubscriptionCfg(goodsId) ? gGameSDK->tabSubscribe(orderId, goodsId, now)
															: gGameSDK->tabPurchase(orderId, goodsId, now);
		purchase = co_await c.call("store", store);
	}
	// Remembered before the messages go out, so that a listener who buys again at once already
	// meets the entry.
	if (purchase.purchaseState == 0)
		paid_[goodsId] = {before, ctrl<TimeCtrl>().getServerTime()};
	send("MESSAGE_TRADE_DIAMOND_PAY_STATE", {{"isLoad", false}});
	send("MESSAGE_TRADE_SDK_PURCHASE_RESULT", {{"purchaseState", purchase.purchaseState}, {"goodsId", goodsId}});
}

void DiamondCtrl::postGiftUIOpen(int64_t goodsId)
{
	// Without an address in the server's config nothing is reported.
	if (gSvrConfig->offerReportAddr.empty())
		return;
	const auto &player = ctrl<PlayerBaseCtr>();
	std::vector<std::pair<std::string, std::string>> fields{{"click", "1"},
															{"createtime", std::to_string(ctrl<TimeCtrl>().getServerTime())},
															{"game", ZadaDGetPackageName()},
															{"gid", std::to_string(goodsId)},
															{"level", std::to_string(player.getLevel())},
															{"platform", engine::device().platform},
															{"serverid", std::to_string(player.getServerID())},
															{"uid", player.getPlayerID()},
															{"usercenterid", player.getUserID()}};
	// The sign is made of the values alone, in the order of the list above, with the key behind
	// them. Adding, dropping or moving a field changes it; sign itself is added afterwards and
	// isn't part of the sum.
	std::string all;
	for (auto &[name, value] : fields)
		all += value;
	fields.emplace_back("sign", engine::md5(all + gSvrConfig->offerReportKey));
	engine::http().send(*this, {.url = gSvrConfig->offerReportAddr, .method = "POST", .fields = std::move(fields)},
						[](const engine::HttpAnswer &) {});
}

std::optional<int64_t> DiamondCtrl::getGiftPushID(int64_t goodsId) const
{
	auto found = pushIDs_.find(goodsId);
	return found == pushIDs_.end() ? std::nullopt : std::optional(found->second);
}

int64_t DiamondCtrl::getBuyCount(int64_t goodsId) const
{
	auto found = bought_.find(goodsId);
	return found == bought_.end() ? 0 : found->second;
}

bool DiamondCtrl::isGiftBuyFull(int64_t goodsId) const
{
	// A limit of 0 means none. With a limit of 3, two purchases leave it open and the third closes
	// it.
	int64_t most = tradeRead::getGiftCfg(goodsId)["buyLimit"].toWhole();
	return most && getBuyCount(goodsId) >= most;
}

bool DiamondCtrl::isGiftOnSale(int64_t goodsId) const
{
	// The store has to know the product, and the player's limit must not be reached.
	return gGameSDK->getProductByPaymentID(tradeRead::getGiftCfg(goodsId)["paymentID"].toWhole()) && !isGiftBuyFull(goodsId);
}

void DiamondCtrl::resetData(bool backToLogin)
{
	bought_.clear();
	pushIDs_.clear();
	paid_.clear();
	if (backToLogin) // where waiting boxes go, too
		untold_.clear();
}

void DiamondCtrl::onMessageRegister()
{
	push("payBoughtSync", [this](const Value &content) {
		// The push carries the whole list, so goods that are missing from it count 0 again.
		bought_.clear();
		for (const Value &goods : content["goods"].items())
			bought_[goods["goodsId"].toWhole()] = goods["count"].toWhole();
		send("MESSAGE_TRADE_PACKAGE_UPDATE");
	});
	push("payDeliver", [this](const Value &content) {
		const std::string news = content["news"].toText();
		if (!untold_.insert(news).second) // a link that was mended tells again what waits here
			return;
		// Holds copies of the reward and the name, because it may run long after the push. The
		// server hears newsSeen only when the box is shown, not when it is queued.
		auto show = [this, reward = content["reward"], news] {
			untold_.erase(news);
			gameUtil::commonShowReward({.rewards = reward});
			request("newsSeen", Value::table({{"what", news}}));
		};
		if (!gameUtil::isChatInFront())
			return show();
		// While the chat is in front the box waits in the queue, and leaves it before the reward
		// opens.
		gUiDeque->addDeque(*this, uiDequeType::POP_2 * UIBOXMAX, [show](int id) {
			gUiDeque->closeDeque(id);
			show();
		});
	});
}

} // namespace game
