#pragma once

#include "server/Player.h"

namespace server {

// A letter to a player: what it says is a row of the table "mail", or words of somebody's own. What is in it and hasn't been
// claimed when the letter goes still comes to him.
struct Letter {
	int mailType = 1;
	std::vector<Item> reward = {};
	bool isTaken = false;              // he has it already, and the letter only tells of it
	Value param = {};                  // fills the row's texts
	std::string title = {}, text = {}; // in place of the row's
	std::string gmid = {};             // of who wrote it
	int64_t lasts = 30 * 86400;        // seconds, and on to the next midnight, when letters go; 0: for ever
};
inline constexpr int seasonLetter = 3; // tells what a season has brought
void write(Player &player, Letter letter);

} // namespace server
