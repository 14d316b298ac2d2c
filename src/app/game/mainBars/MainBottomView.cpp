#include "app/game/mainBars/MainBottomView.h"

#include "app/common/button/HintButton.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/UIMgrAux.h"
#include "app/game/mainBars/showPage.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<MainBottomView> mainBottomViewScreen{"MainBottomView"};

struct Tab_ {
	int index;
	const char *node, *view;
	int hint;
};
constexpr Tab_ tabs[] = {{gMainMenuBottomTab::CASTLE, "tabCastle", "MainCityView", gHintType::CASTLE},
						 {gMainMenuBottomTab::OUTSIDE, "tabOutside", "OuterCityView", gHintType::OUTSIDE},
						 {gMainMenuBottomTab::BATTLE, "tabBattle", "ChapterMapView", gHintType::BATTLE},
						 {gMainMenuBottomTab::HERO, "tabHero", "HeroListView", gHintType::HERO},
						 {gMainMenuBottomTab::BAG, "tabBag", "BagView", gHintType::BAG}};

constexpr const char *effectNode = "effect"; // what a skin lets play on a tab

MainBottomView::MainBottomView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	for (auto &tab : tabs) {
		auto btnTab = child(tab.node)->find<Button>("btnTab");
		btnTab->setClickCallback([this, index = tab.index] { choose(index); });
		HintButton::extend(btnTab, tab.hint);
		child(tab.node)->find("iconLock")->setVisible(!Screens::find(tab.view));
	}
	if (auto effect = SkinMgr::getMainBottomBtnEffect(); effect.button)
		addEffect(*child(tabs[effect.button - 1].node), effect);
	setActive(gMainMenuBottomTab::CASTLE);
}

void MainBottomView::addEffect(Node &tab, const SkinDef::ButtonEffect &effect)
{
	Ref<Node> icon = tab.find("icon"),
			  playing =
				  ZadaDPlayCreatorAnim(*this, {.layout = effect.name, .addToObj = &tab, .targetName = effectNode, .loop = true})
					  .node;
	playing->setPosition(icon->getPosition() + effect.pos);
	icon->setVisible(!effect.isHideIcon);
}

void MainBottomView::choose(int index)
{
	auto &tab = *std::find_if(std::begin(tabs), std::end(tabs), [&](auto &one) { return one.index == index; });
	if (auto front = gUIMgr->getStackTop(); index == active_ && front && front->_name == tab.view)
		return;
	if (!Screens::find(tab.view))
		return ZadaDShowMsgTip(i18nt(SystemUnlockCtrl::notHereYet));
	ctrl<SourceMgr>().setSource(SourceMgr::SourceType::MainBottom);
	if (!UIMgrAux::showMainScene(tab.view)) { // the others, and what isn't there yet, open over the scene
		UIMgrAux::showPage(tab.view);
		return;
	}
	showDirectly(); // it left with a page and slides in again: the next tap would miss it
	setActive(index);
	send("MESSAGE_MAINBOTTOM_SWITCH_ACTION", {{"index", index}});
}

void MainBottomView::setActive(int index, bool cacheActive)
{
	if (!cacheActive)
		before_ = active_;
	active_ = index;
	auto fonts = SkinMgr::getMainBottomBtnFontModle();
	for (auto &tab : tabs) {
		Ref<Node> place = child(tab.node);
		bool isActive = tab.index == index;
		if (auto pictures = SkinMgr::getMainBottomBtnRes(int(&tab - tabs) + 1); !pictures.empty())
			static_cast<Sprite &>(*place->find("icon")).setSpriteFrame(pictures[isActive], false);
		place->find<Label>("txtName")->setFontModelName(isActive ? fonts.pressed : fonts.normal);
		place->find("bgActive")->setVisible(isActive);
		place->find("btnTab")->as<HintButton>()->setFunctionType(isActive ? 0 : tab.hint); // who is there sees what waits
		for (const char *part : {"icon", effectNode})
			if (Ref<Node> shown = place->find(part))
				shown->setScale(isActive ? 1.15 : 1);
	}
}

void MainBottomView::setIMForeActive()
{
	setActive(before_, true);
}

void MainBottomView::setStyle(int style)
{
	child("bgBottom")->setVisible(style != 2);
}

constexpr double sinkSeconds = 0.25, sinkWay = 160;

void MainBottomView::playShowAction()
{
	showDirectly();
	nodeBar->setPositionY(nodeBar->getPositionY() - sinkWay);
	nodeBar->run(
		sequence({eased(moveBy(sinkSeconds, {0, sinkWay}), "EaseSineOut"), call([this] { nodeBar->as<Aligned>()->align(); })}));
}

void MainBottomView::playHideAction()
{
	showDirectly();
	nodeBar->run(sequence({moveBy(sinkSeconds, {0, -sinkWay}), call([this] { node.setVisible(false); })}));
}

void MainBottomView::showDirectly()
{
	nodeBar->stopAllActions();
	nodeBar->as<Aligned>()->align(); // the window may have another size since it slid away
}

} // namespace game
