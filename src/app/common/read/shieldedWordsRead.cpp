#include "app/common/read/shieldedWordsRead.h"

#include "app/common/ConfigManager.h"

#include <cctype>

namespace game::shieldedWordsRead {

// Letters alone: "B-a d" and "bad" are the same word. Those beyond ASCII stay as they are.
static std::string lettersOf(std::string_view text)
{
	std::string letters;
	for (char c : text)
		if (auto byte = static_cast<unsigned char>(c); byte >= 0x80 || std::isalpha(byte))
			letters += byte >= 0x80 ? c : static_cast<char>(std::tolower(byte));
	return letters;
}

static bool has(std::string_view text, const char *list)
{
	std::string letters = lettersOf(text);
	for (const Value &word : gConfig->getClientTable("shielded_words")[Value(list)]["words"].items())
		if (letters.find(word.text()) != std::string::npos)
			return true;
	return false;
}

bool hasShieldedWord(std::string_view text)
{
	return has(text, "everywhere");
}
bool isNameShieldWord(std::string_view name)
{
	return has(name, "everywhere") || has(name, "names");
}

} // namespace game::shieldedWordsRead
