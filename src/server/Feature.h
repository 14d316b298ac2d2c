#pragma once

#include "server/Player.h"

namespace server {

// What one feature adds to the server: its answers, and what it hands out. It stands in the feature's own
// file and is found by itself:
//
//	Answer academyBuyPos(Player &player, const Value &asked) { ... }
//	const Register academy{{.name = "academy", .requests = {{"academyBuyPos", academyBuyPos}}}};
//
// Its messages stand in res/protocol/<feature>.sproto, what a new account has of it in
// res/server/start/<feature>.json.
struct Feature {
	std::string name;
	std::map<std::string, Handler> requests;
	std::function<void(Player &player)> load = {}; // at each login, before its states are sent
	std::function<void(Player &player)> heroesChanged = {}; // an answer has changed some of them
	std::map<int, std::function<void(Player &player, const Item &item)>> gives =
		{}; // kinds of Item that are neither resource, item nor hero
};

struct Register {
	explicit Register(Feature feature);
};

const std::vector<Feature> &features(); // by name

} // namespace server
