/*
 * Reshapes and compares free records, reaches into them by dotted paths, and cuts up texts with
 * the engine's patterns. Copies of a Value share one table, so helpers that take it by value, such
 * as mergeX and setByPath, change the caller's data. Places in lists count from 1. Monitor reads
 * and writes through the path functions and passes changed plain values to its callbacks; diff
 * leaves it to removeEmpty to drop empty branches.
 */
#include "app/common/util/tables.h"

#include "app/common/ConfigManager.h"
#include "engine/base/Format.h"
#include "engine/base/Pattern.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <cctype>
#include <charconv>

namespace game::util {

static bool isTable(const Value &value)
{
	return value.isTable() || value.isList();
}

bool isnotempty(const Value &t)
{
	return isTable(t) && !t.empty();
}

Value reverse(const Value &list)
{
	Value result = Value::list();
	for (size_t i = list.size(); i > 0; i--)
		result.push(list.at(static_cast<int64_t>(i)));
	return result;
}

// Count runs from start even when that lies before the list: start -1 with count 3 covers places
// -1, 0 and 1 and gives one entry. Comparing i - start avoids the overflow of start + INT64_MAX.
Value slice(const Value &list, int64_t start, int64_t count)
{
	Value result = Value::list();
	for (int64_t i = std::max<int64_t>(start, 1); i <= static_cast<int64_t>(list.size()) && i - start < count; i++)
		result.push(list.at(i));
	return result;
}

Value mergeX(Value dest, const Value &src)
{
	for (auto [key, value] : src.entries()) {
		if (!isTable(value)) {
			dest.set(key, value);
			continue;
		}
		// A fresh table is filled instead of storing src's own, so later changes to dest don't
		// reach src.
		if (!isTable(dest[key]))
			dest.set(key, value.isList() ? Value::list() : Value::table());
		mergeX(dest[key], value);
	}
	return dest;
}

Value pickupkv(const Value &list, const Value &keyName, const Value &valueName)
{
	Value result = Value::table();
	for (const Value &record : list.items())
		if (record.has(keyName) && record.has(valueName))
			result.set(record[keyName], record[valueName]);
	return result;
}

Value replaceSameKey(Value src, const Value &dest)
{
	for (auto [key, value] : dest.entries())
		if (src[key])
			src.set(key, value);
	return src;
}

// Goes down first, so {a={b={}}} loses b and then a; the outermost table stays, even with nothing
// left in it.
Value removeEmpty(Value t)
{
	std::vector<Value> empty;
	for (auto [key, value] : t.entries())
		if (isTable(value) && removeEmpty(value).empty())
			empty.push_back(key);
	for (size_t i = empty.size(); i > 0; i--) // from the end, since removing an entry of a list moves those after it
		t.remove(empty[i - 1]);
	return t;
}

Value randomset(const Value &list, int num, bool stillTable)
{
	if (num >= static_cast<int>(list.size()))
		return list;
	// Drawing from a copy keeps the caller's list whole, and removing each pick prevents drawing
	// it twice.
	Value rest = slice(list, 1), picked = Value::list();
	for (int i = 0; i < num; i++) {
		int place = randomWhole(1, static_cast<int>(rest.size()));
		picked.push(rest.at(place));
		rest.remove(place);
	}
	return num == 1 && !stillTable ? picked.at(1) : picked;
}

// "a.[2]" gives the text a and the number 2. Brackets count only when the number fills them, so
// [2x] stays text.
static std::vector<Value> keysOf(std::string_view path)
{
	std::vector<Value> keys;
	while (!path.empty()) {
		std::string_view key = path.substr(0, path.find('.'));
		path.remove_prefix(std::min(path.size(), key.size() + 1));
		int64_t number = 0;
		bool isNumber = key.size() > 2 && key.front() == '[' && key.back() == ']' &&
						std::from_chars(key.data() + 1, key.data() + key.size() - 1, number).ptr == key.data() + key.size() - 1;
		keys.push_back(isNumber ? Value(number) : Value(key));
	}
	return keys;
}

// An empty path gives t itself. On a longer path a value that tests false ends in nothing, even at
// the last key, while a single key gives the value as it is.
Value getByPath(const Value &t, std::string_view path)
{
	std::vector<Value> keys = keysOf(path);
	Value at = t;
	for (const Value &key : keys) {
		at = Value(at[key]);
		if (!at && keys.size() > 1)
			return {};
	}
	return at;
}

void setByPath(Value t, std::string_view path, const Value &value)
{
	std::vector<Value> keys = keysOf(path);
	for (size_t i = 0; i < keys.size(); i++) {
		if (i + 1 == keys.size()) {
			t.set(keys[i], value);
		} else {
			// Whatever stands in the way and is no table is lost here.
			if (!isTable(t[keys[i]]))
				t.set(keys[i], Value::table());
			t = Value(t[keys[i]]);
		}
	}
}

// The three results are filled in step: where both sides hold a table, a place is opened in each
// of them, and diff later removes those that stay empty.
static void diffInto(const Value &old, const Value &now, bool ignoreDelete, Value add, Value modify, Value gone)
{
	auto inside = [](Value parent, const Value &key) {
		parent.set(key, Value::table());
		return Value(parent[key]);
	};
	for (auto [key, value] : now.entries()) {
		const Value &before = old[key];
		if (isTable(value) && isTable(before))
			diffInto(before, value, ignoreDelete, inside(add, key), inside(modify, key), inside(gone, key));
		else if (before.isNothing())
			add.set(key, value);
		else if (!(before == value))
			modify.set(key, value);
	}
	if (!ignoreDelete)
		for (auto [key, value] : old.entries())
			if (now[key].isNothing())
				gone.set(key, value);
}

Value diff(const Value &old, const Value &now, bool group, bool ignoreDelete)
{
	if (group) {
		Value add = Value::table(), modify = Value::table(), gone = Value::table();
		diffInto(old, now, ignoreDelete, add, modify, gone);
		// The clone must come first, because the results still hold tables of old and now, which
		// removeEmpty would change. Old {a=1, b=2} against now {a=1, c=3} gives {add={c=3},
		// delete={b=2}}, without the empty modify.
		return removeEmpty(Value::table({{"add", add}, {"modify", modify}, {"delete", gone}}).clone());
	}
	Value result = Value::table();
	// Here old only decides where to go down: plain values come along even when unchanged, so the
	// same example gives {a=1, c=3}.
	for (auto [key, value] : now.entries())
		result.set(key, isTable(value) && isTable(old[key]) ? diff(old[key], value, false) : value.clone());
	return removeEmpty(result);
}

void Monitor::set(std::string_view path, const Value &value)
{
	Value old = get(path);
	if (path.empty() || (!old.isNothing() && old == value))
		return;
	setByPath(watched_, path, value);
	// Walks a copy, so a callback may add or remove callbacks; one removed meanwhile is still
	// called in this round.
	if (!isTable(value))
		for (auto &[id, callback] : std::vector(callbacks_))
			callback(std::string(path), value, old);
}

int Monitor::addCallback(Callback callback)
{
	callbacks_.emplace_back(++lastId_, std::move(callback));
	return lastId_;
}

void Monitor::removeCallback(int id)
{
	std::erase_if(callbacks_, [id](auto &entry) { return entry.first == id; });
}

static std::string lower(std::string_view text)
{
	std::string result(text);
	for (char &c : result)
		c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
	return result;
}

bool startwith(std::string_view text, std::string_view prefix, bool ignoreCase)
{
	return ignoreCase ? startwith(lower(text), lower(prefix)) : findPattern(text, "^" + std::string(prefix)).has_value();
}

bool endwith(std::string_view text, std::string_view suffix, bool ignoreCase)
{
	return ignoreCase ? endwith(lower(text), lower(suffix)) : findPattern(text, std::string(suffix) + "$").has_value();
}

std::string lcfirst(std::string_view text)
{
	// The min keeps substr in range for an empty text.
	return lower(text.substr(0, 1)) + std::string(text.substr(std::min<size_t>(1, text.size())));
}

std::optional<std::pair<std::string, std::string>> splitlast(std::string_view text, std::string_view sep)
{
	// Searching from 1 and stopping at a match that reaches the end keeps both parts from being
	// empty: "a/b/c" at "/" gives "a/b" and "c".
	std::optional<Match> last;
	for (auto match = findPattern(text, sep, 1); match && match->end < text.size();
		 match = findPattern(text, sep, match->begin + 1))
		last = match;
	if (!last)
		return {};
	return std::pair{std::string(text.substr(0, last->begin)), std::string(text.substr(last->end))};
}

std::optional<std::pair<size_t, size_t>> findlast(std::string_view text, std::string_view sub)
{
	std::optional<std::pair<size_t, size_t>> last;
	// Match offsets count from 0, the result from 1: "ab" in "abcab" is last found at 3 and gives
	// {4, 5}.
	for (auto match = findPattern(text, sub); match && !sub.empty(); match = findPattern(text, sub, match->begin + sub.size()))
		last = {match->begin + 1, match->begin + sub.size()};
	return last;
}

bool isalnum(std::string_view text)
{
	return !findPattern(text, "%W");
}

std::vector<std::string> split(std::string_view text, std::string_view delimiter)
{
	std::vector<std::string> fields;
	if (text.empty() || delimiter.empty())
		return fields;
	size_t from = 0;
	// An empty match ends the loop, since from would no longer move on.
	for (auto match = findPattern(text, delimiter); match && match->end > match->begin;
		 match = findPattern(text, delimiter, from)) {
		fields.emplace_back(text.substr(from, match->begin - from));
		from = match->end;
	}
	fields.emplace_back(text.substr(from));
	return fields;
}

std::vector<double> splitNum(std::string_view text, std::string_view delimiter)
{
	std::vector<double> numbers;
	// NAN marks a field that is no number. Such fields are dropped, so places may shift: "1,x,3"
	// gives 1 and 3.
	for (const std::string &field : split(text, delimiter))
		if (double number = Value(field).toReal(NAN); !std::isnan(number))
			numbers.push_back(number);
	return numbers;
}

Value loadLanguage(std::string_view modulePath, std::string_view language, std::string_view fallbackSuffix)
{
	std::string own = language.empty() && gConfig ? gConfig->getDeviceLanguage() : std::string(language);
	// The first file that decodes to a table wins: for "en" the ending _en, then the fallback's,
	// which brings its own underscore.
	for (std::string ending : {"_" + own, std::string(fallbackSuffix)})
		if (auto read = Json::decode(files().read(std::string(modulePath) + ending + ".json")); read && read.value.isTable())
			return read.value;
	return Value::table();
}

std::string _s(const Value &langStrings, const Value &key, const ValueList &arguments)
{
	std::string text = langStrings[key.toText()].toText(key.toText());
	// Without arguments the text isn't formatted, so placeholders stay as written.
	return arguments.empty() ? text : format(text, arguments);
}

} // namespace game::util
