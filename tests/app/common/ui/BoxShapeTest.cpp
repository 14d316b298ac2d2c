/*
 * Checks how box screens fit their height to what they hold, and how the title's ribbon fits its
 * text. Both probe boxes fill themselves in their constructors, so they have content by the time
 * UIMgr opens them, and show() changes that content while they are open. A test has to define the
 * layout under the box's name before it calls showBox. After a change of content it lets some time
 * pass before it measures.
 */
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct ProbeRow : engine::View {
	using Record = int;
	using View::View;
	void init(int, int) {}
};

// A box with a list of rows, 100 high each.
struct ProbeListedBox : touchPanel {
	explicit ProbeListedBox(engine::Node &layout) : touchPanel(layout) { show(2); }
	void show(int rows)
	{
		// Only the number of records matters, since ProbeRow::init ignores its arguments.
		child<engine::ScrollView>("list")->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<ProbeRow>(child("row"), std::vector<int>(size_t(rows))));
	}
};
const Screen<ProbeListedBox> probe{"ProbeListedBox"};

// A box with rewards above a button.
struct ProbeRewardBox : touchPanel {
	explicit ProbeRewardBox(engine::Node &layout) : touchPanel(layout) { show(3); }
	void show(size_t count)
	{
		resItemFactory::createItemsWithParam({.resCfgs = std::vector<ItemInfo>(count), .parent = child("rewards")});
	}
};
const Screen<ProbeRewardBox> rewardProbe{"ProbeRewardBox"};

struct BoxShapeTest : test::Screens {
	double height(const char *node) { return actor().find(node)->getContentSize().height; }
	// World height of the node's lower left corner, so that nodes with different parents can be
	// compared.
	double low(const char *node) { return actor().find(node)->toWorld({0, 0}).y; }
};

} // namespace

TEST_F(BoxShapeTest, ABoxIsAsHighAsItsListNeedsAndGrowsWithIt)
{
	engine::layouts().define("ProbeListedBox", "ProbeListedBox : boxLarge\n"
											   "  nodeMain 600x800\n"
											   "    ScrollView list center,bottom+100 560x640\n"
											   "    Button btnBelow center,bottom+20 200x60\n"
											   "    row 560x100 hidden\n");
	auto box = gUIMgr->showBox<ProbeListedBox>();
	wait(1);
	double small = height("ProbeListedBox/nodeMain");
	// The box needs 800 - 640 = 160 besides its list, so two rows of 100 make it 360 high.
	EXPECT_LT(small, 400);
	EXPECT_NEAR(low("btnBelow"), low("bgMain") + 20, 1) << "what stands below the list stays at the paper's edge";
	EXPECT_LT(low("txtQuit"), low("bgMain"));
	EXPECT_GT(low("txtQuit"), low("bgMain") - 60);

	box->show(4);
	wait(0.2);
	// Four rows take 400 of the list's 640, which makes 560. One row afterwards would need only
	// 260, yet the open box keeps its height.
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800 - 640 + 400, 1);
	box->show(1);
	wait(0.2);
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800 - 640 + 400, 1) << "nothing slips away from under a finger";
	box->show(20);
	wait(0.2);
	// Twenty rows would take 2000, so the list stops at the 640 that its layout gives it.
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800, 1);

	actor().tap(engine::Point{320, low("bgMain") - 40}); // beside the paper
	wait(1);
	EXPECT_FALSE(isShown("ProbeListedBox"));
}

TEST_F(BoxShapeTest, RewardsBeginNewLinesUntilTheBoxIsFullAndThenCanBeDragged)
{
	engine::layouts().define("ProbeRewardBox", "ProbeRewardBox : boxLarge\n"
											   "  nodeMain 600x600\n"
											   "    ScrollView view center,bottom+100 560x300\n"
											   "      Grid rewards center,top 560x columns=5 gap=4\n");
	auto box = gUIMgr->showBox<ProbeRewardBox>();
	auto view = actor().find("ProbeRewardBox/view");
	// With five columns, three items make one line of 96, seven make 96 + 4 + 96 = 196, and twenty
	// would need 4 * 96 + 3 * 4 = 396. That is more than the view's 300, so the box stops growing
	// and the view starts to take touches.
	for (auto [count, tall, isDragged] : {std::tuple(3, 96, false), {7, 196, false}, {20, 300, true}}) {
		box->show(size_t(count));
		wait(0.5);
		EXPECT_NEAR(height("ProbeRewardBox/nodeMain"), 300 + tall, 1) << count;
		EXPECT_EQ(static_cast<engine::ScrollView &>(*view).isTouchEnabled(), isDragged) << count;
	}
}

TEST_F(BoxShapeTest, ARibbonGrowsWithItsTitleAndKeepsTheSizeOfTheLetters)
{
	engine::layouts().define("ProbeListedBox", "ProbeListedBox : boxLarge\n  ScrollView list 10x10\n  row 10x10 hidden\n");
	gUIMgr->showBox<ProbeListedBox>();
	auto title = actor().find("ProbeListedBox/txtTitle");
	auto &label = static_cast<engine::Label &>(*title);
	auto width = [&] { return title->getParent()->getContentSize().width; };
	label.setString("Short");
	// The ribbon is 380 wide at least and 520 at most. A title too long for that breaks into two
	// lines, with its shrink factor still 1.
	EXPECT_EQ(width(), 380);
	label.setString("A title with more words");
	EXPECT_GT(width(), 380);
	label.setString("A title that is so long it needs two lines");
	EXPECT_EQ(width(), 520);
	EXPECT_EQ(label.getLineCount(), 2);
	EXPECT_EQ(label.getShrink(), 1);
	label.setString("Short");
	EXPECT_EQ(width(), 380);
}
