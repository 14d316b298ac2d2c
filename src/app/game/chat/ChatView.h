#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The chat's screen: the game's bars around what the maker's SDK draws, which follows the screen's life. Opened with {userid} or
// {groupid} it shows that conversation, else all of them.
class ChatView : public topBottomBarPanel, public JumpTarget {
public:
	using Args = Value;
	explicit ChatView(Node &layout);
	void onInit(const Args &param);
	void onJump(const Value &param) override;                           // another conversation, while it is open
	void setNotShowIMOnShow(bool isLeft) { notShowIMOnShow_ = isLeft; } // the next time the chat stays as it is

private:
	void onShow(bool first) override;
	void onDisconnect() override;
	void onRestore() override;
	void open();
	void reopen(); // what the player has looked at last

	std::string userid_, groupid_;
	bool isDisconnected_ = false, notShowIMOnShow_ = false;
};

} // namespace game
