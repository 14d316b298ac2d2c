/*
 * Drives the chat through a logged-in client, a test server and, where a second person is needed,
 * further players on the same server. Some cases call the formatter or raise SDK events directly,
 * others tap through the chat window and read back what it shows. Messages travel from a request
 * to the server and come back as pushes, so a wait has to stand between sending and checking. The
 * platform name outlives a single case; those that play a phone change it after the login, and the
 * fixture puts it back.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/chat/DesktopChatCtrl.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "server/AllianceEnum.h"
#include "server/alliance.h"
#include "support/Game.h"
#include "support/OtherPlayer.h"

using namespace game;

namespace {

struct ChatTest : test::Game {
	~ChatTest() override { engine::device().platform = "desktop"; }
	// Gives the arguments of the latest call to this SDK method, or an empty Value if there was
	// none, since back() must not be called on an empty list.
	Value last(const char *method)
	{
		auto all = gPexToSDK->argsOf(method);
		return all.empty() ? Value() : all.back();
	}
};

} // namespace

TEST_F(ChatTest, RecordsAreShownAsNoticesAndCardsWithoutAnybodysMarkup)
{
	logIn();
	auto &chat = gGameSDK->chat;
	// Text that is no record passes unchanged, tags included, and isRecord stays false so that a
	// caller can tell the two apart.
	auto plain = chat.formatAlianceMessage("hello <b>you</b>");
	EXPECT_EQ(plain.text, "hello <b>you</b>");
	EXPECT_FALSE(plain.isRecord);
	EXPECT_EQ(chat.formatAlianceMessage(R"({"opType": 999})").text, "");

	// The name comes from a player, so its angle brackets have to arrive as entities: "<i>Lena"
	// becomes "&lt;i&gt;Lena" within the sentence.
	Value joined = Value::table({{"opType", AllianceNoticeOpEnum::JOIN_ALLIANCE}, {"name", "<i>Lena"}});
	EXPECT_EQ(chat.formatAlianceMessage(Json::encode(joined), true).text, "&lt;i&gt;Lena has joined us");

	// This record carries nothing but its opType, so the 7 days in the sentence don't come from
	// the message.
	EXPECT_EQ(
		chat.formatAlianceMessage(Json::encode(Value::table({{"opType", AllianceNoticeOpEnum::IMPEACH_LEADER}})), true).text,
		"The leader has been away for 7 days. A new one leads us now.");

	Value info =
		Value::table({{"allianceName", "<u>Us"}, {"headerName", "Lena"}, {"memberCount", 3}, {"memberLimit", 30}, {"point", 5}});
	// The card names its texts by key and keeps the values apart in bizInfo: 811046 comes back as
	// four lines, in which 3 and 30 are joined to "3/30".
	Value card = Value::table({{"opType", AllianceNoticeOpEnum::ALLIANCE_RECRUIT},
							   {"bizType", "200"},
							   {"displayContent", "811046"},
							   {"buttonText", "811047"},
							   {"bizInfo", info}});
	// Without the second argument the text of a card is itself JSON, hence the decoding; with true
	// it is a single line for a preview, led by the sender's name if one is given.
	Value shown = Json::decode(chat.formatAlianceMessage(Json::encode(card)).text).value;
	EXPECT_EQ(shown["bizTitle"], "Join us!");
	// The line breaks of the wording survive while the tag in the alliance's name is escaped. So
	// the values have to be escaped before they are filled in, not the finished text.
	EXPECT_EQ(shown["displayContent"], "&lt;u&gt;Us<br>Leader: Lena<br>Members: 3/30<br>Power: 5");
	EXPECT_EQ(chat.formatAlianceMessage(Json::encode(card), true, Value::table({{"name", "Lena"}})).text, "Lena: Join us!");

	// Only the opType changes. The preview then has another wording and the body is empty,
	// although the card still carries its displayContent.
	card.set("opType", AllianceNoticeOpEnum::RICH_NOTICE_TEST);
	EXPECT_EQ(chat.formatAlianceMessage(Json::encode(card), true).text, "News from the alliance");
	EXPECT_EQ(Json::decode(chat.formatAlianceMessage(Json::encode(card)).text).value["displayContent"], "");
}

TEST_F(ChatTest, NewWordsAreToldOnceAndReachWhoeverShowsThem)
{
	logIn();
	engine::Scope own;
	int unread = 0;
	Value alliance, groups;
	listen(own, "MESSAGE_SDK_IM_UNREAD_MESSAGE", [&](const Value &) { unread++; });
	listen(own, "MESSAGE_SDK_NEW_IM_GROUP_MESSAGE", [&](const Value &told) { alliance = told["messages"]; });
	test::OtherPlayer lena(server(), "lena");
	Value words = Value::table({{"conversationType", GameChat::Kind::Single},
								{"targetId", std::to_string(server().player("player")->uid())},
								{"content", "Good evening"}});
	lena.ask("chatSend", words);
	wait(1);
	// One line sent must raise one notice; a second one would count the same words twice.
	EXPECT_EQ(unread, 1);

	listen(own, "MESSAGE_SDK_NEW_IM_MAIN_MESSAGE", [&](const Value &told) { groups = told["messages"]; });
	// The listener has to be registered before the event below is raised, or nobody would pass its
	// messages on.
	gGameSDK->call("latest", tabIMLatestMessagesListener());
	// Builds a message in the form the SDK delivers: the kind as a string, name and content in
	// Base64. The checks below expect both decoded.
	auto message = [](const std::string &targetId, int kind, const char *said, int time) {
		return Value::table({{"targetId", targetId},
							 {"chatUIType", std::to_string(kind)},
							 {"name", engine::base64Encode("Lena")},
							 {"content", engine::base64Encode(said)},
							 {"timestamp", time}});
	};
	// Four messages in three conversations, as the last two share their target. The main list
	// keeps one entry for each conversation, with its latest words, so it has 3; the alliance's
	// preview gets both of its lines, the one of time 3 before that of time 4.
	gPexToSDK->event(
		MethodName_IM_registerLatestMessagesCallback,
		Value::table({{"messages", Value::list({message("lang-en", GameChat::Kind::Group, "To all", 1),
												message("7", GameChat::Kind::Single, "To one", 2),
												message("alliance-10000028", GameChat::Kind::Group, "To us", 3),
												message("alliance-10000028", GameChat::Kind::Group, "And again", 4)})}}));
	wait(0.1);
	ASSERT_EQ(groups.size(), 3u);
	// Lists of Value count from 1, so this is the first entry: the conversation with the latest
	// message, time 4, leads.
	EXPECT_EQ(groups.at(1)["content"], "And again");
	ASSERT_EQ(alliance.size(), 2u);
	EXPECT_EQ(alliance.at(1)["content"], "To us"); // the hall's preview reads from top to bottom
	EXPECT_EQ(alliance.at(1)["name"], "Lena");

	// Emptied so that what the event left here can't satisfy the last check.
	alliance = {};
	gGameServer->request("chatSend", Value::table({{"conversationType", GameChat::Kind::Group},
												   {"targetId", "alliance-10000028"},
												   {"content", "And I to them"}}));
	gGameSDK->call("once", getLatestMessages("alliance-10000028", GameChat::Kind::Group, 2));
	wait(1);
	EXPECT_GT(alliance.size(), 0u);
}

TEST_F(ChatTest, APhonesChatIsOpenedAfterTheLoginAndSaysWhatLiesBelowIt)
{
	logIn();
	engine::device().platform = "android";
	auto &chat = gGameSDK->chat;
	// An authId of 0 means that the chat's own login hasn't happened yet. Until it has, neither
	// opening the list nor setting its status may reach the SDK, and asked adds up the calls of
	// both.
	gGameSDK->authId = 0;
	auto asked = [] {
		return gPexToSDK->argsOf(MethodName_IM_startChatUI).size() + gPexToSDK->argsOf(MethodName_IM_setChatUIStatus).size();
	};
	size_t before = asked();
	chat.IMShowChatList();
	chat.IMSetChatUIStatus("show");
	EXPECT_EQ(asked(), before);
	gGameSDK->authId = "token";
	chat.IMShowChatList();
	// With no conversation chosen the target is sent as the word "nil", not as an empty string.
	EXPECT_EQ(last(MethodName_IM_startChatUI)["targetId"], "nil");
	EXPECT_EQ(last(MethodName_IM_startChatUI)["chatUIType"], GameChat::Kind::List);

	gPexToSDK->add(MehodName_IM_showToast, [](auto, auto &) { return ZVKPexToSDK::Response(); }); // the desktop's tells it below
	gUIMgr->show("ChatView");
	wait(0.5);
	ZadaDShowMsgTip("Saved.");
	// While the phone's chat is open a tip goes to the SDK as a toast, wrapped in a font tag that
	// carries its colour.
	EXPECT_EQ(last(MehodName_IM_showToast)["content"], "<font color=\"#FFFFFF\">Saved.</font>");
}

TEST_F(ChatTest, WhatIsWrittenToOneLordIsHisAlone)
{
	logIn();
	// Otto takes no part in the talk. He is connected so that a line sent to everybody would be
	// noticed.
	test::OtherPlayer lena(server(), "lena"), otto(server(), "otto");
	gUIMgr->showBox<PlayerInfoView>({.uid = server().player("lena")->uid()});
	wait(1);
	tap("btnChat");
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	gUIMgr->getStackTop()->child<EditBox>("editText")->setString("For you alone");
	tap("btnSend");
	wait(1);
	auto heard = lena.heard("chatNew");
	ASSERT_TRUE(heard);
	EXPECT_EQ((*heard)["line"]["content"], "For you alone");
	EXPECT_FALSE(otto.heard("chatNew"));
	EXPECT_EQ(text("txtTalkName"), server().player("lena")->lord().nickname);
	// The target is the other side as seen by whoever asks, so the same request names two
	// conversations: Lena's with the player, which has one line, and Otto's, which has none.
	Value pair = Value::table({{"conversationType", 1}, {"targetId", std::to_string(server().player("player")->uid())}});
	EXPECT_EQ(lena.ask("chatHistory", pair).content["lines"].size(), 1);
	EXPECT_EQ(otto.ask("chatHistory", pair).content["lines"].size(), 0); // his own with her
}

TEST_F(ChatTest, AHealedLinkShowsTheConversationInWhichItBroke)
{
	logIn();
	// The window is opened with the alliance's group and then switched to another one. If it went
	// back to its opening argument after the new login, the name checked below would be the
	// alliance's.
	gUIMgr->show("ChatView", Value::table({{"groupid", "alliance-10000028"}}));
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	tap("btnList");
	wait(0.5);
	auto list = gUIMgr->getStackTop()->child<engine::ScrollView>("scrollList");
	std::string name = "English";
	// Rows without the label are passed over. The tap is given in the row's own coordinates and
	// converted, so it hits the row wherever the list has put it.
	for (auto &row : list->getInnerContainer()->getChildren())
		if (auto label = row->find<engine::Label>("labName"); label && label->getString() == name)
			actor().tap(row->toWorld({100, 50}));
	wait(1);
	EXPECT_EQ(text("txtTalkName"), name);
	gUIMgr->getStackTop()->child<EditBox>("editText")->setString("For them alone");
	// The link is cut at once, while the typed words are still unsent; the wait leaves time to
	// connect and log in again.
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(text("txtTalkName"), name);
	EXPECT_EQ(gUIMgr->getStackTop()->child<EditBox>("editText")->getString(), "For them alone");
}

TEST_F(ChatTest, NewLinesMoveNobodyWhoReadsFurtherUp)
{
	logIn();
	test::OtherPlayer lena(server(), "lena");
	auto write = [&](int number) {
		lena.ask("chatSend", Value::table({{"conversationType", GameChat::Kind::Single},
										   {"targetId", std::to_string(server().player("player")->uid())},
										   {"content", "Line " + std::to_string(number)}}));
		wait(0.5);
	};
	// Enough lines to make the content higher than the view, or there would be nothing to scroll.
	for (int i = 1; i <= 12; i++)
		write(i);
	gUIMgr->showBox<PlayerInfoView>({.uid = server().player("lena")->uid()});
	wait(1);
	tap("btnChat");
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	auto lines = gUIMgr->getStackTop()->child<engine::ScrollView>("scrollLines");
	// The container's y is 0 at the bottom and negative further up. At height 1000 and y -200 the
	// view ends 800 below the top; after a new line of 50 the height is 1050, and y must become
	// -250 for the reader still to be at 800.
	auto read = [&] { return lines->getInnerContainerSize().height + lines->getInnerContainerPosition().y; }; // from the top
	write(13);
	EXPECT_EQ(lines->getInnerContainerPosition().y, 0) << "he hears her";
	lines->jumpToPercentVertical(80);
	double before = read();
	write(14);
	EXPECT_NEAR(read(), before, 0.1);
}

TEST_F(ChatTest, TheHallAsksForItsChannelOnlyWhenItIsKnown)
{
	logIn();
	gUIMgr->show("AllianceMainView");
	wait(1);
	server().dropAfter(0);
	wait(10); // a new login, after which nothing is known for a moment
	// This goes through the calls made before the drop as well as those after it.
	for (const Value &asked : gPexToSDK->argsOf(MehodName_IM_getLatestMessages))
		EXPECT_NE(asked["targetId"], "");
}

TEST_F(ChatTest, WhoIsRemovedFromHisAllianceNoLongerStandsInItsConversation)
{
	logIn();
	gUIMgr->show("ChatView", Value::table({{"groupid", "alliance-10000028"}}));
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	// Checked before the removal, so that the button's absence afterwards is known to come from
	// it.
	EXPECT_TRUE(isShown("btnSend"));
	server::leaveAlliance(server().world(), server().player("player")->uid(), AllianceNoticeOpEnum::KICKOUT_ALLIANCE);
	wait(1);
	EXPECT_FALSE(isShown("btnSend"));
	// The window stays open and falls back to the list of conversations.
	EXPECT_TRUE(isShown("scrollList"));
}

TEST_F(ChatTest, WhoChoosesAnotherLanguageTalksWithThoseWhoSpeakIt)
{
	logIn();
	wait(1);
	// Finds the conversation of the language channel, or gives an empty string if the list holds
	// none.
	auto spoken = [] {
		for (const auto &one : ctrl<DesktopChatCtrl>().getConversations())
			if (one.bizType == "lang")
				return one.targetId;
		return std::string();
	};
	EXPECT_EQ(spoken(), "lang-en");
	// The config is changed first and the controller's request follows; the channel in the list is
	// expected to have changed a second later.
	gConfig->setLanguage("zh-CN", false, true);
	ctrl<PlayerBaseCtr>().requrestLanguageClientSyn();
	wait(1);
	EXPECT_EQ(spoken(), "lang-zh-CN");
	gUIMgr->show("ChatView", Value::table({{"groupid", "lang-zh-CN"}}));
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	gUIMgr->getStackTop()->child<EditBox>("editText")->setString("大家好");
	tap("btnSend");
	wait(10);
	for (const auto &one : ctrl<DesktopChatCtrl>().getConversations())
		if (one.targetId == "lang-zh-CN") {
			ASSERT_TRUE(one.line && !one.line->isOwn) << "a generated lord answers";
			// In UTF-8 each byte of a character beyond ASCII has its top bit set. A Chinese line
			// may begin with 0xE5, and 0xE5 & 0x80 is 0x80; a Latin letter would give 0.
			EXPECT_GT(one.line->content[0] & 0x80, 0) << "in the player's language: " << one.line->content;
		}
}

TEST_F(ChatTest, OnesOwnWordsAreSeenAndWhatIsTypedStaysWithItsConversation)
{
	logIn();
	gUIMgr->show("ChatView", Value::table({{"groupid", "alliance-10000028"}}));
	ASSERT_TRUE(waitFor("ChatWindow"));
	auto field = gUIMgr->getStackTop()->child<EditBox>("editText");
	auto lines = gUIMgr->getStackTop()->child<engine::ScrollView>("scrollLines");
	auto say = [&](const std::string &words) {
		field->setString(words);
		tap("btnSend");
		wait(0.5);
	};
	// Long lines fill the view, so that jumpToTop really leaves the bottom. Otherwise y would be 0
	// below whatever the window did.
	for (int i = 0; i < 12; i++)
		say(std::to_string(i) + std::string(60, ' ') + "and so on");
	lines->jumpToTop();
	say("The last word");
	// One's own words bring the view down to the end, unlike a line from somebody else.
	EXPECT_EQ(lines->getInnerContainerPosition().y, 0);

	// The refusal comes after 1 second and "Next" is typed after half of it, while the answer is
	// still out. The refused words return in front of the new ones, joined by a space.
	server().add({.request = "chatSend", .late = 1, .error = "WRONG_PARAMETER"});
	field->setString("Refused");
	tap("btnSend");
	wait(0.5);
	engine::director().touches().key({.text = "Next"}); // nobody has to tap the field again
	wait(1);
	EXPECT_EQ(field->getString(), "Refused Next");

	server().dropAfter(0);
	wait(10); // the link heals
	EXPECT_TRUE(isShown("btnSend"));
	EXPECT_EQ(field->getString(), "Refused Next");

	tap("btnList");
	wait(0.5);
	tap("tabCastle/btnTab"); // the chat belongs to no tab
	wait(0.5);
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "MainCityView");
	EXPECT_NE(text("chatNode/labLast"), ""); // another lord may have answered
	tap("btnChat");
	wait(1);
	EXPECT_EQ(text("txtTalkName"), "Morning Star");
	// The field is looked up again because the one held above belongs to the window that was
	// closed. What was typed has to come back in the new one.
	EXPECT_EQ(gUIMgr->getStackTop()->child<EditBox>("editText")->getString(), "Refused Next");
}

TEST_F(ChatTest, TheCityFollowsThePlayersAllianceUntilHeChoosesAnotherTalk)
{
	constexpr int64_t ironOath = 10000029, thirdOne = 10000031;
	logIn();
	wait(1);
	server().player("player")->lord().nickname = "D'Arcy";
	// Waits before it reads, so that each check sees the state after the server's answer.
	auto followed = [this] {
		wait(1);
		return getLatestChatTypeInfo()->targetId;
	};
	// Opening a conversation is what counts as choosing it; closing the window again must not undo
	// that.
	auto open = [&](const char *group) {
		gUIMgr->show("ChatView", Value::table({{"groupid", group}}));
		ASSERT_TRUE(waitFor("ChatWindow"));
		wait(1);
		gUIMgr->closeByName("ChatView");
	};
	EXPECT_EQ(followed(), "alliance-10000028");
	ctrl<AllianceCtrl>().exit();
	EXPECT_EQ(followed(), "lang-en");
	open("lang-en"); // there is no other one
	ctrl<AllianceCtrl>().join(ironOath);
	EXPECT_EQ(followed(), "alliance-10000029");
	gUIMgr->show("ChatView");
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	// The apostrophe in the nickname has to reach the label as it is, not as an entity.
	EXPECT_EQ(text("conversationItem/labLast"), "D'Arcy has joined us");
	gUIMgr->closeByName("ChatView");

	// Now there is an alliance beside it, so opening the language channel is a real choice, and it
	// outlasts a restart of the client.
	open("lang-en");
	client->restart();
	logIn();
	EXPECT_EQ(followed(), "lang-en");
	ctrl<AllianceCtrl>().exit();
	wait(1);
	ctrl<AllianceCtrl>().join(thirdOne);
	EXPECT_EQ(followed(), "alliance-10000031") << "a new one is heard";
}

TEST_F(ChatTest, WhatIsOpenedInAPhonesOwnChatStaysChosen)
{
	logIn();
	wait(1);
	engine::device().platform = "android";
	// A phone's chat runs in the SDK, so the client learns of a switch only through this callback,
	// raised here by hand.
	gPexToSDK->event(MethodName_IM_registerOnConversationSwitchedCallback,
					 Value::table({{"targetId", "lang-en"}, {"conversationType", 3}}));
	wait(1);
	test::OtherPlayer lena(server(), "lena"); // who writes for the first time
	// This starts a new conversation with the latest line of all, which still must not displace
	// the chosen one.
	lena.ask("chatSend", Value::table({{"conversationType", 1},
									   {"targetId", std::to_string(server().player("player")->uid())},
									   {"content", "Good morning!"}}));
	wait(1);
	EXPECT_EQ(getLatestChatTypeInfo()->targetId, "lang-en");
}

TEST_F(ChatTest, WhoHasSentALineWithEnterTypesOn)
{
	logIn();
	gUIMgr->show("ChatView", Value::table({{"groupid", "alliance-10000028"}}));
	ASSERT_TRUE(waitFor("ChatWindow"));
	wait(1);
	auto field = gUIMgr->getStackTop()->child<EditBox>("editText");
	auto &touches = engine::director().touches();
	// The field is tapped once, before the loop. The second word is typed without another tap, so
	// sending with Enter must neither take the focus away nor leave "One" in the field.
	tap("editText");
	for (const char *words : {"One", "Two"}) {
		touches.key({.text = words});
		EXPECT_EQ(field->getString(), words);
		touches.key({.code = engine::KeyEvent::enter, .pressed = true});
		wait(0.5);
	}
	EXPECT_EQ(field->getString(), "");
}
