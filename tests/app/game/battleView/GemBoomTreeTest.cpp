#include "app/game/battleView/gems/GemBoomTree.h"

#include <gtest/gtest.h>

using engine::Value;
using game::GemBoomTree;

namespace {

// A board of plain ice gems but for these; all that the special ones reach goes.
struct GemBoomTreeTest : testing::Test {
	void put(int row, int col, int64_t gem) { all_[(row - 1) * 7 + col] = gem; }
	std::vector<GemBoomTree> grow(const std::vector<std::pair<int, int>> &triggered)
	{
		Value list = Value::list(), went = Value::list();
		for (int i = 1; i <= 35; i++)
			list.push(all_.contains(i) ? all_[i] : 20100);
		board.initBoardData(list);
		for (auto [row, col] : triggered)
			went.push(Value::table({{"row", row}, {"col", col}}));
		auto boomList = board.getAllGems();
		for (auto &gem : boomList)
			gem->hitPoints = -1;
		return GemBoomTree::grow(board, boomList, went);
	}
	static std::string cells(const std::vector<GemBoomTree> &trees)
	{
		std::string text;
		for (auto &tree : trees)
			text += std::to_string(tree.gem->row) + std::to_string(tree.gem->col) + (tree.isActive ? "! " : " ");
		return text;
	}
	game::ClientGemBoard board;

private:
	std::map<int, int64_t> all_;
};

} // namespace

TEST_F(GemBoomTreeTest, ASpecialGemCarriesOnOnceWhereItWasReachedFirst)
{
	put(3, 3, 10101); // fire, its four neighbours
	put(3, 4, 40102); // dark, its four corners: reached by the first
	put(2, 3, 50101); // reached by both
	auto trees = grow({{3, 3}, {2, 3}, {3, 4}});
	EXPECT_EQ(cells(trees), "33! ");
	EXPECT_EQ(cells(trees[0].reached), "43 34! 23! 32 ");
	EXPECT_EQ(cells(trees[0].reached[1].reached), "45 25 23 43 "); // it goes off only once
}

TEST_F(GemBoomTreeTest, LightningSweepsClockwiseFromBelowAndFliesOncePerElement)
{
	put(3, 4, 10103);
	for (auto [row, col] : {std::pair(5, 4), {4, 4}, {3, 6}, {1, 4}, {2, 3}})
		put(row, col, 10100);
	put(1, 1, 10103); // as fiery, and set off by itself too
	put(5, 7, 40104); // along the diagonals: none of its own
	auto trees = grow({{3, 4}, {5, 7}, {1, 1}});
	EXPECT_EQ(cells(trees), "34! 57! ");
	EXPECT_TRUE(trees[0].throwsLightning);
	EXPECT_FALSE(trees[1].throwsLightning);
	EXPECT_EQ(cells(trees[0].reached), "23 11! 44 54 36 14 ");
	EXPECT_FALSE(trees[0].reached[1].throwsLightning);
}
