#pragma once

#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The barracks: all troops of the royal guard, by element and in an order of the player's choice.
class GuardMainView : public topBarPanel {
public:
	explicit GuardMainView(Node &layout);
	void onInit();

private:
	void onMessageListener() override;
	void onRestore() override { updataList(); }
	void updataList();
	commonTableUI camps_;
	commonDropDownBox *order_ = child("nodeSortType")->as<commonDropDownBox>();
	std::map<int64_t, int> places_; // by unique id: whoever is trained stays there until another tab or order is chosen
};

} // namespace game
