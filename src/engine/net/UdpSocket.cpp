/*
 * Wraps one non-blocking datagram socket whose address family is fixed when it is made. A textual
 * address is first turned into a socket address, and one that can't be read makes the call fail
 * before the socket is used. connect() picks a peer and with it a route, after which address() can
 * tell the local address that leads there.
 */
#include "engine/net/UdpSocket.h"

#include <cstdint>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {

namespace {

struct Address {
	sockaddr_storage storage{};
	socklen_t size = 0; // 0: it is none

	Address(const std::string &text, int port, bool isIPv6)
	{
		auto &four = reinterpret_cast<sockaddr_in &>(storage);
		auto &six = reinterpret_cast<sockaddr_in6 &>(storage);
		storage.ss_family = isIPv6 ? AF_INET6 : AF_INET;
		(isIPv6 ? six.sin6_port : four.sin_port) = htons(static_cast<uint16_t>(port));
		void *bytes = isIPv6 ? static_cast<void *>(&six.sin6_addr) : &four.sin_addr;
		// inet_pton() reads numeric addresses of the chosen family and no host names, so "::1" on
		// an IPv4 socket leaves size at 0, and so does port 0 or 65536.
		if (port > 0 && port <= 65535 && inet_pton(storage.ss_family, text.c_str(), bytes) == 1)
			size = isIPv6 ? sizeof six : sizeof four;
	}
	const sockaddr *get() const { return reinterpret_cast<const sockaddr *>(&storage); }
};

} // namespace

UdpSocket::UdpSocket(bool isIPv6)
	: socket_(::socket(isIPv6 ? AF_INET6 : AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)), isIPv6_(isIPv6)
{
}

UdpSocket::~UdpSocket()
{
	close();
}

bool UdpSocket::setBroadcast(bool allowed)
{
	int value = allowed;
	return setsockopt(socket_, SOL_SOCKET, SO_BROADCAST, &value, sizeof value) == 0;
}

bool UdpSocket::sendTo(std::string_view data, const std::string &address, int port)
{
	Address to(address, port, isIPv6_);
	return to.size &&
		   ::sendto(socket_, data.data(), data.size(), MSG_NOSIGNAL, to.get(), to.size) == static_cast<ssize_t>(data.size());
}

bool UdpSocket::connect(const std::string &address, int port)
{
	Address to(address, port, isIPv6_);
	return to.size && ::connect(socket_, to.get(), to.size) == 0;
}

std::string UdpSocket::address() const
{
	sockaddr_storage own{};
	socklen_t size = sizeof own;
	char text[INET6_ADDRSTRLEN] = "";
	if (getsockname(socket_, reinterpret_cast<sockaddr *>(&own), &size) != 0)
		return {};
	const void *bytes = isIPv6_ ? static_cast<const void *>(&reinterpret_cast<sockaddr_in6 &>(own).sin6_addr)
								: &reinterpret_cast<sockaddr_in &>(own).sin_addr;
	inet_ntop(own.ss_family, bytes, text, sizeof text);
	std::string found = text;
	// A socket that isn't bound reports the wildcard address, which is no answer to the question.
	return found == "0.0.0.0" || found == "::" ? "" : found;
}

void UdpSocket::close()
{
	if (socket_ >= 0)
		::close(socket_);
	// Makes a second close(), such as the destructor's, do nothing.
	socket_ = -1;
}

} // namespace engine
