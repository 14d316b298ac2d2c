/*
 * Keeps one TCP connection going as a looping step table: wait for a connect message, try to
 * connect, stay connected, and start over after a failure or a loss. connect and disconnect only
 * send messages into the loop, and the state tabs are proxies of its steps s2, s4 and s6. They go
 * through _main, so s1 has to run first. Received bytes gather in one buffer that the readers
 * share, each cutting segments from its front, and a counter tells a reader whether anything has
 * come since it last looked.
 */
#include "app/common/tabMachine/tabSocket.h"

#include "app/common/tabMachine/g_t.h"

#include <stdexcept>

namespace game {

namespace {
constexpr const char *connectName = "tabSocket.connect", *disconnectName = "tabSocket.disconnect";
}

void tabSocket::s1()
{
	// kept before its steps run, since they may be asked for it
	call("main", tabMain());
	_main = getSub("main");
}

Tab tabSocket::tabMain()
{
	return Tab{
		{"s1",
		 [this](Context &c) {
			 _state = STATE::DISCONNECTED;
			 c.call("s2",
					Tab{{"s1", [](Context &waiting) { waiting._nick("tabWaitConnectEvent"); }},
						{"s1_event",
						 [](Context &waiting, Value message) {
							 if (message["name"].text() != connectName)
								 return false;
							 // The outputs must be set before stop, which copies them into the ip,
							 // port and timeout that s3 reads.
							 waiting.output(message["ip"], message["port"], message["timeout"]);
							 waiting.stop();
							 return true;
						 }}},
					{"ip", "port", "timeout"});
		 }},
		{"s3",
		 [this](Context &c) {
			 _state = STATE::CONNECTING;
			 c.call("s4", tabConnectting(c.v["ip"].toText(), c.v["port"].toInt(), c.v["timeout"].toReal()), {"isSuccess", "err"});
		 }},
		{"s5",
		 [this](Context &c) {
			 if (!c.v["isSuccess"]) {
				 c.start("s1");
				 return;
			 }
			 _state = STATE::CONNECTED;
			 c.call("s6", tabConnectted());
		 }},
		{"s7", [](Context &c) { c.start("s1"); }},
	};
}

static void end(Context &c, bool isSuccess, const char *reason = nullptr)
{
	c.output(isSuccess, reason ? Value(reason) : Value());
	c.stop();
}

Tab tabSocket::tabConnectting(const std::string &ip, int port, double timeout)
{
	auto attempt = [=, this](Context &c) {
		if (tcp_->connect(ip, port))
			end(c, true);
		// A success stops the step inside end, and the steps that follow start before it returns,
		// so tcp_ is looked at again here.
		return tcp_ && tcp_->isConnected();
	};
	return Tab{{"s1",
				[=, this](Context &c) {
					c._nick("tabConnectting");
					buffer_.clear();
					tcp_.emplace(_isUsingIpV6);
					attempt(c);
				}},
			   {"s1_update",
				[=](Context &c, double seconds) {
					double elapsed = c.v["elapsed"].toReal() + seconds;
					c.v.set("elapsed", elapsed);
					// Trying comes before the clock, so a connection made in the last frame still
					// counts. With a timeout of 3 and updates of 0.5 seconds, the sixth one gives
					// up.
					if (!attempt(c) && elapsed >= timeout)
						end(c, false, "tabSocket.connectting.timeout");
				}},
			   {"event",
				[](Context &c, Value message) {
					if (message["name"].text() == disconnectName)
						end(c, false, disconnectName);
				}},
			   {"final", [this] {
					// A connected client is left in tcp_ for tabConnectted; any other is dropped,
					// also when the attempt is stopped from outside.
					if (tcp_ && !tcp_->isConnected())
						tcp_.reset();
				}}};
}

Tab tabSocket::tabConnectted()
{
	return Tab{{"s1", [](Context &c) { c._nick("tabConnectted"); }},
			   {"s1_update",
				[this](Context &c) {
					auto received = tcp_->receive();
					// Data is taken before the status is looked at, so bytes that come together
					// with the close still reach the buffer.
					if (!received.data.empty()) {
						buffer_ += received.data;
						received_++;
					}
					if (!received.status.empty())
						end(c, false, "closed");
				}},
			   {"event",
				[](Context &c, Value message) {
					if (message["name"].text() == disconnectName)
						end(c, false, disconnectName);
				}},
			   {"final", [this] {
					tcp_->shutdown();
					tcp_.reset();
				}}};
}

Tab tabSocket::tabState(STATE state)
{
	return _main->tabProxy(state == STATE::CONNECTING ? "s4" : state == STATE::CONNECTED ? "s6" : "s2");
}

Tab tabSocket::connect(std::string ip, int port, double timeout)
{
	_main->notify(Value::table({{"name", connectName}, {"ip", ip}, {"port", port}, {"timeout", timeout}}));
	return tabState(STATE::CONNECTING);
}

void tabSocket::disconnect()
{
	_main->notify(Value::table({{"name", disconnectName}}));
}

Tab tabSocket::tabInState(STATE state)
{
	return Tab{{"s1", [this, state](Context &c) {
					c._nickName = "tabSocket#tabInState->" + std::to_string(static_cast<int>(state));
					// In another state no child is called and the tab ends at once; a proxy made
					// then would wait for the state to come.
					if (_state == state)
						c.call("s2", tabState(state));
				}}};
}

namespace {

class AddressWait : public vandoContext {
public:
	explicit AddressWait(const std::string &host) : lookUp_(host) {}
	GAME_STEP_TABLE(AddressWait, nullptr, s1, s1_update)

private:
	void s1() {}
	void s1_update()
	{
		if (!lookUp_.ready())
			return;
		for (auto &found : lookUp_.addresses())
			if (found.family == "inet6") {
				output(found.address);
				break;
			}
		stop();
	}
	LookUp lookUp_;
};

} // namespace

TabOf<std::string> tabSocket::getIpV6Address(const std::string &ip)
{
	return Tab::of<AddressWait>(ip);
}

void tabSocket::send(std::string_view data)
{
	if (_state != STATE::CONNECTED || !tcp_ || !tcp_->send(data))
		throw std::runtime_error("socket is not connected");
}

std::optional<std::string> tabSocket::decode(const FunDecode &funDecode)
{
	if (buffer_.empty())
		return {};
	Decoded decoded = funDecode(buffer_);
	// The rest replaces the buffer even when no segment was cut, so the decoder must then give
	// back the whole stream. From "ab;cd", one that cuts at ";" leaves "cd".
	buffer_ = std::move(decoded.rest);
	return decoded.segment;
}

// Whether more has come since this reader looked last.
bool tabSocket::hasNew(Context &reader) const
{
	// The mark lives in the reader's own variables, so readers don't disturb each other, and an
	// unfinished segment isn't decoded again until more bytes come.
	Value received = received_;
	if (reader.v["received"] == received)
		return false;
	reader.v.set("received", received);
	return true;
}

TabOf<std::string> tabSocket::tabReadOneSegment(FunDecode funDecode, double updateInterval)
{
	auto read = [self = Ref<tabSocket>(this), funDecode = std::move(funDecode)](Context &c) {
		if (!self->hasNew(c))
			return;
		if (auto segment = self->decode(funDecode)) {
			c.output(*segment);
			c.stop();
		}
	};
	auto begin = [read](Context &c) mutable {
		c._nick("tabSocket#tabReadOneSegment");
		read(c);
	};
	return Tab{{"s1", begin}, {"s1_update", read}, {"s1_updateInterval", updateInterval}};
}

Tab tabSocket::tabPullSegments(FunDecode funDecode, std::function<void(const std::string &)> segmentHandler,
							   double updateInterval)
{
	auto pull = [self = Ref<tabSocket>(this), funDecode = std::move(funDecode), segmentHandler](Context &c) {
		if (!self->hasNew(c))
			return;
		// One piece may hold several segments, so they are handed on until none is whole. The
		// handler may stop the reader, and what is left then stays in the buffer.
		while (!c.isStopped())
			if (auto segment = self->decode(funDecode))
				segmentHandler(*segment);
			else
				return;
	};
	auto begin = [pull](Context &c) mutable {
		c._nick("tabSocket#tabPullSegments");
		pull(c);
	};
	return Tab{{"s1", begin}, {"s1_update", pull}, {"s1_updateInterval", updateInterval}};
}

} // namespace game
