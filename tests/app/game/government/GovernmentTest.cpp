/*
 * Plays a lord who decides on what his people ask, through the client's views and against the
 * test's own server. A test sets up the server's player, opens the throne with enter(), taps a
 * choice and closes what it brought with hear(). The outcome is read from the server's state, not
 * from the screen alone.
 */
#include "server/ResourceEnum.h"
#include "support/Game.h"

namespace {

struct GovernmentTest : test::Game {
	void enter()
	{
		logIn();
		tap("btnThrone");
		ASSERT_TRUE(waitFor("GovernmentMainView"));
		wait(1);
	}
	void hear() // what has come of an answer, until the next one stands there
	{
		ASSERT_TRUE(waitFor("GetItemWithTextView"));
		wait(5);
		tapBeside();
		wait(2);
	}
	server::Player &lord() { return *server().player("player"); }
	engine::Value state() { return lord().state("reportSync"); }
	int64_t own(int64_t id) { return lord().count({.id = id}); }
};

} // namespace

TEST_F(GovernmentTest, AWiseDecisionsPowerIsToldBeforeTheNextOneSpeaks)
{
	// Set before the login, so that the client begins with nine decisions behind it.
	lord().state("reportSync").set("decided", 9);
	enter();
	tap("btnNext");
	wait(1);
	tap("btnChoiceA");
	ASSERT_TRUE(waitFor("GetItemWithTextView"));
	EXPECT_TRUE(waitFor("NationalPowerUp"));
	wait(0.5);
	tapBeside();
	wait(1);
	ASSERT_TRUE(isShown("labName"));
	EXPECT_FALSE(isShown("NationalPowerUp")) << "it would lie on his words";
}

TEST_F(GovernmentTest, TheLordHearsHisPeople)
{
	// Pays away all his gold, so choice B is beyond him and decided stays 0.
	lord().pay({{.type = 1, .id = server::ResourceIDEnum::GOLD, .count = own(server::ResourceIDEnum::GOLD)}});
	enter();
	tap("btnNext");
	wait(1);
	EXPECT_EQ(text("labName"), "Greta the Baker");
	tap("btnChoiceB"); // for which he hasn't the gold
	wait(1);
	EXPECT_TRUE(isShown("TipsMainViews"));
	tapBeside();
	wait(1);
	EXPECT_EQ(state()["decided"], 0);

	// the answer is lost with the link, and what it has brought is still told, once
	int64_t food = own(server::ResourceIDEnum::FOOD);
	// The answer would come 60 seconds late and the link breaks before, so the server has decided
	// while the client hasn't heard.
	server().add({.request = "reportDecide", .late = 60});
	tap("btnChoiceA");
	wait(1);
	server().dropAfter(0);
	hear();
	EXPECT_EQ(state()["decided"], 1);
	int64_t brought = own(server::ResourceIDEnum::FOOD) - food;
	EXPECT_GT(brought, 0);
	wait(10);
	EXPECT_FALSE(isShown("GetItemWithTextView"));
	EXPECT_EQ(own(server::ResourceIDEnum::FOOD), food + brought);
	EXPECT_NE(text("labName"), "Greta the Baker") << "the next one has come in";

	tap("btnBack");
	wait(2);
	EXPECT_TRUE(isShown("btnThrone/nodeHint")) << "somebody stands there";
	tap("btnThrone");
	wait(1);
	// One decision is made already; five more bring the count to 6.
	while (state()["waitingReport"] != 0) {
		tap("btnChoiceA");
		hear();
	}
	EXPECT_EQ(state()["decided"], 6);
	EXPECT_TRUE(isShown("nodeNobody"));
	tap("btnBack");
	wait(2);
	EXPECT_FALSE(isShown("btnThrone/nodeHint"));
}
