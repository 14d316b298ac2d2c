/*
 * Puts a seal of 17 signs behind a text and, when it is read back, compares and cuts it off. Both
 * ways build it with sealOf(), so any change there makes seals already stored fail.
 */
#include "server/seals.h"

#include "engine/files/Codes.h"

#include <algorithm>

namespace server {

constexpr size_t half = 8, length = 1 + 2 * half; // a blank, and digits of the text's and of the name's digest

static std::string sealOf(const RecordName &name, std::string_view text)
{
	std::string whose = std::to_string(name.owner) + " " + name.state + " " + std::to_string(name.key);
	return " " + engine::md5(text).substr(0, half) + engine::md5(whose).substr(0, half);
}

std::string sealed(const RecordName &name, const std::string &text)
{
	return text + sealOf(name, text);
}

Seal unseal(const RecordName &name, std::string &text)
{
	auto isDigit = [](char sign) { return (sign >= '0' && sign <= '9') || (sign >= 'a' && sign <= 'f'); };
	// A text of 17 signs or fewer leaves size 0 and counts as missing; this is asked first, as
	// seal[0] of an empty text mustn't be read.
	size_t size = text.size() - std::min(text.size(), length);
	std::string_view seal = std::string_view(text).substr(size);
	if (size == 0 || seal[0] != ' ' || !std::ranges::all_of(seal.substr(1), isDigit))
		return Seal::missing;
	std::string right = sealOf(name, std::string_view(text).substr(0, size));
	// The name's half goes first: if both halves differ, the answer is wrongName.
	if (seal.substr(1 + half) != right.substr(1 + half))
		return Seal::wrongName;
	if (seal != right)
		return Seal::broken;
	text.resize(size);
	return Seal::whole;
}

} // namespace server
