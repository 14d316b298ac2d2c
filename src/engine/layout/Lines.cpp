/*
 * Splits indented text into lines of words and hangs each line under the nearest one above it that
 * is indented less. readLines() goes through the rows once, has readWords() take each apart, and
 * carries on after a reported fault. Words are copied out, so the text need not outlive the call.
 * fitsPattern() works by itself.
 */
#include "engine/layout/Lines.h"

namespace engine {

namespace {

bool isBlank(char c)
{
	return c == ' ' || c == '\t' || c == '\r';
}

// What stands between quotation marks, from the first one on; moves rest behind the last.
std::string quoted(std::string_view &rest, const std::function<void(const std::string &)> &report)
{
	std::string text;
	size_t i = 1;
	for (; i < rest.size() && rest[i] != '"'; i++) {
		if (rest[i] == '\\' && i + 1 < rest.size()) {
			// An n becomes a line break; any other character stands for itself, so a quotation
			// mark behind a backslash does not end the text.
			char next = rest[++i];
			text += next == 'n' ? '\n' : next;
		} else {
			text += rest[i];
		}
	}
	if (i >= rest.size())
		report("a quotation mark is missing");
	rest.remove_prefix(std::min(i + 1, rest.size()));
	return text;
}

std::vector<Word> readWords(std::string_view rest, const std::function<void(const std::string &)> &report)
{
	std::vector<Word> words;
	while (true) {
		while (!rest.empty() && isBlank(rest.front()))
			rest.remove_prefix(1);
		// "#ff0000" is therefore a word, while "# red" is a comment.
		if (rest.empty() || (rest.front() == '#' && (rest.size() == 1 || isBlank(rest[1]))))
			return words;
		Word word;
		if (rest.front() == '"') {
			word.text = quoted(rest, report);
			word.quoted = true;
		} else {
			size_t end = 0;
			while (end < rest.size() && !isBlank(rest[end]) && rest[end] != '=')
				end++;
			word.text = rest.substr(0, end);
			rest.remove_prefix(end);
			if (!rest.empty() && rest.front() == '=') {
				rest.remove_prefix(1);
				word.hasValue = true;
				if (!rest.empty() && rest.front() == '"') {
					word.value = quoted(rest, report);
				} else {
					// Only a blank ends the value, so "a=b=c" gives a the value "b=c".
					for (end = 0; end < rest.size() && !isBlank(rest[end]);)
						end++;
					word.value = rest.substr(0, end);
					rest.remove_prefix(end);
				}
			}
		}
		words.push_back(std::move(word));
	}
}

} // namespace

std::vector<Line> readLines(std::string_view text, const LineReport &report)
{
	std::vector<Line> top;
	std::vector<std::pair<int, std::vector<Line> *>> open{{-1, &top}}; // how far each level is indented, and where its lines go
	for (int number = 1; !text.empty(); number++) {
		auto end = std::min(text.find('\n'), text.size());
		std::string_view row = text.substr(0, end);
		text.remove_prefix(std::min(end + 1, text.size()));

		int indent = 0;
		for (; !row.empty() && isBlank(row.front()); row.remove_prefix(1))
			indent += row.front() == '\t' ? 4 : 1;
		auto words = readWords(row, [&](const std::string &problem) { report(number, problem); });
		if (words.empty())
			continue;
		// Must come before the push_back below, which may move the lines already in that vector:
		// pointers to their deeper lines would dangle, but by now they are off the stack. Rows
		// indented by 0, 4 and 2 give the first one two children. The -1 at the bottom is never
		// popped.
		while (open.back().first >= indent)
			open.pop_back();
		auto &into = *open.back().second;
		into.push_back({number, std::move(words), {}});
		open.emplace_back(indent, &into.back().deeper);
	}
	return top;
}

bool fitsPattern(std::string_view name, std::string_view pattern)
{
	size_t n = 0, p = 0, star = pattern.npos, mark = 0;
	while (n < name.size()) {
		if (p < pattern.size() && pattern[p] == '*') {
			star = p++;
			mark = n;
		} else if (p < pattern.size() && pattern[p] == name[n]) {
			p++, n++;
		} else if (star != pattern.npos) {
			// Lets the last star take one character more and tries again behind it: for
			// "defender12_fg" and "defender*_fg" it takes "1", then "12", and the rest fits.
			p = star + 1;
			n = ++mark;
		} else {
			return false;
		}
	}
	return pattern.find_first_not_of('*', p) == pattern.npos;
}

} // namespace engine
