#pragma once

#include "server/Player.h"

namespace server {

// Conversations: of an alliance, of all who speak a language, of two players. Each keeps its last lines.

std::string allianceChannel(int64_t aid);
std::string privateLines(int64_t uid, int64_t other); // the world's entries with what these two have written to each other

// A line from somebody; uid 0: from the server. Who is online hears it at once. isCard: content is a record that clients draw, a
// notice or a card, which typed text never is.
void say(World &world, const std::string &channel, int64_t uid, std::string content, bool isCard = false);
void sayTo(World &world, int64_t uid, int64_t other, std::string content, bool isCard = false); // in their conversation of two

// What somebody has typed, fit to be shown in one line: without control characters, and blanks at its ends. Nothing: it isn't
// text, or too long or short.
std::optional<std::string> typedText(const Value &typed, size_t least, size_t most);

} // namespace server
