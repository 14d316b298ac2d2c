#pragma once

#include "engine/base/Enum.h"

// What only friends and their server agree on.
namespace serverEnum {

ENUM(FriendGetTypeEnum, NONE = 0, HAVE_GET, ALREADT_GET); // a friend's gift: none, one waits, today's has been taken

} // namespace serverEnum
