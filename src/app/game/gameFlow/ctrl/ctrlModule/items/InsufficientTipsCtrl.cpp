/*
 * Translates between tips ids and the things they stand for, and opens the screen for what the
 * player lacks. Both directions read the same table, and an id without an entry of its own stands
 * for itself.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/TipsMainViews.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"

namespace game {

const Controller<InsufficientTipsCtrl> insufficientTipsCtrlEntry{"InsufficientTipsCtrl", Stage::EARLY};

static Value rowOf(int64_t id)
{
	return gConfig->getClientConfig("insufficient_tips", id, true);
}

int InsufficientTipsCtrl::getTipsID(int64_t id) const
{
	for (int tips = TIPS_ID::CRYSTAL; tips <= TIPS_ID::KNOWLEDGRE_ITEM; tips++)
		if (rowOf(tips)["id"] == id)
			return tips;
	return int(id);
}

int64_t InsufficientTipsCtrl::getThingID(int tipsID) const
{
	// Without a row the tips id is taken as the thing's own id.
	return rowOf(tipsID)["id"].toWhole(tipsID);
}

Value InsufficientTipsCtrl::getJumps(int tipsID) const
{
	int64_t id = getThingID(tipsID);
	Value ways = Value::list();
	// The item's own ways come first, then those of the table. When both ids are the same, the
	// third row is left empty, or its ways would be listed twice.
	for (const Value &row : {itemRead::getItemBase(id), rowOf(id), id == tipsID ? Value() : rowOf(tipsID)})
		for (const Value &way : row["jump"].items())
			ways.push(way);
	return ways;
}

bool InsufficientTipsCtrl::checkCount(int tipsID, int64_t count) const
{
	return getResourceOrItemNum(getThingID(tipsID)) >= count;
}

void InsufficientTipsCtrl::showInsufficientTips(const Shortage &shortage) const
{
	// Set before the box opens, so that a purchase made from there is logged with this source.
	ctrl<SourceMgr>().setSource(SourceMgr::SourceType::Insufficient);
	gUIMgr->showBox<TipsMainViews>(shortage);
}

bool InsufficientTipsCtrl::isUseByInsufficient() const
{
	return gUIMgr->isVisible("TipsMainViews");
}

} // namespace game
