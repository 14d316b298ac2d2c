/*
 * Drives a commonAutoScrollList whose cells fade in, and closes the gap when one is taken out.
 * removeItem plays the cell's leaving and then the rise of those below it; the caller's refresh
 * runs once the last of several leaving cells is through.
 */
#include "app/game/commonView/commonScrollAniList.h"

#include "engine/node/Actions.h"

namespace game {

commonScrollAniList::commonScrollAniList(Node &scrollView) : View(scrollView), list_(*scrollView.as<commonAutoScrollList>()) {}

void commonScrollAniList::updateScrollAniData(Cells cells, const Options &options)
{
	using List = commonAutoScrollList;
	// a cell that has shrunk away or is on its way serves another record now
	for (const Ref<Node> &cell : list_.getChildrenByUse()) {
		cell->stopAllActions();
		cell->setOpacity(255);
		cell->setScale(1);
	}
	// With the count at 0, a timer left from an earlier removal skips its refresh.
	leaving_ = 0;
	cellSize_ = {cells.size.width, cells.size.height + options.interval};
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
	NodeList below;
	// y grows upwards, so a smaller one lies further down.
	for (const Ref<Node> &other : list_.getChildrenByUse())
		if (other->getPositionY() < cell.getPositionY())
			below.push_back(other);
	leaving_++;
	cell.setCascadeOpacityEnabledEx(true);
	cell.run(together({scaleTo(seconds, shrunk), fadeOut(seconds), moveBy(seconds, {0, -drop})}));
	node.after(seconds, [this, below, seconds] { moveUp(below, cellSize_.height, seconds); });
	// Past the slowest riser: with 0.2 s and three cells below, the last arrives at 0.2 + 0.23 =
	// 0.43 s and refresh runs at 0.445 s.
	double arrived = 2 * seconds + apart * double(below.size());
	node.after(arrived, [this, refresh = std::move(refresh)] {
		if (leaving_ > 0 && --leaving_ == 0) // the last one to leave
			refresh();
	});
}

void commonScrollAniList::moveUp(const NodeList &below, double height, double seconds)
{
	constexpr double apart = 0.015;
	for (size_t i = 0; i < below.size(); i++)
		if (below[i])
			below[i]->run(moveBy(seconds + apart * double(i), {0, height}));
}

} // namespace game
