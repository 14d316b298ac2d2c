#pragma once

#include "engine/base/Geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Face;
struct StyledText;

enum class HAlign : uint8_t { left, centre, right };
enum class VAlign : uint8_t { top, centre, bottom };
// What happens to a text larger than its dimensions: nothing, it gets smaller, or the label gets higher.
enum class Overflow : uint8_t { none, shrink, resizeHeight };

// How a run of letters looks. Lengths are in points.
struct TextStyle {
	struct Line {
		Color color{0, 0, 0, 255};
		double width = 0; // 0: none
		friend bool operator==(const Line &, const Line &) = default;
	};
	struct Shadow {
		Color color{0, 0, 0, 255};
		Point offset;
		double blur = 0;
		friend bool operator==(const Shadow &, const Shadow &) = default;
	};
	std::string font; // "": the body font
	double size = 20;
	Color color;
	double lineHeight = 0; // 0: the font's own
	bool bold = false, italic = false, underline = false, strike = false;
	Line outline, hollow, glow, strikeLine; // a hollow run shows nothing but its edge
	std::optional<Shadow> shadow;
	std::optional<std::pair<Color, Color>> gradient; // top, bottom; instead of the colour
	friend bool operator==(const TextStyle &, const TextStyle &) = default;
};

// All that decides how large a text becomes: what a label has, and what measure() takes.
struct TextDefinition {
	TextStyle style;
	HAlign hAlign = HAlign::left;
	VAlign vAlign = VAlign::top;
	Size dimensions; // width 0: as wide as the text; height 0: as high
	Overflow overflow = Overflow::none;
	bool wrap = true, html = false;
	double lineSpacing = 0, letterSpacing = 0;
	friend bool operator==(const TextDefinition &, const TextDefinition &) = default;
};

// What markup reserves or names in a text: a picture, or a run that can be tapped.
struct TextElement {
	enum class Kind { replace, click } kind = Kind::click;
	std::string name, param, custom;
	double width = 0, height = 0, offsetY = 0, scale = 0, offsetCx = 0, offsetCy = 0;
};

// A text laid out: where each glyph stands, from the block's lower-left corner, in points.
struct TextLayout {
	struct Glyph {
		Face *face;
		uint32_t glyph;
		uint32_t style;
		float x, y;              // the pen on the base line
		float lineLow, lineHigh; // of its line, for gradients
	};
	struct Bar { // underline or strike
		Rect area;
		Color color;
	};
	struct Box {
		size_t element;
		Rect area;
	};
	Size size;
	double scale = 1; // below 1 where the text had to shrink
	int lines = 0;
	std::vector<TextStyle> styles;
	std::vector<Glyph> glyphs;
	std::vector<Bar> bars;
	std::vector<TextElement> elements;
	std::vector<Box> boxes; // a tapped run has one a line
};

TextLayout layOut(const StyledText &text, const TextDefinition &definition);
TextLayout layOut(std::string_view text, const TextDefinition &definition);
// The size that a label with this definition would take.
Size measure(std::string_view text, const TextDefinition &definition);
// Where one types before each character and behind the last: on the base line, from the block's lower-left corner.
std::vector<Point> caretsOf(std::string_view text, const TextDefinition &definition);

std::optional<Color> readColor(std::string_view text); // "#rrggbb" or "0xRRGGBB"
std::u32string toCharacters(std::string_view utf8);    // what is not well-formed becomes U+FFFD
std::string toUtf8(std::u32string_view characters);

} // namespace engine
