#include "app/common/ui/UIMgr.h"

#include "app/common/ui/ClickEffectMgr.h"
#include "app/common/ui/LoadedImages.h"
#include "app/common/ui/PromptTips.h"
#include "app/common/ui/ScreenRoot.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/nodePools.h"
#include "app/common/ui/overlays.h"
#include "app/common/ui/uiDeque.h"
#include "app/constdef/SystemDef.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/base/Zones.h"
#include "engine/media/Audio.h"
#include "engine/node/Director.h"

#include <chrono>

namespace game {

UIMgr *gUIMgr = nullptr;

namespace {

constexpr UIType layersInOrder[] = {UIType::Scene, UIType::Panel, UIType::FuncMenu, UIType::Box,
									UIType::Plot,  UIType::Guide, UIType::SysBox,   UIType::Tip};

bool isStacked(UIType layer)
{
	return layer == UIType::Scene || layer == UIType::Panel || layer == UIType::Box;
}
int base(UIType layer)
{
	return static_cast<int>(layer);
}

const char *layerName(UIType layer)
{
	switch (layer) {
	case UIType::Scene: return "Scene";
	case UIType::Panel: return "Panel";
	case UIType::FuncMenu: return "FuncMenu";
	case UIType::Box: return "Box";
	case UIType::Plot: return "Plot";
	case UIType::Guide: return "Guide";
	case UIType::SysBox: return "SysBox";
	case UIType::Tip: return "Tip";
	default: return "none";
	}
}

} // namespace

struct UIMgr::Services {
	ClickEffectMgr clickEffects;
	uiDeque popups;
	instanceCacheMgr pools;
	imageManager sheets;
	PromptTips toasts;
};

UIMgr::UIMgr() : services_(std::make_unique<Services>())
{
	playSound = [](const std::string &cue) { audio().playName("common", cue, Audio::sound); };
}

UIMgr::~UIMgr()
{
	endLife();
}

void UIMgr::init(Node &scene)
{
	scene_ = Ref<Node>(&scene);
	root_ = scene.find("panelView");
	if (root_)
		root_->as<TapGuard>();
	director().scheduler().schedule(*this, [this](double) { liveBlur(); });
}

double UIMgr::now() const
{
	if (clock)
		return std::floor(clock());
	return std::floor(std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count());
}

// --- opening

UIMgr::ViewPtr UIMgr::showScene(const std::string &name, const ScreenArgs &args)
{
	if (tabBarPanel_ && tabBarPanel_->_name != name)
		close(tabBarPanel_);
	tabBarPanel_ = showBase(UIType::Scene, name, true, args);
	return tabBarPanel_;
}

UIMgr::ViewPtr UIMgr::showBase(UIType layer, const std::string &name, bool unique, const ScreenArgs &args)
{
	Zone zone("UIMgr.showBase");
	log("===showBase==== " + name);
	if (unique)
		if (auto open = mapName2Obj_.find(name); open != mapName2Obj_.end() && open->second) {
			ViewPtr view = open->second;
			if (view->node.isVisible())
				return view;
			bool isPage = view->_uiType == UIType::Panel || view->_uiType == UIType::Box;
			if (!isPage || view == getStackTop()) {
				view->node.setVisible(true);
				view->onShowBase(false);
				return view;
			}
			close(view, true); // a page covers it: it opens anew, in front of that, with what it is to show now
		}
	ui_[layer];
	bool cached = false;
	ViewPtr view = create(name, args, &cached);
	if (!view)
		return {};
	try {
		place(view, layer, name, unique, !cached);
	} catch (...) {
		createLock_.insert(name); // who comes to the front by its closing may open it again, and that would never end
		AtEnd unlock{[&] { createLock_.erase(name); }};
		close(view, true);
		throw;
	}
	checkAndCleanNodeFromCacheNode();
	return view;
}

void UIMgr::place(const ViewPtr &view, UIType layer, const std::string &name, bool unique, bool isNew)
{
	view->node.setVisible(true);
	view->_unique = unique;
	view->_uiType = layer;
	ui_[layer].push_back(view);
	if (unique) {
		mapName2Obj_[name] = view;
	} else {
		auto &list = multiMap_[name];
		list.push_back(view);
		view->_multi_index = list.size();
	}
	if (isNew && root_)
		root_->addChild(Ref<Node>(&view->node), base(layer));
	if (view->closeLock) // it has looked around and closed itself
		return;
	if (isStacked(layer))
		stack_.push_back(view);
	adaptZOrder(*view, true);
	hidePrePanel(*view);
	view->onShowBase(true);
	if (auto *root = dynamic_cast<ScreenRoot *>(&view->node))
		root->showWhenPainted(layer == UIType::Panel || layer == UIType::Scene);
}

UIMgr::ViewPtr UIMgr::create(const std::string &name, const ScreenArgs &args, bool *cached)
{
	if (!createLock_.insert(name).second)
		return {};
	// given back also when building fails, or the screen could never open again
	struct Unlock {
		std::set<std::string> &locks;
		const std::string &name;
		~Unlock() { locks.erase(name); }
	} unlock{createLock_, name};

	ViewPtr view = fromCache(name);
	if (cached)
		*cached = bool(view);
	bool reused = bool(view);
	if (!view)
		view = build(name);
	if (!view)
		return {};
	if (view->isCache() && !view->_recycleTime)
		view->_recycleTime = DEFAULT_LIFE_TIME;
	view->_createTime = now();
	view->_uiType = UIType::none;
	view->closeLock = false;
	view->node.setVisible(true);
	try {
		if (reused)
			view->listenAgain();
		view->onInitBase(args);
	} catch (...) {
		view->removeForGood();
		throw;
	}
	if (view->closeLock) { // there was nothing to show
		std::erase(viewsCache_, view);
		view->removeForGood();
		return {};
	}
	return view;
}

UIMgr::ViewPtr UIMgr::build(const std::string &name)
{
	const ScreenClass *type = Screens::find(name);
	if (!type) {
		reportOnce("screen " + name, "no screen is named " + name);
		type = Screens::find("NotAvailableView");
	}
	ViewPtr view = basePanel::build(*type);
	if (view)
		view->setViewName(name);
	return view;
}

UIMgr::ViewPtr UIMgr::fromCache(const std::string &name)
{
	auto found = std::find_if(viewsCache_.begin(), viewsCache_.end(), [&](auto &view) { return view && view->_name == name; });
	if (found == viewsCache_.end())
		return {};
	ViewPtr view = *found;
	viewsCache_.erase(found);
	return view;
}

void UIMgr::addPreLoadUI(const std::string &name, UIType layer)
{
	for (auto &view : viewsCache_)
		if (view && view->_name == name)
			return;
	if (!Screens::find(name))
		return;
	ViewPtr view = build(name);
	if (!view || !root_)
		return;
	view->_uiType = layer;
	view->_unique = true;
	if (view->isCache() && !view->_recycleTime)
		view->_recycleTime = DEFAULT_LIFE_TIME;
	view->_createTime = now();
	root_->addChild(Ref<Node>(&view->node), base(layer));
	putInCache(*view);
}

UIMgr::ViewPtr UIMgr::showOneByOne(const std::string &name, UIType layer, bool unique, const ScreenArgs &args)
{
	if (layer != UIType::Panel && layer != UIType::Box && layer != UIType::Tip)
		throw std::logic_error("only Panel, Box and Tip views open one by one");
	if (!bShowFirstQuene_) {
		bShowFirstQuene_ = true;
		return showBase(layer, name, unique, args);
	}
	uiQuene_[layer].push_back({name, layer, unique, args});
	return {};
}

void UIMgr::showOneByOneListener(basePanel &closed)
{
	if (showUIInQuene(closed._uiType))
		return;
	bShowFirstQuene_ = false;
	// A request whose layer has nothing open would wait for ever: it is next once no other view holds the queue.
	for (auto &[layer, queue] : uiQuene_)
		if (!queue.empty() && ui_[layer].empty()) {
			bShowFirstQuene_ = true;
			showUIInQuene(layer);
			return;
		}
}

bool UIMgr::showUIInQuene(UIType layer)
{
	auto queue = uiQuene_.find(layer);
	if (queue == uiQuene_.end() || queue->second.empty())
		return false;
	Request next = std::move(queue->second.front());
	queue->second.pop_front();
	showBase(next.layer, next.name, next.unique, next.args);
	return true;
}

// --- depth

void UIMgr::adapterMenuZOrder(basePanel &menu)
{
	for (auto view = stack_.rbegin(); view != stack_.rend(); ++view)
		if (*view && ((*view)->_uiType == UIType::Scene || (*view)->_uiType == UIType::Panel)) {
			menu.node.setLocalZOrder((*view)->node.getLocalZOrder() + 1);
			return;
		}
}

void UIMgr::adaptZOrder(basePanel &view, bool isOpen)
{
	auto &list = ui_[view._uiType];
	if (isOpen) {
		if (view._uiType == UIType::FuncMenu)
			adapterMenuZOrder(view);
		else
			view.node.setLocalZOrder(base(view._uiType) + 10 * static_cast<int>(list.size()));
		return;
	}
	int offset = view.node.getLocalZOrder() - base(view._uiType);
	if (offset < 10 || offset % 10 != 0)
		return;
	for (auto place = static_cast<size_t>(offset / 10); place <= list.size(); place++)
		if (list[place - 1])
			list[place - 1]->node.setLocalZOrder(base(view._uiType) + 10 * static_cast<int>(place));
}

void UIMgr::hidePrePanel(basePanel &view)
{
	if (!view.getIsHidePrePanel())
		return;
	double delay = nextDelayHideTime_.value_or(defaultDelayHideTime_);
	if (ScreenRoot::isPainting())
		delay = std::max(delay, ScreenRoot::longest);
	nextDelayHideTime_.reset();
	auto covered = stack_;
	auto menus = ui_[UIType::FuncMenu];
	covered.insert(covered.end(), menus.begin(), menus.end());
	for (auto &other : covered)
		if (other && other.get() != &view)
			other->delayHide(delay);
}

void UIMgr::recoverPrePanel(bool hid)
{
	if (ViewPtr top = getStackTop())
		top->onStackTop();
	if (!hid)
		return;
	std::vector<ViewPtr> uncovered;
	for (auto view = stack_.rbegin(); view != stack_.rend(); ++view)
		if (*view) {
			uncovered.push_back(*view);
			if ((*view)->getIsHidePrePanel())
				break;
		}
	for (auto view = uncovered.rbegin(); view != uncovered.rend(); ++view)
		if (*view) {
			(*view)->node.setVisible(true);
			(*view)->onShowBase(false);
		}
}

// --- closing

void UIMgr::close(const ViewPtr &asked, bool cleanup)
{
	ViewPtr view = asked; // the caller's may be one of the entries that go
	if (!view || view->closeLock)
		return;
	view->closeLock = true;
	log("===close==== " + view->_name);
	if (view == tabBarPanel_)
		tabBarPanel_ = {};
	auto layer = ui_.find(view->_uiType);
	if (layer == ui_.end()) {
		view->onDestroyBase(true, false);
		return;
	}
	bool hid = view->getIsHidePrePanel();
	bool isKnown = unregister(view);
	view->onDestroyBase(cleanup || !isKnown, false); // unknown: forgotten by closeAll() and closing by itself
	recoverPrePanel(hid);
}

bool UIMgr::unregister(const ViewPtr &view)
{
	std::erase(stack_, view);
	auto layer = ui_.find(view->_uiType);
	if (layer == ui_.end() || !std::erase(layer->second, view))
		return false;
	if (view->_unique) {
		if (auto named = mapName2Obj_.find(view->_name); named != mapName2Obj_.end() && named->second == view)
			mapName2Obj_.erase(named);
	} else {
		std::erase(multiMap_[view->_name], view);
	}
	adaptZOrder(*view, false);
	return true;
}

// A screen whose node was taken away past close(): what it hid comes back, and the back key reaches what lies below it.
void UIMgr::forget(basePanel &gone)
{
	ViewPtr view(&gone);
	if (view == tabBarPanel_)
		tabBarPanel_ = {};
	bool hid = view->getIsHidePrePanel();
	if (unregister(view) && root_ && root_->isRunning()) // else the whole scene goes
		director().scheduler().after(*this, 0, [this, hid] { recoverPrePanel(hid); });
}

void UIMgr::closeByName(const std::string &name, bool cleanup, std::optional<size_t> index)
{
	if (ViewPtr view = getByName(name, index))
		close(view, cleanup);
}

bool UIMgr::isExitUI() const
{
	for (UIType layer : {UIType::Scene, UIType::Panel, UIType::FuncMenu, UIType::Box, UIType::SysBox})
		if (auto list = ui_.find(layer); list != ui_.end() && !list->second.empty())
			return true;
	return false;
}

void UIMgr::closeAllImmediately(bool cleanup)
{
	for (UIType layer : {UIType::Scene, UIType::Panel, UIType::FuncMenu, UIType::Box, UIType::SysBox}) {
		Layer views = ui_[layer];
		for (auto &view : views) {
			std::erase(ui_[layer], view);
			std::erase(stack_, view); // else a box that closes with it would bring it back to the front
			if (view)
				view->onDestroyBase(cleanup, false);
		}
	}
	closeByName("ItemNewQuickLookTipView");
}

void UIMgr::closeAll(bool cleanup)
{
	Zone zone("UIMgr.closeAll");
	while (isExitUI()) // a closing view may open another
		closeAllImmediately(cleanup);
	if (cleanup)
		checkAndCleanNodeFromCacheNode(true);
	clear();
}

void UIMgr::closeAllExcept(const std::string &name, bool cleanup)
{
	if (!getByName(name))
		throw std::logic_error("closeAllExcept: " + name + " is not open");
	closeAllExceptA({name}, cleanup);
}

void UIMgr::closeAllExceptA(const std::vector<std::string> &names, bool cleanup)
{
	std::vector<ViewPtr> kept;
	for (auto &name : names)
		if (ViewPtr view = getByName(name); view && std::find(kept.begin(), kept.end(), view) == kept.end())
			kept.push_back(view);
	bool hid = false;
	for (UIType layer : {UIType::Scene, UIType::Panel, UIType::FuncMenu, UIType::Box, UIType::SysBox, UIType::Tip}) {
		Layer views = ui_[layer];
		for (auto view = views.rbegin(); view != views.rend(); ++view)
			if (*view && std::find(kept.begin(), kept.end(), *view) == kept.end()) {
				hid |= (*view)->getIsHidePrePanel();
				(*view)->onDestroyBase(cleanup, false);
			}
	}
	checkAndCleanNodeFromCacheNode(cleanup);
	clear();
	std::stable_sort(kept.begin(), kept.end(),
					 [](auto &a, auto &b) { return a->node.getLocalZOrder() < b->node.getLocalZOrder(); });
	for (auto &view : kept) {
		ui_[view->_uiType].push_back(view);
		if (isStacked(view->_uiType))
			stack_.push_back(view);
		if (view->_uiType == UIType::Scene)
			tabBarPanel_ = view;
		if (view->_unique) {
			mapName2Obj_[view->_name] = view;
		} else {
			multiMap_[view->_name].push_back(view);
			view->_multi_index = multiMap_[view->_name].size();
		}
	}
	recoverPrePanel(hid);
}

void UIMgr::clear()
{
	ui_.clear();
	mapName2Obj_.clear();
	multiMap_.clear();
	stack_.clear();
	tabBarPanel_ = {};
	createLock_.clear();
	uiQuene_.clear();
	bShowFirstQuene_ = bCantNavigate_ = false;
}

// --- asking

UIMgr::ViewPtr UIMgr::getByName(const std::string &name, std::optional<size_t> index) const
{
	if (auto list = multiMap_.find(name); list != multiMap_.end() && !list->second.empty()) {
		size_t place = index.value_or(list->second.size());
		return place >= 1 && place <= list->second.size() ? list->second[place - 1] : ViewPtr();
	}
	auto found = mapName2Obj_.find(name);
	return found == mapName2Obj_.end() ? ViewPtr() : found->second;
}

UIMgr::ViewPtr UIMgr::getPrePanel(const std::string &name) const
{
	ViewPtr view = getByName(name);
	if (!view)
		return getStackTop();
	for (size_t i = 1; i < stack_.size(); i++)
		if (stack_[i] == view)
			return stack_[i - 1];
	return {};
}

bool UIMgr::isVisible(const std::string &name) const
{
	ViewPtr view = getByName(name);
	return view && view->node.isVisible();
}

bool UIMgr::getViewVisibleForSysID(int sysID) const
{
	std::string name = SystemDef::getViewName(sysID);
	return !name.empty() && isVisible(name);
}

std::string UIMgr::getStackString() const
{
	std::string text;
	for (auto &view : stack_)
		if (view)
			text += "[" + view->node.getName() + " visible:" + (view->node.isVisible() ? "true" : "false") + "] ";
	return text;
}

void UIMgr::printState() const
{
	log("==================== UI管理器状态 ======================");
	log("=== 回退堆栈 ===");
	for (auto view = stack_.rbegin(); view != stack_.rend(); ++view)
		log("=== " + (*view)->_name);
	log("=== 回退堆栈 ===");
	log("");
	for (auto &[layer, views] : ui_) {
		std::string line;
		for (auto &view : views)
			line += view->_name + ", ";
		log(std::string("@@@ ") + layerName(layer) + " @@@");
		log("@@@ {" + line + "} @@@");
		log(std::string("@@@ ") + layerName(layer) + " @@@");
	}
	log("$$$ 管理中的映射表 $$$");
	int number = 0;
	for (auto &[name, view] : mapName2Obj_)
		log(std::to_string(++number) + ". " + name);
	log("$$$ 管理中的映射表 $$$");
	log("");
}

// --- the back key

static void goBack(basePanel &view)
{
	if (view.canNavigateBack())
		view.onNavigateBack();
}

void UIMgr::pressBackKey()
{
	if (isScreenCovered() || (isLoading && isLoading()))
		return;
	NodeList screens = root_->getChildren();
	for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
		auto *view = (*screen)->has<basePanel>();
		if (!view || view->closeLock || view->isClosed() || !(*screen)->isVisible() || isStacked(view->_uiType))
			continue;
		if (view->isTip()) // it alone closes
			return view->closePanel();
		if (view->customNavigateBackHandler())
			return;
		if (view->takesTouches() && view->_uiType != UIType::FuncMenu)
			return goBack(*view);
	}
	ViewPtr front = getStackFront();
	if (front && !front->customNavigateBackHandler() && front->_uiType != UIType::Scene && !bCantNavigate_)
		goBack(*front);
}

// Who hides nothing may have come beneath a box that was open before him.
UIMgr::ViewPtr UIMgr::getStackFront() const
{
	ViewPtr front = getStackTop();
	if (front && !front->getIsHidePrePanel())
		for (auto &view : stack_)
			if (view && view->node.isVisible() && view->node.getLocalZOrder() > front->node.getLocalZOrder())
				front = view;
	return front;
}

bool UIMgr::navigateBack(int levels, bool force)
{
	if (!force && ((isLoading && isLoading()) || bCantNavigate_))
		return false;
	for (int level = 0; level < levels; level++) {
		ViewPtr top = getStackTop();
		if (!top || top->_uiType == UIType::Scene || (!force && !top->canNavigateBack()))
			return false;
		top->onNavigateBack();
	}
	return true;
}

// --- the cache

void UIMgr::putInCache(basePanel &view)
{
	if (view.hasEnded())
		return;
	if (getByName(view._name)) { // a new one of that name is open already
		view.removeForGood();
		return;
	}
	view.node.setVisible(false);
	viewsCache_.push_back(ViewPtr(&view));
}

void UIMgr::checkAndCleanNodeFromCacheNode(bool force)
{
	bool isShort = isShortOfMemory && isShortOfMemory();
	if (isShort && !force) {
		log("检测到UI缓存需要清理--------------");
		force = true;
	}
	double time = now();
	auto views = std::exchange(viewsCache_, {});
	std::vector<ViewPtr> stay;
	for (auto &view : views) {
		if (!view)
			continue;
		if (force || time - view->_createTime > view->_recycleTime.value_or(DEFAULT_LIFE_TIME))
			view->removeForGood();
		else
			stay.push_back(view);
	}
	viewsCache_.insert(viewsCache_.begin(), stay.begin(), stay.end()); // an exit may have cached another
	if (isShort && freeResources)
		freeResources();
}

// --- the link to the server

void UIMgr::disconnect()
{
	for (UIType layer : layersInOrder) {
		Layer views = ui_[layer];
		for (auto &view : views)
			if (view)
				view->onDisconnect();
	}
}

void UIMgr::restore()
{
	for (UIType layer : layersInOrder) {
		Layer views = ui_[layer];
		for (auto &view : views)
			if (view) {
				if (view == getStackTop())
					view->recoverBars();
				view->onRestore();
			}
	}
}

void UIMgr::checkAndRecoverMgr()
{
	if (std::exchange(recovering_, true))
		return;
	director().scheduler().after(*this, 0.04, [this] {
		recovering_ = false;
		if (!stack_.empty() || !root_)
			return;
		std::string found = "[ui]:";
		for (auto &[layer, views] : ui_)
			for (auto &view : views)
				found += view->_name + "(" + std::to_string(base(layer)) + ");";
		found += "[mapName2Obj]:";
		for (auto &[name, view] : mapName2Obj_)
			found += view->_name + "(" + name + ");";
		found += "[nodeInRoot]:";
		auto children = root_->getChildren();
		for (auto &child : children)
			if (auto view = child->has<basePanel>()) {
				found += view->_name + ";";
				view->closePanel();
			}
		clear();
		if (creatMainView)
			creatMainView();
		if (onRecover)
			onRecover(found);
	});
}

// The top view may ask for a backdrop that is drawn again every frame from what lies below it.
void UIMgr::liveBlur()
{
	ViewPtr top = getStackTop();
	ViewPtr source = stack_.size() >= 2 ? stack_[stack_.size() - 2] : tabBarPanel_;
	for (auto &view : stack_)
		if (view && view != top)
			view->stopCustomRenderBGTimer();
	if (!source || !top || !top->getBlurBGRTRendering())
		return;
	if (top->hasBackdrop())
		top->startCustomRenderBGTimer(source);
}

} // namespace game
