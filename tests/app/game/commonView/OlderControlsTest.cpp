/*
 * Checks the older UI controls and the helper functions around them by their visible results.
 * Tests of the OlderControlsTest fixture put a control into the scene, send touches to it by tap
 * and drag, let time pass with wait, and then read back values, texts and positions. Steps within
 * one test build on each other: a later expectation often starts from the value, offset or badge
 * that an earlier step left behind. Tests of the OlderHelpersTest suite call plain functions or a
 * redPointMgr of their own and need no fixture.
 */
#include "app/common/helpers/CCSUICreator.h"
#include "app/common/helpers/DOTween.h"
#include "app/common/helpers/commonLayout.h"
#include "app/common/helpers/kingdomPointDefine.h"
#include "app/common/helpers/olderTools.h"
#include "app/common/helpers/redPointMgr.h"
#include "app/common/helpers/serviceTools.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/controls/ActionLayer.h"
#include "app/game/commonView/controls/RadialSprite.h"
#include "app/game/commonView/controls/commonDropBox.h"
#include "app/game/commonView/controls/commonRedPointLayer.h"
#include "app/game/commonView/controls/commonSlider.h"
#include "app/game/commonView/controls/commonTabBtn.h"
#include "app/game/commonView/controls/promptBoxes.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/gModuleMgr.h"
#include "engine/draw/Pictures.h"
#include "engine/layout/Panel.h"
#include "engine/node/Touch.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct OlderControlsTest : test::Screens {
	// The node joins the running scene at a high order, so taps by name and world positions work
	// on it at once. It stays there until the test removes it.
	Ref<Node> show(const std::string &layout)
	{
		Ref<Node> node = engine::loadLayout(layout);
		node->setPosition(100, 700);
		engine::director().scene().addChild(node, 1000);
		return node;
	}
	// The way must have at least one point, since its ends are taken with front and back. The
	// first point is sent twice, as began and as moved, and the finger is lifted at the last one.
	void drag(const std::vector<Point> &way)
	{
		auto &touches = engine::director().touches();
		touches.touch(0, TouchPhase::began, way.front());
		for (Point at : way)
			touches.touch(0, TouchPhase::moved, at);
		touches.touch(0, TouchPhase::ended, way.back());
	}
};

} // namespace

TEST_F(OlderControlsTest, ARadialSpriteShowsTheFanBetweenItsAngles)
{
	using Fan = std::vector<Point>;
	const Point mid{0.5, 0.5};
	// Fans are given in shares of the picture with y upwards: first the centre, then the outline
	// clockwise from 0 degrees at the top. So 0 to 90 runs from (0.5, 1) over the corner (1, 1) to
	// (1, 0.5). Going from 270 to 90 passes through the top. Angles beyond the circle, as 400 and
	// -5, give the full fan, equal angles give none, and a centre of -3 is brought back to 0.
	struct {
		double begin, end;
		Point centre;
		Fan fan;
	} const cases[] = {
		{90, 90, mid, {}},
		{0, 360, mid, {mid, {1, 1}, {1, 0}, {0, 0}, {0, 1}, {1, 1}}},
		{400, -5, mid, {mid, {1, 1}, {1, 0}, {0, 0}, {0, 1}, {1, 1}}},
		{0, 90, mid, {mid, {0.5, 1}, {1, 1}, {1, 0.5}}},
		{270, 90, mid, {mid, {0, 0.5}, {0, 1}, {1, 1}, {1, 0.5}}},
		{135, 270, mid, {mid, {1, 0}, {0, 0}, {0, 0.5}}},
		{360, 90, {-3, 0}, {{0, 0}, {0, 1}, {1, 1}, {1, 0}}},
	};
	for (auto &[begin, end, centre, fan] : cases) {
		auto sprite = make<RadialSprite>("icon_item_1001");
		sprite->setMidpoint(centre);
		sprite->setAngle(begin, end);
		auto &shown = sprite->displayVertexs();
		ASSERT_EQ(shown.size(), fan.size()) << begin << " to " << end;
		for (size_t i = 0; i < fan.size(); i++)
			EXPECT_NEAR((shown[i] - fan[i]).length(), 0, 1e-9) << begin << " to " << end << ", " << i;
	}
	auto sprite = make<RadialSprite>("icon_item_1001");
	// The centre lies at half the width, so going a quarter of the width to the right ends at half
	// * 1.5. One point more than half leaves the picture, and there is no point then.
	double half = sprite->getContentSize().width / 2;
	ASSERT_GT(half, 0);
	EXPECT_NEAR(sprite->getPointByRadius(90, half / 2)->x, half * 1.5, 1e-9);
	EXPECT_FALSE(sprite->getPointByRadius(90, half + 1));
	// With the centre on the right edge even a radius of 1 leads outside to the right, while a
	// radius of 0 is still the centre itself.
	sprite->setMidpoint({1, 0.5});
	EXPECT_FALSE(sprite->getPointByRadius(90, 1));
	EXPECT_EQ(sprite->getPointByRadius(90, 0), (Point{half * 2, half}));

	EXPECT_FALSE(sprite->getProgramState());
	// The mask is looked up by the name of the picture with @alpha before its ending, so it has to
	// be among the pictures before the sprite is made.
	auto alpha = make<engine::Texture>(engine::Pixels(4, 4), "split@alpha.png");
	engine::director().pictures().addTexture(alpha->name(), alpha);
	sprite = make<RadialSprite>(make<Sprite>(make<engine::Texture>(engine::Pixels(4, 4), "split.png")));
	ASSERT_TRUE(sprite->getProgramState());
	EXPECT_EQ(std::get<Ref<engine::Texture>>(sprite->getProgramState()->uniforms().at("mask_texture")), alpha);
}

TEST_F(OlderControlsTest, ANumberMovesToItsEndAndOneMoveFollowsAnother)
{
	std::vector<double> seen;
	double value = 20;
	auto get = [&] { return value; };
	auto set = [&](double now) { seen.push_back(value = now); };
	auto tween = std::make_unique<DOTween>();
	int arrived = 0;
	// A new way may begin inside the completion call. It does so only at the first arrival, or the
	// number would never come to rest.
	tween->OnComplete([&] {
		if (++arrived == 1)
			tween->To(get, set, 0, 0.5);
	});
	tween->To(get, set, 80, 0.5);
	// The start value is written at once, before any time has passed.
	EXPECT_EQ(seen, std::vector<double>{20});
	// A tween moves one number at a time: a second way is refused while the first is under way.
	EXPECT_THROW(tween->To(get, set, 0, 1), std::logic_error);
	// Half of the time gives half of the way, 20 + 60 / 2 = 50. The tolerance leaves room for the
	// length of a frame.
	wait(0.25);
	EXPECT_NEAR(value, 50, 3);
	wait(0.3);
	// The last step lands exactly on the end and not beyond it.
	EXPECT_EQ(*std::max_element(seen.begin(), seen.end()), 80);
	EXPECT_EQ(arrived, 1);
	wait(0.5);
	EXPECT_EQ(value, 0);
	EXPECT_EQ(arrived, 2);

	tween->To(get, set, 10, 1);
	// A plain Kill leaves the number where it is and doesn't count as an arrival; Kill(true) puts
	// it at its end and does, which makes the third one.
	tween->Kill();
	EXPECT_EQ(value, 0);
	tween->To(get, set, 10, 1).Kill(true);
	EXPECT_EQ(value, 10);
	EXPECT_EQ(arrived, 3);
	tween->To(
		get,
		[&](double now) {
			value = now;
			if (now == 20) { // its last step begins another way at once
				tween->Kill();
				tween->To(get, set, 30, 1);
			}
		},
		20, 0.1);
	wait(0.3);
	EXPECT_LT(value, 30);
	// The way to 20 was killed in its own last step, so its completion must not be told, nor may
	// it end the way to 30 that began there.
	EXPECT_EQ(arrived, 3);
	wait(1);
	EXPECT_EQ(value, 30);
	EXPECT_EQ(arrived, 4);
	tween->To(get, set, 50, 1);
	tween.reset(); // and nobody moves it any more
	wait(0.3);
	EXPECT_EQ(value, 30);
}

TEST_F(OlderControlsTest, ChainsKeepTheirGapsAndCloseThoseOfHiddenNodes)
{
	auto parent = make<Node>();
	parent->setContentSize(400, 400);
	NodeList nodes;
	for (double x : {0, 55, 113}) { // gaps of 5 and 8
		nodes.push_back(make<Node>());
		nodes.back()->setContentSize(50, 40);
		nodes.back()->setPosition(x, 300);
		parent->addChild(nodes.back());
	}
	// The nodes are handed over out of order on purpose: the chain follows their positions, not
	// the order of the list.
	auto chain = ZadaDCreateAchoringLayout({nodes[2], nodes[0], nodes[1]}, ChainSide::left, true);
	nodes[0]->setContentSize(70, 40);
	ZadaDLayout(chain);
	// The first node is now 70 wide, so the second starts at 70 + 5 = 75 and the third at 75 + 50
	// + 8 = 133.
	EXPECT_EQ(nodes[1]->getPositionX(), 75);
	EXPECT_EQ(nodes[2]->getPositionX(), 133);
	nodes[1]->setVisible(false);
	ZadaDLayout(chain);
	// The hidden node gives up its width and its gap of 5. The third keeps its own gap of 8 and
	// stands at 70 + 8.
	EXPECT_EQ(nodes[2]->getPositionX(), 78);

	nodes[0]->setAnchorPoint({0.5, 0.5});
	ZadaDSetNodeTop(*nodes[0], 100);
	// The top is reached whatever the anchor: with a height of 40 and the anchor in the middle,
	// 100 - 20 = 80.
	EXPECT_EQ(nodes[0]->getPositionY(), 80);

	nodes[0]->setName("head");
	nodes[1]->setName("body");
	ZadaDSaveAnchorInfo(*parent, {{"head"}}, {{"b"}, {"x"}}, {{"body"}});
	// The parent grows by 100 after its children's places were saved. The head stays where it is,
	// and the body takes up the whole growth, 40 + 100 = 140.
	parent->setContentSize(400, 500);
	ZadaDLayoutAchoredChildren(*parent);
	EXPECT_EQ(ZadaDGetBoundBox(*nodes[0]).top, 100);
	EXPECT_EQ(nodes[1]->getContentSize().height, 140);
	// The body reached from 300 to 340 in a parent 400 high, so its middle was 320 - 200 = 120
	// above the parent's.
	EXPECT_EQ(nodes[1]->getPositionY() + 70, 250 + 120); // its middle as far above the parent's as before

	nodes[0]->setPositionY(500);
	nodes[2]->setContentSize(50, 70);
	// The second argument is the height before the change. The node grew from 40 to 70, so what
	// lies above it moves up by 30, the parent grows by 30, and the node itself stays.
	ZadaDStrechHeight(*nodes[2], 40);
	EXPECT_EQ(nodes[0]->getPositionY(), 530);
	EXPECT_EQ(nodes[2]->getPositionY(), 300);
	EXPECT_EQ(parent->getContentSize().height, 530);
}

TEST(OlderHelpersTest, BadgesCountThemselvesAndTheirDirectChildren)
{
	redPointMgr badges;
	badges.add("A", 2);
	badges.add("B", 3, "A");
	badges.add("C", 1, "A");
	badges.add("leaf", 10, "B");
	// That is 2 + 3 + 1; the ten of the leaf lie two levels down and don't count here.
	EXPECT_EQ(badges.total("A"), 6);
	EXPECT_EQ(redPointMgr::makeIconByStyle(gRedPointStyle::redWithNum, 6), "一个红点=6");
	badges.wipe("A"); // B has one below it, and stays
	EXPECT_EQ(badges.total("A"), 0);
	// By the same rule B stood at 3 + 10 = 13 before, so the leaf's ten are gone while its own
	// three are left.
	EXPECT_EQ(badges.total("B"), 3);
	EXPECT_EQ(badges.total("C"), 0);
	// Each of the two is the parent of the other. Wiping has to come to an end all the same.
	badges.add("ring", 1, "round");
	badges.add("round", 1, "ring");
	badges.wipe("ring");
	EXPECT_EQ(badges.total("ring"), 0);
}

TEST_F(OlderControlsTest, ADropBoxUnfoldsChoosesAndMovesWithItsBar)
{
	auto box = show("commonDropBox")->as<commonDropBox>();
	std::vector<Value> entries;
	// Twenty entries are more than the view holds, so there is something to scroll.
	for (int i = 1; i <= 20; i++)
		entries.push_back(Value::table({{"name", "Entry " + std::to_string(i)}}));
	box->initConfig({});
	box->initData(entries);
	box->initView();
	EXPECT_FALSE(isShown("row2"));
	tap("Button_dir");
	wait(0.3);
	EXPECT_TRUE(box->isUnfolded());
	tap("Button_up");
	// One press moves the list by a twelfth of its range, 100 / 12 = 8.33.
	EXPECT_NEAR(box->getPercent(), 50 / 6.0, 1e-6);
	tap("Button_down");
	EXPECT_NEAR(box->getPercent(), 0, 1e-6);

	// The thumb travels 200 points, from y -180 at 0 percent to -380 at 100, so -280 is the
	// middle.
	struct {
		double y, share;
	} const drags[] = {{-380, 100}, {-180, 0}, {-280, 50}};
	Point thumb = box->child("Panel_slider")->toWorld({25, 50});
	for (auto [y, share] : drags) {
		// Two moves are sent, the last exactly at the wanted height. The finger also leaves the
		// bar's column, and the height alone decides.
		drag({thumb, box->node.toWorld({375, y + 1}), box->node.toWorld({375, y})});
		EXPECT_NEAR(box->getPercent(), share, 1e-6) << y;
		// The thumb has moved with the drag, so the next one must take hold of it at its new
		// place.
		thumb = box->child("Panel_slider")->toWorld({25, 50});
	}
	// From 50 percent, thirteen presses of a twelfth each are more than enough to reach 0; those
	// left over must not go below it. Only then can row2 be tapped for sure.
	tap("Button_down");
	for (int i = 0; i < 12; i++)
		tap("Button_down");
	tap("row2");
	wait(0.3);
	EXPECT_EQ(box->getSelectedItem()["name"].toText(), "Entry 2");
	EXPECT_FALSE(isShown("row2"));

	// Filling the same box again replaces the twenty entries. With nothing to scroll there is no
	// range to take a twelfth of, so one press goes from end to end.
	entries.resize(5); // as high as its view
	box->initData(entries);
	box->initView();
	tap("Button_dir");
	wait(0.3);
	tap("Button_up");
	EXPECT_EQ(box->getPercent(), 100);
	tap("Button_down");
	EXPECT_EQ(box->getPercent(), 0);
}

TEST_F(OlderControlsTest, TabsSwitchWithTheirHandlersOnly)
{
	auto tabs = show("commonTabBtn")->as<commonTabBtn>();
	std::string heard;
	auto hear = [&heard](int tag, const std::string &name) { heard += std::to_string(tag) + name + " "; };
	// A setting without a name or tag gets them from its place, so the first is tab1 with tag 1.
	// The third has no handler.
	std::vector<TabSetting> settings{{.handle = hear}, {.name = "second", .tag = 7, .handle = hear}, {}, {.handle = hear}};
	// The default click counts places from 1 and not tags: the second tab is chosen, and its
	// handler hears of it as of a tap.
	tabs->initView({.tabNum = 4, .defaultClick = 2, .tabsetArray = settings, .hasBgSelect = true});
	EXPECT_EQ(tabs->getCurTab(), tabs->getTabByName("second"));
	tap("tab1");
	tap("tab1"); // takes no touches now
	tap("tab3"); // has no handler
	EXPECT_EQ(heard, "7second 1tab1 ");
	EXPECT_TRUE(tabs->getTabByTag(7)->find("btn_list_04")->isVisible());
	// The badge is found by the tag, not by the place. A count of 0 hides it.
	tabs->setBigRedPointCount(7, 12);
	EXPECT_EQ(text("Text_redNum"), "12");
	tabs->setBigRedPointCount(7, 0);
	EXPECT_FALSE(isShown("Text_redNum"));
	// Two tabs take the first two of the four settings. Without the default click no tab is
	// current.
	tabs->initView({.tabNum = 2, .tabsetArray = settings, .unDefaultClick = true});
	EXPECT_EQ(tabs->getTabs().size(), 2u);
	EXPECT_FALSE(tabs->getCurTab());
	EXPECT_THROW(tabs->initView({.tabNum = 9, .tabsetArray = settings}), std::logic_error);
	// The next tabs have the same names, and the taps by name below are meant for them.
	tabs->node.removeFromParent();

	auto slim = show("commonTabBtnEX")->as<commonTabBtnEX>();
	heard.clear();
	// Setting up the same tabs twice must replace the first set, leaving two children and not
	// four. The default click is heard both times, which explains the doubled tab1 below.
	for (int times = 0; times < 2; times++)
		slim->initView({.tabNum = 2, .tabsetArray = settings});
	EXPECT_EQ(slim->child("Node_tab")->getChildren().size(), 2u);
	tap("second");
	EXPECT_EQ(heard, "1tab1 1tab1 7second ");
	slim->setNewState(7, true);
	slim->setNewState(7, false);
	EXPECT_FALSE(isShown("Sprite_new"));
}

TEST_F(OlderControlsTest, PromptsRunTheirCallbackOnceAndTipsReuseTheirParagraphs)
{
	int pressed = 0;
	gUIMgr->showBox<commonPromptBoxTitle>({"gates", "Closed.", "Well", {}});
	wait(0.5);
	// The title is shown in capitals, whatever it was given as.
	EXPECT_EQ(text("Text_title"), "GATES");
	tap("Button_yes");
	wait(0.5);
	ASSERT_TRUE(isShown("Button_yes")); // without a callback it stays
	// The open box takes new data in place. Now that it has a callback, the same button calls it
	// and closes the box.
	gUIMgr->get<commonPromptBoxTitle>()->initData({"a", "b", "c", [&] { pressed++; }});
	tap("Button_yes");
	wait(1);
	EXPECT_EQ(pressed, 1);
	EXPECT_FALSE(isShown("Button_yes"));

	ZadaDShowTextTip({}, Value::list({790100, 790099, 790100}));
	auto tip = gUIMgr->get<CommonTextTip>();
	auto column = tip->child("layoutDesc");
	EXPECT_EQ(column->getChildren().size(), 3u);
	// The open tip is reused along with its three paragraphs. One is filled, and those left over
	// are hidden rather than removed, so the count of children stays.
	ZadaDShowTextTip(790099, Value::list({790099}));
	EXPECT_EQ(gUIMgr->get<CommonTextTip>().get(), tip.get());
	EXPECT_EQ(column->getChildren().size(), 3u);
	EXPECT_TRUE(column->getChildren()[0]->isVisible());
	EXPECT_FALSE(column->getChildren()[1]->isVisible());
}

TEST_F(OlderControlsTest, ASliderFollowsTheFingerAndSnapsWhenItIsLifted)
{
	auto row = show("commonSliderA");
	auto slider = row->as<commonSlider>();
	std::vector<int64_t> heard;
	slider->setSliderCallBack([&](int64_t value) { heard.push_back(value); });
	auto bar = row->find<engine::Slider>("Slider_slider");
	// Turns a share of the bar's width into a point of the world at half its height.
	auto at = [&](double share) { return bar->toWorld({bar->getContentSize().width * share, bar->getContentSize().height / 2}); };

	slider->initData({.minValue = 1, .maxValue = 10, .curValue = 1});
	EXPECT_EQ(text("Text_max"), "/10");
	// Half of the bar is 1 + 9 * 0.5 = 5.5, which becomes the value 5. Once the finger is lifted
	// the thumb goes to the place of that value, 4 / 9 or 44 percent, instead of staying at 50.
	drag({at(0.3), at(0.5)});
	EXPECT_EQ(slider->getSliderCurValue(), 5);
	EXPECT_EQ(bar->getPercent(), 44);
	EXPECT_EQ(heard.back(), 5);
	tap("Button_up");
	EXPECT_EQ(slider->getSliderCurValue(), 6);

	slider->initData({.minValue = 5, .maxValue = 100, .curValue = 95, .isChristmas = true});
	// One press takes 95 to 100 in this style, and a further press at the upper end changes
	// nothing.
	for (int64_t value : {100, 100}) {
		tap("Button_up");
		EXPECT_EQ(slider->getSliderCurValue(), value);
	}
	// With equal ends there is no range to divide by: the bar counts as full, and a current value
	// of 9 is brought back to 3.
	slider->initData({.minValue = 3, .maxValue = 3, .curValue = 9});
	EXPECT_EQ(slider->getSliderCurValue(), 3);
	EXPECT_EQ(bar->getPercent(), 100);
	row->removeFromParent();

	auto own = make<Node>();
	own->setPosition(300, 500);
	engine::director().scene().addChild(own, 1000);
	// The node is bare: this slider makes its own parts, btnUp among them, and needs no layout.
	auto custom = own->as<commonCustomSlider>();
	custom->initData(0, 10, 2.5);
	tap("btnUp");
	// The step is 1 and the fraction is kept.
	EXPECT_EQ(custom->getValue(), 3.5);
	custom->initData({}, 3);
	EXPECT_EQ(custom->getValue(), 3);
}

TEST_F(OlderControlsTest, ADraggedRedDotBurstsFarFromHomeOnly)
{
	auto row = make<Node>(), badge = make<Node>(), layer = make<Node>();
	auto button = make<engine::Widget>();
	button->setContentSize(40, 40);
	button->setPosition(300, 500);
	row->addChild(badge, 0, "imgNumberBg");
	for (auto node : std::initializer_list<Ref<Node>>{row, button, layer})
		engine::director().scene().addChild(node, 1000);
	int burst = 0;
	auto dot = layer->as<commonRedPointLayer>();
	// The layer hides the badge inside the row while its own dot is dragged. The callback adds up
	// event types, so the sum stays 0 until a burst adds 1.
	dot->initWithData({.number = "7",
					   .sender = button,
					   .callBack = [&](auto &event) { burst += event.eventType; },
					   .autoEnableTouch = true,
					   .mailItem = {row}});
	// The middle of the button, whose lower left corner is at (300, 500) and whose sides are 40
	// long.
	Point home{320, 520};
	// The finger goes 300 points away but is lifted at 50. The place where it is lifted decides,
	// so nothing bursts, and the badge stays hidden until the dot is home again.
	drag({home, home + Point{300, 0}, home + Point{50, 0}});
	EXPECT_FALSE(badge->isVisible());
	EXPECT_EQ(dot->homeRadius(), 12.5);
	wait(1);
	EXPECT_TRUE(badge->isVisible());
	// A distance of 100 still belongs to home; 101 is the first that bursts.
	drag({home, home + Point{0, 100}});
	EXPECT_EQ(burst, 0);
	wait(1);
	drag({home, home + Point{0, 101}});
	EXPECT_EQ(burst, 1);
	EXPECT_FALSE(badge->isVisible());
	wait(0.1);

	// one layer serves several badges: each is dragged from its own place
	auto otherRow = make<Node>(), otherBadge = make<Node>();
	auto otherButton = make<engine::Widget>();
	otherButton->setContentSize(40, 40);
	otherButton->setPosition(100, 300);
	otherRow->addChild(otherBadge, 0, "imgNumberBg");
	for (auto node : std::initializer_list<Ref<Node>>{otherRow, otherButton})
		engine::director().scene().addChild(node, 1000);
	// This adds a second badge and must not take the first one's place.
	dot->initWithData({.number = "2", .sender = otherButton, .autoEnableTouch = true, .mailItem = {otherRow}});
	// The burst has hidden the first badge, so it is shown again by hand before the next drag.
	badge->setVisible(true);
	drag({home, home + Point{0, 50}});
	EXPECT_FALSE(badge->isVisible());
	EXPECT_TRUE(otherBadge->isVisible());
	wait(1);
	EXPECT_TRUE(badge->isVisible());
}

TEST_F(OlderControlsTest, ARingOfCellsIsDraggedSnapsAndTakesTheShorterWay)
{
	auto panel = make<engine::Widget>();
	panel->setContentSize(400, 200);
	panel->setPosition(100, 400);
	engine::director().scene().addChild(panel, 1000);
	auto ring = panel->as<ActionLayer>();
	std::map<Node *, int> shown;
	auto create = [] { return make<Node>(); };
	auto update = [&](Node &cell, int item) { shown[&cell] = item; };
	// An unknown style is refused by the return value.
	EXPECT_FALSE(ring->init("createNothing", 5, 5, create, update));
	ASSERT_TRUE(ring->init("createCardMove", 3, 10, create, update));
	EXPECT_EQ(ring->getShowNum(), 7); // the style's own
	// Finds the cell standing at x and tells its item. Items count from 1, which leaves 0 for a
	// hidden cell and -1 for no cell at all.
	auto inSlot = [&](double x) {     // of the middle
		for (auto &cell : ring->getCells())
			if (std::abs(cell->getPositionX() - x) < 0.01)
				return cell->isVisible() ? shown[cell.get()] : 0;
		return -1;
	};
	EXPECT_EQ(inSlot(200), 4);
	// The offset is the item less its slot: with 10 items in 7 slots it ends at 10 - 7 = 3. Item 5
	// in slot 4 makes it 1.
	ring->updateNode(99); // the last item comes no further than to the last slot
	EXPECT_EQ(ring->getOffset(), 3);
	ring->jumpToIndex(5, 4);
	EXPECT_EQ(inSlot(200), 5);

	ring->setCellBounceRatio(1);
	// An item takes 800 / 10 = 80 points, so 40 points are half an item and 1 becomes 1.5. The 100
	// points upwards don't count. After the finger is lifted the ring snaps to the whole offset 2.
	drag({{300, 500}, {340, 600}}); // 40 of 800 points, 10 items
	EXPECT_NEAR(ring->getOffset(), 1.5, 1e-9);
	wait(0.5);
	EXPECT_EQ(ring->getOffset(), 2);

	ring->setDataRound(true);
	ring->jumpToIndex(1, 4);
	// In a closed ring item 10 is one step back from item 1, and nine steps forward would be the
	// longer way.
	ring->scrollToIndex(10, 4);
	double before = ring->getOffset();
	wait(0.5);
	EXPECT_EQ(ring->getOffset(), before - 1);
	EXPECT_EQ(inSlot(200), 10);
	// Three items are fewer than the seven slots, and the middle must still show one of them.
	ring->updateNum(3);
	EXPECT_GT(inSlot(200), 0);
}

TEST(OlderHelpersTest, MapGeometry)
{
	using namespace serviceFunctions;
	// A hit must lie on both segments. In the fourth case the lines meet at (1, 1), but the second
	// segment begins only at x = 2.
	struct {
		Point p1, p2, p3, p4;
		std::optional<Point> hit;
		bool isParallel;
	} const cases[] = {{{0, 0}, {2, 2}, {0, 2}, {2, 0}, Point{1, 1}, false},
					   {{0, 0}, {1, 1}, {2, 2}, {3, 3}, {}, true},
					   {{0, 0}, {0, 1}, {2, 0}, {2, 1}, {}, false},
					   {{0, 0}, {1, 1}, {2, 0}, {3, -1}, {}, false},
					   {{1, -1}, {1, 5}, {0, 0}, {3, 3}, Point{1, 1}, false}};
	for (auto &[p1, p2, p3, p4, hit, isParallel] : cases) {
		auto found = getHitPoint(p1, p2, p3, p4);
		EXPECT_EQ(found.point, hit);
		EXPECT_EQ(found.isParallel, isParallel);
	}
	// Crossing the border counts: a segment wholly inside the rectangle doesn't intersect it.
	EXPECT_TRUE(lineIntersectRang({5, 5}, {5, 15}, {0, 0, 10, 10}));
	EXPECT_FALSE(lineIntersectRang({5, 5}, {6, 6}, {0, 0, 10, 10}));
	EXPECT_NEAR(pointToLine(0, 0, 10, 0, 5, 3), 3, 1e-9);
	// The foot of the perpendicular lies before the segment's start, so the distance to that end
	// counts, 5 for the sides 3 and 4.
	EXPECT_EQ(pointToLine(0, 0, 10, 0, -3, 4), 5);
	// Map distances are in hundredths: 5 fields are 500.
	EXPECT_EQ(getMapDistance(0, 0, 3, 4), 500);
	EXPECT_EQ(getPosFromMapKey(getMapKey(12, 34)), (Point{12, 34}));
}

TEST(OlderHelpersTest, KingdomsLieOnASpiral)
{
	using namespace kingdomPointDefine;
	// Numbers wind clockwise around 1. Ring n ends at (-n, n) with the square of 2n + 1: 9 for the
	// first, 441 for the tenth and last. The next ring starts right beside or above, as 10 does
	// above 9.
	struct {
		int x, y, id;
	} const places[] = {{0, 0, 1}, {0, 1, 2}, {1, 1, 3}, {-1, 1, 9}, {-1, 2, 10}, {-10, 10, 441}, {-10, -10, 421}};
	for (auto [x, y, id] : places) {
		EXPECT_EQ(getKidBgPos(x, y), id);
		EXPECT_EQ(getKingdomPointWithID(id), (Point{double(x), double(y)}));
	}
	// The order is above, below, left, right, and 0 stands for a place outside the map. Right of
	// 441 lies 362, the first of the same ring, 19 * 19 + 1.
	EXPECT_EQ(getNeighbourKingdoms(1), (std::array{2, 6, 8, 4}));
	EXPECT_EQ(getNeighbourKingdoms(441), (std::array{0, 440, 0, 362}));
	EXPECT_EQ(getNeighbourKingdoms(442), (std::array{0, 0, 0, 0}));
	EXPECT_EQ(getKingdomIDWithPoint({11, 0}), 0);
	// Kingdoms 2 and 6 differ in y alone, which gives 3; 4 and 8 differ in x alone, which gives 1;
	// 3 and 7 differ in both, which gives 0. A kingdom and itself count as a column.
	EXPECT_EQ(getDir(2, 6), 3);
	EXPECT_EQ(getDir(4, 8), 1);
	EXPECT_EQ(getDir(3, 7), 0);
	EXPECT_EQ(getDir(1, 1), 3);
}

TEST(OlderHelpersTest, ArmyIds)
{
	using namespace serviceFunctions;
	// Ids come as text here and as numbers below, and both forms must be judged alike. The highest
	// last digits depend on the digit before the kind: 10004411 is still an army and 10004412 is
	// not, while 10009712 is one and 10009713 is not.
	for (int id : {401, 710, 906, 10000401, 10004411, 10009712})
		EXPECT_TRUE(isArmyID(std::to_string(id))) << id;
	for (int id : {400, 411, 800, 911, 10000411, 10004412, 10009713, 10000801})
		EXPECT_FALSE(isArmyID(id)) << id;
	EXPECT_FALSE(isArmyID("knight"));
	EXPECT_EQ(getIDType(850), gIDType::TRAP);
	EXPECT_EQ(getIDType(10003), gIDType::RESOURCE);
	EXPECT_EQ(JudgeItemType(10003), Value(int(gIDType::RESOURCE)));
	// The level goes in less one: level 10 puts a 9 before the 401. Level 0 leaves the id as it
	// is, and so does the kind 906.
	EXPECT_EQ(transformArmyID(401, 10), Value(10009401));
	EXPECT_EQ(transformArmyID(906, 2), Value(906));
	EXPECT_EQ(transformArmyID(401, 0), Value(401));
	// Shares are cut to whole percents, 1 / 3 to 33 and 2 / 3 to 66, so they needn't add up to
	// 100. Id 9 counts neither in the sum nor in the result, and an empty count is left out.
	auto shares = getArmyPercentData({{1, 1}, {2, 2}, {9, 50}, {3, 0}}, [](int64_t id) { return int(id); });
	EXPECT_EQ(shares, (std::map<int, int>{{1, 33}, {2, 66}}));
}

TEST(OlderHelpersTest, TextsAndTables)
{
	using namespace serviceFunctions;
	using Texts = std::vector<std::string>;
	EXPECT_EQ(utf8_decode("\xC3\xA9"), 233);
	// In turn: a cut sequence, an overlong zero, a continuation byte alone, a lead byte followed
	// by a letter, two characters, and another cut sequence.
	for (const char *malformed : {"\xC3", "\xC0\x80", "\xA9", "\xC3\x41", "ab", "\xED"})
		EXPECT_FALSE(utf8_decode(malformed)) << malformed;
	EXPECT_EQ(isEmojiChar("😀"), true);
	EXPECT_EQ(isEmojiChar("王"), false);
	EXPECT_EQ(convertStringToArray("aé王😀"), (Texts{"a", "é", "王", "😀"}));
	EXPECT_TRUE(isMatchEnNumAndArPerfectly("abcم12"));
	EXPECT_FALSE(isMatchEnNumAndArPerfectly("abc 12"));
	EXPECT_FALSE(isMatchEnNumAndArPerfectly(""));
	EXPECT_EQ(vagueCompare("Ab", "abc"), 2);
	// The dot is a plain character here and doesn't stand for any letter.
	EXPECT_EQ(vagueCompare("a.", "abc"), 0);
	EXPECT_EQ(split("a,,b", ","), (Texts{"a", "", "b"}));
	// The separator may escape a dot with a percent sign, as Lua patterns do. An empty separator
	// leaves the text whole.
	EXPECT_EQ(split("1.25", "%."), (Texts{"1", "25"}));
	EXPECT_EQ(split("a", ""), (Texts{"a"}));
	EXPECT_EQ(formatStr2Table("lv 12, x"), (Texts{"lv", "12", "x"}));

	// The flat list is cut into records of two, counted from 1, so the second holds 3 and 4. A
	// list that doesn't divide evenly is refused.
	EXPECT_EQ(tableFormat(Value::list({1, 2, 3, 4}), {"id", "num"}).at(2)["num"], Value(4));
	EXPECT_THROW(tableFormat(Value::list({1, 2, 3}), {"id", "num"}), std::logic_error);
	Value merged = Value::table({{"a", Value::table({{"x", 1}})}, {"b", 1}});
	// Tables under the same key are joined, new keys are added, and an empty table doesn't
	// displace the plain value of b.
	deepMerge(merged, Value::table({{"a", Value::table({{"y", 2}})}, {"b", Value::table()}, {"c", 3}}));
	EXPECT_EQ(merged, Value::table({{"a", Value::table({{"x", 1}, {"y", 2}})}, {"b", 1}, {"c", 3}}));
	EXPECT_EQ(VellDisInList(Value::list({1, 2}), Value::list({2, 3})), false);
	for (int i = 0; i < 250; i++)
		print({"line ", i});
	EXPECT_EQ(printed().size(), 201u);
	EXPECT_TRUE(printed().back().ends_with("line 249"));
}

TEST_F(OlderControlsTest, SumsSchedulesAndPlaces)
{
	// Each face has its value and how many of it are owned. The smallest faces come first with min
	// and the largest with max; the third argument limits the number of results.
	const std::vector<OwnedFace> faces{{3, 5}, {6, 5}};
	EXPECT_EQ(ZadaDBestAllocation_min(12, faces), (Combinations{{3, 3, 3, 3}, {3, 3, 6}, {6, 6}}));
	EXPECT_EQ(ZadaDBestAllocation_max(12, faces), (Combinations{{6, 6}, {6, 3, 3}, {3, 3, 3, 3}}));
	EXPECT_EQ(ZadaDBestAllocation_max(12, faces, 1).size(), 1u);
	// Neither threes nor sixes add up to 13, and no nearest sum is offered instead.
	EXPECT_TRUE(ZadaDBestAllocation_max(13, faces).empty());
	EXPECT_EQ(StringUtil::parseTimeStr(2, "3 12:30:00"), Value::table({{"weekDay", 3}, {"hour", 12}, {"min", 30}, {"sec", 0}}));
	// A text with missing parts gives an empty table, an unknown kind no value at all.
	EXPECT_TRUE(StringUtil::parseTimeStr(1, "12:30").empty());
	EXPECT_FALSE(StringUtil::parseTimeStr(5, "1"));
	// That is 86400 + 3600 + 60 + 1 seconds.
	EXPECT_EQ(TimeUtil::getTimeCheatInterval(90061), "01天01时01分01秒");
	EXPECT_TRUE(VelDIsPointInPolygon({{0, 0}, {4, 0}, {4, 4}, {0, 4}}, {1, 3}));
	EXPECT_FALSE(VelDIsPointInPolygon({{0, 0}, {4, 0}, {4, 4}, {0, 4}}, {5, 3}));
	EXPECT_NEAR((CoordinatesInCircular({.radius = 10, .percent = 0.5}) - Point{0, -10}).length(), 0, 1e-9);
	auto placed = make<Node>();
	UIUtil::adaptationPosition(*placed, 200, 300, adaptationType::LeftAndRight);
	EXPECT_EQ(placed->getPositionX(), 340);
	UIUtil::adaptationPosition(*placed, 450, 830);
	EXPECT_EQ(placed->getPositionY(), 1136 - 450);
	UIUtil::HeroSpriteTurn(*placed, 200100001, 7); // in the council he looks the other way
	EXPECT_EQ(placed->getScaleX(), -1);
	// The same node is turned back, so the scale has to be set in both cases.
	UIUtil::HeroSpriteTurn(*placed, 200100001, 8);
	EXPECT_EQ(placed->getScaleX(), 1);
}

TEST_F(OlderControlsTest, DescriptionsBecomeNodes)
{
	CCSUICreator creator;
	auto record = [](const char *kind, Value options) { return Value::table({{"classname", kind}, {"options", options}}); };
	// Each kind must apply the shared options itself or through a common step; y isn't given and
	// has to become 0.
	for (const char *kind :
		 {"Node",     "Layer",       "Sprite", "Scale9Sprite", "ImageView", "Button",     "LoadingBar", "Slider",
		  "CheckBox", "LabelBMFont", "Label",  "LabelAtlas",   "TextField", "editbox",    "Panel",      "ScrollView",
		  "ListView", "PageView",    "Text",   "TextBMFont",   "Particle",  "ProjectNode"}) {
		auto made = creator.generateUINode(record(kind, Value::table({{"x", 30}, {"anchorPointY", 1}, {"name", "it"}})));
		ASSERT_TRUE(made) << kind;
		EXPECT_EQ(made->getPosition(), (Point{30, 0})) << kind;
		EXPECT_EQ(made->getAnchorPoint().y, 1) << kind;
		EXPECT_EQ(made->getName(), "it") << kind;
	}
	Value panel = record("Panel", Value::table({{"width", 300}, {"height", 200}, {"colorType", 1}}));
	panel.set("children",
			  Value::list({Value::table({{"options", Value::table()}}), record("Button", Value::table({{"buttonText", "Go"}}))}));
	auto made = creator.generateUINode(panel);
	EXPECT_EQ(made->getContentSize(), (Size{300, 200}));
	ASSERT_EQ(made->getChildren().size(), 1u); // one had no kind
	EXPECT_EQ(dynamic_cast<engine::Button &>(*made->getChildren()[0]).getTitleText(), "Go");
	// The defaults are written into the record that was handed over, so the caller sees them
	// afterwards.
	EXPECT_EQ(panel["options"]["y"], Value(0));
	Value ground = Value::table({{"fileData", Value::table({{"path", "bg_box_01"}})},
								 {"scale9Enable", true},
								 {"capInsetsX", 20},
								 {"capInsetsY", 30},
								 {"capInsetsWidth", 5},
								 {"capInsetsHeight", 6}});
	auto stretched = creator.generateUINode(record("Panel", ground));
	EXPECT_EQ(dynamic_cast<engine::Panel &>(*stretched).getBackGroundPicture()->getMiddle(), (engine::Rect{20, 30, 5, 6}));
	// A record without a kind is skipped, but an unknown kind is an error.
	EXPECT_THROW(creator.generateUINode(record("Cube", {})), std::runtime_error);
}

TEST_F(OlderControlsTest, TheOlderRegistryIsEmptyBeforeTheLogin)
{
	EXPECT_FALSE(gModuleMgr::getObject("gametop"));
	EXPECT_FALSE(gModuleMgr::getModule("none"));
}
