#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What the boxes about a player have in common: who he is, and the way to write to him. Those whose layout stands on "playerCard"
// also show what he has done.
class playerCard : public touchPanel {
protected:
	using touchPanel::touchPanel;
	void showPlayer(const Value &info);                     // playeInfo of MESSAGE_PLAYER_MESSAGE_INFO
	void showDeeds(const Value &info, const Value &lineup); // his victories and his team
	void writeTo(int64_t uid);                              // the box closes, and the chat opens
	bool isOwn() const;                                     // it shows the player himself

	int64_t shown_ = 0;
};

} // namespace game
