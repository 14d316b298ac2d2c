#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/net/TcpSession.h"

namespace game::developer {

// The console the other way round: the game calls a terminal of this machine, and opens the screen that it is told.
//
//	nc -l 127.0.0.1 9999
//	open/testDataLog
//
// After three seconds it says "exit", and leaves it to the other side to hang up. It is a child of the root flow, and a new one
// takes the former one's place.
class consoleClient : public vandoContext {
public:
	STEPS(consoleClient, s1, update, final)
	static constexpr int usualPort = 9999;
	static void connect(int port = usualPort);

	explicit consoleClient(int port = usualPort) : port_(port) {}

private:
	void s1();
	void update(double seconds) { socket_.poll(seconds); }
	void final() { socket_.close(); }
	void onConnected();

	int port_;
	engine::TcpSession socket_{{.name = "consoleClient", .interval = 0.01, .reconnectDelay = 6, .connectTimeout = 15}};
};

} // namespace game::developer
