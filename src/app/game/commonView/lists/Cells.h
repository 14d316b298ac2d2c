#pragma once

#include "app/common/ui/TapGuard.h"
#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <functional>
#include <map>
#include <typeindex>

namespace game {

// What a list shows: its records, and how a cell is made and filled for one of them. A cell is mostly a copy
// of a row of the screen's layout, with a class on it that fills it anew for each record:
//
//	class RankItem : public View {
//	public:
//		using Record = RankRecord;
//		explicit RankItem(Node &row);          // once: bind
//		void init(const RankRecord &record, int index); // often: fill; indices count from 1
//		static Size measureSize(const RankRecord &record); // only where sizes differ
//	};
//	list->updateScrollView(cellsOf<RankItem>(child("rankItem"), ranks));
struct Cells {
	size_t count = 0;
	std::function<Ref<Node>(size_t index)> make; // here and below they count from 0
	std::function<void(Node &cell, size_t index)> fill;
	std::function<Size(size_t index)> measure; // none: as large as the filled cell
	std::function<int(size_t index)> kind;     // cells serve only records of their own kind; none: all alike
	Size size;                                 // of a cell as it is made, and where it is held
	Point anchor;
	std::pair<const void *, std::type_index> type{nullptr, typeid(void)}; // former cells of another type aren't used again
};

template <class Cell> using FillCell = std::function<void(Cell &cell, const typename Cell::Record &record, int index)>;

// What tells a record from the others: a number of its own, or its first field, which says whom it is about; else its place, as
// long as none comes or goes.
template <class Record> Value idOfRecord(const Record &record, size_t index, size_t count)
{
	if constexpr (std::is_convertible_v<Record, Value>) {
		return record;
	} else if constexpr (requires { record.eachField(record, [](auto, auto &) {}); }) {
		Value id;
		Record::eachField(record, [&id](auto, auto &field) {
			if constexpr (std::is_convertible_v<decltype(field), Value>)
				id = id ? id : Value(field);
		});
		return id;
	} else {
		return Value::list({index, count});
	}
}

// The row itself is hidden; its copies are the cells. With fill the screen does what else a cell needs.
template <class Cell> Cells cellsOf(const Ref<Node> &row, std::vector<typename Cell::Record> records, FillCell<Cell> fill = {})
{
	using Record = typename Cell::Record;
	auto all = std::make_shared<const std::vector<Record>>(std::move(records));
	row->setVisible(false);
	Cells cells;
	cells.count = all->size();
	cells.size = row->getContentSize();
	cells.anchor = row->getAnchorPoint();
	cells.type = {row.get(), typeid(Cell)};
	cells.make = [row](size_t) { return row->clone(); };
	cells.fill = [all, fill = std::move(fill)](Node &node, size_t index) {
		Cell &cell = *node.as<Cell>();
		node.as<ShownRecord>()->id = idOfRecord((*all)[index], index, all->size());
		if constexpr (requires { cell.init((*all)[index], 1); })
			cell.init((*all)[index], static_cast<int>(index) + 1);
		if (fill)
			fill(cell, (*all)[index], static_cast<int>(index) + 1);
	};
	if constexpr (requires(const Record &record) { Cell::measureSize(record); })
		cells.measure = [all](size_t index) { return Cell::measureSize((*all)[index]); };
	if constexpr (requires(const Record &record) { Cell::nodeType(record); })
		cells.kind = [all](size_t index) { return Cell::nodeType((*all)[index]); };
	return cells;
}

// Cells that no record needs at the moment: hidden, and the last one given back is taken first.
class CellPool {
public:
	void give(const Ref<Node> &cell, int kind = 0);
	Ref<Node> take(int kind = 0); // nothing when there is none
	bool empty() const;
	void destroy();
	template <class F> void forEach(F callback) const
	{
		for (auto &[kind, cells] : cells_)
			for (auto &cell : cells)
				callback(cell);
	}

private:
	std::map<int, NodeList> cells_;
};

} // namespace game
