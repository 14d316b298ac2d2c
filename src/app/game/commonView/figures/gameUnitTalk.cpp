/*
 * Makes a figure answer taps and speak. A button over the figure is made when it is first needed,
 * and a tap on it may play a movement, show a line and call back. A line runs from showTalk()
 * through insertTalk() to hideTalk(), which with autoPlay starts the wait for the next. Hiding and
 * waiting share the one timer in next_, so whoever sets up a line must cancel what is pending.
 */
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/base/Random.h"

// What characters do when they are tapped.
namespace game {

void gameUnitBaseView::enabledClickAnim(bool moves, std::function<void()> tapped)
{
	movesAtTap_ = moves;
	tapped_ = std::move(tapped);
	updateClickBtn();
}

void gameUnitBaseView::setBtnEnabled(bool enabled)
{
	// As long as neither movement, callback nor lines are enabled there is no button, and the call
	// has no effect.
	updateClickBtn();
	if (button_)
		button_->setTouchEnabled(enabled);
}

void gameUnitBaseView::setBtnSwallowTouches(bool swallow)
{
	updateClickBtn();
	if (!button_)
		return;
	button_->setSwallowTouches(swallow);
	button_->setMovableClickDisabled(!swallow);
}

void gameUnitBaseView::setClickBtnArea(const Ref<Node> &area)
{
	area_ = area;
	updateClickBtn();
}

// The button lies over the figure, whoever that is now.
void gameUnitBaseView::updateClickBtn()
{
	// A button once made stays, and still follows the figure when everything has been switched
	// off.
	if (!button_ && !movesAtTap_ && !tapped_ && !lines_)
		return;
	if (!button_) {
		button_ = make<Button>(gGlobalVal->avatarClickBtnAreaShow ? "progressbar_white" : "bg_transparent"); // developers see it
		button_->enableClickAction(false);
		button_->enableClickSound(false);
		button_->setClickCallback([this] { onClick(); });
		node.addChild(button_, 1);
	}
	Rect box = getViewBoundingBox();
	if (area_) {
		Size size = area_->getContentSize();
		Point low = node.toNode(area_->toWorld({0, 0})), high = node.toNode(area_->toWorld({size.width, size.height}));
		// A flipped node swaps the corners: with x at 50 and 10 the box begins at 10 and is 40
		// wide.
		box = {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
	}
	button_->setAnchorPoint({0, 0});
	button_->setPosition(box.x, box.y);
	button_->setContentSize(box.width, box.height);
}

void gameUnitBaseView::onClick()
{
	if (movesAtTap_)
		playAnimClick();
	showTalk();
	// The copy stays alive even if the callback sets another one while it runs.
	if (auto told = tapped_)
		told();
}

// --- what they say

void gameUnitBaseView::enabledClickTalk(const Talk &talk)
{
	lines_ = talk;
	updateClickBtn();
	if (talk.autoPlay)
		next_ = node.after(talk.cdTime, [this] { showTalk(); });
}

void gameUnitBaseView::disableClickTalk()
{
	// The lines go first, or hideTalk() would schedule the next one.
	lines_.reset();
	hideTalk();
}

void gameUnitBaseView::showTalk()
{
	if (!lines_ || lines_->txtList.empty() || (talk_ && talk_->node.isVisible()))
		return;
	size_t count = lines_->txtList.size();
	// Counted from 1, and never the same line twice running: of three lines, after the second, the
	// random 0 or 1 gives the third or the first. A single line is handled apart, as the random
	// range would be empty.
	said_ = count == 1 ? 1 : (said_ + size_t(randomWhole(0, int(count) - 2))) % count + 1;
	insertTalk(lines_->txtList[said_ - 1], lines_->least + (lines_->most - lines_->least) * randomReal());
}

void gameUnitBaseView::insertTalk(const Value &text, double seconds)
{
	if (!talk_) {
		talk_ = CommonTalk::create();
		node.addChild(Ref<Node>(&talk_->node), 2);
	}
	if (lines_)
		talk_->node.setPosition(lines_->pos);
	CommonTalk::Line line = lines_ ? lines_->bubble : CommonTalk::Line();
	line.txt = text;
	talk_->node.setVisible(true);
	constexpr double readable = 0.85; // however small the figure is shown
	// The length of one unit on the screen: at 0.5 the bubble is enlarged 1.7 times, at 0.9 it
	// keeps its size. A length of 0 can't be divided by.
	if (double shown = (node.toWorld({1, 0}) - node.toWorld({0, 0})).length(); shown > 0)
		talk_->node.setScale(std::max(1.0, readable / shown));
	talk_->updateView(line);
	// Only a figure at idle starts to talk; other movements aren't interrupted.
	if (figure_->getCurrentAnimation() == "idle" && figure_->findAnimation("talk"))
		playAnimation("talk");
	// Otherwise the timer of an earlier line would hide this one too soon.
	node.unschedule(next_);
	next_ = node.after(seconds, [this] { hideTalk(); });
}

void gameUnitBaseView::hideTalk()
{
	node.unschedule(std::exchange(next_, 0));
	if (talk_)
		talk_->node.setVisible(false);
	if (lines_ && lines_->autoPlay)
		next_ = node.after(lines_->cdTime, [this] { showTalk(); });
}

} // namespace game
