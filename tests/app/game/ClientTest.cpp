/*
 * Plays the whole client against the test server, reaching widgets by name as a player would, and
 * looks at what outlives an end. A test logs in, acts, calls end() and start(), and the next login
 * shows what was kept, such as a purchase. Others end the client at awkward moments: while a lost
 * link is mended, or with widgets still held down. The last test stays on the login screen and
 * follows names from the keyboard to the player they lead to.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/net/JobSystem.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "support/Fingers.h"
#include "support/Game.h"

namespace {

struct ClientTest : test::Game {};

} // namespace

TEST_F(ClientTest, FromTheFirstScreenToABoughtSeatAndAgainAfterARestart)
{
	// The second run starts from what the first one left: 5,000 - 100 = 4,900, then 4,900 - 200 =
	// 4,700. A seat or a payment lost at the restart would show in the price or in the crystals.
	for (int run = 0; run < 2; run++) {
		logIn();
		std::string price = run == 0 ? "100" : "200"; // the third seat, then the fourth
		EXPECT_EQ(text("resCRYSTAL"), run == 0 ? "5,000" : "4,900");
		tap("btnAcademy");
		wait(1);
		if (run == 0)
			tapBeside(); // today's presents
		tap("btnSeats");
		wait(0.5);
		EXPECT_EQ(text("AcademyExpansionView/labConsumeNum"), price);
		tap("AcademyExpansionView/btnConfirm");
		wait(0.5);
		EXPECT_FALSE(isShown("AcademyExpansionView"));
		EXPECT_EQ(text("resCRYSTAL"), run == 0 ? "4,900" : "4,700");
		end();
		start();
	}
}

TEST_F(ClientTest, TheMainSceneIsBuiltAgain)
{
	wait(1);
	// The login afterwards is the check: it has to get through on the scene that was built again.
	game::gApp->returnToMainScene4Dev();
	wait(1);
	logIn();
}

TEST_F(ClientTest, ARestartEndsEverythingButFilesAndSettings)
{
	wait(1);
	std::string first = text("nodeStart");
	EXPECT_NE(first, "");
	// Counted on the login screen before any run, and compared for equality after each restart, so
	// even one object left over by a run fails, with the number of the run.
	int64_t objects = engine::Object::living();
	engine::localSettings().setItem("Game:Cheat:cheatLabel-bool", true);
	for (int run = 1; run <= 10; run++) {
		// Runs 3, 6 and 9 restart out of a logged-in game, the others from the first screen.
		if (run % 3 == 0)
			logIn();
		engine::jobs().launchReloadPex();
		wait(1);
		EXPECT_FALSE(isShown("MainCityView"));
		EXPECT_EQ(text("nodeStart"), first);
		EXPECT_EQ(engine::Object::living(), objects) << run;
	}
	EXPECT_TRUE(engine::localSettings().getItem("Game:Cheat:cheatLabel-bool").toBool());
	logIn();
}

TEST_F(ClientTest, EndsWhileALostLinkIsMended)
{
	logIn();
	server().add({.late = 60, .times = 0});
	server().dropAfter(0);
	wait(1);
	// An assertion, since ending without the loading screen on show would no longer be an end in
	// the middle of mending.
	ASSERT_TRUE(isShown("CommonLoading"));
	end();
	start();
}

TEST_F(ClientTest, EndsWithAFingerOnAllThatCanBeHeld)
{
	for (const char *screen : {"MainCityView", "MultipleTaskView", "HeroListView"}) {
		logIn();
		if (screen != std::string("MainCityView"))
			game::gUIMgr->show(screen);
		wait(1);
		test::holdAll();
		wait(0.5); // until some of them are long presses
		end();
		start();
	}
}

TEST_F(ClientTest, TheLoginScreenFollowsTheLanguageAndTakesANameByEnter)
{
	ASSERT_TRUE(waitFor("btnStart"));
	// A copy is changed, so the table that the config holds keeps its own texts.
	engine::Value texts = game::gConfig->getClientTable("local_en").clone();
	texts.set(611111, "Hinein"); // texts that the layout names
	texts.set(611110, "Name");
	game::gTexts->setOriginalData(texts);
	// Sent after the new texts are set, since widgets that already stand have to fetch them again.
	game::send("MESSAGE_LOCALIZATION_CHANGED");
	EXPECT_EQ(static_cast<engine::Button &>(*actor().find("btnStart")).getTitleText(), "Hinein");
	EXPECT_EQ(static_cast<engine::EditBox &>(*actor().find("editAccount")).getHint()->getString(), "Name");

	auto enter = [this](const char *name) {
		auto field = actor().find("editAccount");
		// A name is typed over another text, so that finding exactly "lena" in the settings shows
		// it was replaced and not added to.
		static_cast<engine::EditBox &>(*field).setString(*name ? "whoever played here before" : ""); // fills the field
		static_cast<engine::EditBox &>(*field).openKeyboard();
		engine::director().touches().key({.text = name});
		engine::director().touches().key({.code = engine::KeyEvent::enter});
		wait(0.5);
	};
	enter("");
	EXPECT_TRUE(isShown("btnStart")) << "nobody is called nothing";
	server().player("lena");
	enter("lena");
	ASSERT_TRUE(waitFor("MainCityView", 90));
	EXPECT_EQ(engine::localSettings().getItem("System:LoginView:UserName-string"), "lena");

	int64_t lena = server().player("lena")->uid();
	auto uid = [] { return game::ctrl<game::PlayerBaseCtr>().getPlayerID(); };
	// "Lena " leads to lena without a question, as blanks and capitals don't count. "Lea" is
	// unknown and brings up the box: cancelling stays here, and "LENA" then gets in as lena, while
	// confirming ends with another uid.
	for (auto [typed, answer] : {std::pair("Lena ", ""), {"Lea", "btnCancel"}, {"Lea", "btnDefine"}}) {
		game::gGameFlowContext->call("reLogin", game::gGameFlowContext->tabReLogin());
		ASSERT_TRUE(waitFor("btnStart"));
		enter(typed);
		EXPECT_EQ(isShown("CommonSysMsgBox"), *answer != 0) << "nobody has that name yet";
		if (*answer)
			tap(std::string("CommonSysMsgBox/") + answer);
		wait(1);
		if (answer == std::string("btnCancel")) {
			EXPECT_TRUE(isShown("btnStart"));
			EXPECT_EQ(engine::localSettings().getItem("System:LoginView:UserName-string"), "Lena") << "offered again";
			enter("LENA");
		}
		ASSERT_TRUE(waitFor("MainCityView", 90));
		EXPECT_EQ(uid() == std::to_string(lena), answer != std::string("btnDefine")) << typed;
	}
}
