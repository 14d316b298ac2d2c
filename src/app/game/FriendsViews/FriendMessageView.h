#pragma once

#include "app/game/commonView/heads/playerCard.h"

namespace game {

// The card of a player in the book of friends: who he is, his best heroes, and what the player may do about him: write, ask
// for his friendship, end it, report him.
class FriendMessageView : public playerCard {
public:
	struct Args {
		int64_t playerID = 0;
		bool isOpenByIM = false;   // the opener asks, and MESSAGE_PLAYER_MESSAGE_INFO brings it
		bool openByIM = false;     // the chat with him lies below already
		bool notBlackBlur = false; // the backdrop isn't darkened
		static Args from(const Value &data);
	};
	explicit FriendMessageView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override;
	void show(const Value &info, const Value &lineup);
	void showButtons();
	void askDelete();

	Args args_;
};

} // namespace game
