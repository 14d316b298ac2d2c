#pragma once

#include "engine/base/Value.h"

namespace engine {

std::string storedText(const Value &value, bool indented = false); // Json::encode(Json::toStored(value)), in one go

} // namespace engine
