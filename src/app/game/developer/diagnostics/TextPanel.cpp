/*
 * Fits a scroll view's inner area to its label's text and shows it from the top.
 */
#include "app/game/developer/diagnostics/TextPanel.h"

namespace game::developer {

void showScrolled(ScrollView &view, Label &label, const std::string &text)
{
	label.setString(text);
	// Never lower than the view, so that short text begins at its top.
	Size inner{view.getContentSize().width, std::max(view.getContentSize().height, label.getContentSize().height + 20)};
	view.setInnerContainerSize(inner);
	label.setPosition(10, inner.height - 10);
	view.jumpToTop();
}

void TextPanel::addLine(const std::string &line)
{
	showText(line + "\n" + labContent->getString());
}

} // namespace game::developer
