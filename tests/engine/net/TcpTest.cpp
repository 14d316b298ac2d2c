#include "engine/net/Tcp.h"

#include <gtest/gtest.h>

#include <thread>

using namespace engine;

TEST(Tcp, TenMegabytesReachASlowPeerWhole)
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
	std::string sent(10'000'000, 'x'), got;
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
	LookUp six("::1");
	ASSERT_TRUE(six.ready());
	EXPECT_EQ(six.addresses().at(0).family, "inet6");
}
