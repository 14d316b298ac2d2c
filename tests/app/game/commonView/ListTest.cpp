/*
 * Fills scroll lists and a page view with numbered records and checks where the cells stand, how
 * few of them are made and what scrolling, removing and turning pages do to them. The fixture
 * builds a view of 600 by 500 and a row of 100 by 130 as the model for the cells. Each filling
 * goes through cellsOf or cellsOfScreen, and cells are then looked up by an index that counts from
 * 1. Many positions are sums of these sizes, so a change to the layout changes the expected
 * numbers too.
 */
#include "app/game/commonView/lists/commonPageView.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/lists/screenCells.h"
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

// Counts the cells that are constructed, of both kinds below, and starts at zero for each test. If
// it stays far below the number of records, cells are being reused.
int made;

// The constructor runs once for a cell, but init runs for each record the cell takes over, so
// number and shown tell the latest one.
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

struct ProbeNumberScreen : basePanel {
	using Args = Value;
	explicit ProbeNumberScreen(Node &layout) : basePanel(layout) { made++; }
	void onInit(const Value &number) { child<engine::Label>("labNumber")->setString(number.toText()); }
};
const Screen<ProbeNumberScreen> numberScreen{"ProbeNumberScreen"};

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

	// The record at index i is i * 10, so a cell's number can be checked against its index.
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
	// Only for an index that has a cell at the moment, since the pointer is used unchecked.
	auto at = [&](int index) { return list->getChildByIndex(index)->getPosition(); };
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(12)), {.columns = 5, .paddingTop = 5});
	EXPECT_EQ(scroll->getInnerContainerSize().height, 500);
	// Three rows of 130 and the padding need 395, so the content stays at 500. The first centre
	// lies at 500 - 5 - 65 = 430, and five columns of 120 have their centres at 60, 180 and so on
	// to 540.
	EXPECT_EQ(at(1), (Point{60, 430}));
	EXPECT_EQ(at(5), (Point{540, 430}));
	// Second in the third row: x is 180, and y is 430 - 2 * 130 = 170.
	EXPECT_EQ(at(12), (Point{180, 170}));
	Ref<Node> second = list->getChildByIndex(2);
	list->setHorigontalMargin(5);
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(11)), {.columns = 5, .isCenter = true});
	EXPECT_EQ(list->getChildByIndex(2), second); // so that a press on it goes on
	// With 5 kept free at both ends a column is (600 - 10) / 5 = 118 wide, so the second centre is
	// 5 + 118 + 59 = 182. Record 11 is alone in its row, and isCenter puts it at 300.
	EXPECT_EQ(at(2).x, 182);
	EXPECT_EQ(at(11).x, 300);
	EXPECT_EQ(made, 12); // those of the first filling serve again

	auto own = [](int index) { return index == 2 ? std::optional(Point{7, 60}) : std::nullopt; }; // the others' as before
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(100)), {.pos = own});
	// A hundred rows are 13000 high, so the first centre is at 13000 - 65. Record 2 was placed
	// near the lower end and has no cell until the list is scrolled there.
	EXPECT_EQ(at(1).y, 12935);
	EXPECT_FALSE(list->getChildByIndex(2));
	scroll->jumpToBottom();
	EXPECT_EQ(at(2), (Point{7, 60}));
	EXPECT_FALSE(list->getChildByIndex(1));
}

TEST_F(ListTest, ShortOnesStayAtTheTopOfATallerView)
{
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(2)));
	scroll->setContentSize(600, 800);
	EXPECT_EQ(list->getChildByIndex(1)->box().top(), 800);

	auto other = scroll->clone();
	// The clone has copies of the cells, which the new list knows nothing of.
	other->removeAllChildren();
	engine::director().scene().addChild(other);
	auto column = other->as<commonScrollView>();
	for (int direction : {commonScrollView::Direction::top, commonScrollView::Direction::bottom}) {
		bool isUp = direction == commonScrollView::Direction::bottom; // the first record stands lowest
		column->init(cellsOf<NumberItem>(row, numbers(2)), {.nodeDirection = direction});
		// Two cells take only 260, so both heights leave room, and the uppermost cell must keep to
		// the top whether the view grows or shrinks.
		for (double height : {1000.0, 700.0}) {
			other->setContentSize({600, height});
			EXPECT_EQ(column->getCell(isUp ? 2 : 1)->box().top(), height) << isUp;
		}
	}
}

TEST_F(ListTest, ACellMayBeAScreen)
{
	engine::layouts().define("ProbeNumberScreen", "ProbeNumberScreen 400x200 anchor=left,bottom\n  Label labNumber center\n");
	std::vector<Value> records;
	for (int i = 1; i <= 30; i++)
		records.push_back(i);
	list->updateScrollView(cellsOfScreen("ProbeNumberScreen", records));
	list->_jumpIndexToTop(20);
	EXPECT_EQ(list->getChildByIndex(20)->find<engine::Label>("labNumber")->getString(), "20");
	// Screens of 200 in a view of 500: thirty records, and even after the jump fewer than ten are
	// built.
	EXPECT_LT(made, 10);
	EXPECT_THROW(cellsOfScreen("Nobody's", records), std::logic_error);
}

TEST_F(ListTest, AFingerBringsTenThousandRecordsThroughAFewCells)
{
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(10000)));
	// From the middle there is room for all twenty pulls, each of which goes 350 up towards the
	// later records.
	scroll->jumpToPercentVertical(50);
	for (int i = 0; i < 20; i++) {
		double y = scroll->getInnerContainerPosition().y;
		actor().drag({300, 100}, {300, 450}, 0.1);
		wait(0.2);
		EXPECT_GT(scroll->getInnerContainerPosition().y, y + 300);
	}
	// In whole numbers 2 * 500 / 130 is 7, so at most nine cells serve all ten thousand records.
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
	// The cell's lower edge as it is seen in the view, where 0 is the bottom and 500 the top.
	auto edge = [&](int index) { return list->getChildByIndex(index)->box().y + scroll->getInnerContainerPosition().y; };
	list->_jumpIndexToTop(40);
	EXPECT_NEAR(edge(40), 500 - 130, 0.01);
	list->_jumpIndexToBottom(40);
	EXPECT_NEAR(edge(40), 0, 0.01);
	list->scrollIndexToContent(50, 0.2);
	wait(0.4);
	// Half the view less half a cell, so the record stands in the middle.
	EXPECT_NEAR(edge(50), 250 - 65, 0.01);
	list->jumpIndexToTop(100); // as far as it goes
	wait(0.1);
	// Nothing follows the last record, so it can't get higher than the view's lower edge.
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
	// A second filling with the same options doesn't fade: its cells are visible at once.
	list->updateScrollView(cellsOf<NumberItem>(row, numbers(30)), options);
	EXPECT_EQ(list->getChildByIndex(1)->getOpacity(), 255);
}

TEST_F(ListTest, ItemsLeaveAndTheOthersMoveUp)
{
	auto tasks = scroll->as<commonScrollAniList>();
	std::vector<int> left = numbers(9);
	auto fill = [&] { tasks->updateScrollAniData(cellsOf<NumberItem>(row, left)); };
	// Measured from the content's top, so that it stays comparable when the content gets shorter.
	auto middle = [&](int index) {
		return scroll->getInnerContainerSize().height - list->getChildByIndex(index)->box().centre().y;
	};
	// The record is erased at once, while its cell still has to fade; the refresh that comes
	// afterwards can then fill the list from what is left.
	auto leave = [&](int index, const std::function<void()> &refresh) {
		left.erase(left.begin() + index - 1);
		tasks->removeItem(*list->getChildByIndex(index), refresh);
	};
	fill();
	wait(0.1); // they are still coming in
	int early = 0;
	Ref<Node> first = tasks->getFirstChild();
	EXPECT_EQ(first, list->getChildByIndex(1));
	// No record is erased here, so the filling that follows has all nine again.
	tasks->removeItem(*first, [&] { early++, fill(); });
	wait(0.11);
	EXPECT_EQ(first->getOpacity(), 0);
	wait(0.5);
	EXPECT_EQ(early, 1);
	EXPECT_EQ(middle(1), 75); // below the padding
	// 10 of padding and half a cell make 75, and each further cell stands 130 and a gap of 10
	// lower.
	EXPECT_EQ(middle(2), 215);

	int refreshed = 0;
	Ref<Node> second = list->getChildByIndex(2);
	leave(2, [&] { refreshed++, fill(); });
	wait(0.05);
	scroll->jumpToPercentVertical(10); // doesn't bring it back
	wait(0.1);
	EXPECT_EQ(second->getOpacity(), 0);
	// The third cell stood at 75 + 2 * 140 = 355 and is already on its way up.
	EXPECT_LT(middle(3), 355);
	wait(0.5);
	EXPECT_EQ(refreshed, 1);
	// Nine cells with 10 above, between and below them were 1270 high, 770 more than the view, and
	// the jump to 10 percent hid 77 of that. The shorter filling must keep this distance.
	double hiddenAbove =
		scroll->getInnerContainerSize().height - scroll->getContentSize().height + scroll->getInnerContainerPosition().y;
	EXPECT_NEAR(hiddenAbove, 77, 1) << "who reads on further down stays there";

	leave(1, [&] { refreshed++; });
	wait(0.05);
	// This filling comes before the removal has ended, so the callback given to leave isn't called
	// and refreshed stays at 1. The cells must still end in their places and at full size.
	fill(); // somebody is faster
	wait(0.5);
	EXPECT_EQ(refreshed, 1);
	for (int i = 1; i <= 4; i++) {
		EXPECT_EQ(middle(i), 75 + (i - 1) * 140);
		EXPECT_EQ(list->getChildByIndex(i)->getScale(), 1);
		EXPECT_EQ(list->getChildByIndex(i)->has<NumberItem>()->number, left[size_t(i) - 1]);
	}
}

TEST_F(ListTest, PagesTellWhichOneIsShown)
{
	engine::layouts().define("Pages", "Pages\n  PageView pages 0,0 600x500 anchor=left,bottom\n  Node dots 0,0\n"
									  "    Sprite image_bg 0,7 10x10\n    Sprite image_light 0,7 10x10\n");
	Ref<Node> layout = engine::loadLayout("Pages");
	engine::director().scene().addChild(layout, 2000);
	auto view = layout->find<engine::PageView>("pages");
	auto *pages = view->as<commonPageView>();
	std::vector<int> told;
	pages->initData(
		cellsOf<NumberItem>(row, numbers(6)),
		{.numberView = layout->find("dots"), .selectPageIndex = 6, .selectPageHandler = [&](int page) { told.push_back(page); }});
	pages->scrollToTargetPage(2);
	EXPECT_FALSE(view->isTouchEnabled()); // until it has arrived
	wait(0.5);
	EXPECT_TRUE(view->isTouchEnabled());
	EXPECT_FALSE(pages->getPageItemWithIndex(5));
	actor().drag({400, 300}, {150, 300});
	wait(0.5);
	pages->jumpToTargePage(3);
	pages->refreshItems();
	pages->refreshItem(2);
	// The 6 comes from initData, the 2 from the scroll and the first 3 from the drag; the three
	// calls after it add two more between them.
	EXPECT_EQ(told, (std::vector{6, 2, 3, 3, 3}));
	// Six dots stand in a row around 0. Page 3 is half a step left of the middle, so -11 means a
	// step of 22.
	EXPECT_EQ(layout->find("image_light")->getPosition(), (Point{-11, 7}));
}
