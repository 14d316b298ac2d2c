/*
 * Keeps the ends of the event's stages from the server's push and compares them with its time.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/PayTotalCtrl.h"

#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

const Controller<PayTotalCtrl> payTotalCtrlEntry{"PayTotalCtrl", Stage::EARLY};

bool PayTotalCtrl::isOver(const char *stage) const
{
	// A stage without an end reads as 0 and is over; so is one that ends this very second.
	return ends_[stage].toWhole() <= ctrl<TimeCtrl>().getServerTime();
}

void PayTotalCtrl::onMessageRegister()
{
	push("payTotalSync", [this](const Value &content) {
		ends_ = content;
		send("MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT");
	});
}

} // namespace game
