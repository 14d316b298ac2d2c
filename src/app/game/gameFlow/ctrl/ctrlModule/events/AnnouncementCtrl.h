#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What the maker has to say before anybody logs in, such as a maintenance. The root flow asks for it on the way to
// the login, and waits until it has been read.
class AnnouncementCtrl : public CtrlBase {
public:
	void requestAnnounce();
	Tab tabWaitAnswer() { return flow(this, &AnnouncementCtrl::waitAnswer); } // of the last request, for a few seconds
	void setCanShow(bool canShow) { canShow_ = canShow; }
	ViewRef<basePanel> checkShow(); // each announcement once; nothing: there is none

private:
	Flow<> waitAnswer(Context &c);

	Value news_; // {title, html}
	bool canShow_ = false, isAsking_ = false;
};

} // namespace game
