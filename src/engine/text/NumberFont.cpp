/*
 * Lays out short numeric texts on one line without shaping them anew each time. HarfBuzz shapes
 * each pair of neighbouring characters once, and the advance kept from it places the later texts.
 * Whatever needs more than that, such as wrapping, shrinking or lines through the text, is refused
 * with false, and the caller has to make a full layout because the target may be half written.
 */
#include "engine/text/NumberFont.h"

#include "engine/text/Fonts.h"

#include <hb.h>

namespace engine {

namespace {

// The order gives the slots: figures take 0 to 9, "." takes 10 and "," 11.
constexpr std::string_view others = ".,:/+-%xXKMBk~"; // beside the figures

constexpr auto places = [] {
	std::array<uint8_t, 128> made{};
	made.fill(255);
	for (char c = '0'; c <= '9'; c++)
		made[uint8_t(c)] = uint8_t(c - '0');
	for (size_t i = 0; i < others.size(); i++)
		made[uint8_t(others[i])] = uint8_t(10 + i);
	return made;
}();

} // namespace

size_t NumberFont::signOf(char character)
{
	auto place = uint8_t(character);
	return place < places.size() ? places[place] : 255; // a letter of another script has none
}

bool NumberFont::isNumber(std::string_view text)
{
	static_assert(others.size() + 10 == signs);
	constexpr size_t longest = 32;
	if (text.empty() || text.size() > longest)
		return false;
	for (char c : text)
		if (static_cast<unsigned char>(c) >= places.size() || signOf(c) >= signs)
			return false;
	return true;
}

bool NumberFont::layOutNumber(std::string_view text, const TextDefinition &definition, TextLayout &into)
{
	return isNumber(text) && fonts().numbers(definition.style).layOut(text, definition, into);
}

// Measures the first character in front of the second, kerning included, or at the text's end if
// the second is '\0'. Both must have passed isNumber(), since signOf() gives 255 for others.
// Failures are remembered too, as isShaped is set before the shaping.
const NumberFont::Pair &NumberFont::pair(char first, char second)
{
	Pair &known = pairs_[signOf(first)][second ? signOf(second) : end];
	if (std::exchange(known.isShaped, true))
		return known;
	const char text[] = {first, second};
	int length = second ? 2 : 1;
	std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
	hb_buffer_add_utf8(buffer.get(), text, length, 0, length);
	hb_buffer_set_direction(buffer.get(), HB_DIRECTION_LTR);
	hb_buffer_guess_segment_properties(buffer.get());
	hb_buffer_set_language(buffer.get(), hb_language_from_string(fonts().language().c_str(), -1));
	hb_shape(face_.shaper, buffer.get(), nullptr, 0);
	unsigned count = 0;
	auto *infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
	auto *at = hb_buffer_get_glyph_positions(buffer.get(), &count);
	// Plain means one unshifted glyph per character, the same that the face gives for it alone. If
	// the counts differ, isPlain is false already, which keeps the loop from reading past text.
	known.isPlain = int(count) == length;
	for (unsigned i = 0; i < count; i++)
		known.isPlain =
			known.isPlain && at[i].x_offset == 0 && at[i].y_offset == 0 && infos[i].codepoint == face_.glyph(char32_t(text[i]));
	if (known.isPlain) {
		glyphs_[signOf(first)] = infos[0].codepoint;
		known.advance = float(at[0].x_advance / face_.unitsPerEm);
	}
	return known;
}

bool NumberFont::layOut(std::string_view text, const TextDefinition &definition, TextLayout &into)
{
	const TextStyle &style = definition.style;
	if (family_.fixed || style.underline || style.strike)
		return false;
	into.glyphs.clear();
	double width = 0;
	for (size_t i = 0; i < text.size(); i++) {
		const Pair &one = pair(text[i], i + 1 < text.size() ? text[i + 1] : '\0');
		if (!one.isPlain)
			return false;
		into.glyphs.push_back({&face_, glyphs_[signOf(text[i])], 0, float(width), 0, 0, 0});
		width += one.advance * style.size + definition.letterSpacing;
	}
	// Spacing stands only between characters. Two advances of 0.6 at size 20 with spacing 2 put
	// the glyphs at 0 and 14, and the width is 26.
	width -= definition.letterSpacing;

	// A set line height spreads its difference evenly: 30 instead of 24 lifts the baseline by 3.
	double natural = style.size * family_.lineHeight, height = style.lineHeight > 0 ? style.lineHeight : natural,
		   below = style.size * family_.baseLine + (height - natural) / 2;
	Size room = definition.dimensions;
	if (definition.overflow == Overflow::resizeHeight)
		room.height = 0;
	bool shrinks = definition.overflow == Overflow::shrink;
	if (room.width > 0 && width > room.width && (definition.wrap || shrinks))
		return false;
	if (room.height > 0 && height > room.height && shrinks)
		return false;

	into.size = {room.width > 0 ? room.width : width, room.height > 0 ? room.height : height};
	auto share = [](int place) { return place / 2.0; };
	double x = (into.size.width - width) * share(int(definition.hAlign)),
		   low = (into.size.height - height) * (1 - share(int(definition.vAlign)));
	for (auto &glyph : into.glyphs) {
		glyph.x += float(x);
		glyph.y = float(low + below);
		glyph.lineLow = float(low);
		glyph.lineHigh = float(low + height);
	}
	into.scale = 1;
	into.lines = 1;
	// The target still holds the previous layout, so everything left from it must be reset; an
	// equal style is kept to save the copy.
	if (into.styles.size() != 1 || !(into.styles[0] == style))
		into.styles.assign(1, style);
	into.bars.clear();
	into.elements.clear();
	into.boxes.clear();
	return true;
}

} // namespace engine
