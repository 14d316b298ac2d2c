/*
 * Draws boards as text, makes moves on them and checks what matches, what bursts and what the
 * board looks like afterwards. Pictures become lists of gem codes that fill a board, either
 * through the Board helper with its own random numbers or directly by initBoardData. Rows count
 * from the bottom, so the last line of a picture is row 1.
 */
#include "battle/gem/GemBoard.h"

#include <gtest/gtest.h>

#include "battle/BattleAssistant.h"
#include "battle/NRand.h"
#include "battle/gem/GemMatchUtils.h"

using namespace battle;
using engine::Value;

namespace {

// A board from its picture, top row first. Small letters are fire, ice, nature, dark and holy gems, capitals
// their quad gems, '+' a fire penta-diagonal gem.
Value picture(std::string_view rows)
{
	Value data = Value::list();
	for (int row = 1; row <= 5; row++)
		for (int col = 0; col < 7; col++) {
			// A line takes 8 characters, 7 gems and the line break. Row 5 starts at 0 and row 1 at
			// 32. The list itself runs from row 1 upwards, so a gem's place in it is (row - 1) * 7
			// + column, counted from 1.
			char sign = rows[(5 - row) * 8 + col];
			// The plus sign has to be tested first, since it also sorts before 'a' and would pass
			// for a capital.
			int effect = sign == '+'  ? GemEffectTypeEnum::PENTA_DIAGONAL
						 : sign < 'a' ? GemEffectTypeEnum::QUAD
									  : GemEffectTypeEnum::NORMAL;
			size_t faction = sign == '+' ? 0 : std::string_view("findhFINDH").find(sign) % 5;
			data.push(EncodeGemConfigID(int(faction) + 1, GemKindTypeEnum::NORMAL, effect));
		}
	return data;
}

// The board is given the address of rand, so rand is declared first and outlives gems.
struct Board {
	NRand rand{7};
	GemBoard gems;
	explicit Board(const char *rows) { gems.init({.boardData = picture(rows), .nRand = &rand}); }
	bool swap(int row, int col, int row2, int col2)
	{
		return gems.exchangeGem(gems.getGemByRC(row, col), gems.getGemByRC(row2, col2));
	}
};

} // namespace

TEST(GemBoard, StartBoardsHaveAMoveAndDontEliminateByThemselves)
{
	NRand rand(1);
	GemBoard board;
	// also with one faction that all but rules out the others
	for (const Value &weights :
		 {Value(), Value::list({Value::list({1, 90000}), Value::list({2, 3}), Value::list({3, 3, 50, 50})})}) {
		board.init({.eliminateWeightCfg = weights, .nRand = &rand});
		for (int i = 0; i < 1000; i++) {
			board.createBoard();
			// No match may stand on a new board, and at least one move must exist. Both are asked
			// of 1000 boards for each set of weights.
			ASSERT_FALSE(board.allBoom(true)) << i;
			ASSERT_FALSE(board.needShuffle().needShuffle) << i;
			ASSERT_EQ(board.gems().size(), 35u);
		}
	}
}

TEST(GemBoard, AMoveThatMatchesNothingChangesNothing)
{
	Board board("findhfi\n"
				"ndhfind\n"
				"hfindhf\n"
				"indhfin\n"
				"ffindff");
	// Packed before the refused moves, so a swap that isn't fully taken back shows up at the end.
	Value before = board.gems.packAllGemList();
	EXPECT_FALSE(board.swap(1, 1, 1, 2)); // the same faction
	EXPECT_FALSE(board.swap(5, 1, 5, 2)); // no line
	EXPECT_FALSE(board.swap(1, 3, 1, 6)); // a line, but not next to each other
	EXPECT_FALSE(board.swap(1, 3, 0, 3)); // off the board
	// An ordinary gem has no effect to set off, so using it is refused too.
	EXPECT_FALSE(board.gems.useGem(board.gems.getGemByRC(1, 1)));
	EXPECT_EQ(board.gems.packAllGemList(), before);
}

TEST(GemBoard, TheBestMoveLeavesFrozenGemsAlone)
{
	constexpr int frozen = 2;
	Value kinds = Value::table(), board = picture("findhfi\nndhfind\nhfindhf\ninfhfin\nffifidh");
	kinds.set(frozen, Value::table({{"kind", frozen}, {"movable", 0}}));
	int moves = 0;
	// The move is never made; its gem is frozen in place instead. Each pass uses up one of 35
	// gems, so a 36th offer would have to move a frozen one. The loop ends when bestMove gives
	// nothing.
	for (; Value move = BattleAssistant::bestMove(board, kinds, [](const Gem &) { return 1; }); moves++) {
		ASSERT_LT(moves, 35);
		const Value &cell = move["opParam"]["curGem"]; // from now on it is frozen
		GemBoard gems;
		gems.initBoardData(board);
		Gem *gem = gems.getGemByRC(cell["row"].toInt(), cell["col"].toInt());
		gem->gemKindType = frozen;
		board = gems.packAllGemList();
	}
	// With fewer than two moves, no search would have found a move on a board that already has a
	// frozen gem.
	EXPECT_GT(moves, 1);
}

TEST(GemBoard, AFrozenGemIsFreeOnceItsIceHasBurst)
{
	constexpr int frozen = 2;
	Value kinds = Value::table({{frozen, Value::table({{"kind", frozen}, {"movable", 0}, {"hitPoints", 1}})}});
	for (int ice : {1, 0}) {
		Value board = picture("findhfi\nndhfind\nhfindhf\nindhfin\nffindff");
		// Place 10 is row 2, column 3: (2 - 1) * 7 + 3. The added million stands for ice that
		// hasn't burst, and with it the same swap must be refused.
		board.set(10, EncodeGemConfigID(GemFactionTypeEnum::FIRE, frozen, GemEffectTypeEnum::NORMAL) + ice * 1'000'000);
		GemBoard gems;
		gems.initBoardData(board, kinds); // below it lie two more of fire, and the third place
		EXPECT_EQ(gems.exchangeGem(gems.getGemByRC(2, 3), gems.getGemByRC(1, 3)), !ice);
	}
}

TEST(GemBoard, LongMatchesLeaveSpecialGemsWhereTheMoveEnded)
{
	struct Case {
		const char *rows;
		GemCoord from, to;
		// Four in a row make a QUAD, four in a column a QUAD_DIAGONAL, five in a row a PENTA. In
		// the last case a row and a column of three share the moved gem, which gives a
		// PENTA_DIAGONAL.
		int effect;
	} cases[] = {
		{"findhfi\nndhfind\nhfindhf\ninfhfin\nffihidh", {2, 3}, {1, 3}, GemEffectTypeEnum::NORMAL},
		{"findhfi\nndhfind\nhfindhf\ninfhfin\nffifidh", {2, 3}, {1, 3}, GemEffectTypeEnum::QUAD},
		{"hindhfi\nfdhfind\nhfindhf\nfndhfin\nfhnindh", {3, 2}, {3, 1}, GemEffectTypeEnum::QUAD_DIAGONAL},
		{"findhfi\nndhfind\nhfindhf\ninfhfin\nffiffdh", {2, 3}, {1, 3}, GemEffectTypeEnum::PENTA},
		{"nindhfi\nfdhfind\nhffndhf\nfndhfin\nfhnindh", {4, 1}, {3, 1}, GemEffectTypeEnum::PENTA_DIAGONAL},
	};
	for (const Case &c : cases) {
		Board board(c.rows);
		ASSERT_TRUE(board.swap(c.from.row, c.from.col, c.to.row, c.to.col)) << c.rows;
		Value made = board.gems.eliminate()["specialGems"];
		// Relies on NORMAL being 0: a match of three leaves no special gem.
		ASSERT_EQ(made.size(), c.effect ? 1u : 0u) << c.rows;
		if (!c.effect)
			continue;
		EXPECT_EQ(made.at(1)["gemEffectType"].toInt(), c.effect) << c.rows;
		EXPECT_EQ(made.at(1)["row"].toInt(), c.to.row);
		EXPECT_EQ(made.at(1)["col"].toInt(), c.to.col);
	}
}

TEST(GemBoard, SpecialGemsSetEachOtherOff)
{
	// the quad reaches the penta-diagonal gem, whose beams reach the quad in the corner
	Board board("findhfI\n"
				"ndhfind\n"
				"hfindhf\n"
				"inN+fin\n"
				"dhfindh");
	ASSERT_TRUE(board.gems.useGem(board.gems.getGemByRC(2, 3)));
	EXPECT_EQ(board.gems.getTriggerBoomSList().size(), 3u);
	// The quad takes itself and its four neighbours. The diagonals through row 2, column 4 cover 9
	// gems, 3 of them already counted, which adds 6. The corner quad has only two neighbours and
	// is itself counted, which adds 2.
	EXPECT_EQ(board.gems.getBoomArray().size(), 5u + 6 + 2);
	board.gems.eliminate();
	EXPECT_EQ(board.gems.gems().size(), 35u);
}

TEST(GemBoard, RemainingGemsRiseAndNewOnesComeFromBelow)
{
	Board board("findhfi\n"
				"ndfhind\n"
				"ffindhf\n"
				"indhfin\n"
				"dhfindh");
	auto id = [&](int row) { return board.gems.getGemByRC(row, 1)->gemId; };
	// Remembered by identity before the swap, because the gems change rows afterwards.
	int second = id(2), lowest = id(1), fourth = id(4);
	// Completes three fire gems in row 3, columns 1 to 3. In column 1 the gems of rows 1 and 2
	// then rise by one, while row 4 stays.
	ASSERT_TRUE(board.swap(4, 3, 3, 3));
	board.gems.eliminate();
	EXPECT_EQ(id(4), fourth);
	EXPECT_EQ(id(3), second);
	EXPECT_EQ(id(2), lowest);
}

TEST(GemBoard, AShuffleCanBeReplayedFromItsMoves)
{
	NRand rand(3);
	GemBoard board;
	board.init({.nRand = &rand});
	Value before = board.packAllGemList(), moves = Value::list();
	board.shuffleBoard(moves);
	Value replayed = before.clone();
	// The moves are a flat list of pairs, the old place and then the new one. Gems are read from
	// the untouched board before, so the order of the pairs doesn't matter.
	for (size_t i = 1; i < moves.size(); i += 2)
		replayed.set(moves.at(i + 1), before[moves.at(i)]);
	EXPECT_EQ(replayed, board.packAllGemList());
	EXPECT_GT(moves.size(), 20u);
}
