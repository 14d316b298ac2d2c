#include "server/synthesis.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/Production.h"
#include "server/ResourceEnum.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/kingdom.h"

// The workshop and the training camp: each makes one thing at a time, or learns how to make it, also while the player is away.
namespace server {

namespace {

// What "produceSync" tells, opened for one answer: both houses have gone on until now. keep() writes it back.
struct Houses {
	std::vector<Production> queues;
	std::vector<int> known; // recipes that have been researched
	FIELDS(queues, known)

	explicit Houses(Player &of) : player(&of)
	{
		Value state = of.state("produceSync");
		if (!state["queues"].isList()) // a developer's, of an older kind
			state.clear();
		engine::readRecord(state, *this);
		for (int type : {SynthesisTypeEnum::ALCHEMY, SynthesisTypeEnum::TRAINING})
			if (!find(houseOf(type)) && isUnlocked(of, houseOf(type)))
				queues.push_back({.queue = houseOf(type)});
		for (Production &house : queues)
			house.goOn(of.now());
	}
	void keep() const { engine::writeRecord(player->state("produceSync"), *this); }
	void keepAndTell() const
	{
		keep();
		player->push("produceSync", player->state("produceSync").clone());
	}

	Production *find(int system) // null: it is locked, or makes nothing
	{
		auto found = std::ranges::find(queues, system, &Production::queue);
		return found == queues.end() ? nullptr : &*found;
	}
	const Value &recipe(int id) const { return player->world().table("synthesis")[id]; }
	bool knows(int recipeID) const { return !recipe(recipeID)["research"] || std::ranges::count(known, recipeID); }
	int recipeFor(const Production &house, int64_t productID)
	{
		for (auto [id, row] : player->world().table("synthesis").entries())
			if (row["product"].at(2) == productID && houseOf(row["type"].toInt()) == house.queue)
				return id.toInt();
		return 0;
	}
	int64_t secondsFor(const Production &house, const Value &seconds, bool hasExtra = false) const
	{
		return secondsWith(seconds.toWhole(), houseShare(*player, house.queue), hasExtra);
	}

	// What has been done there, which stands in nobody's way then.
	void fetch(Production &house)
	{
		int recipeID = house.recipeID;
		bool isResearch = house.isResearch;
		int64_t count = house.fetch();
		if (!count)
			return;
		if (isResearch) {
			known.push_back(recipeID);
			learned = recipeID;
			return;
		}
		std::vector<Item> made = costs(Value::list({recipe(recipeID)["product"]}));
		for (Item &one : made)
			one.count *= count;
		player->give(made);
		addTo(reward, made);
		player->happened({.what = DeedEnum::SYNTHESISED, .count = count, .which = recipeID});
	}
	Value answer()
	{
		keepAndTell();
		if (learned)
			tellPower(*player);
		return Value::table({{"reward", engine::toRecord(reward)}, {"recipeID", learned}});
	}

	Player *player;
	std::vector<Item> reward; // what this answer has fetched
	int learned = 0;          // the recipe that is known by it
};

std::vector<Item> costOf(const Value &recipe, int64_t pieces)
{
	std::vector<Item> cost = costs(recipe["cost"]);
	for (Item &one : cost)
		one.count *= pieces;
	return cost;
}

// Whether a recipe takes this material besides, to be done in half the time.
bool takesExtra(Player &player, const Value &recipe, int64_t itemID)
{
	const Value &item = player.world().table("item_base")[itemID];
	for (const Value &kind : recipe["optionalConsume"].at(1).items())
		if (item && item["itemType"] == kind.at(1) && item["rarity"] == kind.at(2))
			return true;
	return false;
}

Answer produceAdd(Player &player, const Value &asked)
{
	Houses houses(player);
	Production *house = houses.find(asked["queue"].toInt());
	int recipeID = house ? houses.recipeFor(*house, asked["productID"].toWhole()) : 0;
	int64_t count = asked["count"].toWhole(), extraID = asked["extraID"].toWhole();
	const Value &recipe = houses.recipe(recipeID);
	if (!recipe || count < 1)
		return Answer::refused("WRONG_PARAMETER");
	bool rests = !house->count;
	if (rests)
		houses.fetch(*house);
	if (!houses.knows(recipeID))
		return Answer::refused("PRODUCE_UNKNOWN");
	if (!rests && (house->isResearch || house->recipeID != recipeID))
		return Answer::refused("PRODUCE_BUSY");
	if (count > Production::lineMax - house->count)
		return Answer::refused("PRODUCE_FULL");
	if (extraID && !(rests && takesExtra(player, recipe, extraID)))
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> cost = costOf(recipe, count);
	if (extraID)
		cost.push_back({ResourceTypeEnum::ITEM, extraID, 1});
	if (!player.pay(cost))
		return Answer::refused("NOT_ENOUGH");
	if (rests) {
		house->begin(recipeID, false, houses.secondsFor(*house, recipe["seconds"], extraID != 0));
		house->extraID = extraID;
	}
	house->add(count, player.now());
	return houses.answer();
}

Answer produceResearch(Player &player, const Value &asked)
{
	Houses houses(player);
	int recipeID = asked["recipeID"].toInt();
	const Value &recipe = houses.recipe(recipeID);
	Production *house = houses.find(houseOf(recipe["type"].toInt()));
	if (!house)
		return Answer::refused("WRONG_PARAMETER");
	if (houses.knows(recipeID) || (house->isResearch && house->recipeID == recipeID)) // paid already
		return houses.answer();
	if (house->count)
		return Answer::refused("PRODUCE_BUSY");
	if (!player.pay(costs(recipe["research"]["cost"])))
		return Answer::refused("NOT_ENOUGH");
	houses.fetch(*house);
	house->begin(recipeID, true, houses.secondsFor(*house, recipe["research"]["seconds"]));
	house->add(1, player.now());
	return houses.answer();
}

// The materials come back. Grain doesn't: tasks count what is spent of it, and who orders and cancels in turn would fill them.
Answer produceCancel(Player &player, const Value &asked)
{
	Houses houses(player);
	Production *house = houses.find(asked["queue"].toInt());
	int64_t count = house ? std::min(asked["count"].toWhole(), house->count) : 0;
	if (count < 1 || house->isResearch)
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> back = costOf(houses.recipe(house->recipeID), count);
	std::erase_if(back, [](const Item &one) { return one.type == ResourceTypeEnum::FOOD; });
	if (house->extraID && count == house->count) // nothing has been made with it
		back.push_back({ResourceTypeEnum::ITEM, house->extraID, 1});
	house->takeBack(count);
	player.give(back);
	houses.keepAndTell();
	return {};
}

Answer producePromptlyOver(Player &player, const Value &asked)
{
	Houses houses(player);
	Production *house = houses.find(asked["queue"].toInt());
	if (!house)
		return Answer::refused("WRONG_PARAMETER");
	if (!house->count || house->overTime != asked["overTime"].toWhole()) // paid already, or done meanwhile
		return {};
	int64_t anHour = player.world().table("academy_variable")[1]["studyHourNeed"].toWhole();
	if (!player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, priceToFinish(*house, player.now(), anHour)}}))
		return Answer::refused("NOT_ENOUGH");
	house->goOn(house->overTime);
	houses.keepAndTell();
	return {};
}

Answer produceCollect(Player &player, const Value &asked)
{
	Houses houses(player);
	int queue = asked["queue"].toInt();
	bool isAnyDone = false;
	for (Production &house : houses.queues)
		if ((!queue || house.queue == queue) && house.produceOverNum) {
			houses.fetch(house);
			isAnyDone = true;
		}
	return isAnyDone ? Answer(houses.answer()) : Answer::refused("WRONG_PARAMETER");
}

// For developers: what a house is at, and how much of it is done. A recipe that isn't known is being learned.
Answer setWork(Player &player, const Value &args)
{
	Houses houses(player);
	int recipeID = argument(args, 1, "recipeID").toInt();
	const Value &recipe = houses.recipe(recipeID);
	Production *house = houses.find(houseOf(recipe["type"].toInt()));
	if (!house)
		return Answer::refused("WRONG_PARAMETER");
	bool isResearch = !houses.knows(recipeID);
	house->begin(recipeID, isResearch, houses.secondsFor(*house, (isResearch ? recipe["research"] : recipe)["seconds"]));
	house->add(argument(args, 2, "count").toWhole(), player.now());
	house->produceOverNum = argument(args, 3, "done").toWhole();
	houses.keepAndTell();
	return {};
}
const Command work{"setWork", "{recipeID = N, count = N, done = N}", setWork};

const Register synthesis{{.name = "synthesis",
						  .requests = {{"produceAdd", produceAdd},
									   {"produceResearch", produceResearch},
									   {"produceCancel", produceCancel},
									   {"producePromptlyOver", producePromptlyOver},
									   {"produceCollect", produceCollect}},
						  .load = [](Player &player) { Houses(player).keep(); }}};

} // namespace

int64_t recipesPower(const Player &player)
{
	constexpr int64_t each = 40;
	return each * static_cast<int64_t>(player.state("produceSync")["known"].size());
}

} // namespace server
