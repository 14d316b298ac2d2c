#pragma once

#include "engine/base/Value.h"

#include <functional>

namespace game {

// The texts of the active language, by id: a number, or a name such as "alliance_hunt_text_33".
//
// In a text, %{name} is where the argument of that name goes: "%{hour}h %{minute}m". Anything that is no
// known id is taken as the text itself, so an unknown id is seen on the screen.
class TextTable {
public:
	void reset() { texts_ = {}; }
	void setOriginalData(const Value &texts) { texts_ = texts; }
	// escape() is applied to the text itself, not to its arguments, which may be markup.
	std::string get(const Value &id, const Value &arguments = {},
					const std::function<std::string(std::string_view)> &escape = {}) const;

	bool isDebug = false;         // labels can show their font model's number, even before plain texts; set at start-up
	bool isShowTextMould = false; // in that mode: the font model's number stands before each text

private:
	Value texts_;
};

extern TextTable *gTexts;

inline std::string i18n(const Value &id, const Value &arguments = {},
						const std::function<std::string(std::string_view)> &escape = {})
{
	return gTexts->get(id, arguments, escape);
}

// A text that is worked out when it is shown, and again in another language: a record {i18n, args, format,
// styles}. Arguments may be such records too.
//
//	setLocalString(label, i18nt(450052, {{"hour", 3}, {"minute", 20}}));
using TextArguments = std::initializer_list<std::pair<Value, Value>>;
Value i18nt(const Value &id, TextArguments arguments = {});
Value i18ntOf(const Value &id, const Value &arguments); // the same, with the arguments in a record
template <class T, std::enable_if_t<std::is_same_v<T, Value>, int> = 0> Value i18nt(const Value &id, const T &arguments)
{
	return i18ntOf(id, arguments);
}
Value i18nt_html(const Value &id, const Value &arguments = {}, const Value &styles = {});
Value i18nt_rich_html(const Value &id, const Value &arguments = {}, const Value &styles = {});
Value i18nt_parse(const Value &record); // the text; a table that is no such record comes back as it is

} // namespace game
