/*
 * Follows friends and team help between the client, which plays Mira, and a second player, Lena,
 * who talks to the server directly through OtherPlayer. What Mira does on the screen is checked in
 * what Lena hears or reads, and what Lena sends is checked on Mira's screen. Team cards travel as
 * chat messages: askedBy() makes one, open() opens it in the client, and lastCard() reads the
 * newest one back. enter() has to come first, as it logs in and notes Mira's uid.
 */
#include "app/common/read/heroGrowthRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/teamAssist/assistTeam.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/World.h"
#include "support/Game.h"
#include "support/OtherPlayer.h"

using namespace game;

namespace {

struct FriendsTest : test::Game {
	void enter()
	{
		logIn();
		mira = server().player("player")->uid();
	}
	void type(const char *field, const std::string &what)
	{
		// The field is looked up in the topmost view only. The keys then go to whatever has the
		// keyboard, so it has to be opened first.
		gUIMgr->getStackTop()->child<EditBox>(field)->openKeyboard();
		engine::director().touches().key({.text = what});
		wait(0.2);
	}
	Value party(int index) // the player's own one, as the server has it
	{
		// at() counts from 1, so this is the second entry. If no party has the index, an empty
		// value comes back, and checks on its heroes fail instead of finding another party.
		for (const Value &one : server().player("player")->state("heroPartySync")["partys"].at(2)["group"].items())
			if (one["index"] == index)
				return one;
		return {};
	}
	Value lastCard(test::OtherPlayer &reader, int type = 3, const std::string &target = "alliance-10000028") // of a chat
	{
		Value asked = Value::table({{"conversationType", type}, {"targetId", target}});
		// Read from the server as the other player sees it. The content of a line is JSON in a
		// text, so it is decoded before the card can be taken out of it, and the last line is
		// at(size) because at() counts from 1.
		Value lines = reader.ask("chatHistory", asked).content["lines"];
		return Json::decode(lines.at(lines.size())["content"].toText()).value["clickArgs"];
	}
	Value askedBy(test::OtherPlayer &lena, int type, const std::string &target) // the card with which she asks for a team
	{
		Value asked = Value::table({{"teamType", 1}, {"star", 5}, {"faction", Value::list({1, 2, 3, 4, 5})}, {"desc", ""}});
		// The server makes the request, so the card carries an entry it knows; the fields set here
		// say who asks and in which conversation.
		Value content = lena.ask("teamAssistAdd", asked).content["request"];
		content.set("playerID", server().player("lena")->uid());
		content.set("player_name", "Lena");
		content.set("conversationType", type);
		content.set("targetId", target);
		return content;
	}
	void open(const Value &card)
	{
		// Takes the same jump as a card opened from a chat, without going through the chat's own
		// view.
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ASSISTTROOP, Value::table({{"content", card}, {"isOpenByIM", true}}));
		wait(1.5);
	}
	int64_t mira = 0;
};

} // namespace

TEST_F(FriendsTest, TwoPlayersMakeFriendsGiveTakeAndHelpWithTeams)
{
	enter();
	test::OtherPlayer lena(server(), "lena");
	server().player("lena")->lord().nickname = "Lena";
	tapSystem(24);
	wait(1);
	EXPECT_EQ(text("FriendMainView/labNum"), "Friends: 6/50");

	tap("btnManage"); // she is looked for and asked
	wait(1);
	tap("nodeTag/btnTagNormal"); // the topmost one is the last
	wait(0.5);
	tap("nodeType/btnOpen"); // the arrow opens the list of ways to search, and closes it
	EXPECT_TRUE(isShown("nodeType/btnChoice2"));
	tap("nodeType/btnOpen");
	wait(0.1);
	EXPECT_FALSE(isShown("nodeType/btnChoice2"));
	// The uid has blanks around it, which the search has to bear, as they come easily with
	// copying. Both ways must find the same player.
	std::string ways[][2] = {{"btnChoice2", " " + std::to_string(server().player("lena")->uid()) + " "}, {"btnChoice1", "Lena"}};
	for (auto &[way, whom] : ways) {
		wait(1);
		tap("nodeType/btnOpen");
		wait(1);
		tap("nodeType/" + way);
		wait(0.1);
		EXPECT_FALSE(isShown("nodeType/btnChoice2"));
		type("editboxName", whom);
		engine::director().touches().key({.code = engine::KeyEvent::enter});
		wait(0.5);
		EXPECT_EQ(text("nodeApply/labName"), "Lena");
	}
	tap("nodeApply/btnApply");
	wait(0.5);
	EXPECT_EQ((*lena.heard("friendUpdate"))["applyInfo"]["uid"], mira);
	// Lena accepts from her side, and the count in the open view goes from 6 to 7 by the server's
	// push alone.
	lena.ask("friendApplyHandle", Value::table({{"handlerType", 1}, {"uid", mira}}));
	wait(0.5);
	EXPECT_EQ(text("FriendApplyView/labNum"), "Friends: 7/50"); // at once
	tapBeside();
	EXPECT_EQ(text("FriendMainView/labNum"), "Friends: 7/50");

	tap("btnGetAll");
	wait(0.5);
	EXPECT_EQ(text("labGift"), "Gifts today: 7/20");
	EXPECT_EQ(text("labFriendship"), "130"); // three had given something
	EXPECT_FALSE(gUIMgr->getStackTop()->child<engine::Button>("btnGetAll")->isBright()) << "nothing is left to give or take";
	// The other side of the same tap: Lena is told that a gift waits for her, and can take it
	// once.
	EXPECT_EQ((*lena.heard("friendUpdate"))["friend"]["isGet"], 1);
	EXPECT_EQ(lena.ask("friendGet", Value::table({{"uid", mira}})).content["receiveTimes"], 1);

	// she is asked for a team, and suggests one
	server().player("lena")->lord().headID = 870400004;
	server().player("lena")->lord().headFrameID = 870300001;
	lena.ask("chatSend", Value::table({{"conversationType", 1}, {"targetId", std::to_string(mira)}, {"content", "Hello!"}}));
	gUIMgr->show("AssistTroopRequestRecordView");
	wait(1);
	tap("btnConfirm");
	wait(1);
	std::set<std::string> pictures; // what she wears is seen in the list
	// A std::function, because the lambda calls itself to go through the whole tree of nodes. Only
	// sprites that have a frame are noted.
	std::function<void(const Node &)> look = [&](const Node &in) {
		for (const Ref<Node> &one : in.getChildren()) {
			if (auto *sprite = dynamic_cast<engine::Sprite *>(one.get()); sprite && sprite->getSpriteFrame())
				pictures.insert(sprite->getSpriteFrame()->name);
			look(*one);
		}
	};
	look(*gUIMgr->getStackTop()->child("scrollView"));
	EXPECT_TRUE(pictures.contains("Avatar_head_poet"));
	EXPECT_TRUE(pictures.contains("frame_07"));
	tap("AssistTroopRequestChannelView/btnClick"); // the topmost row
	wait(1);
	// That row is the alliance's chat, which lastCard() reads by default.
	Value card = lastCard(lena);
	EXPECT_EQ(card["playerID"], std::to_string(mira));
	auto entry = [](int place, int hero) { return Value::table({{"posID", place}, {"heroID", hero}}); };
	// Two heroes, a number by which the filled party is recognised further down.
	Value team = Value::table({{"heroInfos", Value::list({entry(2, 200100045), entry(5, 200100009)})}});
	EXPECT_EQ(
		lena.ask("teamAssistInfoAdd", Value::table({{"assistID", card["assistID"]}, {"heroTeam", team}})).content["editNum"], 2);
	wait(0.2);
	// Asked before the tab is opened, since opening it clears the hint.
	EXPECT_TRUE(ctrl<HintCtrl>().hasHint(14101));
	tap("nodeTag/btnTagNormal");
	wait(0.5);
	EXPECT_EQ(text("labReply"), "Teams: 1");
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(14101)); // it has been seen
	tap("btnRecord");
	wait(1);
	EXPECT_EQ(text("AssistTroopRecordListView/labName"), "Lena suggests: Campaign");
	tap("btnApply");
	wait(1);
	tap("AssistTroopApplicationView/btnFill"); // a party that is free
	wait(1);
	EXPECT_EQ(text("PromptStationTip"), "The party is ready.");
	Value filled;
	// Which party was free isn't fixed here, so it is found by its two heroes. If none has them,
	// filled stays empty and the next check fails.
	for (int index = 2; index <= 5; index++)
		if (party(index)["heroInfos"].size() == 2u)
			filled = party(index);
	EXPECT_EQ(filled["heroInfos"].at(1)["heroID"], 200100045);
	EXPECT_EQ(filled["troopInfos"].size(), 2u); // the player's own guards beside them
	EXPECT_FALSE(filled["itemInfos"]) << "no list, which takes the usual ones, not an empty one";

	// The card gives a level but no quality, so the hero made from it must get one that allows
	// level 60.
	Value learned = Value::table({{"posID", 2}, {"heroID", 200100045}, {"level", 60}});
	HeroPtr hero = assist::heroAt(Value::table({{"heroInfos", Value::list({learned})}}), 2);
	EXPECT_GE(heroRead::getHeroMaxLevel(hero->getRarity(), hero->quality), 60) << "he has been promoted on the way";
}

TEST_F(FriendsTest, WhoAdvisesIsBackAtTheLastKeptTeamAfterALostLink)
{
	enter();
	test::OtherPlayer lena(server(), "lena");
	Value content = askedBy(lena, 3, "alliance-10000028");
	// A clone, as the sound card is still needed afterwards.
	Value hostile = content.clone(); // written by somebody's own client
	hostile.set("teamType", 77);
	open(hostile);
	EXPECT_FALSE(isShown("AssistTroopSelectView"));

	open(content);
	tap("btnStrongest");
	wait(0.5);
	EXPECT_TRUE(isShown("place5/labLevel"));
	// Empties place 3 of the strongest team. This is the only difference from the kept one, so
	// place 3 tells below which of the two came back.
	tap("place3/btnPlace"); // a change that isn't kept
	wait(0.5);
	tap("place3/btnCancel");
	EXPECT_FALSE(isShown("place3/labLevel"));
	// Set before the link is dropped, so that it already holds when the client asks again.
	server().add({.request = "playerHeroGet", .isLost = true}); // the heroes never come back
	server().dropAfter(0);
	wait(45);
	EXPECT_FALSE(isShown("HeroChangeView"));
	EXPECT_TRUE(isShown("btnChallenge"));
	// The figure is back at place 3: the team is the kept one, not the one with the gap.
	EXPECT_TRUE(isShown("place3/nodeFigure"));

	tap("btnChallenge");
	wait(0.5);
	tap("CommonMsgTip/btnDefine"); // without guards
	wait(1);
	test::OtherPlayer again(server(), "lena"); // her link was cut, too
	EXPECT_EQ(server().player("player")->hasDone(server::DeedEnum::HELP_GIVEN), 1);
	// Five heroes have arrived, so the gap didn't travel with the card either.
	EXPECT_EQ(lastCard(again)["heroTeam"].at(1)["heroInfos"].size(), 5u);
}

TEST_F(FriendsTest, ATeamForWhoAskedInPrivateComesInThatConversation)
{
	enter();
	test::OtherPlayer lena(server(), "lena");
	open(askedBy(lena, 1, std::to_string(mira)));
	tap("btnStrongest");
	wait(0.5);
	tap("btnChallenge");
	wait(0.5);
	tap("CommonMsgTip/btnDefine"); // without guards
	wait(1);
	// Lena reads it under Mira's uid: in a private conversation the target is the other one of the
	// two.
	EXPECT_EQ(lastCard(lena, 1, std::to_string(mira))["heroTeam"].at(1)["heroInfos"].size(), 5u);
}

TEST_F(FriendsTest, AFriendsCardStaysOpenAsLongAsHeIsOne)
{
	enter();
	auto &friends = ctrl<FriendCtrl>();
	std::vector<int64_t> uids;
	// Looks for two friends among the uids below Mira's. The bound ends the loop if there are
	// fewer, and the assertion after it stops the test before uids is indexed.
	for (int64_t uid = 1; uids.size() < 2 && uid < mira; uid++)
		if (friends.getFriendInfo(uid))
			uids.push_back(uid);
	ASSERT_EQ(uids.size(), 2u);
	gUIMgr->showBox("FriendMessageView", Value::table({{"playerID", uids[0]}}));
	wait(1);
	// The other friend goes first: the card must survive a change to the list that doesn't concern
	// it, and close only when its own friend is gone.
	friends.requestFriendDel(uids[1]);
	wait(1);
	EXPECT_TRUE(isShown("FriendMessageView/btnDelete"));
	friends.requestFriendDel(uids[0]);
	wait(1);
	EXPECT_FALSE(isShown("FriendMessageView"));
}
