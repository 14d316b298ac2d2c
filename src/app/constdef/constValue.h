#pragma once

#include "engine/base/Enum.h"

// The connection to the server: times in seconds.
namespace game {

struct gConstValue {
	static constexpr bool IS_DEBUG_SERVER = false;
	static constexpr int TIME_SYNC_INTERVAL = 60;
	static constexpr int HEARTBEAT_INV = 15, HEARTBEAT_TIMEOUT_TIMES = 3;
	static constexpr int HEARTBEAT_LOG_TIME = 30, HEARTBEAT_SEND_LOG_MAX_OFFSET = 50;
	static constexpr int GAME_LOGIN_TIME_OUT = 30;
	static constexpr int GAME_LOGIN_TIME_OUT_AR = 60;               // of the Arabic client
	static constexpr const char *network_test_host = "example.com"; // answers when the network is there
	static constexpr int SWITCH_CHECK_TIME = 2;
	static constexpr int WATCH_IMG_MEMORY_INTERVAL = 10, SPINE_CACHE_TIMEOUT = 10;
};

// Why the connection ended, as the disconnect notification tells.
namespace gDisconnectType {
NAMED(LOST_CONNECT);
NAMED(HEART_BEAT_TIME_OUT);
NAMED(HEART_BEAT_QUICK_TIME_OUT);
NAMED(KICKED); // the notification's `reasonType` tells why
NAMED(INPUT_IDLE_TIME_OUT);
} // namespace gDisconnectType

namespace gKickedReasonType {
NAMED(USER_LOGIN_IN_OTHER_DEVICE);
NAMED(SERVER_MAINTENANCE);
NAMED(SEALED);
NAMED(UNKNOWN);
} // namespace gKickedReasonType

// By the server's code.
inline constexpr auto gKickedReason2Type = lookup<int, const char *>({{1, gKickedReasonType::USER_LOGIN_IN_OTHER_DEVICE},
																	  {2, gKickedReasonType::SERVER_MAINTENANCE},
																	  {3, gKickedReasonType::SEALED}});

} // namespace game
