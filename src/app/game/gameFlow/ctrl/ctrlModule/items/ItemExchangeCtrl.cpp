#include "app/game/gameFlow/ctrl/ctrlModule/items/ItemExchangeCtrl.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<ItemExchangeCtrl> entry{"ItemExchangeCtrl", Stage::EARLY};

void ItemExchangeCtrl::reqItemExchange(int composeID, int64_t count)
{
	request("itemExchange", Value::table({{"composeID", composeID}, {"num", count}}), [composeID](const Value &content) {
		send("MESSAGE_ITEM_EXCHANGE_RESULT", {{"composeID", composeID}, {"resources", content["resources"]}});
		if (!gUIMgr->getByName("BagView") && !gUIMgr->getByName("BagMainView"))
			gameUtil::commonShowReward({.rewards = content["resources"]});
	});
}

} // namespace game
