#pragma once

#include "app/game/commonView/lists/commonScrollView.h"

namespace game {

// Lets a vertical list show groups: each record's cell has a head, and below it rows with cells of their own,
// made only for those that can be seen. The record's size, as its cell measures it, includes them.
//
//	list->add(std::make_unique<ListRows>(*list, ListRows::Options{.rowCount = ..., .make = ..., .fill = ..., .height = 120}));
class ListRows : public ListPart {
public:
	struct Options {
		std::function<int(size_t record)> rowCount; // often asked; records count from 0
		std::function<Ref<Node>()> make;
		std::function<void(Node &cell, size_t record, int row)> fill; // rows count from 1, the highest
		double height = 0, paddingBottom = 0, space = 0;              // of a row; below the lowest; between two
	};
	ListRows(commonScrollView &of, Options options);
	NodeList getAllSubNode() const; // those that are shown

	void onCell(Node &cell, size_t index) override;
	void onGiveBack(Node &cell, size_t index) override;

private:
	Options options_;
	std::map<size_t, std::map<int, Ref<Node>>> rows_; // by record, then from the lowest
	CellPool spare_;
};

} // namespace game
