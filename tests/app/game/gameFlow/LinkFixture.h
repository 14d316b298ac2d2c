#pragma once

#include "app/common/tabMachine/MachineFixture.h"
#include "app/game/gameFlow/GameServer.h"
#include "server/Server.h"
#include "support/TempFolder.h"

namespace game {

// The request layer on a machine of its own, and a real server on the test's clock.
struct LinkTest : MachineTest {
	~LinkTest() override { machine.stop(); }

	std::string settled()
	{
		settle();
		return taken();
	}
	// Runs the frames of so many seconds; the server sees the same time.
	std::string passed(double seconds)
	{
		settle();
		for (int i = 0; i < std::lround(seconds / 0.125); i++) {
			now += 0.125;
			scheduler->step(0.125);
			settle();
		}
		return taken();
	}
	void settle()
	{
		server::settle([this] { return layer->gameSocket->poll(); }, *server);
	}
	GameServer::Callback writesAnswer(const std::string &name)
	{
		return [this, name](const Value &content, int code) { write(name + " " + content.dump() + " " + std::to_string(code)); };
	}

	test::TempFolder folder;
	double now = 1'800'000'000;
	std::unique_ptr<server::Server> server =
		std::make_unique<server::Server>(server::Server::Options{.clock = [this] { return now; }, .kingdom = "mira"});
	Ref<GameServer> layer;
};

} // namespace game
