/*
 * Lets two players look at each other, one through the client and one through a bare connection.
 * Lena reads Mira's data while both are online and chooses a party; then her connection ends, and
 * Mira opens her card. A day later Mira looks at her own row in the ranking.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "server/World.h"
#include "support/Game.h"
#include "support/OtherPlayer.h"

using engine::Value;

namespace {
struct TwoPlayersTest : test::Game {};
} // namespace

TEST_F(TwoPlayersTest, SeeEachOtherAlsoWhileOneIsAway)
{
	logIn();
	int64_t mira = server().player("player")->uid(), lena = 0;
	{
		// Lives only in this block, so Lena's connection is gone when Mira looks at her. Her uid
		// is kept outside for that.
		test::OtherPlayer other(server(), "lena");
		lena = server().player("lena")->uid();
		server().player("lena")->lord().nickname = "Lena";
		auto seen = other.ask("playeInfoGet", Value::table({{"uid", mira}})).content;
		EXPECT_EQ(seen["playeInfo"]["nickname"], "Mira");
		EXPECT_TRUE(seen["playeInfo"]["isOnline"]);
		EXPECT_EQ(seen["strongLineup"].size(), 5u);
		// A party of a single hero, so that the card has one filled place and one empty one to
		// check.
		other.ask(
			"heroPartyReset",
			Value::table(
				{{"partyType", 2},
				 {"index", 1},
				 {"party", Value::table({{"heroInfos", Value::list({Value::table({{"posID", 2}, {"heroID", 200100045}})})}})}}));
	}
	wait(1);
	game::gUIMgr->show<game::PlayerInfoView>({.uid = lena});
	wait(1);
	EXPECT_EQ(text("PlayerInfoView/labName"), "Lena");
	EXPECT_EQ(text("labSeen"), "Last seen: Just now");
	EXPECT_TRUE(isShown("nodeHero1/labLevel"));
	EXPECT_FALSE(isShown("nodeHero2/labLevel")); // she has chosen one hero
	tap("nodeHero1/btnTouch");
	wait(1);
	EXPECT_TRUE(isShown("HeroHandbookDetail"));
	EXPECT_FALSE(isShown("HeroHandbookDetail/btnLevelUp")) << "it would be his own of the same number";
	game::gUIMgr->closeByName("HeroHandbookDetail");
	wait(1);
	tapBeside();

	// One day in seconds, 24 * 60 * 60.
	server().pass(86400);
	wait(1);
	game::gUIMgr->show("RankEntranceView");
	wait(1);
	tap("tabTrophies/btnTab");
	wait(1);
	EXPECT_TRUE(isShown("RankMainView") || isShown("RankEntranceView"));
	EXPECT_EQ(text("nodeSelf/labName"), "Mira");
	EXPECT_EQ(text("nodeSelf/labValue"), "120");
}
