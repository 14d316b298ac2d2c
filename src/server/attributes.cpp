#include "server/attributes.h"

#include "server/Feature.h"

namespace server {

// Kept by source in the state "attributes"; what the client hears of is the state "attributeSync".
namespace {

void addUp(Player &player)
{
	std::map<int64_t, int64_t> sums;
	for (const Value &source : std::as_const(player).state("attributes")["sources"].items())
		for (const Value &one : source["attributes"].items())
			sums[one["type"].toWhole()] += one["value"].toWhole();
	Value all = Value::list(), sync = player.state("attributeSync");
	for (auto [type, value] : sums)
		all.push(Value::table({{"type", type}, {"value", value}}));
	sync.set("attributes", all);
}

void tell(Player &player)
{
	addUp(player);
	player.push("attributeSync", std::as_const(player).state("attributeSync").clone());
}

void keep(Player &player, int source, const std::map<int, int64_t> &attributes)
{
	Value list = Value::list(), others = Value::list();
	for (auto [type, value] : attributes)
		list.push(Value::table({{"type", type}, {"value", value}}));
	for (const Value &one : player.state("attributes")["sources"].items())
		if (one["source"] != source)
			others.push(one);
	if (!attributes.empty())
		others.push(Value::table({{"source", source}, {"attributes", list}}));
	player.state("attributes").set("sources", others);
}

// Buffs whose time is over go, with what they gave.
void dropOver(Player &player)
{
	Value sync = player.state("attributeSync"), left = Value::list();
	for (const Value &buff : sync["buffs"].items())
		if (buff["endTimestamp"].toWhole() > player.now())
			left.push(buff);
		else
			keep(player, buff["source"].toInt(), {});
	if (left.size() == sync["buffs"].size())
		return;
	sync.set("buffs", left);
	tell(player);
}

// The academy's quick study was everybody's once, and older accounts have kept it.
void load(Player &player)
{
	constexpr int formerGift = 0; // its source
	bool hasIt = false;
	for (const Value &one : std::as_const(player).state("attributes")["sources"].items())
		hasIt |= one["source"] == formerGift;
	if (hasIt)
		keep(player, formerGift, {});
	addUp(player);
	dropOver(player);
}

const Register attributes{{.name = "attributes", .load = load, .playerNewDay = dropOver}};

} // namespace

int64_t attributeOf(Player &player, int type)
{
	dropOver(player);
	for (const Value &one : player.state("attributeSync")["attributes"].items())
		if (one["type"] == type)
			return one["value"].toWhole();
	return 0;
}

void setAttributes(Player &player, int source, const std::map<int, int64_t> &attributes)
{
	keep(player, source, attributes);
	tell(player);
}

void giveBuff(Player &player, int source, int index, const std::map<int, int64_t> &attributes, int64_t end)
{
	Value sync = player.state("attributeSync"), buffs = Value::list();
	for (const Value &buff : sync["buffs"].items())
		if (buff["source"] != source)
			buffs.push(buff);
	buffs.push(Value::table({{"source", source}, {"index", index}, {"endTimestamp", end}}));
	sync.set("buffs", buffs);
	setAttributes(player, source, attributes);
}

} // namespace server
