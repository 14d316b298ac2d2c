/*
 * Walks through a text by the length that each first byte announces and cuts it at those borders.
 * Every loop ends when SubStringGetByteCount returns 0 past the last byte.
 */
#include "app/common/util/util_utf8.h"

#include <algorithm>

namespace game {

int SubStringGetByteCount(std::string_view str, int index)
{
	if (index < 1 || static_cast<size_t>(index) > str.size())
		return 0;
	// Without the cast a signed char above 127 would be negative and count as 1 byte. 228 gives 3;
	// a stray following byte, 128 to 191, counts as a character of its own.
	auto first = static_cast<unsigned char>(str[static_cast<size_t>(index) - 1]);
	return first < 192 ? 1 : first < 224 ? 2 : first < 240 ? 3 : first < 248 ? 4 : first < 252 ? 5 : 6;
}

int SubStringGetTotalIndex(std::string_view str)
{
	int count = 0;
	for (int at = 1; int step = SubStringGetByteCount(str, at); at += step)
		count++;
	return count;
}

int SubStringGetTrueIndex(std::string_view str, int index)
{
	int at = 1;
	for (int step; index > 1 && (step = SubStringGetByteCount(str, at)); index--)
		at += step;
	// Past the end this is size + 1, also when the last character is cut short, so that substr
	// gets at most the size and doesn't throw.
	return std::min(at, static_cast<int>(str.size()) + 1);
}

std::string SubStringUTF8(std::string_view str, int startIndex)
{
	if (startIndex < 0)
		startIndex += SubStringGetTotalIndex(str) + 1;
	return std::string(str.substr(static_cast<size_t>(SubStringGetTrueIndex(str, startIndex)) - 1));
}

std::string SubStringUTF8(std::string_view str, int startIndex, int endIndex)
{
	int count = SubStringGetTotalIndex(str);
	int from = SubStringGetTrueIndex(str, startIndex < 0 ? startIndex + count + 1 : startIndex);
	// The end is where the next character begins. For 2 to -2 in "aéb", from is 2 and to is 4, so
	// the 2 bytes of "é" are taken.
	int to = SubStringGetTrueIndex(str, (endIndex < 0 ? endIndex + count + 1 : endIndex) + 1);
	return std::string(str.substr(static_cast<size_t>(from) - 1, static_cast<size_t>(std::max(to - from, 0))));
}

std::vector<std::string> SplitStringUTF8ToCharList(std::string_view str)
{
	std::vector<std::string> list;
	for (int at = 1; int step = SubStringGetByteCount(str, at); at += step)
		list.emplace_back(str.substr(static_cast<size_t>(at) - 1, static_cast<size_t>(step)));
	return list;
}

} // namespace game
