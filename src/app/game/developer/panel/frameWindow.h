#pragma once

namespace game::developer {

void switchFrameWindow(); // the small window that tells how fast the game runs: opens or closes it

} // namespace game::developer
