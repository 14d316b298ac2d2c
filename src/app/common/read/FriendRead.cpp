/*
 * Reads the friendship limits from row 1 of friend_variable; the public getters each pick one
 * column through rule.
 */
#include "app/common/read/FriendRead.h"

#include "app/common/ConfigManager.h"

namespace game::FriendRead {

static int rule(const char *name)
{
	return gConfig->getServerConfig("friend_variable", 1, true)[name].toInt();
}

int getFriendNumLimit()
{
	return rule("friendNumLimit");
}
int getSendLimit()
{
	return rule("sendLimit");
}
int getReceiveLimit()
{
	return rule("receiveLimit");
}

} // namespace game::FriendRead
