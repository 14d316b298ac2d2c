/*
 * Keeps a list of waits and one view that serves them all. showLoading and closeLoading change the
 * list and the wait's timer; update then closes the view when the list is empty, or picks the wait
 * to tell and hands it to showView.
 */
#include "app/game/gameFlow/mgr/LoadingMgr.h"

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/LoadingDef.h"
#include "engine/node/Director.h"

namespace game {

LoadingMgr *gLoadingMgr = nullptr;

namespace {

const Manager<LoadingMgr> loadingMgrEntry{"LoadingMgr", Stage::BEFORE};

constexpr int ABOVE_VIEWS = 100;
constexpr const char *SHOWN = "showLoading1"; // a child of that name runs while the veil is up

std::string timerOf(const std::string &tag)
{
	return "timeOut" + tag;
}

} // namespace

LoadingMgr::~LoadingMgr()
{
	if (gLoadingMgr == this)
		gLoadingMgr = nullptr;
}

void LoadingMgr::s1()
{
	gLoadingMgr = this;
	// Asks the global and not a captured this, so the answer is false once the manager is gone.
	gUIMgr->isLoading = [] { return gLoadingMgr && gLoadingMgr->isShow(); };
}

void LoadingMgr::showLoading(const LoadingParam &param)
{
	// A tag that waits already moves to the end with its new values. Its old timer is stopped
	// below, or the earlier deadline would close the new wait.
	std::erase_if(waits_, [&](auto &wait) { return wait.tag == param.tag; });
	waits_.push_back(param);
	stop(timerOf(param.tag));
	// Without a positive timeOut the wait has no deadline.
	if (param.timeOut > 0)
		call(timerOf(param.tag), Tab{{"s1", [seconds = param.timeOut](Context &c) { c.call("s2", g_t::delay(seconds)); }},
									 {"s3", [this, tag = param.tag] { closeLoading(tag); }}});
	update();
	send("MESSAGE_UI_SHOW_LOADING", {{"isShow", true}});
}

void LoadingMgr::closeLoading(const std::string &tag)
{
	if (!std::erase_if(waits_, [&](auto &wait) { return wait.tag == tag; }))
		return;
	stop(timerOf(tag));
	update();
	send("MESSAGE_UI_SHOW_LOADING", {{"isShow", false}});
}

void LoadingMgr::clearLoading()
{
	for (auto &wait : std::exchange(waits_, {}))
		stop(timerOf(wait.tag));
	update();
}

bool LoadingMgr::isInWhiteList(std::string_view protocolName) const
{
	return whiteList_.contains(protocolName);
}

void LoadingMgr::setSwallowTouches(bool swallow)
{
	isSwallowing_ = swallow;
	if (view_)
		view_->setSwallowTouches(swallow);
}

void LoadingMgr::update()
{
	if (waits_.empty()) {
		stop(SHOWN);
		// view_ is null before close() runs.
		if (auto view = std::exchange(view_, nullptr))
			view->close();
		return;
	}
	if (!hasSub(SHOWN))
		call(SHOWN, Tab{{"event", g_t::empty_event}});
	// a wait that shows itself at once comes before those that hope to be over soon
	auto told = std::find_if(waits_.rbegin(), waits_.rend(), [](auto &wait) { return wait.innerDelay <= 0; });
	// Of A with innerDelay 0 and a later B with 2, A is told; were both 2, it would be B.
	showView(told == waits_.rend() ? waits_.back() : *told);
}

void LoadingMgr::showView(const LoadingParam &param)
{
	if (view_ && view_->getParam().tag == param.tag) {
		view_->continue_(param);
		return;
	}
	if (view_) {
		view_->onInit(param);
		return;
	}
	bool isCached = false;
	view_ = ViewRef<CommonLoading>(
		static_cast<CommonLoading *>(gUIMgr->create("CommonLoading", ScreenArgs::of(param), &isCached).get()));
	if (!view_)
		return;
	view_->setSwallowTouches(isSwallowing_);
	// create() may hand back a view that has its parent already.
	if (!view_->node.getParent())
		director().scene().addChild(Ref<Node>(&view_->node), ABOVE_VIEWS, "CommonLoading");
}

} // namespace game
