#pragma once

#include "server/Player.h"

#include <unordered_set>

namespace server {

// How lords are called. A name at the gate leads to one kingdom, so nobody is called as somebody else is or was called, or as
// somebody else logs in.

std::optional<std::string> lordName(const Value &typed);                   // as it is kept; nothing: no letter, or too many
bool isNameFree(const World &world, const std::string &name, int64_t uid); // for that lord

// The same for who tries many names.
class NamesOfOthers {
public:
	NamesOfOthers(const World &world, int64_t uid);
	bool has(const std::string &name) const;

private:
	void add(const std::string &name);
	std::unordered_set<std::string> keys_;
};

std::string accountName(const Player &player);                // with which he logs in; "": he has never done so
bool isCalled(const Player &player, const std::string &name); // now, or formerly
bool isNewLord(const Player &player);                         // he hasn't chosen yet who he is
bool isNamedLord(const Player &player);                       // his name is of his own choice

// The player has chosen his lord's name. The former one still leads to his kingdom, if he knew it.
void callLord(Player &player, const std::string &name);

} // namespace server
