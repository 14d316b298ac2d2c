/*
 * Leads from a resource or item that is short to the box that tells about it: getTipsID() finds
 * the number, checkCount() compares with what the player has, and showInsufficientTips() opens the
 * box with that number.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/InsufficientTipsCtrl.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerResourceCtr.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<InsufficientTipsCtrl> entry{"InsufficientTipsCtrl", Stage::EARLY};

int InsufficientTipsCtrl::getTipsID(int64_t id) const
{
	switch (id) {
	case ResourceIDEnum::CRYSTAL: return TIPS_ID::CRYSTAL;
	case ResourceIDEnum::PVP_STA: return TIPS_ID::PVP_STA;
	case 226010010: return TIPS_ID::ITEM_226010010;
	case 224030006: return TIPS_ID::ITEM_224030006;
	// No tip has the number 0, as TIPS_ID begins at 1.
	default: return 0;
	}
}

bool InsufficientTipsCtrl::checkCount(int tipsID, int64_t count) const
{
	switch (tipsID) {
	// Having just enough will do: 50 against a count of 50 is true.
	case TIPS_ID::CRYSTAL: return ctrl<PlayerResourceCtr>().getDiamond() >= count;
	case TIPS_ID::PVP_STA: return ctrl<PlayerResourceCtr>().getResource(10006) >= count;
	default: return false;
	}
}

void InsufficientTipsCtrl::showInsufficientTips(int tipsID) { gUIMgr->showBox("TipsMainViews", Value::table({{"nTipsID", tipsID}})); }

} // namespace game
