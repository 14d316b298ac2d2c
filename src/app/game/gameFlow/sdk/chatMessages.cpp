/*
 * Turns the chat's JSON records into readable text, and fetches and spreads the latest messages. A
 * record has two looks: a full card or notice for the chat itself, and a single line for previews
 * within the game. Latest messages come as answers to a request or from a listener; they are
 * cloned, sorted by timestamp, decoded and sent on as game messages, oldest first for the alliance
 * and newest first for the main screen. Requests for help and their results are also built and
 * shared here, in the same form that the formatting reads back.
 */
#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/base/Format.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "server/AllianceEnum.h"

#include <algorithm>

// What notices and cards of the chat look like, and the last messages for who shows some of them.
namespace game {

namespace {

constexpr const char *helpRequest = "201", *helpResult = "202";

// Files that the chat draws by itself.
std::string nativePath(const std::string &name)
{
	std::string path = files().fullPath("res/nativeShare/" + name);
	constexpr std::string_view packed = "assets/";
	bool isPacked = device().platform == "android" && path.starts_with(packed);
	return isPacked ? "file:///android_asset/" + path.substr(packed.size()) : path;
}

// The text that a record names by its id, which may be written as a text.
std::string textOfId(const Value &id, const Value &arguments = {})
{
	// A text such as "930050", as sendCard() writes it, is turned into its number here. Zero means
	// that no text is named and gives an empty one.
	int64_t number = id.toWhole();
	return number ? i18n_rich_html(number, arguments) : "";
}

std::string centred(const std::string &text)
{
	return device().platform == "android" ? text : R"(<span style="text-align: center; border-radius: 5;" >)" + text + "</span>";
}

// --- notices of an alliance: one text in a line, one in the chat

struct Notice {
	int opType, preview, card;
};
// A kind of notice without an entry here comes out as an empty text, so a new one needs its two
// text ids in this table.
constexpr Notice notices[] = {
	{AllianceNoticeOpEnum::CHANGE_ICON, 811019, 811001},          {AllianceNoticeOpEnum::CHANGE_DESC, 811020, 811002},
	{AllianceNoticeOpEnum::CHANGE_NOTICE, 811021, 811003},        {AllianceNoticeOpEnum::CHANGE_VERIFY, 811022, 811004},
	{AllianceNoticeOpEnum::CHANGE_TROPHY_LIMIT, 811023, 811005},  {AllianceNoticeOpEnum::CHANGE_ALLIANCE_INFO, 811032, 811018},
	{AllianceNoticeOpEnum::CHANGE_LANGUAGE, 811035, 811034},      {AllianceNoticeOpEnum::SET_MEMBER_POSITION, 811024, 811006},
	{AllianceNoticeOpEnum::CREATE_ALLIANCE, 811039, 811044},      {AllianceNoticeOpEnum::JOIN_ALLIANCE, 811036, 811041},
	{AllianceNoticeOpEnum::EXIT_ALLIANCE, 811037, 811042},        {AllianceNoticeOpEnum::KICKOUT_ALLIANCE, 811038, 811043},
	{AllianceNoticeOpEnum::CHANGE_ALLIANCE_NAME, 811040, 811045}, {AllianceNoticeOpEnum::IMPEACH_LEADER, 811056, 811062}};

// One table of arguments serves all the notices, whichever of the fields a record has. Languages
// and positions that aren't found become empty texts.
Value argumentsOf(const Value &record)
{
	// The time for impeaching a leader is kept in seconds and told in days, so 259200 is shown as
	// 3.
	constexpr double day = 86400;
	Value language = allianceRead::getLanguageText(allianceRead::getLanguageIDByName(record["language"].toText()));
	Value position = allianceRead::getRankName(record["position"].toInt());
	return Value::table({{"name", record["name"]},
						 {"name1", record["name"]},
						 {"name2", record["allianceName"]},
						 {"type", i18n(record["isVerify"].toBool() ? 810012 : 810011)},
						 {"num", record["trophyLimit"]},
						 {"num1", allianceRead::getImpeach().at(2).toReal() / day},
						 {"language", language ? i18n(language) : ""},
						 {"position", position ? i18n(position) : ""}});
}

// --- cards

std::string inviting(Value record)
{
	const Value info = record["bizInfo"];
	std::string opening = device().platform == "ios" ? R"(<font size="4" color="#e8cb96">)" : R"(<font color="#e8cb96">)", lines;
	for (const std::string &line : {info["allianceName"].toText(), i18n(810030, Value::table({{"name", info["headerName"]}})),
									i18n(810031, Value::table({{"num1", info["memberCount"]}, {"num2", info["memberLimit"]}})),
									i18n(810032, Value::table({{"num", info["point"]}}))}) {
		std::string shown = escapeMarkup(line); // names are players' texts
		// The font tags go round the line after it has been escaped, or they would be shown as
		// text themselves. A desktop gets the line without them.
		lines += (lines.empty() ? "" : "<br>") + (device().isDesktop() ? shown : opening + shown + "</font>");
	}
	// The title's id arrives in displayContent, so it must be read before the lines of the
	// invitation replace it below.
	record.set("bizTitle", i18n(record["displayContent"].toWhole()));
	record.set("mainTitle", "");
	record.set("displayContent", lines);
	// The field holds a text id when it arrives and the text itself afterwards.
	record.set("buttonText", i18n(record["buttonText"].toWhole()));
	record.set("backImg", nativePath(allianceRead::getFlag(info["flagID"].toInt())));
	record.set("foreImg", nativePath(allianceRead::getPattern(info["patternID"].toInt())));
	record.set("bodyBg", nativePath("aliance_template_bodyImg_" + record["bizType"].toText() + ".png"));
	record.set("bizTitleBg", "");
	record.set("buttonBg", nativePath("aliance_template_buttonBg_" + record["bizType"].toText() + ".png"));
	return Json::encode(record);
}

std::string helping(Value record)
{
	bool isResult = record["bizType"] == helpResult;
	const Value info = record["bizInfo"], rules = gConfig->getServerTable("teamassist_config")[1];
	const Value kind = gConfig->getServerTable("teamassist_type")[info["teamassist_type"]];
	// The title names both the target and the type of help, so an unknown type gives an empty
	// title. The pictures then fall back to the usual ones.
	std::string title =
		kind ? textOfId(record["bizTitle"], Value::table({{"name", info["target_name"].toText()}, {"type", i18n(kind["name"])}}))
			 : "";
	std::string body = isResult ? "sdk_im_body_202.png" : kind["bodyBg"].toText("sdk_im_body_201_1.png");
	// Results and requests run out after different times. A request made at 1000 with an
	// assistLimitTime of 600 is over from 1600 on, and without the rules a card doesn't run out.
	bool isOver = rules && ctrl<TimeCtrl>().getServerTime() - info["create_time"].toWhole() >=
							   rules[isResult ? "recommendLimitTime" : "assistLimitTime"].toWhole();
	// An empty title stays empty, since centred() would wrap it in a span and make it look like
	// content.
	record.set("bizTitle", isResult && !title.empty() ? centred(title) : title);
	record.set("mainTitle", textOfId(record["mainTitle"]));
	record.set("foreImg", "");
	record.set("backImg", "");
	record.set("bodyBg", nativePath(body));
	record.set("bizTitleBg", isResult ? "" : nativePath(kind["bizTitleBg"].toText("sdk_im_title_bg_201_1.png")));
	record.set("buttonBg", "");
	// The sender's words are put into a text of the game, one for results and another for
	// requests.
	record.set("displayContent",
			   i18n_rich_html(isResult ? 930056 : 930052, Value::table({{"message", record["displayContent"]}})));
	// GameChat::parse() reads this status back from the finished card and hands it to the chat.
	record.set("status", int(isOver));
	// A card whose time is up gets a fixed text on its button in place of the one it came with.
	record.set("buttonText", isOver ? i18n_rich_html(930073) : textOfId(record["buttonText"]));
	return Json::encode(record);
}

// A notice with a picture, as its makers try it out.
std::string tried(Value record)
{
	std::string kind = record["bizType"].toText();
	record.set("bizTitle", i18n_rich_html(810099));
	record.set("displayContent", "");
	record.set("bodyBg", nativePath("aliance_template_bodyImg_" + kind + ".png"));
	record.set("buttonText", textOfId(record["buttonText"]));
	record.set("buttonBg", nativePath("aliance_template_buttonBg_" + kind + ".png"));
	return Json::encode(record);
}

std::string said(const Value &name, const Value &text)
{
	return i18n_rich_html(811033, Value::table({{"name", name}, {"txt", text}}));
}

std::string decoded(const Value &text)
{
	// Text that can't be decoded becomes empty, so a broken message doesn't stop the rest of a
	// list.
	return base64Decode(text.text()).value_or("");
}

} // namespace

GameChat::Formatted GameChat::formatAlianceMessage(const std::string &text, bool onPreview, const Value &message) const
{
	auto record = Json::decode(text);
	// What a player has typed comes back unchanged and marked as no record. This covers texts like
	// "123" too, which are valid JSON but not a table.
	if (!record || !record.value.isTable())
		return {text, false};
	Value content = record.value;
	// Here displayContent holds the id of a text, which has to be translated before the branches
	// below use it.
	if (content["isText"]) // a generated lord speaks the player's language
		content.set("displayContent", i18n(content["displayContent"]));
	// Help cards are known by bizType and go first, and the rest are told apart by opType. In a
	// preview the sender's own words are shown, or the card's main title if there are none.
	if (content["bizType"] == helpRequest || content["bizType"] == helpResult)
		return {onPreview
					? said(message["name"], content["displayContent"].toText().empty() ? Value(textOfId(content["mainTitle"]))
																					   : content["displayContent"])
					: helping(content),
				true};
	if (content["opType"] == AllianceNoticeOpEnum::ALLIANCE_RECRUIT)
		return {onPreview ? said(message["name"], i18n(content["displayContent"].toWhole())) : inviting(content), true};
	if (content["opType"] == AllianceNoticeOpEnum::RICH_NOTICE_TEST)
		return {onPreview ? i18n_rich_html(811030) : tried(content), true};
	for (const Notice &notice : notices)
		if (content["opType"] == notice.opType) {
			std::string shown = i18n_rich_html(onPreview ? notice.preview : notice.card, argumentsOf(content));
			return {onPreview ? shown : centred(shown), true};
		}
	// An unknown kind of record is still marked as one, with an empty text, so that its raw JSON
	// isn't shown to the player.
	return {"", true};
}

// --- the last messages

namespace {

// A notice or card becomes one line, which has no sender.
void makeReadable(const GameChat &chat, Value message)
{
	// The changes go into the caller's message, which is why callers hand over clones. The name is
	// decoded first because a preview of a card puts it into its text.
	message.set("name", decoded(message["name"]));
	auto formatted = chat.formatAlianceMessage(decoded(message["content"]), true, message);
	message.set("content", formatted.text);
	// A card's line already has the name in it, and a notice has no speaker, so showing the name
	// beside them would be wrong.
	if (formatted.isRecord)
		message.set("name", "");
}

std::vector<Value> newestFirst(const Value &told)
{
	std::vector<Value> messages;
	for (const Value &message : told["messages"].items())
		messages.push_back(message.clone());
	// The sort is stable, so messages with the same timestamp stay in the order in which the SDK
	// gave them.
	std::stable_sort(messages.begin(), messages.end(),
					 [](const Value &a, const Value &b) { return a["timestamp"].toReal() > b["timestamp"].toReal(); });
	return messages;
}

TabOf<Value> tabAskLatest(const std::string &targetId, int conversationType, int count)
{
	return GameSDK::tabSDK(MehodName_IM_getLatestMessages,
						   Value::table({{"targetId", targetId}, {"conversationType", conversationType}, {"count", count}}));
}

} // namespace

void GameChat::getAllianceLatestMessage(int count)
{
	std::string channel = ctrl<AllianceCtrl>().getChannelID();
	if (channel.empty()) // he has none, or it isn't known yet after a new login
		return;
	gGameSDK->safeCall(flow([this, channel, count](Context &c) -> Flow<> {
						   Value answer = co_await c.call("latest", tabAskLatest(channel, Kind::Group, count));
						   // Without an answer nothing is sent, so listeners keep the messages
						   // they have.
						   if (!answer)
							   co_return;
						   std::vector<Value> messages;
						   for (const Value &message : answer["args"]["messages"].items()) {
							   messages.push_back(message.clone());
							   makeReadable(*this, messages.back());
						   }
						   // Rising timestamps here, against the falling ones of newestFirst(),
						   // because the alliance's messages are passed on with the oldest first.
						   std::stable_sort(messages.begin(), messages.end(), [](const Value &a, const Value &b) {
							   return a["timestamp"].toReal() < b["timestamp"].toReal();
						   });
						   send("MESSAGE_SDK_NEW_IM_GROUP_MESSAGE", {{"messages", messages}});
					   }),
					   "GameSDK:getLatestMessages");
}

static std::optional<LatestChat> languageChannel()
{
	Value all = gGameSDK->chat.getConversationList();
	// The first conversation marked "lang" is taken, and there may be none, for instance when the
	// SDK gives no list.
	for (const Value &one : all.items())
		if (one["bizType"] == "lang")
			return LatestChat{one["conversationType"].toInt(), one["targetId"].toText()};
	return {};
}

static Flow<> tellLatest(Context &c, int count, bool dontRetry)
{
	std::vector<Value> messages;
	// The remembered group is asked first. If it has no messages and dontRetry is false,
	// exchange() returns that false, sets it to true, and the language channel gets the second
	// round. If that is empty too, exchange() returns true and the loop ends. With dontRetry true
	// from the start there is one round.
	for (auto group = getLatestChatTypeInfo(); group && messages.empty();
		 group = std::exchange(dontRetry, true) ? std::optional<LatestChat>() : languageChannel()) {
		Value answer = co_await c.call("latest", tabAskLatest(group->targetId, group->type, count));
		if (!answer)
			co_return;
		messages = newestFirst(answer["args"]);
	}
	// Fewer messages than asked for may come back, so the loop ends at the smaller number.
	for (size_t i = 0; i < std::min(messages.size(), size_t(count)); i++)
		makeReadable(gGameSDK->chat, messages[i]);
	// Sent even when both rounds have found nothing, so listeners learn that there are no
	// messages. Only a missing answer keeps it from being sent.
	send("MESSAGE_SDK_NEW_IM_MAIN_MESSAGE", {{"messages", messages}});
}

void getMainLatestMessage(int count, bool dontRetry)
{
	// Without a remembered group there is no conversation to start from, and the language channel
	// isn't tried either.
	if (gGameSDK && getLatestChatTypeInfo())
		gGameSDK->safeCall(flow([count, dontRetry](Context &c) { return tellLatest(c, count, dontRetry); }),
						   "GameSDK:getMainLatestMessage");
}

static void tellOfEach(const Value &told)
{
	std::vector<Value> groups = newestFirst(told), own;
	// Messages can arrive while there is no alliance controller. The channel is then empty, and no
	// message counts as the alliance's own.
	std::string channel = hasCtrl<AllianceCtrl>() ? ctrl<AllianceCtrl>().getChannelID() : "";
	for (Value &message : groups) {
		makeReadable(gGameSDK->chat, message);
		// The list runs from new to old, so putting each one in front turns it round: timestamps
		// 30, 20, 10 end up as 10, 20, 30.
		if (!channel.empty() && message["targetId"] == channel)
			own.insert(own.begin(), message); // the oldest first, as from getAllianceLatestMessage()
	}
	// Private messages must not appear on the main screen. The alliance's own messages stay in
	// this list, so they are sent in both game messages.
	std::erase_if(groups, [](const Value &message) { return message["chatUIType"].toInt() == GameChat::Kind::Single; });
	if (!own.empty())
		send("MESSAGE_SDK_NEW_IM_GROUP_MESSAGE", {{"messages", own}});
	// Nothing is sent for an empty list, unlike tellLatest(), as the news may have been about
	// private chats alone.
	if (!groups.empty())
		send("MESSAGE_SDK_NEW_IM_MAIN_MESSAGE", {{"messages", groups}});
}

Tab getLatestMessages(const std::string &targetId, int conversationType, int count)
{
	return flow([targetId, conversationType, count](Context &c) -> Flow<> {
		Value answer = co_await c.call("latest", tabAskLatest(targetId, conversationType, count));
		tellOfEach(answer["args"]);
	});
}

Tab tabIMLatestMessagesListener()
{
	return GameSDK::listener(MethodName_IM_registerLatestMessagesCallback, tellOfEach);
}

// --- asking for a team

void GameChat::sendCard(bool isResult, const std::string &targetId, int conversationType, Value data)
{
	// Error codes in the SDK's answer for which the player gets a message that explains them.
	enum Refusal { muted = 101, refused = 102 };
	// Asked before the card is built, so a muted player hears of it without anything being sent.
	// The same text is used if the SDK reports it after sending.
	if (IMGetMuteStatus())
		return ZadaDShowMsgTip(i18nt(930074));
	const char *kind = isResult ? helpResult : helpRequest;
	// The server's time is stamped on the card because its age is later measured against the same
	// clock, both when it is drawn and when it is tapped.
	data.set("create_time", ctrl<TimeCtrl>().getServerTime());
	// The kind is written into data as well as the card, because GameChat::select() looks for
	// bizType and create_time at the top of what it is given, while helping() finds create_time
	// under bizInfo.
	data.set("bizType", kind);
	// Titles and button are sent as ids and not as finished texts, so the phone that draws the
	// card puts them into its own language.
	Value content = Value::table({{"bizType", kind},
								  {"bizTitle", isResult ? "930055" : "930051"},
								  {"mainTitle", isResult ? "930054" : "930050"},
								  {"buttonText", isResult ? "930057" : "930053"},
								  {"displayContent", data["display_content"]},
								  {"bizInfo", data},
								  {"clickArgs", data},
								  {"status", 0},
								  {"stateful", true}});
	Value args = Value::table({{"targetId", targetId},
							   {"conversationType", conversationType},
							   {"shareType", isResult ? 2001 : 2000},
							   {"content", Json::encode(content)}});
	gGameSDK->safeCall(flow([args, isResult](Context &c) -> Flow<> {
						   Value answer = co_await c.call("share", GameSDK::tabSDK(MethodName_IM_sendShareMessage, args));
						   // No answer leaves the player without a message, as it isn't known
						   // whether the card was sent.
						   if (!answer)
							   co_return;
						   const Value told = answer["args"];
						   // Any result but "fail" counts as sent. Among failures the two known
						   // codes have their own texts, and the others are shown with their
						   // details in a developer's build alone.
						   if (told["result"] != "fail")
							   ZadaDShowMsgTip(i18nt(isResult ? 930063 : 930023));
						   else if (int code = told["errorCode"].toInt(); code == muted || code == refused)
							   ZadaDShowMsgTip(i18nt(code == muted ? 930074 : 930072));
						   else if (developer::isBuild())
							   ZadaDShowMsgTip(format("send message fail. targetID: %s, conversationType: %s, errorCode:%s",
													  {args["targetId"], args["conversationType"], code}));
					   }),
					   isResult ? "GameSDK:sendTeamResultMessage" : "GameSDK:sendShareMessage");
}

} // namespace game
