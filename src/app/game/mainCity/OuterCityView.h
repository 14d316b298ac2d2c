#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

class CityPicture;

// The land outside the castle, the second tab of the main bar: from here the player goes to the competitions, the hunt, his
// alliance and on visits. It looks at the same place whenever it comes into view.
class OuterCityView : public topBottomBarPanel {
public:
	explicit OuterCityView(Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onHide() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void onResize() override;
	void recoverBars() override;
	void leaveBars() override;
	void stopAmbience();

	CityPicture *const picture_;
	int ambience_ = 0;
	bool isSideMenuIn_ = false; // it slides in once
};

} // namespace game
