/*
 * Measures the cost of the program's basic machinery against something plain: steps of a tab
 * machine and messages against std::function calls, config rows against a hash map. Where
 * bench::ratio() is used, both sides do matching amounts of work, so the result reads as a price
 * for one step, message or row. Loading and setup happen before the timing, except for the loop,
 * whose machine is built within it.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "bench/Bench.h"
#include "engine/files/FileUtils.h"

#include <filesystem>

using namespace game;

namespace {

// Steps, handlers and plain calls all add to this, so the two sides of a ratio differ in how they
// are called and not in what they do.
int64_t counter = 0;

void plainCalls(int count)
{
	std::function<void()> call = [] { counter++; };
	for (int i = 0; i < count; i++) {
		bench::keep(call);
		call();
	}
}

// The machine is installed and started by the constructor, so a benchmark gets it running.
struct Machine {
	vandoTabMachine machine{std::make_shared<SchedulerObject>(engine::make<engine::Scheduler>(), nullptr)};
	explicit Machine(const Tab &tab)
	{
		machine.installTab(tab);
		machine.start();
	}
};

} // namespace

BENCH("a plain step, in calls through std::function", 15)
{
	auto step = [] { counter++; };
	Machine run(Tab{{"a1", step}, {"a2", step}, {"a3", step}, {"a4", step}, {"a5", step}, {"event", g_t::empty_event}});
	Context &context = *run.machine.root();
	return bench::ratio(
		[&] {
			// One start runs a1 to a5, so 1,000 starts stand against 5,000 calls and the ratio is
			// for one step.
			for (int i = 0; i < 1000; i++)
				context.start("a1");
		},
		[] { plainCalls(5000); });
}

BENCH("a step started by its name, in calls through std::function", 30)
{
	Machine run(Tab{{"a1", [] { counter++; }}, {"event", g_t::empty_event}});
	Context &context = *run.machine.root();
	return bench::ratio(
		[&] {
			// Here each step has a start of its own, so the look-up by name is paid for every
			// time.
			for (int i = 0; i < 1000; i++)
				context.start("a1");
		},
		[] { plainCalls(1000); });
}

BENCH("a loop's iteration that ends at once, in microseconds", 2)
{
	// Seconds for 10,000 iterations times 100 are microseconds for one: 0.02 seconds give 2.
	return 1e6 / 10000 * bench::seconds([] { Machine(g_t::tabForIndex(1, 10000, Tab{{"s1", [] { counter++; }}})); });
}

BENCH("a message to 100 subscribers, in loops over 100 calls", 4)
{
	engine::FileUtils files;
	gameMessageManager bus;
	struct : Owner {
	} owners[100];
	std::vector<gameMessageManager::Handler> handlers;
	for (auto &owner : owners) {
		// The same work goes to the bus and into the vector, so the ratio shows what finding and
		// calling subscribers adds.
		bus.listen(owner, "MESSAGE_SHOP_DATA_RET", [](const Value &) { counter++; });
		handlers.emplace_back([](const Value &) { counter++; });
	}
	Value message = Value::table({{"msg", "MESSAGE_SHOP_DATA_RET"}});
	return bench::ratio([&] { bus.send(message); },
						[&] {
							for (auto &handler : handlers)
								handler(message);
						});
}

BENCH("a row read with raw, in look-ups of a hash map", 3)
{
	std::string folder = std::filesystem::temp_directory_path() / "kingdom-bench";
	engine::FileUtils files(folder, {folder});
	// The empty row 0 lets all others begin with a comma.
	std::string json = "{\"0\": {}";
	std::unordered_map<std::string, Value> plain;
	std::vector<std::string> names;
	for (int i = 1; i <= 1000; i++) {
		json += ", \"" + std::to_string(i) + "\": {\"name\": " + std::to_string(i) + "}";
		names.push_back("item_" + std::to_string(i));
		plain.emplace(names.back(), Value::table({{"name", i}}));
	}
	files.write("tables/server/item.json", json + "}");
	ConfigManager config;
	// Loads the table while its file exists. The folder is removed next, so the timed look-ups
	// work from what is in memory.
	config.getServerTable("item");
	std::filesystem::remove_all(folder);
	return bench::ratio(
		[&] {
			for (int i = 1; i <= 1000; i++)
				counter += config.getServerConfig("item", i, true).isTable();
		},
		[&] {
			for (auto &name : names)
				counter += plain.find(name)->second.isTable();
		});
}
