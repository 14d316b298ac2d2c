#pragma once

#include "app/common/ui/Presentation.h"
#include "app/game/MultipleTaskViews/TaskPage.h"

namespace game {

// The page of the chapter in which the player is: its story, its missions, and what it brings when all are done.
class MissionChapterView : public TaskPage {
public:
	explicit MissionChapterView(Node &page);
	Ref<Node> getFirstMissionItem() const; // the highest row, for whoever points at it; none: the list is empty

protected:
	void fill() override { chapter_.refresh(); }
	void onMessageListener() override;

private:
	void refresh();
	void showChapter();
	void showBanner(const Value &row);
	void showAvatars(const Value &row);
	void showEffects(const Value &row);
	void showRewards();
	void showButtons();
	void leave(int questID);
	void turnTo(int questID, const Ref<Node> &cell);
	void receive();
	void goOn();
	void tell(const char *story, std::function<void()> then);

	int shownChapter_ = 0;
	bool isShining_ = false;                                // the chapter's reward can be taken
	Point bannerPlace_ = child("imgBanner")->getPosition(); // before a chapter moves it
	Presentation chapter_{*this, [this] { refresh(); }};    // a mission whose reward has been taken leaves first
};

} // namespace game
