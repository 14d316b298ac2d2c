/*
 * Fills a record's cell with rows near the view and reuses the row nodes that leave it. onCell()
 * first gives rows out of range to the pool, so that the places it fills next can take them, and
 * onGiveBack() hands over the rest when the cell goes.
 */
#include "app/game/commonView/lists/ListRows.h"

#include <stdexcept>

namespace game {

ListRows::ListRows(commonScrollView &of, Options options) : ListPart(of), options_(std::move(options))
{
	if (options_.height <= 0 || !options_.make || !options_.rowCount)
		throw std::logic_error("rows need a height, cells and their number");
}

void ListRows::onCell(Node &cell, size_t index)
{
	auto shown = list.shown();
	double around = (shown.high - shown.low) / 2, base = list.span(index).low + options_.paddingBottom,
		   step = options_.height + options_.space;
	auto &rows = rows_[index];
	int count = options_.rowCount(index);
	// Half a view more counts at both ends: with 0 to 1000 shown, rows that begin at up to 1500
	// are made.
	auto isSeen = [&](int place) {
		double low = base + place * step;
		return low + options_.height >= shown.low - around && low <= shown.high + around;
	};
	std::erase_if(rows, [&](auto &row) {
		if (row.second && isSeen(row.first))
			return false;
		spare_.give(row.second);
		return true;
	});
	for (int place = 0; place < count; place++) {
		if (rows.contains(place) || !isSeen(place))
			continue;
		Ref<Node> row = spare_.take();
		if (!row)
			row = options_.make();
		// A spare row may still hang in another record's cell.
		if (!row->getParent())
			cell.addChild(row);
		else if (row->getParent() != &cell)
			row->moveTo(cell);
		row->setVisible(true);
		Size size = row->getContentSize();
		Point anchor = row->getAnchorPoint();
		row->setPosition(anchor.x * size.width, options_.paddingBottom + place * step + anchor.y * size.height);
		rows[place] = row;
		// Places count from the lowest, fill's rows from the highest: of 5 rows, place 0 is row 5
		// and place 4 is row 1.
		options_.fill(*row, index, count - place);
	}
}

void ListRows::onGiveBack(Node &, size_t index)
{
	if (auto rows = rows_.extract(index))
		for (auto &[place, row] : rows.mapped())
			spare_.give(row);
}

NodeList ListRows::getAllSubNode() const
{
	NodeList all;
	for (auto &[record, rows] : rows_)
		for (auto &[place, row] : rows)
			if (row)
				all.push_back(row);
	return all;
}

} // namespace game
