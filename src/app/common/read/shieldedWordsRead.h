#pragma once

#include <string>
#include <string_view>

// Words that others needn't read, in whatever case and however they are spaced.
namespace game::shieldedWordsRead {

bool hasShieldedWord(std::string_view text);         // chats, notices
std::string findShieldedWord(std::string_view text); // the first one, so that its writer can be told; "": none
bool isNameShieldWord(std::string_view name);        // also those with which somebody would seem to be who he isn't

} // namespace game::shieldedWordsRead
