#pragma once

#include "engine/base/Value.h"

// The game servers, and the developers' machines that serve test builds. Each entry tells its place as `index`.
namespace game::gSvrlist {

Value getServerConfig(); // {ip, port, name, index}
Value getIPConfig();     // {name, ip, index}
Value reserveIpConfig(); // the server that stands in for those, as {ip, port, name, index}
Value pwIpConfig();      // one more, apart from the list

// What such a machine serves; the name is the path.
inline constexpr const char *path[] = {"res_ios", "res_android", "src", "all_ios", "all_android", "custom_ios", "custom_android"};

} // namespace game::gSvrlist
