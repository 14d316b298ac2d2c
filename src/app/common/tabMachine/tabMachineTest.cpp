/*
 * Fills a map with small named step tables that exercise the task machine, and runs one of them at
 * a time on a fresh machine. Steps keep what they need between ticks in the context's values and
 * show their progress as log lines. Many flows use the word typer as their slow job: it prints a
 * longer piece of its word at each tick, so that flows running side by side can be followed in the
 * log.
 */
#include "app/common/tabMachine/tabMachineTest.h"

#include "engine/base/Log.h"

#include <random>
#include <stdexcept>

namespace game {

namespace {

void print(const std::string &line)
{
	log(line);
}

std::function<void()> prints(std::string line)
{
	return [line = std::move(line)] { print(line); };
}

// Types a word, one more character a second.
Tab tickPrint()
{
	return Tab{{"s1", [](Context &c, Value word) { c.v.set("word", word); }},
			   {"tick", [](Context &c) {
					if (!c.v["word"].isText())
						throw std::runtime_error("tickPrint: no word");
					std::string word = c.v["word"].toText();
					// An unset count reads as 0, so the first tick prints one character. The word
					// hello takes five ticks to type and a sixth to give the outputs and stop: n
					// characters, n + 1 ticks.
					size_t count = static_cast<size_t>(c.v["count"].toInt()) + 1;
					c.v.set("count", count);
					if (count <= word.size()) {
						print(word.substr(0, count));
						return;
					}
					c.output("o1-value", "o2-value");
					c.stop();
				}}};
}

Tab types(const std::string &word)
{
	return g_t::bind(tickPrint(), word);
}

Tab countDown()
{
	return Tab{{"s1",
				[](Context &c, Value count, Value tag) {
					c.v.set("count", count);
					c.v.set("tag", tag ? tag : Value("countDown"));
				}},
			   {"tick", [](Context &c, Value nothing) { // ticks are given nothing
					if (!c.v["count"].isNumber())
						throw std::runtime_error("countDown: no count");
					int count = c.v["count"].toInt();
					print(c.v["tag"].toText() + ":" + std::to_string(count) + " " + nothing.toText());
					c.v.set("count", count - 1);
					// Tests the number just printed, so 1 is the last line; a count of 0 or less
					// prints once and ends.
					if (count <= 1)
						c.stop();
				}}};
}

// Repeats the number as often as it says: 3 gives [333], and 0 or less gives [].
std::string bracketed(int64_t n)
{
	std::string word = "[";
	for (int64_t i = 0; i < n; i++)
		word += std::to_string(n);
	return word + "]";
}

Tab empty()
{
	return Tab(std::make_shared<const StepTable>(std::initializer_list<StepTable::Entry>{}), nullptr);
}

bool oneInTwo()
{
	return std::random_device()() % 2 == 0;
}

// A step that counts down once a second and then throws on purpose.
Step countsAndThrows(const char *step, const char *error)
{
	return [=](Context &c) {
		int left = c.v["left"].toInt();
		print(std::string(step) + " " + std::to_string(left));
		c.v.set("left", left - 1);
		if (left > 0)
			return;
		// Reached with left at 0: a start value of 9 prints 9 down to 0, ten ticks in all, before
		// the error.
		c.getSub(step)->throw_(error);
		// The stored count is already -1 here, so a step that went on ticking would throw again
		// each time.
		c.stop(step);
	};
}

} // namespace

tabMachineTest::tabMachineTest()
{
	// Replaces the whole map, so it has to come before the methods that add to it.
	tables_ = {{"tickPrint", tickPrint()}, {"countDown", countDown()}, {"empty", empty()}};
	addSteps();
	addErrors();
	addWaits();
	addLoops();
}

std::vector<std::string> tabMachineTest::names() const
{
	std::vector<std::string> all;
	for (auto &[name, tab] : tables_)
		all.push_back(name);
	return all;
}

void tabMachineTest::testTab(const std::string &name)
{
	machine_ = std::make_unique<vandoTabMachine>();
	machine_->setDebugger(&debugger_);
	// An unknown name installs nothing, and the machine is started without a table.
	if (auto found = tables_.find(name); found != tables_.end())
		machine_->installTab(found->second);
	machine_->start();
}

void tabMachineTest::addSteps()
{
	tables_["helloWorld"] = Tab{{"s1", prints("hello world")}};
	tables_["helloWorldEx"] = Tab{{"s1", [](Context &c) { c.call("s1", tickPrint(), {}, "Hello World Ex"); }}};
	tables_["inputs"] = Tab{{"s1", [](Context &c) { c.call("s2", tickPrint(), {}, "Hello World again"); }}};
	// The typer gives two outputs for three names: o1 and o2 are filled in order, o3 stays empty,
	// and s3 prints all three once s2 is done.
	tables_["outputs"] = Tab{{"s1", [](Context &c) { c.call("s2", tickPrint(), {"o1", "o2", "o3"}, "Hello World again"); }},
							 {"s3", [](Context &c) {
								  for (const char *name : {"o1", "o2", "o3"})
									  print(std::string(name) + " " + c.v[name].toText());
							  }}};
	Tab typing{{"s1", [] {}},
			   {"s1_update",
				[](Context &c) {
					int count = c.v["count"].toInt() + 1;
					c.v.set("count", count);
					print(std::string("Hello World").substr(0, static_cast<size_t>(count)));
					if (count == 11)
						c.stop();
				}},
			   {"s1_updateInterval", 1}};
	// After ten seconds of delay t2 counts once a second and, from 5 on, calls m1 whenever none is
	// running. m2 follows each end of m1 and stops the table at the fifth. One m1 takes 11
	// updates, so five of them end well before t2 could reach 100.
	Tab all{{"s1", [](Context &c) { c.call("t0", g_t::delay(10)); }},
			{"t1", prints("hello world")},
			{"t2", prints("test next call")},
			{"t2_update",
			 [typing](Context &c) {
				 int count = c.v["count"].toInt() + 1;
				 c.v.set("count", count);
				 print("tick " + std::to_string(count));
				 if (count == 100)
					 c.stop("t2");
				 else if (count >= 5 && !c.hasSub("m1"))
					 c.call("m1", typing);
			 }},
			{"t2_updateInterval", 1},
			{"m2", [](Context &c) {
				 int ended = c.v["ended"].toInt() + 1;
				 c.v.set("ended", ended);
				 if (ended == 5)
					 c.stop();
			 }}};
	tables_["all"] = all;
	tables_["call_all"] = Tab{{"s1",
							   [all](Context &c) {
								   print("hello");
								   c.call("s2", all);
								   c.call("s4", all);
							   }},
							  {"s3", prints("s3 call all return")},
							  {"s5", prints("s5 call all return")}};
	tables_["tick"] = Tab{{"s1", [](Context &c) { c.call("s2", countDown(), {}, 15, "tick"); }}};
	tables_["updateInterval"] = Tab{{"s1", [] {}},
									{"s1_update", [](double seconds) { print("s1_update " + Value(seconds).toText()); }},
									{"s1_updateInterval", 2},
									{"update", [](double seconds) { print("self:update " + Value(seconds).toText()); }},
									{"updateInterval", 0.5}};
	Tab m1{
		{"s1", prints("mmmm")}, {"s1_final", prints("m1.s1 final")}, {"event", g_t::empty_event}, {"final", prints("m1 final")}};
	// After a second t1_update stops the whole table while m1 is still waiting, so one stop has to
	// close m1, t1 and the table, with an error thrown by t1_final on the way. The log shows the
	// order.
	tables_["final"] = Tab{{"s1",
							[](Context &c) {
								print("00000");
								c.start("u1");
								c.start("t1");
							}},
						   {"u1", prints("u1")},
						   {"u1_final", prints("u1 final")},
						   {"t1", [m1](Context &c) { c.call("m1", m1); }},
						   {"t1_update",
							[](Context &c) {
								print("tick");
								c.stop();
							}},
						   {"t1_updateInterval", 1},
						   {"t1_final",
							[] {
								print("t1 final");
								throw std::runtime_error("an error inside a final");
							}},
						   {"final", prints("final")}};
}

void tabMachineTest::addErrors()
{
	// False from a catch step leaves the error to the next catch above; true ends it there.
	auto declines = [](const char *line) {
		return [line] {
			print(line);
			return false;
		};
	};
	tables_["except1"] = Tab{{"s1", [] {}},
							 {"s1_catch", [] { return false; }},
							 {"s2", [] { throw std::runtime_error("attempt to perform arithmetic on nothing"); }},
							 {"s2_catch", declines("catch s2")},
							 {"s3", [](Context &c) { c.v.set("left", 9); }},
							 {"s3_tick", countsAndThrows("s3", "error s3")},
							 {"s3_catch", declines("catch s3")},
							 {"catch", [] {
								  print("catch");
								  return true;
							  }}};
	// Fails in three ways: s1 throws at its start and settles it in its own catch, s2 throws at a
	// tick because ticks are given nothing, and s3 throws when its count is over. The last two are
	// declined here at both levels and reach the caller.
	Tab u1{{"s1",
			[] {
				print("u1 start1");
				throw std::runtime_error("u1 fails");
			}},
		   {"s1_catch",
			[](Context &c) {
				print("s1 catch");
				c.stop("s1");
				return true;
			}},
		   {"s2", [] {}},
		   {"s2_tick",
			[](Value nothing) {
				print("s2 5");
				if (!nothing.isNumber())
					throw std::runtime_error("attempt to perform arithmetic on nothing");
			}},
		   {"s2_catch", declines("s2 catched but not receive")},
		   {"s3", [](Context &c) { c.v.set("left", 10); }},
		   {"s3_tick", countsAndThrows("s3", "error e3")},
		   {"s3_catch", declines("s3 catched")},
		   {"catch", [](Context &c) {
				print("u1 catched");
				// Without this s2 would throw again at its next tick.
				c.stop("s2");
				return false;
			}}};
	tables_["except2"] = Tab{{"s1",
							  [u1](Context &c) {
								  c.call("t1", Tab{{"s1", [](Context &t1) { t1.start("none"); }}});
								  c.call("u1", u1);
							  }},
							 {"catch", [](Context &c, Exception &e) {
								  // Only the error at the end of the countdown in s3 stops the
								  // table; others are taken here, and the rest goes on.
								  if (e.e.text() == "error e3")
									  c.stop();
								  return true;
							  }}};
}

void tabMachineTest::addWaits()
{
	constexpr const char *hello = "Hello World", *helloLong = "Hello World long long long long long long",
						 *laugh = "HaHaHaHaHa HaHaHa";
	tables_["join"] = Tab{{"s1",
						   [=](Context &c) {
							   // The two are named before they are called; k1 waits for both, and
							   // k2 follows it. A word of n characters takes n + 1 ticks, so the
							   // join comes after 18 ticks with the short greeting, where the
							   // laugh is longer, and after 42 with the long one.
							   c.join({"t1", "m1"}, "k1");
							   c.call("t1", types(oneInTwo() ? hello : helloLong));
							   c.call("m1", types(laugh));
						   }},
						  {"k2", prints("t1 m1 joined")}};
	// Either side can end first: the short greeting needs 12 ticks against 18 for the laugh, the
	// long one 42.
	tables_["select"] =
		Tab{{"s1", [=](Context &c) { c.call("s2", g_t::select(types(oneInTwo() ? hello : helloLong), types(laugh))); }},
			{"s3", prints("select done")}};
	tables_["lifetime"] = Tab{{"s1",
							   [](Context &c) {
								   c._nickName = "lifetime";
								   c.call("s2", g_t::delay(1));
							   }},
							  {"s3", [](Context &c) {
								   c.call("kk1", empty());
								   c.call("kk2", types("hello"));
								   c.call("kk3", types("world"));
							   }}};
	Tab m1{{"s1",
			[this](Context &c) {
				print("inner s1");
				// Stopping this innermost context from outside lets t1 end; t2 then starts s1
				// again, which puts a new context here. The step holds a bare this, so the object
				// must stay in place while the table can run.
				g_head = &c;
			}},
		   {"s1_event", g_t::empty_event}};
	tables_["extTrigger"] = Tab{{"s1", [m1](Context &c) { c.call("t1", Tab{{"s1", [m1](Context &t1) { t1.call("m1", m1); }}}); }},
								{"t2", [](Context &c) { c.start("s1"); }}};
	tables_["notify"] = Tab{{"s1", [](Context &c) { c.start("s3"); }},
							{"s1_event",
							 [](Context &c, Value message) {
								 print("s1 event " + message.toText());
								 if (message.text() == "start_s2")
									 c.call("s2", types("Hello world"));
								 if (message.text() == "end_s2")
									 c.stop("s2");
								 // True takes the message, so end_s2 does not go on to the table's
								 // own event step; other messages do.
								 return message.text() == "end_s2";
							 }},
							{"s3", [] {}},
							{"s3_event", [](Value message) { print("s3 event " + message.toText()); }},
							{"event", [](Context &c, Value message) {
								 print("total event " + message.toText());
								 if (message.text() == "end_s2")
									 print("receive end s2 not captured");
								 if (message.text() == "end")
									 c.stop();
							 }}};
	tables_["notifyOpt"] = Tab{{"s1", [] {}},
							   {"s1_update",
								[](Context &c, double seconds) {
									double passed = c.v["passed"].toReal() + seconds;
									c.v.set("passed", passed);
									if (passed < 5)
										return;
									// Started before s1 is stopped, so the table is not left
									// without an open step in between. t1 has no action of its
									// own, only its event step.
									c.start("t1");
									c.stop("s1");
								}},
							   {"t1_event", g_t::empty_event}};
	Tab m{{"s1", [](Context &c) { c.call("s2", types("mmmmmmmmmmmmm")); }},
		  {"s3", [](Context &c) { c.call("s4", types("nnnnnnnnnnnnnn")); }},
		  {"s5", [](Context &c) { c.call("s6", types("pppppppppppppp")); }}};
	tables_["proxy"] = Tab{{"s1",
							[](Context &c) {
								c.call("t1", types("ttttttttttttttttt"));
								c.call("s2", c.tabProxy("t1"));
							}},
						   {"s3",
							[m](Context &c) {
								c.call("m", m);
								// At this point m is still typing its s2, so the proxy is asked
								// for before m has called its s4.
								c.call("s4", c.getSub("m")->tabProxy("s4"));
							}},
						   {"s5", [](Context &c) { c.call("s6", types("oooooooooooooo")); }}};
	Tab deep = types("m1m1m1m1m1m1m1m1m1m1m1m1m1m1");
	// Each lambda copies the table built so far, so the typing ends up four calls below m1.
	for (int level = 0; level < 4; level++)
		deep = Tab{{"s1", [deep](Context &c) { c.call("s2", deep); }}};
	tables_["updateOpt"] = Tab{{"s1", [](Context &c) { c.call("t1", types("s1s1s1s1s1s1s1s1s1s1s1s1s1s1s1s1")); }},
							   {"event", [deep](Context &c, Value message) {
									if (message.text() == "s1")
										c.start("s1");
									if (message.text() == "u1")
										c.call("u1", types("u1u1u1u1u1u1u1u1u1u1u1u1u1u1"));
									if (message.text() == "m1")
										c.call("m1", deep);
								}}};
	auto scaled = [](std::string letter, double scale) {
		return Tab{{"s1",
					[=](Context &c) {
						// Comes before the scale is set and the typing starts, so that the scale
						// holds for this subtree alone.
						c.call("scheduleCtrl", g_t::schedulerCtrl(c));
						c.getScheduler()->setTimeScale(scale);
						std::string word;
						for (int i = 0; i < 20; i++)
							word += letter;
						c.call("s2", types(word));
						c.call("t1", types(word));
					}},
				   {"s3", [](Context &c) { c.stop(); }}};
	};
	tables_["timeScale"] = Tab{{"s1",
								[=](Context &c) {
									c.call("A", scaled("A", 1));
									c.call("B", scaled("B", 0.5));
									c.call("C", scaled("C", 2));
									c.call("s2", g_t::delay(3));
								}},
							   {"s3",
								[](Context &c) {
									print("We pause A now");
									c.getSub("A")->getScheduler()->pause();
									c.call("s4", g_t::delay(2));
								}},
							   {"s5", [](Context &c) {
									print("After 2 seconds A is resumed, but is executed at half speed");
									// A is used without a check: its 20 letters take 21 ticks, and
									// it had only three seconds before the pause.
									auto a = c.getSub("A")->getScheduler();
									a->setTimeScale(0.5);
									a->resume();
									print("And B is Speed up to twice speed");
									if (auto b = c.getSub("B"))
										b->getScheduler()->setTimeScale(2);
								}}};
}

void tabMachineTest::addLoops()
{
	// types what it is told, and ends its loop at one of them
	auto body = [](std::function<std::string(const Value &, const Value &)> word, const Value &last = {}) {
		return Tab{{"s1", [=](Context &c, Value key, Value value) {
						// An empty last means no break. Otherwise the loop is left before the word
						// of that key is typed.
						if (last && key == last) {
							print("break");
							c.break_();
							return;
						}
						c.call("s2", types(word(key, value)));
					}}};
	};
	auto number = [](const Value &n, const Value &) { return bracketed(n.toWhole()); };
	auto pair = [](const Value &key, const Value &value) { return "[" + key.toText() + "-" + value.toText() + "]"; };
	// while and do loops have a counter of their own, from 0
	auto counted = [=](bool isDo, const Value &last) {
		return Tab{{"s1", [=](Context &c) {
						// Made anew at each run, so the table can be run again from 0; shared,
						// since the copied lambdas must see one count.
						auto counter = std::make_shared<int>(0);
						// The body gets the number from before the increment. Its break ends only
						// that inner call and comes back as flow, so s3 has to break the outer
						// loop itself. With last at 4 the rounds type [], [1], [22] and [333], and
						// the fifth breaks.
						Tab one{{"s1", [=](Context &round) { round.call("s2", body(number, last), {"flow"}, (*counter)++); }},
								{"s3", [](Context &round) {
									 if (round.v["flow"].text() == g_t::flowCodeBreak)
										 round.break_();
								 }}};
						// Each round adds one in its first step, so both kinds of loop make ten
						// rounds, 0 to 9, when nothing breaks them.
						auto goesOn = [=] { return *counter < 10; };
						c.call("s2", isDo ? g_t::tabDoWhile(one, goesOn) : g_t::tabWhile(goesOn, one));
					}}};
	};
	Value list = Value::list({1, 2, 3, 4, 5, 6, 7, 8, 9});
	Value table = Value::table({{"abc", "99"}, {2, "mmmmm"}, {"kk", 9}, {"gg", "This is innevetable"}});
	tables_["tabWhile"] = counted(false, {});
	tables_["tabDoWhile"] = counted(true, {});
	tables_["tabForIndex"] = g_t::tabForIndex(1, 9, body(number));
	tables_["tabForIpairs"] = Tab{{"s1", [=](Context &c) { c.call("s2", g_t::tabForIpairs(list, body(number))); }}};
	tables_["tabForPairs"] = Tab{{"s1", [=](Context &c) { c.call("s2", g_t::tabForPairs(table, body(pair))); }}};
	// The loops break at 4, at 5, at 4 twice and at kk. How many pairs are typed before kk depends
	// on the order in which the table is walked.
	tables_["tabBreak"] = g_t::seq(counted(false, 4), counted(true, 5), g_t::tabForIndex(1, 9, body(number, 4)),
								   g_t::tabForIpairs(list, body(number, 4)), g_t::tabForPairs(table, body(pair, "kk")));
}

} // namespace game
