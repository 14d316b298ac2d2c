/*
 * Builds tagged lines and logs those whose level and tag pass isHeard. d, i and w go through
 * print, which joins the two steps, while e throws its line and never asks for the level.
 * checkParams rests on a, and so on e. vardump stands apart: it walks a value recursively and
 * returns the lines instead of logging them.
 */
#include "app/common/util/Log.h"

#include "app/constdef/GlobalVal.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Pattern.h"

#include <stdexcept>

namespace game::Log {

static std::string line(const char *kind, std::string_view tag, std::string_view format, Arguments arguments)
{
	std::string text = "[PEX:" + std::string(kind) + "]" + std::string(tag);
	return format.empty() ? text : text + " " + engine::format(format, arguments);
}

static bool isHeard(int least, std::string_view tag)
{
	// Without gGlobalVal the level is 0. As callers pass at least 1, the function returns before
	// the tags are read through that pointer.
	int level = gGlobalVal ? gGlobalVal->LOG_LEVEL : 0;
	if (level < least || (level == 4 && least < 3))
		return false;
	auto &tags = gGlobalVal->LOG_TAGS;
	// No patterns let every tag through; otherwise one that is found in the tag is enough.
	return tags.empty() ||
		   std::any_of(tags.begin(), tags.end(), [&](auto &pattern) { return findPattern(tag, pattern).has_value(); });
}

static void print(int least, const char *kind, std::string_view tag, std::string_view format, Arguments arguments)
{
	if (isHeard(least, tag))
		log(line(kind, tag, format, arguments));
}

void d(std::string_view tag, std::string_view format, Arguments arguments)
{
	print(3, "DEBUG", tag, format, arguments);
}

void d_CCArray(std::string_view tag, const NodeList &array, const std::function<std::string(const Node &)> &callback,
			   std::string_view format, Arguments arguments)
{
	// Asked here as well, since the lines below go straight to log, and the callback needn't run
	// for a list that nobody hears.
	if (!isHeard(3, tag))
		return;
	d(tag, format, arguments);
	log("============CCARRAY============");
	for (size_t i = 0; i < array.size(); i++)
		log("[" + std::to_string(i) + "]\t" + (callback ? callback(*array[i]) : std::to_string(array[i]->getTag())));
	log("===============================");
}

void i(std::string_view tag, std::string_view format, Arguments arguments)
{
	print(1, "INFO", tag, format, arguments);
}

void w(std::string_view tag, std::string_view format, Arguments arguments)
{
	print(2, "WARNING", tag, format, arguments);
}

void e(std::string_view tag, std::string_view format, Arguments arguments)
{
	throw std::logic_error(line("ERROR", tag, format, arguments));
}

void a(bool condition, std::string_view tag, std::string_view format, Arguments arguments)
{
	if (!condition)
		e(tag, format, arguments);
}

} // namespace game::Log

namespace game::util {

void checkParams(std::string_view tag, std::string_view methodName,
				 std::initializer_list<std::pair<bool, std::string_view>> checks)
{
	for (auto [holds, info] : checks)
		Log::a(holds, tag, "%s invalid params%s%s", {methodName, info.empty() ? "" : " ", info});
}

static void dump(const Value &value, const std::string &indent, const std::string &label, std::vector<Value> &met,
				 std::vector<std::string> &lines)
{
	// Only the outermost value has an empty indent, and so no comma behind it.
	std::string head = indent + (label.empty() ? "" : label + " = "), end = indent.empty() ? "" : ",";
	if (!value.isTable() && !value.isList()) {
		std::string text = value.isText() ? '"' + value.toText() + '"' : value.isNothing() ? "nil" : value.dump();
		lines.push_back(head + text + end);
		return;
	}
	// This holds for the whole dump, not just for the tables around this one: a table that two
	// keys share is written at the first, and the second key gets no line at all.
	if (std::any_of(met.begin(), met.end(), [&](const Value &other) { return other.is(value); }))
		return;
	// Noted before its entries are visited, or a table that contains itself would recurse without
	// end.
	met.push_back(value);

	std::vector<Value::Entry> entries;
	for (auto entry : value.entries())
		entries.push_back(entry);
	// Two number keys compare by value, so 2 comes before 10; as text they would stand the other
	// way round.
	std::stable_sort(entries.begin(), entries.end(), [](const Value::Entry &a, const Value::Entry &b) {
		return a.key.isNumber() && b.key.isNumber() ? a.key.toReal() < b.key.toReal() : a.key.toText() < b.key.toText();
	});
	lines.push_back(head + "{");
	// Only text keys are written; an entry under a number shows just its value.
	for (auto &[key, entry] : entries)
		dump(entry, indent + "    ", key.isText() ? key.toText() : "", met, lines);
	lines.push_back(indent + "}" + end);
}

std::vector<std::string> vardump(const Value &object, std::string_view label)
{
	std::vector<std::string> lines;
	std::vector<Value> met;
	dump(object, "", std::string(label), met, lines);
	return lines;
}

} // namespace game::util
