#pragma once

#include <string>
#include <string_view>
#include <vector>

// Texts by characters. A character is as long as its first byte tells; places count from 1.
namespace game {

int SubStringGetByteCount(std::string_view str, int index); // of the character at that byte; 0 past the end
int SubStringGetTotalIndex(std::string_view str);           // how many characters
int SubStringGetTrueIndex(std::string_view str, int index); // the byte at which a character begins
// From one character to another; without the last to the end. Places below 0 count from the end: -1 is the last.
std::string SubStringUTF8(std::string_view str, int startIndex);
std::string SubStringUTF8(std::string_view str, int startIndex, int endIndex);
std::vector<std::string> SplitStringUTF8ToCharList(std::string_view str);

} // namespace game
