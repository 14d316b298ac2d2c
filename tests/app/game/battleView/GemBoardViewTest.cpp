/*
 * Plays on boards laid out by hand and checks what the player sees of the gems: combo labels,
 * places after a fall, changes by skills and a change of skin. Each test starts with beginWith,
 * which logs in, begins the battle with the given gems and returns once the player may move. Taps
 * then go through the view's own conversion from row and column to a point, while the skill test
 * changes the board's data directly.
 */
#include "support/BattlePlayer.h"

#include "app/common/ui/UIMgr.h"

using engine::Value;

struct GemBoardViewTest : test::Battle {
	// A board that begins with these gems, column by column from above: f, i, n, d and h for the elements, 1 to 4 behind one for
	// what it sets off.
	void beginWith(std::string_view gems)
	{
		logIn();
		// A letter becomes its place in "findh" times 10000 plus 100, and a digit is added to the
		// gem before it, so it can't come first: "f1i3" gives 10101 and 20103. Spaces are skipped.
		// Value lists count from 1, hence size() as the index of the last.
		Value ids = Value::list();
		for (char sign : gems)
			if (size_t element = std::string_view("findh").find(sign); element != std::string_view::npos)
				ids.push(static_cast<int>(element + 1) * 10000 + 100);
			else if (sign != ' ')
				ids.set(static_cast<int64_t>(ids.size()), ids.at(static_cast<int64_t>(ids.size())).toInt() + sign - '0');
		ASSERT_TRUE(player().begin(902010005, ids));
		ASSERT_TRUE(player().waitForTurn());
	}
	void tapGem(int row, int col) { actor().tap(view().gemBoardView->convRL2PosWP(row, col)); }
};

TEST_F(GemBoardViewTest, AChainOfMatchesIsCountedAndMakesTheGemsStronger)
{
	beginWith("nihnd hidhn dfidh nfdni fhnhd dnhin idnhf");
	tapGem(5, 5);
	tapGem(4, 5); // three of fire; what closes the gap matches twice more
	// The labels are polled ten times a second for at most six seconds, and a pair is noted when
	// it differs from the last one noted. New gems may match by chance, so just the beginning of
	// the record is compared.
	std::string seen;
	for (int i = 0; i < 60 && !player().isMyTurn(); i++) {
		wait(0.1);
		if (isShown("comboLabel"))
			if (std::string now = text("comboLabel") + " " + text("hurtLabel") + ", "; !seen.ends_with(now))
				seen += now;
	}
	EXPECT_TRUE(seen.starts_with("2 1.1, 3 1.2, ")) << seen;
	EXPECT_GT(game::gemRead::getGemAttackSpeed(3, 3).maxSpeed, game::gemRead::getGemAttackSpeed(1, 3).maxSpeed);
}

TEST_F(GemBoardViewTest, ASpecialGemSetsOffAnotherOneAndAllOfThemEndWhereTheyBelong)
{
	beginWith("nihnd hidhn df1i3dh nfdni fhnhd dnhin idnhf");
	// Rows count from the bottom, so the third sign from above in a column of five is row 3 and
	// the fire over it is row 4.
	auto before = view().gemBoardView->getGemNodeByRC(3, 3); // ice, next to the fire that goes off
	ASSERT_TRUE(before && before->gem->isSpecial());
	tapGem(4, 3);
	ASSERT_TRUE(player().waitForTurn(30));
	auto &board = *view().gemBoardView;
	for (int row = 1; row <= 5; row++)
		for (int col = 1; col <= 7; col++) {
			auto gem = board.getGemNodeByRC(row, col);
			ASSERT_TRUE(gem) << row << "," << col;
			EXPECT_LT((gem->node.getPosition() - board.convRL2Pos(row, col)).length(), 0.01) << row << "," << col;
			EXPECT_EQ(gem->node.getScaleX(), 1);
			// A gem that has fallen must carry the name of its new cell, not of the one it left.
			EXPECT_EQ(gem->node.getName(), "gem_" + std::to_string(row) + "_" + std::to_string(col));
			EXPECT_NEAR(gem->nodeContainer->getScaleX(), 1, 0.15); // the last ones still spring
		}
}

TEST_F(GemBoardViewTest, AGemThatASkillFreezesOrLightsIsLikeOneThatCameSo)
{
	beginWith("nihnd hidhn dfidh nfdni fhnhd dnhin idnhf");
	auto &board = game::GameBattle::current()->gemClient->gemBoard;
	auto change = [&](int kind) {
		return board.changeGems(Value::list({Value::table({{"row", 2}, {"col", 3}, {"gemKindType", kind}})})).front();
	};
	// Both changes hit the same cell, so the second also shows that the ice of the first leaves no
	// hit points behind.
	game::GemPtr gem = change(2);
	EXPECT_EQ(gem->hitPoints, 1); // its ice
	EXPECT_FALSE(gem->isManualMovable());
	gem = change(4);
	EXPECT_EQ(gem->roundPoints, 5);
	EXPECT_EQ(gem->hitPoints, 0);
	EXPECT_TRUE(gem->isManualMovable());
}

TEST_F(GemBoardViewTest, AnotherSkinComesGemByGem)
{
	beginWith("nihnd hidhn dfidh nfdni fhnhd dnhin idnhf");
	game::gUIMgr->showBox("SettingMainView");
	wait(0.5);
	tap("btnGemSkin");
	EXPECT_EQ(game::gemRead::getGemIcon(1, 0, 1), "skin_3_gem_quad_fire");
	wait(0.3);
	// The icon's name changes at once, but the gems grow back in turn. This corner is still at
	// scale 0 when the first check comes.
	auto last = view().gemBoardView->getGemNodeByRC(1, 7); // the lower right corner
	EXPECT_EQ(last->node.getScale(), 0);
	wait(1.5);
	EXPECT_EQ(last->node.getScale(), 1);
	tapBeside();
	EXPECT_TRUE(player().isMyTurn());
	player().move();
	EXPECT_TRUE(player().waitForTurn());
}
