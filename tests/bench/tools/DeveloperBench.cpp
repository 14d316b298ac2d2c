#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/play/Actor.h"
#include "battle/BattleBatch.h"
#include "battle/BattleUnitUtils.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/window/Window.h"

#include <malloc.h>

#include <cstdio>
#include <filesystem>
#include <thread>

using namespace game;

// What the developers' tools cost a game that goes on below them, as it is built for players.
namespace {

class Play {
public:
	Play()
	{
		engine::setLogSink([](auto) {});
		actor().waitFor("btnStart");
		actor().tap("btnStart");
		actor().waitFor("MainCityView", 90);
		for (int i = 0; i < 300; i++)
			frame(1 / 30.0);
	}
	~Play()
	{
		client_.reset();
		std::filesystem::remove_all(folder_);
	}
	Actor actor() { return Actor(*client_); }

	// Seconds that the game's own thread works for it.
	double frame(double seconds)
	{
		client_->settle();
		double begin = bench::worked();
		client_->frame(seconds);
		window_.draw();
		double taken = bench::worked() - begin;
		if (++frames_ % 10 == 0) // else what draws in place of a graphics chip falls behind
			window_.picture();
		return taken;
	}
	double minutes(int minutes) // an average frame
	{
		constexpr double step = 0.1;
		int count = int(minutes * 60 / step);
		double sum = 0;
		for (int i = 0; i < count; i++)
			sum += frame(step);
		return sum / count;
	}

private:
	std::string folder_ = std::filesystem::temp_directory_path() / ("kingdom-tools-" + std::to_string(getpid())) / "";
	engine::Window window_{{.title = "Kingdom", .offscreen = true}};
	std::unique_ptr<Client> client_ =
		std::make_unique<Client>(Client::Options{.writable = folder_, .kingdom = "mira", .window = &window_});
	int frames_ = 0;
};

// --- a thousand battles

Value orderOf(int times)
{
	auto heroes = gConfig->getServerTable("hero_template").entries();
	auto team = [&] {
		Value units = Value::list();
		for (auto [id, row] : heroes)
			if (units.size() < 5) {
				Value unit = BattleTrials::units().createCombatUnit(
					Value::table({{"unitID", id}, {"level", 20}, {"skillLevel", 1}, {"quality", 2}}), {}, {});
				unit.set("posID", units.size() + 1);
				units.push(unit);
			}
		return Json::encode(Json::toStored(Value::table({{"teamConfig", Value::list({units})}, {"itemInfos", Value::list()}})));
	};
	return Value::table({{"attacker", team()}, {"defender", team()}, {"times", times}});
}

// The frames of a game that shows sixty a second: how long the slowest of a hundred takes, whatever it waits for.
struct Smoothness {
	double usual = 0, with = 0, seconds = 0; // milliseconds, the same beside battles; how long a thousand of them take
};
const Smoothness &smoothness()
{
	static const Smoothness measured = [] {
		using Clock = std::chrono::steady_clock;
		auto seconds = [](Clock::time_point since) { return std::chrono::duration<double>(Clock::now() - since).count(); };
		Play play;
		auto &trials = ctrl<PlayerCheatCtr>();
		auto slowest = [&](auto &&goesOn) {
			std::vector<double> frames;
			while (goesOn(int(frames.size()))) {
				auto begin = Clock::now();
				play.frame(1 / 60.0);
				frames.push_back(seconds(begin) * 1000);
				std::this_thread::sleep_until(begin + std::chrono::microseconds(16667));
			}
			std::sort(frames.begin(), frames.end());
			return frames[frames.size() * 99 / 100];
		};
		Smoothness told;
		told.usual = slowest([](int frames) { return frames < 600; });
		auto begin = Clock::now();
		trials.reqBattleAITest(orderOf(1000));
		told.with = slowest([&](int) { return trials.battleAITestProgress().times > 0; });
		told.seconds = seconds(begin);
		return told;
	}();
	return measured;
}

// --- ten minutes with each

struct TenMinutes {
	double slower = 0, kept = 0; // the worst of them: milliseconds a frame, megabytes that it has gathered
};
const TenMinutes &tenMinutes()
{
	static const TenMinutes worst = [] {
		constexpr int minutes = 10;
		auto used = [] { return double(mallinfo2().uordblks) / 1048576; };
		Play play;
		TenMinutes most;
		double usual = std::min(play.minutes(minutes), play.minutes(minutes));
		for (const char *screen : {"testDataLog", "testTabMachineSample", "testTabMachine", "testEchoProtocol", "testAreaView",
								   "testIMSDKView", "testReconnectView", "testPrintingNodeWPosView", "testResolution",
								   "testDiskSpace", "testNoticeView", "testTabMachineTreeGraph", "testSceneTreeGraph"}) {
			gUIMgr->showTip(screen);
			play.minutes(1);
			double before = used(), slower = (play.minutes(minutes) - usual) * 1000, kept = used() - before;
			gUIMgr->closeByName(screen, true);
			play.minutes(1);
			std::printf("  %-56s %10.2f ms %8.2f MB\n", screen, slower, kept);
			most = {std::max(most.slower, slower), std::max(most.kept, kept)};
		}
		return most;
	}();
	return worst;
}

} // namespace

BENCH("a frame of the city, the slowest of a hundred, milliseconds", 16)
{
	return smoothness().usual;
}
BENCH("the same while a thousand battles are fought", 16)
{
	return smoothness().with;
}
BENCH("a thousand battles beside the game, seconds", 60)
{
	return smoothness().seconds;
}
BENCH("ten minutes beside a tool, milliseconds a frame more", 1000.0 / 60 / 10)
{
	return tenMinutes().slower;
}
BENCH("megabytes that a tool has gathered meanwhile", 1)
{
	return tenMinutes().kept;
}
