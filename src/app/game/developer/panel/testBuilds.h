#pragma once

#include <string>

// Data of a developer, or of a test build, in place of the game's own: tables, texts, layouts, pictures. Never code.
namespace game::developer::testBuilds {

extern const char *const banned; // the setting that keeps the usual small updates away, which would take its place

// Fetches the archive that the host has at this path and puts it into the folder, a name of gReplaceType. The game then reads its
// "res" first, now and at later starts.
void fetch(const std::string &url, const std::string &folder);
void clear(const std::string &folder); // what lay behind it is read again
void use();                            // at the start: what is there

// Asks the white list's update service for this small version and logs in anew, which installs it.
void updateTo(const std::string &smallVersion, const std::string &platform);

} // namespace game::developer::testBuilds
