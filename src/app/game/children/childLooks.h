#pragma once

#include "app/common/tabMachine/Tab.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "engine/node/View.h"

// What several screens show of a child, on nodes of the same names.
namespace game::children {

void showHead(const View &on, const Child &child);     // imgChild in the colours of its element: spFactionBg, spFactionFrame
void showElement(const View &on, int element);         // iconCamp; touched, it tells what that is
void showStars(const View &on, int rarity);            // nodeStar, which tells what they mean, too
void showTrait(const View &on, int character);         // labCharacter, the same
void explainTalent(const Ref<Node> &icon, int talent); // 1 physique, 2 wisdom, 3 command: touched, it tells what that is for
// As it will be at its highest level, with this child as its captain; isBare: what lies below is neither blurred nor dark.
void showTroopDetail(const Child &child, int troopsID, bool isBare = false);

bool isNameLongEnough(const std::string &name); // else it has told so

// A troop has joined the guard: the player is shown it, who leads it, and what it makes of the kingdom's power.
Tab tabShowTroop(int64_t troopsID, const std::string &captain);
void callTroop(const Owner &owner, const Child &child,
			   std::function<void()> asked = {}); // asks first when the guard has no place left

} // namespace game::children
