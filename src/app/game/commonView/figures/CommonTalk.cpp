/*
 * Sizes a speech bubble to one line of text, sets its arrow and makes it pop up from the arrow's
 * tip. updateView works from the inside out: the text decides the width, the wrapped label the
 * height, these two the background, and the background the arrow. The layout's own places, kept in
 * itemPlace_ and aniPlace_, are the base of each placing, so one bubble can be filled again and
 * again without drifting.
 */
#include "app/game/commonView/figures/CommonTalk.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/layout/Layouts.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Actions.h"

namespace game {

namespace {

constexpr double topMargin = 16, bottomMargin = 23, sideMargin = 21, narrowest = 166, rowHeight = 30;

} // namespace

ViewRef<CommonTalk> CommonTalk::create()
{
	return loadLayout("CommonTalk")->as<CommonTalk>();
}

CommonTalk::CommonTalk(Node &layout) : baseView(layout)
{
	ZadaDChangeTextToHtml(labTalk);
	ZadaDChangeTextToHtml(labTest);
}

// The text is measured in a second label, so that the dimensions given to labTalk can't distort
// the result. With maxW 312, a text 100 wide gets 166, one of 200.3 gets 201 and one of 400 gets
// 312. The upper limit is applied last, so a maxW below 166 wins.
double CommonTalk::textWidth(const Line &line)
{
	if (line.hideChangeSize)
		return line.maxW;
	setLocalString(labTest, line.txt);
	return std::min(std::max(std::ceil(labTest->getTextSize().width), narrowest), line.maxW);
}

void CommonTalk::updateView(const Line &line)
{
	for (auto &label : {labTalk, labTest})
		label->setFontModelName(line.fontName); // "": the layout's
	bool isMirrored = VellDFIsRA();             // then it stands on its lower right corner
	// Mirroring swaps the sides: the default Right gives isLeft false, and true where the layout
	// is mirrored.
	bool isLeft = (line.horizontalPlace == Horizontal::Left) != isMirrored, isTop = line.verticalPlace == Vertical::Top;

	double width = textWidth(line), highest = rowHeight * line.maxRow;
	labTalk->setLineSpacing(line.lineSpacing);
	labTalk->setOverflow(Overflow::none);
	labTalk->setDimensions(width, 0);
	setLocalString(labTalk, line.txt);
	// Height 0 let the label grow freely. Only a text that is too high gets a fixed box, in which
	// it shrinks: with four rows the limit is 120.
	if (labTalk->getContentSize().height > highest) {
		labTalk->setOverflow(Overflow::shrink);
		labTalk->setDimensions(width, highest);
	}
	double height = labTalk->getContentSize().height;

	// A text of 200 by 30 without extra line spacing makes a bubble of 242 by 69.
	Size size{width + 2 * sideMargin, height + topMargin + bottomMargin + 4 * line.lineSpacing};
	double low = line.verticalAlign == Vertical::Top ? -size.height : 0;
	bgTalk->setContentSize(size);
	bgTalk->setPosition(0, low);
	scrollView->setContentSize(width, height);
	scrollView->setPosition(sideMargin, low + bottomMargin + 2 * line.lineSpacing);
	labTalk->setPosition(0, 0);

	// the arrow's node is turned as a whole, about the edge from which the arrow's place is counted
	constexpr double over = 5;
	nodeArrow->setVisible(!line.hideArrow);
	nodeArrow->setScale(isLeft ? -1 : 1, isTop ? -1 : 1);
	nodeArrow->setPosition(isLeft ? size.width : 0, isTop ? low + size.height + over : low);
	// The comparison of isLeft with isMirrored gives back what the line asked for. This scale
	// cancels the turn of the parent node, so the tip leans as arrowHDirection says on either
	// side.
	iconArrow->setScaleX((line.arrowHDirection == Horizontal::Left) == (isLeft != isMirrored) ? 1 : -1);
	iconArrow->setPositionX(size.width * line.arrowPosPercent);

	// it pops up from the arrow's tip
	double tip = nodeArrow->getPositionX() + (isLeft ? -1 : 1) * iconArrow->getPositionX();
	Point pivot{tip, nodeArrow->getPositionY()};
	// The two shifts by the pivot cancel each other: the bubble stays in its place, but scaling
	// nodeAni now works about the tip. In a bubble 242 wide with the arrow at 0.3 the tip lies at
	// 72.6, or at 169.4 when isLeft.
	talkBubbleItem->setPosition(itemPlace_ - pivot);
	nodeAni->setPosition(aniPlace_ + pivot - Point{isMirrored ? size.width : 0, 0});
	if (!line.hideAni)
		showAni();
	else
		nodeAni->setScale(1);
}

void CommonTalk::showAni(bool isLoop)
{
	auto manager = node.find<AnimationManager>("_animationManager");
	Ref<Timeline> pop =
		manager ? manager->getAnimation(isLoop ? "effect_ui_collect_diglog_02" : "effect_ui_collect_diglog_01") : nullptr;
	if (!pop)
		return;
	// A pop still running from the line before is stopped first. The node then stays hidden for
	// 0.016 seconds, so it isn't seen before the timeline has begun.
	nodeAni->stopAllActions();
	nodeAni->setVisible(false);
	nodeAni->run(sequence({delay(0.016), show()}));
	pop->play(isLoop);
	nodeAni->run(pop);
}

void speakInEmptyList(Node &list, const Value &text)
{
	constexpr int housekeeper = 107900001;
	constexpr const char *name = "emptySpeaker";
	// The name marks a speaker who is already there; the text of a later call is then not taken
	// up.
	if (list.childByName(name))
		return;
	Ref<Node> speaker = loadLayout(name);
	list.addChild(speaker, 0, name);
	speaker->setAnchorPoint({0.5, 0.5});
	speaker->setPosition(list.getContentSize().width / 2, list.getContentSize().height / 2);
	speaker->find("nodeFigure")->addChild(gameUnitViewsUtils::createAvatarPalaceView(housekeeper)->getNode());
	auto talk = CommonTalk::create();
	speaker->find("nodeTalk")->addChild(Ref<Node>(&talk->node));
	talk->updateView(
		{.txt = text, .maxW = 270, .arrowHDirection = CommonTalk::Horizontal::Left, .arrowPosPercent = 0.15, .hideAni = true});
}

} // namespace game
