#include "engine/layout/Container.h"
#include "LayoutTest.h"

namespace {
struct ContainerTest : LayoutTest {};
} // namespace

TEST_F(ContainerTest, ArrangesVisibleChildrenAndFollowsThem)
{
	auto root = load("icons", "icons 600x400\n"
							  "  Grid list left+10,top 450x gap=10 pad=10,10,20,10\n"
							  "    Panel ground fill\n"
							  "    Panel icon 100x100\n"
							  "  Column texts center gap=5 across=start\n"
							  "    Panel a 50x20\n"
							  "    Row inner gap=2\n"
							  "      Panel b 30x10\n"
							  "      Panel c 30x30\n"
							  "  Row stars 300,50 120x align=center fixed\n"
							  "    Panel d 20x20\n");
	EXPECT_TRUE(said.empty()) << said[0];
	director.scene().addChild(root);
	auto list = root->find<Container>("list");
	auto icon = root->find("icon");
	for (int i = 0; i < 9; i++)
		list->addChild(icon->clone());
	list->forceDoLayout(); // four to a line
	EXPECT_EQ(Size(450, 20 + 3 * 100 + 2 * 10 + 10), list->getContentSize());
	EXPECT_EQ(Rect(10, 230, 100, 100), icon->box());
	EXPECT_EQ(Rect(120, 10, 100, 100), list->getChildren().back()->box());
	EXPECT_EQ(list->getContentSize(), root->find("ground")->getContentSize());
	EXPECT_EQ(400, list->box().top()); // and keeps its own place

	icon->setVisible(false);
	list->getChildren()[2]->setVisible(false);
	director.frame(0.01); // by itself before the next drawing
	EXPECT_EQ(Size(450, 20 + 2 * 100 + 10 + 10), list->getContentSize());

	auto texts = root->find<Container>("texts");
	root->find("c")->setContentSize(60, 40);
	texts->forceDoLayout(); // the inner one first
	EXPECT_EQ(Size(92, 65), texts->getContentSize());
	EXPECT_EQ(Rect(0, 45, 50, 20), root->find("a")->box());
	EXPECT_EQ(Rect(0, 15, 30, 10), root->find("b")->box());
	EXPECT_EQ(Point(300, 200), texts->getPosition());
	EXPECT_EQ(Rect(50, 0, 20, 20), root->find("d")->box());
}
