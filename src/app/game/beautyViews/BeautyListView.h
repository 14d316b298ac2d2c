#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The consort palace: who shares the royal life, the closest first, then those who might. A tap opens somebody's page.
class BeautyListView : public topBarPanel {
public:
	explicit BeautyListView(Node &layout);
	void onInit() { showList(); }

private:
	void onMessageListener() override;
	void onRestore() override { showList(); }
	void showList();
};

} // namespace game
