#include "app/game/developer/diagnostics/TextPanel.h"

#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game::developer {

void TextPanel::showText(const std::string &text)
{
	auto view = child<ScrollView>("caseScrollView");
	labContent->setString(text);
	Size inner{view->getContentSize().width, std::max(view->getContentSize().height, labContent->getContentSize().height + 20)};
	view->setInnerContainerSize(inner);
	labContent->setPosition(10, inner.height - 10);
	view->jumpToTop();
}

void TextPanel::addLine(const std::string &line)
{
	showText(line + "\n" + labContent->getString());
}

} // namespace game::developer
