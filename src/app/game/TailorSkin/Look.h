#pragma once

#include "engine/base/Value.h"

#include <vector>

// Looks as the tailor's screens tell of them.
namespace game::tailor {

// Suits of the lord, looks of partners, skins of heroes; also heads, frames and scenes of the lord.
struct Look {
	static Look of(int64_t lookID);

	int64_t lookID = 0, ownerID = 0;         // the partner or hero who wears it; 0: the lord
	int kind = 0;                            // SkinTypeEnum
	Value name, ownerName, toGain, bonus;    // deferred texts; bonus: what the kingdom has of it while it is worn, or nothing
	int avatarID = 0;                        // who wears it, as he looks then; 0: it is a picture
	int rarity = 0, element = 0, gender = 0; // of who wears it; the last of suits
	bool hasOwner = true;                    // who wears it is at the court
};

bool isWorn(int64_t lookID);
std::string getSceneOf(const Look &look); // before which it is shown

// How long it lasts when it is got, and how long one that is owned still does.
Value getTimeDesc_id(int64_t decorationID);
Value getExpiredDesc_skin(double seconds);

} // namespace game::tailor
