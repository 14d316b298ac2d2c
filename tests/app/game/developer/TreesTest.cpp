#include "app/common/ui/UIMgr.h"
#include "support/Game.h"

using TreesTest = test::Game;

TEST_F(TreesTest, NodesAndFlowsAreSeenAsTheyAre)
{
	logIn();
	game::gUIMgr->showTip("testSceneTreeGraph");
	wait(0.5);
	tap("scrollView/rowTree"); // the scene opens
	wait(0.2);
	EXPECT_TRUE(isShown("nodeEditor"));
	size_t rows = actor().find("testSceneTreeGraph/scrollView")->find("rowTree")->getParent()->getChildren().size();
	EXPECT_GT(rows, 4u);
	tap("testSceneTreeGraph/btnBack");
	wait(0.5);
	game::gUIMgr->showTip("testTabMachineTreeGraph");
	wait(0.5);
	tap("scrollView/rowTree");
	wait(0.2);
	EXPECT_NE(text("testTabMachineTreeGraph/scrollView").find("GameCtrl"), std::string::npos);
}
