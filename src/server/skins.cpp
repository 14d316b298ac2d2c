#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/bag.h"

// Skins are owned once, for some days or for good. Whoever has one for good already gets something else.
namespace server {

namespace {

constexpr int64_t secondsOfDay = 86400;

Value recordOf(const Value &skins, int64_t id)
{
	for (const Value &skin : skins.items())
		if (skin["lookID"] == id)
			return skin;
	return {};
}

void replace(Player &player, int64_t id)
{
	const Value &table = player.world().table("resource_replace");
	int type = ResourceTypeEnum::SKIN;
	const Value &own = table[Value(std::to_string(type) + "_" + std::to_string(id))];
	std::vector<Item> things = costs((own ? own : table[Value(type)])["list"]);
	player.give(things);
	player.push("skinReplaced", Value::table({{"id", id}, {"things", engine::toRecord(things)}}));
}

void give(Player &player, const Item &item)
{
	const Value &row = player.world().table("decorate")[Value(item.id)];
	int64_t days = row["limitTime"].toWhole();
	Value skins = player.state("skinSync")["skins"];
	for (int64_t i = 0; i < std::min<int64_t>(item.count, 100); i++) {
		Value owned = recordOf(skins, item.id);
		if (owned && !owned["timestamp"].toWhole()) {
			replace(player, item.id);
			continue;
		}
		if (!owned) {
			owned = Value::table({{"lookID", item.id}, {"type", row["type"]}});
			skins.push(owned);
		}
		owned.set("timestamp", days ? std::max(owned["timestamp"].toWhole(), player.now()) + days * secondsOfDay : 0);
		player.push("skinChange", Value::table({{"skins", Value::list({owned.clone()})}}));
	}
}

void takeExpired(Player &player)
{
	Value state = player.state("skinSync"), kept = Value::list();
	std::vector<Item> gone;
	for (const Value &skin : state["skins"].items())
		if (int64_t end = skin["timestamp"].toWhole(); end && end <= player.now())
			gone.push_back({ResourceTypeEnum::SKIN, skin["lookID"].toWhole(), 1});
		else
			kept.push(skin);
	if (gone.empty())
		return;
	state.set("skins", kept);
	pushExpired(player, gone);
}

void newDay(Player &player)
{
	if (!player.isOnline())
		return;
	takeExpired(player);
	player.push("skinSync", player.state("skinSync").clone());
}

const Register skins{{.name = "skins", .load = takeExpired, .gives = {{ResourceTypeEnum::SKIN, give}}, .playerNewDay = newDay}};

} // namespace

} // namespace server
