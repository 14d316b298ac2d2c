#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// One message of a conversation, as the server carries it.
struct ChatLine {
	int64_t id = 0, uid = 0, time = 0; // uid 0: from the server
	std::string name, content, targetId, avatar;
	bool isCard = false, isOwn = false; // isCard: content is a record, a notice or a card
	bool isText = false;                // it came as the id of a text: a generated lord speaks the player's language
	int conversationType = 0;
	int headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
	FIELDS(id, uid, time, name, content, targetId, isCard, isOwn, conversationType, headID, suitID, imageHeadID, headFrameID,
		   avatar, isText)
	static ChatLine from(const Value &told);
	std::string readable() const; // what somebody has typed never reads as a record
};

// The chat of a desktop: it stands in for the one that the maker's SDK has on phones, behind the same bridge, and carries the
// messages over the game's own server. Its window is ChatWindow; the game knows neither.
class DesktopChatCtrl : public CtrlBase {
public:
	struct Conversation {
		int conversationType = 0, unread = 0; // an IMChatUIType
		std::string targetId, bizType, name, avatar;
		std::optional<ChatLine> line = {}; // the last one
		int headID = 0, imageHeadID = 0, headFrameID = 0;
		FIELDS(conversationType, unread, targetId, bizType, name, line, headID, imageHeadID, headFrameID, avatar)
	};
	const std::vector<Conversation> &getConversations() const { return conversations_; }
	void chooseGroup(); // the one that is opened now is the player's choice, which stays when others come
	bool isMuted() const { return isMuted_; }
	void keepDraft(const std::string &targetId, const std::string &text) { drafts_[targetId] = text; } // until a logout
	std::string getDraft(const std::string &targetId) { return drafts_[targetId]; }

	// The window says what it shows: MESSAGE_CHAT_LINES {lines} follows, and whatever comes next is read at once. "": none.
	void open(int type, const std::string &targetId);
	void say(const std::string &text, std::function<void(int code)> refused);
	void history(const Owner &owner, int type, const std::string &targetId, int count,
				 std::function<void(const std::vector<ChatLine> &)> done);
	void share(const Value &args, std::function<void(int code)> done);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void askConversations();
	void followGroup();
	void take(const ChatLine &line, int unread);
	void tellUnread();

	std::vector<Conversation> conversations_;
	std::map<std::string, std::string> drafts_; // what has been typed and not sent, by conversation
	bool isMuted_ = false;
	int openType_ = 0;
	std::string openTarget_, channel_;
};

} // namespace game
