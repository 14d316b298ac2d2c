/*
 * Builds the panel out of the tabs that CheatTab objects have put into cheatTabs() before main().
 * onInit() loads an area and provides a bar button for each, while onSetClass() builds the view
 * behind an area when it is first chosen. As long as the panel is open, gCheatViewOpen is set and
 * the loading manager lets touches through; onDestroy() takes both back.
 */
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/developer/panel/cheatTab.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "engine/layout/Layouts.h"

// The developers' panel: tabs, of which each brings itself.
namespace game::developer {

bool gCheatViewOpen = false;

std::vector<CheatTabClass> &cheatTabs()
{
	// A static inside the function is made at the first call, so tabs in other files can enter
	// themselves in whatever order their statics are initialized.
	static std::vector<CheatTabClass> all;
	return all;
}

namespace {

class cheatView : public basePanel {
public:
	explicit cheatView(Node &layout) : basePanel(layout)
	{
		bindBtnClose();
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
	}

	void onInit()
	{
		std::vector<Value> titles;
		for (const CheatTabClass &tab : cheatTabs()) {
			Ref<Node> area = loadLayout(tab.area);
			child("nodeMain")->addChild(area, 0, tab.area);
			// This keeps a pointer into the vector of cheatTabs(), so no tab may enter itself once
			// a panel is open.
			tabs_.push_back({&tab, area, nullptr});
			titles.push_back(tab.title);
			// The layout brings the button of the first tab, and the others are clones of it.
			if (tabs_.size() > 1)
				child("campTab")->addChild(child("btnTab1")->clone(), 0, "btnTab" + std::to_string(tab.index));
		}
		bar_.init({.parent = child("campTab"),
				   .buttonEventIgnoreDisconnect = true,
				   .selectedIndex = 1,
				   .tableChangleCallback = [this](int index, auto former) { onSetClass(index, former); },
				   .btnUpdateCallback = [](Button &button, bool isSelected) { onSetBtn(button, isSelected); },
				   .i18nKeys = titles});
		gLoadingMgr->setSwallowTouches(false); // it stays usable while a request waits
		gCheatViewOpen = true;
	}

protected:
	void onDestroy(bool cleanup, bool byExit) override
	{
		basePanel::onDestroy(cleanup, byExit);
		gCheatViewOpen = false;
		if (gLoadingMgr)
			gLoadingMgr->setSwallowTouches(true);
	}

private:
	struct Tab {
		const CheatTabClass *type;
		Ref<Node> area;
		cheatTabView *view; // null until it is chosen
	};

	void onSetClass(int index, std::optional<int>)
	{
		for (Tab &tab : tabs_)
			tab.area->setVisible(false);
		// The bar counts from 1 and the vector from 0, so index 1 is tabs_[0].
		Tab &chosen = tabs_.at(static_cast<size_t>(index) - 1);
		chosen.area->setVisible(true);
		if (chosen.view)
			return;
		chosen.view = chosen.type->build(*chosen.area);
		chosen.view->setParentView(*this);
	}

	static void onSetBtn(Button &button, bool isSelected)
	{
		button.setCascadeColorEnabledEx(true);
		button.setColor(isSelected ? Color{255, 255, 255} : Color{120, 120, 120});
	}

	std::vector<Tab> tabs_;
	commonTableUI bar_;
};

const Screen<cheatView> cheatViewScreen{"cheatView"};

} // namespace

} // namespace game::developer
