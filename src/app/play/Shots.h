#pragma once

#include "app/game/Client.h"

#include <string>

namespace engine {
class Window;
}

namespace game {

// Logs in, opens a screen by name, with arguments as JSON text, and writes its picture to build/shots. Gives ""
// when all went well. Without arguments it takes the samples that stand in res/samples.
std::string takeShots(const Client::Options &options, Window &window, const std::string &name, const std::string &with = {});

// The same for every screen that can be opened, one after the other, and all of them on one sheet. Fails on screens
// that do not open or lack a child; tells texts that do not fit or cover one another.
std::string takeAllShots(const Client::Options &options, Window &window);

} // namespace game
