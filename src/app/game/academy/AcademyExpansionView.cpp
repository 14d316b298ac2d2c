#include "app/game/academy/AcademyExpansionView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AcademyExpansionView> academyExpansionViewScreen{"AcademyExpansionView"};

constexpr int64_t noPrice = 999999;
using Tips = InsufficientTipsCtrl::TIPS_ID;

AcademyExpansionView::AcademyExpansionView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { btnConfirm_onClick(); });
}

void AcademyExpansionView::onInit(const Args &)
{
	int seat = ctrl<AcademyCtrl>().getPosNum() + 1;
	nCostDiamond = {};
	priceGroup->setVisible(seat <= AcademyCtrl::maxSeat);
	if (seat > AcademyCtrl::maxSeat) {
		setLocalString(txtSellTips, i18nt(770007));
		return;
	}
	const Value &cost = gConfig->getServerConfig("academy_pos_value", seat)["unlockNeed"].at(1);
	nCostDiamond = cost.at(3).toWhole(noPrice);
	setLocalString(txtSellTips, i18nt(770004, {{"count", *nCostDiamond}}));
	labConsumeNum->setString(groupThousands(*nCostDiamond));
	bool canPay = ctrl<InsufficientTipsCtrl>().checkCount(Tips::CRYSTAL, *nCostDiamond);
	labConsumeNum->setTextColor(canPay ? Color{255, 255, 255} : unaffordable);
}

void AcademyExpansionView::btnConfirm_onClick()
{
	if (nCostDiamond && !ctrl<InsufficientTipsCtrl>().checkCount(Tips::CRYSTAL, *nCostDiamond)) {
		ctrl<InsufficientTipsCtrl>().showInsufficientTips({.nTipsID = Tips::CRYSTAL, .minCost = *nCostDiamond});
		return;
	}
	if (ctrl<AcademyCtrl>().getIsPosLimit())
		ZadaDShowMsgTip(i18nt(770007));
	else
		ctrl<AcademyCtrl>().reqAcademyBuyPos();
	closePanel();
}

} // namespace game
