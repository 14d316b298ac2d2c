#include "server/pay.h"

#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>

// Goods for money: an order is made here, paid in the store, and delivered when the store says so.
namespace server {

namespace {

constexpr int64_t storeSeconds = 2; // a store that pays by itself takes that long
constexpr const char *wares = "bought ";

const Value &goodsOf(Player &player, int64_t goodsId) // or a subscription
{
	const Value &goods = player.world().table("gift_config_new")[Value(goodsId)];
	return goods ? goods : player.world().table("gift_pay")[Value(goodsId)];
}

int64_t bought(Player &player, int64_t goodsId)
{
	for (const Value &goods : player.state("payBoughtSync")["goods"].items())
		if (goods["goodsId"] == goodsId)
			return goods["count"].toWhole();
	return 0;
}

void countBought(Player &player, int64_t goodsId)
{
	int64_t count = bought(player, goodsId) + 1;
	Value state = player.state("payBoughtSync"), all = Value::list();
	for (const Value &goods : state["goods"].items())
		if (goods["goodsId"] != goodsId)
			all.push(goods);
	all.push(Value::table({{"goodsId", goodsId}, {"count", count}}));
	state.set("goods", all);
	player.push("payBoughtSync", state.clone());
}

std::string keep(Player &player, Value delivered) // until he has seen it; gives its name
{
	Value orders = player.state("orders");
	orders.set("delivered", orders["delivered"].toWhole() + 1);
	std::string news = wares + orders["delivered"].toText();
	delivered.set("news", news);
	player.state("untold").set(news, delivered);
	return news;
}

// He may be away, or the link break this very moment: then he hears of it when he is back.
void tell(Player &player, const std::string &news)
{
	if (const Value &delivered = std::as_const(player).state("untold")[news])
		player.push("payDeliver", delivered.clone());
}

} // namespace

void giveBought(Player &player, int64_t goodsId)
{
	std::vector<Item> content = costs(goodsOf(player, goodsId)["content"]);
	player.give(content);
	tell(player, keep(player, Value::table({{"goodsId", goodsId}, {"reward", engine::toRecord(content)}})));
}

namespace {

void deliver(Player &player, const std::string &orderId)
{
	Value orders = player.state("orders")["open"], order = orders[orderId];
	if (!order)
		return; // done already
	orders.remove(orderId);
	int64_t goodsId = order["goodsId"].toWhole();
	countBought(player, goodsId);
	const Value &goods = goodsOf(player, goodsId), &payment = player.world().table("payment_config")[goods["paymentID"]];
	player.happened({.what = DeedEnum::GOODS_BOUGHT, .which = goodsId});
	player.happened({.what = DeedEnum::MONEY_PAID, .count = payment["price"].toWhole(), .which = goodsId});
	for (const Feature &feature : features())
		if (feature.paid && feature.paid(player, order))
			return;
	giveBought(player, goodsId);
}

void load(Player &player) // what the store has paid while the server was down
{
	for (auto [orderId, order] : player.state("orders")["open"].entries())
		if (player.world().isStoreOpen)
			player.world().later(storeSeconds, [&player, id = orderId.toText()] { deliver(player, id); });
	if (Value former = std::as_const(player).state("orders")["untold"]) { // where it waited in older kingdoms
		player.state("orders").set("untold", {});
		for (const Value &delivered : former.items())
			keep(player, delivered.clone());
	}
	for (auto [news, delivered] : std::as_const(player).state("untold").entries())
		if (news.toText().starts_with(wares))
			player.world().later(storeSeconds, [&player, news = news.toText()] { tell(player, news); });
}

// What an event sells is counted anew each time that it comes.
void stageBegan(World &world, Activity &event)
{
	for (auto &player : world.people()) {
		Value left = Value::list();
		const Value &all = std::as_const(*player).state("payBoughtSync")["goods"];
		for (const Value &goods : all.items())
			if (goodsOf(*player, goods["goodsId"].toWhole())["activityID"] != event.id)
				left.push(goods.clone());
		if (event.stageCurrent != 1 || left.size() == all.size())
			continue;
		player->state("payBoughtSync").set("goods", left);
		player->push("payBoughtSync", player->state("payBoughtSync").clone());
	}
}

const Register pay{{.name = "pay", .requests = {{"payCreateOrder", createOrder}}, .load = load, .stageBegan = stageBegan}};

} // namespace

static Answer told(Player &player, const Value &orderId, int64_t goodsId)
{
	int64_t pushID = 0;
	for (const Value &gift : std::as_const(player).state("tradePackageSync")["gifts"].items())
		if (gift["goodsId"] == goodsId)
			pushID = gift["giftGroupID"].toWhole();
	return Value::table({{"orderId", orderId}, {"pushID", pushID}});
}

Answer createOrder(Player &player, const Value &asked)
{
	int64_t goodsId = asked["goodsId"].toWhole();
	const Value &goods = goodsOf(player, goodsId);
	if (!player.world().isStoreOpen || !goods)
		return Answer::refused("WRONG_PARAMETER");
	for (const Value &order : std::as_const(player).state("orders")["open"].items())
		if (order["goodsId"] == goodsId) // asked again before they have come: that is one wish, and is paid once
			return told(player, order["orderId"], goodsId);
	int64_t most = goods["buyLimit"].toWhole(); // 0: as often as one likes
	const Value &condition = goods["condition"], &event = goods["activityID"];
	bool isOnSale = (!most || bought(player, goodsId) < most) && (!condition || isMet(player, condition)) &&
					(!event || player.world().calendar().activity(event.toInt()));
	if (!isOnSale)
		return Answer::refused("WRONG_PARAMETER");
	Value orders = player.state("orders");
	int64_t number = orders["last"].toWhole() + 1;
	std::string orderId = std::to_string(player.uid()) + "-" + std::to_string(number);
	orders.set("last", number);
	if (!orders["open"])
		orders.set("open", Value::table());
	Value(orders["open"]).set(orderId, Value::table({{"orderId", orderId}, {"goodsId", goodsId}, {"asked", asked.clone()}}));
	player.world().later(storeSeconds, [&player, orderId] { deliver(player, orderId); });
	return told(player, orderId, goodsId);
}

} // namespace server
