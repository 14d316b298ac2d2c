/*
 * Turns each entry of samples into a button that runs a flow, and gives the tables of
 * tabMachineTest a screen with a list. A flow is a Tab of named steps: after s1 comes s2, after a
 * call named s2 comes s3, and final closes it. The makers only get a Write for their lines;
 * testTabMachineSample hands them addLine and starts the Tab on its own context. testTabMachine
 * passes names to tests_ instead, and uses its context for a flow of its own and for measuring
 * what calls cost.
 */
#include "app/common/tabMachine/tabMachineTest.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <chrono>

// How flows are written: ten samples whose steps are told on the screen, and the step tables of tabMachineTest, told on the log.
namespace game::developer {

namespace {

using Write = std::function<void(const std::string &line)>;

// The delay runs under the name s2, so s3 follows when the seconds are over. The steps copy write,
// as they run after this function has returned.
Tab waits(const Write &write, const std::string &name, double seconds)
{
	return Tab{{"s1",
				[=](Context &c) {
					write(name + " s1");
					c.call("s2", g_t::delay(seconds));
				}},
			   {"s3", [=] { write(name + " s3"); }}};
}

// Tells s1 and s2, then t2 half a second later: a call may open a second row of numbers, and final
// waits for that row too.
Tab normal(const Write &write)
{
	return Tab{{"s1", [=] { write("s1"); }},
			   {"s2",
				[=](Context &c) {
					write("s2");
					c.call("t1", g_t::delay(0.5));
				}},
			   {"t2", [=] { write("t2"); }},
			   {"final", [=] { write("final"); }}};
}

Tab counts(const Write &write, const char *label) // up to ten: each frame, or each second
{
	return Tab{{"s1",
				[=](Context &c) {
					write("s1");
					c.v.set("vc", 1);
				}},
			   {label,
				[=](Context &c) {
					// vc starts at 1 and is raised before it is told, so the lines run from vc:2
					// to vc:10, nine in all.
					int count = c.v["vc"].toInt() + 1;
					c.v.set("vc", count);
					write("vc:" + std::to_string(count));
					if (count == 10)
						c.stop();
				}},
			   {"final", [=] { write("final"); }}};
}

Tab event(const Write &write)
{
	return Tab{{"s1",
				[=](Context &c) {
					write("s1");
					// t1 ends after 1 second, so t2 stops s1, which s1_event had kept open, and s2
					// follows. t3 ends after 3, so t4 stops the whole flow, which event had kept
					// open.
					c.call("t1", g_t::delay(1));
					c.call("t3", g_t::delay(3));
				}},
			   {"s1_event", g_t::empty_event},
			   {"s2", [=] { write("s2"); }},
			   {"t2", [](Context &c) { c.stop("s1"); }},
			   {"t4", [](Context &c) { c.stop(); }},
			   {"event", g_t::empty_event},
			   {"final", [=] { write("final"); }}};
}

Tab output(const Write &write)
{
	Tab sub{{"s1", [=](Context &c, std::string a, std::string b, int one, int two) {
				 write("sTab s1");
				 c.output(a + b + std::to_string(one) + std::to_string(two));
			 }}};
	return Tab{{"s1",
				[=](Context &c) {
					write("tab s1");
					// The name in braces receives what the inner flow puts out, and the rest are
					// the arguments of its s1: a, b, 1 and 2 come back as ab12.
					c.call("s2", sub, {"output"}, "a", "b", 1, 2);
				}},
			   {"s2",
				[=](Context &c) {
					write("tab s2");
					write("output：" + c.v["output"].toText());
				}},
			   {"final", [=] { write("final"); }}};
}

Tab both(const Write &write, bool isJoined)
{
	return Tab{{"s1",
				[=](Context &c) {
					write("tab s1");
					Tab first = waits(write, "sTab1", 0.5), second = waits(write, "sTab2", 1);
					// Joined, j2 comes when both have ended, after 1 second; selected, when the
					// first has, after 0.5.
					c.call("j1", isJoined ? g_t::join(first, second) : Tab(g_t::select(first, second)));
				}},
			   {"j2", [=] { write("j2"); }},
			   {"final", [=] { write("final"); }}};
}

// After half a second s4 sends notify to sub, whose event answers with upwardNotify; s2_event
// hears that because sub runs as s2. Both handlers return true for the message they know and false
// for others.
Tab notify(const Write &write)
{
	Tab sub{{"s1", [=] { write("sTab s1"); }},
			{"event",
			 [=](Context &c, Value message) {
				 if (message.text() != "notify")
					 return false;
				 write("sTab event");
				 c.upwardNotify("upwardNotify");
				 c.stop();
				 return true;
			 }},
			{"final", [=] { write("sTab final"); }}};
	return Tab{{"s1",
				[=](Context &c) {
					write("tab s1");
					c.call("s2", sub);
					c.call("s3", g_t::delay(0.5));
				}},
			   {"s2_event",
				[=](Context &c, Value message) {
					if (message.text() != "upwardNotify")
						return false;
					write("tab event");
					c.stop();
					return true;
				}},
			   {"s4", [](Context &c) { c.notify("notify"); }},
			   {"final", [=] { write("tab final"); }}};
}

// Contexts may have a class of their own.
class Sample : public vandoContext {
public:
	void baseFunc(const Write &write) { write("sTab baseFunc"); }
	Tab baseTab(const Write &write)
	{
		return Tab{{"s1", [write] { write("sTab baseTab s1"); }}};
	}
	STEPS(Sample)
};

Tab class_(const Write &write)
{
	return Tab{{"s1",
				[=](Context &c) {
					// Valid only because class_ below makes the context a Sample.
					auto &own = static_cast<Sample &>(c);
					own.baseFunc(write);
					own.call("s2", own.baseTab(write));
				}},
			   {"final", [=] { write("tab final"); }}}
		.class_<Sample>();
}

Tab proxy(const Write &write, Context &host)
{
	// Called on the host while the Tab is still being made, so tab_0 is there before s1 looks for
	// it. The proxy lasts as long as tab_0, which puts s3 at about 2 seconds. The host is held by
	// reference and must outlive the flow.
	host.call("proxy:tab_0", Tab{{"s1", [=](Context &c) {
									  write("tab_0 s1");
									  c.call("s2", g_t::delay(2));
								  }}});
	return Tab{{"s1",
				[=, &host](Context &c) {
					write("tab s1");
					if (Ref<vandoContext> latest = host.getSub("proxy:tab_0"))
						c.call("s2", latest->tabProxy());
				}},
			   {"s3", [=] { write("tab s3"); }},
			   {"final", [=] { write("final"); }}};
}

// key names both the button in the layout and the call on the host, so it must fit the layout and
// be unique.
struct Shown {
	const char *title, *key;
	std::function<Tab(const Write &write, Context &host)> make;
};
const Shown samples[] = {
	{"通用用法", "normal", [](auto &write, auto &) { return normal(write); }},
	{"update用法", "update", [](auto &write, auto &) { return counts(write, "s1_update"); }},
	{"tick用法", "tick", [](auto &write, auto &) { return counts(write, "s1_tick"); }},
	{"event用法", "event", [](auto &write, auto &) { return event(write); }},
	{"输入和输出", "output", [](auto &write, auto &) { return output(write); }},
	{"join用法", "join", [](auto &write, auto &) { return both(write, true); }},
	{"select用法", "select", [](auto &write, auto &) { return both(write, false); }},
	{"notify用法", "notify", [](auto &write, auto &) { return notify(write); }},
	{"class用法", "class_", [](auto &write, auto &) { return class_(write); }},
	{"proxy用法", "proxy", [](auto &write, auto &host) { return proxy(write, host); }},
};

// The latest line stands at the top. A sample that runs still is stopped when its button is pressed again.
class testTabMachineSample : public TextPanel {
public:
	explicit testTabMachineSample(Node &layout) : TextPanel(layout)
	{
		for (const Shown &sample : samples) {
			auto button = child<Button>(sample.key);
			button->setTitleText(sample.title);
			button->setClickCallback([this, &sample] {
				showText("");
				Context &host = c();
				host.stop(sample.key);
				host.call(sample.key, sample.make([this](const std::string &line) { addLine(line); }, host));
			});
		}
	}
};
const Screen<testTabMachineSample> testTabMachineSampleScreen{"testTabMachineSample"};

class tableRow : public View {
public:
	using Record = std::string;
	explicit tableRow(Node &row) : View(row) { static_cast<Button &>(row).setMovableClickDisabled(true); }
	void init(const std::string &name, int) { static_cast<Button &>(node).setTitleText(name); }
};

void logTree(const Node &top, int depth)
{
	// The top stands bare, its children behind "-- ", and each deeper level two blanks further
	// right.
	log((depth ? std::string(2 * size_t(depth - 1), ' ') + "-- " : "") + top.getName());
	for (const Ref<Node> &child : top.getChildren())
		logTree(*child, depth + 1);
}

// The tables run on a machine of their own, until the next one or the screen's end. It also prints beside them by itself.
class testTabMachine : public testPanel {
public:
	explicit testTabMachine(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		logTree(node, 0);
		for (const std::string &name : tests_.names())
			log(name);
		on("btnNotify", [this] { // "notify" and "updateOpt" wait for such words
			if (auto &machine = tests_.g_tabMachine())
				machine->notify(child<EditBox>("boxMessage")->getString());
		});
		on("btnStopHead", [this] { // "extTrigger" goes on then
			// Cleared before it is stopped, so a second press does nothing unless g_head has been
			// set again.
			if (auto inner = std::exchange(tests_.g_head, nullptr))
				inner->stop();
		});
		on("btnPerformance", [this] { c().call("testTabCall_s1", flow(this, &testTabMachine::testTabCallPerformance)); });
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<tableRow>(child("rowTable"), tests_.names(),
												 [this](tableRow &cell, const std::string &name, int) {
													 static_cast<Button &>(cell.node).setClickCallback([this, name] {
														 log("onTabItemTouch   " + name);
														 tests_.testTab(name);
													 });
												 }),
							   {.columns = 2});
	}

	void onInit()
	{
		// event keeps main open after s4. testPrint is called on the screen's own context: the
		// step's parameter has no name, so c() is the view's.
		c().call("main", Tab{{"s1", [] { log("这个是testTabMachine:tabMain----------"); }},
							 {"s2", [](Context &c) { c.call("s3", g_t::delay(1)); }},
							 {"s4",
							  [this](Context &) {
								  log("延迟1s的响应---");
								  log("还可以用self.c去call 某个tab，不再推荐用gUIContext来call");
								  c().call("testPrint", Tab{{"s1", [] { log("这个是测试TestPrint"); }}});
							  }},
							 {"event", g_t::empty_event}});
	}

private:
	// What a call of a table costs, beside the making of a table of data and of a whole machine.
	Flow<> testTabCallPerformance(Context &context)
	{
		constexpr int passes = 9, times = 1000;
		std::map<std::string, double> least; // microseconds
		auto zone = [&](const char *name, auto &&work) {
			auto begin = std::chrono::steady_clock::now();
			for (int i = 0; i < times; i++)
				work();
			std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - begin;
			// The lowest average of the passes counts, as interruptions only add time: 3.0, 2.5
			// and 2.8 leave 2.5. The right side is evaluated before least[name] makes an entry, so
			// the first pass compares with 1e9 and not with 0.
			least[name] = std::min(least.contains(name) ? least[name] : 1e9, taken.count() / times);
		};
		for (int pass = 0; pass < passes; pass++) {
			zone("TestTab_dataTable", [] { Value::table(); });
			zone("TestTabCall_1", [&] { context.call("testTabCall_1_s1", Tab{{"s1", [] {}}}); });
			zone("TestTabCall_2", [&] {
				// The delay would last a second, so it is stopped at once and the name is free for
				// the next round.
				context.call("testTabCall_2_s1", g_t::delay(1));
				context.stop("testTabCall_2_s1");
			});
			zone("testTMPerf", [] { vandoTabMachine(); });
			std::string text;
			for (auto &[name, cost] : least)
				text += format("%s %.2f µs  ", {name, cost});
			child<Label>("labHint")->setString(text);
			log(text);
			// Lets frames pass between the rounds, so that the label can show the figures so far.
			co_await g_t::delay(0.3);
		}
	}

	tabMachineTest tests_;
};
const Screen<testTabMachine> tables{"testTabMachine"};

} // namespace

} // namespace game::developer
