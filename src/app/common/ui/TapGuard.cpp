#include "app/common/ui/TapGuard.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/ui/basePanel.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/widget/Widget.h"

namespace game {

namespace {

constexpr double samePlace = 30;
constexpr int beforeScreens = -1;

bool areSame(const std::weak_ptr<View> &a, const std::weak_ptr<View> &b)
{
	return a.lock() == b.lock();
}

// A screen may let touches through to what lies below, and yet have buttons: isAny says that one of them would take this tap,
// isKept that nothing below would get it then.
struct Wish {
	bool isAny = false, isKept = false;
};
Wish wishAt(const Node &in, Point tap)
{
	Wish all;
	for (auto &child : in.getChildren()) {
		if (!child->isVisible())
			continue;
		if (auto widget = dynamic_cast<const Widget *>(child.get());
			widget && widget->isTouchEnabled() && widget->isEnabled() && widget->hits(tap)) {
			all.isAny = true;
			all.isKept |= widget->isSwallowTouches();
		}
		Wish inner = wishAt(*child, tap);
		all = {all.isAny || inner.isAny, all.isKept || inner.isKept};
	}
	return all;
}

} // namespace

TapGuard::TapGuard(Node &screens) : View(screens)
{
	screens.schedule([this](double) { look(); });
	auto began = [this](const Touch &touch) {
		if (holdsBack(touch.start)) // the first tap stays the last one that counted
			return true;
		lastTap_ = touch.start;
		reached_ = reachedAt(touch.start);
		new_.clear();
		changedSince_.reset();
		return false;
	};
	director().touches().listen(screens, {.began = began, .swallow = true, .priority = beforeScreens});
}

TapGuard::Screens TapGuard::reachedAt(Point tap) const
{
	Screens found;
	auto &children = node.getChildren();
	for (auto child = children.rbegin(); child != children.rend(); ++child) {
		auto view = (*child)->has<basePanel>();
		if (!view || view->closeLock || view->isClosed() || !(*child)->isVisible())
			continue;
		auto some = dynamic_cast<const TakesSomeTouches *>(&*view);
		bool keepsAll = (view->takesTouches() && !view->isTip()) || (some && some->takesTouch(tap));
		Wish wish = keepsAll ? Wish{true, true} : wishAt(**child, tap);
		if (wish.isAny)
			found.push_back(view->weak_from_this());
		if (keepsAll || (wish.isKept && view->_uiType != UIType::FuncMenu)) // the main bars act for the screen below them
			break;
	}
	return found;
}

void TapGuard::look()
{
	if (!lastTap_)
		return;
	Screens now = reachedAt(*lastTap_);
	std::erase_if(now, [this](auto &screen) {
		return std::any_of(reached_.begin(), reached_.end(), [&](auto &before) { return areSame(before, screen); });
	});
	if (!std::equal(now.begin(), now.end(), new_.begin(), new_.end(), areSame))
		newSince_ = director().scheduler().now();
	new_ = std::move(now);
}

bool TapGuard::holdsBack(Point tap)
{
	look();
	if (!lastTap_ || (tap - *lastTap_).length() > samePlace)
		return false;
	double now = director().scheduler().now();
	return (!new_.empty() && now - newSince_ < tooSoon) || (changedSince_ && now - *changedSince_ < tooSoon);
}

void TapGuard::screenHasChanged()
{
	if (auto guard = gUIMgr && gUIMgr->getRoot() ? gUIMgr->getRoot()->has<TapGuard>() : nullptr)
		guard->changedSince_ = director().scheduler().now();
}

} // namespace game
