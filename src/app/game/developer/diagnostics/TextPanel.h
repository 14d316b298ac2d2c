#pragma once

#include "app/game/developer/testPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game::developer {

void showScrolled(ScrollView &view, Label &label, const std::string &text); // the label in the view, from its top

// Base of screens that tell something in a text that scrolls: their layouts stand on textPanel.
class TextPanel : public testPanel {
public:
	explicit TextPanel(Node &layout) : testPanel(layout) { setIsHidePrePanel(false); }

protected:
	void showText(const std::string &text) { showScrolled(*child<ScrollView>("caseScrollView"), *labContent, text); }
	void addLine(const std::string &line); // before the others

	Ref<Label> labContent = child<Label>("labContent");
};

} // namespace game::developer
