#include "server/Feature.h"
#include "server/alliance.h"

#include <algorithm>

// Presents for the whole alliance: what a member has bought holds something for everybody, for a few days.
namespace server {

namespace {

constexpr size_t page = 20, kept = 60;

struct Present {
	int64_t presentID = 0, cfgID = 0; // cfgID: the goods
	std::string name;                 // of who bought them
	int64_t beginTime = 0, duration = 0;
	bool isReward = false; // taken
	FIELDS(presentID, cfgID, name, beginTime, duration, isReward)
	bool isOver(int64_t now) const { return beginTime + duration <= now; }
};
using Presents = std::vector<Present>; // the newest first

Presents presentsOf(Player &player)
{
	return engine::fromRecord<Presents>(std::as_const(player).state("alliancePresents")["presents"]);
}
void keep(Player &player, const Presents &presents)
{
	player.state("alliancePresents").set("presents", engine::toRecord(presents));
}

const Value &contentOf(World &world, int64_t goodsId)
{
	return world.table("alliance_gift")[world.table("gift_config_new")[Value(goodsId)]["extraAllianceContent"]]["content"];
}

Answer alliancePresentList(Player &player, const Value &asked) // startID: the last one that the client has; 0: from the newest
{
	Presents all = presentsOf(player), next;
	for (const Present &one : all)
		if ((!asked["startID"].toWhole() || one.presentID < asked["startID"].toWhole()) && next.size() < page)
			next.push_back(one);
	return Value::table({{"presentList", engine::toRecord(next)}});
}

Answer alliancePresentRecv(Player &player, const Value &asked) // presentIDs: none: all that can be had
{
	World &world = player.world();
	auto wait = player.state("alliance")["joinTime"].toWhole() + allianceRules(world)["limitTime"].toWhole();
	if (!player.lord().allianceID || player.now() < wait)
		return Answer::refused("ALLIANCE_TOO_NEW");
	auto wanted = engine::fromRecord<std::vector<int64_t>>(asked["presentIDs"]);
	Presents all = presentsOf(player);
	std::vector<int64_t> taken;
	std::vector<Item> reward;
	for (Present &one : all) {
		bool isWanted = wanted.empty() || std::find(wanted.begin(), wanted.end(), one.presentID) != wanted.end();
		if (!isWanted || one.isReward || one.isOver(player.now()))
			continue;
		one.isReward = true;
		taken.push_back(one.presentID);
		for (const Item &thing : costs(contentOf(world, one.cfgID)))
			reward.push_back(thing);
	}
	if (taken.empty())
		return Answer::refused("ALLIANCE_NO_PRESENT");
	keep(player, all);
	player.give(reward);
	player.happened({.what = DeedEnum::ALLIANCE_GIFT, .count = static_cast<int64_t>(taken.size())});
	return Value::table({{"presentIDs", taken}, {"reward", engine::toRecord(reward)}});
}

void newDay(Player &player) // those that nobody can take any more go after a while
{
	Presents all = presentsOf(player);
	std::erase_if(all, [&](const Present &one) { return one.isOver(player.now() - World::secondsOfDay); });
	keep(player, all);
}

const Register gifts{{.name = "allianceGifts",
					  .requests = {{"alliancePresentList", alliancePresentList}, {"alliancePresentRecv", alliancePresentRecv}},
					  .playerNewDay = newDay}};

} // namespace

void sharePresent(World &world, const Lord &buyer, int64_t goodsId)
{
	const Alliance *alliance = world.alliance(buyer.allianceID);
	if (!alliance || !contentOf(world, goodsId))
		return;
	Value last = world.state("alliancePresents");
	Present present{.presentID = last["lastID"].toWhole() + 1,
					.cfgID = goodsId,
					.name = buyer.nickname,
					.beginTime = world.now(),
					.duration = allianceRules(world)["presentSeconds"].toWhole()};
	last.set("lastID", present.presentID);
	for (Player *member : peopleOf(world, *alliance)) {
		Presents all = presentsOf(*member);
		all.insert(all.begin(), present);
		if (all.size() > kept)
			all.pop_back();
		keep(*member, all);
		member->push("alliancePresentNew", Value::table({{"present", engine::toRecord(present)}}));
	}
}

} // namespace server
