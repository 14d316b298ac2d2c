/*
 * Builds a client over a temporary folder for each test, and checks afterwards that no engine
 * object has outlived it.
 */
#pragma once

#include "app/common/ui/UIMgr.h"
#include "app/game/Client.h"
#include "app/play/Actor.h"
#include "engine/base/Log.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

namespace test {

// The client without login and server, for tests of single screens and widgets, played by touches.
struct Screens : testing::Test {
	Screens()
	{
		engine::setLogSink([](auto) {});
		client = std::make_unique<game::Client>(game::Client::Options{.writable = folder.path, .startsGame = false});
	}
	~Screens() override
	{
		// Comes before the count, which would otherwise include objects the client still holds;
		// the folder, a member, still exists here.
		client.reset();
		EXPECT_EQ(engine::Object::living(), 0);
		engine::setLogSink({});
	}

	game::Actor actor() { return game::Actor(*client); }
	void wait(double seconds) { actor().wait(seconds); }
	// A missing node fails the test without stopping it; the tap at a point checks nothing.
	void tap(std::string_view node) { EXPECT_TRUE(actor().tap(node)) << node << " is not on screen"; }
	void tap(engine::Point world) { actor().tap(world); }
	std::string text(std::string_view node) { return actor().text(node); }
	bool isShown(std::string_view node) { return bool(actor().find(node)); }

	TempFolder folder;
	std::unique_ptr<game::Client> client;
};

} // namespace test
