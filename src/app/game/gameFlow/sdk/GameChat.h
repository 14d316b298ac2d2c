#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"

namespace game {

// The game's side of the chat, which the maker's SDK draws over the game: opens it, tells it what messages look like, and hears
// what was tapped and what is unread. A desktop has a stand-in for it: src/app/game/chat.
//
// gGameSDK->chat.IMShowGroup(ctrl<AllianceCtrl>().getChannelID());
class GameChat {
public:
	using Kind = ZVKPexSDKEnum::IMChatUIType;

	bool isThere() const; // this build has a chat
	void IMInit();        // after each login
	void IMOffline();
	void IMStartChatUI(int chatType, const std::string &targetId = {}); // "": the list of conversations
	void IMShowChatList() { IMStartChatUI(Kind::List); }
	void IMShowGroup(const std::string &groupId) { IMStartChatUI(Kind::Group, groupId); }
	void IMShowSingle(const std::string &playerId) { IMStartChatUI(Kind::Single, playerId); }
	void IMSetChatUIStatus(const std::string &status, bool isTabEvent = false); // "show" or "hidden"
	void IMDestroyChatUI();
	void putAway(); // a screen was opened by one of its messages
	void showToast(const std::string &content, std::optional<double> offsetY = {}, double duration = 1); // over the chat
	static double getToastOffset(); // how far down it stands; developers may move it
	void showAppStyleToast(const std::string &content);
	void setMsgTextSizeScale() {} // nothing happens: its messages have one size

	Value getConversationList() const; // [{conversationType, targetId, bizType, info: a JSON text}]
	bool IMGetMuteStatus() const;
	int getUnreadCount() const { return unreadCount_; } // MESSAGE_SDK_IM_UNREAD_MESSAGE, when it changes
	int IMGetUnReadMessageCount(const std::string &targetId) const { return unread_[targetId].toInt(); }

	// --- messages, in chatMessages.cpp

	// Notices and cards are records as JSON texts. What they look like in a line, or as a card, which is a record again. Anything
	// else is what somebody has typed, and comes back as it is.
	struct Formatted {
		std::string text;
		bool isRecord = false;
	};
	Formatted formatAlianceMessage(const std::string &text, bool onPreview = false, const Value &message = {}) const;

	void getAllianceLatestMessage(int count); // MESSAGE_SDK_NEW_IM_GROUP_MESSAGE {messages}, the oldest first

	// Asks a conversation for a team, or answers one. data: {teamassist_type, player_name, display_content, target_name, ...}
	void sendTeamHelperMessage(const std::string &targetId, int conversationType, Value data)
	{
		sendCard(false, targetId, conversationType, data);
	}
	void sendTeamResultMessage(const std::string &targetId, int conversationType, Value data)
	{
		sendCard(true, targetId, conversationType, data);
	}

	Tab tabVisibleListener(); // as long as the SDK lives

private:
	bool isOnServerWithout() const;
	bool canBeShown() const;
	void tellUnread();
	void parse(const Value &args);
	void select(const Value &args);
	void sendCard(bool isResult, const std::string &targetId, int conversationType, Value data);

	int unreadCount_ = 0;
	Value unread_ = Value::table(); // by conversation
};

// A player's card, asked for and shown as soon as it is there.
Tab tabPlayerCard(int64_t uid);

} // namespace game
