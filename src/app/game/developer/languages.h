#pragma once

#include <string>

namespace game::developer {

// Lets the players' list of languages offer also those that nobody has translated the game into yet. They speak sample texts, as
// ./dev shot --language shows them: words of their own, as long as real ones. It ends with the program.
void offerSampleLanguages();

// Changes the language at once, with the samples offered. False: the game can't, and speaks English.
bool speak(const std::string &language);

} // namespace game::developer
