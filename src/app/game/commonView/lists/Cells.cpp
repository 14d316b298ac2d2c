/*
 * Stores unused cells by kind and hands them out again. give() hides a cell and take() leaves it
 * hidden, so the taker must show it; destroy() also removes the stored cells from their parents.
 */
#include "app/game/commonView/lists/Cells.h"

namespace game {

void CellPool::give(const Ref<Node> &cell, int kind)
{
	if (!cell)
		return;
	cell->setVisible(false);
	cells_[kind].push_back(cell);
}

Ref<Node> CellPool::take(int kind)
{
	auto &cells = cells_[kind];
	while (!cells.empty()) {
		Ref<Node> cell = cells.back();
		cells.pop_back();
		if (cell)
			return cell;
	}
	return {};
}

bool CellPool::empty() const
{
	return std::all_of(cells_.begin(), cells_.end(), [](auto &kind) { return kind.second.empty(); });
}

void CellPool::destroy()
{
	forEach([](auto &cell) { cell->removeFromParent(); });
	cells_.clear();
}

} // namespace game
