#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
struct Pixels;
}

namespace game {

struct TextNeeds {
	double least = 17;      // points that letters have on the screen
	bool isReadable = true; // they must stand out, not cover one another, and not be much smaller than meant
};

// Looks at the texts that a screen shows as a person would: which run off the screen or out of their box, cover
// one another, got too small to read, or hardly stand out from what they stand on. A line each. The screen is drawn once
// more for that, without its texts.
std::vector<std::string> findTextFaults(Node &screen, const std::function<Pixels()> &draw, const TextNeeds &needs = {});

} // namespace game
