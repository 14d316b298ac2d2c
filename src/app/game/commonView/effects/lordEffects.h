#pragma once

#include "engine/node/Node.h"

#include <functional>

// What is seen over the screen when the lord's stamina, power or experience changes, and when a fight begins. Each goes by
// itself.
namespace game::lordEffects {

// Where the lord's power stands on the screen: its icon pulses, its number rolls.
struct PowerPlace {
	Ref<Node> icon, label;
	double before = 0, now = 0;
	// For a power that may change again before it rolls: the number goes on from what it shows to what this gives then.
	std::function<double()> latest = {};
};

void showStaminaSpent(int64_t amount, std::function<void()> done = {});
void showStaminaFilled(std::function<void()> done = {});
void showPowerAndExp(int64_t addPower, int64_t addEXP, const PowerPlace &power, std::function<void()> done = {}); // one at a time
void showExp(int64_t addEXP, std::function<void()> done = {});
void showPower(const PowerPlace &power); // nothing when it is the same
void pulsePower(const PowerPlace &power, double closing = 0.5);
void warStartVSEffect(const Ref<Node> &place = {}); // V and S meet in that node and stay, or for a moment in the screen's middle

} // namespace game::lordEffects
