#pragma once

#include "engine/text/StyledText.h"

namespace engine {

// Reads marked-up text: <font color="#ff0000" size="20" >...</font>, strike, outline, stroke, shadow,
// u, i, b, click and replace, nested. Lengths of fonts and pictures stand in it in label pixels.
//
// What is no known element, or isn't well formed, is shown as it stands. Entities (&lt; &amp; ...) give
// their characters, so escaped arguments never become elements.
StyledText readMarkup(std::string_view text, const TextStyle &base);

} // namespace engine
