/*
 * Puts single controls into the running scene and drives them frame by frame, to check their
 * numbers, sizes, choices and callbacks. Layouts are loaded by name or written out in the test,
 * and a control is then laid over its node with as. Where timing or a half-finished gesture
 * matters, the tests use frames, press, move and release instead of tap and wait. Callbacks write
 * to heard or to a local list, so that calls too many show up as well as calls that are missing.
 */
#include "app/common/ui/UIUtil.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/controls/CommonEllipseBar.h"
#include "app/game/commonView/controls/commonBtnInstance.h"
#include "app/game/commonView/controls/commonChooseBtn.h"
#include "app/game/commonView/controls/commonProgressBar.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/commonToggle.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "engine/base/Pattern.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "support/Screens.h"

#include <filesystem>
#include <fstream>

using namespace game;
using engine::Button;
using engine::make;
using engine::Node;
using engine::Point;
using engine::Ref;
using engine::TouchPhase;
using engine::Widget;

namespace {

struct ControlsTest : test::Screens {
	Ref<Node> show(const std::string &layout, const std::string &text = {})
	{
		// A layout given as text is defined under its name first; without text the name must be
		// one that exists already.
		if (!text.empty())
			engine::layouts().define(layout, text);
		Ref<Node> node = engine::loadLayout(layout);
		node->setPosition(200, 500);
		// The high order puts the control above the screens that are open, so that they don't take
		// its touches.
		engine::director().scene().addChild(node, 1000);
		return node;
	}
	void frames(int count)
	{
		for (int i = 0; i < count; i++)
			client->frame(1 / 60.0);
	}
	void press(Point at) { engine::director().touches().touch(0, TouchPhase::began, at); }
	void move(Point to) { engine::director().touches().touch(0, TouchPhase::moved, to); }
	void release(Point at) { engine::director().touches().touch(0, TouchPhase::ended, at); }
	std::string heard;
};

} // namespace

TEST_F(ControlsTest, ABarRisesStepByStepAndFallsAtOnce)
{
	auto bar = show("valueBar")->as<commonProgressBar>();
	std::vector<double> seen;
	bar->setActionDelay(0.5);
	bar->setProgressDate({.maxValue = 100, .curValue = 40});
	EXPECT_EQ(text("Text_progress"), "40/100"); // the first value is there at once
	bar->setHandle([&](auto &data) { seen.push_back(data.actionValue); });

	// 150 is cut to the maximum of 100. The way from 40 then takes 0.5 seconds, or 30 frames, at 2
	// a frame, which gives 42 after the first.
	bar->updateData(150);
	frames(1);
	EXPECT_EQ(text("Text_progress"), "42/100");
	frames(40);
	EXPECT_EQ(text("Text_progress"), "100/100");
	// The start is told too, which makes 31 values with seen[i] = 40 + 2 * i, so seen[29] is 98.
	ASSERT_EQ(seen.size(), 31u);
	EXPECT_EQ(seen.front(), 40);
	EXPECT_NEAR(seen[29], 98, 1e-6);
	EXPECT_EQ(seen.back(), 100);

	seen.clear();
	bar->updateData(10);
	EXPECT_EQ(bar->getProgress(), 10);
	// Falling takes no frames: the handler hears one value and the bar is already there.
	EXPECT_EQ(seen.size(), 1u);
}

TEST_F(ControlsTest, NumbersAndBarsRollToExactlyTheirEnd)
{
	auto label = make<engine::Label>("", 20.0);
	engine::director().scene().addChild(label);
	auto score = ZadaDCreateScoreLabel(label, true);
	int64_t half = 0;
	int count = 0;
	// Keeps the number of the 31st call, about the middle of the 60 frames. At an even pace it
	// would be near 8,250, so more than 10,000 shows a quick start.
	score->setUpdateHandler([&](int64_t number) { half = ++count == 31 ? number : half; });
	score->runScoreAnimation(1200, 15300, 1);
	EXPECT_EQ(label->getString(), "1,200");
	frames(70);
	EXPECT_EQ(label->getString(), "15,300");
	EXPECT_GT(half, 10000); // fast at first

	auto bar = make<engine::ProgressBar>("progressbar_1");
	engine::director().scene().addChild(bar);
	auto filling = ZadaDCreateScoreBar(bar);
	// 171 of 100 must stop at a full bar.
	filling->runScoreAnimation(30, 171, 100, 0.5);
	EXPECT_NEAR(bar->getPercent(), 30, 1e-9);
	frames(40);
	EXPECT_EQ(bar->getPercent(), 100);
	// With a maximum of 0 there is nothing to divide by, and the bar must show 0.
	filling->runScoreAnimation(0, 5, 0, 0); // a bar of nothing
	EXPECT_EQ(bar->getPercent(), 0);
}

TEST_F(ControlsTest, OneOfSeveralButtonsIsChosen)
{
	// A child counts as a tab if it is a button or holds one. Of two buttons in a wrapper the
	// first is taken, and a child without any is passed over, which leaves a, b and c as 1, 2 and
	// 3.
	Ref<Node> root = show("Tabs", "Tabs\n  Button a 0,0 50x50\n  wrapped 100,0 50x50\n    Button b 0,0 50x50 anchor=left,bottom\n"
								  "    Button ignored 0,60 50x50\n  empty 0,0\n  Button c 200,0 50x50\n");
	Ref<Node> frame = make<Node>();
	root->addChild(frame);
	auto tabs = std::make_unique<commonTableUI>();
	tabs->init(
		{.parent = root,
		 .selectedIndex = 1,
		 .tableChangleCallback =
			 [this](int index, auto former) { heard += std::to_string(former.value_or(0)) + ">" + std::to_string(index) + " "; },
		 .frameChooseItem = frame,
		 .clickCheckHanlder = [](int index) { return index != 3; }});
	ASSERT_EQ(tabs->getTableBtns().size(), 3u);
	// Already chosen, so nothing is heard of this tap.
	tap("a");
	tap("b");
	tap("c"); // refused
	EXPECT_EQ(heard, "0>1 1>2 ");
	EXPECT_EQ(frame->getParent()->getName(), "b");
	EXPECT_TRUE(tabs->getTableTargetBtns(2)->isBright());
	EXPECT_FALSE(tabs->getTableTargetBtns(1)->isBright());
	// The first call is made silently by its second argument; the second names a tab that doesn't
	// exist and leaves the choice at 1.
	tabs->setSelectedIndex(1, true);
	tabs->setSelectedIndex(4);
	EXPECT_EQ(heard, "0>1 1>2 ");
	EXPECT_EQ(tabs->getSelectedIndex(), 1);
	// The buttons belong to the layout and live on, so their click handlers must do nothing once
	// the table has gone.
	tabs.reset();
	tap("b"); // its buttons may stay
	EXPECT_EQ(heard, "0>1 1>2 ");
}

TEST_F(ControlsTest, TagsStandInARowAndOneIsCurrent)
{
	auto tags = show("commonTagNode")->as<commonTagNode>();
	std::vector<std::string> sounds;
	engine::director().touches().buttons.playSound = [&](auto &sound) { sounds.push_back(sound.cue); };
	auto build = [&](std::vector<commonTagNode::Tag> list) {
		tags->initTagData({.tagList = std::move(list), .tagCallBack = [this](auto &tag) { heard += tag.toText() + " "; }});
	};
	build({{"bag", "Bag"}, {"map", "Map"}, {"all", "Everything that there is"}});
	auto at = [&](size_t i) { return tags->getNodeTagNormalList()[i]->getPositionX(); };
	// A tag is 119 wide with 3 between two, so they start at 0, 122 and 244.
	EXPECT_EQ(at(1), 122);
	EXPECT_EQ(at(2), 244);
	EXPECT_GT(-tags->node.find("nodeTagAll")->getPositionX(), 119 * 3 + 6 + 20); // the last one grew

	build({{"bag", "Bag"}, {"map", "Map"}});
	// Two tags take 119 * 2 + 3 and another 20, which is 261; the row is moved left by its whole
	// width. The three earlier tags must be gone.
	EXPECT_EQ(tags->node.find("nodeTagAll")->getPositionX(), -261);
	EXPECT_EQ(tags->node.find("nodeTagAll")->getChildren().size(), 3u); // two tags and the ground

	tags->changeCurrentTag("bag");
	EXPECT_TRUE(sounds.empty());
	build({{"bag", "Bag"}, {"map", "Map"}}); // the same again: none is current
	EXPECT_TRUE(tags->getCurrentTag().isNothing());
	// A tag chosen by the program makes no sound, unlike one that is tapped.
	tags->changeCurrentTag("bag");
	EXPECT_TRUE(sounds.empty());
	heard = "bag ";
	Ref<Node> second = tags->getNodeTagNormalList()[1];
	auto picture = [&] { return engine::View::childOf<engine::Sprite>(*second, "bgTagNormal")->getSpriteFrame()->name; };
	std::string normal = picture();
	Point middle = second->toWorld({60, 30});
	press(middle);
	EXPECT_NE(picture(), normal);
	// The finger leaves the tag before it is lifted: the picture goes back to normal and no tag is
	// chosen.
	move(middle + Point{0, 200});
	release(middle + Point{0, 200});
	EXPECT_EQ(picture(), normal);
	EXPECT_EQ(heard, "bag ");

	tap(middle);
	tap(middle);
	EXPECT_EQ(heard, "bag map ");
	EXPECT_EQ(sounds, std::vector<std::string>{"sound_common_tab"});
	// Forgets the current tag, so that choosing the same one is told again, still without a sound.
	tags->resetTag();
	tags->changeCurrentTag("map");
	EXPECT_EQ(heard, "bag map map ");
	EXPECT_EQ(sounds.size(), 1u);

	tags->initTagData({});
	EXPECT_FALSE(tags->node.isVisible());
}

TEST_F(ControlsTest, TogglesMayRefuse)
{
	auto toggle = show("toggleTab")->as<commonToggle>();
	auto entries = [&](size_t count) {
		return std::vector<commonToggle::Entry>(count, {.handle = [this](int tag, const std::string &) {
													heard += std::to_string(tag) + " ";
													// True means that the toggle refuses: the handler is
													// called for tab 2, but the choice stays at 1.
													return tag == 2;
												}});
	};
	// Of twelve entries ten are shown, and the shorter list afterwards must take the surplus tabs
	// away.
	toggle->initView({.tabsetArray = entries(12)});
	EXPECT_EQ(toggle->node.getChildren().size(), 10u + 1); // and the layout's manager
	toggle->initView({.tabsetArray = entries(3)});
	EXPECT_EQ(toggle->node.getChildren().size(), 3u + 1);
	heard = {};
	tap("tab2");
	EXPECT_EQ(toggle->getSelected(), 1);
	tap("tab3");
	EXPECT_EQ(toggle->getSelected(), 3);
	EXPECT_EQ(heard, "2 3 ");
	EXPECT_FALSE(toggle->node.find("tab1")->find("node_select")->isVisible());
}

TEST_F(ControlsTest, AStripOfTabsScrollsToTheChosenOne)
{
	Ref<Node> root = show("Strip", "Strip\n  ScrollView strip 0,0 300x110 anchor=left,bottom direction=horizontal\n    nodeTab : "
								   "chooseTab anchor=left,bottom\n");
	auto strip = root->find("strip")->as<commonChooseBtn>();
	strip->setTabChangCallback([this](auto &tab) { heard += std::to_string(tab.type) + " "; });
	// Here too true stops the change, so type 1 is neither chosen nor heard of.
	strip->setStopChangeHandler([](auto &tab) { return tab.type == 1; });
	std::vector<commonChooseBtn::Tab> tabs;
	for (int i = 0; i < 20; i++)
		tabs.push_back({i, "tab" + std::to_string(i)});
	strip->updateTabList(tabs);
	strip->switchToType(0);
	// Choosing the current type again isn't told a second time.
	strip->switchToType(0);
	strip->switchToType(1);
	EXPECT_EQ(strip->getType(), 0);
	strip->switchToType(15);
	frames(2);
	EXPECT_EQ(heard, "0 15 ");
	// Cells are counted from 1 and types here from 0, so type 15 is in cell 16.
	auto chosen = strip->node.as<commonScrollView>()->getCell(16);
	ASSERT_TRUE(chosen);
	EXPECT_TRUE(chosen->find("imgSelectView")->isVisible());
	EXPECT_EQ(engine::View::childOf<engine::Label>(*chosen, "Label")->getString(), "TAB15");
}

TEST_F(ControlsTest, AnyWidgetMayBeTappedOrHeldDown)
{
	auto widget = make<Widget>();
	widget->setContentSize(200, 200);
	engine::director().scene().addChild(widget, 1000);
	auto button = widget->as<commonBtnInstance>();
	button->setHandle([this](auto &, TouchPhase phase) { heard += phase == TouchPhase::began ? "long " : "tap "; });
	Point at{100, 100};
	// A finger may stray by 8 points and still tap; at 9 the touch is taken for a drag.
	for (double way : {8.0, 9.0}) { // the second is no tap
		press(at);
		move(at + Point{way, 0});
		release(at + Point{way, 0});
	}
	EXPECT_EQ(heard, "tap ");
	button->testClick();
	EXPECT_EQ(heard, "tap tap ");

	heard = {};
	button->setLongHandle([this](auto &, TouchPhase phase) { heard += phase == TouchPhase::began ? "long " : "tap "; });
	// 18 frames are 0.3 seconds and still a tap, 30 are 0.5 and a long press. Lifting the finger
	// after a long press mustn't add a tap.
	for (int held : {18, 30}) {
		press(at);
		frames(held);
		release(at);
	}
	EXPECT_EQ(heard, "tap long ");

	// From here on holding the button shows the item's tip, which stays just as long as the finger
	// does.
	button->setItemInfo(nullptr, 1001, 5);
	press(at);
	frames(30);
	EXPECT_TRUE(isShown("itemTip"));
	release(at);
	EXPECT_FALSE(isShown("itemTip"));
}

TEST_F(ControlsTest, SpeechBubblesGrowWithWhatIsSaid)
{
	auto talk = CommonTalk::create();
	engine::director().scene().addChild(Ref<Node>(&talk->node), 1000);
	talk->updateView({.txt = "Hi"});
	// 42 points of the width are the bubble's edges, so even the shortest text gets 166 points of
	// room.
	EXPECT_EQ(talk->getTalkSize().width, 208);
	double low = talk->getTalkSize().height;
	talk->updateView({.txt = "Hi", .lineSpacing = 2});
	EXPECT_EQ(talk->getTalkSize().height, low + 8);
	// With this flag the bubble takes its greatest width at once, 312 for the text and 42 for the
	// edges, however short the text is.
	talk->updateView({.txt = "Hi", .hideChangeSize = true});
	EXPECT_EQ(talk->getTalkSize().width, 312 + 42);
	std::string speech;
	for (int i = 0; i < 60; i++)
		speech += "words ";
	talk->updateView({.txt = speech});
	EXPECT_EQ(talk->getTalkSize().width, 312 + 42);
	// A long speech gets four lines of 30 and 39 points for the edges, 159 in all.
	EXPECT_EQ(talk->getTalkSize().height, 4 * 30 + 39);

	talk->updateView({.txt = "Welcome to our city"}); // between the two: as wide as the text, in whole points
	double measured = UIUtil::GetMeasureSize(*talk->child<engine::Label>("labTest")).width;
	ASSERT_TRUE(measured > 166 && measured < 312) << measured;
	// Rounded up, so that the text isn't broken for want of a fraction: 200.3 points of text would
	// make a bubble of 243.
	EXPECT_EQ(talk->getTalkSize().width, std::ceil(measured) + 42);
}

TEST_F(ControlsTest, QuestionMarksOpenTheRules)
{
	bool isRead = false;
	auto view = showDescription(24);
	ASSERT_TRUE(view);
	view->setHandle(engine::director().scene(), [&] { isRead = true; });
	wait(0.5);
	EXPECT_NE(text("DescriptionView").find("Heroes who read"), std::string::npos);
	tap(Point{320, 1100});
	wait(0.5);
	EXPECT_TRUE(isRead);
	// Number 99 is there but has no text, while 98 isn't there at all and throws.
	EXPECT_TRUE(DescriptionManager::getDescription(99).data.text.empty());
	EXPECT_THROW(showDescription(98), std::runtime_error);

	// whatever a screen or a table names is explained
	std::filesystem::path top = std::filesystem::path(engine::FileUtils::defaultPackagedPath()).parent_path().parent_path();
	int found = 0;
	auto isTold = [&found](int id, const std::string &where) {
		found++;
		EXPECT_NO_THROW(DescriptionManager::getDescription(id)) << where;
	};
	// Goes through the sources and tables line by line for the first name and the first number on
	// each line, and looks each of them up. A new question mark without a description therefore
	// fails here.
	for (const char *place : {"src/app/game", "res/tables"})
		for (auto &entry : std::filesystem::recursive_directory_iterator(top / place)) {
			std::ifstream file(entry.path());
			for (std::string line; entry.is_regular_file() && std::getline(file, line);) {
				// The name is turned into its number by trying each id from 1 to 99 until one has
				// the same name.
				if (auto name = engine::findPattern(line, "SystemIntroduceType::[%w_]+"))
					for (int id = 1; id < 100; id++)
						if ("SystemIntroduceType::" + std::string(membersOf<introduceDef::SystemIntroduceType>().name(id)) ==
							line.substr(name->begin, name->end - name->begin))
							isTold(id, line);
				if (auto named = engine::findPattern(line, "\"introduceID\": %d+"))
					isTold(std::stoi(line.substr(named->begin + 15, named->end - named->begin - 15)), line);
			}
		}
	// Guards against a search that finds nothing, as with a wrong folder or pattern, and so would
	// pass without having checked anything.
	EXPECT_GT(found, 15);
}

TEST_F(ControlsTest, ARingFillsAndItsSparkGoesWithItsTip)
{
	auto ring = CommonEllipseBar::create();
	engine::director().scene().addChild(Ref<Node>(&ring->node), 1000);
	Node &all = ring->node;
	struct {
		double asked, kept, spark, glowHeight, glowScale;
	} cases[] = {{-5, 0, 180, -200, 0},
				 {10, 10, 144, -190, 0},
				 {50, 50, 0, -150, 0.8},
				 {60, 60, -36, -160, 0.6},
				 {150, 100, -180, -200, 0}};
	for (bool isTurned : {false, true}) {
		ring->setDir(isTurned ? 0 : 1);
		// In the other direction everything is mirrored: angles and horizontal scales change their
		// sign, heights don't.
		double side = isTurned ? -1 : 1;
		for (auto &one : cases) {
			ring->setPercent(one.asked);
			EXPECT_EQ(ring->getPercent(), one.kept);
			EXPECT_NEAR(all.find("Node_effect")->getRotation(), side * one.spark, 1e-9) << one.asked;
			EXPECT_NEAR(all.find("Node_light")->getPositionY(), one.glowHeight, 1e-9) << one.asked;
			EXPECT_NEAR(all.find("Node_light")->getScaleX(), side * one.glowScale, 1e-9) << one.asked;
		}
		EXPECT_EQ(all.find("frame_base")->getScaleX(), side);
	}
	ring->setFrameBarVideo({}); // one that has ended already
	ring->setFrameBar();
	Ref<Node> film = make<Node>();
	ring->setFrameBarVideo(film, Point{3, 4});
	// The film takes the place of the bar's frame and is found under its name.
	EXPECT_EQ(all.find("frame_bar"), film);
	EXPECT_EQ(film->getPosition(), (Point{3, 4}));
	ring->setFrameAnimation();
	// Lets the frame's animation run for over a second, so that a missing picture would show
	// itself.
	frames(80); // all of its pictures are there
}
