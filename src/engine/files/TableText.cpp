#include "engine/files/TableText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace engine {

namespace {

constexpr int deepest = 200;

class Reader {
public:
	explicit Reader(std::string_view text) : left_(text) { skip(); }

	Value all()
	{
		Value last;
		while (!left_.empty()) {
			if (word("return")) {
				last = value(0);
				take(';');
				break;
			}
			word("local");
			std::string name = left_.front() == '{' ? "" : nameAt("a name or {");
			if (!name.empty())
				expect('=');
			last = value(0);
			if (!name.empty())
				names_.set(name, last);
			take(';');
		}
		if (!left_.empty())
			fail("more after the end");
		return last;
	}
	int line() const { return line_; }

private:
	[[noreturn]] void fail(const std::string &what) const { throw what; }

	void advance(size_t count)
	{
		line_ += static_cast<int>(std::count(left_.begin(), left_.begin() + static_cast<std::ptrdiff_t>(count), '\n'));
		left_.remove_prefix(count);
	}
	// Past blanks and comments: -- to the line's end, or --[[ ... ]].
	void skip()
	{
		while (!left_.empty()) {
			if (std::string_view(" \t\r\n").find(left_.front()) != std::string_view::npos)
				advance(1);
			else if (left_.starts_with("--[["))
				advance(std::min(left_.find("]]", 4), left_.size() - 2) + 2);
			else if (left_.starts_with("--"))
				advance(std::min(left_.find('\n'), left_.size()));
			else
				return;
		}
	}
	bool take(char sign)
	{
		if (left_.empty() || left_.front() != sign)
			return false;
		advance(1);
		skip();
		return true;
	}
	void expect(char sign)
	{
		if (!take(sign))
			fail(std::string("expected ") + sign + shown());
	}
	std::string shown() const { return left_.empty() ? ", found the end" : ", found " + std::string(left_.substr(0, 12)); }

	size_t nameLength() const
	{
		auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
		size_t length = 0;
		while (length < left_.size() && (isLetter(left_[length]) || (length > 0 && left_[length] >= '0' && left_[length] <= '9')))
			length++;
		return length;
	}
	bool word(std::string_view wanted)
	{
		if (left_.substr(0, nameLength()) != wanted)
			return false;
		advance(wanted.size());
		skip();
		return true;
	}
	std::string nameAt(const char *what)
	{
		std::string name(left_.substr(0, nameLength()));
		if (name.empty())
			fail(std::string("expected ") + what + shown());
		advance(name.size());
		skip();
		return name;
	}

	Value value(int depth)
	{
		if (depth > deepest)
			fail("nested too deeply");
		if (left_.empty())
			fail("expected a value, found the end");
		char first = left_.front();
		if (first == '{')
			return table(depth);
		if (first == '"' || first == '\'')
			return quoted();
		if (left_.starts_with("[["))
			return bracketed();
		if (nameLength() == 0)
			return number();
		std::string name = nameAt("a value");
		if (name == "true" || name == "false")
			return name == "true";
		if (name != "nil" && !names_.has(name))
			fail("nothing is called " + name);
		return names_[name];
	}

	Value table(int depth)
	{
		expect('{');
		ValueList items;
		Value keyed = Value::table();
		while (!take('}')) {
			entry(items, keyed, depth);
			if (!take(',') && !take(';') && (left_.empty() || left_.front() != '}'))
				fail("expected , or }" + shown());
		}
		if (keyed.empty() && !items.empty())
			return items;
		return keyed;
	}

	// Bare values stay a list as long as nothing has a key; then they join the table in their places.
	void entry(ValueList &items, Value &keyed, int depth)
	{
		Value key;
		size_t length = nameLength();
		size_t after = left_.find_first_not_of(" \t\r\n", length);
		if (left_.front() == '[' && !left_.starts_with("[[")) {
			expect('[');
			key = value(depth + 1);
			expect(']');
			expect('=');
		} else if (length > 0 && after != left_.npos && left_[after] == '=') {
			key = nameAt("a key");
			expect('=');
		}
		Value entry = value(depth + 1);
		if (key.isNothing()) {
			items.push_back(entry);
			if (!keyed.empty())
				keyed.set(static_cast<int64_t>(items.size()), entry);
			return;
		}
		if (keyed.empty())
			for (size_t i = 0; i < items.size(); i++)
				keyed.set(static_cast<int64_t>(i) + 1, items[i]);
		keyed.set(key, entry);
	}

	Value number()
	{
		size_t length = std::min(left_.find_first_not_of("+-.0123456789abcdefABCDEFxX"), left_.size());
		std::string_view text = left_.substr(0, length);
		bool isNegative = text.starts_with('-');
		std::string_view digits = text.substr(isNegative);
		int64_t whole = 0;
		double real = 0;
		Value found;
		if (digits.starts_with("0x") || digits.starts_with("0X")) {
			auto [end, error] = std::from_chars(digits.data() + 2, digits.data() + digits.size(), whole, 16);
			if (error == std::errc() && end == digits.data() + digits.size())
				found = isNegative ? -whole : whole;
		} else if (auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
				   error == std::errc() && end == text.data() + text.size()) {
			found = whole;
		} else if (auto [realEnd, realError] = std::from_chars(text.data(), text.data() + text.size(), real);
				   realError == std::errc() && realEnd == text.data() + text.size()) {
			found = real;
		}
		if (found.isNothing())
			fail("expected a value" + shown());
		advance(length);
		skip();
		return found;
	}

	Value quoted()
	{
		char quote = left_.front();
		std::string text;
		size_t at = 1;
		for (; at < left_.size() && left_[at] != quote; at++) {
			if (left_[at] != '\\' || at + 1 == left_.size()) {
				text += left_[at];
				continue;
			}
			char c = left_[++at];
			if (c >= '0' && c <= '9') {
				int code = 0;
				size_t end = at + 3;
				for (; at < std::min(end, left_.size()) && left_[at] >= '0' && left_[at] <= '9'; at++)
					code = code * 10 + left_[at] - '0';
				at--;
				text += static_cast<char>(code);
			} else {
				text += c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c;
			}
		}
		if (at >= left_.size())
			fail("a text without its end");
		advance(at + 1);
		skip();
		return text;
	}

	Value bracketed()
	{
		size_t end = left_.find("]]");
		if (end == left_.npos)
			fail("a text without its end");
		std::string_view text = left_.substr(2, end - 2);
		if (text.starts_with('\n'))
			text.remove_prefix(1);
		Value found = text;
		advance(end + 2);
		skip();
		return found;
	}

	std::string_view left_;
	int line_ = 1;
	Value names_ = Value::table();
};

void writeInto(std::string &out, const Value &value, int depth)
{
	if (value.isText()) {
		out += '"';
		for (char c : value.text()) {
			if (c == '"' || c == '\\' || c == '\n')
				out += '\\';
			out += c;
		}
		out += '"';
	} else if (value.isNumber()) {
		char text[40];
		std::snprintf(text, sizeof text, "%.14g", value.toReal());
		out += value.isWhole() ? value.toText() : std::isfinite(value.toReal()) ? text : "0";
	} else if ((value.isTable() || value.isList()) && depth <= deepest) {
		out += '{';
		bool isFirst = true;
		for (auto [key, entry] : value.entries()) {
			if (!std::exchange(isFirst, false))
				out += ',';
			out += '[';
			writeInto(out, key, depth + 1);
			out += "]=";
			writeInto(out, entry, depth + 1);
		}
		out += '}';
	} else {
		out += value.isBool() ? value.toText() : "nil";
	}
}

} // namespace

TableText::Read TableText::read(std::string_view text)
{
	Reader reader(text);
	try {
		return {reader.all(), {}};
	} catch (const std::string &problem) {
		return {{}, "line " + std::to_string(reader.line()) + ": " + problem};
	}
}

std::string TableText::write(const Value &table)
{
	std::string text;
	writeInto(text, table, 0);
	return text;
}

} // namespace engine
