#include "app/common/ui/TapGuard.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/ui/basePanel.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

constexpr double samePlace = 30;
constexpr double longestPause = 5;  // seconds: no later tap belongs to the last one, and nothing needs to be watched any more
constexpr double longestWait = 1.5; // seconds, of somebody who taps on and on, for what has come under his finger
constexpr double thumb = 80;        // points by which he strays meanwhile
constexpr double steady = 0.75;     // seconds at most between two of his taps; who looks first takes longer
constexpr double remembered = 10;   // seconds since he has pressed what pays
constexpr double noticed = 5;       // seconds for which it has lain under his finger
constexpr int beforeScreens = -1;

Value idOf(const Node &node)
{
	return node.identity();
}

// In a list it is the button of that name in that record's row, whichever node that is now. The way back is one button on all
// screens, though some have their own.
Value idOf(const Widget &widget)
{
	if (widget.getName() == "btnBack")
		return widget.getName();
	Value id = widget.identity(), way = Value::list();
	for (const Node *node = &widget; node; node = node->getParent()) {
		way.push(node->getName());
		if (auto row = node->has<ShownRecord>()) {
			way.push(row->id);
			id = Value::list({way.clone(), idOf(*node->getParent())});
		}
	}
	return id;
}

// A screen may let touches through to what lies below, and yet have buttons: isAny says that one of them would take this tap,
// isKept that nothing below would get it then, isButton that it presses one.
struct Wish {
	bool isAny = false, isKept = false, isButton = false;
};
// The tap in its space: quicker than asking each for its own.
Wish wishAt(const Node &in, Point tap, std::vector<Value> &widgets, std::vector<Value> &paying)
{
	Wish all;
	auto &children = in.getChildren();
	for (size_t i = children.size(); i > 0 && !all.isKept; i--) {
		const Node &child = *children[i - 1];
		const Affine &place = child.transform();
		if (!child.isVisible() || place.a * place.d == place.b * place.c) // scaled to nothing
			continue;
		Point inChild = place.inverse()(tap);
		bool isHit = Rect{0, 0, child.getContentSize().width, child.getContentSize().height}.contains(inChild);
		if (!isHit && child.isClippingEnabled())
			continue;
		Wish inner = wishAt(child, inChild, widgets, paying);
		all = {all.isAny || inner.isAny, inner.isKept, all.isButton || inner.isButton};
		auto widget = isHit && !all.isKept ? dynamic_cast<const Widget *>(&child) : nullptr;
		if (!widget || !widget->isTouchEnabled() || !widget->isEnabled())
			continue;
		all = {true, widget->isSwallowTouches(), all.isButton || dynamic_cast<const Button *>(widget)};
		bool isList = dynamic_cast<const ScrollView *>(widget); // no tap does anything to a list itself
		if (!isList && !widget->has<EachTapCounts>())
			widgets.push_back(idOf(*widget));
		if (widget->has<Pays>())
			paying.push_back(idOf(*widget));
	}
	return all;
}

double now()
{
	return director().scheduler().now();
}

TapGuard *guard()
{
	return gUIMgr && gUIMgr->getRoot() ? gUIMgr->getRoot()->has<TapGuard>() : nullptr;
}

} // namespace

TapGuard::TapGuard(Node &screens) : View(screens)
{
	screens.schedule([this](double) { look(); });
	auto began = [this](const Touch &touch) {
		Reached reached = lookAt(touch.start);
		pause_ = now() - touchedAt_;
		bool isOnePlace = lastTouch_ && (touch.start - *lastTouch_).length() <= samePlace;
		isTappingAway_ = isOnePlace && pause_ < 1 && underFinger_.isFresh(noticed);
		isOneOfMany_ = isTappingAway_ && underFinger_.isFresh(longestWait - pause_); // his next tap is in time, too
		if (!isTappingOn(touch.start))
			firstOfMany_ = reached.isButton ? reached.paying : payingAround(touch.start);
		lastTouch_ = touch.start;
		touchedAt_ = now();
		finger_ = touch.id;
		if (isAtLastTap(touch.start) && isScreenNew())
			return true; // the first tap stays the last one that counted
		if ((isAtLastTap(touch.start) && isWidgetNew()) || !isMeant(reached.paying)) {
			director().touches().refuseTap(touch.id, samePlace); // a list may well be dragged by it
			return false;
		}
		lastTap_ = touch.start;
		tappedAt_ = now();
		screens_ = {.before = std::move(reached.screens)};
		widgets_ = {.before = std::move(reached.widgets)};
		changedSince_.reset();
		if (!reached.paying.empty()) {
			lastPaid_ = std::move(reached.paying);
			paidAt_ = now();
			if (std::ranges::find(firstOfMany_, lastPaid_.front()) != firstOfMany_.end())
				firstOfMany_ = lastPaid_; // of those that he has just missed, he meant this one
		}
		return false;
	};
	director().touches().listen(screens, {.began = began, .swallow = true, .priority = beforeScreens});
}

// --- what lies under the finger

TapGuard::Reached TapGuard::reachedAt(Point tap) const
{
	Reached found;
	auto &children = node.getChildren();
	for (auto child = children.rbegin(); child != children.rend(); ++child) {
		auto view = (*child)->has<basePanel>();
		if (!view || view->closeLock || view->isClosed() || !(*child)->isVisible())
			continue;
		auto some = dynamic_cast<const TakesSomeTouches *>(&*view);
		Wish wish = wishAt(**child, (*child)->toNode(tap), found.widgets, found.paying);
		found.isButton = found.isButton || wish.isButton;
		if ((view->takesTouches() && !view->isTip()) || (some && some->takesTouch(tap)))
			wish.isAny = wish.isKept = true;
		else if (view->_uiType == UIType::FuncMenu) // the main bars act for the screen below them
			wish.isKept = false;
		if (wish.isAny)
			found.screens.push_back(idOf(**child));
		if (wish.isKept)
			break;
	}
	return found;
}

TapGuard::Reached TapGuard::lookAt(Point tap)
{
	look();
	Reached reached = reachedAt(tap);
	underFinger_.look(reached.widgets);
	return reached;
}

// Whoever misses a button by less than he may stray sees it all the same.
TapGuard::Things TapGuard::payingAround(Point tap) const
{
	Things found;
	for (double far : {thumb / 2, thumb})
		for (Point way : {Point{1, 0}, {0.7, 0.7}, {0, 1}, {-0.7, 0.7}, {-1, 0}, {-0.7, -0.7}, {0, -1}, {0.7, -0.7}})
			std::ranges::move(reachedAt(tap + way * far).paying, std::back_inserter(found));
	return found;
}

void TapGuard::News::look(Things reached)
{
	std::erase_if(reached, [this](auto &one) { return std::find(before.begin(), before.end(), one) != before.end(); });
	if (reached != now)
		since = game::now();
	now = std::move(reached);
}

bool TapGuard::News::isFresh(double seconds) const
{
	return !now.empty() && game::now() - since < seconds;
}

void TapGuard::look()
{
	const Touch *touch = director().touches().running(finger_);
	if (touch ? touch->travel() > samePlace : now() - tappedAt_ > longestPause)
		lastTap_.reset();                 // who drags a list or a map sees what comes
	bool isSame = lastTap_ == lastTouch_; // else that touch did nothing
	if (!isSame && now() - touchedAt_ < longestPause)
		underFinger_.look(reachedAt(*lastTouch_).widgets);
	if (!lastTap_)
		return;
	Reached reached = reachedAt(*lastTap_);
	if (isSame)
		underFinger_.look(reached.widgets);
	screens_.look(std::move(reached.screens));
	widgets_.look(std::move(reached.widgets));
}

// --- taps

bool TapGuard::isTappingOn(Point tap) const
{
	return lastTouch_ && (tap - *lastTouch_).length() <= thumb && now() - touchedAt_ < steady;
}

bool TapGuard::isAtLastTap(Point tap) const
{
	return lastTap_ && (tap - *lastTap_).length() <= samePlace;
}

// Who goes back through many screens knows what the bar's button does on each of them.
bool TapGuard::isScreenNew() const
{
	constexpr double sameButton = 0.1;
	bool isSame = widgets_.now.empty() && !reachedAt(*lastTap_).widgets.empty();
	return screens_.isFresh(isSame ? sameButton : tooSoon);
}

bool TapGuard::isWidgetNew() const
{
	return widgets_.isFresh(tooSoon) || (changedSince_ && now() - *changedSince_ < tooSoon);
}

// What somebody who taps on would pay for, as Pays says.
bool TapGuard::isMeant(const Things &paying) const
{
	auto isIn = [](const Things &some, const Value &one) { return std::ranges::find(some, one) != some.end(); };
	return !underFinger_.isFresh(noticed) || std::ranges::all_of(paying, [&](const Value &one) {
		return isIn(firstOfMany_, one) || (isIn(lastPaid_, one) && now() - paidAt_ < remembered);
	});
}

bool TapGuard::holdsBack(Point tap)
{
	Reached reached = lookAt(tap);
	return (isAtLastTap(tap) && (isScreenNew() || isWidgetNew())) || (isTappingOn(tap) && !isMeant(reached.paying));
}

void TapGuard::screenHasChanged()
{
	if (auto all = guard())
		all->changedSince_ = now();
}

bool TapGuard::isOneOfMany()
{
	auto all = guard();
	return all && all->isOneOfMany_;
}

bool TapGuard::isTappingAway()
{
	auto all = guard();
	return all && all->isTappingAway_;
}

double TapGuard::pauseBeforeTap()
{
	auto all = guard();
	return all ? all->pause_ : longestPause;
}

} // namespace game
