#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

// What the academy's levels give, and what they take.
namespace game::academy {

struct Attribute {
	int name = 0; // its text
	std::string value;
	bool isRaised = false; // above the other level
};
std::vector<Attribute> attributesOf(int level, int other); // none: there is no such level

struct Need {
	int post = 0, heroes = 0; // so many heroes at that post or above
	Value text() const;
};
std::optional<Need> needOf(int level); // none: there is no such level

} // namespace game::academy
