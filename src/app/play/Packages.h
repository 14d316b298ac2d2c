#pragma once

#include "app/game/Client.h"

#include <string>

namespace game {

// Draws the game's pictures finer than a small client does, and packs them into modules: what the host has for it (host/),
// and what the small client ships with (client/). Gives "" when all went well.
std::string makePackages(const Client::Options &options, const std::string &folder, int port);

} // namespace game
