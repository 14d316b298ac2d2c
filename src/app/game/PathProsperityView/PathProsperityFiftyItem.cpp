/*
 * Paints the box that follows the last level and sends the claim when its button is tapped. The
 * constructor wires the button and fills the view once; afterwards the main screen calls
 * updateViewData when levels or rewards change, and each call reads everything again from the
 * controller and the tables.
 */
#include "app/game/PathProsperityView/PathProsperityFiftyItem.h"

#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "engine/widget/ProgressBar.h"

namespace game {

PathProsperityFiftyItem::PathProsperityFiftyItem(Node &box) : View(box)
{
	auto btnReceive = child<Button>("btnReceive");
	HintButton::extend(btnReceive, gHintType::PATHPROSPER_BOX);
	btnReceive->setClickCallback([] { ctrl<PathProperityCtrl>().reqGetRestReward(); });
	updateViewData();
}

void PathProsperityFiftyItem::updateViewData()
{
	auto &path = ctrl<PathProperityCtrl>();
	int last = PathProsperityRead::getPathProsperityRewardLv();
	int64_t full = PathProsperityRead::getProsperRewardExpNeed(last + 1);
	// Short of the last level the bar stays at zero, however much experience the player holds.
	// From there on it is capped at the need, so 1200 of 1000 shows as 1000 and a full bar.
	int64_t shown = path.getProsperLv() < last ? 0 : std::min(path.getProsperExp(), full);
	setLocalString(child<Label>("labDes"), i18nt(848037, {{"num", last}}));
	setLocalString(child<Label>("labProgress"), i18nt(140032, {{"num1", shown}, {"num2", full}}));
	child<ProgressBar>("fiftyProgressBar")->setPercent(100 * double(shown) / double(full));
	child("btnReceive")->setVisible(path.getRecvCount() > 0);
	child("btnLocked")->setVisible(path.getRecvCount() == 0);
	Value reward = PathProsperityRead::getProsperRewardComReward(last + 1, path.getRewardIndex());
	if (!reward.empty())
		child("FiftyItemView")->as<CommonItemView>()->init(ItemInfo::from(reward.at(1)));
}

} // namespace game
