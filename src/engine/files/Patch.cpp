/*
 * Makes patches from copied parts and added bytes, and applies them. makePatch() indexes blocks of
 * the former file and looks for them in the result; applyPatch() checks the former file's digest,
 * replays the steps within strict bounds, and compares size and digest at the end.
 */
#include "engine/files/Patch.h"

#include "engine/files/Codes.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>

namespace engine {

namespace {

constexpr size_t block = 32; // bytes that have to be the same before they are worth a step

// Takes the next word or number of a line off the text. False: it has another form.
bool take(std::string_view &text, char end, std::string_view &word)
{
	size_t length = text.substr(0, 64).find(end);
	if (length == text.npos)
		return false;
	word = text.substr(0, length);
	text.remove_prefix(length + 1);
	return true;
}
bool take(std::string_view &text, char end, uint64_t &number)
{
	std::string_view word;
	if (!take(text, end, word))
		return false;
	auto [last, error] = std::from_chars(word.data(), word.data() + word.size(), number);
	// The whole word has to be a number: an empty one, "12x" and one beyond 64 bits fail.
	return error == std::errc() && last == word.data() + word.size();
}

} // namespace

std::string makePatch(std::string_view former, std::string_view result)
{
	std::unordered_map<std::string_view, size_t> blocks;
	// Only each 32nd offset is indexed, and of equal blocks the first stays. The keys are views
	// into former, not copies.
	for (size_t at = 0; at + block <= former.size(); at += block)
		blocks.emplace(former.substr(at, block), at);
	std::string patch = "patch " + md5(former) + " " + md5(result) + " " + std::to_string(result.size()) + "\n";
	size_t from = 0, length = 0, added = 0; // the step that grows: the part it copies, and where what it adds begins
	auto endStep = [&](size_t end) {
		if (length || end > added)
			patch += std::to_string(from) + " " + std::to_string(length) + " " + std::to_string(end - added) + "\n" +
					 std::string(result.substr(added, end - added));
	};
	for (size_t at = 0; at + block <= result.size();) {
		auto found = blocks.find(result.substr(at, block));
		// The byte isn't copied from anywhere: added stays where it is, so the next endStep()
		// brings the byte along.
		if (found == blocks.end()) {
			at++;
			continue;
		}
		size_t begin = found->second;
		// Indexed blocks begin at multiples of 32, but equal parts may begin earlier. Going back
		// stops at added, since what lies before it is already in a step.
		while (at > added && begin > 0 && result[at - 1] == former[begin - 1])
			at--, begin--;
		endStep(at);
		// With "ab" put in at 40 of 100 bytes that don't repeat, the steps are "0 40 2" with "ab",
		// then "40 60 0".
		auto same = std::mismatch(result.begin() + at, result.end(), former.begin() + begin, former.end());
		from = begin;
		length = size_t(same.first - result.begin()) - at;
		added = at += length;
	}
	endStep(result.size());
	return patch;
}

Patched applyPatch(std::string_view former, std::string_view patch, uint64_t largest)
{
	std::string_view mark, fits, becomes;
	uint64_t size = 0;
	if (!take(patch, ' ', mark) || mark != "patch" || !take(patch, ' ', fits) || !take(patch, ' ', becomes) ||
		!take(patch, '\n', size))
		return {"", "is no patch"};
	if (fits != md5(former))
		return {"", "is for another state of the file"};
	if (size > largest)
		return {"", "makes the file too large"};
	Patched made;
	while (!patch.empty()) {
		uint64_t from = 0, length = 0, added = 0;
		// The order matters: from is checked before it is subtracted, and the text made so far
		// never exceeds size, so neither difference can wrap around.
		bool isSound = take(patch, ' ', from) && take(patch, ' ', length) && take(patch, '\n', added) && from <= former.size() &&
					   length <= former.size() - from && added <= patch.size() && length + added <= size - made.text.size();
		if (!isSound)
			return {"", "is damaged"};
		made.text.append(former.substr(from, length)).append(patch.substr(0, added));
		patch.remove_prefix(added);
	}
	if (made.text.size() != size || md5(made.text) != becomes)
		return {"", "is damaged"};
	return made;
}

} // namespace engine
