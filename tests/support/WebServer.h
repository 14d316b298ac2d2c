#pragma once

#include "engine/net/WebServer.h"

namespace test {

using engine::WebServer;

} // namespace test
