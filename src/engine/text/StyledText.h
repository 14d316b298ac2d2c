#pragma once

#include "engine/text/TextLayout.h"

namespace engine {

// A text cut into runs of one style each.
struct StyledText {
	struct Run {
		size_t end; // one past its last character
		size_t style;
		int element = -1; // a replace element stands for one character
	};
	std::u32string characters;
	std::vector<TextStyle> styles;
	std::vector<TextElement> elements;
	std::vector<Run> runs;
	struct Click {
		size_t from, to, element;
	};
	std::vector<Click> clicks;
};

} // namespace engine
