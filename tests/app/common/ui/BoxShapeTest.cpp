#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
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
		child<engine::ScrollView>("list")->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<ProbeRow>(child("row"), std::vector<int>(size_t(rows))));
	}
};
const Screen<ProbeListedBox> probe{"ProbeListedBox"};

struct BoxShapeTest : test::Screens {
	double height(const char *node) { return actor().find(node)->getContentSize().height; }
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
	EXPECT_LT(small, 400);
	EXPECT_NEAR(low("btnBelow"), low("bgMain") + 20, 1) << "what stands below the list stays at the paper's edge";
	EXPECT_LT(low("txtQuit"), low("bgMain"));
	EXPECT_GT(low("txtQuit"), low("bgMain") - 60);

	box->show(4);
	wait(0.2);
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800 - 640 + 400, 1);
	box->show(1);
	wait(0.2);
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800 - 640 + 400, 1) << "nothing slips away from under a finger";
	box->show(20);
	wait(0.2);
	EXPECT_NEAR(height("ProbeListedBox/nodeMain"), 800, 1);

	actor().tap(engine::Point{320, low("bgMain") - 40}); // beside the paper
	wait(1);
	EXPECT_FALSE(isShown("ProbeListedBox"));
}

TEST_F(BoxShapeTest, ARibbonGrowsWithItsTitleAndKeepsTheSizeOfTheLetters)
{
	engine::layouts().define("ProbeListedBox", "ProbeListedBox : boxLarge\n  ScrollView list 10x10\n  row 10x10 hidden\n");
	gUIMgr->showBox<ProbeListedBox>();
	auto title = actor().find("ProbeListedBox/txtTitle");
	auto &label = static_cast<engine::Label &>(*title);
	auto width = [&] { return title->getParent()->getContentSize().width; };
	label.setString("Short");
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
