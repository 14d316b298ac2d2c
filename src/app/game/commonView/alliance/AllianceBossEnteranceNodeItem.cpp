/*
 * Shows or hides the raid boss's node, with all its data read anew from the controller on each
 * show. The shared boss widgets draw the figure, health and countdown, and this class decides
 * which parts are seen.
 */
#include "app/game/commonView/alliance/AllianceBossEnteranceNodeItem.h"

#include "app/common/Cd/TimeText.h"
#include "app/game/commonView/alliance/bossWidgets.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"

namespace game {

AllianceBossEnteranceNodeItem::AllianceBossEnteranceNodeItem(Node &layout) : View(layout)
{
	auto button = child<Button>("btnAllianceBossContent");
	button->setMovableClickDisabled(true);
	button->setActionTarget(Ref<Node>(&node));
}

void AllianceBossEnteranceNodeItem::show()
{
	auto &data = ctrl<AllianceBossCtrl>();
	const auto &info = data.getBossInfo();
	// A beaten boss still counts as here, so his picture and health stay and the button works.
	// Otherwise the id 0 makes showBoss hide him, and the signs for no boss take his place.
	bool isBeaten = data.getState() == int(AllianceBossStateEnum::BREAK), isHere = isBeaten || data.getBossCanChallenge();
	node.setVisible(true);
	allianceBoss::showBoss(*this, isHere ? info.bossID : 0);
	if (isHere)
		allianceBoss::showHealth(*this, info.bossID, info.leftHp);
	child("imgNoBossAvatar")->setVisible(!isHere);
	child("labNoBoss")->setVisible(!isHere);
	child("labStatus")->setVisible(isBeaten);
	child("nodeTimeInfos")->setVisible(!isBeaten);
	child<Button>("btnAllianceBossContent")->setTouchEnabled(isHere);
	allianceBoss::countDown(*this, "labLeftTime");
}

void AllianceBossEnteranceNodeItem::hide()
{
	// show starts the countdown in each state, so hiding stops it; the next show starts it again.
	child("labLeftTime")->as<TimeText>()->stop();
	node.setVisible(false);
}

} // namespace game
