#pragma once

#include <string>

namespace engine {
class Window;
}

namespace game {

class Actor;

// Plays the rows of skill_show whose names contain any of these parts ("hero_1000,boss"), one after another, in the battle that
// runs, and writes how each looks at four moments: ten rows a picture, in this folder. Gives what went wrong, or "".
std::string drawEffectSheets(Actor &actor, engine::Window &window, const std::string &parts, const std::string &folder);

} // namespace game
