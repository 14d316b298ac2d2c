#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "engine/net/Tcp.h"

namespace game {

// The connection to the game server. It carries bytes and tells its parent what happens:
// {name = "TCP_DATA", data}, and when the connection ends "TCP_CLOSE" and "TCP_CLOSED".
//
// It is read between the frames. A disconnect of one's own is silent.
class GameSocket : public vandoContext {
public:
	STEPS(GameSocket, s1, event, final)

	void initSocket();
	// Puts out "TCP_CONNECTED", or "TCP_CONNECT_FAILED".
	TabOf<std::string> tabConnect(const std::string &host, int port);
	void send(std::string_view bytes);
	void disconnect();

	class Socket {
	public:
		bool isConnected() const { return tcp_.isConnected(); }
		void disconnect() { isCut_ = true; } // as if the server had closed it

	private:
		friend class GameSocket;
		TcpClient tcp_;
		bool isCut_ = false;
	} socket;

	// Reads what has come and hands it on. The frames do it; tests do it without one.
	TcpClient::Traffic poll();

private:
	class Connect;
	void s1();
	void final();

	std::string host_; // while it connects
	int port_ = 0;
	int connection_ = 0; // which one it is, counted
};

} // namespace game
