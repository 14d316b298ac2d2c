/*
 * Stores when each buff ends, as the latest attributeSync listed them, and measures the time left
 * against the server's clock.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/BuffCtrl.h"

#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

const Controller<BuffCtrl> buffCtrlEntry{"BuffCtrl", Stage::EARLY};

int64_t BuffCtrl::getRemainTime(int source, int index) const
{
	auto end = ends_.find({source, index});
	int64_t left = end == ends_.end() ? 0 : end->second - ctrl<TimeCtrl>().getServerTime();
	// A buff that ends this very second gives -1 too, so 0 is never returned.
	return left > 0 ? left : -1;
}

void BuffCtrl::onMessageRegister()
{
	push("attributeSync", [this](const Value &content) {
		ends_.clear();
		for (const Value &buff : content["buffs"].items())
			ends_[{buff["source"].toInt(), buff["index"].toInt()}] = buff["endTimestamp"].toWhole();
	});
}

} // namespace game
