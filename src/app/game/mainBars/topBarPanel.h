#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/mainBars/TopBarData.h"
#include "app/game/mainBars/UIMgrAux.h"

namespace game {

// Base of screens under the main top bar. They say what it shows, in the constructor or any time later:
//
//	setTopBarStyle(3, i18nt(981008));
//	setTopBarResType({ResourceIDEnum::CRYSTAL});
//
// The bar follows them whenever they are shown again, and leaves out its way back when the layout has a "btnBack". Their layouts
// stand on panelTopBar, whose nodeMain is what the bar leaves free.
class topBarPanel : public basePanel {
public:
	explicit topBarPanel(Node &layout);

	void setTopBarStyle(int style, const Value &title = ""); // 1 to 5: see TopBarData
	void setTopBarTitle(const Value &title);                 // a number is the id of a text
	void setTopBarResType(std::vector<int64_t> ids);
	void setTopBarDetail(int introduceType); // what the question mark explains: SystemIntroduceType
	void setIsTopBarSwallowRes(bool flag);
	void showTopBar(bool show, bool animated = false);
	void recoverTopBar();

	void recoverBars() override;
	void leaveBars() override;
	void onStackTop() override { recoverBars(); }

protected:
	virtual void updateAdaptionView() {} // the bar stands, and with it the room that it leaves

	bool isFront() const; // no other full screen stands above it

private:
	void changed();
	TopBarData topBar_;
	bool showsTopBar_ = true;
};

// The same with the tabs along the lower edge; layouts stand on panelTopBottomBar.
class topBottomBarPanel : public topBarPanel {
public:
	using topBarPanel::topBarPanel;

	void setBottomBarSelect(int index, bool cacheActive = false); // one of gMainMenuBottomTab
	void setBottomBarStyle(int style);
	void showBottomBar(bool show, bool animated = false);
	void recoverBottomBar();

	void recoverBars() override;
	void leaveBars() override;

private:
	BottomBarData bottomBar_;
	bool showsBottomBar_ = true;
};

} // namespace game
