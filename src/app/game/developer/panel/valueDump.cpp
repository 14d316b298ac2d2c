/*
 * Writes a value as indented text by walking it recursively. A plain value becomes one line in
 * add, while a table goes to addTable, which sorts the entries and calls add for each of them one
 * level deeper. Both append to the same text and share the list of tables already met.
 */
#include "app/game/developer/panel/valueDump.h"

#include <algorithm>
#include <vector>

namespace game::developer {

namespace {

std::string plain(const Value &value)
{
	return value.isNothing()                    ? "nil"
		   : value.isBool()                     ? (value ? "true" : "false")
		   : value.isText() || value.isNumber() ? value.toText()
												: value.kindName();
}
std::string written(const Value &value)
{
	return value.isText() ? '"' + value.toText() + '"' : plain(value);
}
bool isTable(const Value &value)
{
	return value.isTable() || value.isList();
}

class Dump {
public:
	explicit Dump(int depth) : most_(depth) {}

	void add(const Value &label, const Value &value, const std::string &indent, int depth, size_t width)
	{
		// The label may be longer than width, as at the top where width is 0; the min keeps the
		// unsigned difference from wrapping round.
		std::string blanks(width - std::min(width, written(label).size()), ' ');
		if (!isTable(value)) {
			lines += indent + written(label) + blanks + " = " + written(value) + "\n";
		} else if (std::any_of(seen_.begin(), seen_.end(), [&](const Value &one) { return one.is(value); })) {
			lines += indent + plain(label) + blanks + " = *REF*\n";
		} else {
			// Noted before its entries are walked, so that a table that holds itself is found
			// again further in and the recursion ends.
			seen_.push_back(value);
			if (depth > most_)
				lines += indent + plain(label) + " = *MAX NESTING*\n";
			else
				addTable(label, value, indent, depth);
		}
	}

	std::string lines;

private:
	void addTable(const Value &label, const Value &table, const std::string &indent, int depth)
	{
		std::vector<Value::Entry> entries;
		size_t width = 0;
		for (auto entry : table.entries()) {
			width = std::max(width, written(entry.key).size());
			entries.push_back(entry);
		}
		std::stable_sort(entries.begin(), entries.end(), [](auto &a, auto &b) {
			// Two number keys go by value, so 2 comes before 10.
			return a.key.isNumber() && b.key.isNumber() ? a.key.toReal() < b.key.toReal() : plain(a.key) < plain(b.key);
		});
		lines += indent + written(label) + " = {\n";
		for (auto &[key, value] : entries)
			add(key, value, indent + "    ", depth + 1, width);
		lines += indent + "}\n";
	}

	int most_;
	std::vector<Value> seen_;
};

} // namespace

std::string dumpString(const Value &value, int depth)
{
	Dump dump(depth);
	dump.add("<var>", value, "- ", 1, 0);
	return dump.lines;
}

} // namespace game::developer
