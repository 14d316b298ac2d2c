#pragma once

#include <string>

namespace engine {
class Window;
}

namespace game {

class Actor;

// Writes one picture of every battlefield, as the tables have them: the fullest first wave that is fought on it, on a tall and on
// a wide screen. Duels follow, one for each field of theirs. Gives what went wrong, or "".
std::string drawFieldSheet(Actor &actor, engine::Window &window, const std::string &file);

} // namespace game
