#pragma once

#include "server/Player.h"

#include <set>

namespace battle {
class NRand;
}

namespace server {

// What one feature adds to the server: its answers, what it hands out, and what it does as time passes. It registers
// itself in the feature's own file:
//
//	Answer academyBuyPos(Player &player, const Value &asked) { ... }
//	const Register academy{{.name = "academy", .requests = {{"academyBuyPos", academyBuyPos}}}};
//
// Its messages stand in res/protocol/<feature>.sproto, what a new account has of it in
// res/server/start/<feature>.json.
struct Feature {
	std::string name;
	std::map<std::string, Handler> requests;
	std::function<void(Player &player)> load = {};          // at each login, before its states are sent
	std::function<void(Player &player)> heroesChanged = {}; // an answer has changed some heroes
	std::map<int, std::function<void(Player &player, const Item &item)>> gives =
		{}; // by kind of Item, how to give it; plain resources and items need no entry

	// Pushes that tell what a request has brought about, not how things stand now: a login doesn't repeat them, so they are sent
	// again with an answer that was lost.
	std::set<std::string> news = {};

	// Somebody has done something: a battle won, a book read, crystals spent...
	std::function<void(Player &player, const Happening &deed)> heard = {};

	// Money has come for an order {orderId, goodsId, asked: the request that made it}. True: the feature has delivered it;
	// else the player gets the goods' content.
	std::function<bool(Player &player, const Value &order)> paid = {};

	// Called by the server's clock; World::now() is then the moment at which they were due. What was missed while the server was
	// down is called at its next start, in the right order. At the same moment the day comes first, then the week, then stages.
	std::function<void(World &world)> newDay = {}, newWeek = {};               // ranks, prizes; a week begins on Monday
	std::function<void(Player &player)> playerNewDay = {}, playerNewWeek = {}; // for everybody with an account, also who is away
	std::function<void(World &world, Activity &event)> stageBegan = {};        // stage 1: it begins; event.isOver(): it has ended
	std::function<void(World &world, int64_t aid)> dissolved = {}; // an alliance is gone: what the feature kept of it goes too
	std::function<void(World &world, Lord &lord, battle::NRand &random)> lordActs =
		{}; // each generated lord, once a day at the lord's own hour, unless away
};

struct Register {
	explicit Register(Feature feature);
};

const std::vector<Feature> &features(); // by name

} // namespace server
