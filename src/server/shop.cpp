#include "server/shop.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/bag.h"
#include "server/campaign.h"
#include "server/heroShards.h"
#include "server/luck.h"
#include "server/skins.h"

#include <algorithm>

// The shop for coins. Some goods always stand there, others for a day. What stands on a shelf is kept whole, with its price:
// whatever becomes of the tables during the day, a lord pays what he has seen.
namespace server {

namespace {

constexpr int shopSystem = 15;

struct Goods {
	int goodsID = 0;
	Item thing, price; // a price of 0: it's free
	int64_t limit = 0, bought = 0;
	FIELDS(goodsID, thing, price, limit, bought)
};
struct Shelf {
	int shelf = 0;
	int64_t day = 0;
	std::vector<Goods> goods;
	std::optional<Item> renewal; // what other goods cost; none: there are none today, or none any more
	FIELDS(shelf, day, goods, renewal)
};
using Shelves = std::vector<Shelf>;

Shelves shelvesOf(Player &player)
{
	return engine::fromRecord<Shelves>(std::as_const(player).state("shopSync")["shelves"]);
}
void keep(Player &player, const Shelves &shelves)
{
	player.state("shopSync").set("shelves", engine::toRecord(shelves));
}

// The shelf that he sees, if it is still today's: nobody pays for what midnight has changed.
Shelf *shelfOf(Shelves &shelves, const Value &asked)
{
	auto found =
		std::ranges::find_if(shelves, [&](const Shelf &one) { return asked["shelf"] == one.shelf && asked["day"] == one.day; });
	return found == shelves.end() ? nullptr : &*found;
}

// The hero whose shards these are, as long as more of them are wanted.
std::optional<HeroShards> heroOf(const std::vector<HeroShards> &missing, const Item &thing)
{
	auto found = std::ranges::find(missing, thing.id, &HeroShards::shardID);
	return found == missing.end() ? std::nullopt : std::optional(*found);
}

// Shards of a hero who has come or is complete are worth nothing to a lord; nor is a pack of looks, once he has them all.
bool isWanted(Player &player, const Item &thing)
{
	const Value &row = player.world().table("item_base")[Value(thing.id)];
	if (row["activeUse"] == callsSomebody)
		return heroOf(missingHeroes(player), thing).has_value();
	std::vector<Item> choice = costs(row["parameter"].at(1)); // of a pack that lets him choose
	return isPackWanted(choice, player.count(thing), [&](const Item &look) { return hasLook(player, look.id); });
}

bool mayStand(Player &player, const Value &row)
{
	return (!row["from"] || isUnlocked(player, row["from"].toInt())) &&
		   (!row["until"] || !isUnlocked(player, row["until"].toInt())) &&
		   isWanted(player, costs(Value::list({row["item"]})).front());
}

// Fills a shelf anew. What has stood there today keeps its price, and how often it was bought. Of the goods that change, those
// come first that haven't stood there, then those that aren't sold out.
void fill(Player &player, Shelf &shelf)
{
	const Value &row = player.world().table("shop_shelf")[shelf.shelf], &coin = row["coin"];
	enum Rank { fresh, stood, filling };
	std::vector<Goods> staying;
	std::vector<std::pair<Rank, Goods>> changing;
	for (auto [id, one] : player.world().table("shop_goods").entries()) {
		if (one["shelf"] != shelf.shelf || !mayStand(player, one))
			continue;
		Goods goods{.goodsID = id.toInt(),
					.thing = costs(Value::list({one["item"]})).front(),
					.price = {coin.at(1).toInt(), coin.at(2).toWhole(), one["price"].toWhole()},
					.limit = one["limit"].toWhole()};
		auto before = std::ranges::find(shelf.goods, goods.goodsID, &Goods::goodsID);
		if (before != shelf.goods.end())
			goods = *before;
		if (one["stays"].toBool())
			staying.push_back(goods);
		else if (goods.bought < goods.limit)
			changing.push_back({one["fills"].toBool() ? filling : before != shelf.goods.end() ? stood : fresh, goods});
	}

	battle::NRand luck = luckOf(player, "shelf " + std::to_string(shelf.shelf), shelf.day * 2 + !shelf.renewal);
	for (int i = int(changing.size()) - 1; i > 0; i--)
		std::swap(changing[size_t(i)], changing[size_t(luck.RandomInt(0, i))]);
	std::ranges::stable_sort(changing, {}, &std::pair<Rank, Goods>::first);

	// Who has begun to collect a hero's shards finds him again.
	constexpr ptrdiff_t begun = 2;
	std::vector<HeroShards> missing = missingHeroes(player);
	auto shards = [&](const auto &one) {
		auto hero = heroOf(missing, one.second.thing);
		return hero ? hero->owned : 0;
	};
	for (auto place = changing.begin(); place != changing.end() && place - changing.begin() < begun; ++place)
		std::iter_swap(place, std::ranges::max_element(place, changing.end(), {}, shards));

	shelf.goods = std::move(staying);
	for (size_t i = 0; i < std::min(changing.size(), size_t(row["places"].toInt())); i++)
		shelf.goods.push_back(changing[i].second);
}

void fillAll(Player &player)
{
	Shelves shelves;
	for (auto [id, row] : player.world().table("shop_shelf").entries()) {
		Shelf &shelf = shelves.emplace_back(Shelf{.shelf = id.toInt(), .day = player.world().today()});
		if (row["renewal"])
			shelf.renewal = costs(Value::list({row["renewal"]})).front();
		fill(player, shelf);
	}
	keep(player, shelves);
}

void load(Player &player)
{
	if (shelvesOf(player).empty())
		fillAll(player);
}

void newDay(Player &player)
{
	fillAll(player);
	player.push("shopSync", player.state("shopSync").clone());
}

Answer shopBuy(Player &player, const Value &asked)
{
	if (!isUnlocked(player, shopSystem))
		return Answer::refused("WRONG_PARAMETER");
	Shelves shelves = shelvesOf(player);
	Shelf *shelf = shelfOf(shelves, asked);
	auto goods =
		shelf ? std::ranges::find(shelf->goods, asked["goodsID"].toInt(), &Goods::goodsID) : std::vector<Goods>::iterator();
	if (!shelf || goods == shelf->goods.end())
		return Answer::refused("SHOP_GOODS_GONE");
	std::vector<Item> reward;
	if (asked["bought"].toWhole() >= goods->bought) { // else he has paid already: a second tap
		if (goods->bought >= goods->limit)
			return Answer::refused("SHOP_SOLD_OUT");
		if (!isWanted(player, goods->thing))
			return Answer::refused("SHOP_NOT_NEEDED");
		if (goods->price.count && !player.pay({goods->price}))
			return Answer::refused("NOT_ENOUGH");
		goods->bought++;
		reward = {goods->thing};
		keep(player, shelves);
		player.give(reward);
	}
	return Value::table({{"goodsID", goods->goodsID}, {"bought", goods->bought}, {"reward", engine::toRecord(reward)}});
}

// Other goods, once a day. A second tap is told what stands there.
Answer shopRefresh(Player &player, const Value &asked)
{
	if (!isUnlocked(player, shopSystem))
		return Answer::refused("WRONG_PARAMETER");
	Shelves shelves = shelvesOf(player);
	Shelf *shelf = shelfOf(shelves, asked);
	if (!shelf)
		return Answer::refused("SHOP_GOODS_GONE");
	if (shelf->renewal) {
		if (!player.pay({*shelf->renewal}))
			return Answer::refused("NOT_ENOUGH");
		shelf->renewal.reset();
		fill(player, *shelf);
		keep(player, shelves);
	}
	return Value::table({{"shelf", engine::toRecord(*shelf)}});
}

const Register shop{
	{.name = "shop", .requests = {{"shopBuy", shopBuy}, {"shopRefresh", shopRefresh}}, .load = load, .playerNewDay = newDay}};

} // namespace

} // namespace server
