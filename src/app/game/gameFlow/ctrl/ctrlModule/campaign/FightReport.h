#pragma once

#include "engine/base/Value.h"

#include <string>

namespace game {

// What the game server is to be told of a fight, until it has answered: while the link is mended, after a later login, and when
// the game had to be started anew. Its controller sends it; this remembers it, on disk too.
//
//	FightReport report_{"Battle"};                      // outlives a logout
//	report_.enter(ctrl<PlayerBaseCtr>().getPlayerID()); // at each login
//	if (report_.isOpen())
//		request(report_.request, report_.asked, ...);
class FightReport {
public:
	explicit FightReport(std::string name) : name_(std::move(name)) {}

	// Somebody has logged in. A report of another lord is put aside for him, and the own one comes back.
	void enter(const std::string &playerID);
	void open(std::string request, Value asked); // of the lord who is in the game, also while his link is being mended
	void close();                                // it has been answered
	bool isOpen() const { return bool(asked); }

	std::string request;
	Value asked;        // nothing: all has been reported
	int64_t number = 0; // another one for each report, so that an answer to an older one counts for nothing

private:
	std::string key() const;
	std::string name_, playerID_;
};

} // namespace game
