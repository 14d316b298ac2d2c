#pragma once

#include "engine/net/Wire.h"
#include "server/Server.h"

#include <gtest/gtest.h>

namespace test {

// Another person on the server of a test, without screens: he asks, and hears what the server tells him.
//
//	OtherPlayer lena(server(), "lena"); // logs in; her account is server().player("lena")
//	EXPECT_EQ(lena.ask("playeInfoGet", Value::table({{"uid", 1000003}})).content["playeInfo"]["nickname"], "Mira");
//	wait(1); tap("btnGive");            // the test's own client does something
//	EXPECT_TRUE(lena.heard("friendGift"));
class OtherPlayer {
public:
	using Incoming = engine::WireHost::Incoming;
	OtherPlayer(server::Server &at, const std::string &account) : at_(at)
	{
		EXPECT_EQ(ask("loginauth", engine::Value::table({{"account", account}, {"sdkToken", at.token()}})).userData.toInt(), 0);
		ask("heartbeat");
		heard_.clear();
	}

	Incoming ask(std::string_view name, const engine::Value &arguments = {}) // its answer; a refusal's code stands in userData
	{
		listen(); // connects
		tcp_.send(engine::Framer::frame(host_.message(name, arguments, ++session_)));
		listen();
		return answer_;
	}
	// The newest push of that name since the last call, which forgets what came before it.
	std::optional<engine::Value> heard(std::string_view push)
	{
		listen();
		std::optional<engine::Value> content;
		for (auto &one : std::exchange(heard_, {}))
			if (one.name == push)
				content = one.content;
		return content;
	}

private:
	void listen()
	{
		server::settle([this] { return poll(); }, at_);
	}
	engine::TcpClient::Traffic poll()
	{
		if (!tcp_.connect("127.0.0.1", at_.port()))
			return {};
		auto received = tcp_.receive();
		framer_.add(received.data);
		for (std::string package; framer_.next(package);) {
			Incoming came = host_.read(package);
			(came.isResponse ? answer_ : heard_.emplace_back()) = came;
		}
		return tcp_.traffic();
	}

	server::Server &at_;
	engine::TcpClient tcp_;
	engine::Framer framer_;
	engine::WireHost host_{engine::Schema::ofFolder("protocol"), engine::WireHost::Side::client};
	std::vector<Incoming> heard_;
	Incoming answer_;
	int64_t session_ = 0;
};

} // namespace test
