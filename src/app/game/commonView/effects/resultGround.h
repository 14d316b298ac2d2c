#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

class basePanel;

// Behind the end of a fight, whatever it was about: the battlefield out of focus, under gold for a victory and blue for a
// defeat, and the film behind the word. For screens whose layout stands on resultScreen; from onInit.
void showResultGround(basePanel &screen, bool isWin);

// The film alone, in nodeResultAni: the arms of who has won, or broken ones.
void showResultFilm(const View &on, bool isWin);

// The word for it, in the player's language, in a label of the layout whose style is resultWord. It falls into its place.
enum class Outcome { victory, defeat, timeOver, noRoundsLeft };
Outcome outcomeOfRaid(int resultTag); // a raid boss is struck for as long as there are time and rounds: that is no defeat
void showResultWord(const engine::Ref<engine::Label> &word, Outcome outcome);

} // namespace game
