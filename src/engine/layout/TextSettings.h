#pragma once

#include "engine/layout/Kinds.h"
#include "engine/text/TextLayout.h"

namespace engine {

template <> TextStyle::Line readSetting<TextStyle::Line>(const std::string &value);     // ink or ink,2: colour and width
template <> TextStyle::Shadow readSetting<TextStyle::Shadow>(const std::string &value); // ink or ink,0,-2,1: colour, offset, blur

} // namespace engine
