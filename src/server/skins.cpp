#include "server/skins.h"

#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/attributes.h"
#include "server/bag.h"
#include "server/login.h"
#include "server/tailor.h"

#include <algorithm>

// Looks: suits, heads and scenes of the lord, looks of partners and heroes. Each is owned once, for some days or for good, and
// several decorations may bring the same one. Whoever has it for good already gets something else. What has run out is taken
// off at that moment, also from who is away; he hears of it when he comes back.
namespace server {

namespace {

constexpr int64_t secondsOfDay = 86400;
constexpr int64_t usualLook = 1; // of a partner, and of what stands behind somebody

const Value &rowOf(Player &player, int64_t id)
{
	return player.world().table("decorate")[Value(id)];
}

Value recordOf(Player &player, int64_t lookID) // shared with the state; nothing: he hasn't got it
{
	for (const Value &skin : player.state("skinSync")["skins"].items())
		if (skin["lookID"] == lookID)
			return skin;
	return {};
}

bool isOver(Player &player, const Value &skin)
{
	int64_t end = skin["timestamp"].toWhole();
	return end && end <= player.now();
}

Value partnerOf(Player &player, int64_t partnerID) // nothing: no partner of his
{
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["partnerID"] == partnerID && partner["isGet"].toBool())
			return partner;
	return {};
}

// --- wearing

// Which number tells that a lord wears something of that kind; null for what others wear.
int *placeOf(Lord &lord, int type)
{
	switch (type) {
	case SkinTypeEnum::KING_SUIT: return &lord.suitID;
	case SkinTypeEnum::KING_HEAD: return &lord.headID;
	case SkinTypeEnum::KING_HEAD_FRAME: return &lord.headFrameID;
	default: return nullptr;
	}
}

void tellPartner(Player &player, const Value &partner)
{
	player.push("beautyChange", Value::table({{"partners", Value::list({partner.clone()})}}));
}

// What heroes and partners wear helps the kingdom, as long as they wear it.
void countBonuses(Player &player)
{
	std::map<int, int64_t> sums;
	for (const Hero &hero : player.lord().heroInfos)
		if (int64_t inspired = hero.skinID ? rowOf(player, hero.skinID)["powerInspiration"].toWhole() : 0)
			sums[AttributeTypeEnum::TRAIN_COLLECT_EX_PRECENT] += inspired;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		for (const Value &one : rowOf(player, partner["lookID"].toWhole())["attributes"].items())
			sums[one.at(1).toInt()] += one.at(2).toWhole();
	setAttributes(player, looksSource, sums);
}

// False: who would wear it isn't there.
bool putOn(Player &player, int64_t lookID)
{
	const Value &row = rowOf(player, lookID);
	int type = row["type"].toInt();
	if (int *place = placeOf(player.lord(), type)) {
		*place = int(lookID);
	} else if (type == SkinTypeEnum::KING_BACK_GROUND) {
		player.state("wardrobe").set("backgroundID", lookID);
	} else if (type == SkinTypeEnum::PARTER_SKIN) {
		Value partner = partnerOf(player, row["partnerID"].toWhole());
		if (!partner)
			return false;
		partner.set("lookID", lookID);
		tellPartner(player, partner);
		countBonuses(player);
		return true;
	} else if (type == SkinTypeEnum::HERO_SKIN) {
		Hero *hero = player.lord().hero(row["heroID"].toInt());
		if (!hero)
			return false;
		hero->skinID = int(lookID);
		player.heroChanged(*hero);
		countBonuses(player);
		return true;
	} else {
		return false;
	}
	tellLord(player);
	return true;
}

// From whoever wears it.
void takeOff(Player &player, int64_t lookID)
{
	const Value &row = rowOf(player, lookID);
	int type = row["type"].toInt();
	if (int *place = placeOf(player.lord(), type); place && *place == lookID) {
		*place = 0;
		tellLord(player);
	} else if (type == SkinTypeEnum::KING_BACK_GROUND && backgroundOf(player) == lookID) {
		player.state("wardrobe").set("backgroundID", usualLook);
		tellLord(player);
	} else if (Value partner = partnerOf(player, row["partnerID"].toWhole()); partner && partner["lookID"] == lookID) {
		partner.set("lookID", usualLook);
		tellPartner(player, partner);
		countBonuses(player);
	} else if (Hero *hero = player.lord().hero(row["heroID"].toInt()); hero && hero->skinID == lookID) {
		hero->skinID = 0;
		player.heroChanged(*hero);
		countBonuses(player);
	}
}

Answer skinWear(Player &player, const Value &asked)
{
	int64_t lookID = asked["lookID"].toWhole();
	Value skin = recordOf(player, lookID);
	if (!skin || isOver(player, skin))
		return Answer::refused("SKIN_NOT_OWNED");
	if (!asked["isOn"].toBool())
		takeOff(player, lookID);
	else if (!putOn(player, lookID))
		return Answer::refused("SKIN_NOBODY");
	return {};
}

// --- owning

bool takeExpired(Player &player, bool isThere) // false: there was nothing to take
{
	Value state = player.state("skinSync"), kept = Value::list();
	std::vector<Item> gone;
	for (const Value &skin : state["skins"].items())
		if (isOver(player, skin))
			gone.push_back({ResourceTypeEnum::SKIN, skin["lookID"].toWhole(), 1});
		else
			kept.push(skin);
	for (const Item &skin : gone)
		takeOff(player, skin.id);
	if (gone.empty() || !isThere)
		return !gone.empty();
	state.set("skins", kept);
	pushExpired(player, gone);
	return true;
}

void watch(Player &player, const Value &skin)
{
	World &world = player.world();
	if (int64_t end = skin["timestamp"].toWhole())
		world.later(end - world.now(), [&world, uid = player.uid()] {
			Player *lord = world.player(uid);
			if (lord && takeExpired(*lord, lord->isOnline()) && lord->isOnline()) // once, however often he has logged in
				lord->push("skinSync", lord->state("skinSync").clone());
		});
}

void load(Player &player)
{
	takeExpired(player, true);
	for (Value skin : player.state("skinSync")["skins"].items()) {
		if (const Value &type = rowOf(player, skin["lookID"].toWhole())["type"])
			skin.set("type", type); // it may have become another kind since he got it
		watch(player, skin);
	}
}

void newDay(Player &player) // of who has been away since the server began
{
	if (!player.isOnline())
		takeExpired(player, false);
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
	const Value &row = rowOf(player, item.id);
	int64_t days = row["limitTime"].toWhole(), lookID = row["lookID"].toWhole();
	if (!row)
		return;
	for (int64_t i = 0; i < std::min<int64_t>(item.count, 100); i++) {
		Value owned = recordOf(player, lookID);
		if (owned && !owned["timestamp"].toWhole()) {
			replace(player, item.id);
			continue;
		}
		if (!owned) {
			owned = Value::table({{"lookID", lookID}, {"type", row["type"]}});
			listIn(player.state("skinSync"), "skins").push(owned);
		}
		owned.set("timestamp", days ? std::max(owned["timestamp"].toWhole(), player.now()) + days * secondsOfDay : 0);
		watch(player, owned);
		player.push("skinChange", Value::table({{"skins", Value::list({owned.clone()})}}));
		player.happened({.what = DeedEnum::SKIN_GOT, .which = lookID});
	}
}

// The tailor makes it, for who has somebody to wear it. One that lasts some days can be made again to last longer.
Answer skinUnlock(Player &player, const Value &asked)
{
	int64_t id = asked["skinID"].toWhole();
	const Value &row = rowOf(player, id);
	if (!isTailored(row, player.world().isStoreOpen))
		return Answer::refused("WRONG_PARAMETER");
	if ((row["heroID"] && !player.lord().hero(row["heroID"].toInt())) ||
		(row["partnerID"] && !partnerOf(player, row["partnerID"].toWhole())))
		return Answer::refused("SKIN_NOBODY");
	Value owned = recordOf(player, row["lookID"].toWhole());
	if (owned && !owned["timestamp"].toWhole())
		return Answer::refused("SKIN_OWNED");
	if (!player.pay(costs(row["need"])))
		return Answer::refused("NOT_ENOUGH");
	player.give({{ResourceTypeEnum::SKIN, id, 1}});
	return Value::table({{"skin", recordOf(player, row["lookID"].toWhole()).clone()}});
}

const Register skins{{.name = "skins",
					  .requests = {{"skinUnlock", skinUnlock}, {"skinWear", skinWear}},
					  .load = load,
					  .gives = {{ResourceTypeEnum::SKIN, give}},
					  .news = {"skinReplaced"},
					  .playerNewDay = newDay}};

} // namespace

int64_t backgroundOf(Player &player)
{
	return player.state("wardrobe")["backgroundID"].toWhole(usualLook);
}

bool hasLook(Player &player, int64_t skinID)
{
	Value owned = recordOf(player, rowOf(player, skinID)["lookID"].toWhole());
	return owned && !isOver(player, owned);
}

} // namespace server
