#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Asks each player once whether he would rate the game, when he has come some way and idles in the city. Where the game is in no
// store nobody is asked.
class CommentCtrl : public CtrlBase {
public:
	void setPopCondition(bool flag); // true: the question waits for its moment
	void reqComment(bool rated);     // what has become of it

	void onMessageRegister() override;
	void resetData(bool) override { isAsked_ = true; }

private:
	void check();
	bool isAsked_ = true; // until the server tells
};

} // namespace game
