#pragma once

#include <string>

namespace engine {

// A folder whose files count before those that came with the game, for every FileUtils that is made from now on. So a
// developer's client can play as another build of the game would.
void overlayPackagedFiles(std::string folder);

} // namespace engine
