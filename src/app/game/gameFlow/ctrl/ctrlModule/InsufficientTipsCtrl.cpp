#include "app/game/gameFlow/ctrl/ctrlModule/InsufficientTipsCtrl.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/PlayerResourceCtr.h"

namespace game {

const Controller<InsufficientTipsCtrl> entry{"InsufficientTipsCtrl", Stage::EARLY};

bool InsufficientTipsCtrl::checkCount(int tipsID, int64_t count) const
{
	switch (tipsID) {
	case TIPS_ID::CRYSTAL: return ctrl<PlayerResourceCtr>().getDiamond() >= count;
	case TIPS_ID::PVP_STA: return ctrl<PlayerResourceCtr>().getResource(10006) >= count;
	default: return false;
	}
}

void InsufficientTipsCtrl::showInsufficientTips(int tipsID) { gUIMgr->showBox("TipsMainViews", Value::table({{"nTipsID", tipsID}})); }

} // namespace game
