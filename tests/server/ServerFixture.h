#pragma once

#include "engine/net/Wire.h"
#include "server/Server.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

namespace test {

using namespace engine;
using server::Server;

// A bare client that keeps what it hears, and a server with a clock of the test's own.
struct ServerTest : testing::Test {
	struct Client {
		explicit Client(Server &to) : at(to) {}
		TcpClient::Traffic poll()
		{
			if (!tcp.connect("127.0.0.1", at.port()))
				return {};
			auto received = tcp.receive();
			framer.add(received.data);
			for (std::string package; framer.next(package);)
				heard.push_back(host.read(package));
			if (!received.status.empty()) {
				isCut = true;
				tcp.close();
				return {};
			}
			return tcp.traffic();
		}
		int64_t send(std::string_view name, const Value &arguments = {})
		{
			tcp.send(Framer::frame(host.message(name, arguments, ++session)));
			return session;
		}
		// What came since the last call; answers as "<name>", pushes as "push <name>".
		std::vector<std::string> names()
		{
			server::settle([&] { return isCut ? TcpClient::Traffic() : poll(); }, at);
			std::vector<std::string> names;
			for (auto &one : heard) {
				EXPECT_EQ(one.error, "");
				names.push_back(one.isResponse ? one.name : "push " + one.name);
			}
			last = heard.empty() ? WireHost::Incoming() : heard.back();
			all = std::exchange(heard, {});
			return names;
		}
		WireHost::Incoming ask(std::string_view name, const Value &arguments = {})
		{
			send(name, arguments);
			names();
			return last;
		}
		Server &at;
		TcpClient tcp;
		Framer framer;
		WireHost host{Schema::ofFolder("protocol"), WireHost::Side::client};
		std::vector<WireHost::Incoming> heard, all;
		WireHost::Incoming last;
		int64_t session = 0;
		bool isCut = false;
	};

	Value account(const char *name) { return Value::table({{"account", name}, {"sdkToken", "secret"}}); }
	void enterKingdom(Client &client, const char *name = "mira") // logs in, and hears all that a client begins with
	{
		client.names();
		client.ask("loginauth", account(name));
		client.send("loadData");
		client.names();
	}
	std::unique_ptr<Server> start(const char *kingdom = "mira")
	{
		return std::make_unique<Server>(Server::Options{.clock = [this] { return now; }, .kingdom = kingdom, .token = "secret"});
	}

	test::TempFolder folder;
	double now = 1'800'000'000;
};

} // namespace test
