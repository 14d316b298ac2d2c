/*
 * Carries bytes between a TCP client and the parent, driven by poll(), which both advances a
 * connection attempt and reads from an open link. The director calls it if there is one, and the
 * Connect child calls it on each update until the outcome is known. Closing clears the host, and
 * without a host poll() does nothing.
 */
#include "app/game/gameFlow/GameSocket.h"

#include "engine/node/Director.h"

namespace game {

namespace {

constexpr double connectTimeout = 10; // seconds

}

// Waits until the socket is connected or can't be.
class GameSocket::Connect : public vandoContext {
public:
	STEPS(Connect, s1, update)
	Connect(Ref<GameSocket> socket, std::string host, int port) : socket_(std::move(socket)), host_(std::move(host)), port_(port)
	{
	}

private:
	void s1()
	{
		// Must come first, since it clears host_.
		socket_->initSocket();
		socket_->host_ = host_;
		socket_->port_ = port_;
		socket_->poll();
	}
	void update(double seconds)
	{
		passed_ += seconds;
		socket_->poll();
		bool isConnected = socket_->socket.isConnected();
		// disconnect() clears host_, so the comparison also ends an attempt that was closed
		// elsewhere.
		bool hasFailed =
			socket_->socket.tcp_.hasFailed() || passed_ >= connectTimeout || socket_->isStopped() || socket_->host_ != host_;
		if (!isConnected && !hasFailed)
			return;
		if (!isConnected)
			socket_->disconnect();
		output(isConnected ? "TCP_CONNECTED" : "TCP_CONNECT_FAILED");
		stop();
	}

	Ref<GameSocket> socket_;
	std::string host_;
	int port_;
	double passed_ = 0;
};

void GameSocket::s1()
{
	if (hasDirector())
		director().addSource(*this, [this] { poll(); });
}

void GameSocket::final()
{
	disconnect();
}

void GameSocket::initSocket()
{
	disconnect();
	socket.tcp_ = TcpClient();
}

TabOf<std::string> GameSocket::tabConnect(const std::string &host, int port)
{
	return Tab::of<Connect>(Ref<GameSocket>(this), host, port);
}

void GameSocket::send(std::string_view bytes)
{
	socket.tcp_.send(bytes);
}

void GameSocket::disconnect()
{
	socket.tcp_.close();
	socket.isCut_ = false;
	host_.clear();
	connection_++;
}

TcpClient::Traffic GameSocket::poll()
{
	Ref<GameSocket> held = this; // a handler may stop the whole tree
	if (host_.empty() || !socket.tcp_.connect(host_, port_))
		return {};
	auto received = socket.isCut_ ? TcpClient::Received{{}, "closed"} : socket.tcp_.receive();
	// If the TCP_DATA handler disconnects, connection_ goes from 4 to 5, say, and the old link's
	// end isn't reported any more.
	int read = connection_;
	if (!received.data.empty())
		upwardNotify(Value::table({{"name", "TCP_DATA"}, {"data", received.data}}));
	if (!received.status.empty() && read == connection_) { // and not already another one
		// Closed before the parent is told, so that a handler may connect anew without being
		// undone here.
		disconnect();
		upwardNotify(Value::table({{"name", "TCP_CLOSE"}}));
		upwardNotify(Value::table({{"name", "TCP_CLOSED"}}));
	}
	return socket.isConnected() ? socket.tcp_.traffic() : TcpClient::Traffic();
}

} // namespace game
