/*
 * Plays life in an alliance from several sides: the player's screens, a second player's requests
 * and direct changes to the server's world. The fixture's helpers open the hall, fill in fields,
 * start a battle and take the player out of his alliance. Most checks compare a view with the
 * server's record, or look at which view is left after membership has changed. Several tests
 * change membership at an awkward moment, such as during a purchase, a battle or a lost
 * connection. For those the order of the calls is the point of the test.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AlliancePresentCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/widget/EditBox.h"
#include "server/AllianceEnum.h"
#include "server/Commands.h"
#include "server/alliance.h"
#include "support/Game.h"
#include "support/OtherPlayer.h"
#include "support/Stages.h"

using engine::Value;
using namespace serverEnum;

namespace {

constexpr int64_t morningStar = 10000028, ironOath = 10000029;

// Mira leads the first alliance, with four generated lords.
struct AlliancePlayTest : test::Game {
	// For a player who has an alliance. The extra second lets the page settle before anything on
	// it is tapped.
	void openHall()
	{
		game::gUIMgr->show("AllianceMainView");
		ASSERT_TRUE(waitFor("AllianceMainView"));
		wait(1);
	}
	// Looks for the field only in the topmost view, so the view to be written in must be open with
	// nothing above it.
	void write(const char *field, const char *text)
	{
		game::gUIMgr->getStackTop()->child<engine::EditBox>(field)->setString(text);
	}
	// Starts the daily duel directly, without the pages that lead to it, for tests that only need
	// a battle to be going on.
	void fight()
	{
		game::gGamePlay->startBattle_Duel(Value::table({{"duelID", game::ctrl<game::DuelCtrl>().getDailyDuelID()}}));
		ASSERT_TRUE(waitFor("DuelBattleView"));
		wait(4);
	}
	// Hands out the server's own record, not a copy, so tests can change settings or the name
	// through it. The id must belong to an existing alliance, as the pointer is followed
	// unchecked.
	server::Alliance &alliance(int64_t aid) { return *server().world().alliance(aid); }
	// Call it after logIn(). The server drops him first, and the restart then makes the client
	// load everything anew, with no trace of the former alliance.
	void leave() // Mira stands alone
	{
		server::leaveAlliance(server().world(), server().player("player")->uid());
		client->restart();
		logIn();
	}
};

} // namespace

TEST_F(AlliancePlayTest, ALeaderRulesFromTheHall)
{
	logIn();
	tap("btnAlliance");
	ASSERT_TRUE(waitFor("AllianceMainView"));
	wait(1);
	EXPECT_EQ(text("nodeInfo/labName"), "Morning Star");
	engine::director().touches().key({.code = engine::KeyEvent::escape, .pressed = true}); // only the button leads out
	wait(1);
	ASSERT_TRUE(isShown("AllianceMainView"));
	tap("btnEdit"); // the announcement
	ASSERT_TRUE(waitFor("AllianceNoticeInputView"));
	wait(0.5);
	// Tags in an announcement must stay plain letters, so the same text is expected in the
	// server's record and on the page.
	write("editboxNewNotice", "Boss at <b>nine</b>");
	tap("AllianceNoticeInputView/btnConfirm");
	wait(1);
	EXPECT_EQ(alliance(morningStar).announcement, "Boss at <b>nine</b>");
	EXPECT_EQ(text("labTalk"), "Boss at <b>nine</b>");

	tap("btnSet");
	ASSERT_TRUE(waitFor("AllianceMenuView"));
	wait(0.5);
	tap("btnApplication");
	ASSERT_TRUE(waitFor("AllianceMemberView"));
	wait(1);
	tap("btnAgree");
	wait(1);
	EXPECT_TRUE(isShown("labelNoRecord"));
	EXPECT_EQ(alliance(morningStar).position(5), AlliancePositionEnum::ORDINARY);
	tapBeside();
	tapBeside();

	tap("btnQuit");
	wait(1);
	// Worked out on a copy: with the player removed from it, leader() names the successor whom the
	// warning should mention. The real alliance stays as it is, since the prompt is cancelled
	// below.
	server::Alliance without = alliance(morningStar);
	without.remove(server().player("player")->uid());
	EXPECT_EQ(text("labWarning"), server().world().lord(without.leader())->nickname + " will lead it then.");
	tap("AlliancePromptView/btnCancel");
	wait(1);

	tap("btnMemberList");
	ASSERT_TRUE(waitFor("AllianceMemberView"));
	wait(1);
	tap("nodeMemberScrollView/btnConfirm"); // of the one with most trophies
	ASSERT_TRUE(waitFor("AllianceAppointmentView"));
	wait(0.5);
	// Noted before the appointment, because the view that shows it is gone when the new leader is
	// checked.
	std::string name = text("labMember");
	tap("AllianceAppointmentView/btnPosition");
	ASSERT_TRUE(waitFor("AlliancePromptView"));
	wait(0.5);
	tapBeside(); // thought better of it
	EXPECT_EQ(alliance(morningStar).leader(), server().player("player")->uid());
	tap("AllianceAppointmentView/btnPosition");
	wait(1);
	tap("AlliancePromptView/btnConfirm");
	wait(1);
	EXPECT_EQ(server().world().lord(alliance(morningStar).leader())->nickname, name);
	EXPECT_FALSE(isShown("AllianceAppointmentView"));
	tapBeside();
	tap("MainTopView/btnBack");
	wait(1);
	EXPECT_FALSE(isShown("AllianceMainView"));
}

TEST_F(AlliancePlayTest, WhoHasNoneFindsOneIsWelcomedAndLeaves)
{
	logIn();
	leave();
	// Clears the mark that he has been in an alliance before, and must come ahead of opening the
	// page that shows nodeReward.
	server().player("player")->state("alliance").set("hasBeen", false);
	tap("btnAlliance");
	ASSERT_TRUE(waitFor("AllianceInitialView"));
	wait(1);
	EXPECT_TRUE(isShown("nodeReward"));
	tap("AllianceInitialView/btnAdd");
	ASSERT_TRUE(waitFor("AllianceRecommendView"));
	wait(1);
	// Part of a name is enough, and case doesn't matter: this finds Iron Oath.
	write("editboxNewName", "iron");
	tap("btnSearch");
	wait(1);
	EXPECT_EQ(text("AllianceRecommendView/labName"), "Iron Oath");
	// Makes the server refuse a join request as if the alliance were full. It is used up by one
	// request, as the applications further down get through.
	server().add({.request = "allianceJoin", .error = "ALLIANCE_FULL"});
	tap("AllianceRecommendView/btnApply");
	wait(1);
	EXPECT_TRUE(isShown("AllianceRecommendView"));
	write("editboxNewName", "morning");
	tap("btnSearch");
	wait(1);
	// With verification on, a tap on the button only files an application, so he is still without
	// an alliance afterwards.
	alliance(morningStar).isVerify = true;
	tap("AllianceRecommendView/btnApply");
	wait(1);
	EXPECT_FALSE(isShown("AllianceRecommendView"));
	EXPECT_EQ(text("PromptStationTip"), "You have applied. They will answer soon.");
	tap("AllianceInitialView/btnAdd");
	ASSERT_TRUE(waitFor("AllianceRecommendView"));
	wait(1);
	// The application made above still stands. While members are checked the button shows that he
	// waits; once they aren't, he can join at once, so the usual button is back. Each round
	// searches again to fetch the changed setting.
	for (bool isVerify : {true, false}) { // now he needn't wait for them
		alliance(morningStar).isVerify = isVerify;
		write("editboxNewName", "morning");
		tap("btnSearch");
		wait(1);
		EXPECT_EQ(isShown("AllianceRecommendView/btnWaiting"), isVerify);
		EXPECT_EQ(isShown("AllianceRecommendView/btnApply"), !isVerify);
	}
	write("editboxNewName", "iron");
	tap("btnSearch");
	wait(1);
	tap("AllianceRecommendView/btnApply");
	ASSERT_TRUE(waitFor("AlliancePromptView"));
	wait(1);
	tap("AlliancePromptView/btnConfirm");
	ASSERT_TRUE(waitFor("GetItemViewNew")); // for the first one
	wait(2);
	tapBeside();
	wait(1);
	tap("btnQuit");
	ASSERT_TRUE(waitFor("AlliancePromptView"));
	wait(0.5);
	tap("AlliancePromptView/btnConfirm");
	ASSERT_TRUE(waitFor("AllianceInitialView"));
	// Position 0 stands for somebody who isn't a member.
	EXPECT_EQ(alliance(ironOath).position(server().player("player")->uid()), 0);
}

TEST_F(AlliancePlayTest, WhoIsAcceptedWhileHeFoundsOneIsNotAskedToPay)
{
	logIn();
	leave();
	tap("btnAlliance");
	ASSERT_TRUE(waitFor("AllianceInitialView"));
	game::gUIMgr->showBox("AllianceCreateView");
	wait(1);
	write("editboxNewName", "Evening Star");
	tap("AllianceCreateView/btnConfirm");
	ASSERT_TRUE(waitFor("ItemBuyTip"));
	// He is let in from the server's side while the client still asks for the price. Both the
	// question and the form under it have to go.
	server::joinAlliance(server().world(), server().player("player")->uid(), ironOath);
	ASSERT_TRUE(waitFor("AllianceMainView"));
	wait(1);
	EXPECT_FALSE(game::gUIMgr->getByName("ItemBuyTip") || game::gUIMgr->getByName("AllianceCreateView")); // not below it either
}

TEST_F(AlliancePlayTest, AFounderHearsOfItAndIsWelcomedInHisHall)
{
	logIn();
	leave();
	tap("btnAlliance");
	ASSERT_TRUE(waitFor("AllianceInitialView"));
	game::gUIMgr->showBox("AllianceCreateView");
	wait(1);
	write("editboxNewName", "Evening Star");
	tap("AllianceCreateView/btnConfirm");
	ASSERT_TRUE(waitFor("ItemBuyTip/btnDefine"));
	wait(0.5);
	tap("ItemBuyTip/btnDefine");
	// Polled for from the tap on, since a fixed wait could miss the time it plays. Exactly one is
	// expected, so a sound started twice fails as well.
	EXPECT_TRUE(waitUntil([] { return game::soundAux->getMusicPlayingCount("sound_alliance_setUp") == 1; }));
	ASSERT_TRUE(waitFor("AlliancePromptView/btnConfirm"));
	wait(1);
	tap("AlliancePromptView/btnConfirm");
	wait(1);
	EXPECT_EQ(text("nodeInfo/labName"), "Evening Star");
	EXPECT_FALSE(game::gUIMgr->getByName("ItemBuyTip") || game::gUIMgr->getByName("AllianceCreateView"));
}

TEST_F(AlliancePlayTest, WhatOneWritesOrDecidesTheOtherSees)
{
	logIn();
	test::OtherPlayer lena(server(), "lena");
	int64_t lenaUid = server().player("lena")->uid();
	openHall();
	tap("btnChat");
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	write("editText", R"({"opType": 12, "name": "Mira"})"); // it never passes for a notice
	tap("btnSend");
	wait(1);
	// Lena must receive the line just as it was typed, even though it looks like data.
	EXPECT_EQ((*lena.heard("chatNew"))["line"]["content"], R"({"opType": 12, "name": "Mira"})");
	EXPECT_NE(text("scrollLines").find("opType"), std::string::npos);
	// The target is the word alliance and the id of morningStar, joined by a hyphen.
	lena.ask("chatSend",
			 Value::table({{"conversationType", 3}, {"targetId", "alliance-10000028"}, {"content", "Hello <u>you</u>"}}));
	wait(1);
	EXPECT_NE(text("scrollLines").find("Hello <u>you</u>"), std::string::npos);

	int64_t mira = server().player("player")->uid();
	server::appoint(server().world(), morningStar, lenaUid, AlliancePositionEnum::LEADER);
	wait(1);
	// Nobody gave him this position directly: when the lead passes to Lena, the former leader
	// becomes her deputy. As leader she can then remove him below.
	EXPECT_EQ(game::ctrl<game::AllianceCtrl>().getSelfPosition(), AlliancePositionEnum::DEPUTY_LEADER);
	game::gUIMgr->closeByName("ChatView");
	openHall();
	lena.ask("allianceKickOut", Value::table({{"uid", mira}}));
	EXPECT_TRUE(waitFor("AllianceInitialView"));
}

TEST_F(AlliancePlayTest, TheAllianceStrikesItsRivalTogether)
{
	constexpr int duel = 920100601;
	logIn();
	auto &calendar = server().world().calendar();
	// This is the stage in which both inspiring and fighting are possible; the two calls of
	// nextStage at the end lead on from it.
	test::bringToStage(calendar, duel, 2);
	wait(1);
	test::OtherPlayer lena(server(), "lena");
	openHall();
	tap("btnAllianceWar");
	ASSERT_TRUE(waitFor("AllianceDuelActivityView"));
	wait(1);
	tap("btnLookOver");
	ASSERT_TRUE(waitFor("AllianceDuelMainView"));
	wait(1);
	tap("btnBuff");
	wait(1);
	tap("btnFree");
	wait(1);
	EXPECT_EQ(text("labDuelInspireBuff"), "+1%");
	// Reads the list anew at each call and looks for Lena's name in it. The list is given with its
	// view, so that another one on screen can't answer instead.
	auto isListed = [this](const char *list) {
		return text(list).find(server().player("lena")->lord().nickname) != std::string::npos;
	};
	lena.ask("allianceDuelInspire", Value::table({{"isFree", true}}));
	wait(2);
	EXPECT_TRUE(isListed("AllianceDuelInspireView/scrollView"));
	tapBeside();
	game::gUIMgr->showBox("AllianceDuelAttackDetailView");
	wait(1);
	auto &data = game::ctrl<game::ActivityAllianceDuelCtrl>();
	// Taken before Lena fights, so that the difference is her damage alone. It has to raise the
	// alliance's total and leave the player's own at 0.
	int64_t before = data.getInfo().allianceDamage;
	lena.ask("duelSkip", Value::table({{"duelID", data.getCurrentAllianceDuelID()}}));
	wait(1);
	EXPECT_TRUE(isListed("AllianceDuelAttackDetailView/scrollView"));
	tapBeside();
	int64_t hers = data.getInfo().allianceDamage - before;
	EXPECT_GT(hers, 0);
	EXPECT_EQ(data.getInfo().selfDamage, 0);
	tap("btnDuel");
	ASSERT_TRUE(waitFor("DuelBattleView"));
	wait(5);
	tap("btnFight");
	wait(6);
	EXPECT_GT(data.getInfo().selfDamage, 0);
	tap("DuelBattleView/btnBack");
	ASSERT_TRUE(waitFor("AllianceDuelMainView"));
	wait(1);
	tap("tabReward/btnTab");
	wait(0.5);
	EXPECT_TRUE(isShown("scrollReward/bgCleared")); // of the first rank, which they have now

	calendar.nextStage(duel); // counting
	calendar.nextStage(duel); // and the rewards
	wait(1);
	// The reward is settled from the same total that the page showed, and claiming it below leaves
	// nothing behind.
	EXPECT_EQ(data.getClientRewardInfo()["allianceDamage"], data.getInfo().allianceDamage);
	game::gUIMgr->showBox("AllianceDuelSettleView");
	wait(1);
	tap("btnGet");
	wait(1);
	EXPECT_FALSE(data.getClientRewardInfo());
}

TEST_F(AlliancePlayTest, ChestsOfTheDuelWaitForWhoLeftThemClosed)
{
	logIn();
	constexpr int duel = 920100601;
	auto &calendar = server().world().calendar();
	test::bringToStage(calendar, duel, 2);
	// Asks the server's record at each call, so the size before and after can be compared.
	auto kept = [&] { return server().player("player")->state("leftRewardSync")["reward"].size(); };
	size_t before = kept();
	EXPECT_EQ(server::obey(server(), "cheatDuel 9000"), ""); // the first part of his power
	// The duel ends and begins again without anybody claiming the chests. They must then turn up
	// among the rewards kept for later, which is why the count grows.
	calendar.finish(duel);
	calendar.start(duel);
	EXPECT_GT(kept(), before);
}

TEST_F(AlliancePlayTest, APresentAsksToBeTakenUntilItsTimeIsOver)
{
	logIn();
	openHall();
	auto &presents = game::ctrl<game::AlliancePresentCtrl>();
	// The present is looked up each time, as it may be gone altogether; a missing one counts as
	// not asking.
	auto asks = [&] {
		auto first = presents.getPresentByPresentID(1);
		return first && presents.getState(*first) == game::AlliancePresentCtrl::PresentState::CanGet;
	};
	EXPECT_TRUE(asks());
	// Three days are 259200 seconds. With 3605 taken off and the hour that has already passed,
	// 259195 are over, so five seconds remain, and the wait of ten goes beyond them.
	server().pass(3 * 86400 - 3605); // it came an hour ago
	// The link breaks as well, so the present runs out around a reconnection and not in a quiet
	// session.
	server().dropAfter(0);
	wait(10);
	EXPECT_FALSE(asks());
}

TEST_F(AlliancePlayTest, WhoIsRemovedIsToldOnceWhereHeIs)
{
	logIn();
	openHall();
	alliance(morningStar).allianceName = "We <b>three</b>";
	// The reason is what brings the message: somebody who goes of his own accord gets none. The
	// alliance is renamed before this, so the message has to carry the new name, with its tags
	// escaped.
	server::leaveAlliance(server().world(), server().player("player")->uid(), AllianceNoticeOpEnum::KICKOUT_ALLIANCE);
	wait(1);
	EXPECT_TRUE(isShown("AllianceInitialView"));
	EXPECT_NE(text("CommonMsgTip/labDescribe").find("We &lt;b&gt;three&lt;/b&gt;"), std::string::npos);
	tap("CommonMsgTip/btnDefine");
	wait(1);
	tap("MainTopView/btnBack");
	// Long enough for a second message to appear, if one were still waiting to be shown.
	wait(4);
	EXPECT_FALSE(isShown("CommonMsgTip"));
}

TEST_F(AlliancePlayTest, WhoIsLetInDuringABattleFightsItToItsEnd)
{
	logIn();
	leave();
	tap("btnAlliance");
	ASSERT_TRUE(waitFor("AllianceInitialView"));
	// The page for players without an alliance stays below the battle. It has to have given way to
	// the hall by the time he comes back.
	fight();
	server::joinAlliance(server().world(), server().player("player")->uid(), ironOath);
	wait(1);
	EXPECT_EQ(game::gUIMgr->getStackTop()->_name, "DuelBattleView");
	tap("DuelBattleView/btnBack");
	ASSERT_TRUE(waitFor("AlliancePromptView")) << "his welcome";
	EXPECT_TRUE(isShown("AllianceMainView"));
}

TEST_F(AlliancePlayTest, NobodyStandsInTheHallOfAnAllianceThatHeLostWhileTheLinkWasDown)
{
	logIn();
	int64_t mira = server().player("player")->uid();
	// Both ways of losing it end on the same page, but only a removal is explained by a message.
	for (auto how : {AllianceNoticeOpEnum::EXIT_ALLIANCE, AllianceNoticeOpEnum::KICKOUT_ALLIANCE}) {
		openHall();
		// The link must break before he is taken out. The news then can't reach the client at that
		// moment, and it has to find out when it connects again.
		server().dropAfter(0);
		server::leaveAlliance(server().world(), mira, how);
		wait(10);
		EXPECT_TRUE(isShown("AllianceInitialView"));
		EXPECT_FALSE(isShown("AllianceMainView"));
		bool isRemoved = how == AllianceNoticeOpEnum::KICKOUT_ALLIANCE;
		EXPECT_EQ(isShown("CommonMsgTip"), isRemoved);
		if (isRemoved)
			tap("CommonMsgTip/btnDefine");
		wait(1);
		tap("MainTopView/btnBack");
		wait(1);
		// Back in for the next round, and for the battle after the loop.
		server::joinAlliance(server().world(), mira, morningStar);
		wait(1);
	}
	openHall();
	tap("AlliancePromptView/btnConfirm"); // his welcome
	wait(1);
	fight();
	server().dropAfter(0);
	server::leaveAlliance(server().world(), mira);
	wait(10);
	EXPECT_EQ(game::gUIMgr->getStackTop()->_name, "DuelBattleView") << "it is fought to its end";
	// Only on leaving the battle does the loss show: he comes back to the page for players without
	// an alliance, not to the hall.
	tap("DuelBattleView/btnBack");
	EXPECT_TRUE(waitFor("AllianceInitialView"));
}
