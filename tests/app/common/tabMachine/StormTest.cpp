/*
 * Runs 500 random trees on the tab machine, one for each seed, and checks that the machine has
 * stopped and that no engine object is left over afterwards. Storm builds a tree with tab, whose
 * steps come back to act, which stops, calls or notifies contexts and may build further trees.
 * Messages travel over a bus that the test sets up as the global gMessage.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/MachineFixture.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <random>

using namespace game;

namespace {

// Trees in which every step, handler and flow does something at random: stops anybody, throws, waits,
// calls, tells, listens. Nothing is expected but that the machine lives through it and ends empty.
struct Storm {
	explicit Storm(unsigned seed) : random(seed) {}
	// Gives 0 to count - 1, so count has to be above 0. All choices come from the one seeded
	// generator.
	int pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

	// Walks down from the root, going one level deeper with a chance of 3 in 4, and stops early at
	// a context without subs. Without a root it falls back on the caller.
	Context &anybody(Context &c)
	{
		Context *at = c.tm->root().get();
		while (at && pick(4)) {
			std::vector<Context *> subs;
			at->forEachSub([&](Context &sub) {
				subs.push_back(&sub);
				return false;
			});
			if (subs.empty())
				break;
			at = subs[static_cast<size_t>(pick(static_cast<int>(subs.size())))];
		}
		return at ? *at : c;
	}
	// Only 15 names are possible, s0 to k4, so calls often meet a name that is in use or is a step
	// of the tree.
	std::string name() { return std::string(1, "stk"[pick(3)]) + std::to_string(pick(5)); }

	void act(Context &c)
	{
		// Steps can start further steps without a frame in between; past 3000 they do nothing,
		// which lets a tree come to an end.
		if (++steps > 3000)
			return;
		switch (pick(30)) {
		case 0: anybody(c).stop(); break;
		case 1: c.stop(); break;
		case 2: anybody(c).stop(name()); break;
		case 3: anybody(c).abort(name()); break;
		case 4: anybody(c).stopAllSubs(); break;
		case 5: throw std::runtime_error("storm");
		case 6: c.throw_("storm"); break;
		case 7: anybody(c).notify("hear", 1 + pick(3)); break;
		case 8: c.upwardNotify("hear"); break;
		case 9: c.join({name(), name()}, name(), [this, &c] { act(c); }); break;
		case 10: c.call(name(), anybody(c).tabProxy(pick(2) ? name() : "", pick(2))); break;
		case 11: c.call(name(), anybody(c).tabProxyByPath(name() + "." + name())); break;
		case 12: c.call(name(), anybody(c).tabWait({name()}, name())); break;
		case 13: c.call(name(), g_t::schedulerCtrl(c)); break;
		case 14: c.registerMsg("MESSAGE_SHOP_DATA_RET", [this, &c](const Value &) { act(c); }); break;
		case 15: send("MESSAGE_SHOP_DATA_RET"); break;
		case 16: anybody(c).start(name()); break;
		case 17: c.output(pick(9)); break;
		// Takes 12 of the 30 numbers, 18 to 29, so trees go on growing while others are stopped.
		default: c.call(name(), tab(2), {"a"}); break;
		}
	}
	Tab tab(int depth)
	{
		auto step = [this](Context &c) { act(c); };
		auto heard = [this](Context &c) {
			act(c);
			return pick(2) == 0;
		};
		// At depth 0 only the first three cases are left, which build no further tree; that ends
		// the recursion.
		switch (pick(depth > 0 ? 9 : 3)) {
		case 0: return g_t::delay(pick(3) * 0.1);
		case 1: return g_t::waitMessage("MESSAGE_SHOP_DATA_RET");
		case 2: return g_t::skipFrames(pick(4));
		case 3: return g_t::seq(tab(depth - 1), tab(depth - 1));
		case 4: return g_t::select(tab(depth - 1), tab(depth - 1));
		case 5: return g_t::tabForIndex(1, pick(4), tab(depth - 1));
		case 6:
			// Waits once for a called tab with a result and once for a bare tab, with a random act
			// between them that may stop the flow itself.
			return flow([this, depth](Context &c) -> Flow<int> {
				int got = co_await c.call(name(), TabOf<int>(tab(depth - 1)));
				act(c);
				co_await tab(depth - 1);
				co_return got;
			});
		case 7:
			return Tab{{"s1", step},       {"s1_event", heard}, {"s2", step},        {"s2_catch", heard},
					   {"s2_final", step}, {"s3", step},        {"s3_update", step}, {"final", step}};
		default:
			return Tab{{"s1", step},        {"s1_final", step}, {"s2", step},     {"t1", step},   {"t2", step},
					   {"s1_catch", heard}, {"event", heard},   {"catch", heard}, {"final", step}};
		}
	}

	std::mt19937 random;
	int steps = 0;
};

} // namespace

TEST(TabMachineStorm, TheMachineLivesThroughAnything)
{
	engine::FileUtils files;
	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
	gameMessageManager bus;
	gMessage = &bus;
	for (unsigned seed = 0; seed < 500; seed++) {
		// Taken before the inner block, whose end destroys storm, machine and director; the count
		// has to be back at this number then.
		int living = engine::Object::living();
		{
			engine::Director director;
			vandoTabMachine machine;
			Storm storm(seed);
			machine.installTab(storm.tab(3));
			machine.start();
			for (int i = 0; i < 30; i++) {
				// The message goes out in frames 0, 7, 14, 21 and 28, so that waiting tabs also
				// get on when no step happens to send it.
				if (i % 7 == 0)
					send("MESSAGE_SHOP_DATA_RET");
				director.frame(0.05);
			}
			machine.stop();
			EXPECT_FALSE(machine.isRunning()) << seed;
		}
		ASSERT_EQ(living, engine::Object::living()) << "something stayed after " << seed;
	}
	// The bus lives in this function, so the global must not keep pointing to it.
	gMessage = nullptr;
	engine::setLogSink({});
}
