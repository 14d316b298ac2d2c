#pragma once

#include "engine/base/Value.h"

#include <optional>

namespace game {

// Small values that outlive the game, by the keys of the features that own them: "Game:Guide:SwitchGuide-bool".
struct ConfigOptions {
	bool byUID = false;  // each player's own; before the login everybody's
	bool byKQID = false; // each account's
};
void ZadaDConfigSet(std::string_view key, const Value &value, ConfigOptions options = {}); // on disk when it returns
Value ZadaDConfigGet(std::string_view key, ConfigOptions options = {});                    // nothing when it was never set
void ZadaDConfigClear();                                                                   // all of them, of everybody

// The ids of who is playing now. Client sets both.
extern std::optional<std::string> (*playerOfSettings)(); // "" before the login, nothing before there are controllers
extern std::string (*accountOfSettings)();               // "" when there is none

} // namespace game
