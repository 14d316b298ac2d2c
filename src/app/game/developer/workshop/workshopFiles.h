#pragma once

#include <string>

// What the workshop writes below "logs" of the writable folder.
namespace game::developer::workshopFiles {

std::string stamped(const std::string &kind);                          // kind_2026_12_24_10_05_33, by the device's clock
std::string path(const std::string &typedName, const char *extension); // of a name as typed, which can't lead elsewhere

} // namespace game::developer::workshopFiles
