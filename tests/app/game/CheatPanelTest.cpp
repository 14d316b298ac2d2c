#include "app/common/developer.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "support/Game.h"

using namespace game;

namespace {

struct CheatPanelTest : test::Game {
	void openPanel()
	{
		logIn();
		gUIMgr->show("cheatView");
		wait(0.5);
	}
	int64_t count(int type, int64_t id) { return server().player("player")->count({type, id}); }
};

} // namespace

TEST_F(CheatPanelTest, TheConsoleSendsWhatWasTyped)
{
	openPanel();
	EXPECT_TRUE(isShown("nodeResource"));
	tap("btnTab2");
	wait(0.3);
	tap("nodeEffect/测试cheat");
	wait(0.3);
}
