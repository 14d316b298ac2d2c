/*
 * Calls the world map's global functions in a running test game and checks where a jump, a
 * building's level or a tap on the map's signs leads. The jumps read and change the kingdom kept
 * in worldMapDefine. They also depend on the device's platform, so that is switched in the middle
 * of a test and the fixture puts it back.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/mgr/worldMapDefine.h"
#include "app/game/mainBars/UIMgrAux.h"
#include "engine/media/DeviceFacts.h"
#include "support/Game.h"

using namespace game;

struct WorldMapTest : test::Game {
	// Runs even when an ASSERT has left the test early, so "android" doesn't stay behind.
	~WorldMapTest() override { engine::device().platform = "desktop"; }
};

TEST_F(WorldMapTest, WaysLeadOnlyWhereOneMayGo)
{
	logIn();
	EXPECT_TRUE(ZadaDGotoWorldMapPoint({.tilePoint = Point{3, 4}}));
	wait(0.5);
	ASSERT_TRUE(isShown("worldMapView"));
	EXPECT_TRUE(ZadaDIsLookMyKingdom());
	EXPECT_TRUE(ZadaDGotoWorldMapPoint({.tilePoint = Point{0, 1}, .kingdomID = 2}));
	EXPECT_EQ(ZadaDGetDisplayCenterWorldMapPoint(), (Point{0, 1}));
	EXPECT_FALSE(ZadaDIsLookMyKingdom());
	// When isOpen is false, shown equals from: a refused jump leaves the map where it was. From
	// 2001 to 2002 outside the pyramid the call succeeds, yet the map stays at 2001.
	struct {
		int from, to;
		bool inPyramid, isOpen;
		int shown;
	} const ways[] = {{1, 1001, false, true, 1001}, {1001, 1, false, true, 1},       {1, 2001, false, false, 1},
					  {1, 2001, true, true, 2001},  {2001, 2002, false, true, 2001}, {2001, 2002, true, true, 2002},
					  {2001, 1, false, false, 2001}};
	engine::device().platform = "android"; // a developer on his desktop may go anywhere
	for (auto [from, to, inPyramid, isOpen, shown] : ways) {
		// Set for each row, so that none depends on where the last one ended.
		worldMapDefine->currentMapKindomID = from;
		EXPECT_EQ(ZadaDGotoWorldMapPoint({.kingdomID = to, .inPyramid = inPyramid}), isOpen) << from << " to " << to;
		EXPECT_EQ(worldMapDefine->currentMapKindomID, shown) << from << " to " << to;
	}
	for (const char *from : {"worldMapView", "ChapterMapView"}) {
		UIMgrAux::showMainScene(from);
		wait(1);
		ASSERT_TRUE(isShown(from));
		ZadaDGotoCityBuild(Value::table({{"bid", "btnAcademy"}}));
		wait(1);
		EXPECT_FALSE(isShown(from));
		EXPECT_TRUE(isShown("btnAcademy"));
	}
}

TEST_F(WorldMapTest, LevelsBeyondTheLastAreWarLevels)
{
	// The values fit ten steps to a level: 65 is 30 + 3 * 10 + 5, so war level 3 and 50%.
	struct {
		int level;
		bool isWar;
		int shown;
		const char *text;
	} const levels[] = {
		{12, false, 12, "12"}, {30, false, 30, "30"}, {35, false, 30, "30 (50%)"}, {60, true, 3, "3"}, {65, true, 3, "3 (50%)"}};
	for (auto [level, isWar, shown, words] : levels) {
		auto told = ZadaDGetBuildWarLv(level);
		EXPECT_EQ(told.isShowWarLv, isWar) << level;
		EXPECT_EQ(told.level, shown) << level;
		EXPECT_EQ(told.description, words) << level;
	}
	auto sign = engine::make<Node>();
	// The second call must replace what the first has added, or there would be four children.
	for (int i = 0; i < 2; i++)
		ZadaDGetVIPEffectByLv(sign, 9);
	EXPECT_EQ(sign->getChildren().size(), 2u);
}

TEST_F(WorldMapTest, TheMapsTablesHoldMoreThanPlayersSee)
{
	logIn();
	gUIMgr->show("testMapSigns");
	wait(0.5);
	tap("ResSectionItem/btnResSection");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "902030001");
	wait(3);
	tap("cell3/btnClick"); // hunting isn't open
	wait(0.3);
	EXPECT_TRUE(isShown("PromptStationTip"));
	tap("btnWorld");
	wait(0.3);
	EXPECT_FALSE(isShown("ResSectionItem"));
}
