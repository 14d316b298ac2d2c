#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "bench/Bench.h"
#include "engine/files/FileUtils.h"

using namespace game;

namespace {

int64_t counter = 0;

double plainCalls(int count)
{
	std::function<void()> call = [] { counter++; };
	return bench::seconds([&] {
		for (int i = 0; i < count; i++) {
			bench::keep(call);
			call();
		}
	});
}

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
	double steps = bench::seconds([&] {
		for (int i = 0; i < 1000; i++)
			context.start("a1");
	});
	return steps / plainCalls(5000);
}

BENCH("a step started by its name, in calls through std::function", 30)
{
	Machine run(Tab{{"a1", [] { counter++; }}, {"event", g_t::empty_event}});
	Context &context = *run.machine.root();
	double steps = bench::seconds([&] {
		for (int i = 0; i < 1000; i++)
			context.start("a1");
	});
	return steps / plainCalls(1000);
}

BENCH("a loop's iteration that ends at once, in microseconds", 2)
{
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
		bus.listen(owner, "MESSAGE_SHOP_DATA_RET", [](const Value &) { counter++; });
		handlers.emplace_back([](const Value &) { counter++; });
	}
	Value message = Value::table({{"msg", "MESSAGE_SHOP_DATA_RET"}});
	double sent = bench::seconds([&] { bus.send(message); });
	return sent / bench::seconds([&] {
			   for (auto &handler : handlers)
				   handler(message);
		   });
}
