/*
 * Draws the week's visit points as a bar with reward boxes along it and a countdown to the next
 * week. The constructor makes one box per row of the activity table, and refresh() sets points,
 * bar and boxes from VisitCtrl. Boxes are numbered from 1 in the table calls and for VisitCtrl,
 * while boxes_ starts at 0, so each access to it subtracts one. A click either asks the server for
 * the box or shows what is in it.
 */
#include "app/game/visits/VisitBoxes.h"

#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/BarLight.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/items/CommonItemListView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

VisitBoxes::VisitBoxes(Node &layout) : baseView(layout)
{
	Ref<Node> first = child("nodeBox");
	// The first box is only a pattern; each clone has to be made visible again.
	first->setVisible(false);
	child<ProgressBar>("progressBarTask")->as<BarLight>();
	double width = child("progressBarTask")->getContentSize().width;
	int count = int(visitRead::getVisitActivityCfgs().size());
	for (int i = 1; i <= count; i++) {
		Ref<Node> box = first->clone();
		child("nodeBoxParent")->addChild(box);
		box->setVisible(true);
		// The last box stands at the end of the bar, the others by their share of its points. With
		// needs of 20, 50 and 100 they stand at 0.2, 0.5 and 1 of the width, so the table has to
		// go up.
		box->setPosition(placeAlong(double(needOf(i)) / double(needOf(count)), width), 4);
		childOf<Label>(*box, "labBoxPoint")->setString(std::to_string(needOf(i)));
		childOf<Button>(*box, "btnRewardBox")->setClickCallback([this, i] { onBox(i); });
		boxes_.push_back(box);
	}
	// Only now, since percent() takes the bar's goal from the number of boxes made.
	refresh();
}

void VisitBoxes::onEnterOther()
{
	// Shown at once, as the timer first fires after a second.
	showTime();
	// The new timer is stored and the old one stopped in one step, so entering again doesn't leave
	// two running.
	node.unschedule(std::exchange(timer_, node.schedule([this](double) { showTime(); }, 1)));
}

void VisitBoxes::showTime()
{
	int64_t now = serviceFunctions::systemTime();
	// Worked out from the clock at each tick and not counted down, so it can't drift and goes over
	// to the next week by itself.
	double left = double(TimeTools::ConversionTimeToTime_NextWeekZero(now) - now);
	setLocalString(child<Label>("labFreshTime"), i18nt(480002, {{"time", ZadaDGetRemainTimeString(left)}}));
}

int64_t VisitBoxes::needOf(int index) const
{
	return visitRead::getVisitActivityCfgs()[size_t(index) - 1]["needPoint"].toWhole();
}
double VisitBoxes::percent() const
{
	// 45 points of 60 give 75; points beyond the last box stay at 100.
	return std::min(100.0, 100.0 * double(ctrl<VisitCtrl>().getVisitPoint()) / double(needOf(int(boxes_.size()))));
}

void VisitBoxes::refresh()
{
	child<Label>("labelProgress")->setString(groupThousands(ctrl<VisitCtrl>().getVisitPoint()));
	child<ProgressBar>("progressBarTask")->setPercent(percent());
	for (int i = 1; i <= int(boxes_.size()); i++)
		showBox(i);
}

void VisitBoxes::fill(double seconds, std::function<void()> filled)
{
	UIUtil::playBarIncreaseAction(
		{.bar = child<ProgressBar>("progressBarTask"), .startPercent = 0, .toPercent = percent(), .time = seconds}, {},
		"VisitBoxes");
	// Called by a timer of its own with the bar's duration, not by the bar's animation.
	node.after(seconds, std::move(filled));
}

// Full and waiting, it shakes now and then.
void VisitBoxes::showBox(int index)
{
	Node &box = *boxes_[size_t(index) - 1];
	bool isReached = ctrl<VisitCtrl>().getVisitPoint() >= needOf(index), isOpened = ctrl<VisitCtrl>().getIsBoxReceive(index);
	Ref<Node> full = childOf<Node>(box, "iconFull");
	// A shake may be stopped halfway, so the box is set upright again. Without this a box just
	// opened would go on shaking or stay tilted.
	full->stopAllActions();
	full->setRotation(0);
	// One of the three pictures shows: closed below the need, full when reached, open once its
	// reward has been taken.
	full->setVisible(isReached && !isOpened);
	childOf<Node>(box, "iconOpen")->setVisible(isReached && isOpened);
	childOf<Node>(box, "iconClosed")->setVisible(!isReached);
	childOf<Node>(box, "nodeBoxShowAni")->setVisible(isReached && !isOpened);
	if (!isReached || isOpened)
		return;
	ZadaDPlayCreatorAnim(
		*this,
		{.layout = "taskRewardsBoxShow", .addToObj = childOf<Node>(box, "nodeBoxShowAni"), .addCheck = true, .loop = true});
	full->run(boxShake());
}

void VisitBoxes::onBox(int index)
{
	// Nothing opens here: the request goes out, and the box keeps its look until refresh() runs. A
	// box not reached or already opened shows its contents instead.
	if (ctrl<VisitCtrl>().getVisitPoint() >= needOf(index) && !ctrl<VisitCtrl>().getIsBoxReceive(index))
		return ctrl<VisitCtrl>().requestActiveBox(index);
	showRewards(index);
}

void VisitBoxes::showRewards(int index)
{
	if (auto contents =
			gUIMgr->showTip<CommonItemListView>({.rewards = resItemFactory::thingsOf(visitRead::getVisitActivityReward(index))}))
		contents->adjustTips(*childOf<Button>(*boxes_[size_t(index) - 1], "btnRewardBox"));
}

} // namespace game
