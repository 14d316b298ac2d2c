#pragma once

#include "engine/layout/Alignment.h"

#include <optional>
#include <string_view>

namespace engine {

// What a word of a layout says about the place or the size of a node.
struct Placing {
	std::optional<double> x, y, width, height;
	Alignment::Axis alignX, alignY;
};

// 260,120  center  top-30  left+20,bottom+10  50%,200. False when the word is no place.
bool readPlace(std::string_view word, Placing &into);
// 520x280  520x (as high as it comes)  fill  fill-40x80  50%x80. False when the word is no size.
bool readSize(std::string_view word, Placing &into);

} // namespace engine
