#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// Below a chapter's land: how many of its stages are won, and a chest for so many. A tap opens all that have been reached, or
// tells what waits in one.
class ChapterRewardNode : public baseView {
public:
	using baseView::baseView;
	void setChapterID(int chapterID); // shown unless the chapter has no chests

private:
	void onMessageListener() override;
	void update();
	void onBtnBox(int index);

	int chapterID_ = 0;
};

} // namespace game
