#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "engine/node/View.h"

// What the barracks' screens show of a troop, on nodes of the same names, and what they reckon.
namespace game::guards {

// --- growth, as the server does it
struct Growth {
	int level = 1;
	int64_t exp = 0; // since that level began
	bool operator==(const Growth &) const = default;
};
Growth grownBy(int troopsID, Growth from, int64_t exp);
int64_t roomFor(int troopsID, const Growth &now); // what it still takes in

// --- looks
void showTroop(const View &on, int troopsID);                  // imgGuard on its card, iconCamp, iconRare with labRare, nodeStar
void showLevel(const View &on, int troopsID, int level);       // labGuardLevel
void showExp(const View &on, int troopsID, const Growth &now); // expProgressBar, numExp
// What it adds to its hero: copies of "attribute1"; with a higher level, also how much more that is.
void showAttributes(const View &on, int troopsID, int level, int higher = 0);
// The same, with the old value and the new one.
void showGrownAttributes(const View &on, int troopsID, int oldLevel, int newLevel);

// --- the parties in which it stands
struct Parties {
	std::vector<int> groups; // the player's own ones
	bool isPVP = false;      // one against other players
	explicit operator bool() const { return isPVP || !groups.empty(); }
};
Parties partiesOf(int64_t uniqueID);

} // namespace game::guards
