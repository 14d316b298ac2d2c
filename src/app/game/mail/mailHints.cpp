#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"

namespace game {

// Letters that are unread, or that still hold something.
static const Hint letters{
	gHintType::MAIL, [](const Value &) { return ctrl<MailCtrl>().countWaiting(); }, {"MESSAGE_CLIENT_MAIL_HINT"}};

} // namespace game
