#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace game::errorCodeRead {

std::string getCodeEnum(int code);           // its name in the table error_code; "" for an unknown one
Value getcodeTxt(std::string_view enumName); // the id of the text that the player is shown; nothing: this error is never shown

// The whole tip; "" when nothing is to be shown. Developers see the code, also where there is no text.
std::string getTip(int code, bool showsCode);

} // namespace game::errorCodeRead
