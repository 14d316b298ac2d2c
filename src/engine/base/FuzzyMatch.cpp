/*
 * Scores how well a pattern's letters occur in order in a text, with one table row per pattern
 * letter. Each row is built from the row before, so the work grows with pattern length times text
 * length.
 */
#include "engine/base/FuzzyMatch.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

char lower(char c)
{
	return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
}

bool startsWord(std::string_view text, size_t at)
{
	auto isSmall = [](char c) { return c >= 'a' && c <= 'z'; };
	return at == 0 || std::string_view(" _-./:").find(text[at - 1]) != std::string_view::npos ||
		   (isSmall(text[at - 1]) && text[at] >= 'A' && text[at] <= 'Z');
}

} // namespace

std::optional<int> fuzzyMatch(std::string_view pattern, std::string_view text)
{
	// Marks a place where the pattern so far can't end; far below any score, so the test at the
	// end tells them apart.
	constexpr int none = -1'000'000;
	// best[i]: the pattern so far, its last letter at text[i]
	std::vector<int> best(text.size() + 1, none), next(text.size() + 1);
	best[0] = 0;
	for (size_t p = 0; p < pattern.size(); p++) {
		int before = none; // the best that ends further left
		std::fill(next.begin(), next.end(), none);
		for (size_t i = 0; i < text.size(); i++) {
			before = std::max(before, best[i]);
			if (lower(text[i]) != lower(pattern[p]) || before == none)
				continue;
			int joined = p > 0 && best[i] != none ? best[i] + 15 : none;
			// Pattern "ab" in "ab": a scores 10, b joins it for 10 + 15 + 1 = 26, and the result
			// is 2598. In "a b" the b starts a word instead: 10 + 10 = 20, giving 1997.
			next[i + 1] = std::max(before, joined) + (startsWord(text, i) ? 10 : 1);
		}
		best.swap(next);
	}
	int found = *std::max_element(best.begin(), best.end());
	if (found <= none / 2)
		return {};
	return found * 100 - static_cast<int>(text.size()); // of equals the shorter text
}

} // namespace engine
