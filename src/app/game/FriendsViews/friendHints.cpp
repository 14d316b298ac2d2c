#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

// Somebody would like to be a friend.
const Hint applications{gHintType::FRIEND_APPLY_TAB,
						[](const Value &) { return ctrl<FriendCtrl>().getApplyNum(); },
						{"MESSAGE_FRIEND_REDNTC", "MESSAGE_FRIEND_APPLY_HANDLE", "MESSAGE_FRIEND_GETAPPLYLIST"}};

// Friends' gifts wait, and there is still room for them today.
const Hint gifts{gHintType::FRIEND_BTNGETAll,
				 [](const Value &) { return ctrl<FriendCtrl>().getGiftNum(); },
				 {"MESSAGE_FRIEND_REDNTC", "MESSAGE_FRIEND_GIVEGET_UPDATA", "MESSAGE_FRIEND_UPDATALIST"}};

const HintSum manage{gHintType::FRIEND_APPLY, [] { return std::vector<int>{gHintType::FRIEND_APPLY_TAB}; }};
const HintSum friends{gHintType::FRIEND, [] { return std::vector<int>{gHintType::FRIEND_APPLY, gHintType::FRIEND_BTNGETAll}; }};

} // namespace

} // namespace game
