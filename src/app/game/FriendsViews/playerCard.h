#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What the boxes about another player have in common: who he is, and the way to write to him.
class playerCard : public touchPanel {
protected:
	using touchPanel::touchPanel;
	void showPlayer(const Value &info); // playeInfo of MESSAGE_PLAYER_MESSAGE_INFO
	void writeTo(int64_t uid);          // the box closes, and the chat opens
	bool isOwn() const;                 // it shows the player himself

	int64_t shown_ = 0;
};

} // namespace game
