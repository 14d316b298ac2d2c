/*
 * Connects the game with the chat that the native SDK draws. IMInit() hands over the screen's
 * measures, starts the chat and then registers listeners, which keep the unread counts, answer how
 * a message should look, and react to taps and to a change of conversation. Calls that open the
 * chat or change its state first check that it can be shown on this device, server and account.
 * The last conversation is remembered per player, with groups kept apart from the rest, so that
 * the latest messages can be asked for later. Taps lead to a jump within the game or to a player's
 * card.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/JumpDef.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "app/game/mainBars/MainBottomView.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "server/AllianceEnum.h"

// The chat: what the game tells it, and what it hears of it.
namespace game {

namespace {

// Compares width to height in the design and on the screen. A design of 640 by 1136 gives 0.56 and
// a screen of 1536 by 2048 gives 0.75, so that screen is wide.
bool isWideScreen() // wider than the game's design: its height fits
{
	const ScreenMetrics &screen = director().screen();
	return screen.designSize.width / screen.designSize.height < screen.sizeInPixels.width / screen.sizeInPixels.height;
}

// The chat counts in pixels, and from the very edge of a screen with a notch.
double pixels(double height, double Insets::*side)
{
	const ScreenMetrics &screen = director().screen();
	// The scale is taken from the side that the design is fitted to: height on a wide screen,
	// width on others.
	double scale =
		isWideScreen() ? screen.sizeInPixels.height / screen.size.height : screen.sizeInPixels.width / screen.size.width;
	// The inset is added before scaling because it is in the same units as the height. A bar of 60
	// with an inset of 20 and a scale of 2 comes to 160 pixels.
	return (height + screen.insets.*side) * scale;
}

bool isOver(const Value &content, const char *limit)
{
	Value rules = gConfig->getServerTable("teamassist_config")[1];
	// A card made at 1000 with a limit of 600 is over from 1600 on, that moment included. Without
	// the rules nothing counts as over.
	return rules && ctrl<TimeCtrl>().getServerTime() - content["create_time"].toWhole() >= rules[limit].toWhole();
}

} // namespace

bool GameChat::isThere() const
{
	// A desktop has the chat only if its SDK knows the method that opens it.
	return !device().isDesktop() || gPexToSDK->knows(MethodName_IM_startChatUI);
}

// The makers' own test server has several ports, and only one of them knows the phones' chat.
bool GameChat::isOnServerWithout() const
{
	constexpr int portWithChat = 9007;
	// An empty gDF_TestHost turns this check off, and desktops don't take part in it.
	return !device().isDesktop() && !gSvrConfig->gDF_TestHost.empty() && gSvrConfig->ip == gSvrConfig->gDF_TestHost &&
		   gSvrConfig->port != portWithChat;
}

// On phones it is the account's, so there must be one.
bool GameChat::canBeShown() const
{
	return isThere() && !isOnServerWithout() && (device().isDesktop() || gGameSDK->authId != 0);
}

// --- what it is told

void GameChat::IMInit()
{
	constexpr double titleHeight = 60, bottomHeight = 118;
	constexpr int designWidth = 640, designWidthOfTablets = 1050;
	// A screen with a real width of 768 is over 640 and counts as a tablet, so the chat is laid
	// out for a width of 1050.
	bool isTablet = director().screen().realSize.width > designWidth;
	gPexToSDK->Pex2SDK(MethodName_IM_setAdaptParams,
					   Value::table({{"isDesignWidth", true}, {"designDpsize", isTablet ? designWidthOfTablets : designWidth}}));
	gPexToSDK->Pex2SDK(MethodName_IM_setTitleBarHeight, Value::table({{"height", pixels(titleHeight, &Insets::top)}}));
	gPexToSDK->Pex2SDK(MethodName_IM_setBottomHeight, Value::table({{"height", pixels(bottomHeight, &Insets::bottom)}}));
	gPexToSDK->Pex2SDK(MethodName_IM_init);

	auto listenTo = [](const char *method, const char *name, std::function<void(const Value &args)> heard) {
		gGameSDK->safeCall(GameSDK::listener(method, std::move(heard)), name);
	};
	listenTo(MethodName_IM_registerParseMessageContentCallback, "IMParseMessageContentListener",
			 [this](const Value &args) { parse(args); });
	listenTo(MethodName_IM_registerDidSelectMessageItemCallback, "IMDidSelectMessageItemListener",
			 [this](const Value &args) { select(args); });
	listenTo(MethodName_IM_registerUnreadMessageCountCallback, "IMUnreadMessageCountListener", [this](const Value &args) {
		unreadCount_ = args["count"].toInt();
		tellUnread();
	});
	listenTo(MethodName_IM_registerOnUnreadCountChangedCallback, "IMUnreadMessageJsonListener", [this](const Value &args) {
		// Cloned because unread_ is kept after the callback has ended and must not change along
		// with the SDK's table.
		unread_ = args.clone();
		tellUnread();
	});
	listenTo(MethodName_IM_registerPortraitCallback, "IMPortraitListener", [](const Value &args) {
		if (args["gameUid"])
			gGameSDK->safeCall(tabPlayerCard(args["gameUid"].toWhole()), "openFriendMessageView");
	});
	listenTo(MethodName_IM_registerOnConversationSwitchedCallback, "ConversationSwitchedListener", [](const Value &args) {
		// Stored first, because getMainLatestMessage() reads the remembered group to know which
		// conversation to ask about.
		cacheLatestChatTypeInfo(args["conversationType"].toInt(), args["targetId"].toText());
		getMainLatestMessage(1);
	});
	gPexToSDK->Pex2SDK(MehodName_IM_setShowBlack, Value::table({{"isShow", true}}));
}

// The SDK tells all counts one after another; who listens hears of them once.
void GameChat::tellUnread()
{
	gGameSDK->safeCall(flow([](Context &) -> Flow<> {
						   co_await g_t::delay(0);
						   send("MESSAGE_SDK_IM_UNREAD_MESSAGE");
					   }),
					   "IMUnreadMessage");
}

void GameChat::IMOffline()
{
	gPexToSDK->Pex2SDK(MehodName_IM_offline);
}

void GameChat::IMStartChatUI(int chatType, const std::string &targetId)
{
	// This has to come before canBeShown(), which is false on such a server too and would tell the
	// player to log in instead.
	if (isOnServerWithout())
		return ZadaDShowMsgTip(i18nt("需要连接到SDK测试服才能正常使用IM功能"));
	if (!canBeShown())
		return ZadaDShowMsgTip(i18nt("需要使用sdk登陆后才能正常使用IM功能"));
	// The SDK gets a target in every case: an empty one is sent as the text "nil".
	gPexToSDK->Pex2SDK(MethodName_IM_startChatUI,
					   Value::table({{"chatUIType", chatType}, {"targetId", targetId.empty() ? "nil" : targetId}}));
}

void GameChat::IMSetChatUIStatus(const std::string &status, bool isTabEvent)
{
	// Unlike IMStartChatUI() it gives no message when there is no chat, as nobody has asked to see
	// one.
	if (canBeShown())
		gPexToSDK->Pex2SDK(MethodName_IM_setChatUIStatus, Value::table({{"status", status}, {"isTabEvent", isTabEvent}}));
}

void GameChat::IMDestroyChatUI()
{
	gPexToSDK->Pex2SDK(MethodName_IM_destroyChatUI);
}

void GameChat::putAway()
{
	if (gSDKMgr->isBaseVersionLessThan("1.11.001")) // which can't hide it
		IMDestroyChatUI();
	else
		IMSetChatUIStatus("hidden");
}

double GameChat::getToastOffset()
{
	// The cheat flag moves the toast from its usual place, so a toastOffset of 20 puts it at 545
	// on Android.
	return (device().platform == "android" ? 525 : 155) + gGlobalVal->gCheatFlag["toastOffset"].toReal();
}

void GameChat::showToast(const std::string &content, std::optional<double> offsetY, double duration)
{
	// The offset is given in the game's units from the top, so it goes through pixels() like the
	// bars' heights. Position and duration are both sent as texts.
	gPexToSDK->Pex2SDK(MehodName_IM_showToast,
					   Value::table({{"content", content},
									 {"y", std::to_string(pixels(offsetY.value_or(getToastOffset()), &Insets::top))},
									 {"duration", std::to_string(duration)}}));
}

void GameChat::showAppStyleToast(const std::string &content)
{
	gPexToSDK->Pex2SDK(MethodName_IM_showAppStyleToast, Value::table({{"content", content}}));
}

// --- what it is asked

Value GameChat::getConversationList() const
{
	auto response = gPexToSDK->Pex2SDK(MethodName_IM_getConversationList);
	// A refused or empty answer becomes an empty list, so callers can go through it without a
	// check.
	return response.code == ZVKPexToSDK::accepted && response.data ? response.data : Value::list();
}

bool GameChat::IMGetMuteStatus() const
{
	auto response = gPexToSDK->Pex2SDK(MethodName_IM_getMuteStatus);
	// If the SDK doesn't accept the question, the player counts as not muted.
	return response.code == ZVKPexToSDK::accepted && response.data == 1;
}

// --- the last conversation

namespace {

// The pair of settings under which one conversation is remembered, its type and its target.
struct KeptNews {
	const char *type, *target;
};
constexpr KeptNews ofGroup{"chat_latest_group_type_cache-integer", "chat_latest_group_target_cache-string"},
	ofOthers{"chat_latest_type_cache-integer", "chat_latest_target_cache-string"};

std::optional<LatestChat> kept(const KeptNews &keys)
{
	Value type = ZadaDConfigGet(keys.type, {.byUID = true}), target = ZadaDConfigGet(keys.target, {.byUID = true});
	// Empty only if neither half was ever stored. One half alone still gives a conversation.
	if (type.isNothing() && target.isNothing())
		return {};
	return LatestChat{type.toInt(), target.toText()};
}

} // namespace

void cacheLatestChatTypeInfo(int chatType, const std::string &targetId)
{
	// A private chat must not overwrite the remembered group, since the main screen's messages are
	// asked for by that group.
	const KeptNews &keys = chatType == GameChat::Kind::Group ? ofGroup : ofOthers;
	ZadaDConfigSet(keys.type, chatType, {.byUID = true});
	ZadaDConfigSet(keys.target, targetId, {.byUID = true});
}

std::optional<LatestChat> getLatestChatTypeInfo()
{
	return kept(ofGroup);
}

// Despite its name it gives the last conversation that wasn't a group. Groups are found by
// getLatestChatTypeInfo().
std::optional<LatestChat> getRealLatestChatTypeInfo()
{
	return kept(ofOthers);
}

// --- what it tells

Tab GameChat::tabVisibleListener()
{
	return GameSDK::listener(MethodName_IM_registerIMVisibleCallback, [](const Value &args) {
		const Value isVisible = args["isIMVisible"];
		// Only a plain false counts as hidden. A message without the field must not change the
		// bar.
		if (isVisible.isBool() && !isVisible)
			if (auto bar = gUIMgr ? gUIMgr->get<MainBottomView>() : ViewRef<MainBottomView>())
				bar->setIMForeActive();
	});
}

// It asks how to show a message.
void GameChat::parse(const Value &args)
{
	std::string text = formatAlianceMessage(args["content"].toText()).text;
	// The formatted text is JSON only for cards. The status becomes 1 when the card itself says
	// so, as a request for help does once its time has run out, and stays 0 for notices and
	// ordinary messages.
	auto card = Json::decode(text);
	int status = card && card.value["status"] == 1;
	gPexToSDK->Pex2SDK(MethodName_IM_parsedMessageContent,
					   Value::table({{"messageUid", args["messageUid"]}, {"showContent", text}, {"status", status}}));
}

// Somebody has tapped a message.
void GameChat::select(const Value &args)
{
	Value content = args["content"];
	// The content comes either as a table or as JSON text, and from here on both are read alike.
	if (content.isText())
		content = Json::decode(content.text()).value;
	auto &jump = ctrl<SystemJumpCtrl>();
	if (content["imType"] == ImNoticeEnum::Alliance_Notice) {
		if (content["opType"] == AllianceNoticeOpEnum::ALLIANCE_RECRUIT)
			jump.JumpTo(
				JumpDef::JumpID::ALLIANCE,
				Value::table({{"byIM", true}, {"aid", content["aid"].toWhole()}, {"allianceName", content["allianceName"]}}));
		// Notices of other kinds end here too, so a tap on them does nothing.
		return;
	}
	bool isRequest = content["bizType"] == "201";
	if (isRequest || content["bizType"] == "202") {
		constexpr int usualLevel = 10;
		Value rules = gConfig->getServerTable("teamassist_config")[1];
		// Without the rules the limit is 0 and nobody is turned away. With rules that lack
		// levelLimit it is 10, so a player of level 9 is refused and one of level 10 gets in.
		int level = rules ? rules["levelLimit"].toInt(usualLevel) : 0;
		// Time is checked before level, so a low player who taps an old request hears that it is
		// over. The level matters for requests only, not for results.
		if (isOver(content, "assistLimitTime"))
			ZadaDShowMsgTip(i18nt(isRequest ? 930060 : 930061));
		else if (isRequest && ctrl<PlayerBaseCtr>().getLevel() < level)
			ZadaDShowMsgTip(i18nt(930069, {{"num", level}}));
		else
			jump.JumpTo(isRequest ? JumpDef::JumpID::ASSISTTROOP : JumpDef::JumpID::ASSISTRESULY,
						Value::table({{"content", content}, {"isOpenByIM", true}}));
		return;
	}
	if (content["uid"])
		gGameSDK->safeCall(tabPlayerCard(content["uid"].toWhole()), "SelectMessage_openFriendMessageView");
}

static Flow<> showPlayerCard(Context &c, int64_t uid)
{
	constexpr double patience = 10;
	Value asked = Value::table({{"uid", uid}});
	RequestResult result = co_await c.call("info", gGameServer->tabRequest("playeInfoGet", asked, patience));
	// Nothing is opened on a failure, so the player isn't left with an empty box.
	if (result.code != 0) {
		ZadaDShowMsgTip(i18nt("玩家信息查询失败"));
		co_return;
	}
	// The box is opened with waits set and gets its data by the message that follows. Sent the
	// other way round, the message would go out before the box is there to hear it.
	gUIMgr->showBox<PlayerInfoView>({.uid = uid, .waits = true});
	send("MESSAGE_PLAYER_MESSAGE_INFO",
		 {{"playeInfo", result.content["playeInfo"]}, {"strongLineup", result.content["strongLineup"]}});
}

Tab tabPlayerCard(int64_t uid)
{
	// The coroutine takes uid as a parameter and so keeps its own copy while it waits for the
	// server.
	return flow([uid](Context &c) { return showPlayerCard(c, uid); });
}

} // namespace game
