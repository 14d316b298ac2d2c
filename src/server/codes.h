#pragma once

namespace server {

// What has become of a code that somebody has typed.
enum class Redeemed : int { given, unknown, notToday, hadAlready, tooManyTries, ofFriend };

} // namespace server
