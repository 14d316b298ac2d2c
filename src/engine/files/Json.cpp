/*
 * Turns JSON text into Values and back. For decoding, the library's parser calls a Builder for
 * each thing it reads, and that puts the nested Values together; for encoding, a Writer walks a
 * Value recursively and appends to one string. The stored form wraps tables that plain JSON keys
 * can't express: toStored() builds it as a new Value, storedText() writes it directly, and
 * fromStored() turns it back.
 */
#include "engine/files/Json.h"

#include "engine/files/StoredText.h"

#include <nlohmann/json.hpp>

#include <charconv>
#include <cmath>

namespace engine {

namespace {

using nlohmann::json;

// Holds both ways: the Builder refuses one more container when this many are open, and the Writer
// puts null for one that lies this deep.
constexpr size_t deepest = 200; // far below what the stack bears, far above any real record

// Builds the record while the text is read, so no second tree is made.
class Builder : public nlohmann::json_sax<json> {
public:
	Value result;
	std::string error;

	bool null() override { return add({}); }
	bool boolean(bool value) override { return add(value); }
	bool number_integer(number_integer_t value) override { return add(value); }
	bool number_unsigned(number_unsigned_t value) override
	{
		// 9223372036854775808 is one more than a whole number can hold, so it becomes a real one
		// and may lose its last digits.
		return value <= static_cast<uint64_t>(INT64_MAX) ? add(static_cast<int64_t>(value)) : add(static_cast<double>(value));
	}
	bool number_float(number_float_t value, const string_t &) override { return add(value); }
	bool string(string_t &value) override { return add(std::move(value)); }
	bool binary(binary_t &) override { return false; }
	bool start_object(size_t) override { return open(Value::table()); }
	bool key(string_t &name) override
	{
		// The name waits here until its value comes. keys_ grows and shrinks together with open_,
		// so its last entry belongs to the innermost container; for a list it stays empty.
		keys_.back() = std::move(name);
		return true;
	}
	bool end_object() override { return close(); }
	bool start_array(size_t) override { return open(Value::list()); }
	bool end_array() override { return close(); }
	bool parse_error(size_t, const std::string &, const json::exception &problem) override
	{
		error = problem.what();
		for (std::string_view prefix : {"] ", "parse error at "}) // the library's own label
			if (auto at = error.find(prefix); at != std::string::npos)
				error.erase(0, at + prefix.size());
		return false;
	}

private:
	bool add(Value value)
	{
		if (open_.empty())
			result = std::move(value);
		else if (open_.back().isList())
			open_.back().push(std::move(value));
		else
			open_.back().set(keys_.back(), std::move(value));
		return true;
	}
	bool open(Value container)
	{
		if (open_.size() == deepest) {
			error = "nested too deeply";
			return false;
		}
		// The container goes into its parent while it is still empty and is filled through open_
		// afterwards. This works only as long as copies of a Value share one content.
		add(container);
		open_.push_back(std::move(container));
		keys_.emplace_back();
		return true;
	}
	bool close()
	{
		open_.pop_back();
		keys_.pop_back();
		return true;
	}

	std::vector<Value> open_;
	std::vector<std::string> keys_;
};

// True for text that can stand between quotes as it is: ASCII without control characters, quotes
// and backslashes.
bool isPlain(std::string_view text)
{
	for (char c : text)
		if (static_cast<unsigned char>(c) < 0x20 || static_cast<unsigned char>(c) >= 0x7f || c == '"' || c == '\\')
			return false;
	return true;
}

void writeText(std::string &out, std::string_view text)
{
	// The short way spares the library's work for ordinary text. The library escapes what needs
	// it, and puts a replacement character for broken UTF-8 where it would otherwise throw.
	if (isPlain(text))
		out.append(1, '"').append(text).append(1, '"');
	else
		out += json(text).dump(-1, ' ', false, json::error_handler_t::replace);
}

// JSON has only texts as keys: other tables go as {"$pairs": [[key, value], ...]}.
constexpr const char *pairsKey = "$pairs";

bool needsPairs(const Value &table)
{
	// A table that has "$pairs" as a key of its own is wrapped too, or fromStored() could take it
	// for a wrapper.
	for (auto [key, value] : table.entries())
		if (!key.isText() || key.text() == pairsKey)
			return true;
	return false;
}

struct Writer {
	std::string out;
	bool indented, isStored; // as toStored() would give it

	void line(size_t tabs)
	{
		if (indented)
			out.append(1, '\n').append(tabs, '\t');
	}
	void write(const Value &value, size_t depth)
	{
		if (value.isText())
			return writeText(out, value.text());
		if (value.isWhole()) {
			// The longest whole number, -9223372036854775808, takes 20 characters.
			char digits[24];
			out.append(digits, std::to_chars(digits, std::end(digits), value.toWhole()).ptr);
			return;
		}
		if (value.isBool() || (value.isNumber() && std::isfinite(value.toReal()))) {
			out += value.toText();
			return;
		}
		if ((!value.isList() && !value.isTable()) || depth >= deepest) { // so deep only when it holds itself
			out += "null";
			return;
		}
		if (isStored && value.isTable() && needsPairs(value))
			return writePairs(value, depth);
		out += value.isList() ? '[' : '{';
		bool first = true;
		for (auto [key, entry] : value.entries()) {
			// Gives the former value of first and clears it, so a comma goes before each entry but
			// the first.
			if (!std::exchange(first, false))
				out += ',';
			line(depth + 1);
			if (value.isTable()) {
				writeText(out, key.toText());
				out += indented ? ": " : ":";
			}
			write(entry, depth + 1);
		}
		// An empty list or table stays on one line, as [] or {}.
		if (!first)
			line(depth);
		out += value.isList() ? ']' : '}';
	}
	void writePairs(const Value &table, size_t depth)
	{
		out += '{';
		line(depth + 1);
		writeText(out, pairsKey);
		out += indented ? ": [" : ":[";
		bool first = true;
		for (auto [key, entry] : table.entries()) {
			if (!std::exchange(first, false))
				out += ',';
			line(depth + 2);
			// Going through write() as a list of two, a key keeps its type, and tables inside the
			// entry are wrapped where they need it.
			write(Value::list({key, entry}), depth + 2);
		}
		line(depth + 1);
		out += ']';
		line(depth);
		out += '}';
	}
};

} // namespace

Json::Decoded Json::decode(std::string_view text)
{
	Builder builder;
	// The last two arguments demand that nothing but the value stands in the text, and let
	// comments pass.
	bool read = json::sax_parse(text.begin(), text.end(), &builder, json::input_format_t::json, true, true);
	// What had been built before the failure is dropped. The Builder has no message when it stops
	// the parser without giving one.
	if (!read)
		return {{}, builder.error.empty() ? "unreadable" : builder.error};
	return {std::move(builder.result), {}};
}

std::string Json::encode(const Value &value, bool indented)
{
	Writer writer{{}, indented, false};
	writer.write(value, 0);
	return std::move(writer.out);
}

std::string storedText(const Value &value, bool indented)
{
	Writer writer{{}, indented, true};
	writer.write(value, 0);
	return std::move(writer.out);
}

Value Json::toStored(const Value &value)
{
	if (value.isList()) {
		Value list = Value::list();
		for (const Value &item : value.items())
			list.push(toStored(item));
		return list;
	}
	if (!value.isTable())
		return value;
	bool pairs = needsPairs(value);
	Value stored = pairs ? Value::list() : Value::table();
	for (auto [key, entry] : value.entries()) {
		// {7: "x"} becomes {"$pairs": [[7, "x"]]}, where 7 stays a number. A list keeps the pairs
		// in the table's order.
		if (pairs)
			stored.push(Value::list({key, toStored(entry)}));
		else
			stored.set(key, toStored(entry));
	}
	return pairs ? Value::table({{pairsKey, stored}}) : stored;
}

Value Json::fromStored(const Value &stored)
{
	if (!stored.isList() && !stored.isTable())
		return stored;
	Value value = stored.isList() ? Value::list() : Value::table();
	if (const Value &pairs = stored[pairsKey]; pairs.isList()) {
		// Items count from 1: the first is the key, taken as it is, and the second the entry,
		// which may hold wrapped tables itself.
		for (const Value &pair : pairs.items())
			value.set(pair.at(1), fromStored(pair.at(2)));
	} else if (stored.isList()) {
		for (const Value &item : stored.items())
			value.push(fromStored(item));
	} else {
		for (auto [key, entry] : stored.entries())
			value.set(key, fromStored(entry));
	}
	return value;
}

} // namespace engine
