#pragma once

#include "engine/text/TextLayout.h"

#include <array>
#include <map>

namespace engine {

struct FontFamily;

// The figures of one font and the signs that stand between them, shaped once and then put together: "12,500", "3/5", "+20%".
// Most texts that change while one plays are such numbers. A sign's advance depends on the one that follows it.
class NumberFont {
public:
	NumberFont(Face &face, const FontFamily &family) : face_(face), family_(family) {}

	// False: it isn't a single line of these signs, or needs more than that.
	bool layOut(std::string_view text, const TextDefinition &definition, TextLayout &into);

	static bool isNumber(std::string_view text);
	static bool layOutNumber(std::string_view text, const TextDefinition &definition, TextLayout &into); // in its own font

private:
	static constexpr size_t signs = 10 + 14, end = signs; // end: nothing follows
	struct Pair {
		bool isShaped = false, isPlain = false;
		float advance = 0; // in parts of the size
	};
	static size_t signOf(char character);
	const Pair &pair(char first, char second); // second 0: the end

	Face &face_;
	const FontFamily &family_;
	std::array<uint32_t, signs> glyphs_{};
	std::array<std::array<Pair, signs + 1>, signs> pairs_{};
};

} // namespace engine
