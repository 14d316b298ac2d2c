#include "app/game/mainBars/topBarPanel.h"

#include "app/common/localized/i18n.h"
#include "app/game/mainBars/MainBottomView.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/base/Log.h"

namespace game {

topBarPanel::topBarPanel(Node &layout) : basePanel(layout)
{
	topBar_.nStyle = 2;
	if (Ref<Node> own = layout.find("titleBar")) {
		reportOnce("bars of " + layout.getName(),
				   layout.getName() +
					   ": its layout has a title bar of its own, and the main top bar stands there; let it stand on panelTopBar");
		own->removeFromParent();
	}
	if (Ref<Node> room = layout.find("roomOfTopBar"))
		room->removeFromParent();
	topBar_.hasBack = !layout.find("btnBack");
}

bool topBarPanel::isFront() const
{
	auto &stack = gUIMgr->getStack();
	for (auto view = stack.rbegin(); view != stack.rend(); ++view)
		if (*view && (*view)->_uiType != UIType::Box)
			return view->get() == this;
	return false;
}

void topBarPanel::recoverBars()
{
	if (isFront())
		recoverTopBar();
}

void topBarPanel::changed()
{
	if (topBarVisble && isFront())
		recoverTopBar();
}

void topBarPanel::setTopBarStyle(int style, const Value &title)
{
	topBar_.nStyle = style;
	setTopBarTitle(title);
}

void topBarPanel::setTopBarTitle(const Value &title)
{
	topBar_.sTitle = title.isNumber() ? i18nt(title) : title;
	changed();
}

void topBarPanel::setTopBarResType(std::vector<int64_t> ids)
{
	topBar_.resType = std::move(ids);
	changed();
}

void topBarPanel::setTopBarDetail(int introduceType)
{
	topBar_.detailType = introduceType;
	changed();
}

void topBarPanel::setIsTopBarSwallowRes(bool flag)
{
	topBar_.isSwallowRes = flag;
	changed();
}

void topBarPanel::showTopBar(bool show, bool animated)
{
	showsTopBar_ = topBarVisble = show;
	UIMgrAux::showTopView(show, animated, topBar_);
}

void topBarPanel::recoverTopBar()
{
	topBarVisble = showsTopBar_;
	if (!showsTopBar_) {
		UIMgrAux::showTopView(false, false);
		return;
	}
	UIMgrAux::showTopView(true, !gUIMgr->isVisible("MainTopView"), topBar_);
	updateAdaptionView();
}

// What is uncovered now brings the bar back, if it wants one.
void topBarPanel::leaveBars()
{
	if (std::exchange(topBarVisble, false))
		UIMgrAux::showTopView(false, false);
}

void topBottomBarPanel::setBottomBarSelect(int index, bool cacheActive)
{
	bottomBar_.index = index;
	bottomBar_.cacheActive = cacheActive;
	if (auto bar = gUIMgr->get<MainBottomView>(); bar && bottomBarVisible)
		bar->setActive(index, cacheActive);
}

void topBottomBarPanel::setBottomBarStyle(int style)
{
	bottomBar_.style = style;
	if (auto bar = gUIMgr->get<MainBottomView>(); bar && bottomBarVisible)
		bar->setStyle(style);
}

void topBottomBarPanel::showBottomBar(bool show, bool animated)
{
	showsBottomBar_ = bottomBarVisible = show;
	UIMgrAux::showBottomView(show, animated, bottomBar_);
}

void topBottomBarPanel::recoverBottomBar()
{
	bottomBarVisible = showsBottomBar_;
	UIMgrAux::showBottomView(showsBottomBar_, showsBottomBar_ && !gUIMgr->isVisible("MainBottomView"), bottomBar_);
}

void topBottomBarPanel::recoverBars()
{
	if (isFront())
		recoverBottomBar();
	topBarPanel::recoverBars();
}

void topBottomBarPanel::leaveBars()
{
	topBarPanel::leaveBars();
	if (std::exchange(bottomBarVisible, false))
		UIMgrAux::showBottomView(false, false);
}

} // namespace game
