/*
 * Shortens a box to what its list needs, by taking the same number of points off the recorded
 * height of each part but the list. open() restores the layout, looks for the list and starts a
 * timer, on which follow() measures again and cuts less once the list needs more. cut_ holds the
 * points taken off now, leastCut_ the smallest cut since open(), also across pages. When the list
 * is no longer shown, the parts are forgotten and later ticks look for another list.
 */
#include "app/common/ui/boxShape.h"

#include "app/game/commonView/lists/neededHeight.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

constexpr double worthCutting = 30; // less air than that may stay
constexpr double hintBelow = 24, hintFromEdge = 22;

void findLists(const Node &in, std::vector<Ref<ScrollView>> &found)
{
	for (auto &child : in.getChildren()) {
		if (!child->isVisible())
			continue;
		// A scroll view ends the search on its branch, so lists inside its rows are not found.
		if (auto list = dynamic_cast<ScrollView *>(child.get())) {
			if (list->getDirection() == ScrollView::vertical)
				found.emplace_back(list);
		} else {
			findLists(*child, found);
		}
	}
}

// How much of its height the list has something to show in.
double neededHeight(const ScrollView &list)
{
	// A list that scrolls needs its whole inner height; otherwise a NeededHeight on it decides,
	// and only then its children. With an inner height of 400 and the lowest visible child at y
	// 150, that gives 250.
	double inner = list.getInnerContainerSize().height;
	if (inner > list.getContentSize().height + 1)
		return inner;
	if (auto needed = list.has<NeededHeight>())
		return needed->points;
	double lowest = inner;
	for (auto &child : list.getInnerContainer()->getChildren())
		if (child->isVisible())
			lowest = std::min(lowest, child->box().y);
	return inner - lowest;
}

double leastHeight(const ScrollView &list)
{
	auto needed = list.has<NeededHeight>();
	return needed ? needed->least : NeededHeight::emptyNote;
}

} // namespace

void BoxShape::open()
{
	restore();
	leastCut_.reset();
	isPaged_ = false;
	if (!keepsHeight_)
		findList();
	follow();
	if (!timer_)
		timer_ = node.schedule([this](double) { follow(); });
}

void BoxShape::restore()
{
	// Has to come before letGo(), which clears the parts that cut() resizes.
	if (cut_.value_or(0) > 0)
		cut(0);
	letGo();
	node.unschedule(std::exchange(timer_, 0));
}

void BoxShape::letGo()
{
	for (auto &part : parts_)
		if (auto aligned = part.node->has<Aligned>())
			aligned->align();
	if (std::exchange(listOff_, false) && !parts_.empty())
		static_cast<ScrollView &>(*parts_.back().node).setTouchEnabled(true);
	parts_.clear();
	cut_.reset();
}

// The one list that the box is about. With two of them side by side, or a short one among other things, the box keeps its height.
void BoxShape::findList()
{
	Ref<Node> box = node.find("nodeMain");
	if (!box || !box->isShown() || !box->find("bgMain") || box->getContentSize().height >= node.getContentSize().height)
		return;
	std::vector<Ref<ScrollView>> lists;
	findLists(*box, lists);
	std::sort(lists.begin(), lists.end(),
			  [](auto &a, auto &b) { return a->getContentSize().height > b->getContentSize().height; });
	double height = box->getContentSize().height;
	// With a least height of 200, a list of 230 is taken and one of 229 is not. Beside a list of
	// 400, a second one may be 200 high at most.
	if (lists.empty() || lists[0]->getContentSize().height < leastHeight(*lists[0]) + worthCutting ||
		(lists.size() > 1 && lists[1]->getContentSize().height > lists[0]->getContentSize().height / 2))
		return;
	Ref<Node> list = lists[0];
	std::vector<Ref<Node>> way; // from the box to the list
	for (Node *at = list.get(); at != box.get(); at = at->getParent())
		way.insert(way.begin(), Ref<Node>(at));
	// Parents go in before their children and the list last: cut() places a part by its parent's
	// new height, and parts_.back() is taken for the list.
	parts_.push_back({box, height, 0, false});
	for (auto &step : way) {
		Node &parent = *step->getParent();
		double whole = parent.getContentSize().height;
		Rect room = step->box();
		for (auto &child : parent.getChildren()) { // a ground below the list gets shorter with it
			Rect place = child->box();
			bool isGround = child != step && dynamic_cast<Sprite *>(child.get()) && place.y <= room.y + 4 &&
							place.top() >= room.top() - 4 && place.right() >= room.x + room.width / 2 &&
							place.x <= room.x + room.width / 2;
			if (isGround)
				parts_.push_back({child, place.height, whole - place.top(), false});
		}
		parts_.push_back({step, step->getContentSize().height, whole - room.top(), step == list});
	}
}

void BoxShape::follow()
{
	placeHint();
	if (parts_.empty() && isPaged_)
		findList();
	if (parts_.empty())
		return;
	auto &list = static_cast<ScrollView &>(*parts_.back().node);
	// A box that no longer has the height left by the last cut was resized elsewhere. With
	// isPaged_ false, no tick searches again until the next open().
	if (std::abs(parts_[0].node->getContentSize().height - (parts_[0].height - cut_.value_or(0))) > 0.5) {
		isPaged_ = false;
		return letGo(); // the screen shapes its box itself
	}
	if (!list.isShown() && node.isShown()) { // another page has come
		// Back to full height first, because findList() will record the heights it finds as those
		// of the layout.
		if (cut_.value_or(0) > 0)
			cut(0);
		letGo();
		isPaged_ = true;
		return;
	}
	double room = parts_.back().height, needed = std::max(neededHeight(list), leastHeight(list));
	// With a room of 500, a need of 300 cuts 200, while a need of 480 would save only 20 and cuts
	// nothing. An earlier cut of 150 caps the 200 at 150.
	double points = std::min(room - needed > worthCutting ? room - needed : 0, leastCut_.value_or(room));
	if (!cut_ || points < *cut_)
		cut(points);
	leastCut_ = points;
	if (*cut_ > 0 && list.isTouchEnabled()) {
		list.setTouchEnabled(false);
		listOff_ = true;
	} else if (*cut_ == 0 && std::exchange(listOff_, false)) {
		list.setTouchEnabled(true);
	}
}

void BoxShape::cut(double points)
{
	if (points == cut_.value_or(0)) {
		cut_ = points;
		return;
	}
	cut_ = points;
	for (auto &part : parts_) {
		Node &at = *part.node;
		// Taken from the recorded height, not the present one, so that repeated cuts don't add up.
		at.setContentSize(at.getContentSize().width, part.isList ? part.height : part.height - points);
		// Keeps the distance to the parent's upper edge: with a parent cut to 400 and a fromTop of
		// 40, the part's top comes to 360, whatever its anchor.
		if (&part != &parts_[0])
			at.setPositionY(at.getPositionY() + at.getParent()->getContentSize().height - part.fromTop - at.box().top());
	}
}

bool BoxShape::hasWayOut() const
{
	constexpr double widest = 300; // a larger one lies over the whole screen
	for (const char *name : {"btnClose", "btnCancel", "Button_close"})
		if (Ref<Button> button = node.find<Button>(name); button && button->isShown() && button->getContentSize().width < widest)
			return true;
	return false;
}

void BoxShape::placeHint()
{
	Ref<Node> place = node.find("nodeBottomTips"), paper = node.find("bgMain"), hint = place ? place->find("txtQuit") : nullptr;
	if (!hint || !paper || paper->getParent()->getScale() != 1)
		return;
	if (hasWayOut()) {
		// Remembers over later ticks that the hint was hidden here; one that was invisible anyway
		// is not shown again below.
		hintHidden_ |= hint->isVisible();
		hint->setVisible(false);
		return;
	}
	if (std::exchange(hintHidden_, false))
		hint->setVisible(true);
	double low = place->getParent()->toNode(paper->toWorld({0, 0})).y, y = std::max(hintFromEdge, low - hintBelow);
	Size size = paper->getContentSize(), said = hint->getContentSize();
	double x = place->getPositionX() + place->getParent()->toNode(paper->toWorld({size.width / 2, 0})).x -
			   place->getParent()->toNode(hint->toWorld({said.width / 2, 0})).x; // the window may have another width now
	if (std::abs(place->getPositionY() - y) > 0.5 || std::abs(place->getPositionX() - x) > 0.5)
		place->setPosition(x, y);
}

} // namespace game
