#pragma once

#include "engine/base/Enum.h"

// The operation that reads a kind of mail data.
namespace game::MailParserDef {

inline constexpr auto ParserDataType = lookup<std::string_view, const char *>({{"url", "parseUrl"}});

} // namespace game::MailParserDef
