/*
 * Fills one row's nodes from a Look and handles its two buttons. The task's state decides which
 * button or icon shows, while the bar and its texture follow the numbers. A tap on btnGo jumps to
 * the stored jumpID_; one on btnReceive locks that button and calls onReceive, which the derived
 * row supplies. The lock holds until resetBtnReceive or the next show.
 */
#include "app/game/commonView/lists/TaskRow.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/widget/ProgressBar.h"
#include "server/TaskEnum.h"

namespace game {

TaskRow::TaskRow(Node &row) : View(row)
{
	btnGo->setClickCallback([this] {
		if (!TapGuard::isOneOfMany()) // who has been collecting until now stays
			onGo(jumpID_);
	});
	btnReceive->as<EachTapCounts>();
	btnReceive->setClickCallback([this] {
		// Locked before the call, so that an onReceive which unlocks it at once keeps its effect.
		btnReceive->setEnabled(false); // until the answer is here
		onReceive();
	});
}

void TaskRow::setScroll(const Ref<ScrollView> &list)
{
	for (const Ref<Button> &button : buttons_) {
		// Lets a touch on a button reach the list too, so a drag can begin there.
		button->setSwallowTouches(false);
		button->setCheckScroll(list);
	}
}

void TaskRow::show(const Look &look)
{
	bool isComplete = look.state == QuestStateEnum::COMPLETE;
	setLocalString(child<Label>("labTask"), look.title);
	resItemFactory::createItemsWithParam(
		{.resCfgs = resItemFactory::thingsOf(look.reward), .parent = child("rowReward"), .scale = 0.6, .unSort = look.unSort});
	child<Label>("numProgressTask")->setString(groupThousands(look.progress) + "/" + groupThousands(look.aim));
	auto bar = child<ProgressBar>("progressBarTask");
	bar->loadTexture(look.progress >= look.aim ? "progressbar_line_public_09.png" : "progressbar_line_public_10.png");
	// Divided as doubles, since whole numbers would drop the fraction: 3 of 4 gives 75.
	bar->setPercent(100.0 * double(look.progress) / double(look.aim));
	jumpID_ = look.jumpID;
	btnGo->setVisible(look.state == QuestStateEnum::PROGRESS && jumpID_ > 0);
	btnReceive->setVisible(isComplete);
	// The row may be showing another task now, with the button still locked from the last claim.
	resetBtnReceive();
	child("iconDone")->setVisible(look.state == QuestStateEnum::REWARDED);
}

void TaskRow::onGo(int jumpID)
{
	if (!ctrl<SystemJumpCtrl>().JumpTo(jumpID))
		return;
	auto hub = gUIMgr->getByName("MultipleTaskView");
	// If the jump led to the hub itself, it is on top and stays open.
	if (hub && gUIMgr->getStackTop()->_name != hub->_name) // the task may be done on another of its pages
		hub->closePanel();
}

Point TaskRow::barInWorld() const
{
	Ref<Node> bar = child("progressBarTask");
	Size size = bar->getContentSize();
	// Holds for this moment; ask again after the list has moved.
	return bar->toWorld({size.width / 2, size.height / 2});
}

} // namespace game
