#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/widget/Button.h"

namespace game::developer {

// Base of screens on which developers try one thing. They stand on panelFull, and its arrow closes them.
class testPanel : public basePanel {
public:
	explicit testPanel(Node &layout, bool isTouchBox = false) : basePanel(layout, isTouchBox) // true: a tap outside closes it
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
	}

protected:
	void on(const char *button, std::function<void()> act) { child<Button>(button)->setClickCallback(std::move(act)); }
};

} // namespace game::developer
