/*
 * Keeps a list of tabs, the chosen type among them, and the cells that show both. Taps and
 * switchToType() meet in change(), which may refuse, then stores the type, redraws the cells that
 * exist and tells the listener. Tabs are told apart by type, so types must differ within a list.
 * The choice outlives updateTabList().
 */
#include "app/game/commonView/controls/commonChooseBtn.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"

namespace game {

namespace {

const std::vector<std::string> usualFonts{"53_TUBIAODI", "117_TUBIAODI", "184_TUBIAODI"};
const std::vector<std::string> selectedFonts{"55_TUBIAOJIHUO", "197_TUBIAOJIHUO", "194_TUBIAOJIHUO"};

} // namespace

class commonChooseBtn::Cell : public View {
public:
	using Record = Tab;
	using View::View;
};

commonChooseBtn::commonChooseBtn(Node &scrollView) : View(scrollView)
{
	template_->setVisible(false);
	scrollView.setClippingEnabled(false);
}

void commonChooseBtn::updateTabList(std::vector<Tab> tabs)
{
	// Stored before the cells are made, because draw() looks at the last tab.
	tabs_ = std::move(tabs);
	auto cells = cellsOf<Cell>(template_, tabs_, [this](Cell &cell, const Tab &tab, int) {
		Ref<Button> button = cell.child<Button>("btnClick");
		button->passDrags();
		button->setClickCallback([this, tab] { change(tab); });
		HintButton::extend(button, tab.hint);
		draw(cell.node, tab);
	});
	int from = VellDFIsRA() ? gScrollViewNodeDirection::right : gScrollViewNodeDirection::left;
	list().init(std::move(cells), {.nodeDirection = from, .fixedNodeSize = template_->getContentSize()});
}

void commonChooseBtn::updateSize(double itemWidth)
{
	constexpr double height = 110;
	list().resizeContentSize({itemWidth * static_cast<double>(tabs_.size()), height});
}

void commonChooseBtn::switchToType(int type)
{
	for (size_t i = 0; i < tabs_.size(); i++) {
		if (tabs_[i].type != type)
			continue;
		// List positions count from 1, so tabs_[0] is cell 1. A tab without a cell at the moment
		// is scrolled to first.
		if (!list().getCell(static_cast<int>(i) + 1))
			list().scrollToWheelIndex(static_cast<int>(i) + 1, true);
		// A copy, since the listener may call updateTabList() and so replace the tab that a
		// reference would point to.
		change(Tab(tabs_[i]));
		return;
	}
}

void commonChooseBtn::change(const Tab &tab)
{
	if (type_ == tab.type || (stops_ && stops_(tab)))
		return;
	// Set before drawing, as draw() compares each tab with it.
	type_ = tab.type;
	for (size_t i = 0; i < tabs_.size(); i++)
		if (Ref<Node> cell = list().getCell(static_cast<int>(i) + 1))
			draw(*cell, tabs_[i]);
	if (auto changed = changed_)
		changed(tab);
}

void commonChooseBtn::draw(Node &cell, const Tab &tab) const
{
	bool isSelected = type_ == tab.type;
	childOf<Node>(cell, "imgSelectView")->setVisible(isSelected);
	// The dividing line is left out after the last tab.
	childOf<Node>(cell, "line_public_07")->setVisible(tab.type != tabs_.back().type);
	Ref<Label> label = childOf<Label>(cell, "Label");
	setLocalString(label, i18nt(tab.text), true);
	// The text must be in place by now, because fitting it to the width depends on it.
	ZadaDGetLabelWithFont(*label, isSelected ? selectedFonts : usualFonts, maxWidth_);
}

} // namespace game
