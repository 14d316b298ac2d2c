/*
 * Turns the text of a formula into a tree of Expression nodes, without working out its value. Each
 * level of precedence has a method that calls the next tighter one: comparison, sum, product,
 * single. Brackets and call arguments lead from single back to comparison. They share the position
 * at_, which only moves forward, so a reader serves for one read. Text that doesn't fit ends in a
 * thrown Problem.
 */
#include "engine/art/Expression.h"

#include <charconv>

namespace engine {

namespace {

class ExpressionReader {
public:
	explicit ExpressionReader(std::string_view text) : text_(text) {}
	Expression read()
	{
		Expression made = comparison();
		// Trailing spaces are gone by now, as the failed tries for an operator skip them. A second
		// comparison, as in a<b<c, is left over and refused here.
		if (at_ < text_.size())
			throw Problem{"can't read \"" + std::string(text_) + "\""};
		return made;
	}

private:
	void skip()
	{
		while (at_ < text_.size() && text_[at_] == ' ')
			at_++;
	}
	bool take(char c)
	{
		skip();
		if (at_ >= text_.size() || text_[at_] != c)
			return false;
		at_++;
		skip();
		return true;
	}
	static Expression join(Expression::Kind kind, Expression a, Expression b)
	{
		Expression made;
		made.kind = kind;
		made.parts = {std::move(a), std::move(b)};
		return made;
	}
	Expression comparison()
	{
		Expression left = sum();
		if (take('@')) // how much of a colour covers, in percent
			return join(Expression::Kind::seeThrough, std::move(left), sum());
		if (take('<'))
			return join(Expression::Kind::less, std::move(left), sum());
		// There is no kind for greater: a>b becomes less with b first.
		if (take('>')) {
			Expression right = sum();
			return join(Expression::Kind::less, std::move(right), std::move(left));
		}
		if (take('='))
			return join(Expression::Kind::equal, std::move(left), sum());
		return left;
	}
	Expression sum()
	{
		// Looping groups from the left: 7-2-1 is (7-2)-1, where recursion on the right side would
		// give 7-(2-1).
		Expression left = product();
		for (;;) {
			if (take('+'))
				left = join(Expression::Kind::add, std::move(left), product());
			else if (take('-'))
				left = join(Expression::Kind::subtract, std::move(left), product());
			else
				return left;
		}
	}
	Expression product()
	{
		Expression left = single();
		for (;;) {
			if (take('*'))
				left = join(Expression::Kind::multiply, std::move(left), single());
			else if (take('/'))
				left = join(Expression::Kind::divide, std::move(left), single());
			else
				return left;
		}
	}
	Expression single()
	{
		skip();
		Expression made;
		if (at_ >= text_.size())
			throw Problem{"a value is missing in \"" + std::string(text_) + "\""};
		char c = text_[at_];
		if (take('(')) {
			made = comparison();
			if (!take(')'))
				throw Problem{"\")\" is missing in \"" + std::string(text_) + "\""};
			return made;
		}
		// Binds tighter than * and /, and calls itself, so 2*-3 and --a can be read.
		if (take('-'))
			return join(Expression::Kind::subtract, Expression(), single());
		size_t from = at_;
		if (c == '#') {
			at_++;
			while (at_ < text_.size() && std::isxdigit(static_cast<unsigned char>(text_[at_])))
				at_++;
			uint32_t value = 0;
			std::string digits(text_.substr(from + 1, at_ - from - 1));
			std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
			// Checked after the conversion, so a value from too many digits is never used.
			if (digits.size() != 6 && digits.size() != 8)
				throw Problem{"a colour is #rrggbb or #rrggbbaa, not #" + digits};
			uint8_t alpha = digits.size() == 8 ? uint8_t(value) : uint8_t(255);
			// With eight digits the lowest byte is alpha: #ff000080 gives alpha 128 and colour
			// ff0000.
			Color color = Color::of(digits.size() == 8 ? value >> 8 : value);
			color.a = alpha;
			made.constant = color;
			return made;
		}
		if ((c >= '0' && c <= '9') || c == '.') {
			double number = 0;
			// Exponents count too: 1e3 is 1000. A lone "." leaves at_ in place and is refused
			// later as unread.
			auto [end, error] = std::from_chars(text_.data() + at_, text_.data() + text_.size(), number);
			at_ = size_t(end - text_.data());
			made.constant = number;
			return made;
		}
		while (at_ < text_.size() &&
			   (std::isalnum(static_cast<unsigned char>(text_[at_])) || text_[at_] == '_' || text_[at_] == '.'))
			at_++;
		if (at_ == from)
			throw Problem{"can't read \"" + std::string(text_) + "\""};
		made.kind = Expression::Kind::name;
		made.constant = std::string(text_.substr(from, at_ - from));
		if (take('(')) {
			made.kind = Expression::Kind::call;
			// f() is a call without parts.
			if (!take(')')) {
				do
					made.parts.push_back(comparison());
				while (take(','));
				if (!take(')'))
					throw Problem{"\")\" is missing in \"" + std::string(text_) + "\""};
			}
		}
		return made;
	}

	std::string_view text_;
	size_t at_ = 0;
};

} // namespace

Expression readExpression(std::string_view text)
{
	return ExpressionReader(text).read();
}

} // namespace engine
