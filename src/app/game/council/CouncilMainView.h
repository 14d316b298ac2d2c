#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The council hall: the kingdom's houses and the heroes who look after each, and the way to all ministers.
class CouncilMainView : public topBarPanel {
public:
	explicit CouncilMainView(Node &layout);
	void onInit();

private:
	class House;
	void onMessageListener() override;
	void onRestore() override { update(); }
	void update();
	void goToFreePlace();
};

} // namespace game
