#pragma once

#include "engine/base/Value.h"

namespace battle {

// "target"_key: a record's key that is made once, for the records that battles tell by the thousand.
template <size_t size> struct KeyText {
	char text[size];
	consteval KeyText(const char (&from)[size]) { std::copy_n(from, size, text); }
};
template <KeyText name> const engine::Value &operator""_key()
{
	static const engine::Value key(name.text);
	return key;
}

} // namespace battle
