#pragma once

#include "engine/net/Tcp.h"

#include <functional>

namespace engine {

// A connection that keeps itself up and tells what happens, for developer tools.
class TcpSession {
public:
	struct Options {
		std::string name;          // for people
		double interval = 0.01;    // seconds between two looks at the socket
		double reconnectDelay = 6; // after a lost or failed connection; 0: it stays away
		double connectTimeout = 15;
	};
	explicit TcpSession(Options options) : options_(std::move(options)) {}

	std::function<void()> onConnected, onConnectFailure;
	std::function<void()> onClose, onClosed; // when the end is read, and when the socket has gone
	std::function<void(std::string_view data)> onData;
	void removeAllListeners();

	void connect(const std::string &host, int port);
	bool send(std::string_view data) { return tcp_.send(data); }
	void close();              // by itself it won't come back
	void poll(double seconds); // each frame, with the time since the last
	bool isConnected() const { return tcp_.isConnected(); }
	const std::string &name() const { return options_.name; }

private:
	void lose(const std::function<void()> &first, const std::function<void()> &then);

	Options options_;
	TcpClient tcp_;
	std::string host_; // "" while nothing is wanted
	int port_ = 0;
	double sinceLook_ = 0, waits_ = 0, connecting_ = 0;
};

} // namespace engine
