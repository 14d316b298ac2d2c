#include "app/common/read/shieldedWordsRead.h"

#include "app/common/ConfigManager.h"

#include <cctype>
#include <set>
#include <utility>

namespace game::shieldedWordsRead {

// Letters alone: "B-a d" and "bad" are the same word. Those beyond ASCII stay as they are. Where a word of the text begins is
// kept.
struct Letters {
	std::string all;
	std::set<size_t> starts;
};

static Letters lettersOf(std::string_view text)
{
	Letters letters;
	bool isStart = true;
	for (char c : text) {
		auto byte = static_cast<unsigned char>(c);
		isStart |= std::isspace(byte) != 0;
		if (byte < 0x80 && !std::isalpha(byte))
			continue;
		if (std::exchange(isStart, false))
			letters.starts.insert(letters.all.size());
		letters.all += byte >= 0x80 ? c : static_cast<char>(std::tolower(byte));
	}
	return letters;
}

// One that is spaced out begins where a word does: else the end of a harmless word and the next one would be it.
static std::string findIn(std::string_view text, const char *list)
{
	auto [all, starts] = lettersOf(text);
	for (const Value &word : gConfig->getClientTable("shielded_words")[Value(list)]["words"].items())
		for (size_t at = 0; (at = all.find(word.text(), at)) != std::string::npos; at++)
			if (auto next = starts.upper_bound(at);
				starts.contains(at) || next == starts.end() || *next >= at + word.text().size())
				return word.toText();
	return "";
}

std::string findShieldedWord(std::string_view text)
{
	return findIn(text, "everywhere");
}
bool hasShieldedWord(std::string_view text)
{
	return !findShieldedWord(text).empty();
}
bool isNameShieldWord(std::string_view name)
{
	return hasShieldedWord(name) || !findIn(name, "names").empty();
}

} // namespace game::shieldedWordsRead
