#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "engine/net/Tcp.h"

namespace game {

// One TCP connection as a context: asked to connect and disconnect, awaited by its states, and read in
// segments that a function of the caller's cuts from the stream. Polled each frame; nothing ever waits.
//
//	auto socket = c.call<tabSocket>("socket").context;
class tabSocket : public vandoContext {
public:
	enum class STATE { DISCONNECTED = 1, CONNECTING, CONNECTED };
	// The first whole segment and the rest of the stream; no segment and the whole stream when none is there yet.
	struct Decoded {
		std::optional<std::string> segment;
		std::string rest;
	};
	using FunDecode = std::function<Decoded(const std::string &stream)>;

	tabSocket() = default;
	explicit tabSocket(bool isUsingIpV6) : _isUsingIpV6(isUsingIpV6) {}
	STEPS(tabSocket, s1, final)

	// The result ends with the attempt: true, or false and a reason. While connected, the call is not taken,
	// and the result waits for the next attempt.
	Tab connect(std::string ip, int port, double timeout = 3);
	void disconnect();
	STATE getState() const { return _state; }
	Tab tabInState(STATE state);                                     // ends when the socket is not, or no longer, in it
	static TabOf<std::string> getIpV6Address(const std::string &ip); // of a host; nothing when it has none
	void send(std::string_view data);                                // throws while it is not connected

	TabOf<std::string> tabReadOneSegment(FunDecode funDecode, double updateInterval = 0);
	Tab tabPullSegments(FunDecode funDecode, std::function<void(const std::string &)> segmentHandler,
						double updateInterval = 0); // until it is stopped

private:
	void s1();
	void final() { tcp_.reset(); }
	Tab tabMain();
	Tab tabConnectting(const std::string &ip, int port, double timeout);
	Tab tabConnectted();
	Tab tabState(STATE state);
	std::optional<std::string> decode(const FunDecode &funDecode);
	bool hasNew(Context &reader) const;

	bool _isUsingIpV6 = false;
	std::optional<TcpClient> tcp_;
	std::string buffer_;
	uint64_t received_ = 0; // grows with every piece that comes
	Ref<vandoContext> _main;
	STATE _state = STATE::DISCONNECTED;
};

} // namespace game
