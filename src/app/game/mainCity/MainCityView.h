#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

class MainCity;

// The player's city, from which everything of the game is reached: its buildings, and around them the main bars and
// the side menu.
class MainCityView : public topBottomBarPanel {
public:
	explicit MainCityView(engine::Node &layout);
	Tab tabEnter(); // the way in: from the city's edge to the throne hall

	MainCity *const mainCity;

private:
	void onShow(bool first) override;
	void recoverBars() override;
	void leaveBars() override;
};

} // namespace game
