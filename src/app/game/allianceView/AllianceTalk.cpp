/*
 * Sizes a speech bubble to its text and points its arrow. updateView measures the text, derives
 * the sizes of background, button and scroll area from it, then places the arrow and makes the
 * bubble visible; until its first call the bubble stays hidden.
 */
#include "app/game/allianceView/AllianceTalk.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

#include <cmath>

namespace game::alliance {

namespace {

constexpr double topMargin = 16, bottomMargin = 23, sideMargin = 21, rowHeight = 30;

} // namespace

AllianceTalk::AllianceTalk(Node &layout) : View(layout)
{
	node.setVisible(false);
	auto edit = child<Button>("btnEdit"); // it lies over a text that scrolls
	edit->passDrags();
}

void AllianceTalk::updateView(const Value &title, const Value &text, const Look &look)
{
	auto labTitle = child<Label>("labTitle"), labTalk = child<Label>("labTalk");
	auto scroll = child<ScrollView>("scrollView");
	setLocalString(labTitle, title);
	// Lifts the wrapping of an earlier call, or the natural width couldn't be measured.
	labTalk->setDimensions(0, 0);
	setLocalString(labTalk, text);
	// With the default limits a text 100 wide gets 166, one of 250.4 gets 251, and one of 500 gets
	// 312 and wraps.
	double width = look.hideChangeSize ? look.maxW : std::clamp(std::ceil(labTalk->getTextSize().width), look.minW, look.maxW);
	labTalk->setDimensions(width, 0);

	// Three rows allow 90: a text 150 high shows 90 and scrolls, one of 60 shows whole and can't
	// be moved.
	double height = labTalk->getContentSize().height, highest = rowHeight * look.maxRow;
	double shown = look.hideChangeSize ? highest : std::min(height, highest);
	Size whole{width + 2 * sideMargin, shown + topMargin + bottomMargin + labTitle->getContentSize().height};
	child("bgTalk")->setContentSize(whole);
	child("btnEdit")->setContentSize(whole);
	scroll->setContentSize(width, shown);
	scroll->setInnerContainerSize({width, std::max(height, shown)});
	scroll->setTouchEnabled(height > shown);
	// Heights count from below, so this puts the text at the top of the inner area, also when it
	// is short.
	labTalk->setPositionY(std::max(height, shown));
	labTitle->setPositionY(whole.height - topMargin);
	double pencil = width + 8;
	child("iconEdit")
		->setPosition(VellDFIsRA() ? whole.width - pencil : pencil,
					  whole.height - topMargin - labTitle->getContentSize().height / 2);
	scroll->jumpToTop();
	placeArrow(whole, look);
	node.setVisible(true);
	if (!look.hideAni)
		showAni();
}

// Turned as a whole, about the edge from which its place is counted.
void AllianceTalk::placeArrow(Size bubble, const Look &look)
{
	constexpr double over = 5;
	bool isMirrored = VellDFIsRA(), isLeft = (look.horizontalPlace == Horizontal::Left) != isMirrored,
		 isTop = look.verticalPlace == Vertical::Top;
	Ref<Node> arrow = child("nodeArrow"), icon = child("iconArrow");
	arrow->setVisible(!look.hideArrow);
	arrow->setScale(isLeft ? -1 : 1, isTop ? -1 : 1);
	arrow->setPosition(isLeft ? bubble.width : 0, isTop ? bubble.height + over : 0);
	// The comparison takes the mirroring out again: the scale is 1 if lean and place are both Left
	// or both not, else -1, as for the hall's Left lean with the default Right place.
	icon->setScaleX((look.arrowHDirection == Horizontal::Left) == (isLeft != isMirrored) ? 1 : -1);
	icon->setPositionX(bubble.width * look.arrowPosPercent);
}

void AllianceTalk::updateBtnEditShow(bool mayEdit)
{
	child("btnEdit")->setVisible(mayEdit);
	child("iconEdit")->setVisible(mayEdit);
}

void AllianceTalk::showAni(bool isLoop)
{
	// An animation stopped midway may leave the node at some other scale, so it is reset before
	// the next one.
	node.stopAllActions();
	node.setScale(1);
	ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node), .animName = isLoop ? "breathe" : "show", .loop = isLoop});
}

} // namespace game::alliance
