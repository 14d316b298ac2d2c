#pragma once

#include "engine/base/Value.h"

#include <functional>

// Lists, tables and texts, for free records. What std and Value do by themselves isn't here.
namespace game::util {

bool isnotempty(const Value &t); // a list or table with something in it
inline bool isempty(const Value &t)
{
	return !isnotempty(t);
}
Value reverse(const Value &list); // a new one
Value slice(const Value &list, int64_t start, int64_t count = INT64_MAX);
Value mergeX(Value dest, const Value &src); // tables into tables, all else over what was there; gives dest
Value pickupkv(const Value &list, const Value &keyName, const Value &valueName); // of each record its one field by the other
Value replaceSameKey(Value src, const Value &dest);                              // src takes dest's values where it has the key
Value removeEmpty(Value t);                                                      // tables that are empty, or get so; gives t
Value randomset(const Value &list, int num = 1, bool stillTable = false);        // so many, none twice; a single one alone

// "a.b.[2].c": keys with a dot between, numbers in brackets. Writing makes the tables on the way.
Value getByPath(const Value &t, std::string_view path);
void setByPath(Value t, std::string_view path, const Value &value);

// What has changed: with group as {add, modify, delete}, which keep the places; else what is in the new one.
Value diff(const Value &old, const Value &now, bool group, bool ignoreDelete = false);

// A table that tells of each value written through it, with the value's path. Tables are exchanged silently.
class Monitor {
public:
	using Callback = std::function<void(const std::string &path, const Value &value, const Value &old)>;
	explicit Monitor(Value watched = Value::table()) : watched_(std::move(watched)) {}
	Value get(std::string_view path = {}) const { return getByPath(watched_, path); }
	void set(std::string_view path, const Value &value);
	int addCallback(Callback callback);
	void removeCallback(int id);

private:
	Value watched_;
	std::vector<std::pair<int, Callback>> callbacks_;
	int lastId_ = 0;
};

// Texts. Prefixes, suffixes and separators are patterns: see engine/base/Pattern.h.
bool startwith(std::string_view text, std::string_view prefix, bool ignoreCase = false);
bool endwith(std::string_view text, std::string_view suffix, bool ignoreCase = false);
std::string lcfirst(std::string_view text);
std::optional<std::pair<std::string, std::string>> splitlast(std::string_view text,
															 std::string_view sep); // before and after the last
std::optional<std::pair<size_t, size_t>> findlast(std::string_view text,
												  std::string_view sub); // its first and last place, from 1
bool isalnum(std::string_view text);
std::vector<std::string> split(std::string_view text, std::string_view delimiter); // empty fields stay; none of an empty text
std::vector<double> splitNum(std::string_view text, std::string_view delimiter);   // without what is no number

// Small texts of a tool: the file's for the language, the device's unless one is given, else that with the fallback's ending.
// JSON, key to text.
Value loadLanguage(std::string_view modulePath, std::string_view language = {}, std::string_view fallbackSuffix = "_default");
std::string _s(const Value &langStrings, const Value &key, const ValueList &arguments = {}); // the key itself when unknown

} // namespace game::util
