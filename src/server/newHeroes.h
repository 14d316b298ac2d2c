#pragma once

#include "server/Player.h"

namespace server {

// A hero comes to a lord once. Whoever comes again is turned into something else, as hero_double tells; the rewards of an answer
// say into what, in their "tag". These wait for the answer in the account's state of this name, by hero.
inline constexpr const char *heroDoubles = "heroDoubles";
Value withDoubles(const Value &answer, const Value &turned);

} // namespace server
