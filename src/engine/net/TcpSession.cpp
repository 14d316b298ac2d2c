/*
 * Drives one TcpClient from poll(), passes its data and changes of state to the listeners, and
 * tries again after a delay when a connection fails or ends. An empty host_ keeps poll() idle.
 */
#include "engine/net/TcpSession.h"

namespace engine {

namespace {

void tell(std::function<void()> listener) // a copy: it may remove itself
{
	if (listener)
		listener();
}

} // namespace

void TcpSession::removeAllListeners()
{
	onConnected = onConnectFailure = onClose = onClosed = nullptr;
	onData = nullptr;
}

void TcpSession::connect(const std::string &host, int port)
{
	close();
	host_ = host;
	port_ = port;
}

void TcpSession::close()
{
	tcp_ = TcpClient();
	host_.clear();
	waits_ = connecting_ = 0;
}

void TcpSession::lose(const std::function<void()> &first, const std::function<void()> &then)
{
	// All state is settled before anyone is told, so a listener may call connect() or close()
	// itself.
	tcp_ = TcpClient();
	connecting_ = 0;
	waits_ = options_.reconnectDelay;
	if (waits_ <= 0)
		host_.clear();
	auto last = then;
	tell(first);
	tell(last);
}

void TcpSession::poll(double seconds)
{
	sinceLook_ += seconds;
	if (host_.empty() || sinceLook_ < options_.interval)
		return;
	double passed = std::exchange(sinceLook_, 0);
	if ((waits_ -= passed) > 0)
		return;
	if (!tcp_.isConnected()) {
		connecting_ += passed;
		if (tcp_.connect(host_, port_))
			tell(onConnected);
		else if (tcp_.hasFailed() || connecting_ >= options_.connectTimeout)
			lose(onConnectFailure, nullptr);
		return;
	}
	auto received = tcp_.receive();
	if (auto listener = onData; listener && !received.data.empty())
		listener(received.data);
	// Asked again because onData may have closed the session, and then there is nothing to lose.
	if (!received.status.empty() && tcp_.isConnected())
		lose(onClose, onClosed);
}

} // namespace engine
