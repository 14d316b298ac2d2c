#pragma once

#include "app/game/Client.h"

#include <string>

namespace engine {
class Window;
}

namespace game {

// Logs in, opens a screen by name, with arguments as JSON text, and writes its picture to build/shots. Gives ""
// when all went well.
std::string takeShots(const Client::Options &options, engine::Window &window, const std::string &name, const std::string &with = {});

} // namespace game
