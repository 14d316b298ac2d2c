#include "app/common/ui/UIMgr.h"
#include "engine/node/Director.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"
#include "support/OtherPlayer.h"

using namespace game;

namespace {

struct InvitationTest : test::Game {
	std::string codeOf(test::OtherPlayer &player)
	{
		player.ask("loadData");
		return (*player.heard("invitationSync"))["invitation"]["code"].toText();
	}
	void enterCode(const std::string &code)
	{
		auto field = gUIMgr->getStackTop()->child<EditBox>("editboxNewName");
		field->setString("");
		field->openKeyboard();
		engine::director().touches().key({.text = code});
		tap("InvitationAcceptView/btnConfirm");
		wait(1);
	}
};

} // namespace

TEST_F(InvitationTest, WhoComesWithTheCodeBringsRewardsAndADraw)
{
	logIn();
	test::OtherPlayer lena(server(), "lena");
	gUIMgr->show("InvitationMainView");
	wait(1);
	tap("btnInvite");
	wait(1);
	std::string code = text("InvitationCodeView/labCode");
	EXPECT_FALSE(isShown("btnWhatsapp")) << "there is no page to share";
	tapBeside();
	EXPECT_EQ(text("labPros"), "Draws: 0");
	lena.ask("invitationBindCode", Value::table({{"code", code}}));
	wait(0.5);
	EXPECT_EQ(text("labPros"), "Draws: 1");

	int64_t crystals = server().player("player")->count({3});
	tap("btnReceive"); // she has come far already
	wait(1);
	EXPECT_GT(server().player("player")->count({3}), crystals);
	tapBeside();
	wait(1);
	EXPECT_EQ(text("numTask"), "1/2"); // the group's next one

	tap("btnRewards");
	wait(1);
	tap("btnOne");
	wait(1);
	tapBeside();
	wait(1);
	tap("btnOne");
	wait(0.5);
	EXPECT_EQ(text("PromptStationTip"), "You have no draws. Invite somebody!");
}

TEST_F(InvitationTest, ACodeIsOnlyBoundOnceTheServerHasSaidSo)
{
	logIn();
	test::OtherPlayer lena(server(), "lena");
	gUIMgr->show("InvitationMainView");
	wait(1);
	tap("btnAccept");
	wait(1);
	enterCode("nobody's");
	EXPECT_EQ(text("PromptStationTip"), "Nobody has this code. Please check it.");
	enterCode(codeOf(lena));
	ASSERT_TRUE(isShown("InvitationInfoVerifyView"));
	EXPECT_EQ(text("InvitationInfoVerifyView/labUID"), std::to_string(server().player("lena")->uid()));
	server().add({.request = "invitationBindCode", .error = "INTERNAL_ERROR"});
	tap("InvitationInfoVerifyView/btnConfirm");
	wait(1);
	EXPECT_TRUE(isShown("InvitationInfoVerifyView"));
	tap("InvitationInfoVerifyView/btnConfirm");
	wait(1);
	EXPECT_FALSE(isShown("InvitationInfoVerifyView"));
	EXPECT_FALSE(isShown("InvitationAcceptView"));
	tapBeside(); // what it has brought
	wait(1);
	EXPECT_FALSE(isShown("btnAccept"));
	EXPECT_TRUE(isShown("btnInvite"));
}
