/*
 * Shows the ways to write a flow, each with the exact order in which its steps run. A sample
 * starts as a child of a root context that stays alive, begin returns what it writes at once, and
 * frames returns what it writes later with the number of the frame. Numbered steps follow one
 * another by name, so when something called as "t1" ends, "t2" comes next. A context reaches
 * "final" once nothing in it is left running or it is stopped.
 */
#include "app/common/tabMachine/MachineFixture.h"

using namespace game;

namespace {

// How flows are meant to be written, in ten samples that run on a context which stays.
struct SamplesTest : MachineTest {
	// The empty event handler keeps the root from ending, so samples can be called on it one after
	// another.
	SamplesTest() { run(Tab{{"event", g_t::empty_event}}); }

	std::string begin(const char *name, const Tab &tab)
	{
		machine.root()->call(name, tab);
		return taken();
	}
	// Writes one line at once and another after the given seconds. The delay is called as s2, so
	// its end leads on to s3.
	Tab waiting(const std::string &name, double seconds)
	{
		return Tab{{"s1",
					[=, this](Context &c) {
						write(name + " s1");
						c.call("s2", g_t::delay(seconds));
					}},
				   {"s3", writes(name + " s3")}};
	}
	// what is written frame by frame, as "frame: lines"
	std::string frames(int count, double seconds)
	{
		std::string all;
		// Each frame is one pass of a single step; frames that write nothing are left out, but
		// still counted.
		for (int i = 1; i <= count; i++)
			if (std::string now = pass(seconds, seconds); !now.empty())
				all += std::to_string(i) + ": " + now + "\n";
		return all;
	}
};

// a sample may name the class of its contexts
class Sample : public vandoContext {
public:
	void baseFunc() { say("sTab baseFunc"); }
	Tab baseTab()
	{
		return Tab{{"s1", [this] { say("sTab baseTab s1"); }}};
	}
	// Sends the line to the root's event handler instead of writing it directly, so a test has to
	// install a root that writes what it hears.
	void say(const char *line) { tm->root()->notify(line, 1); }
	STEPS(Sample)
};

} // namespace

TEST_F(SamplesTest, Normal)
{
	EXPECT_EQ("s1 | s2", begin("normal", {{"s1", writes("s1")},
										  {"s2",
										   [&](Context &c) {
											   write("s2");
											   c.call("t1", g_t::delay(0.5));
										   }},
										  {"t2", writes("t2")},
										  {"final", writes("final")}}));
	// The delay of 0.5 ends in the second frame of 0.25; t2 follows, and with nothing left running
	// the context ends in the same frame.
	EXPECT_EQ("2: t2 | final\n", frames(9, 0.25));
}

TEST_F(SamplesTest, UpdateAndTick)
{
	// Counts in c.v, which the steps of a context share. s1 sets 1 and the first call makes it 2,
	// so 10 is reached in the ninth call, which stops the context.
	auto counting = [&](const char *label) {
		return Tab{{"s1",
					[&](Context &c) {
						write("s1");
						c.v.set("vc", 1);
					}},
				   {label,
					[&](Context &c) {
						int count = c.v["vc"].toInt() + 1;
						c.v.set("vc", count);
						write("vc:" + std::to_string(count));
						if (count == 10)
							c.stop();
					}},
				   {"final", writes("final")}};
	};
	const char *nine = "1: vc:2\n2: vc:3\n3: vc:4\n4: vc:5\n5: vc:6\n6: vc:7\n7: vc:8\n8: vc:9\n9: vc:10 | final\n";
	EXPECT_EQ("s1", begin("update", counting("s1_update")));
	EXPECT_EQ(nine, frames(20, 0.125));
	EXPECT_EQ("s1", begin("tick", counting("s1_tick")));
	// An update comes with each frame and a tick with each second, so frames of one second give
	// the same nine lines.
	EXPECT_EQ(nine, frames(20, 1));
}

TEST_F(SamplesTest, Event)
{
	EXPECT_EQ("s1", begin("event", {{"s1",
									 [&](Context &c) {
										 write("s1");
										 c.call("t1", g_t::delay(1));
										 // Without a handler s1 would be over when its function
										 // returns. This one holds it until t2 stops it by name
										 // after 1 second, and only then does s2 begin; the
										 // context's own event holds on until t4 stops it at 3.
										 c.call("t3", g_t::delay(3));
									 }},
									{"s1_event", g_t::empty_event},
									{"s2", writes("s2")},
									{"t2", [](Context &c) { c.stop("s1"); }},
									{"t4", [](Context &c) { c.stop(); }},
									{"event", g_t::empty_event},
									{"final", writes("final")}}));
	EXPECT_EQ("1: s2\n3: final\n", frames(5, 1));
}

TEST_F(SamplesTest, InputsAndOutputs)
{
	Tab sub{{"s1", [&](Context &c, std::string a, std::string b, int one, int two) {
				 write("sTab s1");
				 c.output(a + b + std::to_string(one) + std::to_string(two));
			 }}};
	EXPECT_EQ("tab s1 | sTab s1 | tab s2 | output：ab12 | final",
			  begin("output", {{"s1",
								[&](Context &c) {
									write("tab s1");
									// The sub gets its arguments after the list of names under
									// which its outputs are stored in the caller's c.v. It ends
									// within the call, so "output" is there when the step s2 reads
									// it.
									c.call("s2", sub, {"output"}, "a", "b", 1, 2);
								}},
							   {"s2",
								[&](Context &c) {
									write("tab s2");
									write("output：" + c.v["output"].toText());
								}},
							   {"final", writes("final")}}));
}

TEST_F(SamplesTest, JoinAndSelect)
{
	auto both = [&](const Tab &together) {
		return Tab{{"s1",
					[=, this](Context &c) {
						write("tab s1");
						c.call("j1", together);
					}},
				   {"j2", writes("j2")},
				   {"final", writes("final")}};
	};
	EXPECT_EQ("tab s1 | sTab1 s1 | sTab2 s1", begin("join", both(g_t::join(waiting("sTab1", 0.5), waiting("sTab2", 1)))));
	// The join ends with the slower of the two, in frame 2.
	EXPECT_EQ("1: sTab1 s3\n2: sTab2 s3 | j2 | final\n", frames(5, 0.5));
	EXPECT_EQ("tab s1 | sTab1 s1 | sTab2 s1", begin("select", both(g_t::select(waiting("sTab1", 0.5), waiting("sTab2", 1)))));
	// The select ends with the faster one and stops the other, whose s3 is never written.
	EXPECT_EQ("1: sTab1 s3 | j2 | final\n", frames(5, 0.5));
}

TEST_F(SamplesTest, Notify)
{
	Tab sub{{"s1", writes("sTab s1")},
			{"event",
			 [&](Context &c, Value message) {
				 if (message.text() != "notify")
					 return false;
				 write("sTab event");
				 // Goes to the s2_event of the caller, since the sub runs there as s2. The caller
				 // hears it and stops before either final is written; the inner final then comes
				 // before the outer one.
				 c.upwardNotify("upwardNotify");
				 c.stop();
				 return true;
			 }},
			{"final", writes("sTab final")}};
	EXPECT_EQ("tab s1 | sTab s1", begin("notify", {{"s1",
													[&](Context &c) {
														write("tab s1");
														c.call("s2", sub);
														c.call("s3", g_t::delay(0.5));
													}},
												   {"s2_event",
													[&](Context &c, Value message) {
														if (message.text() != "upwardNotify")
															return false;
														write("tab event");
														c.stop();
														return true;
													}},
												   {"s4", [](Context &c) { c.notify("notify"); }},
												   {"final", writes("tab final")}}));
	EXPECT_EQ("1: sTab event | tab event | sTab final | tab final\n", frames(5, 0.5));
}

TEST_F(SamplesTest, Class)
{
	// Replaces the root by one whose handler writes the text it is sent, which Sample::say relies
	// on.
	run(Tab{{"event", [&](std::string line) { write(line); }}});
	EXPECT_EQ("tab s1 | sTab baseFunc | sTab baseTab s1 | tab final", begin("class_", Tab{{"s1",
																						   [&](Sample &c) {
																							   write("tab s1");
																							   c.baseFunc();
																							   c.call("s2", c.baseTab());
																						   }},
																						  {"final", writes("tab final")}}
																						  .class_<Sample>()));
}

TEST_F(SamplesTest, Proxy)
{
	Context &stays = *machine.root();
	EXPECT_EQ("tab_0 s1", begin("proxy:tab_0", {{"s1", [&](Context &c) {
													 write("tab_0 s1");
													 c.call("s2", g_t::delay(2));
												 }}}));
	EXPECT_EQ("tab s1", begin("proxy", {{"s1",
										 [&](Context &c) {
											 write("tab s1");
											 // The proxy stands for a context that runs elsewhere:
											 // s2 ends when proxy:tab_0 does, after its 2 seconds,
											 // and s3 follows in that frame.
											 c.call("s2", stays.getSub("proxy:tab_0")->tabProxy());
										 }},
										{"s3", writes("tab s3")},
										{"final", writes("final")}}));
	EXPECT_EQ("2: tab s3 | final\n", frames(5, 1));
}
