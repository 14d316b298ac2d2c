/*
 * Checks that a controller built on OneAtATime sends one request however often it is asked, and
 * tells its caller once. Asker notes each outcome as text, and the tests compare that text after
 * answers that are late, refused, cut off or lost.
 */
#include "app/game/gameFlow/ctrl/OneAtATime.h"

#include "app/game/developer/panel/entrance.h"
#include "support/Game.h"

using namespace game;

namespace {

struct Asker : OneAtATime<CtrlBase> {
	void ask()
	{
		// The asking must be over before the caller is told, or the note says so.
		auto tell = [this](const std::string &what) { told += what + (isAsking() ? " and asks on, " : ", "); };
		requestAlone(
			"academyBuyPos", Value::table({{"posNum", 1}}), [tell](const Value &) { tell("done"); },
			[tell](int code) { tell(std::to_string(code)); });
	}
	std::string told;
};

} // namespace

struct OneAtATimeTest : test::Game {
	std::string toldWhoTapsOn()
	{
		Ref<Asker> asker(new Asker);
		// Taps fifty times a second for at most 30 seconds; the second after it would catch an
		// outcome told twice.
		for (int i = 0; i < 1500 && asker->told.empty(); i++) {
			asker->ask();
			wait(0.02);
		}
		wait(1);
		return asker->told;
	}
};

TEST_F(OneAtATimeTest, HoweverOftenSomebodyTapsHeIsToldOnce)
{
	logIn();
	const struct {
		const char *told;
		server::Server::Fault fault;
	} cases[] = {{"done, ", {.request = "academyBuyPos", .late = 1}},
				 {"4, ", {.request = "academyBuyPos", .late = 1, .error = "NOT_ENOUGH"}},
				 {"done, ", {.request = "academyBuyPos", .isCut = true}}}; // and the link heals
	for (auto &[told, fault] : cases) {
		server().add(fault);
		EXPECT_EQ(toldWhoTapsOn(), told);
	}
}

TEST_F(OneAtATimeTest, WhoLogsInAnewAsksAnew)
{
	logIn();
	Ref<Asker> asker(new Asker);
	server().add({.request = "academyBuyPos", .isLost = true});
	asker->ask();
	developer::logInAgain();
	wait(1);
	// The new login fails the open request; were it still held as open, the next ask() would be
	// swallowed.
	EXPECT_EQ(asker->told, "-999, ");
	logIn();
	asker->ask();
	wait(1);
	EXPECT_EQ(asker->told, "-999, done, ");
}
