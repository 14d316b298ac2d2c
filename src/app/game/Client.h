#pragma once

#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Layouts.h"
#include "engine/net/Http.h"
#include "engine/node/Director.h"

namespace engine {
class Audio;
class Window;
}
namespace server {
class Server;
}

namespace game {

class CdMgr;
class ConfigManager;
class MyApp;
class TextTable;
class UIMgr;
class gameFlow;
class gameMessageManager;
class gameTimerManager;
class timeTrigger;
struct ServerConfig;

// The client as one object: makes every service, in the order in which they need one another, sets the
// global pointers to them, and takes all of it down again.
//
// A program may end one and make another; nothing of the first is left then but its files.
class Client {
public:
	struct Options {
		std::string writable = engine::FileUtils::defaultWritablePath();
		std::string server = {}; // "host:port"; empty: a local one that the client runs itself
		std::string token = {};  // by which that server knows developers
		std::string language = {};
		engine::Window *window = nullptr; // shows the game, and gives its size; it outlives the client
		engine::Size pixels{640, 1136};   // without one
		engine::Insets insets = {}; // in pixels
		bool sounds = false;        // through the machine's speakers
		bool startsGame = true;     // false: the services alone, for tools and for tests of single screens
	};
	explicit Client(Options options);
	~Client();

	void frame(double seconds); // everything but the drawing
	void sleep(double seconds) { passed_ += seconds; } // no frames ran meanwhile: the machine slept, or had other things to do
	void settle();              // until client and local server have read all that the other has sent
	server::Server *localServer() const { return server_.get(); }
	double clock() const { return born_ + passed_; } // seconds since 1970, as the frames tell it

private:
	void findServer();
	void enterMainScene();
	void rebuildMainView();

	Options options_;
	double born_, passed_ = 0;
	engine::FileUtils files_;
	engine::localSettingRead settings_;
	std::unique_ptr<server::Server> server_;
	std::unique_ptr<ServerConfig> address_;
	engine::Director director_;
	std::unique_ptr<engine::Audio> audio_;
	engine::Http http_{[this] { return clock(); }};
	engine::Layouts layouts_;
	std::unique_ptr<gameMessageManager> messages_;
	std::unique_ptr<gameTimerManager> timers_;
	std::unique_ptr<TextTable> texts_;
	std::unique_ptr<ConfigManager> config_;
	std::unique_ptr<timeTrigger> triggers_;
	std::unique_ptr<CdMgr> cooldowns_;
	std::unique_ptr<UIMgr> screens_;
	std::unique_ptr<gameFlow> flow_;
	std::unique_ptr<MyApp> app_;
};

} // namespace game
