/*
 * Plays the main city from login on: moving it, entering houses, dots, side buttons, the power
 * number and the return after a new login. Tests act as a finger through the actor, as the server
 * through pushes and prepared answers, or as another part of the game through messages, and then
 * look at the nodes. The fixture changes a shared config row before login, and houses are looked
 * for by dragging, because a building may lie outside the window.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/mainBars/MainBottomView.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Errors.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Node.h"
#include "server/Commands.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using game::Value;

namespace {

struct MainCityTest : test::Game {
	MainCityTest() // whatever the rows say: help with teams opens at level 40
	{
		// row refers to the table's own entry, so the set below reaches whoever reads the table
		// later. It has to happen before the login, and the texts about level 40 in these tests
		// rest on it.
		Value row = game::gConfig->getServerTable("unlock_config")[83]; // shared
		row.set("unlock", Value::list({Value::list({int(game::ConditionTypeEnum::PLAYER_LEVEL), 40})}));
	}
	// A finger moves the city until the building's place can be touched.
	void seek(const std::string &build)
	{
		// Gives up after 20 drags, or at once when the building isn't shown. Both ways end in the
		// failure below, while success returns from inside the loop.
		for (int i = 0; i < 20 && isShown(build); i++) {
			double x = middle(build).x;
			if (x > 100 && x < 540)
				return;
			// The way to the middle of the window, at most 250 for one drag. A building at x = 900
			// would need -580, gets -250, and the finger goes from 445 to 195. As the drag is
			// centred on 320, it stays clear of the window's edges.
			double way = std::clamp(320 - x, -250.0, 250.0);
			actor().drag({320 - way / 2, 700}, {320 + way / 2, 700});
			wait(1);
		}
		ADD_FAILURE() << build << " can't be reached";
	}
	engine::Point middle(const std::string &name)
	{
		auto node = actor().find(name);
		// Half the content size is the centre in the node's own coordinates. Converted to the
		// world's, it can be compared between nodes and used as a place to touch.
		return node->toWorld({node->getContentSize().width / 2, node->getContentSize().height / 2});
	}
	void readSince(int64_t moment) // a hero, in the library, for an hour
	{
		// The hour counts from moment: with 1 it ended long ago and the book is read, with the
		// present time it has just begun and nothing waits.
		Value seat = Value::table({{"posID", 1}, {"heroID", 200100001}, {"startTime", moment}, {"durationTime", 3600}});
		server().push("academyDataAllNtc", Value::table({{"academyLv", 1}, {"posNum", 2}, {"academyData", Value::list({seat})}}));
		wait(0.3);
	}
};

} // namespace

TEST_F(MainCityTest, AFingerMovesItAndTapsGoIn)
{
	logIn();
	EXPECT_NEAR(middle("btnThrone").x, 260, 30); // a little to the left, so that the council can be read
	seek("btnAssist");                           // opens at level 40
	tap("btnAssist");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Opens at kingdom level 40");
	EXPECT_EQ(text("btnAssist/txtOpens"), "Level 40");
	seek("btnLibrary");
	tap("btnLibrary/txtName"); // below it stands the alliance
	wait(0.5);
	EXPECT_TRUE(isShown("AcademyLibraryView"));
	tap("MainTopView/btnBack");
	wait(0.5);
	seek("btnAcademy");
	tap("btnAcademy");
	wait(0.5);
	tapBeside(); // today's presents
	EXPECT_TRUE(isShown("AcademyMainView"));
	tap("MainTopView/btnBack");
	wait(0.5);

	seek("btnAssist"); // at the city's end; there he finds it again
	// Noted after the city has come to rest, so that leaving by one tab and returning by another
	// can be measured against it.
	double place = middle("btnAssist").x;
	tap("tabBattle/btnTab");
	wait(1);
	tap("tabCastle/btnTab");
	wait(1);
	EXPECT_NEAR(middle("btnAssist").x, place, 5);
}

// What was said last stands over houses: a tap there opens the chat alone, and a drag moves the city.
TEST_F(MainCityTest, TheChatsLineLetsNoTapThrough)
{
	logIn();
	// The clock counts seconds and the message wants milliseconds.
	Value said = Value::table({{"timestamp", client->clock() * 1000}, {"content", "Hello"}});
	game::send("MESSAGE_SDK_NEW_IM_MAIN_MESSAGE", {{"messages", Value::list({said})}});
	seek("btnVisit");
	// The house gives x and the chat button y, so the point lies on the chat's line and above the
	// house together.
	engine::Point line{middle("btnVisit").x, middle("btnChat").y};
	actor().drag(line, {line.x - 50, line.y});
	wait(1);
	// Of the 50 dragged, more than 30 must arrive, which leaves room for the distance a touch
	// needs before it counts as a drag.
	EXPECT_LT(middle("btnVisit").x, line.x - 30);
	EXPECT_EQ(game::gUIMgr->getStackTop()->_name, "MainCityView");
	actor().tap(line);
	wait(1);
	EXPECT_EQ(game::gUIMgr->getStackTop()->_name, "ChatView");
}

TEST_F(MainCityTest, BarsAndSidesSlideToTheirPlacesInAWindowThatChangesMeanwhile)
{
	logIn();
	game::gUIMgr->getByName("MainMenuView")->playSideAction(true);
	game::gUIMgr->get<game::MainTopView>()->playShowAction();
	game::gUIMgr->get<game::MainBottomView>()->playShowAction();
	wait(0.1);
	// The window changes 0.1 seconds after the three slides have begun. A slide that kept the end
	// it had worked out for the old width would stop in the wrong place.
	engine::director().setScreen({1024, 768});
	wait(1);
	double width = engine::director().screen().size.width;
	EXPECT_NEAR(middle("nodeRight/buttons").x, width - 50, 0.1);
	EXPECT_NEAR(middle("nodeLeft/buttons").x, 50, 0.1);
	for (const char *bar : {"MainTopView/nodeBar", "MainBottomView/nodeBar"})
		EXPECT_NEAR(middle(bar).x, width / 2, 0.1) << bar;
}

TEST_F(MainCityTest, NewsLoseNoTapOnASideButton)
{
	logIn();
	engine::Point tasks = middle("btnSystem19/btn");
	// The touch is sent in two halves under the same id, so that the button can be replaced while
	// the finger is down. The new button has to take the release as a tap.
	engine::director().touches().touch(1, engine::TouchPhase::began, tasks);
	game::send("MESSAGE_SYSTEM_UNLOCK_SYNC"); // all buttons are made anew
	wait(0.1);
	engine::director().touches().touch(1, engine::TouchPhase::ended, tasks);
	wait(1);
	EXPECT_TRUE(isShown("MultipleTaskView"));
}

TEST_F(MainCityTest, AHouseThatBelongsToNoSystemShowsItsDot)
{
	Value houses = game::gConfig->getClientTable("city_build"); // shared
	// The new house borrows the library's hints, so a finished book must light its dot as well. It
	// enters the table before the login, since the city is built from there.
	houses.set("btnWell",
			   Value::table({{"view", "BagView"},
							 {"name", 100075},
							 {"hints", houses["btnLibrary"]["hints"]},
							 {"mainCity", Value::table({{"at", Value::list({790, 560})}, {"picture", "building_well"}})}}));
	logIn();
	EXPECT_FALSE(actor().find("btnWell/nodeHint"));
	readSince(1);
	EXPECT_TRUE(actor().find("btnWell/nodeHint"));
}

TEST_F(MainCityTest, ItShowsWhatTheServerTells)
{
	logIn();
	EXPECT_EQ(text("txtPlayerName"), "Mira");
	// Looks the node up anew at each call, as the dot comes and goes with the news.
	auto hasDot = [&] { return bool(actor().find("btnLibrary/nodeHint")); };
	EXPECT_FALSE(hasDot());
	readSince(1);
	EXPECT_TRUE(hasDot()) << "a hero has read his book";
	EXPECT_TRUE(game::ctrl<game::HintCtrl>().hasHint(game::gHintType::CASTLE));
	EXPECT_FALSE(actor().find("tabCastle/nodeHint")) << "who is there sees what waits";
	readSince(int64_t(client->clock()));
	EXPECT_FALSE(hasDot());

	EXPECT_EQ(text("txtPower"), "7,856");
	// The gifts are made inside the answer to a harmless request, so level, hero and power change
	// together while the client waits for it.
	server().answerWith("languageClientSyn", [](server::Player &player, const Value &) { // a rich answer
		player.give({{.type = game::ResourceTypeEnum::PLAYER_EXP, .count = 2000000},
					 {.type = game::ResourceTypeEnum::HERO, .id = 200100014, .count = 1}});
		return server::Answer();
	});
	game::ctrl<game::PlayerBaseCtr>().requrestLanguageClientSyn();
	wait(1.5);
	EXPECT_GE(std::stoi(text("txtLevel")), 40);
	EXPECT_FALSE(isShown("btnAssist/txtOpens"));
	// Only the first seven characters are compared, which leaves the size of the gain open.
	EXPECT_EQ(text("show_node").substr(0, 7), "Power +"); // and then it flies to its place
	wait(3);
	// These are texts, compared character by character. That agrees with the order of the numbers
	// as long as both have the same number of digits.
	EXPECT_GT(text("txtPower"), "7,856");
	std::string known = text("txtPower");
	server().answerWith("languageClientSyn", [](server::Player &player, const Value &) {
		player.give({{.type = game::ResourceTypeEnum::HERO, .id = 200100013, .count = 1}});
		return server::Answer();
	});
	tapBeside(); // the new rank
	// The city is covered before the next hero comes, so the change of power has to be kept until
	// the return.
	tap("tabHero");
	game::ctrl<game::PlayerBaseCtr>().requrestLanguageClientSyn();
	wait(1.5);
	EXPECT_FALSE(actor().find("show_node_power")) << "it waits until the city is seen";
	tap("btnBack");
	wait(1);
	EXPECT_TRUE(actor().find("show_node_power"));
	// Cutting the link at once tests that the number's end doesn't hang on a further answer.
	server().dropAfter(0);
	wait(10);
	EXPECT_GT(text("txtPower"), known) << "though the link has broken off before the number has rolled";
}

// The first change waits until spent stamina has been shown, and the second one overtakes it.
TEST_F(MainCityTest, ThePowerEndsOnTheTrueOne)
{
	logIn();
	wait(1);
	for (const char *line : {"addResource {{type = 5, id = 10005, count = -5}}", "addhero {{heroID = 200100014}}"})
		ASSERT_EQ(server::obey(server(), line), "");
	// Short enough that the first change is still waiting or rolling when the second hero comes.
	wait(0.6);
	ASSERT_EQ(server::obey(server(), "addhero {{heroID = 200100013}}"), "");
	wait(6);
	// The exact sum is asked for, so a change that was lost or counted twice would show.
	EXPECT_EQ(text("txtPower"), "8,685");
}

TEST_F(MainCityTest, PagesOpenByTheirIds)
{
	logIn();
	auto &jump = game::ctrl<game::SystemJumpCtrl>();
	using game::JumpDef::JumpID;
	// Nothing is closed between the jumps, so the third one meets a library that is already open
	// under the bag.
	for (auto [page, screen] : {std::pair(int(JumpID::LIBRARY), "AcademyLibraryView"),
								{JumpID::BAG, "BagView"},
								{JumpID::LIBRARY, "AcademyLibraryView"}}) { // from below the bag
		jump.JumpTo(page);
		wait(1);
		EXPECT_TRUE(isShown(screen)) << page;
	}
	jump.JumpTo(JumpID::CASTLE); // all that is open over the city closes
	wait(1);
	EXPECT_FALSE(isShown("AcademyLibraryView"));
	EXPECT_TRUE(isShown("btnThrone"));
	// An id of 0 comes right before a real one, which must still be answered with its tip.
	jump.JumpTo(0);
	jump.JumpTo(JumpID::ASSISTTROOP);
	wait(0.5);
	EXPECT_FALSE(isShown("AssistTroopSelectView"));
	EXPECT_EQ(text("PromptStationTip"), "Opens at kingdom level 40");
}

TEST_F(MainCityTest, AnArrowLeadsBackUntilAFingerHasMovedIt)
{
	logIn();
	wait(1);
	tap("wayRight");
	wait(2);
	EXPECT_FALSE(isShown("wayRight")) << "there is no more to see";
	tap("wayLeft");
	wait(2);
	EXPECT_TRUE(isShown("btnTrain"));
	EXPECT_TRUE(isShown("wayRight"));
	// The finger goes 300 to the left, a drag of the player's own, after which the arrows are no
	// longer needed.
	actor().drag({450, 700}, {150, 700});
	wait(1);
	EXPECT_FALSE(isShown("nodeWays")) << "now he knows";
}

TEST_F(MainCityTest, AnEventBringsItsButtonAndTakesItAway)
{
	logIn();
	EXPECT_FALSE(isShown("btnSystem29"));
	int taps = 0;
	// Counts its calls, so the test can tell that a button runs the very handler that was sent
	// with it.
	Value handler(engine::ValueFunction([&](const engine::ValueList &) { return Value(++taps); }));
	// 3590 seconds are 59 minutes 50. After the wait of 1.5 seconds the minutes still read 59, so
	// the check doesn't hang on the exact second.
	game::send("MESSAGE_MAIN_BTN_SHOW_HIDE",
			   {{"activityID", 29}, {"isShow", true}, {"time", client->clock() + 3590}, {"clickHandler", handler}});
	wait(1.5);
	tapSystem(29);
	EXPECT_EQ(taps, 1);
	EXPECT_NE(text("btnSystem29/txtTime").find("59"), std::string::npos) << text("btnSystem29/txtTime");
	// 7100 seconds are a little under two hours, and the text has to round them up: rounded down
	// it would say one.
	game::send("MESSAGE_MAIN_BTN_SHOW_HIDE",
			   {{"activityID", 29}, {"isShow", true}, {"isAnnounced", true}, {"time", client->clock() + 3600 + 3500}});
	wait(0.2);
	EXPECT_EQ(text("btnSystem29/txtTime"), "in 2h") << "after one it would still be closed";
	game::send("MESSAGE_MAIN_BTN_SHOW_HIDE", {{"activityID", 29}, {"isShow", false}});
	wait(0.2);
	EXPECT_FALSE(isShown("btnSystem29"));

	// The same handler goes to another id, so a count that rises from 1 to 2 proves that button 51
	// leads to it.
	game::send("MESSAGE_MAIN_BTN_SHOW_HIDE", {{"activityID", 920100013}, {"isShow", true}, {"clickHandler", handler}});
	game::send("MESSAGE_ACTIVITY_CENTER_INIT_SYNC"); // the calendar has another time for it
	wait(0.5);
	tapSystem(51);
	EXPECT_EQ(taps, 2) << "and no other way in";
}

TEST_F(MainCityTest, DotsGoWhenThePlayerHasBeenThere)
{
	using game::SystemDef::SystemID;
	logIn();
	constexpr int heard = 3021;
	server().push("characterPlotSync", Value::table({{"plotIDs", Value::list({heard})}})); // no story waits with them
	// The levels are pushed one by one with a second between them, so that each rise is handled by
	// itself, as in play.
	for (int level : {7, 8})                                                               // with which partners come
		server().push("playerLevelSync", Value::table({{"level", level}, {"exp", 0}})), wait(1);
	wait(2);
	tapBeside();
	wait(1);
	tapSystem(SystemID::MINIGAME_DOG);
	wait(0.5);
	tap("btnBack");
	wait(0.5);
	EXPECT_FALSE(isShown("btnSystem82/nodeHint")) << "no stage has opened since";
	EXPECT_TRUE(isShown("btnHarem/nodeHint"));
	tap("btnHarem");
	wait(0.5);
	tap("btnBack");
	wait(0.5);
	EXPECT_FALSE(isShown("btnHarem/nodeHint"));
}

TEST_F(MainCityTest, AnotherLoginLeavesNothingOfTheFirst)
{
	logIn();
	auto player = server().player("player");
	// Changed on the server alone, behind the client's back. What the city shows after the second
	// login can then only come from the new answers, not from values kept from the first.
	player->lord().nickname = "Nora";
	player->lord().playerLev = 45;
	player->give({{.type = game::ResourceTypeEnum::GOLD, .count = 7}});
	game::gGameFlowContext->doReConnect(true);
	wait(1);
	EXPECT_FALSE(isShown("MainCityView"));
	EXPECT_FALSE(isShown("txtPlayerName"));
	logIn();
	EXPECT_EQ(text("txtPlayerName"), "Nora");
	EXPECT_EQ(text("txtLevel"), "45");
	// Level 45 is past the 40 set in the fixture, so the lock's text must be gone too.
	EXPECT_FALSE(isShown("btnAssist/txtOpens"));

	// No login follows here: the reload itself has to bring the city back with the player's data.
	game::gApp->callReloadPex4Dev(); // Ctrl+R
	wait(1);
	EXPECT_EQ(text("txtPlayerName"), "Nora");
	EXPECT_TRUE(isShown("btnThrone"));
}

TEST_F(MainCityTest, OpensAndWorksWithoutItsSideMenu)
{
	engine::setErrorHandler([] {}); // as a player has it: the game goes on
	// Puts the usual handler back when the test's scope ends, however it is left, so that later
	// tests stop at errors again.
	engine::AtEnd strict{[] { engine::setErrorHandler({}); }};
	// The layout holds a root and no children, so whatever the side menu looks for in it is
	// missing. It must be written before the login, when the city's screens are built.
	engine::files().write("updatePackage/res/layouts/city/MainMenuView.layout", "MainMenuView\n");
	logIn();
	// Twice, because the city must also come back when it has already returned once without its
	// menu.
	for (int i = 0; i < 2; i++) {
		game::gUIMgr->show("CouncilMainView");
		wait(1);
		tap("btnBack");
		wait(1);
		EXPECT_TRUE(isShown("btnAcademy"));
	}
}
