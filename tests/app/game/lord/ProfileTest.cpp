/*
 * Plays the lord's own screens by touch and compares what they show with what the test server
 * holds. Each test logs in, taps nodes by name and waits between taps so that answers and
 * animations can finish. The steps of the first test build on each other: the first rename uses up
 * the free one, and that decides which button the next one offers.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/PlayerEnum.h"
#include "support/Game.h"

namespace {

struct ProfileTest : test::Game {
	// The cast to a reference throws std::bad_cast if the field is another kind of node, so a
	// wrong name ends the test.
	void write(const char *field, const char *text) { dynamic_cast<engine::EditBox &>(*actor().find(field)).setString(text); }
	server::Player &lord() { return *server().player("player"); }
};

} // namespace

TEST_F(ProfileTest, LeadsToTheWardrobeAndBackAndHasAPen)
{
	logIn();
	tap("btnHead");
	wait(1);
	EXPECT_EQ(text("RoleView/labName"), "Mira");
	tap("RoleView/btnWardrobe");
	wait(2);
	EXPECT_FALSE(isShown("RoleView/btnWardrobe"));
	tap("MainTopView/btnBack");
	wait(1);

	tap("RoleView/btnName");
	wait(1);
	// Another lord's name is read from the world, so it is surely taken, whatever it is.
	write("RoleNameView/inputName", server().world().lord(7)->nickname.c_str());
	tap("RoleNameView/btnFree");
	wait(1);
	EXPECT_EQ(text("PromptStationTip"), "Somebody is called so already.");
	write("RoleNameView/inputName", "Miranda");
	tap("RoleNameView/btnFree");
	wait(1);
	EXPECT_FALSE(isShown("RoleNameView"));
	EXPECT_EQ(text("RoleView/labName"), "Miranda");
	tap("RoleView/btnSign");
	wait(1);
	write("RoleSignView/inputSign", "I mend roofs.");
	tap("RoleSignView/btnConfirm");
	wait(1);
	EXPECT_EQ(text("RoleView/labSign"), "I mend roofs.");
	tap("RoleView/btnName");
	wait(1);
	EXPECT_TRUE(isShown("RoleNameView/btnPay")) << "the next one costs crystals";
	write("RoleNameView/inputName", "Mira <3");
	tap("RoleNameView/btnPay");
	wait(0.5);
	EXPECT_EQ(text("PromptStationTip"), "One new name a day.");
	EXPECT_FALSE(isShown("ItemBuyTip"));
	// 86400 seconds are one whole day, which lifts the daily limit. The name typed before is still
	// in the box, so only the button is tapped again.
	server().pass(86400);
	wait(3);
	tap("RoleNameView/btnPay");
	wait(1);
	// The label's raw text holds the name escaped, so that its < can't begin a tag.
	EXPECT_EQ(text("ItemBuyTip/labDescribe"), "Do you want to be called Mira &lt;3 from now on?");
	tapBeside();
	tapBeside();
	tapBeside();
	// Three screens were closed without paying, so the free rename still stands.
	EXPECT_EQ(text("txtPlayerName"), "Miranda");

	end();
	start();
	ASSERT_TRUE(waitFor("btnStart"));
	// Read before the login, so the start screen must already know the new name.
	EXPECT_EQ(dynamic_cast<engine::Button &>(*actor().find("btnStart")).getTitleText(), "Enter as Miranda");
	logIn();
	EXPECT_EQ(text("txtPlayerName"), "Miranda");
}

TEST_F(ProfileTest, SpeaksTheLanguageThatIsChosenAboveIt)
{
	logIn();
	tap("btnHead");
	wait(1);
	EXPECT_EQ(text("RoleView/labPower"), "7,856");
	tap("RoleView/btnSettings");
	wait(1);
	game::gConfig->setLanguage("de", false, true);
	wait(1);
	tapBeside();
	// The profile stayed open below the settings, so it must redraw its number itself: 7856
	// changes its comma for a dot.
	EXPECT_EQ(text("RoleView/labPower"), "7.856");
}

TEST_F(ProfileTest, APartnerIsAsThePlayerLikes)
{
	logIn();
	game::gUIMgr->showBox("PartnerHandbookDetail", engine::Value::table({{"partnerID", 860100001}}));
	wait(1);
	EXPECT_EQ(text("PartnerHandbookDetail/txtTitle"), "ROLAND");
	tap("PartnerHandbookDetail/btnSex");
	wait(1);
	tap("nodeRight/btnTouch");
	wait(1);
	tap("PlayerSexualChoose/btnChoose");
	wait(1);
	EXPECT_EQ(text("PartnerHandbookDetail/txtTitle"), "ROSALIND");
	// The server's state is checked too, since a change drawn by the client alone would pass the
	// title check.
	EXPECT_EQ(lord().state("beautySync")["partners"].at(1)["sex"], int(server::SexEnum::FEMALE));
}
