#include "engine/files/TypedText.h"

#include <algorithm>

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine {

namespace {

icu::UnicodeString trimmed(const std::string &typed)
{
	auto text = icu::UnicodeString::fromUTF8(typed);
	int32_t begin = 0, end = text.length();
	while (begin < end && u_isUWhiteSpace(text[begin]))
		begin++;
	while (begin < end && u_isUWhiteSpace(text[end - 1]))
		end--;
	return {text, begin, end - begin};
}

// Turkish has two letters i, and other languages one: either way of reading both may make them alike. Signs are composed first,
// for İ would fall apart before its small letter is looked for.
template <class Compare> bool isAlike(const std::string &one, const std::string &other, Compare compare)
{
	UErrorCode status = U_ZERO_ERROR;
	const icu::Normalizer2 *composer = icu::Normalizer2::getNFCInstance(status);
	if (U_FAILURE(status))
		return one == other;
	icu::UnicodeString a = composer->normalize(trimmed(one), status), b = composer->normalize(trimmed(other), status);
	return std::ranges::any_of(
		std::initializer_list<uint32_t>{U_FOLD_CASE_DEFAULT, U_FOLD_CASE_EXCLUDE_SPECIAL_I},
		[&](uint32_t dots) { return compare(icu::UnicodeString(a).foldCase(dots), icu::UnicodeString(b).foldCase(dots)); });
}

} // namespace

std::string withoutBlanks(const std::string &typed)
{
	std::string text;
	return trimmed(typed).toUTF8String(text);
}

bool isSameName(const std::string &one, const std::string &other)
{
	return isAlike(one, other, [](auto &a, auto &b) { return a == b; });
}

bool isWithin(const std::string &typed, const std::string &name)
{
	return isAlike(typed, name, [](auto &part, auto &whole) { return part.isEmpty() || whole.indexOf(part) >= 0; });
}

} // namespace engine
