#pragma once

#include "server/Player.h"

namespace server {

// What a meeting has done for a partner, as the client shows it. A stranger's favour grows until he or she shares the royal
// life; after that the two become more intimate.
struct Favor {
	int64_t partnerID = 0, addFavor = 0, curFavor = 0;
	FIELDS(partnerID, addFavor, curFavor)
};
struct Intimacy {
	int64_t partnerID = 0, addIntimate = 0, intimateExp = 0;
	int intimateOldLv = 1, intimateNowLv = 1;
	std::vector<Item> relationshipReward; // for the new levels; the player has it already
	FIELDS(partnerID, addIntimate, intimateExp, intimateOldLv, intimateNowLv, relationshipReward)
};
struct Meeting {
	std::optional<Favor> favor;
	std::optional<Intimacy> intimacy;
	bool isMarried = false; // this meeting was the last that it took
};
Meeting meetPartner(Player &player, int64_t partnerID, int64_t points);

int usualPartnerSex(const Lord &lord);              // SexEnum of those for whom the player hasn't chosen another one
bool hasPartner(Player &player, int64_t partnerID); // who shares the royal life
int64_t partnersPower(Player &player);              // what the kingdom owes to those who share the royal life

} // namespace server
