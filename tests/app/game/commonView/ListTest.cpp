#include "app/game/commonView/commonAutoScrollList.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "support/Screens.h"

using namespace game;
using engine::Node;
using engine::Point;
using engine::Ref;
using engine::ScrollView;
using engine::Size;

namespace {

int made;

struct NumberItem : engine::View {
	using Record = int;
	explicit NumberItem(Node &row) : View(row) { made++; }
	void init(int record, int index)
	{
		number = record;
		shown = index;
		child<engine::Label>("labNumber")->setString(std::to_string(record));
	}
	int number = 0, shown = 0;
};

struct ListTest : test::Screens {
	ListTest()
	{
		made = 0;
		engine::layouts().define("List", "List\n  ScrollView scroll 0,0 600x500 anchor=left,bottom bounce\n"
										 "  Widget row 0,0 100x130\n    Label labNumber center\n");
		Ref<Node> layout = engine::loadLayout("List");
		engine::director().scene().addChild(layout, 1000);
		scroll = layout->find<ScrollView>("scroll");
		row = layout->find("row");
		list = scroll->as<commonAutoScrollList>();
	}
	~ListTest() override { engine::director().scene().removeAllChildren(); }

	std::vector<int> numbers(int count) const
	{
		std::vector<int> all;
		for (int i = 1; i <= count; i++)
			all.push_back(i * 10);
		return all;
	}
	Ref<ScrollView> scroll;
	Ref<Node> row;
	commonAutoScrollList *list;
};

} // namespace

TEST_F(ListTest, CellsStandInTheirColumns)
{
	auto at = [&](int index) { return list->getChildByIndex(index)->getPosition(); };
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(12)), {.columns = 5, .paddingTop = 5});
	EXPECT_EQ(scroll->getInnerContainerSize().height, 500);
	EXPECT_EQ(at(1), (Point{60, 430}));
	EXPECT_EQ(at(5), (Point{540, 430}));
	EXPECT_EQ(at(12), (Point{180, 170}));
	list->setHorigontalMargin(5);
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(11)), {.columns = 5, .isCenter = true});
	EXPECT_EQ(at(2).x, 182);
	EXPECT_EQ(at(11).x, 300);
	EXPECT_EQ(made, 12); // those of the first filling serve again
}

TEST_F(ListTest, AFingerBringsTenThousandRecordsThroughAFewCells)
{
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(10000)));
	scroll->jumpToPercentVertical(50);
	for (int i = 0; i < 20; i++) {
		double y = scroll->getInnerContainerPosition().y;
		actor().drag({300, 100}, {300, 450}, 0.1);
		wait(0.2);
		EXPECT_GT(scroll->getInnerContainerPosition().y, y + 300);
	}
	EXPECT_LE(made, 2 * 500 / 130 + 2);
	double low = -scroll->getInnerContainerPosition().y;
	int seen = 0;
	for (auto &cell : list->getChildrenByUse()) {
		auto item = cell->has<NumberItem>();
		EXPECT_EQ(item->number, item->shown * 10);
		seen += cell->box().y < low + 500 && cell->box().top() > low;
	}
	EXPECT_GE(seen, 500 / 130);
}

TEST_F(ListTest, RecordsAreBroughtIntoView)
{
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(100)));
	auto edge = [&](int index) { return list->getChildByIndex(index)->box().y + scroll->getInnerContainerPosition().y; };
	list->_jumpIndexToTop(40);
	EXPECT_NEAR(edge(40), 500 - 130, 0.01);
	list->_jumpIndexToBottom(40);
	EXPECT_NEAR(edge(40), 0, 0.01);
	list->scrollIndexToContent(50, 0.2);
	wait(0.4);
	EXPECT_NEAR(edge(50), 250 - 65, 0.01);
	list->jumpIndexToTop(100); // as far as it goes
	wait(0.1);
	EXPECT_NEAR(edge(100), 0, 0.01);
	list->updateScrollView(cellsOf<NumberItem>(row, {}));
	list->jumpIndexToTop(3);
	wait(0.1);
	EXPECT_TRUE(list->getChildrenByUse().empty());
}

TEST_F(ListTest, TheFirstFillingRisesAndFadesIn)
{
	int finished = 0;
	commonAutoScrollList::Options options{.appearType = commonAutoScrollList::AppearAniType::FadeAppear,
										  .finishCallback = [&] { finished++; }};
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(30)), options);
	EXPECT_EQ(list->getChildByIndex(1)->getOpacity(), 0);
	wait(0.5);
	EXPECT_EQ(list->getChildByIndex(1)->getOpacity(), 255);
	EXPECT_EQ(finished, 1);
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(30)), options);
	EXPECT_EQ(list->getChildByIndex(1)->getOpacity(), 255);
}
