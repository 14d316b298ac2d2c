#pragma once

#include "app/common/ui/UIMgr.h"
#include "app/game/mainBars/TopBarData.h"

namespace game {

class MainTopView;
class MainBottomView;

struct BottomBarData {
	int index = 1; // one of gMainMenuBottomTab
	bool cacheActive = false;
	int style = 1;
};

// Shows and hides the main bars, each above the screen in front and below every box.
//
// Opening a screen hides them with all that it covers; screens that want them bring them back when they are shown.
namespace UIMgrAux {

// The city, the realm or the campaign in place of the scene and of all that is open over it. False: the name is none
// of them, or it isn't built yet.
bool showMainScene(const std::string &name);

ViewRef<MainTopView> showTopView(bool show, bool action, const TopBarData &data = {});
ViewRef<MainBottomView> showBottomView(bool show, bool action, const BottomBarData &data = {});
UIMgr::ViewPtr showMainMenuView(bool show, bool action); // the side menu; hidden at once, it is closed
void preLoadUI();                                        // the popup of what was won, ahead of its first use

} // namespace UIMgrAux
} // namespace game
