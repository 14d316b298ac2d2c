#include "app/common/tabMachine/tabAction.h"

#include "app/common/tabMachine/MachineFixture.h"
#include "engine/layout/Timeline.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

using namespace game;

namespace {

struct TabActionTest : testing::Test {
	TabActionTest() { director.scene().addChild(node); }
	~TabActionTest() override { engine::setLogSink({}); }
	void run(const Tab &tab)
	{
		machine.installTab(tab);
		machine.start();
	}
	std::string position() const { return Value(node->getPositionX()).toText() + "," + Value(node->getPositionY()).toText(); }
	// what show() says before the first frame and after each until the step ends
	template <class F> std::string frames(double seconds, F show)
	{
		std::string all = show();
		for (int i = 0; i < 20 && machine.isRunning(); i++) {
			director.frame(seconds);
			all += " " + show();
		}
		return all;
	}

	engine::Director director;
	vandoTabMachine machine;
	engine::Ref<engine::Node> node = engine::make<engine::Node>();
	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
};

} // namespace

TEST_F(TabActionTest, ValuesMoveOverTime)
{
	std::string given;
	run(g_t::tween([&](double value) { given += Value(value).toText() + " "; }, 0, 10, 1));
	frames(0.25, [] { return std::string(); });
	EXPECT_EQ("0 2.5 5 7.5 10 10 ", given);
	struct Case {
		const char *name;
		double at0, at25, at75, at1;
	} curves[] = {{"defaultLine", 0, 0.25, 0.75, 1},
				  {"quadEaseIn", 0, 0.0625, 0.5625, 1},
				  {"quadEaseOut", 0, 0.4375, 0.9375, 1},
				  {"cubicEaseInOut", 0, 0.0625, 0.9375, 1},
				  {"expoEaseIn", 1.0 / 1024, std::pow(2, -7.5), std::pow(2, -2.5), 1},
				  {"expoEaseInOut", 0, 1.0 / 64, 1 - 1.0 / 64, 1},
				  {"circleEaseOut", 0, std::sqrt(7) / 4, std::sqrt(15) / 4, 1}};
	for (auto &[name, at0, at25, at75, at1] : curves) {
		double expected[] = {at0, at25, at75, at1}, rates[] = {0, 0.25, 0.75, 1};
		for (int i = 0; i < 4; i++)
			EXPECT_NEAR(expected[i], g_t::curve(name)(rates[i]), 1e-9) << name << " at " << rates[i];
	}
	EXPECT_FALSE(g_t::curve("quadEase"));
}

TEST_F(TabActionTest, TextsAppearCharacterByCharacter)
{
	auto label = engine::make<engine::Label>();
	auto text = [&] { return label->getString(); };
	run(g_t::printText(label, "aéb", 0.5));
	EXPECT_EQ("a a a a aé aé aéb aéb aéb", frames(0.25, text));
	label->setString("-");
	run(g_t::printText(label, "x", 0.25));
	EXPECT_EQ("- x x", frames(0.25, text));
}

TEST_F(TabActionTest, KeyframesLeadANodeThroughTheirTargets)
{
	node->setPosition(0, 10);
	int fired = 0;
	run(g_t::timeLine(node, "t=0.5,x=+10,+y= 10,e=done||t=1,x=0,cr=0,cg=0|t=1,y=5", {{"done", Tab{{"s1", [&] { fired++; }}}}}));
	EXPECT_EQ("0,10 5,15 10,20 5,20 0,20 0,5", frames(0.25, [&] { return position(); }));
	EXPECT_EQ(1, fired);
	EXPECT_EQ(engine::Color(), node->getColor());
	run(g_t::timeLine(node, ""));
	EXPECT_FALSE(machine.isRunning());
	run(g_t::timeLine(node, "t=0.25,x=5,e=nobody|t=0.5,x=7", {{"done", g_t::delay()}})); // it goes on
	EXPECT_EQ("0,5 5,5 7,5", frames(0.25, [&] { return position(); }));
	for (const char *wrong : {"x=5", "t=0.25,x=5,e=nobody"}) { // told, not followed
		run(g_t::timeLine(node, wrong));
		director.frame(0.25);
		EXPECT_EQ("7,5", position());
	}
}

TEST_F(TabActionTest, PathsGoThroughTheirPoints)
{
	run(g_t::catmullRom(node, 1, {{0, 0}, {100, 0}, {100, 100}}, true));
	EXPECT_EQ("0,0 50,-3.125 100,0 103.125,50 100,100", frames(0.25, [&] { return position(); }));
	EXPECT_THROW(g_t::catmullRom(node, 1, {{0, 0}}), std::invalid_argument);
}

TEST_F(TabActionTest, AnActionIsAwaitedAtMostAsLongAsItTakes)
{
	run(g_t::waitForAct(node, engine::moveTo(0.5, {10, 0})));
	EXPECT_EQ("0,0 5,0 10,0", frames(0.25, [&] { return position(); }));
	node->pause();
	run(g_t::waitForAct(node, engine::moveTo(0.5, {0, 0})));
	frames(0.25, [&] { return position(); });
	EXPECT_FALSE(machine.isRunning()) << "though the node stands still";
	run(g_t::waitForAct(node, engine::moveTo(0.5, {0, 0}), true));
	frames(0.25, [&] { return position(); });
	EXPECT_TRUE(machine.isRunning());
}

TEST_F(TabActionTest, FiguresAreAwaited)
{
	auto figure = engine::make<engine::Skeleton>("hero");
	director.scene().addChild(figure);
	run(g_t::waitSpineEvent(figure, "skillaction1"));
	figure->setAnimation(0, "attack", false);
	director.frame(0.25);
	EXPECT_TRUE(machine.isRunning());
	director.frame(0.5);
	EXPECT_FALSE(machine.isRunning());
	run(g_t::playSpineAnimation(figure, "attack"));
	director.frame(0.75);
	EXPECT_TRUE(machine.isRunning());
	director.frame(0.5);
	EXPECT_FALSE(machine.isRunning());
}

TEST_F(TabActionTest, TimelinesAreAwaited)
{
	auto clip = std::make_shared<engine::Clip>();
	clip->frames = 30;
	auto timeline = engine::make<engine::Timeline>(clip);
	node->run(timeline);
	run(g_t::waitForLastFrame(timeline));
	timeline->play();
	director.frame(0.25);
	EXPECT_TRUE(machine.isRunning());
	director.frame(0.25);
	EXPECT_FALSE(machine.isRunning());
}
