#pragma once

#include "engine/base/TableText.h"

namespace game::util {

using engine::readTableText;
using engine::serialize;
using engine::unserialize;

} // namespace game::util
