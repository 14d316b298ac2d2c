/*
 * Splits an enumeration's source text at its commas and counts the values as the compiler does,
 * then answers lookups by walking the members in order.
 */
#include "engine/base/Enum.h"

#include <charconv>
#include <stdexcept>

namespace engine {

static std::string_view trim(std::string_view text)
{
	size_t from = text.find_first_not_of(' '), to = text.find_last_not_of(' ');
	return from == text.npos ? std::string_view() : text.substr(from, to - from + 1);
}

EnumMembers::EnumMembers(std::string_view text)
{
	int next = 0;
	while (!text.empty()) {
		std::string_view part = text.substr(0, text.find(','));
		// The last part has no comma after it, hence the min().
		text.remove_prefix(std::min(text.size(), part.size() + 1));
		size_t equal = part.find('=');
		std::string_view name = trim(part.substr(0, equal));
		if (name.empty()) // after the last comma
			continue;
		if (equal != part.npos) {
			std::string_view written = trim(part.substr(equal + 1));
			// Members so far can be named: "A = 3, B, C = A" gives 3, 4, 3. Otherwise the whole
			// text must be one decimal number; "1 << 2" throws.
			if (std::optional<int> same = value(written))
				next = *same;
			else if (auto [end, error] = std::from_chars(written.data(), written.data() + written.size(), next);
					 error != std::errc() || end != written.data() + written.size())
				throw std::logic_error("an enumeration's number must be plain: " + std::string(part));
		}
		// Only now, so that a later "= name_" is compared with names already shortened.
		if (name.back() == '_')
			name.remove_suffix(1);
		members_.push_back({name, next++});
	}
}

std::string_view EnumMembers::name(int value) const
{
	for (const Member &member : members_)
		if (member.value == value)
			return member.name;
	return {};
}

std::optional<int> EnumMembers::value(std::string_view name) const
{
	for (const Member &member : members_)
		if (member.name == name)
			return member.value;
	return {};
}

} // namespace engine
