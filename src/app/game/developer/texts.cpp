/*
 * Holds two screens for trying out texts. The first puts typed text into one of two labels, one
 * that reads markup and one that shows it as typed; a tab decides which is visible, and a tap on a
 * sample copies its markup for pasting. The second builds a column of labels in code, each with
 * its own shadow, outline, strike or size limit.
 */
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/basePanel.h"
#include "app/common/ui/msgTip.h"
#include "app/common/util/nodes.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "engine/node/Director.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"

// What texts can look like: markup to try, and every effect side by side.
namespace game::developer {

namespace {

class TestRichText : public basePanel {
public:
	explicit TestRichText(Node &layout) : basePanel(layout)
	{
		setHaveTextField(true);
		inputText->setMaxLength(320);
		inputText->setPlaceHolder(i18n("请输入"));
		// showText reads tags as markup, while showLab is told not to, so the same input can be
		// compared in both.
		ZadaDChangeTextToHtml(showText);
		showLab->setHtml(false);
		btnDefine->setLocalTitleText(i18nt(160003));
		btnDefine->setClickCallback([this] { onDefineClick(); });
		child<Button>("btn_back")->setClickCallback([this] { closePanel(); });
		tabs_.init({.parent = child("initViewTab"),
					.selectedIndex = rich,
					.tableChangleCallback = [this](int index, auto) { onSetViewShow(index); },
					.i18nKeys = {"普通文本", "富文本"}});
		loadTip();
	}

private:
	// Starts at 1 because the tab index is cast straight to this type: the first tab is the plain
	// text, the second the rich one. The order must match i18nKeys.
	enum ViewType { plain = 1, rich };

	void onSetViewShow(int index)
	{
		type_ = static_cast<ViewType>(index);
		showLab->setVisible(type_ == plain);
		showText->setVisible(type_ == rich);
		// target() goes by type_, so this must follow the assignment above. It also replaces what
		// the label showed before the switch.
		target()->setString(i18n("等待"));
	}

	Ref<Label> target() const { return type_ == plain ? showLab : showText; }

	// Lines are stacked downwards from 0 and lifted once their total height is known. With heights
	// of 30 and 50 they start at 0 and -40 and y ends at 100; in a container 100 high they finish
	// at 100 and 60.
	void loadTip()
	{
		static constexpr const char *samples[] = {
			R"(字体颜色<font color="#ff0000">颜色</font>)",
			R"(字体大小<font size="50" >大小</font>)",
			R"(字体描边<outline color="#ff0000" size="-4" ><font color="#ffffff" >描边</font></outline>)",
			R"(字体空心<stroke color="#000000" size="4" ><font color="#ffffff" >空心</font></stroke>)",
			"字体加粗<font><b>加粗</b></font>",
			"字体下滑线<font><u>测试</u></font>",
		};
		Ref<Label> row = child<Label>("labTip");
		Ref<ScrollView> list = child<ScrollView>("tipList");
		double y = 0;
		std::vector<Ref<Label>> lines;
		for (const char *sample : samples) {
			Ref<Label> line(static_cast<Label *>(row->clone().get()));
			line->setString(sample);
			// The anchor is the top left corner, so y can grow by the height of the line plus a
			// gap of 10. The height is read after setString, since it depends on the text.
			line->setAnchorPoint({0, 1});
			line->setPosition(0, -y);
			y += line->getContentSize().height + 10;
			list->addChild(line);
			// The touch reports several phases; acting on the end alone copies once per tap.
			util::addTouch(*line, [text = std::string(sample)](Node &, TouchPhase phase, Point) {
				if (phase != TouchPhase::ended)
					return;
				ZadaDCopyText(text);
				ZadaDShowMsgTip(i18n("文本已复制"));
			});
			lines.push_back(line);
		}
		// The template is hidden after the cloning, so that the clones are not taken from a hidden
		// row.
		row->setVisible(false);
		list->setInnerContainerSize({600, y});
		// Uses the container's own height and not y, so the first line sits at the top edge even
		// if the two differ.
		for (auto &line : lines)
			line->setPositionY(line->getPositionY() + list->getInnerContainerSize().height);
		list->scrollToTop(0.3);
	}

	// Empty input leaves the label as it was and shows a message instead.
	void onDefineClick()
	{
		std::string text = inputText->getString();
		if (text.empty())
			return ZadaDShowMsgTip(i18n("不能为空"));
		target()->setString(text);
		if (type_ == plain)
			showLab->enableOutline({0, 0, 0}, 1);
	}

	// These lookups run after basePanel is built and before the constructor's body, which already
	// uses them.
	Ref<EditBox> inputText = child<EditBox>("inputText");
	Ref<Label> showText = child<Label>("showText"), showLab = child<Label>("showLab");
	Ref<Button> btnDefine = child<Button>("btnDefine");
	commonTableUI tabs_;
	ViewType type_ = rich;
};

class testCreatorLabel : public basePanel {
public:
	explicit testCreatorLabel(Node &layout) : basePanel(layout)
	{
		Ref<Button> btnBack = child<Button>("btnBack");
		btnBack->setMovableClickDisabled(true);
		btnBack->setClickCallback([this] { closePanel(); });
		// The column hangs from a point 120 below the top of the screen, centred across; samples_
		// is the origin for all labels in it.
		Size size = director().screen().size;
		samples_->setPosition(size.width / 2, size.height - 120);
		layout.addChild(samples_, 999);
		labelTest();
	}

private:
	template <class T = Label> Ref<T> plain(const char *text, double size)
	{
		auto label = make<T>(text, size);
		add(label);
		return label;
	}
	// Joins an unstyled prefix with a word that alone carries the tags: white, plus one effect
	// under its own key. What a caller enables on the returned Text is set on the node and not
	// through the tags.
	Ref<Text> rich(double size, const std::string &word, const char *effect, const Value &look)
	{
		Value style = Value::table({{"color", "#ffffff"}, {effect, look}});
		auto text = ZadaDCreateHtmlRichText({.fontSize = size}, "富文本" + ZadaDWrapHtmlTagByStyle(word, style));
		add(text);
		return text;
	}
	void add(const Ref<Node> &label)
	{
		// The count rises after use, so the labels stand at 0, -100, -200 and so on, in the order
		// of the calls.
		constexpr double step = 100;
		label->setAnchorPoint({0.5, 0.5});
		label->setPosition(0, -step * count_++);
		samples_->addChild(label);
	}

	void labelTest()
	{
		constexpr Color red{255, 0, 0}, green{0, 255, 0}, black{0, 0, 0}, gray{22, 22, 22};
		auto look = [](const char *color, int size) { return Value::table({{"color", color}, {"size", size}}); };
		auto shadowed = plain("普通文本阴影", 64);
		shadowed->enableShadow(red, {1, -1}, 1);
		shadowed->setOverflow(Overflow::shrink);
		plain("普通文本描边", 64)->enableOutline(red, 2);
		auto boxed = plain<Text>("普通文本描边", 64);
		boxed->enableOutline(red, 1);
		ZadaDSetTextWidthHeight(*boxed, {220, 40});
		plain("普通文本描边", 32)->enableOutline(red, 0.5);
		plain("普通文本删除线", 64)->enableStrike();

		// A shadow takes an offset besides the colour and size that look() supplies.
		Value shadow = look("#ff0000", 5);
		shadow.set("x", 5);
		shadow.set("y", -5);
		rich(64, "阴影", "shadow", shadow)->enableOutline(green, 1);
		rich(64, "描边", "outline", look("#ff0000", 6));
		auto both = rich(32, "描边\n描边", "outline", look("#ff0000", 1));
		both->enableOutline(green, 1);
		both->enableShadow(gray, {3, -3}, 5);
		both->setDebugBounds(true);
		rich(64, "删除线", "strike", look("#ff0000", 2));
		rich(64, "空心", "stroke", look("#000000", 1));

		auto fitted = plain("HEROIC SOUL STORE", 20); // over the first one
		// add() has just placed this eleventh label at -1000, so the position is set again here.
		fitted->setPosition(0, 0);
		fitted->setFontModelName("53_TUBIAODI");
		fitted->setOverflow(Overflow::shrink);
		fitted->setDimensions(114, 62);
		fitted->enableOutline(black, 2);
	}

	Ref<Node> samples_ = make<Node>();
	int count_ = 0;
};

const Screen<TestRichText> richText{"TestRichText"};
const Screen<testCreatorLabel> label{"testCreatorLabel", "testFont"};

} // namespace

} // namespace game::developer
