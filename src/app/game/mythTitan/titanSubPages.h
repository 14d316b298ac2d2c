#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"

namespace game {

// One of the three lists on the player's tab and on his alliance's.
class TitanSubPage : public baseView {
public:
	using baseView::baseView;
	virtual void activePage() // it has been chosen
	{
		node.setVisible(true);
		setInfo(true);
	}
	virtual void disactivePage() { node.setVisible(false); }
	virtual void setInfo(bool isShowAni = false) = 0; // from the controllers; the first time its rows may come in one by one
};

// The buttons for them, "nodeSubTabs", and which one is seen. It lives on the tab's page.
class TitanSubPages : public View {
public:
	using View::View;
	void init(std::vector<TitanSubPage *> pages, int first);
	void choose(int page) { buttons_.setSelectedIndex(page); }
	void activate() { current().activePage(); } // its tab is seen again
	TitanSubPage &current() const { return *pages_[size_t(page_) - 1]; }

private:
	std::vector<TitanSubPage *> pages_;
	commonTableUI buttons_;
	int page_ = 1;
};

// The lists themselves, each on its node.
TitanSubPage &titanStages(Node &on);
TitanSubPage &titanLordRanks(Node &on);
TitanSubPage &titanAllianceRanks(Node &on);
TitanSubPage &titanRewards(Node &on, int rankType);
TitanSubPage &titanMembers(Node &on);

} // namespace game
