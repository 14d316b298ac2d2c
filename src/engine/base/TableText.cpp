/*
 * Writes values as table text and reads such text back without running anything. Writing walks the
 * value recursively and keeps the containers around the current one, to refuse a cycle. Reading is
 * a recursive descent over one text with a single position that moves forward, except for one step
 * back in tables. The strict mode takes the written form, while the loose one adds comments, bare
 * names as keys, entries without keys, nil and locals. An error anywhere throws, and read() turns
 * it into an empty result with a message.
 */
#include "engine/base/TableText.h"

#include "engine/base/Format.h"

#include <cctype>
#include <charconv>
#include <stdexcept>

namespace engine {

static std::string quoted(std::string_view text)
{
	std::string out = "\"";
	for (unsigned char c : text) {
		// A newline is written as a backslash and a real newline, which string() reads back as an
		// escape.
		if (c == '"' || c == '\\' || c == '\n')
			out += '\\';
		// Three digits at all times, so that a digit after the character isn't taken for part of
		// the code: character 1 before a 2 gives \0012.
		if (c < ' ' && c != '\n')
			out += format("\\%03d", {c});
		else
			out += static_cast<char>(c);
	}
	return out + '"';
}

static void write(const Value &value, std::string &out, std::vector<Value> &around)
{
	switch (value.kind()) {
	case Value::Kind::boolean: out += value ? "true" : "false"; return;
	case Value::Kind::whole: out += std::to_string(value.toWhole()); return;
	case Value::Kind::real:
		if (!std::isfinite(value.toReal()))
			throw std::invalid_argument("serialize: an endless number");
		// A real such as 2.0 comes out as 2 and reads back as a whole number, which compares equal
		// to it.
		out += format("%.14g", {value});
		return;
	case Value::Kind::text: out += quoted(value.text()); return;
	case Value::Kind::list:
	case Value::Kind::table: break;
	default: throw std::invalid_argument(std::string("serialize: can't write a ") + value.kindName());
	}
	// Just the containers on the way down are compared, by identity, so a table that stands in two
	// places side by side is written twice and is no error.
	for (const Value &outer : around)
		if (outer.is(value))
			throw std::invalid_argument("serialize: a table holds itself");
	around.push_back(value);
	out += '{';
	const char *comma = "";
	for (auto [key, entry] : value.entries()) {
		if (!key.isNumber() && !key.isText())
			throw std::invalid_argument(std::string("serialize: a key can't be a ") + key.kindName());
		out += comma;
		comma = ",";
		out += '[';
		write(key, out, around);
		out += "]=";
		write(entry, out, around);
	}
	out += '}';
	around.pop_back();
}

std::string serialize(const Value &table)
{
	std::string out;
	std::vector<Value> around;
	write(table, out, around);
	return out;
}

namespace {

// Reads tables and what stands in them; every other thing is an error.
class Reader {
public:
	// The reader keeps a view, so the text must outlive it.
	Reader(std::string_view text, bool isStrict) : text_(text), isStrict_(isStrict) {}

	Value line() // one table
	{
		Value result = value();
		if (skip(); at_ < text_.size() || !(result.isTable() || result.isList()))
			fail("a table alone is expected");
		return result;
	}

	Value script() // locals, then what is returned
	{
		for (std::string word = name();; word = name()) {
			if (word == "return") {
				Value result = value();
				take(';');
				if (skip(); at_ < text_.size())
					fail("more text after the end");
				return result;
			}
			if (word != "local")
				fail("\"local\" or \"return\" is expected");
			std::string local = name();
			if (!take('='))
				fail("\"=\" is expected");
			// The value is read before the name is known, so it may use earlier locals but not
			// itself; a later local of the same name replaces the first.
			locals_.set(local, value());
			take(';');
		}
	}

private:
	[[noreturn]] void fail(const std::string &what) const
	{
		// The position can stand one past the end, after a text that breaks off behind a
		// backslash; the limit keeps the count inside the text.
		auto line = 1 + std::count(text_.begin(), text_.begin() + static_cast<long>(std::min(at_, text_.size())), '\n');
		throw std::invalid_argument("line " + std::to_string(line) + ": " + what);
	}

	char next() const { return at_ < text_.size() ? text_[at_] : '\0'; }
	// Moves past blanks and comments even when the character isn't there; only the character
	// itself is left unread.
	bool take(char c)
	{
		skip();
		if (at_ >= text_.size() || text_[at_] != c)
			return false;
		at_++;
		return true;
	}
	void skip() // blanks and comments
	{
		while (at_ < text_.size()) {
			if (std::isspace(static_cast<unsigned char>(text_[at_]))) {
				at_++;
			} else if (!isStrict_ && text_.substr(at_, 4) == "--[[") {
				// Without a closing mark the search gives npos, and the minimum puts the position
				// at the end of the text.
				at_ = std::min(text_.find("]]", at_), text_.size() - 2) + 2;
			} else if (!isStrict_ && text_.substr(at_, 2) == "--") {
				at_ = std::min(text_.find('\n', at_), text_.size());
			} else {
				return;
			}
		}
	}
	std::string name()
	{
		skip();
		size_t from = at_;
		while (std::isalnum(static_cast<unsigned char>(next())) || next() == '_')
			at_++;
		return std::string(text_.substr(from, at_ - from));
	}

	Value value()
	{
		skip();
		char c = next();
		if (c == '{')
			return table();
		if (c == '"' || (c == '\'' && !isStrict_))
			return string();
		if (c == '-' || c == '.' || std::isdigit(static_cast<unsigned char>(c)))
			return number();
		std::string word = name();
		if (word == "true" || word == "false")
			return word == "true";
		if (!isStrict_ && word == "nil")
			return {};
		if (!isStrict_ && locals_.has(word))
			return locals_[word];
		fail(word.empty() ? "a value is expected" : "no value: " + word);
	}

	Value table()
	{
		// Bounds the recursion of value() and table(), so that deeply nested input gives an error
		// instead of using up the stack.
		if (++depth_ > 100)
			fail("tables too deep");
		at_++;
		std::vector<Value::Entry> entries;
		int64_t place = 0; // of those without a key
		bool isList = true;
		while (!take('}')) {
			Value key;
			size_t from = at_;
			if (take('[')) {
				key = value();
				if (!take(']') || !take('=') || !(key.isNumber() || key.isText()))
					fail("a key in brackets and \"=\" are expected");
			} else if (isStrict_) {
				fail("a key in brackets is expected");
			} else if (std::string word = name(); !word.empty() && take('=')) {
				key = word;
			} else {
				// The word wasn't a key, so it is read again as a value. Keyless entries count on
				// their own: {"a", x=1, "b"} has the keys 1, x and 2.
				at_ = from;
				key = ++place;
			}
			// The table stays a list while its keys run 1, 2, 3 in the order of the text.
			// {[2]=5,[1]=6} becomes a table, and so does {[1]=5,[1]=6}, where the later entry
			// wins.
			isList &= key == Value(entries.size() + 1);
			entries.push_back({key, value()});
			// A separator may stand before the closing brace, and may be missing only there.
			if (!take(',') && (isStrict_ || !take(';')) && (skip(), next() != '}'))
				fail("\",\" or \"}\" is expected");
		}
		depth_--;
		Value result = isList && !entries.empty() ? Value::list() : Value::table();
		for (auto &[key, entry] : entries)
			result.set(key, entry);
		return result;
	}

	Value string()
	{
		char quote = text_[at_++];
		std::string out;
		while (next() != quote) {
			if (at_ >= text_.size() || next() == '\n')
				fail("a text without end");
			char c = text_[at_++];
			if (c == '\\') {
				c = next();
				if (std::isdigit(static_cast<unsigned char>(c))) {
					int code = 0;
					// Takes three digits at most: \0659 is the character 65, an A, and then a 9.
					for (int i = 0; i < 3 && std::isdigit(static_cast<unsigned char>(next())); i++)
						code = code * 10 + (text_[at_++] - '0');
					if (code > 255)
						fail("no such character");
					out += static_cast<char>(code);
					continue;
				}
				at_++;
				// The two strings run side by side: the place of the sign after the backslash is
				// the place of the character it stands for.
				size_t known = std::string_view("\n\"\\'nrt").find(c);
				if (c == '\0' || known == std::string_view::npos)
					fail("an unknown escape");
				c = "\n\"\\'\n\r\t"[known];
			}
			out += c;
		}
		at_++;
		return out;
	}

	Value number()
	{
		const char *from = text_.data() + at_, *end = text_.data() + text_.size();
		int64_t whole = 0;
		double real = 0;
		// The same characters are read both ways, and the whole number counts only if it reaches
		// as far as the real one. 12 stays whole; 1.5 stops the whole at 1 and becomes real; a
		// number too big for 64 bits becomes real as well.
		auto [wholeEnd, wholeError] = std::from_chars(from, end, whole);
		auto [realEnd, realError] = std::from_chars(from, end, real);
		if (realError != std::errc() || !std::isfinite(real))
			fail("no number");
		at_ = static_cast<size_t>(realEnd - text_.data());
		// Refuses 12ab, and also 0x10, which would otherwise be read as 0.
		if (std::isalnum(static_cast<unsigned char>(next())))
			fail("no number");
		return wholeError == std::errc() && wholeEnd == realEnd ? Value(whole) : Value(real);
	}

	std::string_view text_;
	bool isStrict_;
	size_t at_ = 0;
	int depth_ = 0;
	Value locals_ = Value::table();
};

} // namespace

static Value read(std::string_view text, std::string *error, bool isStrict, Value (Reader::*all)())
{
	try {
		Reader reader(text, isStrict);
		return (reader.*all)();
	} catch (const std::invalid_argument &refused) {
		// On success the caller's error text is left as it was.
		if (error)
			*error = refused.what();
		return {};
	}
}

Value unserialize(std::string_view text, std::string *error)
{
	return read(text, error, true, &Reader::line);
}

Value readArguments(std::string_view text, std::string *error)
{
	return read(text, error, false, &Reader::line);
}

Value readTableText(std::string_view text, std::string *error)
{
	return read(text, error, false, &Reader::script);
}

} // namespace engine
