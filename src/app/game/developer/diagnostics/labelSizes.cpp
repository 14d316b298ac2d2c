/*
 * Logs two sizes for labels, the measured one and the bounding box, so that they can be compared.
 * The labels of LabelContainer are measured with outline and shadow on; then showBubble derives a
 * bubble's width and height from the same words in two helper labels, and initRichLab puts two
 * styled copies of a template beside it.
 */
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/developer/aids/aids.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"

#include <array>
#include <cmath>

namespace game::developer {

namespace {

std::string sizeText(Size size)
{
	return format("%.1f x %.1f", {size.width, size.height});
}

// How large labels are with their effects, and the bubble that a character's words need.
class testFont : public testPanel {
public:
	explicit testFont(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		for (const Ref<Node> &one : child("LabelContainer")->getChildren()) {
			// The cast is unchecked, so LabelContainer may hold labels only.
			auto &label = static_cast<Label &>(*one);
			label.setString("Label标签123pg");
			label.setDebugBounds(true);
			label.enableOutline({255, 0, 0}, 2);
			label.enableShadow({23, 35, 68}, {5, -5}, 5);
			log("MeasureSize of label " + sizeText(UIUtil::GetMeasureSize(label)));
			log("BoundingBox of label " + sizeText({label.box().width, label.box().height}));
		}
		showBubble("随时等候您的差遣，我的陛下。");
		initRichLab();
	}

private:
	void showBubble(const std::string &words)
	{
		constexpr double narrowest = 166, widest = 312, highest = 4 * 30;
		auto measured = child<Label>("labTest"), wrapped = child<Label>("labTestH"), bubble = child<Label>("labTestTalk");
		measured->setString(words);
		log("MeasureSize of labTest " + sizeText(UIUtil::GetMeasureSize(*measured)));
		log("BoundingBox of labTest " + sizeText({measured->box().width, measured->box().height}));
		// A measured 200.3 gives 201, 90 gives 166 and 500 gives 312; rounding up keeps the width
		// from falling short of the words by a fraction.
		double width = std::ceil(std::clamp(UIUtil::GetMeasureSize(*measured).width, narrowest, widest));
		log(format("scrollSizeW %d", {int(width)}));
		// Height 0 leaves the height to the text, so the wrapped label tells what the bubble
		// needs: 90 stays 90, 150 is cut to 120.
		wrapped->setDimensions(width, 0);
		wrapped->setString(words);
		bubble->setDimensions(width, std::min(wrapped->getContentSize().height, highest));
		bubble->setString(words);
		node.after(0, [labels = std::array{measured, wrapped, bubble}] { // they stand in their places then
			for (auto &label : labels)
				ZadaDShowBoundingbox(*label);
		});
	}

	// By a font model, and by a style of rich texts.
	void initRichLab()
	{
		auto talk = child<Label>("labTalk");
		// The copy goes under the template's own parent because its place is reckoned from the
		// template's; it is made visible even if the template is hidden.
		auto addCopy = [&talk](double down, const std::string &text) {
			Ref<Label> copy(static_cast<Label *>(talk->clone().get()));
			copy->setVisible(true);
			copy->setPosition(talk->getPosition() - Point{0, down});
			talk->getParent()->addChild(copy);
			ZadaDChangeTextToHtml(copy);
			setLocalString(copy, i18n_rich_html(text));
			return copy;
		};
		addCopy(0, "测试模板abc123.")->setFontModelName("test_01");
		auto styled = addCopy(50, "%{test1}测试富文本abc123.%{/test1}");
		styled->setFontName("fonts/Merriweather-Black.ttf");
		styled->setTextColor({255, 198, 92});
		styled->setFontSize(30);
	}
};
const Screen<testFont> testFontScreen{"testFont", "labelSizes"};

} // namespace

} // namespace game::developer
