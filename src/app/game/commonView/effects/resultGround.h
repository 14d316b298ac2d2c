#pragma once

namespace game {

class basePanel;

// Behind the end of a fight, whatever it was about: the battlefield out of focus, under gold for a victory and blue for a
// defeat, with rays that turn behind the word. For screens whose layout stands on resultScreen; from onInit.
void showResultGround(basePanel &screen, bool isWin);

} // namespace game
