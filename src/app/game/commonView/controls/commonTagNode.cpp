/*
 * Builds a row of tabs from options_.tagList and keeps one tag current. initTagData first measures
 * the tabs with buildTag and then places them and attaches touches with listenTo, because mirrored
 * positions need the total width. A touch shows its tab as chosen at once through
 * updateTouchTagShow; when it ends, changeCurrentTag redraws the row and tells the screen. tags_
 * and options_.tagList run in parallel, so an index in one holds for the other.
 */
#include "app/game/commonView/controls/commonTagNode.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"

namespace game {

namespace {

constexpr double textWidth = 115, textMargin = 20;
constexpr Color chosenColor{0x17, 0x07, 0x00}, normalColor{0xe7, 0xcb, 0x95}, edgeColor{20, 17, 12};

// How large the layout writes a tag's text: a long word makes it smaller, also in the copies of its tag.
struct UsualText : View {
	using View::View;
	double size = childOf<Label>(node, "labTagNormal")->getFontSize();
};

} // namespace

ViewRef<commonTagNode> commonTagNode::create()
{
	return loadLayout("commonTagNode")->as<commonTagNode>();
}

commonTagNode::commonTagNode(Node &on) : baseView(on)
{
	// Created here so that the font size is read before showText can shrink the label; buildTag
	// starts from this size again.
	nodeTagNormal->as<UsualText>();
}

void commonTagNode::initTagData(Options options)
{
	// The first tab is the layout's own node, from which the next row is cloned, so it stays while
	// the copies go.
	for (auto &tag : tags_)
		if (!(tag == nodeTagNormal))
			tag->removeFromParent();
	tags_.clear();
	current_ = {};
	options_ = std::move(options);
	node.setVisible(!options_.tagList.empty());
	if (options_.tagList.empty())
		return;

	std::vector<double> widths;
	for (auto &entry : options_.tagList) {
		Ref<Node> tag = tags_.empty() ? nodeTagNormal : nodeTagNormal->clone();
		if (!tags_.empty())
			nodeTagAll->addChild(tag);
		tags_.push_back(tag);
		widths.push_back(buildTag(*tag, entry));
	}
	// Two tabs of 119 with the default paddings give 20 + 3 + 238 = 261. The list is not empty
	// here, so the size minus one can't wrap around.
	double total = options_.paddingRight + options_.padding * static_cast<double>(tags_.size() - 1);
	for (double width : widths)
		total += width;
	double at = 0;
	for (size_t i = 0; i < tags_.size(); i++) {
		listenTo(*tags_[i], options_.tagList[i]);
		// In that example the tabs stand at 0 and 122. Mirrored they stand at 142 and 20, so the
		// first is on the right and the spare 20 on the left.
		tags_[i]->setPositionX(VellDFIsRA() ? total - at - widths[i] : at);
		at += widths[i] + options_.padding;
	}
	constexpr double edges = 12; // long words in all tags: rather smaller than beyond the screen
	// A row of 1000 on a screen 812 wide is scaled to 0.8; a row that fits is not enlarged.
	double scale = std::min(1.0, (director().screen().size.width - edges) / total);
	nodeTagAll->setScale(scale);
	// total is measured inside the row, so it is scaled to give a position outside it.
	nodeTagAll->setPositionX(scale * (options_.isCenter ? -total / 2 : VellDFIsRA() ? 0 : -total));
	if (Ref<Node> block = node.find("btnTagBlock"))
		block->setContentSize(total, options_.iconHeight);
	if (tags_.size() == 1) // no choice, but a title
		updateTouchTagShow(*nodeTagNormal, true, options_.tagList[0].signTag);
}

// Gives its width.
double commonTagNode::buildTag(Node &tag, const Tag &entry)
{
	Ref<Label> text = childOf<Label>(tag, "labTagNormal");
	text->setLineSpacing(-5);
	// A clone or a reused tab may still have the smaller size of an earlier fitting.
	text->setFontSize(nodeTagNormal->as<UsualText>()->size);
	showText(tag, entry.signTag, true);
	double width = options_.iconWidth;
	// A text 150 wide counts as 115 and gives 135; one 60 wide gives 80, so the tab keeps the
	// default 119.
	if (options_.isAdaptWidth)
		width = std::max(width, std::min(ZadaDGetTextLen(*text), textWidth) + textMargin);
	for (const char *part : {"bgTagNormal", "btnTagNormal"})
		childOf<Node>(tag, part)->setContentSize(width, options_.iconHeight);
	childOf<Sprite>(tag, "bgTagNormal")->setSpriteFrame(options_.normalIcon, false);
	text->setPositionX(width / 2);
	childOf<Node>(tag, "nodeHint")->setPosition(width - 1, options_.iconHeight + 1);
	return width;
}

void commonTagNode::listenTo(Node &tag, const Tag &entry)
{
	Ref<Button> button = childOf<Button>(tag, "btnTagNormal");
	// A lone tab is only a title and gets hint type 0.
	HintButton &hint =
		HintButton::extend(button, options_.tagList.size() == 1 ? 0 : entry.hintType, childOf<Node>(tag, "nodeHint"));
	hint.setHintConditionParam(entry.hintParam);
	if (auto dot = options_.redPointGroupStr.empty() ? Ref<Node>() : hint.getOrCreateRedPoint())
		dot->setGroupID(director().groups().named(options_.redPointGroupStr));
	button->enableClickSound(false);
	button->enableClickAction(false);
	if (options_.tagList.size() == 1) {
		// The empty handler replaces one that an earlier, longer row may have left on this button.
		button->setTouchEvent({});
		return;
	}
	// sign is a copy because entry lives in options_.tagList, which the next initTagData replaces.
	button->setTouchEvent([this, &tag, sign = entry.signTag](Button &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			updateTouchTagShow(tag, true, sign);
		else if (phase == TouchPhase::cancelled && current_ != sign)
			updateTouchTagShow(tag, false, sign);
		else if (phase == TouchPhase::ended)
			changeCurrentTag(sign);
	});
}

void commonTagNode::changeCurrentTag(const Value &signTag)
{
	if (signTag.isNothing() || signTag == current_)
		return;
	// No sound while nothing is current, as at a screen's first choice or after resetTag.
	if (!current_.isNothing())
		if (auto &playSound = director().touches().buttons.playSound)
			playSound({"sound_common_tab"});
	current_ = signTag;
	updateTagShow();
	// The callback is copied, since it may call initTagData and replace options_. The row already
	// shows the new tag by then.
	if (auto changed = options_.tagCallBack)
		changed(signTag);
}

void commonTagNode::updateTagShow()
{
	for (size_t i = 0; i < tags_.size(); i++)
		updateTouchTagShow(*tags_[i], options_.tagList[i].signTag == current_, options_.tagList[i].signTag);
}

void commonTagNode::updateTouchTagShow(Node &tag, bool isChosen, const Value &signTag)
{
	// The screen's own drawing replaces all of the below: picture, text height, text and colours.
	if (options_.updateTagCallBack) {
		options_.updateTagCallBack(tag, isChosen, signTag);
		return;
	}
	childOf<Sprite>(tag, "bgTagNormal")->setSpriteFrame(isChosen ? options_.chooseIcon : options_.normalIcon, false);
	childOf<Node>(tag, "labTagNormal")->setPositionY(isChosen ? options_.chooseShift : options_.normalShift);
	showText(tag, signTag, isChosen);
}

void commonTagNode::showText(Node &tag, const Value &signTag, bool isChosen)
{
	Ref<Label> text = childOf<Label>(tag, "labTagNormal");
	// The search doesn't stop at a match, so of two entries with the same signTag the later name
	// is written last.
	for (auto &entry : options_.tagList)
		if (entry.signTag == signTag)
			setLocalString(text, entry.tagName, options_.isUppercase);
	auto &fonts = isChosen ? options_.chooseFontList : options_.normalFontList;
	// Without a font list the label keeps its own font model as the only candidate, and colour and
	// outline tell the states apart.
	if (fonts.empty()) {
		text->setTextColor(isChosen ? chosenColor : normalColor);
		text->enableOutline(edgeColor, isChosen ? 0 : 1);
	}
	// The text may take 115, or more on wide tabs: an iconWidth of 160 allows 140.
	ZadaDGetLabelWithFont(*text, fonts.empty() ? std::vector<std::string>{text->getFontModelName()} : fonts,
						  std::max(textWidth, options_.iconWidth - textMargin));
}

} // namespace game
