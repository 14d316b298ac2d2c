#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/Client.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/play/Actor.h"
#include "battle/BattleBatch.h"
#include "battle/BattleUnitUtils.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/draw/Texture.h"
#include "engine/files/Json.h"
#include "engine/window/Window.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <thread>

using namespace game;

// What the developers' tools cost a game that goes on below them, as it is built for players.
namespace {

using Clock = std::chrono::steady_clock;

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

	void frame(double seconds)
	{
		if (++frames_ % 10 == 0) // else what draws in place of a graphics chip falls behind
			window_.picture();
		client_->settle();
		auto begin = Clock::now();
		client_->frame(seconds);
		window_.draw();
		waited = std::chrono::duration<double>(Clock::now() - begin).count();
	}
	double waited = 0; // seconds for the latest frame, by the clock on the wall

	// So many of the game's; the seconds that its own thread works for a frame. Some are drawn.
	double minutes(int minutes)
	{
		constexpr double step = 0.2;
		constexpr int drawn = 20; // one of so many
		double working = 0, drawing = 0;
		int count = int(minutes * 60 / step);
		for (int i = 0; i < count; i++) {
			client_->settle();
			double begin = bench::worked();
			client_->frame(step);
			working += bench::worked() - begin;
			if (i % drawn == 0) {
				begin = bench::worked();
				window_.draw();
				drawing += bench::worked() - begin;
				window_.picture();
			}
		}
		return working / count + drawing / (count / drawn);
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

// A game that shows sixty pictures a second, by the clock on the wall: half of its frames take no longer, in milliseconds.
struct Smoothness {
	double usual = 0, with = 0; // without and beside battles
	double order = 0;           // milliseconds from the tap until they are fought
	double seconds = 0;         // for all of them
};
const Smoothness &smoothness()
{
	static const Smoothness measured = [] {
		auto since = [](Clock::time_point begin) { return std::chrono::duration<double>(Clock::now() - begin).count(); };
		Play play;
		auto &trials = ctrl<PlayerCheatCtr>();
		auto half = [&](auto &&goesOn) {
			std::vector<double> frames;
			while (goesOn(frames.size())) {
				auto begin = Clock::now();
				play.frame(1 / 60.0);
				frames.push_back(play.waited * 1000);
				std::this_thread::sleep_until(begin + std::chrono::microseconds(16667));
			}
			std::sort(frames.begin(), frames.end());
			return frames[frames.size() / 2];
		};
		Smoothness told;
		told.usual = half([](size_t frames) { return frames < 300; });
		Value order = orderOf(1000);
		auto begin = Clock::now();
		trials.reqBattleAITest(order);
		told.order = since(begin) * 1000;
		told.with = half([&](size_t) { return trials.battleAITestProgress().times > 0; });
		told.seconds = since(begin);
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
			std::fflush(stdout);
			most = {std::max(most.slower, slower), std::max(most.kept, kept)};
		}
		return most;
	}();
	return worst;
}

} // namespace

BENCH("a thousand battles beside the game, seconds", 60)
{
	return smoothness().seconds;
}
BENCH("a thousand battles: until they begin, milliseconds", 100)
{
	return smoothness().order;
}
BENCH("a thousand battles: a frame of the city meanwhile, ms", 1000.0 / 60)
{
	return smoothness().with;
}
BENCH("a thousand battles: the same without them, ms", 1000.0 / 60)
{
	return smoothness().usual;
}
BENCH("ten minutes beside a tool, milliseconds a frame more", 1000.0 / 60 / 10)
{
	return tenMinutes().slower;
}
BENCH("megabytes that a tool has gathered meanwhile", 1)
{
	return tenMinutes().kept;
}
