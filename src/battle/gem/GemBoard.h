#pragma once

#include <optional>
#include <vector>

#include "battle/gem/Gem.h"

namespace battle {

class NRand;

// The rules of the gem board: which moves are accepted, what they burst, what comes after.
//
// The battle, the gem mini-game and the developer tools play on it. Remaining gems close the gaps
// upwards, towards the enemies, and new ones come in from the bottom edge. A move is carried out in
// the steps of eliminate(); who wants to look between them calls the steps himself.
class GemBoard {
public:
	struct Params {
		engine::Value eliminateWeightCfg; // a row of the weight table, or its weight list alone: [[faction, base, lines,
										  // accumulated, hero count]]
		engine::Value initWeightCfg;      // the weight list of the start board; missing: the row's own, else the same
		engine::Value heroNumList;        // heroes of each faction
		engine::Value gemSpawnList;       // configuration ids that come first, or a list of such lists; 0: as the weights say
		engine::Value boardData;          // a start board as packAllGemList() gives it
		engine::Value gemKindCfgs;        // rows of the gem kind table by kind
		NRand *nRand = nullptr;
	};
	struct Check {
		bool needShuffle = false;                  // no move is left
		const Gem *gem = nullptr, *gem2 = nullptr; // a move to hint at: swap the two, or tap the only one
	};

	GemBoard() { setSize(5, 7); }
	void setSize(int rows, int columns); // at most 64 cells
	void init(const Params &params);     // makes the start board
	void createBoard();                  // a start board: it never eliminates by itself and has a move
	void recycleAllGem();                // empties it
	// A board as it stands, matches and all. Without their rows, gems of special kinds move and match as plain ones do.
	void initBoardData(const engine::Value &allGemList, const engine::Value &gemKindCfgs = {});

	int numRow() const { return rows_; }
	int numCol() const { return cols_; }
	Gem *getGemByRC(int row, int col); // null: off the board, or no gem there
	const Gem *getGemByRC(int row, int col) const { return const_cast<GemBoard *>(this)->getGemByRC(row, col); }
	bool isSibling(const Gem &a, const Gem &b) const; // next to each other in a row or column
	engine::Value packAllGemList() const;             // the whole board, row 1 first
	int count(int faction) const;

	// Moves. An accepted one leaves its boom list behind, a refused one leaves the board as it was.
	bool exchangeGem(Gem *gem, Gem *gem2);
	GemBoard lookAhead() const;         // a copy to try moves on, which draws no random numbers
	void takeBack(Gem *gem, Gem *gem2); // undoes an exchange of which nothing has been applied yet: for looking ahead
	bool useGem(Gem *gem);              // sets a special gem off
	bool allBoom(bool ask = false);     // whether the board holds matches; unless only asked, they become the boom list
	bool destruct(const Gem &gem);      // bursts one gem, whatever it is
	Check needShuffle() const;

	int combo = 0;                                                     // matches since the last move
	const std::vector<Gem> &getBoomArray() const { return boomList_; } // as they were when hit
	const std::vector<Gem> &getTriggerBoomSList() const { return triggerBoomSList_; }
	struct Match {
		int length = 0, faction = 0; // 1: set off by a tap
	};
	const std::vector<Match> &getMatches() const { return matches_; }

	// What follows an accepted move, in this order.
	void applyBoomList();
	void cleanupAfterBoom();
	bool needCreateSpecialGems() const { return !specialGems_.empty(); }
	std::vector<Gem> createSpecialGems();
	void gemsDrop();
	void createNewGems();
	Check shuffleBoard(engine::Value &moveList); // appends [from, to, from, to...], cells counted as in packAllGemList()

	// All of the above, as the record that shows one step: combo, boomList, triggerBoomSList, specialGems,
	// nextBoom, allGemList, gem, gem2 and, when no move was left, bShuffle, shuffleMoveList, newGemList and
	// nextBoomAfterShuffle. Only after an accepted move.
	engine::Value eliminate();
	engine::Value refused();          // the same for a refused move: no boom list, the board and its hint pair
	void settle(engine::Value &step); // adds nextBoom, allGemList, hint pair and shuffle after any change of the board

	// Changes by effects.
	void setupGemKindType(Gem &gem, int kind);
	std::vector<Gem *> gems();

	// Set to an empty list, it takes a picture of the board (its cells, row 1 first) for every group
	// that is replaced while a start board is made.
	std::optional<std::vector<std::vector<Gem>>> debug_allGems_dealAutoEliminateOnInit;

private:
	using Cells = uint64_t; // a bit a cell
	struct Weights {
		struct Row {
			int faction = 0, base = 0, lines = 0, accumulated = 0, heroCount = 0;
		};
		std::vector<Row> rows;
		void read(const engine::Value &list);
	};
	struct Special {
		int index = 0, faction = 0, effect = 0;
	};

	Cells bit(int index) const { return Cells(1) << index; }
	int indexOf(const Gem &gem) const { return (gem.row - 1) * cols_ + gem.col - 1; }
	Cells ofFaction(int faction, bool onlyMatchable = true) const;
	Cells runs(Cells cells) const; // those that stand three or more in a line
	Cells horizontalRuns(Cells cells) const;
	Cells verticalRuns(Cells cells) const;
	Cells group(Cells from, Cells within) const; // what hangs together
	int longestRun(Cells cells) const;
	void expandBoom(Cells hit);
	void planSpecial(int faction, Cells cells);
	void put(int index, int faction);
	bool load(size_t index, int64_t packed); // false: no gem
	int drawFaction(const Weights &weights, int index);
	void drawKind(Gem &gem);
	void removeAutoEliminations();
	void avoidMatch(int index); // gives a gem another faction if it stands in a line
	void swapCells(int a, int b);
	void addHint(engine::Value &step, const Check &check) const;

	int rows_ = 0, cols_ = 0, nextId_ = 0;
	std::vector<Gem> cells_;
	std::vector<Gem> boomList_, triggerBoomSList_;
	std::vector<Special> specialGems_;
	std::vector<Match> matches_;
	int swapped_[2] = {-1, -1};
	Weights weights_, initWeights_;
	int heroNum_[8] = {}, sinceLast_[8] = {};
	std::vector<int64_t> spawn_;
	size_t spawned_ = 0;
	Params params_;
};

} // namespace battle
