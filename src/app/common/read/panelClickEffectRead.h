#pragma once

#include <string_view>

namespace game::panelClickEffectRead {

bool getIsHideGlobalClick(std::string_view className); // that screen has tap effects of its own

} // namespace game::panelClickEffectRead
