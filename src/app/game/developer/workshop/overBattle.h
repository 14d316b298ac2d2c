#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/developer/workshop/MovablePanel.h"
#include "engine/node/Director.h"

namespace game::developer {

// Base of the tools that lie over a running battle: it goes on below, and can be touched. A button at the upper right closes
// them.
class overBattle : public basePanel {
public:
	explicit overBattle(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setSwallowTouches(false);
		setHaveTextField(true);
		MovablePanel::button(
			node, {screen.width - 70, screen.height - 40}, {130, 60}, "关闭", [this] { closePanel(); }, "btn_public_27.png", 30)
			->setLocalZOrder(10000);
	}

protected:
	const Size screen = director().screen().realSize;
};

} // namespace game::developer
