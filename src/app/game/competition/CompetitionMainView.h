#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// All competitions, a card each: how they stand, how long that lasts, and the way in.
class CompetitionMainView : public topBarPanel {
public:
	explicit CompetitionMainView(Node &layout);
	void onInit(const Args &) { initView(); }

private:
	void onMessageListener() override;
	void onRestore() override { initView(); }
	void initView();
	void fill();
	void updateTimes();
};

} // namespace game
