/*
 * Walks a printf pattern once, copying plain text and giving each place to snprintf, with the next
 * argument first converted to the type its letter asks for.
 */
#include "engine/base/Format.h"

#include <cstdio>

namespace engine {

template <class... T> static std::string print(const std::string &place, T... values)
{
	// The first call only measures; the second gets one more byte for the closing null, which the
	// string already has room for.
	std::string text(static_cast<size_t>(std::snprintf(nullptr, 0, place.c_str(), values...)), 0);
	std::snprintf(text.data(), text.size() + 1, place.c_str(), values...);
	return text;
}

std::string format(std::string_view pattern, const ValueList &arguments)
{
	std::string text;
	size_t next = 0;
	for (size_t at = 0; at < pattern.size();) {
		if (pattern[at] != '%') {
			text += pattern[at++];
			continue;
		}
		// flags, then at most two digits, a point and two more
		size_t end = std::min(pattern.find_first_not_of("-+ 0#", at + 1), pattern.size());
		for (int part = 0; part < 2 && end < pattern.size(); part++) {
			// Steps over the point, or back again when there is none.
			if (part == 1 && pattern[end++] != '.') {
				end--;
				break;
			}
			for (int digits = 0; digits < 2 && end < pattern.size() && pattern[end] >= '0' && pattern[end] <= '9'; digits++)
				end++;
		}
		char kind = end < pattern.size() ? pattern[end] : '\0';
		std::string place(pattern.substr(at, end - at));
		if (kind == '%') {
			text += '%';
		} else if (kind && std::string_view("diuxXofeEgGsc").find(kind) != std::string_view::npos) {
			// Missing arguments read as an empty Value. "%%" takes none.
			Value value = next < arguments.size() ? arguments[next] : Value();
			next++;
			if (kind == 's')
				text += print(place + 's', (value.isBool() ? value.dump() : value.toText()).c_str());
			else if (kind == 'c')
				text += static_cast<char>(value.toInt());
			else if (std::string_view("feEgG").find(kind) != std::string_view::npos)
				text += print(place + kind, value.toReal());
			else
				text += print(place + "ll" + kind, static_cast<long long>(value.toWhole()));
		} else {
			// Unknown places stay as written: "%123d" has a third digit where the letter should
			// be, so it comes out unchanged.
			text += pattern.substr(at, end - at + 1);
		}
		at = end + 1;
	}
	return text;
}

} // namespace engine
