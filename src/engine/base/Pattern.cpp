/*
 * Finds the first place where a text matches a pattern, by backtracking. findPattern() tries each
 * start in turn, and matchHere() takes the pattern apart item by item from there. It calls itself
 * for the rest of the pattern whenever a repeated item leaves a choice of length. Nothing is
 * compiled or kept between calls.
 */
#include "engine/base/Pattern.h"

#include <cctype>

namespace engine {

// A capital kind turns the answer round: for 'D' and the character 7, isdigit is true and so is
// isupper, hence no match. A kind that isn't a class letter stands for itself, as in %. for a dot.
static bool isOfClass(unsigned char c, char kind)
{
	bool is;
	switch (std::tolower(kind)) {
	case 'a': is = std::isalpha(c); break;
	case 'd': is = std::isdigit(c); break;
	case 'l': is = std::islower(c); break;
	case 'u': is = std::isupper(c); break;
	case 's': is = std::isspace(c); break;
	case 'w': is = std::isalnum(c); break;
	case 'p': is = std::ispunct(c); break;
	case 'x': is = std::isxdigit(c); break;
	default: return c == static_cast<unsigned char>(kind);
	}
	return is != bool(std::isupper(static_cast<unsigned char>(kind)));
}

namespace {

// One thing to match and how often.
struct Item {
	std::string_view what; // "a", "%d", ".", "[^x-z]"
	char repeat = 0;
	size_t length = 0; // in the pattern

	explicit Item(std::string_view pattern)
	{
		size_t end = 1;
		if (pattern[0] == '%') {
			end = 2;
		} else if (pattern[0] == '[') {
			end = pattern.size() > 1 && pattern[1] == '^' ? 2 : 1;
			// In "[]a]" the loop steps over the first bracket before it looks for a closing one,
			// so the set is "]a" and the item is 4 long. After % two characters are skipped, so %]
			// doesn't close the set.
			do // a bracket that comes first is a member
				end += end < pattern.size() && pattern[end] == '%' ? 2 : 1;
			while (end < pattern.size() && pattern[end] != ']');
			end++;
		}
		// A set without an end, or a lone % at the end, would otherwise reach past the pattern.
		end = std::min(end, pattern.size());
		what = pattern.substr(0, end);
		if (end < pattern.size() && std::string_view("*+-?").find(pattern[end]) != std::string_view::npos)
			repeat = pattern[end++];
		length = end;
	}

	bool fits(unsigned char c) const
	{
		if (what[0] == '.')
			return true;
		if (what[0] == '%')
			return what.size() > 1 && isOfClass(c, what[1]);
		if (what[0] != '[')
			return static_cast<unsigned char>(what[0]) == c;
		std::string_view set = what.substr(1, what.size() > 1 && what.back() == ']' ? what.size() - 2 : what.size() - 1);
		bool wanted = set.empty() || set[0] != '^';
		for (size_t i = !wanted; i < set.size(); i++) {
			if (set[i] == '%' && i + 1 < set.size()) {
				if (isOfClass(c, set[++i]))
					return wanted;
			} else if (i + 2 < set.size() && set[i + 1] == '-') {
				if (static_cast<unsigned char>(set[i]) <= c && c <= static_cast<unsigned char>(set[i + 2]))
					return wanted;
				// Passes over the sign and the upper bound; the loop itself steps on from there.
				i += 2;
			} else if (static_cast<unsigned char>(set[i]) == c) {
				return wanted;
			}
		}
		return !wanted;
	}
};

} // namespace

// Where a match that begins here ends.
static std::optional<size_t> matchHere(std::string_view text, size_t at, std::string_view pattern)
{
	while (!pattern.empty()) {
		// The sign means the end of the text only as the last thing in the pattern; elsewhere it
		// is an ordinary character.
		if (pattern == "$")
			return at == text.size() ? std::optional(at) : std::nullopt;
		Item item(pattern);
		std::string_view rest = pattern.substr(item.length);
		auto fits = [&](size_t i) { return i < text.size() && item.fits(static_cast<unsigned char>(text[i])); };
		if (!item.repeat) {
			if (!fits(at))
				return {};
			at++;
			pattern = rest;
			continue;
		}
		size_t least = item.repeat == '+', most = at;
		if (item.repeat == '-') { // as few as will do
			for (;; at++) {
				if (auto end = matchHere(text, at, rest))
					return end;
				if (!fits(at))
					return {};
			}
		}
		while (fits(most) && (item.repeat != '?' || most == at))
			most++;
		// For "a*ab" in "aab" the item first takes both a's and the rest fails; with one a given
		// back the rest fits and the match ends at 3. With + the loop stops at one repetition,
		// otherwise at none.
		for (size_t i = most + 1; i-- > at + least;) // as many as will do
			if (auto end = matchHere(text, i, rest))
				return end;
		return {};
	}
	return at;
}

std::optional<Match> findPattern(std::string_view text, std::string_view pattern, size_t from)
{
	bool isAnchored = !pattern.empty() && pattern[0] == '^';
	if (isAnchored)
		pattern.remove_prefix(1);
	// The end of the text is a start too, so a pattern that may be empty matches there.
	for (size_t at = from; at <= text.size(); at++) {
		if (auto end = matchHere(text, at, pattern))
			return Match{at, *end};
		if (isAnchored)
			break;
	}
	return {};
}

} // namespace engine
