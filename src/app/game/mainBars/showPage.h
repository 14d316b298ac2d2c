#pragma once

#include "app/common/ui/UIMgr.h"

namespace game::UIMgrAux {

// A page in front. If it is open already, what lies above it closes: other pages, and boxes.
UIMgr::ViewPtr showPage(const std::string &name, const ScreenArgs &args = {});

} // namespace game::UIMgrAux
