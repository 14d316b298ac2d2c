#pragma once

#include <string>

// What gems look like. A gem is an element, a kind and an effect (GemMatchDefines).
namespace game::gemRead {

std::string getElementWord(int faction); // "fire"; "" for none of the five
std::string getGemIcon(int faction, int kind, int effect);
std::string get_frameCamp(int faction); // behind a hero of that element, and its sign
std::string get_iconCamp(int faction);

// Layouts of effects; "" for none.
std::string get_efxConfig_GemNormalBoom(int faction);
std::string get_efxConfig_GemGlow(int faction, int effect); // of special gems

} // namespace game::gemRead
