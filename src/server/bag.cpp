#include "server/bag.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/subscription.h"

#include <set>

// The bag: things are opened, eaten, sold, put together and made into others.
namespace server {

namespace {

constexpr int noUse = 0, use = 1, useSell = 2, sell = 4, onlyUse = 7; // what a row's activeUse allows, beside callsSomebody
constexpr int choice = 10013;                                         // its logic: the player chooses
constexpr int64_t secondsOfDay = 86400, feastDays = 3;

const Value &rowOf(Player &player, int64_t itemID)
{
	return player.world().table("item_base")[Value(itemID)];
}

void add(std::vector<Item> &goods, const std::vector<Item> &more, int64_t times)
{
	for (Item item : more) {
		item.count *= times;
		goods.push_back(item);
	}
}

bool hasExpired(Player &player, int64_t itemID)
{
	auto end = expiryOf(player, itemID);
	return end && end <= player.now();
}

// The things of a choice that the player wants; nothing when he may not have them.
std::vector<Item> chosen(const Value &parameter, const Value &indexes)
{
	std::vector<Item> options = costs(parameter.at(1)), goods;
	std::set<int64_t> places;
	for (const Value &index : indexes.items())
		places.insert(index.toWhole());
	if (places.size() != indexes.size() || static_cast<int64_t>(places.size()) > parameter.at(2).toWhole())
		return {};
	for (int64_t place : places) {
		if (place < 1 || place > static_cast<int64_t>(options.size()))
			return {};
		goods.push_back(options[static_cast<size_t>(place) - 1]);
	}
	return goods;
}

Answer itemUse(Player &player, const Value &asked)
{
	std::vector<Item> used, goods;
	int64_t days = 0;
	bool isForever = false;
	for (const Value &wish : asked["items"].items()) {
		int64_t id = wish["itemCfgID"].toWhole(), num = wish["num"].toWhole();
		const Value &row = rowOf(player, id);
		int allowed = row["activeUse"].toInt();
		int64_t most = row["maxUse"].toWhole();
		if (num < 1 || (most && num > most) || (allowed != use && allowed != useSell && allowed != onlyUse))
			return Answer::refused("WRONG_PARAMETER");
		if (hasExpired(player, id))
			return Answer::refused("ITEM_EXPIRED");
		if (player.count({ResourceTypeEnum::ITEM, id}) < num) // before anything is multiplied by it
			return Answer::refused("NOT_ENOUGH");
		used.push_back({ResourceTypeEnum::ITEM, id, num});
		if (int64_t lasts = row["days"].toWhole()) {
			isForever |= lasts < 0;
			days += lasts * num;
			continue;
		}
		bool isChoice = row["logic"] == choice;
		std::vector<Item> content = isChoice ? chosen(row["parameter"], asked["indexes"]) : costs(row["parameter"]);
		if (content.empty())
			return Answer::refused("WRONG_PARAMETER");
		add(goods, content, num);
	}
	if (used.empty())
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay(used))
		return Answer::refused("NOT_ENOUGH");
	if (days)
		subscribe(player, isForever ? -1 : days);
	player.give(goods);
	return Value::table({{"reward", engine::toRecord(goods)}});
}

// What one of a thing brings for it: paid, then given so many times.
Answer turn(Player &player, const std::vector<Item> &cost, const std::vector<Item> &into, int64_t times, const char *field)
{
	constexpr int64_t most = 1000000;
	if (times < 1 || times > most || cost.empty() || into.empty())
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> price, goods;
	add(price, cost, times);
	add(goods, into, times);
	if (!player.pay(price))
		return Answer::refused("NOT_ENOUGH");
	player.give(goods);
	return Value::table({{field, engine::toRecord(goods)}});
}

Answer itemSell(Player &player, const Value &asked)
{
	int64_t id = asked["itemCfgID"].toWhole();
	const Value &row = rowOf(player, id);
	int allowed = row["activeUse"].toInt(noUse);
	int64_t pays = row["sellStyle"].toWhole();
	if (!pays || (allowed != sell && allowed != useSell))
		return Answer::refused("WRONG_PARAMETER");
	return turn(player, {{ResourceTypeEnum::ITEM, id, 1}}, {{int(pays % 10000), pays, row["sellvalue"].toWhole()}},
				asked["num"].toWhole(), "reward");
}

Answer itemSynthesis(Player &player, const Value &asked)
{
	int64_t id = asked["itemCfgID"].toWhole();
	const Value &row = rowOf(player, id), &whole = player.world().table("item_synthesis")[row["parameter"]];
	if (row["activeUse"] != callsSomebody || !whole)
		return Answer::refused("WRONG_PARAMETER");
	return turn(player, {{ResourceTypeEnum::ITEM, id, whole["synthesisCount"].toWhole()}}, costs(Value::list({whole["product"]})),
				asked["num"].toWhole(), "reward");
}

Answer itemExchange(Player &player, const Value &asked)
{
	const Value &recipe = player.world().table("item_exchange")[asked["composeID"]];
	return turn(player, costs(recipe["compositionFormula"]), {{ResourceTypeEnum::ITEM, recipe["itemCfgID"].toWhole(), 1}},
				asked["num"].toWhole(), "resources");
}

// What has come to its end is taken away from who is there to hear it: at the login, and at midnight.
void takeExpired(Player &player)
{
	std::vector<Item> gone;
	for (auto [id, count] : std::map(player.items()))
		if (count > 0 && hasExpired(player, id)) {
			gone.push_back({ResourceTypeEnum::ITEM, id, count});
			player.pay({gone.back()});
			player.state("itemExpiry").remove(Value(id));
		}
	if (!gone.empty())
		pushExpired(player, gone);
}

void load(Player &player)
{
	takeExpired(player);
	Value items = Value::list();
	for (auto &[id, count] : std::map(player.items()))
		if (count > 0)
			items.push(Value::table({{"itemCfgID", id}, {"num", count}, {"expiredTime", expiryOf(player, id)}}));
	player.push("itemSync", Value::table({{"itemChanges", items}}));
}

void newDay(Player &player)
{
	if (player.isOnline())
		takeExpired(player);
}

const Register bag{
	{.name = "bag",
	 .requests = {{"itemUse", itemUse}, {"itemSell", itemSell}, {"itemSynthesis", itemSynthesis}, {"itemExchange", itemExchange}},
	 .load = load,
	 .playerNewDay = newDay}};

} // namespace

int64_t expiryOf(Player &player, int64_t itemID)
{
	if (!rowOf(player, itemID)["expiredTimeID"])
		return 0;
	Value ends = player.state("itemExpiry");
	if (!player.count({ResourceTypeEnum::ITEM, itemID})) { // the next one is fresh
		ends.remove(Value(itemID));
		return 0;
	}
	if (!ends.has(Value(itemID)))
		ends.set(Value(itemID), player.now() + feastDays * secondsOfDay);
	return ends[Value(itemID)].toWhole();
}

bool isBattleItem(World &world, int64_t itemID)
{
	return bool(world.table("battle_item_skill")[world.table("item_base")[itemID]["parameter"]]);
}

void pushExpired(Player &player, const std::vector<Item> &gone)
{
	player.push("thingsExpired", Value::table({{"things", engine::toRecord(gone)}}));
}

} // namespace server
