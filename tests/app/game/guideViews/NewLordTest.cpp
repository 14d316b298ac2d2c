#include "app/common/ui/UIMgr.h"
#include "app/play/Newcomer.h"
#include "support/BattlePlayer.h"

namespace {

constexpr int Wood = 901000002;

// Somebody who has never seen the game, and does what the screen tells him.
struct NewLordTest : test::Battle {
	NewLordTest()
	{
		end();
		kingdom.clear();
		start();
	}
	server::Player &lord() { return *server().player("player"); }
	int chaptersWon()
	{
		int won = 0;
		for (const engine::Value &chapter : lord().state("pveSync")["chapters"].items())
			won += chapter["status"] == 2;
		return won;
	}
};

} // namespace

TEST_F(NewLordTest, IsLedThroughHisFirstTwoChapters)
{
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	std::map<std::string, int> done;
	std::vector<std::string> last;
	game::Newcomer newcomer(actor());
	for (int step = 0; step < 3000 && chaptersWon() < 2 && newcomer.idle < 40; step++) {
		if (isShown("gamePlotView/labGoOn") && text("gamePlotView/labName") == "player") {
			EXPECT_LT(actor().find("gamePlotView/placeRight")->getColor().r, 255) << "only who speaks is bright";
		}
		std::string what = newcomer.doAsTold();
		done[what]++;
		last.push_back(what + " on " + (game::gUIMgr->getStackTop() ? game::gUIMgr->getStackTop()->_name : ""));
		wait(1);
	}
	EXPECT_EQ(chaptersWon(), 2) << "the last things done: "
								<< testing::PrintToString(
									   std::vector(last.end() - std::min<long>(12, long(last.size())), last.end()));
	EXPECT_EQ(lord().lord().nickname, "player");
	EXPECT_GE(lord().lord().playerLev, 8);
	EXPECT_GE(lord().lord().heroInfos.size(), 6u) << "the story's heroes have joined";
	EXPECT_GE(done["reads a story"], 10);
	EXPECT_LE(newcomer.battles, 45) << "what he wins makes him strong enough to go on";
}
