#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/bag.h"

#include <algorithm>
#include <set>

// The bag has room for so many kinds of things; more is bought.
namespace server {

namespace {

const Value &rules(Player &player)
{
	return player.world().table("bag_variable")[1];
}

int64_t roomOf(Player &player)
{
	return rules(player)["room"].toWhole() + player.state("bagRoomSync")["bought"].toWhole() * rules(player)["step"].toWhole();
}

Answer bagBuyRoom(Player &player, const Value &asked)
{
	Value state = player.state("bagRoomSync");
	int64_t bought = state["bought"].toWhole();
	if (asked["bought"].toWhole() < bought) // paid already
		return {};
	std::vector<Item> prices = costs(rules(player)["prices"]);
	if (bought >= static_cast<int64_t>(prices.size()))
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({prices[static_cast<size_t>(bought)]}))
		return Answer::refused("NOT_ENOUGH");
	state.set("bought", bought + 1);
	player.push("bagRoomSync", state.clone());
	return {};
}

const Register bagRoom{{.name = "bagRoom", .requests = {{"bagBuyRoom", bagBuyRoom}}}};

} // namespace

std::vector<Item> fittedInto(Player &player, std::vector<Item> things)
{
	std::set<int64_t> kinds;
	for (auto [id, count] : player.items())
		if (count > 0)
			kinds.insert(id);
	int64_t room = roomOf(player);
	for (Item &thing : things) {
		if (thing.type != ResourceTypeEnum::ITEM || kinds.contains(thing.id))
			continue;
		const Value &row = player.world().table("item_base")[Value(thing.id)];
		if (static_cast<int64_t>(kinds.size()) < room || !row["sellvalue"].toWhole()) // what nobody buys is kept
			kinds.insert(thing.id);
		else
			thing = {.type = ResourceTypeEnum::GOLD,
					 .id = row["sellStyle"].toWhole(),
					 .count = row["sellvalue"].toWhole() * thing.count};
	}
	return things;
}

} // namespace server
