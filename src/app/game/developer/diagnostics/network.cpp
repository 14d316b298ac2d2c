/*
 * Four developer screens probe the links that the client depends on, each entered under its name
 * by a Screen constant. The echo screen runs a loop: a turn first draws what earlier turns have
 * found and then sends a new text, while answers come in between and update the counts for the
 * next drawing. The area screen asks one web page and waits for it in a coroutine. The chat screen
 * hands requests to the SDK and takes group messages as events. The reconnect screen reads its
 * values from a controller at every refresh.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/chat/ChatView.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/TestReconnectCtrl.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// What is wrong with a link: to the game server, to the web, to the chat; and what a screen must do when one has come back.
namespace game::developer {

namespace {

// Joins the md5 of 5 to 15 short random parts, so that texts can differ in length as well as in
// content from one echo to the next.
std::string randomText()
{
	constexpr std::pair<char, char> ranges[] = {{'0', '9'}, {'A', 'Z'}, {'a', 'z'}};
	std::string all;
	for (int parts = randomWhole(5, 15); parts > 0; parts--) {
		std::string part;
		for (int length = randomWhole(1, 5); length > 0; length--) {
			auto [first, last] = ranges[randomWhole(0, 2)];
			part += char(randomWhole(first, last));
		}
		all += md5(part);
	}
	return all;
}

// Sends a text to the game server each second, compares what comes back, and says what is wrong where nothing does.
class testEchoProtocol : public testPanel {
public:
	explicit testEchoProtocol(Node &layout) : testPanel(layout) { child<Button>("btnBack")->setCheckReconnect(false); }

	void onShow(bool) override
	{
		c().stop("startEcho"); // shown again after another screen has covered it
		// s1 sends and then calls s0, a wait of one second, before its next turn; so now_, which
		// echo() raises by one, serves as a clock in seconds.
		c().call("startEcho", Tab{{"s1", [this](Context &context) {
									   echo();
									   context.call("s0", g_t::delay(1));
								   }}});
	}

private:
	void echo()
	{
		// Raised before verdict() is drawn, which is why that subtracts 1: the text of this second
		// isn't sent yet and can't have been answered.
		now_++;
		child<Label>("labMutual")->setString(format("统计次数 发送/接收：%s/%s", {sendCount, receiveCount}));
		child<Label>("labCompared")->setString(format("对比次数 相同/不同：%s/%s", {sameCount, differentCount}));
		child<Label>("labVerdict")->setString(verdict());
		std::string sent = randomText();
		child<Label>("labSend")->setString(sent);
		Value order = Value::table({{"cmd", "echo"}, {"args", Json::encode(Value::table({{"val", sent}}))}});
		// The text and its second are copied into the callback, since a newer text may be on its
		// way and now_ may have moved on when the answer comes.
		if (gGameServer && gGameServer->isServerLogined)
			gGameServer->request(*this, "cheat", order, [this, sent, when = now_](const Value &content, int code) {
				onAnswer(sent, content, code, when);
			});
		sendCount++;
	}

	void onAnswer(const std::string &sent, const Value &content, int code, int when)
	{
		receiveCount++;
		refusal_ = code;
		// A late answer must not set the clock back: after answers to seconds 5 and then 4,
		// answered_ stays 5.
		answered_ = std::max(answered_, when);
		// An answer without val shows as NULL and, since sent is made of md5 sums, counts as
		// different.
		Value val = Json::decode(content["result"].toText()).value["val"];
		std::string received = val ? val.toText() : "NULL";
		child<Label>("labReceive")->setString(received);
		(md5(received) == md5(sent) ? sameCount : differentCount)++;
	}

	std::string verdict() const
	{
		// With no answer at all the fourth turn gives 4 - 1 - 0 = 3, the first value above 2, and
		// the verdict turns to silence; with each answer back before the next turn it stays 0.
		int silent = now_ - 1 - answered_; // seconds for which nothing has come back
		// The first cause that holds wins, so the order matters: a lost connection hides silence,
		// and silence hides the code of an older answer. differentCount isn't reset, so one
		// mismatch stays in the verdict whenever nothing above it applies.
		return !gGameServer || !gGameServer->isServerConnected ? "没有连接到服务器"
			   : !gGameServer->isServerLogined                 ? "已连接，但还没有登录"
			   : silent > 2                                    ? format("服务器%d秒没有回答：链路中断或服务器繁忙", {silent})
			   : refusal_                                      ? format("服务器拒绝了请求（%d）：这个账号不是开发者", {refusal_})
			   : differentCount                                ? "收到的数据与发送的不同"
															   : "链路正常";
	}

	int sendCount = 0, receiveCount = 0, sameCount = 0, differentCount = 0;
	int now_ = 0, answered_ = 0; // seconds; when the latest text that came back was sent
	int refusal_ = 0;
};
const Screen<testEchoProtocol> echo{"testEchoProtocol"};

// Where the web thinks that this device is.
class testAreaView : public TextPanel {
public:
	using TextPanel::TextPanel;

	void onShow(bool) override
	{
		// Ends an earlier question that may still be waiting, so that two don't write to the same
		// text.
		c().stop("seq");
		c().call("seq", flow(this, &testAreaView::ask));
	}

private:
	Flow<> ask(Context &context)
	{
		std::string address = developerValue("areaPage");
		showText("发送:" + address);
		Value answer = co_await context.call("s2", g_t::tabHttpGet(address));
		bool isAnswered = bool(answer["response"]);
		showText("发送:" + address + "\n\n接收:" + Json::encode(answer) +
				 (isAnswered ? "" : "\n\n没有应答：没有网络，或地址不对"));
	}
};
const Screen<testAreaView> area{"testAreaView"};

// The chat: another server for a while, what a tap on its messages opens, and what was said last.
class testIMSDKView : public testPanel {
public:
	explicit testIMSDKView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child<EditBox>("urlEditBox")->addEditBoxEventListener([](EditBox &, EditBoxEvent event) {
			// Indexed by the event's value, so the names must follow the order of EditBoxEvent and
			// cover all of it.
			constexpr const char *names[] = {"began", "changed", "ended", "return"};
			log(std::string("urlEditBox: ") + names[size_t(event)]);
		});
		on("btn_TestIMurl", [this] {
			std::string typed = child<EditBox>("urlEditBox")->getString();
			// Cuts blanks off both ends: with two spaces, "a b" and a tab, first is 2 and last is
			// 4, so 3 characters are kept. A field with nothing but blanks gives npos and sends
			// nothing.
			auto first = typed.find_first_not_of(" \t"), last = typed.find_last_not_of(" \t");
			if (first != typed.npos)
				gPexToSDK->Pex2SDK(MehodName_IM_setTempAddress,
								   Value::table({{"shortUrl", typed.substr(first, last - first + 1)}}));
		});
		on("btnTest", [] {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE,
										  Value::table({{"byIM", true}, {"aid", 10000028}, {"allianceName", "agdmgw"}}));
			gGameFlowContext->callTabOnUIContext(tabPlayerCard(1000016), "openFriendMessageView", true);
		});
		on("btnLeave", [] { // when this has closed, the chat below stays as the phone has it
			if (auto open = gUIMgr->get<ChatView>())
				open->setNotShowIMOnShow(true);
		});
		on("btnLatest", [] {
			std::string channel = ctrl<AllianceCtrl>().getChannelID();
			gGameSDK->safeCall(getLatestMessages(channel, GameChat::Kind::Group, 3), "testLatestMessages");
		});
		// Each event replaces the whole text, so the label holds the messages of the latest event
		// only.
		listen("MESSAGE_SDK_NEW_IM_GROUP_MESSAGE", [this](const Value &told) {
			std::string text;
			for (const Value &message : told["messages"].items())
				text += message["name"].toText() + ": " + message["content"].toText() + "\n";
			child<Label>("labLatest")->setString(text);
		});
	}
};
const Screen<testIMSDKView> chat{"testIMSDKView"};

// How a screen stays right when the link comes back: it fills itself anew in onRestore().
class testReconnectView : public testPanel {
public:
	explicit testReconnectView(Node &layout) : testPanel(layout)
	{
		// Here the labels are filled straight after the call; the server's value has to wait for
		// MESSAGE_TEST_USER_VALUE, which is why btnAddValue2 doesn't refresh by itself.
		on("btnAddValue1", [this] {
			log("添加本地值");
			ctrl<TestReconnectCtrl>().reqAddTestValue();
			refresh();
		});
		on("btnAddValue2", [] {
			log("请求添加服务端值");
			ctrl<TestReconnectCtrl>().reqAddUserValue();
		});
		on("btnReconnect", [] { gGameFlowContext->doReConnect(); });
		refresh();
	}
	void onMessageListener() override
	{
		listen("MESSAGE_TEST_USER_VALUE", [this] { refresh(); });
	}
	void onRestore() override
	{
		log("testReconnectView:onRestore 断线重连后刷新界面");
		refresh();
	}

private:
	void refresh()
	{
		auto &values = ctrl<TestReconnectCtrl>();
		child<Label>("lab1")->setString("本地值:" + std::to_string(values.getTestValue()));
		child<Label>("lab2")->setString("服务端值:" + std::to_string(values.getUserValue()));
		log("保护变量1:" + std::to_string(values.myProtectValue1) + " 保护变量2:" + std::to_string(values.myProtectValue2));
	}
};
const Screen<testReconnectView> reconnect{"testReconnectView"};

} // namespace

} // namespace game::developer
