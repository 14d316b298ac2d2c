/*
 * Registers the words that a layout may use for Label and Text, and reads the settings that join a
 * colour with numbers. Registration happens while the constants below are initialised. An outline,
 * glow or shadow goes from its string through colorAndNumbers() to a TextStyle value, which the
 * setter then hands to the label.
 */
#include "engine/layout/Kinds.h"
#include "engine/layout/TextSettings.h"
#include "engine/text/Label.h"

// Texts in layouts.
namespace engine {

namespace {

// "ink,2": a colour, then numbers
std::pair<Color, std::vector<double>> colorAndNumbers(const std::string &value)
{
	// Without a comma this is the whole length, so that all of the value is the colour and the
	// list of numbers stays empty.
	auto comma = std::min(value.find(','), value.size());
	std::vector<double> numbers;
	if (comma < value.size())
		numbers = readSetting<std::vector<double>>(value.substr(comma + 1));
	return {readSetting<Color>(value.substr(0, comma)), numbers};
}

} // namespace

template <> TextStyle::Line readSetting<TextStyle::Line>(const std::string &value)
{
	// "ink" gives a width of 2 and "ink,3" one of 3; further numbers are ignored.
	auto [color, numbers] = colorAndNumbers(value);
	return {color, numbers.empty() ? 2 : numbers[0]};
}

template <> TextStyle::Shadow readSetting<TextStyle::Shadow>(const std::string &value)
{
	auto [color, numbers] = colorAndNumbers(value);
	// Missing numbers become 0, so that the three indexes below exist. An offset of 0,0 counts as
	// none given: "ink" and "ink,0,0,4" both fall by 2, the second with a blur of 4, while "ink,3"
	// is moved by 3,0.
	numbers.resize(std::max<size_t>(numbers.size(), 3));
	return {color, numbers[0] == 0 && numbers[1] == 0 ? Point{0, -2} : Point{numbers[0], numbers[1]}, numbers[2]};
}

namespace {

// A wrap width is passed with a height of 0, so it limits the lines only sideways. Outline and
// glow read the same form, hence the same width of 2 when none is written.
const auto label =
	layoutKind<Label>("Label", "Widget")
		.text()
		.set("model", [](Label &l, const std::string &name) { l.setFontModelName(name); })
		.set("font", [](Label &l, const std::string &name) { l.setFontName(name); })
		.set("size", [](Label &l, double size) { l.setFontSize(size); })
		.set("color", [](Label &l, Color color) { l.setTextColor(color); })
		.set("bold", [](Label &l, bool bold) { l.setBold(bold); })
		.pick("align", {{"left", HAlign::left}, {"center", HAlign::centre}, {"right", HAlign::right}},
			  [](Label &l, HAlign align) { l.setHAlign(align); })
		.pick("valign", {{"top", VAlign::top}, {"middle", VAlign::centre}, {"bottom", VAlign::bottom}},
			  [](Label &l, VAlign align) { l.setVAlign(align); })
		.set("wrap", [](Label &l, double width) { l.setDimensions(width, 0); })
		.pick("overflow", {{"none", Overflow::none}, {"shrink", Overflow::shrink}, {"grow", Overflow::resizeHeight}},
			  [](Label &l, Overflow overflow) { l.setOverflow(overflow); })
		.set("lineSpacing", [](Label &l, double points) { l.setLineSpacing(points); })
		.set("letterSpacing", [](Label &l, double points) { l.setLetterSpacing(points); })
		.set("outline", [](Label &l, TextStyle::Line line) { l.enableOutline(line.color, line.width); })
		.set("glow", [](Label &l, TextStyle::Line line) { l.enableGlow(line.color, line.width); })
		.set("shadow", [](Label &l, TextStyle::Shadow shadow) { l.enableShadow(shadow.color, shadow.offset, shadow.blur); })
		.set("gradient", [](Label &l, std::pair<Color, Color> colors) { l.enableGradient(colors.first, colors.second); })
		.set("underline", [](Label &l, bool on) { l.enableUnderline(on); })
		.set("html", [](Label &l, bool on) { l.setHtml(on); })
		.set("text", [](Label &l, const LabelText &text) { text.showOn(l); });

// Names Label as the kind it builds on and adds one word of its own.
const auto text = layoutKind<Text>("Text", "Label").text().set("adapted", [](Text &t, bool adapted) { t.setAdapted(adapted); });

} // namespace

} // namespace engine
