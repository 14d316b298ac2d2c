#pragma once

#include <optional>
#include <string_view>
#include <vector>

// An enumeration whose members' names can be read by the program. Its values are plain ints, so that
// they can be compared with numbers in rows and messages.
//
//	ENUM(LogoutReason, Cheat = 1, HasUpdate, InputTimeOut);
//
//	LogoutReason::HasUpdate                     2
//	membersOf<LogoutReason>().name(2)           "HasUpdate"
//	membersOf<LogoutReason>().value("Cheat")    1
//
// A member that would be a C++ keyword gets a trailing underscore, which its name does not have.
#define ENUM(Name, ...)                                                                                                          \
	struct Name {                                                                                                                \
		enum Number : int { __VA_ARGS__ };                                                                                       \
		static constexpr const char *membersText = #__VA_ARGS__;                                                                 \
	}

// A text constant whose value is its own name.
#define NAMED(name) inline constexpr const char *name = #name

namespace engine {

class EnumMembers {
public:
	struct Member {
		std::string_view name;
		int value;
	};
	explicit EnumMembers(std::string_view text); // the members as written in the source; it must outlive this object

	std::string_view name(int value) const; // the first of that number; "" when there is none
	std::optional<int> value(std::string_view name) const;
	bool has(int value) const { return !name(value).empty(); }
	auto begin() const { return members_.begin(); } // in the order written
	auto end() const { return members_.end(); }
	size_t size() const { return members_.size(); }

private:
	std::vector<Member> members_;
};

template <class Enum> const EnumMembers &membersOf()
{
	static const EnumMembers members(Enum::membersText);
	return members;
}

template <class Key, class T, size_t N> struct Lookup {
	struct Entry {
		Key key;
		T value;
	} entries[N];

	constexpr const T *find(Key key) const
	{
		for (const Entry &entry : entries)
			if (entry.key == key)
				return &entry.value;
		return nullptr;
	}
	constexpr T operator[](Key key) const
	{
		if (const T *found = find(key))
			return *found;
		if constexpr (std::is_same_v<T, const char *>)
			return "";
		else
			return T{};
	}
	constexpr const Entry *begin() const { return entries; }
	constexpr const Entry *end() const { return entries + N; }
	static constexpr size_t size() { return N; }
};

// A small fixed table by number or text. What is absent reads as nothing, 0 or "".
//
//	inline constexpr auto IconOf = lookup<int, const char *>({{1, "a.png"}, {2, "b.png"}});
template <class Key, class T, size_t N> constexpr Lookup<Key, T, N> lookup(const typename Lookup<Key, T, N>::Entry (&entries)[N])
{
	Lookup<Key, T, N> table{};
	for (size_t i = 0; i < N; i++)
		table.entries[i] = entries[i];
	return table;
}

} // namespace engine
