#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Finds the addresses of a host without stopping the caller: ask ready() each frame.
class LookUp {
public:
	struct Address {
		std::string family, address; // "inet" or "inet6"
	};
	explicit LookUp(const std::string &host);
	bool ready() const;
	const std::vector<Address> &addresses() const; // none: the host is unknown

private:
	struct State;
	std::shared_ptr<State> state_;
};

// A TCP connection that never makes its caller wait. Polled, on one thread.
//
// It reads and writes bytes and knows nothing of what they mean. What can't be sent at once is kept and
// goes out with the next receive(), send() or flush().
class TcpClient {
public:
	explicit TcpClient(bool preferIPv6 = false);
	~TcpClient();
	TcpClient(TcpClient &&other) noexcept;
	TcpClient &operator=(TcpClient &&other) noexcept;

	// Asked again each frame until it is true. The host is a name or an address.
	bool connect(const std::string &host, int port);
	bool isConnected() const { return isConnected_; }
	bool hasFailed() const { return hasFailed_; } // refused or unknown: asking again is in vain

	struct Received {
		std::string data;   // all there is now
		std::string status; // "", "closed" (the data came before it) or "Socket is not connected"
	};
	Received receive();
	bool send(std::string_view data); // false: not connected, nothing was taken
	void flush();
	size_t waiting() const { return unsent_.size() - gone_; } // bytes that the other side hasn't taken yet
	void shutdown();                                          // what was sent still arrives; the other side reads the end
	void close();

	// How far both directions are: who sees both ends can tell when nothing is under way.
	struct Traffic {
		int ownPort = 0, peerPort = 0;
		uint64_t sent = 0, received = 0;
	};
	Traffic traffic() const;

private:
	friend class TcpListener;
	bool start(const LookUp::Address &address, int port);

	int socket_ = -1;
	bool preferIPv6_ = false, isConnected_ = false, hasFailed_ = false, isEnded_ = false;
	std::optional<LookUp> lookUp_;
	std::string unsent_; // from gone_ on
	size_t gone_ = 0;
	uint64_t sent_ = 0, received_ = 0;
};

// Takes connections from this machine, at a port of the system's choice unless one is given.
class TcpListener {
public:
	explicit TcpListener(int port = 0);
	~TcpListener();
	TcpListener(const TcpListener &) = delete;
	TcpListener &operator=(const TcpListener &) = delete;

	int port() const { return port_; } // 0: it could not open one
	std::optional<TcpClient> accept(); // nothing when nobody waits

private:
	int socket_ = -1, port_ = 0;
};

} // namespace engine
