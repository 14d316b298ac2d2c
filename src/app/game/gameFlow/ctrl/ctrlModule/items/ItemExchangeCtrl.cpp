/*
 * Asks the server to make things and celebrates the answer, after a delay that listeners may
 * choose.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/ItemExchangeCtrl.h"

#include "app/common/helpers/timers.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<ItemExchangeCtrl> itemExchangeCtrlEntry{"ItemExchangeCtrl", Stage::EARLY};

void ItemExchangeCtrl::reqItemExchange(int composeID, int64_t count)
{
	request("itemExchange", Value::table({{"composeID", composeID}, {"num", count}}), [this, composeID](const Value &content) {
		// Cleared before the message, so that an earlier delay doesn't carry over. A listener that
		// calls celebrateAfter(2) during the send puts the box off by two seconds; otherwise the
		// delay is 0.
		showing_ = 0;
		send("MESSAGE_ITEM_EXCHANGE_RESULT", {{"composeID", composeID}, {"resources", content["resources"]}});
		auto celebrate = [resources = content["resources"]] {
			gameUtil::commonShowReward({.rewards = resources, .title = i18nt("item_made"), .isPlain = true});
		};
		ZadaDCreateDelayTimer(*this, celebrate, showing_);
	});
}

} // namespace game
