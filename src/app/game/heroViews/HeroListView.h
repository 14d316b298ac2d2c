#pragma once

#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/mainBars/topBarPanel.h"

#include <map>

namespace game {

// The player's heroes, the strongest first, all or those of one element. A tap opens a hero's page; a dot stands on those that
// can grow now.
class HeroListView : public topBottomBarPanel {
public:
	explicit HeroListView(Node &layout);
	void onInit();
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "grow": the first hero that can

private:
	class Cell;
	void onMessageListener() override;
	void onRestore() override { showHeroes(); }
	void showHeroes();

	commonTableUI elements_;
	std::map<int, int> order_; // where each hero stands: whoever is raised stays there until another tab is chosen
};

} // namespace game
