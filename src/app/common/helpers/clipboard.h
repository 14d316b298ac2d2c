#pragma once

#include <string>

namespace game {

void ZadaDCopyText(const std::string &text); // for other programs to paste

} // namespace game
