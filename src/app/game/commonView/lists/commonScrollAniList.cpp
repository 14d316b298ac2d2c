/*
 * Fills a column of cells through a commonAutoScrollList and animates the ones that leave.
 * updateScrollAniData() starts a new fill; removeItem() shrinks a cell, lets those below move up
 * and then asks for a refresh. Both share fills_ and leaving_, by which the timers of a removal
 * notice that the list has been filled anew and do nothing.
 */
#include "app/game/commonView/lists/commonScrollAniList.h"

#include "engine/node/Actions.h"

namespace game {

commonScrollAniList::commonScrollAniList(Node &scrollView) : View(scrollView), list_(*scrollView.as<commonAutoScrollList>()) {}

void commonScrollAniList::updateScrollAniData(Cells cells, const Options &options)
{
	using List = commonAutoScrollList;
	leaving_.clear();
	fills_++;
	list_.pauseRefresh(false);
	list_.recyclingAll();
	content()->setVisible(true);
	cells.fill = [fill = std::move(cells.fill)](Node &cell, size_t index) {
		cell.setScale(1); // it may have shrunk away with another record
		fill(cell, index);
	};
	cellSize_ = {cells.size.width, cells.size.height + options.interval};
	list_.setChildOffset({0, options.interval * (1 - cells.anchor.y)}); // the interval is below a cell
	// Each cell brings its interval below it, so the last one's is taken off the bottom padding:
	// 10 and 10 leave 0.
	list_.updateScrollView(std::move(cells), {.cellSize = cellSize_,
											  .paddingTop = options.padding,
											  .paddingBottom = options.padding - options.interval,
											  .appearType = options.isPlayListAniForce ? List::AppearAniType::ForceFadeAppear
																					   : List::AppearAniType::FadeAppear,
											  .appearStartIndex = options.appearStartIndex,
											  .finishCallback = options.finishCallback});
}

void commonScrollAniList::removeItem(Node &cell, std::function<void()> refresh, double seconds)
{
	constexpr double drop = 30, shrunk = 0.75, apart = 0.015;
	int before = fills_;
	list_.finishAppearAction(); // a cell that is still coming in would come back
	// Finishing the appearance may run a callback that fills the list again, and then this removal
	// is dropped; a cell that is leaving already isn't removed twice.
	if (before != fills_ || !leaving_.insert(&cell).second)
		return;
	list_.pauseRefresh(true);
	NodeList below;
	for (const Ref<Node> &other : list_.getChildrenByUse())
		if (other->getPositionY() < cell.getPositionY())
			below.push_back(other);
	cell.setCascadeOpacityEnabledEx(true);
	cell.run(together({scaleTo(seconds, shrunk), fadeOut(seconds), moveBy(seconds, {0, -drop})}));
	node.after(seconds, [this, below, seconds, fill = fills_] {
		if (fill == fills_)
			moveUp(below, cellSize_.height, seconds);
	});
	// With the default 0.1 seconds, the last of 4 cells below arrives after 0.1 + 0.1 + 3 * 0.015
	// = 0.245; the refresh waits until 0.26.
	double arrived = 2 * seconds + apart * double(below.size());
	node.after(arrived, [this, refresh = std::move(refresh), gone = &cell, fill = fills_] {
		// Of several cells that leave together, only the last one's refresh is called.
		if (fill != fills_ || leaving_.erase(gone) == 0 || !leaving_.empty())
			return;
		list_.pauseRefresh(false); // it was the last one to leave
		refresh();
	});
}

Ref<Node> commonScrollAniList::getFirstChild() const
{
	Ref<Node> first;
	for (const Ref<Node> &cell : list_.getChildrenByUse())
		if (cell->isVisible() && (!first || cell->getPositionY() > first->getPositionY()))
			first = cell;
	return first;
}

NodeList commonScrollAniList::getListChildren() const
{
	return content()->getChildren();
}

void commonScrollAniList::hideNodeContent() const
{
	content()->setVisible(false);
}

void commonScrollAniList::moveUp(const NodeList &below, double height, double seconds)
{
	// Goes with apart in removeItem(): if it grew here alone, the refresh could come before the
	// cells have arrived.
	constexpr double apart = 0.015;
	for (size_t i = 0; i < below.size(); i++)
		if (below[i])
			below[i]->run(moveBy(seconds + apart * double(i), {0, height}));
}

} // namespace game
