#include "app/game/mainBars/UIMgrAux.h"

#include "app/common/developer.h"
#include "app/game/mainBars/MainBottomView.h"
#include "app/game/mainBars/MainTopView.h"
#include "app/game/mainBars/showPage.h"
#include "engine/base/Errors.h"

namespace game::UIMgrAux {

namespace {

// A developer may look at the land alone.
void hideIfWanted(Node &bar)
{
	if (!developer::isOn("testMainIsHide"))
		return;
	bar.setCascadeOpacityEnabledEx(true);
	bar.setOpacity(0);
}

template <class Bar> ViewRef<Bar> showBar(bool show, bool action)
{
	auto bar = gUIMgr->get<Bar>();
	if (!show && !action) {
		if (bar) {
			bar->showDirectly();
			bar->node.setVisible(false);
		}
		return bar;
	}
	if (!bar)
		bar = gUIMgr->show<Bar>({}, UIType::FuncMenu);
	if (!show) {
		bar->playHideAction();
		return bar;
	}
	gUIMgr->adapterMenuZOrder(*bar);
	bar->stopDelayHide();
	bar->node.setVisible(true);
	if (action)
		bar->playShowAction();
	else
		bar->showDirectly();
	return bar;
}

} // namespace

bool showMainScene(const std::string &name)
{
	constexpr std::string_view scenes[] = {"MainCityView", "OuterCityView", "ChapterMapView"};
	if (std::find(std::begin(scenes), std::end(scenes), name) == std::end(scenes) || !Screens::find(name))
		return false;
	auto open = gUIMgr->getStack();
	for (auto view = open.rbegin(); view != open.rend(); ++view)
		if (*view && *view != gUIMgr->getSceneView())
			gUIMgr->close(*view, true);
	if (auto scene = gUIMgr->getSceneView(); !scene || scene->_name != name)
		gUIMgr->showScene(name);
	return true;
}

UIMgr::ViewPtr showPage(const std::string &name, const ScreenArgs &args)
{
	auto open = gUIMgr->getStack();
	if (std::find(open.begin(), open.end(), gUIMgr->getByName(name)) != open.end())
		for (auto view = open.rbegin(); (*view)->_name != name; ++view)
			gUIMgr->close(*view, true);
	return gUIMgr->show(name, args);
}

ViewRef<MainTopView> showTopView(bool show, bool action, const TopBarData &data)
{
	auto bar = showBar<MainTopView>(show, action);
	if (show && bar) {
		bar->onInit(data);
		hideIfWanted(bar->node);
	}
	return bar;
}

ViewRef<MainBottomView> showBottomView(bool show, bool action, const BottomBarData &data)
{
	auto bar = showBar<MainBottomView>(show, action);
	if (show && bar) {
		bar->setActive(data.index, data.cacheActive);
		bar->setStyle(data.style);
		hideIfWanted(bar->node);
	}
	return bar;
}

UIMgr::ViewPtr showMainMenuView(bool show, bool action)
{
	auto menu = gUIMgr->getByName("MainMenuView");
	if (!show && !action) {
		gUIMgr->closeByName("MainMenuView");
		return menu;
	}
	if (!menu && Screens::find("MainMenuView"))
		guarded([&] { menu = gUIMgr->showMenu("MainMenuView"); }); // the city opens also when this can't
	if (!menu)
		return {};
	if (show) {
		gUIMgr->adapterMenuZOrder(*menu);
		menu->stopDelayHide();
		menu->node.setVisible(true);
		hideIfWanted(menu->node);
	}
	if (action)
		menu->playSideAction(show);
	return menu;
}

void preLoadUI()
{
	gUIMgr->addPreLoadUI("GetItemViewNew", UIType::Box);
}

} // namespace game::UIMgrAux
