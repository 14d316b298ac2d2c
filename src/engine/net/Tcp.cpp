/*
 * Wraps non-blocking sockets so that a caller can poll them each frame. A client's connect() goes
 * one step further with each call: look up the host, start the connection, see how it came out.
 * After that send() and receive() both push waiting bytes out through flush(). Only the look-up of
 * a name uses another thread, which shares nothing but a State with its LookUp. A client from a
 * listener's accept() is connected from the start and skips those steps.
 */
#include "engine/net/Tcp.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>
#include <utility>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr size_t mostAtOnce = 4 * 1024 * 1024; // a fast sender must not hold the frame

// F_SETFL replaces the flags, so the present ones are read first. Close-on-exec keeps a child
// program from holding the connection open, and TCP_NODELAY sends small messages without waiting
// for more.
void prepare(int socket)
{
	int yes = 1;
	fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
	fcntl(socket, F_SETFD, FD_CLOEXEC);
	setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
}

// Takes getsockname or getpeername, which have the same form; gives 0 without a socket or, for the
// peer, without a connection.
int portOf(int socket, int (*ask)(int, sockaddr *, socklen_t *))
{
	sockaddr_storage address{};
	socklen_t size = sizeof address;
	if (socket < 0 || ask(socket, reinterpret_cast<sockaddr *>(&address), &size) != 0)
		return 0;
	return ntohs(address.ss_family == AF_INET6 ? reinterpret_cast<sockaddr_in6 &>(address).sin6_port
											   : reinterpret_cast<sockaddr_in &>(address).sin_port);
}

std::vector<LookUp::Address> resolve(const std::string &host, int flags)
{
	addrinfo wish{}, *found = nullptr;
	// Without a socket type the system would list the same address once for each type.
	wish.ai_socktype = SOCK_STREAM;
	wish.ai_flags = flags;
	std::vector<LookUp::Address> addresses;
	if (getaddrinfo(host.c_str(), nullptr, &wish, &found) != 0)
		return addresses;
	for (auto at = found; at; at = at->ai_next) {
		char text[NI_MAXHOST];
		if (getnameinfo(at->ai_addr, at->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
			addresses.push_back({at->ai_family == AF_INET6 ? "inet6" : "inet", text});
	}
	freeaddrinfo(found);
	return addresses;
}

} // namespace

// The addresses are written before ready is set and read only after it is seen, so they need no
// lock.
struct LookUp::State {
	std::atomic<bool> ready = false;
	std::vector<Address> addresses;
};

LookUp::LookUp(const std::string &host) : state_(std::make_shared<State>())
{
	// An address written in digits needs no name service, so it is ready at once and without a
	// thread.
	state_->addresses = resolve(host, AI_NUMERICHOST);
	state_->ready = !state_->addresses.empty();
	if (state_->ready)
		return;
	// The system's own look-up can't be stopped, so nobody waits for this thread.
	std::thread([state = state_, host] {
		// The thread has its own share of the state and a copy of the host, so the LookUp may be
		// gone by now. An unknown host becomes ready too, with an empty list.
		state->addresses = resolve(host, 0);
		state->ready = true;
	}).detach();
}

bool LookUp::ready() const
{
	return state_->ready;
}

const std::vector<LookUp::Address> &LookUp::addresses() const
{
	static const std::vector<Address> none;
	return ready() ? state_->addresses : none;
}

TcpClient::TcpClient(bool preferIPv6) : preferIPv6_(preferIPv6) {}

TcpClient::~TcpClient()
{
	close();
}

TcpClient::TcpClient(TcpClient &&other) noexcept
{
	*this = std::move(other);
}

TcpClient &TcpClient::operator=(TcpClient &&other) noexcept
{
	// A swap hands the old socket to other, whose destructor closes it; assigning a temporary
	// client thus closes it in the same statement.
	std::swap(socket_, other.socket_);
	std::swap(preferIPv6_, other.preferIPv6_);
	std::swap(isConnected_, other.isConnected_);
	std::swap(hasFailed_, other.hasFailed_);
	std::swap(isEnded_, other.isEnded_);
	std::swap(lookUp_, other.lookUp_);
	std::swap(unsent_, other.unsent_);
	std::swap(gone_, other.gone_);
	std::swap(sent_, other.sent_);
	std::swap(received_, other.received_);
	return *this;
}

// The host counts only in the call that begins the look-up, the port only in the one that starts
// the connection.
bool TcpClient::connect(const std::string &host, int port)
{
	if (isConnected_ || hasFailed_)
		return isConnected_;
	if (socket_ < 0) {
		if (!lookUp_)
			lookUp_.emplace(host);
		if (!lookUp_->ready())
			return false;
		auto &addresses = lookUp_->addresses();
		auto best = std::find_if(addresses.begin(), addresses.end(),
								 [&](auto &address) { return (address.family == "inet6") == preferIPv6_; });
		if (best == addresses.end())
			best = addresses.begin();
		// The order matters: with no addresses best is the end of the list, and the first test
		// keeps it from being used.
		hasFailed_ = addresses.empty() || port <= 0 || port > 65535 || !start(*best, port);
		return isConnected_;
	}
	// SO_ERROR is 0 both when connected and while still under way. Only getpeername tells them
	// apart, as it fails until there is a peer.
	sockaddr_storage peer{};
	socklen_t size = sizeof peer;
	int problem = 0;
	socklen_t problemSize = sizeof problem;
	if (getsockopt(socket_, SOL_SOCKET, SO_ERROR, &problem, &problemSize) != 0 || problem != 0)
		hasFailed_ = true;
	else
		isConnected_ = getpeername(socket_, reinterpret_cast<sockaddr *>(&peer), &size) == 0;
	return isConnected_;
}

bool TcpClient::start(const LookUp::Address &address, int port)
{
	sockaddr_storage target{};
	bool isIPv6 = address.family == "inet6";
	auto &four = reinterpret_cast<sockaddr_in &>(target);
	auto &six = reinterpret_cast<sockaddr_in6 &>(target);
	target.ss_family = isIPv6 ? AF_INET6 : AF_INET;
	(isIPv6 ? six.sin6_port : four.sin_port) = htons(static_cast<uint16_t>(port));
	if (inet_pton(target.ss_family, address.address.c_str(), isIPv6 ? static_cast<void *>(&six.sin6_addr) : &four.sin_addr) != 1)
		return false;
	socket_ = ::socket(target.ss_family, SOCK_STREAM, 0);
	if (socket_ < 0)
		return false;
	prepare(socket_);
	isConnected_ = ::connect(socket_, reinterpret_cast<sockaddr *>(&target), isIPv6 ? sizeof six : sizeof four) == 0;
	// EINPROGRESS is the usual outcome for a non-blocking socket; later calls of connect() see how
	// it ends.
	return isConnected_ || errno == EINPROGRESS;
}

TcpClient::Received TcpClient::receive()
{
	if (!isConnected_)
		return {{}, "Socket is not connected"};
	flush();
	Received received;
	char part[65536];
	// The limit is tested before each read, so the result may pass 4 MiB by less than one part;
	// what is left waits in the socket for the next call.
	while (!isEnded_ && received.data.size() < mostAtOnce) {
		auto count = ::recv(socket_, part, sizeof part, 0);
		if (count > 0) {
			received.data.append(part, static_cast<size_t>(count));
			received_ += static_cast<uint64_t>(count);
		} else if (count == 0 || (errno != EAGAIN && errno != EWOULDBLOCK && errno != EINTR)) {
			// An end and a real error count the same. Later calls then skip reading and answer
			// "closed" with no data.
			isEnded_ = true;
		} else if (errno != EINTR) {
			break;
		}
	}
	if (isEnded_)
		received.status = "closed";
	return received;
}

bool TcpClient::send(std::string_view data)
{
	if (!isConnected_)
		return false;
	unsent_ += data;
	sent_ += data.size();
	flush();
	return true;
}

void TcpClient::flush()
{
	while (isConnected_ && gone_ < unsent_.size()) {
		// MSG_NOSIGNAL makes a broken connection an error here, where SIGPIPE would by default end
		// the process.
		auto count = ::send(socket_, unsent_.data() + gone_, unsent_.size() - gone_, MSG_NOSIGNAL);
		if (count < 0 && errno == EINTR)
			continue;
		if (count < 0 && errno != EAGAIN && errno != EWOULDBLOCK)
			gone_ = unsent_.size(); // the other side has gone: reading tells it
		if (count <= 0)
			break;
		gone_ += static_cast<size_t>(count);
	}
	// With 30 of 100 bytes gone nothing moves; with 50 gone, the other 50 move to the front.
	if (gone_ * 2 >= unsent_.size()) { // moving what is left costs no more than what has gone
		unsent_.erase(0, gone_);
		gone_ = 0;
	}
}

void TcpClient::shutdown()
{
	if (isConnected_)
		::shutdown(socket_, SHUT_WR);
}

void TcpClient::close()
{
	if (socket_ >= 0)
		::close(socket_);
	socket_ = -1;
	// With the failure and the look-up forgotten, connect() can begin anew, also with another
	// host.
	isConnected_ = hasFailed_ = isEnded_ = false;
	lookUp_.reset();
	unsent_.clear();
	gone_ = 0;
	sent_ = received_ = 0;
}

TcpClient::Traffic TcpClient::traffic() const
{
	return {portOf(socket_, getsockname), portOf(socket_, getpeername), sent_, received_};
}

TcpListener::TcpListener(int port)
{
	socket_ = ::socket(AF_INET, SOCK_STREAM, 0);
	int yes = 1;
	setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
	sockaddr_in address{};
	address.sin_family = AF_INET;
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	address.sin_port = htons(static_cast<uint16_t>(port));
	// A failed socket() is noticed only here, as setsockopt on -1 merely returns an error.
	if (socket_ < 0 || bind(socket_, reinterpret_cast<sockaddr *>(&address), sizeof address) != 0 ||
		listen(socket_, SOMAXCONN) != 0) {
		reportTrouble("can't listen on port " + std::to_string(port) + ": " + std::strerror(errno));
		return;
	}
	prepare(socket_);
	// Port 0 lets the system choose, so the real number has to be asked for.
	port_ = portOf(socket_, getsockname);
}

TcpListener::~TcpListener()
{
	if (socket_ >= 0)
		::close(socket_);
}

std::optional<TcpClient> TcpListener::accept()
{
	int socket = ::accept(socket_, nullptr, nullptr);
	if (socket < 0)
		return {};
	// On Linux an accepted socket doesn't inherit O_NONBLOCK from its listener.
	prepare(socket);
	TcpClient client;
	client.socket_ = socket;
	client.isConnected_ = true;
	return client;
}

} // namespace engine
