#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The player's city, from which everything of the game is reached.
class MainCityView : public topBottomBarPanel {
public:
	explicit MainCityView(engine::Node &layout);
};

} // namespace game
