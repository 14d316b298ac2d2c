#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Digests and text codes that peers and stored files use.

std::string md5(std::string_view data);                      // lower-case hexadecimal
std::optional<std::string> md5File(const std::string &path); // nothing when the file can't be read
std::string toHex(std::string_view data);

std::string base64Encode(std::string_view data);
std::optional<std::string> base64Decode(std::string_view text); // blanks and missing padding are allowed

std::string urlEncode(std::string_view text); // all but letters, digits and -_.~
std::string urlDecode(std::string_view text); // + is a blank; a broken escape stays as it is

// A moment in local time or UTC. Fields out of their range are carried over: day 0 is the last of the month before.
struct Date {
	int year = 1970, month = 1, day = 1, hour = 0, min = 0, sec = 0;
	int wday = 1, yday = 1; // 1 is Sunday, 1 is the 1st of January; not read by timeOf
};
Date dateOf(int64_t time, bool utc = false);
int64_t timeOf(const Date &date, bool utc = false);
// %Y %y %m %d %H %I %M %S %p %a %A %b %B %j %w %x %X %c %%; others stay as they are
std::string formatDate(std::string_view pattern, int64_t time, bool utc = false);

} // namespace engine
