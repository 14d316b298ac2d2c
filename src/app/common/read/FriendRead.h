#pragma once

// The limits of friendship.
namespace game::FriendRead {

int getFriendNumLimit();
int getSendLimit();    // gifts a day
int getReceiveLimit(); // the same

} // namespace game::FriendRead
