/*
 * Opens and closes screens in the logged-in game by taps and keys, and checks which hooks run, in
 * which order, and who receives the input. Hall screens write their hooks into the shared string
 * heard, and hooks() returns and empties it, so an expectation covers what has happened since the
 * last call. enterHall() must come first: it logs in, defines the layout that the three halls
 * share and opens the first of them above the city. The other tests use the same stack to check
 * early taps, the wheel, the back key and leaks.
 */
#include "app/common/gameTimerManager.h"
#include "app/common/helpers/timers.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/play/Samples.h"
#include "engine/node/Touch.h"
#include "engine/widget/Button.h"
#include "support/Game.h"

using namespace game;
using engine::KeyEvent;

// Screens in the logged-in game, opened and closed as a player does it: by touches and the back key.
namespace {

std::string heard;

// Writes down its hooks, and opens the next screen with a button.
template <int N, class Base> struct Hall : Base {
	explicit Hall(engine::Node &layout) : Base(layout)
	{
		note("new");
		// Set in the constructor, and so only once: a screen that comes back from the cache is not
		// constructed again.
		this->setCache(N == 2);
		this->template child<engine::Button>("btnNext")->setClickCallback([] {
			if (N == 1)
				gUIMgr->show("ProbeSecond");
			else
				gUIMgr->showBox("ProbeBox");
		});
	}
	void onInit()
	{
		note("init");
		// The timer belongs to the screen. "late" would show up in heard if it outlived the
		// screen's closing.
		ZadaDCreateDelayTimer(*this, [this] { note("late"); }, 60);
	}
	void onMessageListener() override
	{
		note("listen");
		this->listen("MESSAGE_UI_SHOW_LOADING", [this] { note("told"); });
	}
	void onEnterPanel() override { note("enter"); }
	void onExitPanel() override { note("exit"); }
	void onShow(bool first) override { note(first ? "show+" : "show"); }
	void onHide() override { note("hide"); }
	void onStackTop() override { note("top"); }
	void onDestroy(bool cleanup, bool byExit) override
	{
		note("destroy");
		// The base class has its own work to do here, so the hook is noted and then passed on.
		Base::onDestroy(cleanup, byExit);
	}
	void note(const char *what) const { heard += std::to_string(N) + "." + what + " "; }
};
const Screen<Hall<1, basePanel>> first{"ProbeFirst", "Hall"};
const Screen<Hall<2, basePanel>> second{"ProbeSecond", "Hall"}; // waits in the cache
const Screen<Hall<3, touchPanel>> box{"ProbeBox", "Hall"};

struct Lid : touchPanel { // closes when it is touched
	explicit Lid(engine::Node &layout) : touchPanel(layout) {}
	void onInit() {}
};
const Screen<Lid> lid{"ProbeLid", "Lid"};

struct ScreenLifeTest : test::Game {
	void enterHall()
	{
		logIn();
		engine::layouts().define("Hall", "Hall\n  nodeMain center 300x300\n    Button btnNext center 200x80\n");
		gUIMgr->show("ProbeFirst");
		wait(1);
		heard = {};
	}
	void back()
	{
		// A whole key stroke, down and up, and then time for the closing to finish.
		for (bool pressed : {true, false})
			engine::director().touches().key({.code = KeyEvent::escape, .pressed = pressed});
		wait(0.6);
	}
	std::string hooks()
	{
		std::string all = std::exchange(heard, {});
		// Each note ends with a space; the last one is cut off, and an empty string is left as it
		// is.
		return all.substr(0, all.size() - !all.empty());
	}
};

} // namespace

TEST_F(ScreenLifeTest, ScreensOpenCoverCloseAndComeBackFromTheCache)
{
	enterHall();
	tap("btnNext");
	wait(0.6);
	EXPECT_EQ(hooks(), "2.new 2.init 2.listen 2.enter 1.hide 2.show+");
	EXPECT_FALSE(isShown("ProbeFirst"));
	back();
	// A cached screen gets destroy but no exit when it closes. When it returns, it listens before
	// its init and gets no enter.
	EXPECT_EQ(hooks(), "2.destroy 1.top 1.show");
	EXPECT_TRUE(isShown("ProbeFirst"));
	tap("btnNext");
	wait(0.6);
	EXPECT_EQ(hooks(), "2.listen 2.init 1.hide 2.show+") << "it isn't made anew";

	tap("btnNext"); // the box covers both
	wait(0.6);
	EXPECT_EQ(hooks(), "3.new 3.init 3.listen 3.enter 1.hide 2.hide 3.show+");
	actor().tap(engine::Point{320, 1100}); // beside it, twice
	actor().tap(engine::Point{320, 1100});
	wait(0.6);
	// Two taps close one screen only. The box isn't cached, so its exit follows after the screen
	// below has been shown again.
	EXPECT_EQ(hooks(), "3.destroy 2.top 2.show 3.exit");
	back();
	back();
	EXPECT_EQ(hooks(), "2.destroy 1.top 1.show 1.destroy 1.exit");
	back(); // the city stays
	EXPECT_EQ(gUIMgr->getStackString(), "[MainCityView visible:true] ");

	send("MESSAGE_UI_SHOW_LOADING"); // what comes after a screen has gone finds nobody, not even in the cache
	// As long as the delay of the timers from onInit, so one that had survived would be heard.
	wait(60);
	EXPECT_EQ(hooks(), "");
}

TEST_F(ScreenLifeTest, ASecondTapDoesNothingInWhatTheFirstHasBroughtToTheFront)
{
	enterHall();
	engine::layouts().define("Lid", "Lid\n  nodeMain center 10x10\n");
	engine::Size size = actor().find("btnNext")->getContentSize();
	engine::Point button = actor().find("btnNext")->toWorld({size.width / 2, size.height / 2}); // on each of the screens
	auto tapTwice = [&](double pause) {
		actor().tap(button);
		wait(pause);
		// A little beside the first tap, as a finger would be, but still on the button.
		actor().tap(button + engine::Point{4, 3});
	};
	// A second tap up to 0.3 seconds after the first must be ignored, while one 0.4 seconds after
	// the opening must work. The time during which a new front screen is deaf has to lie between
	// the two.
	for (double pause : {0.0, 0.1, 0.2, 0.3}) {
		SCOPED_TRACE(pause);
		tapTwice(pause);
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeSecond") << "opened, and nothing in it";
		wait(0.4);
		actor().tap(button);
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeBox") << "seen by now";
		back();
		back();
		gUIMgr->showBox("ProbeLid");
		wait(0.4);
		tapTwice(pause);
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeFirst") << "uncovered, and nothing in it";
		wait(0.4);
	}
}

TEST_F(ScreenLifeTest, TheWheelMovesNothingBelowABox)
{
	enterHall();
	auto &touches = engine::director().touches();
	int turns = 0;
	// The same point is used for both turns of the wheel, so only the box can make the difference.
	touches.listenWheel(*actor().find("btnNext"), [&turns](engine::Point, engine::Point) { return ++turns > 0; });
	touches.wheel({320, 500}, {0, 1});
	EXPECT_EQ(turns, 1);
	gUIMgr->showBox("ProbeBox");
	wait(0.4);
	touches.wheel({320, 500}, {0, 1});
	EXPECT_EQ(turns, 1);
}

// Nobody hears the key who can't be seen.
TEST_F(ScreenLifeTest, TheBackKeyIsForWhatLiesAbove)
{
	enterHall();
	// The real screens need arguments to open, so the first of their samples is taken.
	auto sampleOf = [](const char *name) { return ScreenArgs::of(Sample::of(name).front().arguments); };
	struct {
		const char *screen;
		UIType layer;
		bool closes;
	} cases[] = {{"CommonSysMsgBox", UIType::SysBox, false}, // it wants an answer
				 {"PlayerSceneGet", UIType::Tip, true},
				 {"gamePlotView", UIType::Plot, false}};
	for (auto &c : cases) {
		SCOPED_TRACE(c.screen);
		auto above = gUIMgr->showBase(c.layer, c.screen, true, sampleOf(c.screen));
		gUIMgr->showBox("ProbeBox"); // a notice that comes beneath it
		wait(0.6);
		back();
		EXPECT_EQ(above->isClosed(), c.closes);
		// The box is at the top of the stack in all three cases, even while the screen above it is
		// still open: the stack doesn't count these layers. The key must reach the upper screen
		// first, whether that closes or not.
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeBox");
		if (!c.closes)
			gUIMgr->close(above, true);
		back();
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeFirst");
	}
	gLoadingMgr->showLoading({.tag = "test"});
	// While loading is shown the key does nothing.
	back();
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "ProbeFirst");
	gLoadingMgr->closeLoading("test");
	gUIMgr->showBase(UIType::Tip, "MiracleShowView", true, sampleOf("MiracleShowView")); // which flies by
	back();
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "MainCityView");
}

TEST_F(ScreenLifeTest, AThousandOpeningsLeaveNothing)
{
	enterHall();
	auto openAndClose = [&] {
		tap("btnNext");
		wait(0.05);
		engine::director().touches().key({.code = KeyEvent::escape});
		wait(0.05);
	};
	openAndClose(); // what is made once and kept
	int before = engine::Object::living();
	for (int i = 0; i < 1000; i++)
		openAndClose();
	EXPECT_EQ(gUIMgr->getStackString(), "[MainCityView visible:false] [ProbeFirst visible:true] ");
	// One object lost at each opening would make 1000 more, far above the 200 allowed for what
	// moves in the city.
	EXPECT_LT(engine::Object::living(), before + 200) << "more than the city's smoke and people";
}
