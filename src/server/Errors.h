#pragma once

#include "server/ServerEnum.h"

namespace server {

using enum ErrorEnum::Number; // SUCCESS, WRONG_PARAMETER and the others of res/enum/error.txt

} // namespace server
