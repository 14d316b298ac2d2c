#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/node/Touch.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"

namespace {

// The very first start: there are neither settings nor kingdoms.
struct NewLordChoiceTest : test::Game {
	NewLordChoiceTest()
	{
		end();
		for (const char *part : {"server", "localSetting.json"})
			std::filesystem::remove_all(folder.path + part);
		begin();
	}
	void begin()
	{
		client = std::make_unique<game::Client>(game::Client::Options{.writable = folder.path, .born = 1798027200});
		ASSERT_TRUE(waitFor("btnStart"));
	}
	void killAndStart(bool losesSettings = false)
	{
		end();
		if (losesSettings)
			std::filesystem::remove(folder.path + "localSetting.json");
		begin();
	}
	std::string title() { return dynamic_cast<engine::Button &>(*actor().find("btnStart")).getTitleText(); }
	void enter(const std::string &name, const char *field = "NamingView/inputName")
	{
		auto &box = dynamic_cast<engine::EditBox &>(*actor().find(field));
		box.setString(name.empty() ? "" : "whatever");
		tap(field);
		box.chooseAll();
		engine::director().touches().key({.text = name});
	}
	std::string typed() { return dynamic_cast<engine::EditBox &>(*actor().find("NamingView/inputName")).getString(); }
	void take()
	{
		tap("NamingView/btnTake");
		wait(0.5);
	}
	void beCalled(const std::string &name) // from the gate on
	{
		tap("btnStart");
		ASSERT_TRUE(waitFor("ImageSelectView/btnChoose", 90));
		wait(0.5);
		tap("ImageSelectView/btnChoose");
		wait(1);
		enter(name);
		take();
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
		wait(1);
	}
	game::PlayerBaseCtr &lord() { return game::ctrl<game::PlayerBaseCtr>(); }
};

} // namespace

TEST_F(NewLordChoiceTest, IsAskedWhereHeWasUntilTheStoryBegins)
{
	for (const char *screen : {"ImageSelectView", "NamingView"}) {
		EXPECT_FALSE(isShown("editAccount"));
		EXPECT_EQ(title(), "Enter the kingdom");
		tap("btnStart");
		ASSERT_TRUE(waitFor(std::string(screen) + "/nodeSheet", 90));
		wait(0.5);
		if (screen == std::string("ImageSelectView")) {
			engine::director().touches().key({.code = engine::KeyEvent::escape});
			wait(0.5);
			tap("rowQueens/btnTouch");
			auto choose = actor().find("ImageSelectView/btnChoose");
			engine::Point overTheNextScreensButton = choose->toWorld({choose->getContentSize().width * 0.75, 20});
			for (int taps = 0; taps < 5; taps++) {
				actor().tap(overTheNextScreensButton);
				wait(0.25);
			}
			ASSERT_TRUE(isShown("NamingView/btnTake")) << "who taps on hasn't chosen a name";
			wait(1);
			EXPECT_NE(typed(), "") << "there is a name to begin with";
			enter("Anna");
			killAndStart();
		}
	}
	EXPECT_EQ(typed(), "Anna");
	engine::director().touches().key({.code = engine::KeyEvent::escape});
	wait(1);
	tap("ImageSelectView/btnChoose");
	wait(1);
	std::string robot = server().world().lord(7)->nickname;
	for (auto [name, answer] :
		 std::initializer_list<std::pair<std::string, std::string>>{{"", "A name has 1 to 24 letters."},
																	{"Moderator", "Please choose another name."},
																	{robot, "Somebody is called so already."}}) {
		enter(name);
		take();
		EXPECT_EQ(text("PromptStationTip"), answer);
		EXPECT_EQ(typed(), name) << "nothing is lost";
		wait(3);
	}
	enter("Anna");
	server().add({.request = "playerChoose", .isLost = true});
	take();
	server().dropAfter(0);
	ASSERT_TRUE(waitFor("NamingView/btnTake", 20));
	wait(5);
	EXPECT_EQ(typed(), "Anna");
	tap("NamingView/btnTake");
	for (int frame = 0; frame < 100; frame++) {
		wait(1 / 30.0);
		ASSERT_TRUE(isShown("NamingView/bgScene") || isShown("gamePlotView/bgScene")) << "the city flashes up";
	}
	EXPECT_TRUE(isShown("gamePlotView/labGoOn"));
	EXPECT_FALSE(isShown("NamingView"));
	EXPECT_EQ(lord().getPlayerName(), "Anna");
	EXPECT_FALSE(lord().getSexIsMale());
	for (bool losesSettings : {false, true}) {
		killAndStart(losesSettings);
		EXPECT_EQ(title(), "Enter as Anna");
		tap("btnStart");
		EXPECT_TRUE(waitFor("gamePlotView/labGoOn", 90)) << "and isn't asked again";
	}
}

TEST_F(NewLordChoiceTest, TwoPeopleAtOneMachineHaveAKingdomEach)
{
	beCalled("Anna");
	std::string anna = lord().getPlayerID();
	killAndStart();
	enter("Ben", "editAccount");
	tap("btnStart");
	wait(1);
	tap("CommonSysMsgBox/btnDefine"); // nobody is called so yet
	ASSERT_TRUE(waitFor("ImageSelectView/btnChoose", 90));
	wait(0.5);
	killAndStart(); // he has enough of it

	enter("anna", "editAccount");
	tap("btnStart");
	wait(1);
	tap("CommonSysMsgBox/btnDefine"); // that's her
	ASSERT_TRUE(waitFor("gamePlotView/labGoOn", 90));
	EXPECT_EQ(lord().getPlayerID(), anna);
	killAndStart();
	EXPECT_EQ(title(), "Enter as Anna");
	enter("Ben", "editAccount");
	tap("btnStart");
	ASSERT_TRUE(waitFor("ImageSelectView/btnChoose", 90));
	wait(0.5);
	EXPECT_NE(lord().getPlayerID(), anna);
	tap("ImageSelectView/btnChoose");
	wait(1);
	EXPECT_EQ(typed(), "Ben") << "as he has said at the gate";
	take();
	wait(1);
	killAndStart();
	EXPECT_EQ(title(), "Enter as Ben");
}

TEST_F(NewLordChoiceTest, NobodyIsAskedInAKingdomFromBefore)
{
	tap("btnStart");
	ASSERT_TRUE(waitFor("ImageSelectView/btnChoose", 90));
	std::string name = server().world().people().front()->lord().nickname;
	server().world().people().front()->state("login").remove("isNew"); // as earlier versions have left it
	killAndStart();
	EXPECT_TRUE(isShown("editAccount"));
	tap("btnStart");
	ASSERT_TRUE(waitFor("gamePlotView/labGoOn", 90));
	EXPECT_FALSE(isShown("ImageSelectView"));
	EXPECT_EQ(lord().getPlayerName(), name);
}
