#pragma once

#include "app/game/developer/workshop/teams.h"

namespace game::developer {

// What many battles have come to, and between whom: a batch's record (battle/BattleBatch.h) with its teams.
struct BatchResult {
	Value battleData;
	Teams teams;
	FIELDS(battleData, teams)
};

// The record as tables that people read: a row a column of the board, an element, a combo.
struct BatchTables {
	struct Column {
		const char *title, *field;
	};
	struct Table {
		const char *title, *id;
		std::vector<Column> columns;
		const char *key; // the field by which rows are told apart
		std::vector<Value> rows;
	};
	explicit BatchTables(const Value &battleData);

	Value parsed; // the record with what it lacked, and colDataList, gemDataList, comboDataList
	std::vector<Table> tables;
	double winRate() const; // of 100

	struct SortBy {
		int column = 0;
		bool isDescending = false;
	};
	static void sort(Table &table, const std::vector<SortBy> &order); // what is equal in all: the larger key first

	static const std::vector<std::pair<const char *, const char *>> &heroCounters(); // title, field
};

} // namespace game::developer
