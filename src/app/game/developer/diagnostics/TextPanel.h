#pragma once

#include "app/game/developer/testPanel.h"
#include "engine/text/Label.h"

namespace game::developer {

// Base of screens that tell something in a text that scrolls: their layouts stand on textPanel.
class TextPanel : public testPanel {
public:
	explicit TextPanel(Node &layout) : testPanel(layout) { setIsHidePrePanel(false); }

protected:
	void showText(const std::string &text); // from its top
	void addLine(const std::string &line);  // before the others

	Ref<Label> labContent = child<Label>("labContent");
};

} // namespace game::developer
