#include "engine/net/Tcp.h"
#include "engine/net/TcpSession.h"
#include "engine/net/UdpSocket.h"

#include <gtest/gtest.h>

#include <thread>

using namespace engine;

TEST(Tcp, EightMegabytesReachASlowPeerWhole)
{
	TcpListener listener;
	ASSERT_GT(listener.port(), 0);
	TcpClient client;
	EXPECT_EQ(client.receive().status, "Socket is not connected");
	EXPECT_FALSE(client.send("x"));
	std::optional<TcpClient> server;
	while (!client.connect("127.0.0.1", listener.port()) || !server) {
		ASSERT_FALSE(client.hasFailed());
		if (!server)
			server = listener.accept();
	}
	std::string sent(8'000'000, 'x'), got;
	for (size_t i = 0; i < sent.size(); i += 997)
		sent[i] = static_cast<char>('a' + i % 26);
	EXPECT_TRUE(client.send(sent));
	EXPECT_LT(server->traffic().received, client.traffic().sent);
	while (got.size() < sent.size()) {
		got += server->receive().data;
		client.flush();
	}
	EXPECT_TRUE(got == sent);
	EXPECT_EQ(server->traffic().received, client.traffic().sent);
	EXPECT_EQ(server->traffic().peerPort, client.traffic().ownPort);

	server->send("last words");
	server->close();
	std::string words;
	TcpClient::Received received;
	while ((received = client.receive()).status.empty())
		words += received.data;
	EXPECT_EQ(words + received.data, "last words");
	EXPECT_EQ(received.status, "closed");
}

TEST(Tcp, RefusedAndUnknownHostsAreToldApartFromSlowOnes)
{
	int closed = TcpListener().port();
	TcpClient client;
	while (!client.hasFailed())
		ASSERT_FALSE(client.connect("localhost", closed)); // a name: looked up on the way
	client.close();
	TcpListener listener; // on 127.0.0.1 alone: the former host's address would reach it
	while (!client.hasFailed())
		ASSERT_FALSE(client.connect("127.0.0.2", listener.port()));
	LookUp six("::1");
	ASSERT_TRUE(six.ready());
	EXPECT_EQ(six.addresses().at(0).family, "inet6");
}

TEST(Tcp, ASessionComesBackAfterItsDelay)
{
	auto listener = std::make_unique<TcpListener>();
	int port = listener->port();
	TcpSession session({.name = "console", .interval = 0.5, .reconnectDelay = 6, .connectTimeout = 15});
	std::string heard;
	auto hears = [&](const char *what) { return [&heard, what] { heard += what; }; };
	session.onConnected = hears("connected ");
	session.onConnectFailure = hears("failure ");
	session.onClose = hears("close ");
	session.onClosed = hears("closed ");
	session.onData = [&](std::string_view data) { heard.append(data).append(" "); };
	std::optional<TcpClient> server;
	auto pass = [&](double seconds) {
		for (; seconds > 0; seconds -= 0.5) {
			session.poll(0.5);
			if (!server && listener)
				server = listener->accept();
		}
		return std::exchange(heard, {});
	};
	session.connect("127.0.0.1", port);
	EXPECT_EQ(pass(1), "connected ");
	server->send("hello");
	server->close();
	EXPECT_EQ(pass(1), "hello close closed ");
	server.reset();
	EXPECT_EQ(pass(5), "");
	EXPECT_EQ(pass(1), "connected ");
	listener.reset();
	server->close();
	server.reset();
	EXPECT_EQ(pass(7.5), "close closed failure ");
	session.removeAllListeners();
	EXPECT_EQ(pass(20), "");
}

TEST(UdpSocket, FindsOurOwnAddressWithoutSending)
{
	UdpSocket socket;
	ASSERT_TRUE(socket);
	EXPECT_EQ(socket.address(), "");
	EXPECT_TRUE(socket.connect("127.0.0.1", 9));
	EXPECT_EQ(socket.address(), "127.0.0.1");
	EXPECT_TRUE(UdpSocket().setBroadcast(true));
	EXPECT_FALSE(socket.sendTo("x", "not an address", 9));
}
