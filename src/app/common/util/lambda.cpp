/*
 * Turns the text of an expression into a function, once, so that calling it later needs no more
 * reading. The function lambda() finds the names of the arguments, then Reader uses up the text
 * from the front, going from the signs that bind least down to single values. Each step returns a
 * Part, a closure around the Parts of its operands, and a call passes the argument list down this
 * tree. Mistakes in the text throw while reading, those of kind, such as arithmetic on nil, when
 * the function is called.
 */
#include "app/common/util/functional.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

// The expressions of lambda(). Reading one gives a tree of functions, which are asked with the arguments.
namespace game::util {

namespace {

using Part = std::function<Value(const ValueList &arguments)>;

// Whole results become integers again, so 6 / 2 gives 3 and 7 / 2 gives 3.5. The limit keeps
// infinity and huge numbers out of the cast.
Value number(double value)
{
	bool isWhole = value == std::floor(value) && std::abs(value) < 1e15;
	return isWhole ? Value(static_cast<int64_t>(value)) : Value(value);
}

// NAN is the mark for "no number", so a value that is itself NaN throws as well.
double realOf(const Value &value)
{
	double real = value.toReal(NAN);
	if (std::isnan(real))
		throw std::runtime_error("attempt to perform arithmetic on a " + std::string(value.kindName()) + " value");
	return real;
}

// Equality and joining come first because they take operands that are not numbers. Two texts are
// ordered as texts; in other comparisons both sides must be numbers.
Value calculate(std::string_view sign, const Value &a, const Value &b)
{
	if (sign == "==")
		return a == b;
	if (sign == "~=")
		return !(a == b);
	if (sign == "..")
		return a.toText() + b.toText();
	bool areTexts = a.isText() && b.isText();
	if (sign[0] == '<' || sign[0] == '>') {
		// The difference of the two comparisons is -1, 0 or 1, like the result of compare.
		int order = areTexts ? a.text().compare(b.text()) : (realOf(a) > realOf(b)) - (realOf(a) < realOf(b));
		return sign == "<" ? order < 0 : sign == "<=" ? order <= 0 : sign == ">" ? order > 0 : order >= 0;
	}
	double x = realOf(a), y = realOf(b);
	switch (sign[0]) {
	case '+': return number(x + y);
	case '-': return number(x - y);
	case '*': return number(x * y);
	case '/': return number(x / y);
	// Rounds down, so the result has the sign of the divisor: -7 % 3 is -7 + 3 * 3 = 2.
	case '%': return number(x - std::floor(x / y) * y);
	default: return number(std::pow(x, y));
	}
}

// The signs of two sides, those that bind least first; longer ones before their beginnings.
constexpr std::string_view levels[][6] = {{"or"}, {"and"},    {"==", "~=", "<=", ">=", "<", ">"},
										  {".."}, {"+", "-"}, {"*", "/", "%"}};

// Reads by recursive descent: twoSided, oneSided, withFields, single. The view text_ shrinks as
// signs are taken. The finished Parts hold copies or views of constants, so they outlive both the
// Reader and the text.
class Reader {
public:
	Reader(std::string_view text, std::vector<std::string> names) : text_(text), names_(std::move(names)) {}

	// Whatever is left after a full expression is an error: "_ 2" fails at the 2.
	Part read()
	{
		Part made = twoSided(0);
		if (skipBlanks(); !text_.empty())
			fail("unexpected " + std::string(text_));
		return made;
	}

private:
	[[noreturn]] static void fail(const std::string &why) { throw std::invalid_argument("lambda: " + why); }
	static bool isLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

	// If there is nothing but blanks, the search gives npos and min cuts it to the size.
	void skipBlanks() { text_.remove_prefix(std::min(text_.size(), text_.find_first_not_of(" \t\n"))); }
	// Removes the sign if it comes next; otherwise only blanks are gone. A word must end there, so
	// "or" is not taken from "order", and "." is not taken from "..".
	bool take(std::string_view sign)
	{
		skipBlanks();
		bool isWord = isLetter(sign[0]);
		if (!text_.starts_with(sign) || (isWord && text_.size() > sign.size() && isLetter(text_[sign.size()])) ||
			(sign == "." && text_.starts_with("..")))
			return false;
		text_.remove_prefix(sign.size());
		return true;
	}
	void need(std::string_view sign)
	{
		if (!take(sign))
			fail(std::string(sign) + " expected before " + (text_.empty() ? "the end" : std::string(text_)));
	}
	std::string word()
	{
		skipBlanks();
		size_t length = 0;
		while (length < text_.size() && isLetter(text_[length]))
			length++;
		std::string name(text_.substr(0, length));
		text_.remove_prefix(length);
		return name;
	}

	// Reads one level of signs, with tighter ones on both sides. The loop groups from the left: 10
	// - 3 - 2 is (10 - 3) - 2 = 5.
	Part twoSided(size_t level)
	{
		if (level == std::size(levels))
			return oneSided();
		Part left = twoSided(level + 1);
		for (bool isMore = true; isMore;) {
			isMore = false;
			// Shorter rows of the table are filled up with empty signs, which must not reach
			// take() because it looks at the first character.
			for (std::string_view sign : levels[level])
				if (!sign.empty() && take(sign)) {
					left = join(sign, std::move(left), twoSided(level + 1));
					isMore = true;
					break;
				}
		}
		return left;
	}
	static Part join(std::string_view sign, Part left, Part right)
	{
		return [sign, left = std::move(left), right = std::move(right)](const ValueList &arguments) {
			Value a = left(arguments);
			// Gives one of the operands, not a bool, and leaves the right one unasked when the
			// left decides: nil and x is nil, 5 or x is 5.
			if (sign == "and" || sign == "or")
				return bool(a) == (sign == "or") ? a : right(arguments);
			return calculate(sign, a, right(arguments));
		};
	}
	// A sign in front applies to the power behind it, so -2 ^ 2 is -4. The right side of ^ comes
	// back here, which allows 2 ^ -1 and groups from the right: 2 ^ 3 ^ 2 is 2 ^ 9 = 512.
	Part oneSided()
	{
		for (std::string_view sign : {"not", "-", "#"})
			if (take(sign))
				return [sign, of = oneSided()](const ValueList &arguments) {
					Value value = of(arguments);
					return sign == "not"    ? Value(!value)
						   : sign == "-"    ? number(-realOf(value))
						   : value.isText() ? Value(value.text().size())
											: Value(value.size());
				};
		Part base = withFields();
		return take("^") ? join("^", std::move(base), oneSided()) : base;
	}
	// Loops so that fields, keys and calls can follow one another, as in hero.items[1].name. For a
	// call, the arguments are worked out before the function value.
	Part withFields()
	{
		Part of = single();
		for (;;) {
			if (take(".")) {
				std::string name = word();
				of = [of, name](const ValueList &arguments) { return Value(of(arguments)[name]); };
			} else if (take("[")) {
				Part key = twoSided(0);
				need("]");
				of = [of, key](const ValueList &arguments) { return Value(of(arguments)[key(arguments)]); };
			} else if (take("(")) {
				std::vector<Part> given;
				while (!take(")")) {
					if (!given.empty())
						need(",");
					given.push_back(twoSided(0));
				}
				of = [of, given](const ValueList &arguments) {
					ValueList values;
					for (const Part &one : given)
						values.push_back(one(arguments));
					return of(arguments).call(values);
				};
			} else {
				return of;
			}
		}
	}
	Part single()
	{
		if (take("(")) {
			Part inside = twoSided(0);
			need(")");
			return inside;
		}
		for (char quote : {'"', '\''})
			if (take(std::string_view(&quote, 1))) {
				// The text runs to the next quote of the same kind; there are no escapes, but the
				// other kind may stand inside.
				size_t end = text_.find(quote);
				if (end == text_.npos)
					fail("a text has no end");
				std::string text(text_.substr(0, end));
				text_.remove_prefix(end + 1);
				return [text](const ValueList &) { return Value(text); };
			}
		double real = 0;
		// The attempts above have already skipped the blanks, which from_chars would not do.
		if (auto [end, problem] = std::from_chars(text_.data(), text_.data() + text_.size(), real); problem == std::errc()) {
			text_.remove_prefix(static_cast<size_t>(end - text_.data()));
			return [real](const ValueList &) { return number(real); };
		}
		std::string name = word();
		if (name == "true" || name == "false" || name == "nil")
			return [value = name == "nil" ? Value() : Value(name == "true")](const ValueList &) { return value; };
		// Names become places in the argument list while reading. An argument that the caller
		// leaves out is nothing.
		for (size_t i = 0; i < names_.size(); i++)
			if (names_[i] == name)
				return [i](const ValueList &arguments) { return i < arguments.size() ? arguments[i] : Value(); };
		fail("no value is called " + (name.empty() ? std::string(text_) : name));
	}

	std::string_view text_;
	std::vector<std::string> names_;
};

} // namespace

Value lambda(const Value &given)
{
	std::string_view text = given.text();
	std::vector<std::string> names;
	if (text.find('_') != text.npos) {
		names = {"_"};
	} else if (text.starts_with('|')) {
		size_t bar = text.find('|', 1);
		if (bar == text.npos || bar + 1 == text.size())
			throw std::invalid_argument("bad string lambda");
		std::string name;
		// The piece includes the second bar, which ends the last name: "|hero, i|" gives "hero"
		// and "i".
		for (char c : text.substr(1, bar)) {
			if (c == ',' || c == '|')
				names.push_back(std::exchange(name, {}));
			else if (c != ' ')
				name += c;
		}
		text.remove_prefix(bar + 1);
	} else {
		throw std::invalid_argument("not a string lambda");
	}
	Part function = Reader(text, std::move(names)).read();
	return Value(ValueFunction(std::move(function)));
}

} // namespace game::util
