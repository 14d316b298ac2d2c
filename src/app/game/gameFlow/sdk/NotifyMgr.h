#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <map>

namespace game {

// Lets the player's phone remind him when something in his kingdom is ready: his strength is back, a book is read.
//
// What is to come is told to the phone whenever the game leaves the foreground, and at once when a feature says that its moment
// has changed: send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY"}}). Which reminders there are, and
// their texts, stands in push_rule; NotifyMgr.cpp knows when each is due. A desktop reminds nobody.
class NotifyMgr : public CtrlBase {
public:
	void fireAll();
	void fireOne(int id);

	void onMessageRegister() override;
	void onEnterGame() override;

private:
	std::map<int, double> recorded_; // for when the phone has been told each
};

} // namespace game
