#pragma once

#include <optional>
#include <string>

namespace game {

// The conversation that each player has had open last, also before a restart: that of a group, and that of any other kind.
struct LatestChat {
	int type = 0; // an IMChatUIType
	std::string targetId;
};
void cacheLatestChatTypeInfo(int chatType, const std::string &targetId);
std::optional<LatestChat> getLatestChatTypeInfo();     // of a group
std::optional<LatestChat> getRealLatestChatTypeInfo(); // of any other kind

} // namespace game
