#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/net/Tcp.h"

#include <span>

namespace game::developer {

// Obeys lines that come in on a port of this machine, so that a running game can be looked into from a terminal:
//
//	nc 127.0.0.1 6666
//	open testDataLog
//
// It knows a closed list of commands ("help" tells them). One of them, "done", runs a script: DebugScripts. While it is there, it
// tells the local network what kind of device this is, each second. It is a child of the root flow, and a new one takes the
// former one's place.
class RemoteConsole : public vandoContext {
public:
	STEPS(RemoteConsole, s1, update, final)
	static constexpr const char *name = "ConsoleClientBroadcastService";
	static constexpr int usualPort = 6666;
	static void open(int port = usualPort);
	static std::string obey(const std::string &line); // the answer, without a line's end

	struct Command {
		const char *name, *usage;
		std::string (*run)(const std::string &rest); // the answer; what it throws is one, too
	};
	static std::span<const Command> commands(); // all but "done"

	explicit RemoteConsole(int port = usualPort) : port_(port) {}
	int port() const { return listener_ ? listener_->port() : 0; } // 0: it could not be opened

private:
	struct Peer {
		engine::TcpClient client;
		std::string text; // of a line that hasn't ended yet
	};
	void s1();
	void update(double seconds);
	void final();
	void announce() const;

	int port_;
	double announced_ = 0;
	std::unique_ptr<engine::TcpListener> listener_;
	std::vector<Peer> peers_;
};

void ZadaDOpenConsole();

} // namespace game::developer
