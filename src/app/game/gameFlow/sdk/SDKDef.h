#pragma once

#include "engine/base/Enum.h"

#include <string>

// What the maker's services call things. The longer lists stand in the table "sdk_def".
namespace game::gSDKDef {

inline constexpr int GAME_RECORD_TIME = 0;
std::string log_evt(std::string_view key);   // a step of the start in those statistics: none is counted
std::string TDonEvent(std::string_view key); // an event of the older statistics; "" for an unknown one
int FAQSectionType(std::string_view key);    // a section of the help, as this edition has it; 0: there is none
int FAQSingleType(std::string_view key);     // a page of it

ENUM(SubscribeGiftEnter, TopTips = 1, buildTips, UIBtn, Mail); // from where the gift was opened
ENUM(shareChannel, copy = 0, facebook, whatsapp, telegram);

namespace platformType {
NAMED(email);
NAMED(facebook);
NAMED(gamecenter);
NAMED(google);
NAMED(instagram);
} // namespace platformType

inline constexpr auto ClientLanguage = lookup<std::string_view, int>({{"ar", 0},
																	  {"en", 1},
																	  {"de", 2},
																	  {"es", 3},
																	  {"fr", 4},
																	  {"ru", 5},
																	  {"it", 6},
																	  {"pt", 7},
																	  {"fa", 8},
																	  {"tr", 9},
																	  {"ko", 10},
																	  {"ja", 11},
																	  {"id", 13},
																	  {"pl", 14},
																	  {"ro", 15},
																	  {"nl", 16},
																	  {"vi", 17},
																	  {"zh-CN", 19},
																	  {"zh-TW", 20}});

} // namespace game::gSDKDef
