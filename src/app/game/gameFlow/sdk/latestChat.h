#pragma once

#include "app/common/tabMachine/Tab.h"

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

// What was said last in that group: MESSAGE_SDK_NEW_IM_MAIN_MESSAGE {messages}, the newest first, so many of them readable. While
// nobody has said anything there, it is what all say who speak the player's language.
void getMainLatestMessage(int count, bool dontRetry = false);

// The last messages of any conversation, asked for once, or whatever the SDK has to tell, as long as the second one runs below
// gGameSDK. Those of the player's alliance come as MESSAGE_SDK_NEW_IM_GROUP_MESSAGE {messages}, the oldest first, and those of
// all groups as MESSAGE_SDK_NEW_IM_MAIN_MESSAGE, the newest first; there is no message about none.
Tab getLatestMessages(const std::string &targetId, int conversationType, int count);
Tab tabIMLatestMessagesListener();

} // namespace game
