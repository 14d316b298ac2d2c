/*
 * Decides one step at a time from what is on the screen. act() tries its cases from top to bottom
 * and takes the first that fits, so a story comes before a battle and a battle before the finger;
 * doAsTold() counts the steps in which nothing fitted.
 */
#include "app/play/Newcomer.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/play/BattleActor.h"

namespace game {

std::string Newcomer::doAsTold()
{
	std::string done = act();
	idle = done == "waits" ? idle + 1 : 0;
	return done;
}

std::string Newcomer::act()
{
	if (isTold("gamePlotView/labGoOn"))
		return "reads a story";
	if (isTold("GuideView/labGoOn"))
		return "listens";
	if (isTold("NamingView/btnTake") || isTold("ImageSelectView/btnChoose"))
		return "says who he is";
	auto top = gUIMgr->getStackTop();
	if (top && top->_name == "BattleView" && !BattleActor::isOver()) {
		BattleActor(actor_).playOn();
		battles++;
		return "fights";
	}
	if (auto finger = actor_.find("GuideView/animationFinger")) {
		actor_.tap(finger->toWorld({0, 0}));
		return "follows";
	}
	constexpr int patience = 6; // a guide shows itself to who hesitates
	bool isBox = top && (top->_uiType == UIType::Box || dynamic_cast<touchPanel *>(&*top));
	// Boxes are left alone until the sixth idle step: with idle at 5, 6 % 6 is 0 and it acts,
	// which sets idle back to 0.
	if (!isBox || (idle + 1) % patience)
		return "waits";
	if (auto next = top->gameGuide_getTarget("next")) { // also past the offer to revive fallen heroes
		Size size = next->getContentSize();
		actor_.tap(next->toWorld({size.width / 2, size.height / 2}));
		return "leaves " + top->_name;
	}
	constexpr Point beside{320, 20};
	actor_.tap(beside);
	return "closes " + top->_name;
}

} // namespace game
