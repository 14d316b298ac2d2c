#pragma once

#include "engine/base/Value.h"

#include <functional>

namespace game {

// The texts of the active language, by id: a number, or a name such as "alliance_hunt_text_33".
//
// In a text, %{name} is where the argument of that name goes: "%{hour}h %{minute}m". What is no id is a
// text already and comes back as it is, so an unknown id shows as itself.
class TextTable {
public:
	void reset() { texts_ = {}; }
	void setOriginalData(const Value &texts) { texts_ = texts; }
	// The escape is put on the text itself, not on its arguments: those may be markup.
	std::string get(const Value &id, const Value &arguments = {},
					const std::function<std::string(std::string_view)> &escape = {}) const;

	bool isDebug = false;         // labels also show plain texts again, and may show their font model; set at start-up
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
Value i18ntOf(const Value &id, const Value &arguments); // the same with a record of them
template <class T, std::enable_if_t<std::is_same_v<T, Value>, int> = 0> Value i18nt(const Value &id, const T &arguments)
{
	return i18ntOf(id, arguments);
}
Value i18nt_html(const Value &id, const Value &arguments = {}, const Value &styles = {});
Value i18nt_rich_html(const Value &id, const Value &arguments = {}, const Value &styles = {});
Value i18nt_parse(const Value &record); // the text; a table that is no such record comes back as it is

} // namespace game
