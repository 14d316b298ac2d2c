#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/chat/DesktopChatCtrl.h"

namespace game {

// The window of a desktop's chat: the conversations, or one of them with its messages and a field to write. It stands on the
// chat's screen and goes with it.
class ChatWindow : public baseView {
public:
	explicit ChatWindow(Node &layout);
	void show(int type, const std::string &targetId); // "": the list of conversations
	void showAgain();                                 // the same, after a new login

private:
	void onMessageListener() override;
	void onExitOther() override;
	void showConversations();
	void showLines(const Value &message);
	void say();

	int type_ = 0;
	std::string targetId_;
	bool wasListed_ = false;                               // a new conversation isn't yet
	std::map<int64_t, std::optional<std::string>> parsed_; // what notices and cards look like, by message; none: it is asked
	Value lines_;
	int64_t newest_ = 0;    // the last message that has been shown
	double listSince_ = -1; // when the player has gone back to the list
};

// What the bridge asks of it.
namespace DesktopChat {
void show(int type, const std::string &targetId);
void setVisible(bool isVisible);
void destroy();
void showToast(const std::string &markup);
} // namespace DesktopChat

} // namespace game
