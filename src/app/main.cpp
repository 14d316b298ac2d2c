#include "app/MyApp/MyApp.h"
#include "app/common/developer.h"
#include "app/game/Client.h"
#include "app/play/Packages.h"
#include "app/play/PlayScript.h"
#include "app/play/Samples.h"
#include "app/play/Shots.h"
#include "engine/base/Errors.h"
#include "engine/base/Faults.h"
#include "engine/files/FolderLock.h"
#include "engine/files/Json.h"
#include "engine/files/Overlay.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/Audio.h"
#include "engine/media/DeviceFacts.h"
#include "engine/window/MemoryAhead.h"
#include "engine/window/Window.h"
#include "server/Commands.h"
#include "server/Server.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <thread>

namespace {

using namespace game;

struct CommandLine {
	std::string mode, what, with;
	std::string open; // a screen that comes as soon as the city stands
	Client::Options client;
	int width = 640, height = 1136; // of the window, in the desktop's points
};

[[noreturn]] void refuse(const std::string &why)
{
	engine::reportTrouble(why);
	std::exit(2);
}

// What can't be meant is told before anything is begun.
void check(const CommandLine &read)
{
	constexpr int lastPort = 65535;
	const std::string &server = read.client.server, &kingdom = read.client.kingdom;
	size_t colon = server.rfind(':');
	int port = colon == server.npos ? 0 : engine::Value(server.substr(colon + 1)).toInt();
	if (!server.empty() && (port < 1 || port > lastPort))
		refuse("--server needs an address and a port, as localhost:9001");
	if (read.mode == "--play" && !std::filesystem::is_regular_file(read.what))
		refuse("there is no script " + read.what);
	if (!kingdom.empty() && kingdom != "new") {
		engine::FileUtils files(std::filesystem::temp_directory_path());
		if (std::string why = server::whyNoKingdom(kingdom); !why.empty())
			refuse(why);
	}
}

constexpr const char *usage =
	"arguments: [--open SCREEN] [--play FILE | --shot NAME [--with JSON] | --shot --all] [--size 768x1024] "
	"[--kingdom mira|new] [--server HOST:PORT [--token WORD]] [--language CODE] [--data FOLDER] [--res FOLDER]";

CommandLine readArguments(int count, char **words)
{
	CommandLine read;
	for (int i = 1; i < count; i++) {
		std::string word = words[i], next = i + 1 < count ? words[i + 1] : "";
		if (word == "--help") {
			std::puts(usage);
			std::exit(0);
		}
		if (next.empty()) // each needs one
			word.clear();
		if (word == "--play" || word == "--shot" || word == "--packages") {
			read.mode = word;
			read.what = next;
			i++;
		} else if (word == "--with") {
			read.with = next;
			i++;
		} else if (word == "--open") {
			read.open = next;
			i++;
		} else if (word == "--server") {
			read.client.server = next;
			i++;
		} else if (word == "--kingdom") {
			read.client.kingdom = next;
			i++;
		} else if (word == "--token") {
			read.client.token = next;
			i++;
		} else if (word == "--language") {
			read.client.language = next;
			i++;
		} else if (word == "--data") {
			read.client.writable = std::filesystem::absolute(next).string();
			i++;
		} else if (word == "--res") {
			engine::overlayPackagedFiles(std::filesystem::absolute(next).string());
			i++;
		} else if (word == "--size" && std::sscanf(next.c_str(), "%dx%d", &read.width, &read.height) == 2 && read.width > 0 &&
				   read.height > 0) {
			i++;
		} else {
			refuse(usage);
		}
	}
	check(read);
	std::string &kingdom = read.client.kingdom; // without a window it is Mira's, unless another one is asked for
	if (kingdom.empty() && !read.mode.empty())
		kingdom = "mira";
	else if (kingdom == "new")
		kingdom.clear();
	return read;
}

double secondsOfMachine() // which go on while it sleeps
{
	timespec now{};
	clock_gettime(CLOCK_BOOTTIME, &now);
	return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

// What is said before the game's texts are there, or when they can't come: in the language that was played in last.
std::string inOwnLanguage(const Client::Options &client, const char *english, const char *german, const char *chinese)
{
	std::ifstream settings(std::filesystem::path(client.writable) / "localSetting.json");
	std::string stored(std::istreambuf_iterator<char>(settings), {}), language = client.language;
	if (language.empty())
		language = engine::Json::decode(stored).value["ConfigManager::LanguageCache-string"].toText();
	if (language.empty())
		language = engine::DeviceFacts().language();
	return language == "de" ? german : language.starts_with("zh") ? chinese : english;
}

int play(CommandLine arguments)
{
	engine::setErrorHandler([] { // a person plays on
		std::string trace = engine::throwTrace();
		engine::reportOnce(trace, "uncaught error: " + engine::currentError() + "\n" + trace);
	});
	if (!developer::isBuild())
		engine::hideNews();
	engine::FolderLock own(arguments.client.writable);
	if (own.isTaken()) { // two would overwrite each other's settings and kingdoms
		engine::reportTrouble("the game is running already, with the data in " + arguments.client.writable);
		engine::tellPerson("Kingdom",
						   inOwnLanguage(arguments.client, "The game is running already. Look for its window.",
										 "Das Spiel läuft schon. Such nach seinem Fenster.", "游戏已经在运行。请找到它的窗口。"));
		return 1;
	}
	engine::MemoryAhead memory;
	engine::Window window({.title = "Kingdom", .width = arguments.width, .height = arguments.height});
	Client::Options options = std::move(arguments.client);
	options.window = &window;
	options.sounds = true;
	Client client(std::move(options));
	constexpr const char *panelButton = "System:CheatViewFlag-bool";
	if (developer::isBuild() && !engine::localSettings().getItem(panelButton).isBool())
		engine::localSettings().setItem(panelButton, true);
	double last = secondsOfMachine(), nextLook = last;
	bool isHeard = true;
	while (window.poll() && !gApp->hasExited()) {
		double now = secondsOfMachine(), passed = now - last, seconds = std::min(0.1, passed);
		last = now;
		client.sleep(passed - seconds);
		if (client.localServer() && now >= nextLook) { // somebody may have put the clock right
			nextLook = now + 1;
			client.localServer()->follow(
				std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count());
		}
		gApp->setGround(window.isActive() ? MyApp::Ground::foreground : MyApp::Ground::background);
		if (std::exchange(isHeard, window.isActive()) != window.isActive()) // nobody wants to hear a game that he has put away
			for (auto type : {engine::Audio::bgm, engine::Audio::sound, engine::Audio::voice})
				engine::audio().setControlValue(type, "window_volume", isHeard ? 1 : 0);
		memory.keep();
		client.frame(seconds);
		if (!arguments.open.empty() && gUIMgr->getByName("MainCityView"))
			for (auto &sample : Sample::of(std::exchange(arguments.open, {})))
				if (!sample.open())
					engine::reportTrouble("no screen is called " + sample.screen);
		if (window.isActive())
			window.draw();
		else
			std::this_thread::sleep_for(std::chrono::milliseconds(50));
	}
	return 0;
}

// Without a window, and with a fresh kingdom, so that it is the same each time.
int offscreen(CommandLine arguments)
{
	engine::Window window({.title = "Kingdom", .width = arguments.width, .height = arguments.height, .offscreen = true});
	if (arguments.client.writable == engine::FileUtils::defaultWritablePath()) {
		arguments.client.writable =
			(std::filesystem::temp_directory_path() / ("kingdom-play-" + std::to_string(getpid())) / "").string();
		std::filesystem::remove_all(arguments.client.writable);
	}
	arguments.client.window = &window;
	auto failure = std::make_shared<std::string>(); // the first error of a flow; the game itself goes on after one
	engine::setFaultSink([failure](std::string_view line) {
		if (failure->empty() && line.starts_with("uncaught exception: "))
			*failure = line;
	});
	std::string problem;
	if (arguments.mode == "--packages") {
		constexpr int port = 9080;
		problem = makePackages(arguments.client, std::filesystem::absolute(arguments.what).string(), port);
	} else if (arguments.mode == "--shot") {
		problem = arguments.what == "--all" ? takeAllShots(arguments.client, window)
											: takeShots(arguments.client, window, arguments.what, arguments.with);
	} else {
		Client client(arguments.client);
		problem = playScript(client, window, engine::files().read(std::filesystem::absolute(arguments.what).string()));
	}
	if (problem.empty())
		problem = *failure;
	if (!problem.empty())
		engine::reportTrouble(problem);
	return problem.empty() ? 0 : 1;
}

} // namespace

int main(int count, char **words)
{
	CommandLine arguments;
	try {
		arguments = readArguments(count, words);
		return arguments.mode.empty() ? play(arguments) : offscreen(arguments);
	} catch (...) {
		std::string error = engine::currentError();
		engine::reportTrouble(error);
		if (arguments.mode.empty()) // he sees no console
			engine::tellPerson("Kingdom", inOwnLanguage(arguments.client, "The game can't go on:",
														"Das Spiel kann nicht weitergehen:", "游戏无法继续：") +
											  "\n\n" + error + "\n\n" +
											  inOwnLanguage(arguments.client, "If that happens again, install the game anew.",
															"Wenn das noch einmal geschieht, installiere das Spiel neu.",
															"如果再次发生，请重新安装游戏。"));
		return 1;
	}
}
