/*
 * Reads the words for a node's place and size into a Placing. A word is split into a part for each
 * axis, and a part is a number, a percentage or a name with an offset. Both readers return false
 * for a word they can't read and then leave the Placing as it was. They write different fields, so
 * either may be called first.
 */
#include "engine/layout/Placing.h"

#include <charconv>

namespace engine {

namespace {

std::optional<double> number(std::string_view text)
{
	double value = 0;
	// from_chars takes no leading plus, so it is stepped over.
	bool plus = !text.empty() && text.front() == '+';
	auto end = text.data() + text.size();
	auto [next, error] = std::from_chars(text.data() + plus, end, value);
	// Refuses leftovers as in "12px", and also "inf" and "nan", which from_chars accepts.
	if (error != std::errc() || next != end || !std::isfinite(value))
		return {};
	return value;
}

// "top-30": the leading letters, and what follows them as a number (0 when nothing does).
std::optional<std::pair<std::string_view, double>> wordAndNumber(std::string_view text)
{
	size_t letters = 0;
	while (letters < text.size() && text[letters] >= 'a' && text[letters] <= 'z')
		letters++;
	auto rest = text.substr(letters);
	// A sign has to stand between word and number: "top30" is refused.
	if (letters == 0 || (!rest.empty() && rest.front() != '+' && rest.front() != '-'))
		return {};
	auto value = rest.empty() ? std::optional<double>(0) : number(rest);
	if (!value)
		return {};
	return std::pair(text.substr(0, letters), *value);
}

struct Coordinate {
	std::optional<double> fixed;
	Alignment::Axis axis;
	char of = 0; // x or y when the word can only mean that one
};

std::optional<Coordinate> readCoordinate(std::string_view text)
{
	Coordinate result;
	if ((result.fixed = number(text)))
		return result;
	if (text.size() > 1 && text.back() == '%') {
		auto percent = number(text.substr(0, text.size() - 1));
		if (!percent)
			return {};
		result.axis.to = Alignment::To::anchor;
		result.axis.low = {*percent / 100, true};
		return result;
	}
	auto word = wordAndNumber(text);
	if (!word)
		return {};
	auto &[name, offset] = *word;
	if (name == "left" || name == "bottom") {
		result.axis.to = Alignment::To::low;
		result.axis.low = {offset};
	} else if (name == "right" || name == "top") {
		result.axis.to = Alignment::To::high;
		// Kept as a distance inwards from the edge, so "right-10" gives 10.
		result.axis.high = {-offset};
	} else if (name == "center" || name == "middle") {
		result.axis.to = Alignment::To::middle;
		result.axis.middle = {offset};
	} else {
		return {};
	}
	// "center" fits both axes and leaves this at 0.
	result.of = name == "left" || name == "right" ? 'x' : name == "bottom" || name == "top" || name == "middle" ? 'y' : 0;
	return result;
}

} // namespace

bool readPlace(std::string_view word, Placing &into)
{
	auto comma = word.find(',');
	auto first = readCoordinate(word.substr(0, comma));
	if (!first)
		return false;
	// A word alone is centred on the other axis: "top-30" stands in the middle across and 30 below
	// the top.
	Coordinate middle;
	middle.axis.to = Alignment::To::middle;
	auto second = std::optional(middle);
	if (comma != word.npos)
		second = readCoordinate(word.substr(comma + 1));
	else if (first->axis.to == Alignment::To::none || first->axis.to == Alignment::To::anchor)
		return false; // a lone number says too little
	if (!second || (first->of && first->of == second->of))
		return false;
	// Brings x to the front: "top,left" is swapped, and so is "center,left", since left can only
	// be x.
	if (first->of == 'y' || second->of == 'x')
		std::swap(first, second);
	into.x = first->fixed;
	into.y = second->fixed;
	// Leaves share and more alone, as those come from readSize().
	auto set = [](Alignment::Axis &axis, const Alignment::Axis &place) {
		axis.to = place.to;
		axis.low = place.low;
		axis.middle = place.middle;
		axis.high = place.high;
	};
	set(into.alignX, first->axis);
	set(into.alignY, second->axis);
	return true;
}

bool readSize(std::string_view word, Placing &into)
{
	auto side = [](std::string_view text, std::optional<double> &fixed, Alignment::Axis &axis) {
		fixed.reset();
		axis.share.reset();
		axis.more = 0;
		// An empty side is allowed and stays unset, so "x40" gives a height of 40 and no width. A
		// negative number is refused.
		if (text.empty() || (fixed = number(text)))
			return !fixed || *fixed >= 0;
		if (text.back() == '%') {
			auto percent = number(text.substr(0, text.size() - 1));
			if (percent)
				axis.share = *percent / 100;
			return percent.has_value();
		}
		auto fill = wordAndNumber(text);
		if (!fill || fill->first != "fill")
			return false;
		axis.share = 1;
		axis.more = fill->second;
		return true;
	};
	Placing read = into;
	auto by = word.find('x');
	if (by == word.npos) {
		// Without an x only fill will do, and it goes for both sides: "fill-20" gives each a share
		// of 1 and -20 on top. The second call reads the same text, so it can't fail after the
		// first.
		if (word.substr(0, 4) != "fill" || !side(word, read.width, read.alignX))
			return false;
		side(word, read.height, read.alignY);
	} else if (word.size() == 1 || !side(word.substr(0, by), read.width, read.alignX) ||
			   !side(word.substr(by + 1), read.height, read.alignY)) {
		return false;
	}
	into = read;
	return true;
}

} // namespace engine
