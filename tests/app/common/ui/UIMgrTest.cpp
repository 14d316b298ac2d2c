/*
 * Drives UIMgr with small probe screens in a client that doesn't start the game, and checks the
 * order of hooks, the stack, the cache, the layers and the top bar. Probe screens write into the
 * shared list heard, and hooks() empties it, so an expectation covers what has happened since the
 * last call. Time moves on through pass(), and much of what closing and covering bring about is
 * complete only after some frames. The fixture counts living objects at its end, so each test also
 * fails if it leaves one behind.
 */
#include "app/common/ui/UIMgr.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/Client.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/mainBars/MainTopView.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/base/Log.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Value;

namespace {

std::vector<std::string> heard;

// A screen that writes down its hooks.
template <int N, class Base = basePanel> struct Probe : Base {
	// Screens opened by type get this struct directly, those opened by name get it through from().
	// Without arguments the number stays 0, which the notes show as "init0".
	struct Args {
		int number = 0;
		static Args from(const Value &data) { return {data["number"].toInt()}; }
	};
	explicit Probe(engine::Node &layout) : Base(layout, N >= 7)
	{
		note("new");
		if (N == 2)
			this->setCache();
		if (N == 7)
			this->setIsHidePrePanel(false);
	}
	void onInit(const Args &args) { note("init" + std::to_string(args.number)); }
	void onMessageListener() override { note("listen"); }
	void onEnterPanel() override { note("enter"); }
	void onExitPanel() override { note("exit"); }
	void onShow(bool first) override { note(first ? "show+" : "show"); }
	void onHide() override { note("hide"); }
	void onStackTop() override { note("top"); }
	void onDestroy(bool, bool) override { note("destroy"); }
	// The letter comes from N: 1 gives A, 2 gives B and 7 gives G.
	void note(const std::string &what) { heard.push_back(std::string(1, static_cast<char>('A' + N - 1)) + "." + what); }
};
using A = Probe<1>;
using B = Probe<2>; // cached
using G = Probe<7>; // a box that hides nothing
const Screen<A> a{"ProbeA", "Probe"};
const Screen<B> b{"ProbeB", "Probe"};
const Screen<G> g{"ProbeG", "Probe"};

// Fails in its constructor, in onInit or when it is shown.
struct Failing : basePanel {
	// Static, because it has to be set before the screen exists: the constructor already reads it.
	// An empty string lets the screen open.
	static inline std::string at;
	explicit Failing(engine::Node &layout) : basePanel(layout) { fail("new"); }
	void onInit() { fail("init"); }
	void onShow(bool) override { fail("show"); }
	void fail(const char *where) const
	{
		if (at == where)
			throw std::runtime_error(where);
	}
};
const Screen<Failing> failing{"ProbeFailing", "Probe"};

// Opens it whenever it comes back to the front, as the city does with its side menu.
struct Opening : basePanel {
	explicit Opening(engine::Node &layout) : basePanel(layout) {}
	void onInit() {}
	void onStackTop() override { gUIMgr->showMenu("ProbeFailing"); }
};
const Screen<Opening> opening{"ProbeOpening", "Probe"};

// Finds nothing to show, and closes itself in one of its hooks.
struct Shy : basePanel {
	// Names the hook that closes the screen, with "cached" at the end if it should go into the
	// cache. An empty string matches no hook, so the screen stays open.
	static inline std::string at;
	explicit Shy(engine::Node &layout) : basePanel(layout) {}
	void onInit()
	{
		// Must come before leave(), which may close the screen right here. As it is set at each
		// init, a later opening with an empty string takes the screen out of the cache again.
		setCache(at.ends_with("cached"));
		leave("init");
	}
	void onEnterPanel() override { leave("enter"); }
	void onShow(bool) override { leave("show"); }
	void leave(const char *where)
	{
		if (at.starts_with(where))
			closePanel();
	}
};
const Screen<Shy> shy{"ProbeShy", "Probe"};

template <int N> struct Barred : topBarPanel {
	explicit Barred(engine::Node &layout) : topBarPanel(layout)
	{
		// Title and resource both carry N, so the bar's content tells which screen it follows.
		setTopBarStyle(N, "Title" + std::to_string(N));
		setTopBarResType({10000 + N});
	}
};
const Screen<Barred<2>> barred2{"ProbeBarred2", "Probe"};
const Screen<Barred<3>> barred3{"ProbeBarred3", "Probe"};

struct UIMgrTest : testing::Test {
	UIMgrTest()
	{
		engine::setLogSink([](auto) {});
		// The list is global and may still hold notes from the test before.
		heard.clear();
		client = std::make_unique<Client>(Client::Options{.writable = folder.path, .startsGame = false});
		engine::layouts().define("Probe", "Probe\n  Node box center 200x200\n  Label txtQuit 100,100 text=out\n");
	}
	~UIMgrTest() override
	{
		// The client has to go first, as it holds engine objects itself. Pointers local to a test
		// are gone by now.
		client.reset();
		EXPECT_EQ(engine::Object::living(), 0);
		engine::setLogSink({});
	}
	std::string hooks()
	{
		std::string all;
		for (auto &one : std::exchange(heard, {}))
			all += (all.empty() ? "" : " ") + one;
		return all;
	}
	void pass(double seconds)
	{
		// Small steps, as in a running game, instead of one long frame: pass(0.3) makes at least
		// six.
		for (double t = 0; t < seconds; t += 0.05)
			client->frame(0.05);
	}
	// The screen has to be open, as the result of getByName is used unchecked.
	int z(const char *name) { return gUIMgr->getByName(name)->node.getLocalZOrder(); }

	test::TempFolder folder;
	std::unique_ptr<Client> client;
};

} // namespace

TEST_F(UIMgrTest, ScreensOpenCoverAndComeBackInOrder)
{
	auto first = gUIMgr->show<A>({.number = 5});
	EXPECT_EQ(hooks(), "A.new A.init5 A.listen A.enter A.show+");
	gUIMgr->show("ProbeB", Value::table({{"number", 3}}));
	EXPECT_EQ(hooks(), "B.new B.init3 B.listen B.enter A.hide B.show+");
	// Panels stand ten apart, which leaves room for what belongs to one of them, such as the top
	// bar at 3011.
	EXPECT_EQ(z("ProbeA"), 3010);
	EXPECT_EQ(z("ProbeB"), 3020);
	// The hide hook has run already, but the node stays visible until the new screen has had time
	// to cover it.
	EXPECT_TRUE(first->node.isVisible());
	pass(0.6);
	EXPECT_FALSE(first->node.isVisible());

	gUIMgr->showBox<G>();   // hides nothing
	gUIMgr->show("ProbeB"); // is open already
	pass(0.3);
	EXPECT_EQ(hooks(), "G.new G.init0 G.listen G.enter G.show+");
	EXPECT_EQ(gUIMgr->getStackString(), "[ProbeA visible:false] [ProbeB visible:true] [ProbeG visible:true] ");

	EXPECT_TRUE(gUIMgr->navigateBack(2));
	pass(0.3);
	// Two screens close at one call. B gets no exit, because it goes into the cache and isn't
	// given up as G is.
	EXPECT_EQ(hooks(), "B.top B.destroy A.top A.show G.destroy G.exit");
	EXPECT_TRUE(first->node.isVisible());
	gUIMgr->show<B>({.number = 4}); // from the cache: listens, but isn't made again
	EXPECT_EQ(hooks(), "B.listen B.init4 A.hide B.show+");
}

TEST_F(UIMgrTest, ScreensFollowTheWindow)
{
	UIMgr::ViewPtr panel = gUIMgr->show<A>(), kept = gUIMgr->show<B>(), box = gUIMgr->showBox<G>();
	gUIMgr->close(kept); // into the cache
	pass(0.6);
	for (engine::Size window : {engine::Size{800, 600}, {640, 1400}, {2000, 500}}) {
		// The window changes while B lies in the cache, so B has to take the new size when it is
		// opened again.
		engine::director().setScreen(window);
		kept = gUIMgr->show<B>();
		for (auto view : {panel, kept, box}) {
			Size screen = engine::director().screen().size;
			EXPECT_EQ(view->node.box(), (Rect{0, 0, screen.width, screen.height})) << view->_name;
			// The content is 200 x 200, so its point 100,100 is its middle and must fall on the
			// middle of the screen.
			EXPECT_EQ(view->child("box")->toWorld({100, 100}), engine::director().screen().centre()) << view->_name;
		}
		gUIMgr->close(kept);
		pass(0.6);
	}
}

TEST_F(UIMgrTest, WhoWaitsForAScreenGoesOnWhenItCloses)
{
	std::string order;
	auto box = gUIMgr->showBox<G>();
	gUIContext->call("wait", [&](Context &c) -> Flow<> {
		// The flow resumes here only after the box has closed, so order stays empty until then.
		co_await c.call("box", box->closed());
		order += "closed";
	});
	pass(0.3);
	EXPECT_EQ(order, "");
	engine::director().touches().touch(0, engine::TouchPhase::began, {5, 5}); // beside the content
	engine::director().touches().touch(0, engine::TouchPhase::ended, {5, 5});
	engine::director().touches().touch(0, engine::TouchPhase::began, {5, 5}); // twice is once
	engine::director().touches().touch(0, engine::TouchPhase::ended, {5, 5});
	pass(0.3);
	EXPECT_EQ(order, "closed");
	EXPECT_EQ(heard.back(), "G.exit");

	auto stopped = gUIMgr->showBox<G>();
	gUIContext->call("wait", stopped->closed());
	pass(0.3);
	// Stopping the one who waits closes the screen as well, and the pointer to it then counts as
	// empty.
	gUIContext->stop("wait");
	pass(0.3);
	EXPECT_FALSE(stopped);
}

TEST_F(UIMgrTest, OneByOneOpensTheNextWhenALayerIsFree)
{
	gUIMgr->showOneByOne("ProbeG", UIType::Box, true, Value::table({{"number", 1}}));
	gUIMgr->showOneByOne("ProbeG", UIType::Box, true, Value::table({{"number", 2}}));
	gUIMgr->showOneByOne("ProbeA", UIType::Panel, true, Value::table({{"number", 3}}));
	// Only the first box opens. The second waits for the same layer, and the panel behind them
	// waits too, though its layer is another one.
	pass(0.3);
	EXPECT_EQ(hooks(), "G.new G.init1 G.listen G.enter G.show+");
	gUIMgr->closeByName("ProbeG");
	pass(0.3);
	gUIMgr->closeByName("ProbeG");
	pass(0.3);
	EXPECT_NE(hooks().find("A.init3"), std::string::npos);
}

TEST_F(UIMgrTest, AThousandOpeningsLeaveNothing)
{
	gUIMgr->show<A>();
	auto openAndClose = [&](bool cleanup) {
		gUIMgr->showBox<G>();
		gUIMgr->close(gUIMgr->getStackTop(), cleanup);
		pass(0.5);
	};
	openAndClose(false); // what is made once and kept: GPU programs and the like
	int before = engine::Object::living();
	for (int i = 0; i < 1000; i++)
		openAndClose(i % 2 == 0);
	EXPECT_EQ(engine::Object::living(), before);
}

TEST_F(UIMgrTest, AnErrorLeavesNoHalfOpenScreen)
{
	gUIMgr->show<A>();
	int before = engine::Object::living();
	for (const char *where : {"new", "init", "show"}) {
		Failing::at = where;
		// The error must reach the caller, and whatever was built up to that point has to be taken
		// back: the stack and the number of objects are as before.
		EXPECT_THROW(gUIMgr->show("ProbeFailing"), std::runtime_error);
		pass(0.1);
		EXPECT_EQ(gUIMgr->getStackString(), "[ProbeA visible:true] ") << where;
		EXPECT_EQ(engine::Object::living(), before) << where;
	}
	gUIMgr->show("ProbeOpening");
	// Failing::at is still "show". When the failed menu is cleared away, Opening may come to the
	// front again and ask for the same menu in onStackTop. The caller must get one exception and
	// not an endless round.
	EXPECT_THROW(gUIMgr->showMenu("ProbeFailing"), std::runtime_error) << "once";
	Failing::at = "";
	EXPECT_TRUE(gUIMgr->show("ProbeFailing"));
}

TEST_F(UIMgrTest, AScreenMayCloseItselfWhileItOpens)
{
	auto below = gUIMgr->show<A>();
	for (const char *where : {"init", "enter", "show", "init cached", "enter cached", "show cached"}) {
		Shy::at = where;
		gUIMgr->show("ProbeShy");
		pass(0.6);
		EXPECT_EQ(gUIMgr->getStackString(), "[ProbeA visible:true] ") << where;
		Shy::at = "";
		// Closing during the opening must leave nothing behind that would hinder the next one,
		// whether the screen was cached or not.
		auto open = gUIMgr->show("ProbeShy");
		pass(0.6);
		EXPECT_TRUE(open && open->node.isShown()) << "opens another time, after " << where;
		EXPECT_TRUE(gUIMgr->navigateBack());
		EXPECT_TRUE(below->node.isVisible());
	}
}

TEST_F(UIMgrTest, AScreenThatIsTakenAwayGivesBackWhatItHid)
{
	auto below = gUIMgr->show<A>();
	auto above = gUIMgr->show<B>();
	above->setCache(false);
	pass(0.6);
	// The node is taken out directly, without asking UIMgr, which must still notice it, forget the
	// screen and show the one below.
	above->node.removeFromParent();
	pass(0.1);
	EXPECT_TRUE(below->node.isVisible());
	EXPECT_FALSE(gUIMgr->getByName("ProbeB"));
	EXPECT_TRUE(gUIMgr->navigateBack());

	below = gUIMgr->show<A>();
	gUIMgr->show<B>();
	pass(0.6);
	EXPECT_FALSE(below->node.isVisible());
	gUIMgr->closeAllExcept("ProbeA");
	pass(0.6);
	EXPECT_TRUE(below->node.isVisible());
}

TEST_F(UIMgrTest, TheTopBarFollowsTheScreenInFront)
{
	auto bar = [&]() -> std::string {
		auto top = gUIMgr->get<MainTopView>();
		if (!top || !top->node.isShown())
			return "none";
		return top->child<engine::Label>("txtTitle")->getString() + " " + std::to_string(top->resType.at(0)) + " at " +
			   std::to_string(z("MainTopView"));
	};
	gUIMgr->show<Barred<2>>();
	// The bar stands one above its screen, so 3011 belongs to a screen at 3010.
	EXPECT_EQ(bar(), "Title2 10002 at 3011");
	gUIMgr->show<Barred<3>>();
	pass(0.6);
	EXPECT_EQ(bar(), "Title3 10003 at 3021");
	gUIMgr->show<A>(); // wants none
	pass(0.6);
	EXPECT_EQ(bar(), "none");
	gUIMgr->show<Barred<2>>(); // lies below: comes to the front
	// The order is now Barred3 at 3010, A at 3020 and this one at 3030, so the bar moves to 3031.
	// Once the two upper screens have closed, it is back at 3011 for Barred3.
	EXPECT_EQ(bar(), "Title2 10002 at 3031");
	gUIMgr->closeByName("ProbeBarred2");
	EXPECT_EQ(bar(), "none");
	gUIMgr->closeByName("ProbeA");
	EXPECT_EQ(bar(), "Title3 10003 at 3011");
	gUIMgr->closeByName("ProbeBarred3");
	EXPECT_EQ(bar(), "none");
}
