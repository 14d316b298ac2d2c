#pragma once

#include "app/game/commonView/events/EventSectionList.h"
#include "engine/node/View.h"

namespace game {

// A chapter's stages over the events' map: its name, how long it lasts, and the list.
class ActivitySectionNode : public View {
public:
	explicit ActivitySectionNode(Node &on);
	void initData(int chapterID);
	void reloadAndRefreshList();
	void refreshStamina() { list_.updateStamina(); }
	void onActivityChapterSync(); // its event has changed: the stages anew, or that it is over
	void startChallenge(int chapterID, int sectionID) { list_.startChallenge(chapterID, sectionID); }
	void setCloseCallback(std::function<void()> callback) { closeCallback_ = std::move(callback); }

	void show(bool isAnimation);
	void hide();
	bool isShow() const { return node.isVisible(); }

private:
	void onBtnBack();

	int chapterID_ = 0;
	std::function<void()> closeCallback_;
	EventSectionList list_;
};

} // namespace game
