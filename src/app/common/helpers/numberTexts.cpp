/*
 * Turns numbers into text for players and rounds them. Texts are first written with a point for
 * decimals and commas between thousands, independent of the system's locale; inLanguage swaps the
 * marks as the last step. That order matters, because groupThousands and the unit texts search for
 * the plain marks. The short forms with K, M and B are built from numberText and then grouped or
 * swapped.
 */
#include "app/common/helpers/numberTexts.h"

#include "app/common/helpers/direction.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"

#include <charconv>
#include <cmath>

namespace game {

namespace {

// The largest double has 309 digits before the point, so 400 characters leave room for the sign,
// the point and up to 89 decimals.
std::string written(double number, std::chars_format format, int precision)
{
	char text[400];
	return {text, std::to_chars(text, text + sizeof text, number, format, precision).ptr};
}

std::string fixed(double number, int decimals)
{
	return written(number, std::chars_format::fixed, decimals);
}

// Some languages write "1.234,5".
std::string inLanguage(std::string number)
{
	// Both marks are exchanged in a single pass; two replacements in a row would turn the first
	// ones back. Before gTexts exists the number stays as it is.
	if (gTexts && i18n("number_marks") == ".,")
		for (char &mark : number)
			mark = mark == ',' ? '.' : mark == '.' ? ',' : mark;
	return number;
}

} // namespace

// Fourteen digits hide the error of binary fractions: 0.1 + 0.2 gives "0.3". From 1e14 on an
// exponent appears.
std::string numberText(double number)
{
	return written(number, std::chars_format::general, 14);
}

std::string groupThousands(std::string_view number)
{
	size_t start = number.starts_with('-') ? 1 : 0, end = std::min(number.find_first_not_of("0123456789", start), number.size());
	std::string text(number.substr(0, start));
	for (size_t i = start; i < end; i++) {
		// Counts digits from the right: 1234567 gets commas before the 2 and the 5. The first test
		// prevents a leading comma, as in 123456.
		if (i > start && (end - i) % 3 == 0)
			text += ',';
		text += number[i];
	}
	return inLanguage(text.append(number.substr(end)));
}

std::string groupThousands(int64_t number)
{
	return groupThousands(std::to_string(number));
}

std::string percentText(double hundredths)
{
	return i18n("common_text_1470", Value::table({{"num", ZadaDGetThousandsDivideStr(hundredths / 100)}, {"char", "%"}}));
}

std::string ZadaDConvertNumberWithUnit(double num, bool isCeil, int decimal)
{
	if (std::abs(num) < 1000)
		return inLanguage(numberText(num));
	const char *unit = "K";
	double q = num / 1e3;
	if (std::abs(num / 1e9) >= 1) {
		unit = "B";
		q = num / 1e9;
	} else if (std::abs(num / 1e6) >= 1) {
		unit = "M";
		q = num / 1e6;
	}
	std::string text = numberText(q);
	// Only texts with more than one decimal are shortened. 1260 gives q = 1.26; less half a unit,
	// 0.05, it is 1.21 and is written "1.2", while isCeil writes "1.3".
	if (size_t point = text.find('.'); point != text.npos && text.size() - point > 2)
		text = fixed(isCeil ? q : q - 0.5 * std::pow(10, -decimal), decimal);
	return (*unit == 'B' ? groupThousands(text) : inLanguage(text)) + unit;
}

std::string ZadaDConvertNumberWithIndentation(double num)
{
	double whole = num > 0 ? std::ceil(num) : std::floor(num), size = std::abs(whole);
	// The unit's fraction is cut off, so 123456 gives "123K". Adding 0.0 turns a negative zero
	// into a plain one.
	auto in = [&](double unit, const char *name) { return groupThousands(numberText(std::trunc(whole / unit) + 0.0)) + name; };
	return size > 99999999999 ? in(1e9, "B") : size > 99999999 ? in(1e6, "M") : size > 99999 ? in(1e3, "K") : in(1, "");
}

std::string ZadaDGetThousandsDivideStr(double number)
{
	return groupThousands(numberText(number));
}

double ZadaDRounding(double num, int pos)
{
	if (pos < 0) {
		log("ZadaDRounding: pos is lowwer than 0!");
		return num;
	}
	// For 1.005 and pos 2 the product falls just below 100.5; the extra 1e-9 still lifts it to
	// 101, so the result is 1.01.
	double unit = std::pow(10, pos);
	// what the double is short of is not to turn a half into less
	return std::trunc(num * unit + std::copysign(0.5 + 1e-9, num)) / unit;
}

double ZadaDFloor(double num)
{
	return std::floor(num + 0.000001);
}

double ZadaDPreciseDecimal(double value, int n)
{
	std::string text = fixed(value, std::max(n, 0));
	std::from_chars(text.data(), text.data() + text.size(), value);
	return value;
}

std::string ZadaDIntegerToRoman(int64_t num)
{
	if (num < 0 || num > 3999)
		return std::to_string(num);
	// Goes from large to small with the subtractive pairs in between, so taking the largest that
	// fits is enough: 1994 gives M, CM, XC, IV. Zero gives an empty text.
	constexpr std::pair<int, const char *> digits[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
													   {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
													   {5, "V"},    {4, "IV"},   {1, "I"}};
	std::string text;
	for (auto [value, letters] : digits)
		for (; num >= value; num -= value)
			text += letters;
	return text;
}

std::string ZadaDGetLvImg(int lv)
{
	return (VellDFIsRA() ? "icon_army_level_" : "icon_army_level_Roman_") + std::to_string(lv) + ".png";
}

} // namespace game
