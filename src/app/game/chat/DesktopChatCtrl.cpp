/*
 * Holds the conversations with their unread counts as the server tells them, and answers the chat
 * methods that the game calls through the bridge. A pushed line updates its conversation, goes to
 * the game as an event and, if that conversation is open, has its history fetched again for the
 * window. The open target is shared by these paths: it decides whether a line counts as read and
 * where typed text is sent. An unknown conversation isn't pieced together here; the whole list is
 * asked for again.
 */
#include "app/game/chat/DesktopChatCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/chat/ChatWindow.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

#include <algorithm>

namespace game {

const Controller<DesktopChatCtrl> desktopChatCtrlEntry{"DesktopChatCtrl", Stage::EARLY};

ChatLine ChatLine::from(const Value &told)
{
	auto line = fromRecord<ChatLine>(told);
	// Such a line carries a text's id, not the text. It is looked up on arrival, so the code after
	// this handles ready text.
	if (line.isText)
		line.content = i18n(line.content);
	return line;
}

// Typed text with a brace gets an invisible character in front, so "{}" written by a player can't
// be read as JSON on the other side. Cards go out unchanged.
std::string ChatLine::readable() const
{
	constexpr const char *invisible = "\u200b";
	return isCard || content.find('{') == std::string::npos ? content : invisible + content;
}

void DesktopChatCtrl::onMessageRegister()
{
	push("chatNew", [this](const Value &content) { take(ChatLine::from(content["line"]), content["unread"].toInt()); });
	for (const char *message : {"MESSAGE_ALLIANCE_DATA", "MESSAGE_ALLIANCE_KICKEDOUT", "MESSAGE_ALLIANCE_EXIT_SUCCEED"})
		listen(message, [this](const Value &) { // another alliance has another channel
			// Several of these messages may report the same change; the list is asked for only if
			// the channel differs from the last one seen.
			if (std::string now = ctrl<AllianceCtrl>().getChannelID(); std::exchange(channel_, now) != now)
				askConversations();
		});
	listen("MESSAGE_CHAT_LANGUAGE", [this](const Value &) { askConversations(); }); // so has another language
}

void DesktopChatCtrl::resetData(bool backToLogin)
{
	conversations_.clear();
	if (backToLogin) // not when the link has only been lost
		drafts_.clear();
	isMuted_ = false;
	// Without a channel on record, the next alliance data that brings one asks for the
	// conversations again.
	openTarget_ = channel_ = "";
}

void DesktopChatCtrl::askConversations()
{
	request("chatConversations", Value::table(), [this](const Value &content) {
		conversations_.clear();
		for (const Value &told : content["conversations"].items()) {
			conversations_.push_back(fromRecord<Conversation>(told));
			// The line goes through ChatLine::from, which looks up a text's id; reading the record
			// alone wouldn't.
			if (told["line"])
				conversations_.back().line = ChatLine::from(told["line"]);
		}
		isMuted_ = content["isMuted"].toBool();
		// Both steps need the complete list: the first picks the group from it, the second adds up
		// its counts and has the window drawn.
		followGroup();
		tellUnread();
	});
}

static constexpr const char *isChosen = "chat_group_chosen-bool"; // the group that was looked at last; else it was proposed

void DesktopChatCtrl::chooseGroup()
{
	if (ctrl<AllianceCtrl>().isJoinAlliance()) // else there is but one
		ZadaDConfigSet(isChosen, true, {.byUID = true});
}

// The group whose talk the player follows: the one that he has chosen, else his alliance.
void DesktopChatCtrl::followGroup()
{
	std::vector<Conversation> groups;
	std::ranges::copy_if(conversations_, std::back_inserter(groups),
						 [](auto &one) { return one.conversationType == ZVKPexSDKEnum::IMChatUIType::Group; });
	if (groups.empty())
		return;
	auto last = getLatestChatTypeInfo();
	auto isLast = [&](const Conversation &one) { return last && one.targetId == last->targetId; };
	bool hasChosen = !device().isDesktop() || // a phone's own chat has told what he opened there
					 ZadaDConfigGet(isChosen, {.byUID = true}).toBool();
	// A choice holds while there are several groups and the chosen one is among them. Take an
	// alliance A and a language group L: if the player chose L, it stays.
	if (hasChosen && groups.size() > 1 && std::ranges::any_of(groups, isLast))
		return;
	// When the choice has lapsed, the mark is taken back. If the player leaves A, only L remains
	// and is followed without counting as chosen, so a new alliance that comes first in the list
	// takes over later.
	if (hasChosen)
		ZadaDConfigSet(isChosen, false, {.byUID = true});
	if (const Conversation &first = groups.front(); !isLast(first))
		gPexToSDK->event(MethodName_IM_registerOnConversationSwitchedCallback,
						 Value::table({{"targetId", first.targetId}, {"conversationType", first.conversationType}}));
}

static Value messageOf(const ChatLine &line);

// The game hears of the line before the conversation is looked up, so it learns of lines from
// strangers too. For a known conversation the server's count is taken over, unless it is the open
// one, whose count stays 0; opening that again fetches the lines with the new one.
void DesktopChatCtrl::take(const ChatLine &line, int unread)
{
	gPexToSDK->event(MethodName_IM_registerLatestMessagesCallback, Value::table({{"messages", Value::list({messageOf(line)})}}));
	bool isRead = line.targetId == openTarget_;
	auto known =
		std::find_if(conversations_.begin(), conversations_.end(), [&](auto &one) { return one.targetId == line.targetId; });
	if (known == conversations_.end())
		return askConversations(); // somebody writes for the first time
	known->line = line;
	known->unread = isRead ? 0 : unread;
	tellUnread();
	if (isRead)
		open(openType_, openTarget_);
}

// Tells the counts in two forms, the sum and one number per target: with 2 and 3 unread the first
// says 5. The message at the end makes the window draw its list.
void DesktopChatCtrl::tellUnread()
{
	Value counts = Value::table();
	int64_t all = 0;
	for (const Conversation &one : conversations_) {
		counts.set(one.targetId, one.unread);
		all += one.unread;
	}
	gPexToSDK->event(MethodName_IM_registerUnreadMessageCountCallback, Value::table({{"count", all}}));
	gPexToSDK->event(MethodName_IM_registerOnUnreadCountChangedCallback, counts);
	send("MESSAGE_CHAT_CONVERSATIONS");
}

void DesktopChatCtrl::history(const Owner &owner, int type, const std::string &targetId, int count,
							  std::function<void(const std::vector<ChatLine> &)> done)
{
	// Decided when the request leaves; what the player opens while it runs doesn't change it.
	bool isRead = targetId == openTarget_;
	gGameServer->request(
		owner, "chatHistory",
		Value::table({{"conversationType", type}, {"targetId", targetId}, {"count", count}, {"isRead", isRead}}),
		[done = std::move(done)](const Value &content, int code) {
			// done runs on success only and isn't called with an error.
			if (code != 0)
				return;
			std::vector<ChatLine> lines;
			for (const Value &told : content["lines"].items())
				lines.push_back(ChatLine::from(told));
			done(lines);
		},
		!isRead); // nobody waits for a preview
}

// Remembers what is being read and asks for its lines. With an empty target it stops after the
// first part, and from then on no conversation counts as open.
void DesktopChatCtrl::open(int type, const std::string &targetId)
{
	openType_ = type;
	openTarget_ = targetId;
	if (targetId.empty())
		return;
	// The count falls to 0 without waiting for the server, and the others are told only if it
	// wasn't 0 already.
	for (Conversation &one : conversations_)
		if (one.targetId == targetId && std::exchange(one.unread, 0))
			tellUnread();
	constexpr int shown = 50;
	history(*this, type, targetId, shown, [this, targetId](const std::vector<ChatLine> &lines) {
		send("MESSAGE_CHAT_LINES", {{"targetId", targetId}, {"lines", toRecord(lines)}});
		// A conversation that the player has just begun isn't in the list, so the list is asked
		// for once its history has come.
		if (std::none_of(conversations_.begin(), conversations_.end(), [&](auto &one) { return one.targetId == targetId; }))
			askConversations(); // a new one
	});
}

// The text goes to whatever is open at this moment, so open must have been called before. The
// callback gets the code if the server refuses.
void DesktopChatCtrl::say(const std::string &text, std::function<void(int code)> refused)
{
	request("chatSend", Value::table({{"conversationType", openType_}, {"targetId", openTarget_}, {"content", text}}), {},
			std::move(refused));
}

void DesktopChatCtrl::share(const Value &args, std::function<void(int code)> done)
{
	// Just these three fields are sent on, whatever else the caller's table holds.
	Value card = Value::table(
		{{"conversationType", args["conversationType"]}, {"targetId", args["targetId"]}, {"content", args["content"]}});
	// One callback serves both outcomes: 0 for success, the server's code otherwise.
	request("chatShare", card, [done](const Value &) { done(0); }, done);
}

// --- behind the bridge

static Value messageOf(const ChatLine &line) // as the SDK gives it to the game
{
	constexpr int64_t milliseconds = 1000;
	return Value::table({{"targetId", line.targetId},
						 {"chatUIType", line.conversationType},
						 {"content", base64Encode(line.readable())},
						 {"name", base64Encode(line.name)},
						 {"timestamp", line.time * milliseconds + line.id % milliseconds},
						 {"timeInterval", std::max<int64_t>(0, ctrl<TimeCtrl>().getServerTime() - line.time) * milliseconds}});
}

namespace {

using Response = ZVKPexToSDK::Response;

Value conversationList()
{
	Value all = Value::list();
	for (const auto &one : ctrl<DesktopChatCtrl>().getConversations()) {
		Value language =
			one.bizType == "lang" ? allianceRead::getLanguageText(allianceRead::getLanguageIDByName(one.name)) : Value();
		// This table is packed as JSON text inside the entry below. A headID of 7 gives
		// "icon_7.png", and 0 gives an empty avatar.
		Value info = Value::table({{"name", language ? i18n(language) : one.name},
								   {"avatar", one.headID ? "icon_" + std::to_string(one.headID) + ".png" : ""},
								   {"avatarFrameId", one.headFrameID},
								   {"imageHeadID", one.imageHeadID}});
		all.push(Value::table({{"conversationType", one.conversationType},
							   {"targetId", one.targetId},
							   {"bizType", one.bizType},
							   {"info", Json::encode(info)}}));
	}
	return all;
}

void addChat(ZVKPexToSDK &sdk)
{
	// These are accepted and do nothing. The callbacks among them have nothing to set up here, as
	// the events are raised directly where things happen.
	for (const char *name :
		 {MethodName_IM_init, MethodName_IM_setBottomHeight, MethodName_IM_setTitleBarHeight, MethodName_IM_setAdaptParams,
		  MehodName_IM_offline, MehodName_IM_setShowBlack, MehodName_IM_setTempAddress,
		  MethodName_IM_registerParseMessageContentCallback, MethodName_IM_registerDidSelectMessageItemCallback,
		  MethodName_IM_registerUnreadMessageCountCallback, MethodName_IM_registerOnUnreadCountChangedCallback,
		  MethodName_IM_registerPortraitCallback, MethodName_IM_registerIMVisibleCallback,
		  MethodName_IM_registerOnConversationSwitchedCallback, MethodName_IM_registerLatestMessagesCallback})
		sdk.add(name, [](auto, auto &) { return Response(); });
	for (const char *name : {MehodName_IM_showToast, MethodName_IM_showAppStyleToast})
		sdk.add(name, [](auto, const Value &args) { return DesktopChat::showToast(args["content"].toText()), Response(); });
	sdk.add(MethodName_IM_getConversationList, [](auto, auto &) { return Response{.data = conversationList()}; });
	sdk.add(MethodName_IM_getMuteStatus, [](auto, auto &) { return Response{.data = int(ctrl<DesktopChatCtrl>().isMuted())}; });
	sdk.add(MethodName_IM_startChatUI, [](auto, const Value &args) {
		// The caller may write a missing target as the word "nil"; that opens the list, like an
		// empty one.
		std::string target = args["targetId"].toText();
		return DesktopChat::show(args["chatUIType"].toInt(), target == "nil" ? "" : target), Response();
	});
	sdk.add(MethodName_IM_setChatUIStatus,
			[](auto, const Value &args) { return DesktopChat::setVisible(args["status"] == "show"), Response(); });
	sdk.add(MethodName_IM_destroyChatUI, [](auto, auto &) { return DesktopChat::destroy(), Response(); });
	sdk.add(MethodName_IM_parsedMessageContent, [](auto, const Value &args) {
		// messageUid is the line's id that the window sent when it asked, and by it the window
		// files the answer.
		send("MESSAGE_CHAT_PARSED", {{"id", args["messageUid"]}, {"content", args["showContent"]}, {"status", args["status"]}});
		return Response();
	});
	sdk.add(MehodName_IM_getLatestMessages, [&sdk](auto session, const Value &args) {
		auto &chat = ctrl<DesktopChatCtrl>();
		chat.history(chat, args["conversationType"].toInt(), args["targetId"].toText(), args["count"].toInt(),
					 [&sdk, session](const std::vector<ChatLine> &lines) {
						 Value messages = Value::list();
						 for (const ChatLine &line : lines)
							 messages.push(messageOf(line));
						 sdk.answer(session, Value::table({{"messages", messages}}));
					 });
		// This empty response only ends the call. The messages follow through answer with the same
		// session, once the server has sent the history.
		return Response();
	});
	sdk.add(MethodName_IM_sendShareMessage, [&sdk](auto session, const Value &args) {
		static constexpr int refused = 102;
		ctrl<DesktopChatCtrl>().share(args, [&sdk, session](int code) {
			// Whatever code the server gave, the caller sees the same errorCode, 102.
			sdk.answer(session,
					   code ? Value::table({{"result", "fail"}, {"errorCode", refused}}) : Value::table({{"result", "success"}}));
		});
		return Response();
	});
}
const DesktopPart chat{addChat};

} // namespace

} // namespace game
