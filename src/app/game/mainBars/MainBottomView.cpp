#include "app/game/mainBars/MainBottomView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/gameDefines.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"

namespace game {

using namespace engine;

const Screen<MainBottomView> screen{"MainBottomView"};

struct Tab_ {
	int index;
	const char *node, *view;
	bool isScene; // takes the place of the scene; others open over it
};
constexpr Tab_ tabs[] = {{gMainMenuBottomTab::CASTLE, "tabCastle", "MainCityView", true},
						 {gMainMenuBottomTab::OUTSIDE, "tabOutside", "OuterCityView", true},
						 {gMainMenuBottomTab::BATTLE, "tabBattle", "ChapterMapView", true},
						 {gMainMenuBottomTab::HERO, "tabHero", "HeroListView", false},
						 {gMainMenuBottomTab::BAG, "tabBag", "BagView", false}};

MainBottomView::MainBottomView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	for (auto &tab : tabs)
		child(tab.node)->find<Button>("btnTab")->setClickCallback([this, index = tab.index] { choose(index); });
	setActive(gMainMenuBottomTab::CASTLE);
}

void MainBottomView::choose(int index)
{
	if (index == active_)
		return;
	auto &tab = *std::find_if(std::begin(tabs), std::end(tabs), [&](auto &one) { return one.index == index; });
	if (!tab.isScene || !Screens::find(tab.view)) { // what isn't there yet leaves the player where he is
		gUIMgr->show(tab.view);
		return;
	}
	auto open = gUIMgr->getStack();
	for (auto view = open.rbegin(); view != open.rend(); ++view)
		if (*view && *view != gUIMgr->getSceneView())
			gUIMgr->close(*view, true);
	setActive(index);
	gUIMgr->showScene(tab.view);
	send("MESSAGE_MAINBOTTOM_SWITCH_ACTION", {{"index", index}});
}

void MainBottomView::setActive(int index, bool cacheActive)
{
	if (!cacheActive)
		before_ = active_;
	active_ = index;
	for (auto &tab : tabs) {
		Ref<Node> place = child(tab.node);
		bool isActive = tab.index == index;
		place->find("bgActive")->setVisible(isActive);
		place->find("icon")->setScale(isActive ? 1.15 : 1);
	}
}

void MainBottomView::setIMForeActive() { setActive(before_, true); }

void MainBottomView::setStyle(int style) { child("bgBottom")->setVisible(style != 2); }

constexpr double slideSeconds = 0.25, slideWay = 160;

void MainBottomView::playShowAction()
{
	nodeBar->stopAllActions();
	nodeBar->setPositionY(child("placeShown")->getPositionY() - slideWay);
	nodeBar->run(eased(moveBy(slideSeconds, {0, slideWay}), "EaseSineOut"));
}

void MainBottomView::playHideAction()
{
	showDirectly();
	nodeBar->run(sequence({moveBy(slideSeconds, {0, -slideWay}), call([this] { node.setVisible(false); })}));
}

void MainBottomView::showDirectly()
{
	nodeBar->stopAllActions();
	nodeBar->setPositionY(child("placeShown")->getPositionY());
}

} // namespace game
