#pragma once

#include "app/game/battleView/gems/GemNode.h"
#include "app/game/developer/workshop/MovablePanel.h"

namespace game::developer {

// Which gems come first in the next battle: a palette of all gems and a board on which they are laid out. The queue goes column
// by column from the left, each from above.
class GemQueue {
public:
	static constexpr int rows = 5, columns = 7;
	GemQueue(Node &overlay, Point palette, Point board);

	// Boards as text for the console, row by row from below: "10101,nil,...". Boards are lists of {row, column, id}.
	struct Cell {
		int row = 0, col = 0, id = 0;
		bool operator==(const Cell &) const = default;
	};
	static std::string convertToSpawnListString(const std::vector<Cell> &boardData);
	static std::vector<Cell> convertToBoardData(std::string_view text);

	// The place of the queue's entry, both from 1.
	static std::pair<int, int> cellOf(int entry) { return {rows - (entry - 1) % rows, (entry - 1) / rows + 1}; }

	// A gem as the board shows it, in a node of that size.
	static Ref<Node> gemNode(int configID, double size);
	static void showGem(Node &gem, int configID); // 0: nothing

private:
	void tapCell(int row, int col);
	void setCell(int row, int col, int id);
	void store();
	void clear();

	struct Place {
		int id = 0;
		Ref<Node> gem;
	};
	Place cells_[rows][columns];
	int selectedGemCfgID_;
	Ref<Node> selectedGem_;
};

} // namespace game::developer
