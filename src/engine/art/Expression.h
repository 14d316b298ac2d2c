#pragma once

#include "engine/base/Geometry.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The small language in which recipes say numbers, colours and names: "w-4", "pick(n, gold, #ff0000)", "(n+1)*2".
// What names and calls mean is up to whoever reads the expression.

struct Term { // the value of an expression
	enum class Kind : uint8_t { number, color, text } kind = Kind::number;
	double number = 0;
	Color color;
	std::string text;
	Term() = default;
	Term(double n) : number(n) {}
	Term(Color c) : kind(Kind::color), color(c) {}
	Term(std::string t) : kind(Kind::text), text(std::move(t)) {}
};

struct Expression {
	enum class Kind : uint8_t {
		constant,
		name,
		call,
		add,
		subtract,
		multiply,
		divide,
		seeThrough,
		less,
		equal
	} kind = Kind::constant;
	Term constant; // or the name
	std::vector<Expression> parts;
};

struct Problem { // is thrown where something can't be read or meant
	std::string text;
};

Expression readExpression(std::string_view text); // throws a Problem

} // namespace engine
