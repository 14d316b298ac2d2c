#pragma once

#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The world's ranks: power, trophies, alliances. Opened with a page of RankingCtrl::Page; a tap on a lord shows his profile.
class RankMainView : public topBarPanel {
public:
	using Args = Value;
	explicit RankMainView(Node &layout);
	void onInit(const Args &page);

private:
	void onMessageListener() override;
	void showPage();

	commonTableUI tabs_;
	int page_ = 0;
};

} // namespace game
