#include "app/play/Samples.h"
#include "server/Commands.h"
#include "support/Game.h"

using namespace game;

struct EveryScreenTest : test::Game {};

// A screen that a feature adds is tried here from its first day, with its samples in res/samples/screens.
TEST_F(EveryScreenTest, OpensAndClosesWithAllItsParts)
{
	logIn();
	size_t heard = lines().size();
	for (auto &sample : Sample::all()) {
		if (sample.screen.starts_with("Probe")) // of the tests themselves
			continue;
		for (const Value &line : sample.arguments["server"].items()) // what it needs of the world
			server::obey(server(), line.toText());
		if (sample.arguments["server"])
			wait(0.5);
		auto view = sample.open();
		EXPECT_TRUE(view) << sample.name;
		wait(0.3);
		if (view)
			gUIMgr->close(view, true);
		wait(0.1);
		for (; heard < lines().size(); heard++)
			EXPECT_EQ(lines()[heard].find("has no child"), std::string::npos) << sample.name << ": " << lines()[heard];
	}
}
