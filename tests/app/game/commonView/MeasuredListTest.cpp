/*
 * Checks lists whose cells differ in size and kind, and the parts that can be added to such a
 * list: a wheel that snaps a record to the middle, a tip that asks for more, and rows inside a
 * record. The records are plain numbers that give a box's side, so spans and content sizes can be
 * worked out by hand. The parts are handed to the list before init fills it. Gestures are played
 * in real steps, and the waits between them let the list come to rest.
 */
#include "app/game/commonView/lists/ListMore.h"
#include "app/game/commonView/lists/ListRows.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "support/Screens.h"

using namespace game;
using engine::Node;
using engine::Ref;
using engine::ScrollView;
using engine::Size;
using Direction = gScrollViewNodeDirection;

namespace {

int made;

// As large as its record says, with its kind in the last digit.
struct BoxItem : engine::View, WheelCell {
	using Record = int;
	explicit BoxItem(Node &row) : View(row) { made++; }
	static Size measureSize(int record) { return {double(record), double(record)}; }
	static int nodeType(int record) { return record % 10; }
	void init(int record, int)
	{
		// A cell may serve again only for a record of its own kind: one that held 52 may take 142,
		// but not 143.
		EXPECT_TRUE(size == 0 || size % 10 == record % 10);
		size = record;
		node.setContentSize(record, record);
	}
	void setContentScale(double to) override { scale = to; }
	int size = 0;
	double scale = 0;
};

struct MeasuredListTest : test::Screens {
	MeasuredListTest()
	{
		made = 0;
		engine::layouts().define("Boxes",
								 "Boxes\n  ScrollView scroll 0,0 600x600 anchor=left,bottom\n  Widget row 0,0 100x100\n");
		Ref<Node> layout = engine::loadLayout("Boxes");
		engine::director().scene().addChild(layout, 1000);
		scroll = layout->find<ScrollView>("scroll");
		box = layout->find("row");
		list = scroll->as<commonScrollView>();
	}
	~MeasuredListTest() override { engine::director().scene().removeAllChildren(); }

	Cells boxes(std::vector<int> sizes) const { return cellsOf<BoxItem>(box, std::move(sizes)); }
	Ref<ScrollView> scroll;
	Ref<Node> box;
	commonScrollView *list;
};

} // namespace

TEST_F(MeasuredListTest, RecordsStandBehindOneAnother)
{
	struct Row {
		int direction;
		std::vector<int> sizes;
		double length, first, last; // their lower or left edges
		engine::Point at;           // the content's
	};
	// The paddings add 12 to the sizes: 300 and 500 make 812, and the content is moved by 600 -
	// 812 = -212 where the first record stands at the top or right. Short lists fill the 600 of
	// the view. There bottom still keeps its boxes at the upper edge, with the first one lowest,
	// while bottom_only lets them rest on the lower one.
	for (auto &[direction, sizes, length, first, last, at] :
		 std::vector<Row>{{Direction::top, {100, 200}, 600, 600 - 5 - 100, 600 - 5 - 300, {0, 0}},
						  {Direction::top, {300, 500}, 812, 812 - 5 - 300, 7, {0, -212}},
						  {Direction::bottom, {100, 200}, 600, 600 - 5 - 300, 600 - 5 - 200, {0, 0}},
						  {Direction::bottom_only, {100, 200}, 600, 7, 107, {0, 0}},
						  {Direction::bottom, {300, 500}, 812, 7, 307, {0, 0}},
						  {Direction::left, {300, 500}, 812, 5, 305, {0, 0}},
						  {Direction::right, {300, 500}, 812, 812 - 7 - 300, 5, {-212, 0}}}) {
		SCOPED_TRACE(std::to_string(direction) + " " + std::to_string(sizes[0]));
		// No case starts with the content size that the one before has left.
		scroll->setInnerContainerSize({0, 0});
		list->init(boxes(sizes),
				   {.nodeDirection = direction, .paddingTop = 5, .paddingBottom = 7, .paddingLeft = 5, .paddingRight = 7});
		Size inner = scroll->getInnerContainerSize();
		EXPECT_EQ(list->isHorizontal() ? inner.width : inner.height, length);
		EXPECT_EQ(list->span(0).low, first);
		EXPECT_EQ(list->span(1).low, last);
		EXPECT_EQ(scroll->getInnerContainerPosition(), at);
		engine::Rect cell = list->getCell(2)->box();
		EXPECT_EQ(list->isHorizontal() ? cell.x : cell.y, last);
	}
}

TEST_F(MeasuredListTest, AShorterListIsntLeftBehindItsEnd)
{
	scroll->setDirection(ScrollView::horizontal);
	for (int direction : {Direction::left, Direction::right}) {
		list->init(boxes({300, 300, 300, 300, 300, 300}), {.nodeDirection = direction});
		// Both jumps go to the last record, which lies at the left when the first stands at the
		// right. The content then shrinks from 1800 to the 600 of the view, where 0 is the only
		// position without a gap.
		direction == Direction::left ? scroll->jumpToRight() : scroll->jumpToLeft();
		wait(0.1);
		list->refreshList(boxes({300, 300}));
		EXPECT_EQ(scroll->getInnerContainerPosition().x, 0) << direction;
	}
}

TEST_F(MeasuredListTest, OnlyWhatIsNearTheViewHasCellsOfItsKind)
{
	std::vector<int> sizes;
	for (int i = 0; i < 10000; i++)
		sizes.push_back(50 + i % 100);
	list->init(boxes(sizes), {});
	// The sizes run from 50 to 149 a hundred times over: one round is 100 * 199 / 2 = 9950, and
	// all are 995000.
	EXPECT_EQ(scroll->getInnerContainerSize().height, 100 * (50 + 149) / 2 * 100);
	list->navigateToIndex(5000, 149);
	// A step of 47 is smaller than the smallest box, so no record is jumped over on the way of
	// 14100.
	for (int i = 0; i < 300; i++)
		scroll->setInnerContainerPosition(scroll->getInnerContainerPosition() + engine::Point{0, 47});
	auto shown = list->shown();
	for (size_t i = 0; i < sizes.size(); i++) {
		auto span = list->span(i);
		// A record out of view may have a cell or not; only a seen one without a cell is wrong.
		bool isSeen = span.high > shown.low && span.low < shown.high;
		EXPECT_TRUE(!isSeen || list->getCell(static_cast<int>(i) + 1)) << i;
	}
	EXPECT_LE(list->getChildrenByUse().size(), 30u);
	// Ten kinds with no more than ten cells each, however far the list has moved.
	EXPECT_LE(made, 10 * 10);
}

TEST_F(MeasuredListTest, OneCallAfterABurstOfRests)
{
	int calls = 0;
	list->init(boxes({100, 100}), {.traverseHandler = [&] { calls++; }});
	wait(0.2);
	// The new filling starts the delay again: 0.4 after init there is no call yet, but 0.4 after
	// this there is exactly one.
	list->refreshList(boxes({100, 100, 100}));
	wait(0.2);
	EXPECT_EQ(calls, 0);
	wait(0.2);
	EXPECT_EQ(calls, 1);
	// With no records left the handler isn't called at all.
	list->refreshList(boxes({}));
	wait(0.5);
	EXPECT_EQ(calls, 1);
	EXPECT_TRUE(list->getChildrenByUse().empty());
}

TEST_F(MeasuredListTest, AWheelTurnsToWhatIsLeftInTheMiddle)
{
	std::vector<int> chosen;
	scroll->setDirection(ScrollView::horizontal);
	list->add(std::make_unique<ListWheel>(*list, ListWheel::Options{}));
	// The padding of 200 lets the first and the last record reach the middle as well: 200 + 100 =
	// 300.
	list->init(boxes(std::vector<int>(9, 200)),
			   {.nodeDirection = Direction::left, .paddingLeft = 200, .paddingRight = 200, .selWheelNodeHandler = [&](int index) {
					chosen.push_back(index);
				}});
	auto middle = [&](int index) {
		return list->span(static_cast<size_t>(index) - 1).middle() + scroll->getInnerContainerPosition().x;
	};
	actor().drag({400, 300}, {150, 300});
	wait(0.5);
	EXPECT_EQ(chosen, (std::vector{2}));
	EXPECT_NEAR(middle(2), 300, 0.01);
	EXPECT_EQ(list->getCell(2)->has<BoxItem>()->scale, 1);
	// Record 4 is two places, or 400, from the middle and is drawn smaller for it.
	EXPECT_NEAR(list->getCell(4)->has<BoxItem>()->scale, 0.9, 0.001);
	tap({500, 300}); // its right neighbour
	wait(0.5);
	tap({300, 300}); // itself
	wait(0.5);
	tap({100, 300});
	wait(0.5);
	// The tap on the record that was already in the middle is not told, so three taps add only 3
	// and 2.
	EXPECT_EQ(chosen, (std::vector{2, 3, 2}));
	auto &touches = engine::director().touches();
	touches.touch(0, engine::TouchPhase::began, {500, 300}); // away and back again is no tap
	for (double x : {460, 400, 460, 500}) {
		touches.touch(0, engine::TouchPhase::moved, {x, 300});
		wait(0.05);
	}
	touches.touch(0, engine::TouchPhase::ended, {500, 300});
	wait(0.5);
	EXPECT_EQ(chosen.back(), 2);
	// A notch of -1 goes to the next record and 1 to the one before, so from 2 the wheel passes 3
	// and 4 and ends at 3.
	for (double notch : {-1, -1, 1}) { // of the mouse's wheel: one record each, even while it turns
		touches.wheel({300, 300}, {0, notch});
		wait(0.1);
	}
	wait(0.5);
	EXPECT_EQ(chosen, (std::vector{2, 3, 2, 3, 4, 3}));
	EXPECT_NEAR(middle(3), 300, 0.01);
	actor().drag({400, 300}, {150, 300});
	wait(0.1);
	actor().drag({400, 300}, {150, 300}); // caught while it still turns
	wait(0.5);
	// Where the caught wheel comes to rest is left open; what counts is that a tap on the left
	// neighbour then moves it by exactly one.
	int before = chosen.back();
	tap({100, 300});
	wait(0.5);
	EXPECT_EQ(chosen.back(), before - 1);
}

TEST_F(MeasuredListTest, AWheelWithoutEndGoesRound)
{
	for (int direction : {Direction::left, Direction::right, Direction::bottom, Direction::top}) {
		SCOPED_TRACE(direction);
		bool isLying = direction == Direction::left || direction == Direction::right;
		// The finger moves against the order of the records: to the left or down where they run
		// right or upwards, and the other way for right and top.
		double way = direction == Direction::left || direction == Direction::bottom ? -210 : 210;
		Ref<Node> layout = engine::loadLayout("Boxes");
		engine::director().scene().addChild(layout, 2000);
		auto view = layout->find<ScrollView>("scroll");
		view->setDirection(isLying ? ScrollView::horizontal : ScrollView::vertical);
		auto *wheel = view->as<commonScrollView>();
		wheel->add(std::make_unique<ListWheel>(*wheel, ListWheel::Options{}));
		std::vector<int> chosen;
		wheel->init(boxes(std::vector<int>(7, 200)), {.nodeDirection = direction,
													  .fixedNodeSize = Size{200, 200},
													  .selWheelNodeHandler = [&](int index) { chosen.push_back(index); },
													  .isLoopScroll = true});
		// This choice isn't told, so chosen begins with the 2 of the first drag.
		wheel->scrollToWheelIndex(1, true);
		wait(0.5);
		for (int i = 0; i < 9; i++) { // towards the records after it
			actor().drag({300, 300}, isLying ? engine::Point{300 + way, 300} : engine::Point{300, 300 + way});
			wait(0.5);
			engine::Point cell = wheel->getCell(chosen.back())->box().centre() + view->getInnerContainerPosition();
			EXPECT_NEAR(isLying ? cell.x : cell.y, 300, 0.01);
		}
		// Nine drags over seven records: after 7 comes 1 again, and no drag skips a record.
		EXPECT_EQ(chosen, (std::vector{2, 3, 4, 5, 6, 7, 1, 2, 3}));
		layout->removeFromParent();
	}
}

TEST_F(MeasuredListTest, CellsMayStandUnderAnotherParent)
{
	auto layer = engine::make<Node>();
	scroll->addChild(layer);
	scroll->setDirection(ScrollView::horizontal);
	list->init(boxes({100, 100, 100}), {.nodeDirection = Direction::left, .pauseAfterChoice = 0.3, .parent = layer});
	EXPECT_EQ(layer->getChildren().size(), 3u);
	EXPECT_EQ(list->getCell(3)->box().right(), 600); // a short row ends at the right
	// The choice keeps touches off for the 0.3 of pauseAfterChoice, even without a ListWheel on
	// the list.
	list->scrollToWheelIndex(2);
	EXPECT_FALSE(scroll->isTouchEnabled());
	wait(0.4);
	EXPECT_TRUE(scroll->isTouchEnabled());
}

TEST_F(MeasuredListTest, PullingBeyondTheEndAsksForMore)
{
	int asked = 0;
	// The list owns the part from here on, and more is only a reference into it.
	auto &more = list->add(std::make_unique<ListMore>(*list, [&] { asked++; }));
	list->init(boxes(std::vector<int>(9, 100)), {});
	EXPECT_EQ(more.getLabelTip()->getString(), "Pull up for more");
	// Each pull starts at the end and waits until the list has settled, so that none counts for
	// the next.
	auto pull = [&](double far) {
		scroll->jumpToBottom();
		actor().drag({300, 100}, {300, 100 + far});
		wait(1);
	};
	// A pull of 30 is too short to ask, one of 400 is enough.
	pull(30);
	EXPECT_EQ(asked, 0);
	pull(400);
	EXPECT_EQ(asked, 1);
	more.setHasMore(false);
	pull(400);
	EXPECT_EQ(asked, 1);
	EXPECT_EQ(more.getLabelTip()->getString(), "That is all");
}

TEST_F(MeasuredListTest, AListMayAskAtItsBeginning)
{
	int asked = 0;
	auto &more = list->add(std::make_unique<ListMore>(*list, [&] { asked++; }, true, std::nullopt, gScrollViewDragTipType::top));
	list->init(boxes(std::vector<int>(9, 100)), {});
	EXPECT_EQ(scroll->getInnerContainerSize().height, 900);       // no room is kept
	// From 300 to 500 the finger pushes away from the beginning, while down to -100 it pulls the
	// list 400 beyond it.
	for (auto [to, times] : {std::pair{500.0, 0}, {-100.0, 1}}) { // up, down
		scroll->jumpToTop();
		actor().drag({300, 300}, {300, to});
		wait(1);
		EXPECT_EQ(asked, times) << to;
	}
	// The tip stands at the content's upper edge, above the nine boxes of 100.
	EXPECT_EQ(more.getLabelTip()->getPositionY(), 900);
}

TEST_F(MeasuredListTest, GroupsMakeOnlyTheRowsThatAreSeen)
{
	// Kept by cell, so a cell that is filled again overwrites its text and the map tells what it
	// shows now.
	std::map<Node *, std::string> texts;
	auto &rows = list->add(std::make_unique<ListRows>(
		*list, ListRows::Options{.rowCount = [](size_t record) { return record == 0 ? 100 : 2; },
								 .make =
									 [] {
										 made++;
										 return engine::make<Node>();
									 },
								 .fill = [&](Node &cell, size_t record,
											 int row) { texts[&cell] = std::to_string(record) + "." + std::to_string(row); },
								 .height = 50}));
	// The sizes have to agree with rowCount and height: 50 + 100 * 50 = 5050 and 50 + 2 * 50 =
	// 150.
	list->init(boxes({5050, 150}), {}); // a head of 50 each
	EXPECT_EQ(texts[rows.getAllSubNode().back().get()], "0.1");
	scroll->jumpToBottom();
	// Here made counts boxes and rows together. The limit is 3 + 24 + 2 = 29, where 24 rows of 50
	// fill twice the view's height.
	EXPECT_LE(made, 3 + 1200 / 50 + 2);
	std::set<std::string> shown;
	for (auto &row : rows.getAllSubNode())
		shown.insert(texts[row.get()]);
	// The lowest 600 hold the 150 of the second record and rows 92 to 100 of the first, so its row
	// 50 must not be among the cells in use.
	EXPECT_TRUE(shown.contains("1.2") && shown.contains("1.1") && shown.contains("0.100") && !shown.contains("0.50"));
}
