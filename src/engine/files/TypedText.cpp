#include "engine/files/TypedText.h"

#include <array>
#include <unordered_map>

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine {

namespace {

bool isBlank(char16_t sign)
{
	constexpr char16_t braille = 0x2800; // with no dot
	return u_isUWhiteSpace(sign) || sign == braille;
}

icu::UnicodeString trimmed(const icu::UnicodeString &text)
{
	int32_t begin = 0, end = text.length();
	while (begin < end && isBlank(text[begin]))
		begin++;
	while (begin < end && isBlank(text[end - 1]))
		end--;
	return {text, begin, end - begin};
}

// Without signs that only tell how others are drawn: a second Anna could hide behind them.
icu::UnicodeString seen(const icu::UnicodeString &text)
{
	icu::UnicodeString seen;
	for (int32_t at = 0; at < text.length(); at = text.moveIndex32(at, 1))
		if (UChar32 sign = text.char32At(at); !u_hasBinaryProperty(sign, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
			seen.append(sign);
	return seen;
}

// Turkish has two letters i, and other languages one: either way of reading both may make them alike. Signs are composed first,
// for İ would fall apart before its small letter is looked for.
using Readings = std::array<icu::UnicodeString, 2>;

// Names' readings are kept, for whoever comes to a server is compared with everybody there.
Readings readingsOf(const std::string &typed)
{
	constexpr size_t longestName = 100, mostKept = 10'000;
	thread_local std::unordered_map<std::string, Readings> kept;
	if (auto found = kept.find(typed); found != kept.end())
		return found->second;

	UErrorCode status = U_ZERO_ERROR;
	icu::UnicodeString text = trimmed(seen(icu::UnicodeString::fromUTF8(typed)));
	if (const icu::Normalizer2 *composer = icu::Normalizer2::getNFCInstance(status); U_SUCCESS(status))
		text = composer->normalize(text, status);
	Readings readings{icu::UnicodeString(text).foldCase(U_FOLD_CASE_DEFAULT), text.foldCase(U_FOLD_CASE_EXCLUDE_SPECIAL_I)};
	if (kept.size() >= mostKept)
		kept.clear();
	if (typed.size() <= longestName)
		kept.emplace(typed, readings);
	return readings;
}

template <class Compare> bool isAlike(const std::string &one, const std::string &other, Compare compare)
{
	Readings a = readingsOf(one), b = readingsOf(other);
	return compare(a[0], b[0]) || compare(a[1], b[1]);
}

} // namespace

std::string withoutBlanks(const std::string &typed)
{
	auto all = icu::UnicodeString::fromUTF8(typed);
	std::string text;
	return trimmed(seen(all)).isEmpty() ? text : trimmed(all).toUTF8String(text);
}

bool isSameName(const std::string &one, const std::string &other)
{
	return isAlike(one, other, [](auto &a, auto &b) { return a == b; });
}

std::array<std::string, 2> nameKeys(const std::string &name)
{
	Readings readings = readingsOf(name);
	std::array<std::string, 2> keys{"a", "b"}; // a reading is compared with the same of another name
	for (size_t i = 0; i < keys.size(); i++)
		readings[i].toUTF8String(keys[i]);
	return keys;
}

bool isWithin(const std::string &typed, const std::string &name)
{
	return isAlike(typed, name, [](auto &part, auto &whole) { return part.isEmpty() || whole.indexOf(part) >= 0; });
}

} // namespace engine
