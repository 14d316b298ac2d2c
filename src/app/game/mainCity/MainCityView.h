#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

class MainCity;

// The player's city, from which everything of the game is reached: its buildings, and around them the main bars and
// the side menu.
class MainCityView : public topBottomBarPanel {
public:
	explicit MainCityView(Node &layout);

	MainCity *const mainCity;
	using topBarPanel::isFront;
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // of a building what is tapped

private:
	void onDestroy(bool cleanup, bool byExit) override;
	void onResize() override;
	void recoverBars() override;
	void leaveBars() override;
	void showSides();
	void showChat(); // its last words, as the bars look

	std::string chatLook_;
	bool isSideMenuIn_ = false; // it slides in once, when the city opens
	engine::Scheduler::Handle barsToCome_{};
};

} // namespace game
