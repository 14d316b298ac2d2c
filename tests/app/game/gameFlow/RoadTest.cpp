#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "support/Game.h"

// The road from the program's start to the city, and back to it after whatever breaks.
namespace {

using namespace game;

struct RoadTest : test::Game {
	bool isInCity()
	{
		return gGameServer->isServerLogined && !gIsReconnecting && isShown("MainCityView") && !isShown("CommonSysMsgBox");
	}
	// What a player would press to get on; none under the veil.
	const char *wayOn()
	{
		if (gLoadingMgr->isShow())
			return nullptr;
		for (const char *button : {"CommonSysMsgBox/btnCancel", "CommonSysMsgBox/btnDefine", "btnAgain", "btnStart"})
			if (isShown(button))
				return button;
		return nullptr;
	}
};

} // namespace

TEST_F(RoadTest, ACutAfterAnyPackageLeadsToTheCityOrToAWayOn)
{
	int boxes = 0;
	for (int package = 1; package <= 50; package++) {
		SCOPED_TRACE("cut after package " + std::to_string(package));
		ASSERT_TRUE(waitFor("btnStart"));
		int last = server().packages() + package;
		server().dropAfter(package);
		tap("btnStart");
		for (int seconds = 0; seconds < 600 && server().packages() < last; seconds++) {
			client->settle();
			client->frame(1);
		}
		wait(0.5);
		int seconds = 0;
		for (; seconds < 90 && !isInCity(); seconds++) {
			if (const char *button = wayOn()) {
				tap(button);
				boxes++;
			}
			wait(1);
		}
		EXPECT_TRUE(isInCity());
		EXPECT_FALSE(gLoadingMgr->isShow());
		EXPECT_EQ(text("resCRYSTAL"), "5000");
		end();
		start();
	}
	EXPECT_GT(boxes, 10);
}
