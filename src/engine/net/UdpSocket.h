#pragma once

#include <string>
#include <string_view>

namespace engine {

// Sends datagrams, also to everybody on the local network. Nothing waits; a socket may fail to be made.
class UdpSocket {
public:
	explicit UdpSocket(bool isIPv6 = false);
	~UdpSocket();
	UdpSocket(const UdpSocket &) = delete;
	UdpSocket &operator=(const UdpSocket &) = delete;

	explicit operator bool() const { return socket_ >= 0; }
	bool setBroadcast(bool allowed);
	bool sendTo(std::string_view data, const std::string &address, int port); // an address, no name
	bool connect(const std::string &address, int port); // sends nothing, but tells which address of ours leads there
	std::string address() const;                        // our own; "" before connect()
	const char *family() const { return isIPv6_ ? "inet6" : "inet"; }
	void close();

private:
	int socket_ = -1;
	bool isIPv6_;
};

} // namespace engine
