#pragma once

#include "app/game/developer/panel/cheatButtons.h"

namespace test {

// Presses a button of the developers' panel, without opening it.
inline void pressPanelButton(game::developer::CheatGroup::Tab tab, const std::string &title)
{
	for (auto &group : game::developer::CheatGroup::of(tab))
		for (auto &button : group.btns)
			if (button.btnName == title)
				button.handle(*engine::make<engine::Button>());
}

} // namespace test
