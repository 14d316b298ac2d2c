/*
 * Fits translated texts into limited room, moves nodes between parents, scrolls to them, and puts
 * together spine figures and player heads. The label helpers trade size against room in different
 * ways: by font model, box height, scale or font size. Two of them ask linesFor how many lines a
 * text may take. Nothing is remembered between calls; the results stay in the nodes and labels
 * passed in.
 */
#include "app/common/ui/UIUtil.h"

#include "app/common/helpers/curves.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/AvatarCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/FontModelMgr.h"

namespace game::UIUtil {

const std::vector<std::string> usualFonts{"09_CHANGGUI", "08_CHANGGUI", "78_CHANGGUI"};

// Texts without a blank, like those of Chinese, have one word.
static int linesFor(const Value &text)
{
	// A table has to be resolved first, because the blanks that count are those of the shown text.
	// "Attack speed" gives 2 and "Attack" gives 1; a text of five words still gives 2.
	std::string shown = (text.isTable() ? i18nt_parse(text) : text).toText();
	return shown.find(' ') == std::string::npos ? 1 : 2;
}

Size GetMeasureSize(const Label &label)
{
	return GetMeasureSizeEx(label, label.getString());
}

Size GetMeasureSizeEx(const Label &label, std::string_view text)
{
	return measure(text, label.getDefinition());
}

void labelAutoHeightByFontModel(Label &label, const Value &text, const std::vector<std::string> &fonts, double maxWidth,
								bool isUpper)
{
	setLocalString(label, text, isUpper);
	ZadaDGetLabelWithFont(label, fonts, maxWidth);
}

void labelAutoHeightByFontModel2(Label &label, const Value &text, const std::vector<std::string> &fonts, double maxWidth,
								 bool isUpper)
{
	setLocalString(label, text, isUpper);
	int lines = linesFor(text);
	// Each pass leaves its font set, so the loop ends on the first font that needs few enough
	// lines, or on the last of the list when none does. With an empty list the label only gets its
	// text.
	for (auto &font : fonts) {
		label.setFontModelName(font);
		label.setOverflow(Overflow::resizeHeight);
		label.setDimensions(maxWidth, 0);
		if (label.getLineCount() <= lines)
			break;
	}
}

void labelAutoHeightByShrinkType(Label &label, const Value &textID, bool isUpper, std::optional<double> width,
								 std::optional<double> lineSpacing)
{
	constexpr double air = 10;
	Value text = textID.isTable() ? textID : i18nt(textID);
	// Only a label that shrinks its text gets a new box; with another overflow, width and
	// lineSpacing have no effect.
	if (label.getOverflow() == Overflow::shrink) {
		auto model = FontModelMgr::getInstance().find(label.getFontModelName());
		// The font size stands in where no model with a positive line height is found. With a line
		// height of 30, a text of several words gets 2 * (30 + 10) = 80.
		double line = model && model->lineHeight > 0 ? model->lineHeight : label.getFontSize();
		label.setDimensions(width.value_or(label.getDimensions().width), linesFor(text) * (line + air));
		if (lineSpacing)
			label.setLineSpacing(*lineSpacing);
	}
	setLocalString(label, text, isUpper);
}

void labelTitleAutoFit(Label &label, const Value &title, double maxWidth, double maxHeight, bool isUpper)
{
	// Overflow, wrapping and box are cleared so that the size read below is that of the text
	// itself and not of an earlier box.
	label.setOverflow(Overflow::none);
	label.setWrap(false);
	label.setDimensions(0, 0);
	setLocalString(label, title.isNumber() ? i18nt(title) : title, isUpper);
	Size size = label.getContentSize();
	// A text of 300 x 40 in a room of 200 x 50 gives min(1, 0.67, 1.25) = 0.67. The lower bound of
	// 1 keeps an empty text from dividing by zero.
	label.setScale(std::min({1.0, maxWidth / std::max(1.0, size.width), maxHeight / std::max(1.0, size.height)}));
}

void labelHeightFontSize(Label &label, double heightLimit)
{
	// Stops at font size 1 even if the text is still too high, so the loop ends for a limit that
	// cannot be met.
	while (label.getContentSize().height > heightLimit && label.getFontSize() > 1)
		label.setFontSize(std::max(1.0, label.getFontSize() - 1));
}

static double between(double length, double small, double large, double atSmall, double atLarge)
{
	// Beyond either end the offset stays at that end's value. A width of 746 lies halfway between
	// 640 and 852, so offsets of 10 and 30 give 20.
	return ZadaDLerpNumber(atSmall, atLarge, std::clamp((length - small) / (large - small), 0.0, 1.0));
}

double countAdaptShiftX(double minShiftX, double maxShiftX)
{
	return between(director().screen().size.width, 640, 852, minShiftX, maxShiftX);
}

double countAdaptShiftY(double minShiftY, double maxShiftY)
{
	return between(director().screen().size.height, 1136, 1294, minShiftY, maxShiftY);
}

void CoverParent(const Ref<Node> &node, Node &parent, int z)
{
	// Must be read before moveTo, since the position only has a meaning within the old parent.
	// Scale and rotation of the parents are not converted.
	Point seen = node->getParent() ? node->getParent()->toWorld(node->getPosition()) : node->getPosition();
	node->moveTo(parent);
	node->setLocalZOrder(z);
	node->setPosition(parent.toNode(seen));
}

void ScrollViewJumpNode(ScrollView &view, const Node &node, double seconds, bool eased)
{
	Size content = view.getInnerContainerSize(), window = view.getContentSize();
	double across = content.width - window.width, down = content.height - window.height;
	if (across <= 0 && down <= 0)
		return;
	Point corner = view.getInnerContainer()->toNode(node.toWorld({0, node.getContentSize().height}));
	auto percent = [](double way, double room) { return room > 0 ? std::clamp(way / room, 0.0, 1.0) * 100 : 0; };
	// The vertical way is counted from the top, while y grows upwards. With content 1000 high, a
	// window of 400 and the corner at y 700, it is (1000 - 700) / 600, so 50 percent.
	view.scrollToPercentBothDirection({percent(corner.x, across), percent(content.height - corner.y, down)}, seconds, eased);
}

Ref<Skeleton> SetSpine(const Spine &figure)
{
	auto made = make<Skeleton>("spine/" + figure.spine + ".skel", "spine/" + figure.spine + ".atlas");
	// A negative scale mirrors the width only; the height takes the absolute value, or the figure
	// would stand on its head.
	made->setScale(figure.scale, std::abs(figure.scale));
	made->setAnimation(0, figure.aniName, true);
	made->setPosition(figure.offset);
	if (figure.parent)
		figure.parent->addChild(made, figure.zOrder);
	return made;
}

Ref<Node> getSpineRender(const Ref<Skeleton> &figure, Size size)
{
	auto picture = make<RenderTexture>(int(std::ceil(size.width)), int(std::ceil(size.height)));
	// An earlier call may have left the figure hidden, so it is shown again for the drawing.
	figure->setVisible(true);
	picture->drawOnce(figure);
	figure->setVisible(false);
	return picture;
}

static void showHead(const Node &head, const std::string &icon, const std::string &box)
{
	if (!icon.empty()) // else it keeps the one that it has
		View::childOf<Sprite>(head, "iconPlayerHead")->setSpriteFrame(icon, false);
	View::childOf<Sprite>(head, "iconHeadBox")->setSpriteFrame(box, false);
}

void updateHeadNode(const Node &head, const Value &dress)
{
	showHead(head,
			 PlayerDressCtr::getHeadIconFromDress(dress["headID"].toWhole(), dress["suitID"].toWhole(),
												  dress["imageHeadID"].toWhole()),
			 PlayerDressCtr::getHeadBoxRes(dress["headFrameID"].toWhole()));
	ctrl<AvatarCtrl>().showAvatar(View::childOf<Sprite>(head, "iconPlayerHead"), dress["avatar"].toText(), head.getScaleX() > 1);
}

void updateMyHeadNode(const Node &head)
{
	updateHeadNode(head, ctrl<PlayerBaseCtr>().getDress());
}

} // namespace game::UIUtil
