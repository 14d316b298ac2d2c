/*
 * Plays both ends of local connections in one thread, for the plain client, for the session that
 * reconnects by itself and for a UDP socket. No call may block, since the other end would then
 * never get its turn; so each test repeats its calls until a condition holds. The session gets its
 * time as an argument to poll, which lets the tests pass six seconds at once.
 */
#include "engine/net/Tcp.h"
#include "engine/net/TcpSession.h"
#include "engine/net/UdpSocket.h"
#include "support/until.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Tcp, EightMegabytesReachASlowPeerWhole)
{
	TcpListener listener;
	ASSERT_GT(listener.port(), 0);
	TcpClient client;
	EXPECT_EQ(client.receive().status, "Socket is not connected");
	EXPECT_FALSE(client.send("x"));
	std::optional<TcpClient> server;
	auto accept = [&] {
		if (!server)
			server = listener.accept();
	};
	// Connecting takes several calls: the same call is repeated until it returns true, with the
	// listener asked in between.
	ASSERT_TRUE(test::until([&] { return client.connect("127.0.0.1", listener.port()) && server; }, accept));
	std::string sent(8'000'000, 'x'), got;
	// Changes every 997th byte, so that lost or swapped pieces don't go unnoticed among equal
	// letters.
	for (size_t i = 0; i < sent.size(); i += 997)
		sent[i] = static_cast<char>('a' + i % 26);
	// Taken whole although the peer reads nothing yet; flush sends on what the system had no room
	// for.
	EXPECT_TRUE(client.send(sent));
	EXPECT_LT(server->traffic().received, client.traffic().sent);
	EXPECT_TRUE(test::until([&] { return (got += server->receive().data).size() >= sent.size(); }, [&] { client.flush(); }));
	// EXPECT_EQ would print both strings of eight million bytes on failure.
	EXPECT_TRUE(got == sent);
	EXPECT_EQ(server->traffic().received, client.traffic().sent);
	EXPECT_EQ(server->traffic().peerPort, client.traffic().ownPort);

	server->send("last words");
	server->close();
	std::string words;
	TcpClient::Received received;
	auto isOver = [&] {
		received = client.receive();
		// Data is added before the status is looked at, since one call can bring both the last
		// bytes and the end.
		words += received.data;
		return !received.status.empty();
	};
	EXPECT_TRUE(test::until(isOver, [] {}));
	EXPECT_EQ(words, "last words");
	EXPECT_EQ(received.status, "closed");
}

TEST(Tcp, RefusedAndUnknownHostsAreToldApartFromSlowOnes)
{
	// The listener is gone at the end of this line, which leaves a port where nobody listens.
	int closed = TcpListener().port();
	TcpClient client;
	auto fails = [&](const char *host, int port) {
		return test::until([&] { return client.hasFailed(); }, [&] { EXPECT_FALSE(client.connect(host, port)); });
	};
	EXPECT_TRUE(fails("localhost", closed)); // a name: looked up on the way
	client.close();
	TcpListener listener; // on 127.0.0.1 alone: the former host's address would reach it
	EXPECT_TRUE(fails("127.0.0.2", listener.port()));
	LookUp six("::1");
	// An address written as numbers needs no look-up, so it is ready at once.
	ASSERT_TRUE(six.ready());
	EXPECT_EQ(six.addresses().at(0).family, "inet6");
}

TEST(Tcp, ASessionComesBackAfterItsDelay)
{
	auto listener = std::make_unique<TcpListener>();
	int port = listener->port();
	TcpSession session({.name = "console", .interval = 0, .reconnectDelay = 6, .connectTimeout = 15});
	std::string heard;
	auto hears = [&](const char *what) { return [&heard, what] { heard += what; }; };
	session.onConnected = hears("connected ");
	session.onConnectFailure = hears("failure ");
	session.onClose = hears("close ");
	session.onClosed = hears("closed ");
	session.onData = [&](std::string_view data) { heard.append(data).append(" "); };
	std::optional<TcpClient> server;
	// Waits until exactly these events were heard and, while there is a listener, the server's end
	// is accepted too. Then forgets them for the next step.
	auto comes = [&](const std::string &what) { // without any time for the session
		auto look = [&] {
			session.poll(0);
			if (!server && listener)
				server = listener->accept();
		};
		bool came = test::until([&] { return heard == what && (server || !listener); }, look);
		EXPECT_TRUE(came) << heard;
		heard.clear();
		return came;
	};
	// 5.5 seconds are less than the delay of 6, so nothing may happen; the other 0.5 complete it
	// and start the next attempt.
	auto waits = [&] { // from the loss on
		session.poll(5.5);
		EXPECT_EQ(heard, "");
		session.poll(0.5);
	};
	session.connect("127.0.0.1", port);
	ASSERT_TRUE(comes("connected "));
	server->send("hello");
	server->close();
	ASSERT_TRUE(comes("hello close closed "));
	// Makes room for the next connection, as look accepts one just when server is empty.
	server.reset();
	waits();
	ASSERT_TRUE(comes("connected "));
	// With nobody listening, the next attempt has to fail.
	listener.reset();
	server->close();
	ASSERT_TRUE(comes("close closed "));
	waits();
	ASSERT_TRUE(comes("failure "));
	session.removeAllListeners();
	// The delay runs out again after the failure, but the removed listeners must stay silent.
	waits();
	EXPECT_EQ(heard, "");
}

TEST(UdpSocket, FindsOurOwnAddressWithoutSending)
{
	UdpSocket socket;
	ASSERT_TRUE(socket);
	EXPECT_EQ(socket.address(), "");
	// Connecting a UDP socket just picks the route and with it the own address. No packet leaves,
	// so nobody has to listen on that port.
	EXPECT_TRUE(socket.connect("127.0.0.1", 9));
	EXPECT_EQ(socket.address(), "127.0.0.1");
	EXPECT_TRUE(UdpSocket().setBroadcast(true));
	EXPECT_FALSE(socket.sendTo("x", "not an address", 9));
}
