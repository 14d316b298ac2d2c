#pragma once

#include "server/World.h"

namespace server {

std::string readCode(std::string typed); // as somebody has typed it: blanks fall out, and small letters count as capitals

// Whose friends come with this code; null: nobody's.
const Lord *ownerOf(const World &world, const std::string &typed);

} // namespace server
