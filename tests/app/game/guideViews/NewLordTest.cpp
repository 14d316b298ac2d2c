#include "app/common/ui/UIMgr.h"
#include "server/ServerEnum.h"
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
	bool isTold(const char *text) { return isShown(text) && (tap(text), true); }

	// A story's next line, a battle to fight, a finger to follow, words to read, a box to close; or nothing yet.
	std::string doAsTold()
	{
		if (isTold("gamePlotView/labGoOn"))
			return "reads a story";
		if (isTold("GuideView/labGoOn"))
			return "listens";
		auto top = game::gUIMgr->getStackTop();
		if (top && top->_name == "BattleView" && !game::BattleActor::isOver()) {
			player().playOn();
			battles++;
			return "fights";
		}
		if (auto finger = actor().find("GuideView/animationFinger")) {
			actor().tap(finger->toWorld({0, 0}));
			return "follows";
		}
		constexpr int patience = 6; // a guide shows itself to who hesitates
		if (++hesitates % patience || !top || top->_uiType != game::UIType::Box)
			return "waits";
		tapBeside();
		return "closes " + top->_name;
	}
	int battles = 0, hesitates = 0;
};

} // namespace

TEST_F(NewLordTest, IsLedThroughHisFirstTwoChapters)
{
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	std::map<std::string, int> done;
	std::vector<std::string> last;
	int idle = 0;
	for (int step = 0; step < 3000 && chaptersWon() < 2 && idle < 40; step++) {
		std::string what = doAsTold();
		idle = what == "waits" ? idle + 1 : 0;
		hesitates = idle;
		done[what]++;
		last.push_back(what + " on " + (game::gUIMgr->getStackTop() ? game::gUIMgr->getStackTop()->_name : ""));
		wait(1);
	}
	EXPECT_EQ(chaptersWon(), 2) << "the last things done: " << testing::PrintToString(std::vector(last.end() - std::min<long>(12, long(last.size())), last.end()));
	EXPECT_EQ(lord().lord().nickname, "player");
	EXPECT_GE(lord().lord().playerLev, 8);
	EXPECT_GE(lord().lord().heroInfos.size(), 6u) << "the story's heroes have joined";
	EXPECT_GE(done["reads a story"], 10);
	EXPECT_LE(battles, 45) << "what he wins makes him strong enough to go on";
}
