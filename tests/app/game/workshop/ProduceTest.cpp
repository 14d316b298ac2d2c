/*
 * Drives the workshop by touches: learning a recipe, then ordering, hurrying, repeating and
 * cancelling, an order whose answer gets lost, and the way there from a lost battle. The workshop
 * tests must call enter() first, since it logs in, shortens the waits and hands out ore. After
 * that, labels are checked on the screen and the stock on the server.
 */
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

using namespace game;

namespace {

constexpr int64_t ore = 225010001, thread = 225010002, ingots = 225020001, frostStone = 222010013;

// The workshop by touches. What is made there takes seconds.
struct ProduceTest : test::Battle {
	void enter()
	{
		logIn();
		// Recipes and research are cut to 20 seconds before the workshop opens, because the waits
		// and times below count on it; a recipe without research is left without.
		changeRows("synthesis", [](Value recipe) {
			recipe.set("seconds", 20);
			if (Value research = recipe["research"])
				research.set("seconds", 20);
		});
		server().player("player")->give({{ResourceTypeEnum::ITEM, ore, 100}});
		tap("btnProduce");
		wait(1);
	}
	void choose(const char *recipe)
	{
		tap(std::string(recipe) + "/btnRecipe");
		wait(0.5);
	}
	void answer(const char *button)
	{
		tap(button);
		wait(0.5);
	}
	int64_t has(int64_t item) { return server().player("player")->count({ResourceTypeEnum::ITEM, item}); }
};

} // namespace

TEST_F(ProduceTest, ARecipeIsLearnedAndWhatItMakesIsFetched)
{
	enter();
	answer("btnFetch"); // what Mira's people have cooked
	tapBeside();
	EXPECT_TRUE(isShown("labIdle"));
	answer("nodeTag/btnTagNormal"); // the last one: stones
	choose("recipe102030001");
	answer("TrainingResearchView/btnConfirm");
	EXPECT_EQ(text("labState"), "Being researched");
	answer("MainTopView/btnBack");
	EXPECT_FALSE(isShown("btnProduce/nodeHint"));
	wait(21);
	EXPECT_TRUE(isShown("btnProduce/nodeHint")) << "the time has come, and nobody has tapped";

	// Counted after the research has been paid, so the differences below come from the orders
	// alone.
	int64_t ores = has(ore), metal = has(ingots), stones = has(frostStone);
	answer("btnProduce");
	wait(1);
	answer("nodeTag/btnTagNormal");
	choose("recipe102030001");
	EXPECT_TRUE(isShown("TrainingResearchView/chooser")) << "it has been paid, and isn't offered again";
	tapBeside();
	answer("btnFetch");
	ASSERT_TRUE(isShown("TrainingResearchView")) << "it is known now";
	answer("btnExtra");
	answer("TrainingResearchView/btnAdd");
	// Two pieces at 20 seconds make 40, and the extra halves that to 20.
	EXPECT_EQ(text("TrainingResearchView/labTime"), "0m 20s") << "two in half the time";
	answer("TrainingResearchView/btnConfirm");
	EXPECT_EQ(text("labState"), "2 left");
	EXPECT_EQ(has(ore), ores - 8);
	EXPECT_EQ(has(ingots), metal - 1);

	answer("btnFinish");
	answer("ItemBuyTip/btnDefine");
	EXPECT_EQ(text("labState"), "All done!");
	answer("btnAgain");
	EXPECT_EQ(has(frostStone), stones + 2);
	tapBeside();
	EXPECT_EQ(text("labState"), "2 left");
	answer("btnCancel");
	answer("CommonMsgTip/btnDefine");
	// Repeating took another 8 ores and cancelling gave them back, so only the first order's 8 are
	// missing.
	EXPECT_EQ(has(ore), ores - 8);
	EXPECT_TRUE(isShown("labIdle"));
}

TEST_F(ProduceTest, AnOrderWhoseAnswerIsLostIsThereOnce)
{
	enter();
	int64_t threads = has(thread);
	choose("recipe102020001");
	server().add({.request = "produceAdd", .late = 60}); // heard, but never answered
	tap("TrainingResearchView/btnConfirm");
	server().dropAfter(0);
	wait(10); // the link heals
	EXPECT_EQ(text("labState"), "1 left");
	// Two threads are gone, not four: the order was taken once although its answer never came.
	EXPECT_EQ(has(thread), threads - 2);
}

TEST_F(ProduceTest, ADefeatLeadsToWhatWouldHaveHelped)
{
	begin(1000000);
	playUntil("RewardView");
	ASSERT_TRUE(isShown("RewardView"));
	wait(6);
	tap("RewardView/btnProduceItem");
	EXPECT_TRUE(waitFor("ProduceMainView", 20));
}
