/*
 * Offers small helpers for labels, nodes, notches and layout animations, mostly thin steps over
 * the engine and UIUtil. The label helpers share one search for a font and differ in their limit;
 * the notch helpers share one way to grow a node and differ in the edges they pass. They keep no
 * state of their own between calls.
 */
#include "app/common/ui/olderUtil.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/UIMgr.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Director.h"

namespace game::UIUtil {

// --- labels

// The first font with which the line is short enough; else the last one, and the text wraps.
static void takeFont(Label &label, const Value &text, const std::vector<std::string> &fonts, double limit, bool isUpper,
					 const std::function<bool(double width)> &fits)
{
	setLocalString(label, text, isUpper);
	label.setOverflow(Overflow::none);
	for (auto &font : fonts) {
		label.setFontModelName(font);
		// The last pass may have left dimensions on the label; they are cleared so that the whole
		// line is measured unwrapped.
		label.setDimensions(0, 0);
		if (fits(label.getContentSize().width))
			break;
	}
	// This also holds for a font that fits: the label ends up with the limit as its width and a
	// height that follows the text.
	label.setOverflow(Overflow::resizeHeight);
	label.setDimensions(limit, 0);
}

void labelAutoHeightByFontModel3(Label &label, const Value &text, const std::vector<std::string> &fonts, double maxWidth,
								 bool isUpper)
{
	if (!fonts.empty())
		takeFont(label, text, fonts, maxWidth, isUpper, [maxWidth](double width) { return width <= maxWidth; });
}

void labelFontModleAdapt(Label &label, const Value &text, const std::vector<std::string> &fonts, double limitWidth)
{
	// A line exactly as wide as the limit doesn't fit here, while labelAutoHeightByFontModel3()
	// accepts it.
	takeFont(label, text, fonts, limitWidth, false, [limitWidth](double width) { return width < limitWidth; });
}

Ref<Label> createLabel(Node &parent, Point position, double fontSize)
{
	auto label = make<Label>("", fontSize);
	label->setAnchorPoint({0, 0.5});
	label->setPosition(position);
	parent.addChild(label, 99);
	return label;
}

void SetParent(const Ref<Node> &node, Node &parent, int z)
{
	node->moveTo(parent);
	node->setLocalZOrder(z);
}

void createAndSetGroupID(Node &nodeParent, const GroupRoot &root)
{
	// A second call with the same name changes nothing, even if its group or order differs.
	if (nodeParent.childByName(root.nodeName))
		return;
	auto anchor = make<Node>();
	anchor->setGroupID(root.groupID, true);
	nodeParent.addChild(anchor, root.zorder, root.nodeName);
}

void BtnUniteLoadTextures(Button &button, std::string_view frame)
{
	button.loadTextures(frame, frame, frame);
}

void RemoveAllPanel()
{
	gUIMgr->closeAll();
}

// --- notches

static void grow(Node &node, double above, double below)
{
	if (above <= 0 && below <= 0)
		return;
	// The alignment goes first, as it could otherwise put the node back to its former place or
	// size.
	if (auto aligned = node.has<Aligned>())
		node.removeView(*aligned);
	double anchor = node.getAnchorPoint().y;
	node.setContentSize(node.getContentSize().width, node.getContentSize().height + above + below);
	// The shift depends on the anchor, so that the edge that isn't extended stays where it is.
	// With anchor 0.5, height 600 and 40 above, the height becomes 640 and y rises by 20: the
	// bottom stays and the top goes up by 40.
	node.setPositionY(node.getPositionY() + above * anchor - below * (1 - anchor));
}

void iPhoneXToTop(Node &node)
{
	grow(node, director().screen().insets.top, 0);
}
void iPhoneXToBottom(Node &node)
{
	grow(node, 0, director().screen().insets.bottom);
}
void iPhoneXToFull(Node &node)
{
	grow(node, director().screen().insets.top, director().screen().insets.bottom);
}

// --- animations

PlayingAnim CreatePanelAnimation(std::string_view panelName, const std::string &actionName, const Ref<Node> &addToObj,
								 std::optional<double> startIndex, std::optional<double> endIndex)
{
	PlayingAnim made =
		ZadaDPlayCreatorAnim(*addToObj, {.layout = std::string(panelName), .addToObj = addToObj, .animName = actionName});
	if (made.node)
		made.node->setAnchorPoint({0.5, 0.5});
	// An end without a start has no effect; a start without an end plays to the clip's last frame.
	if (made.action && startIndex)
		made.action->play(*startIndex, endIndex.value_or(made.action->clip().frames));
	return made;
}

PlayingAnim CreateAnimationInit(std::string_view panelName, const std::string &actionName, const Ref<Node> &addToObj)
{
	PlayingAnim made = CreatePanelAnimation(panelName, actionName, addToObj);
	// The animation is created in the usual way and then held at frame 0, so the caller can start
	// it later through the returned action.
	if (made.action)
		made.action->hold(0);
	return made;
}

} // namespace game::UIUtil
