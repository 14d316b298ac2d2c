#pragma once

#include "engine/base/Geometry.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/localSettingRead.h"

#include <ctime>
#include <memory>

namespace engine {
class Window;
}
namespace server {
class Server;
}

namespace game {

// The client as one object: makes every service, in the order in which they need one another, sets the
// global pointers to them, and takes all of it down again.
//
// A program may end one and make another; nothing of the first is left then but its files.
class Client {
public:
	struct Options {
		std::string writable = FileUtils::defaultWritablePath();
		std::string server = {};  // "host:port"; empty: a local one that the client runs itself
		std::string kingdom = {}; // as which new accounts begin there, see server::Server::Options; empty: as new lords
		std::string token = {};   // by which that server knows developers
		double born = double(std::time(nullptr)); // when its clock begins; whole seconds: all runs count them alike
		std::string language = {};
		Window *window = nullptr; // shows the game, and gives its size; it outlives the client
		Size pixels{640, 1136};   // without one
		Insets insets = {};       // in pixels
		bool sounds = false;      // through the machine's speakers
		bool startsGame = true;   // false: the services alone, for tools and for tests of single screens
	};
	explicit Client(Options options);
	~Client();

	void frame(double seconds); // everything but the drawing
	// after this frame: all is ended and built again, but for files, settings and the local server
	void restart() { wantsRestart_ = true; }
	void sleep(double seconds) { passed_ += seconds; } // no frames ran meanwhile: the machine slept, or had other things to do
	void settle();                                     // until client and local server have read all that the other has sent
	server::Server *localServer() const { return server_.get(); }
	bool isRemote() const { return !options_.server.empty(); } // its server runs by itself, in a time of its own
	double clock() const { return options_.born + passed_; }   // seconds since 1970, as the frames tell it

private:
	struct Game;
	struct Native;
	void testUpdate();
	void makeGame();
	void startServer();

	Options options_;
	double passed_ = 0;
	bool wantsRestart_ = false, wasMade_ = false; // wasMade_: this isn't the program's start
	FileUtils files_;
	localSettingRead settings_;
	InstalledUpdate update_;
	std::unique_ptr<Native> native_; // the machine and the maker's SDK
	std::unique_ptr<server::Server> server_;
	std::string word_;           // by which the local server knows this client
	std::string rulesOf_;        // the update with which the local server has begun
	std::unique_ptr<Game> game_; // what a restart ends
};

} // namespace game
