#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/events/EventSectionRow.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"

namespace game {

// Whoever shows an event's stages can begin one that is asked for from elsewhere.
struct EventSectionScreen {
	virtual ~EventSectionScreen() = default;
	virtual void startChallenge(int chapterID, int sectionID) = 0;
};

// The stages of a chapter in a scroll view: the next one is in sight, and a tap on it begins its battle. All screens with such
// stages are made of it.
class EventSectionList {
public:
	struct Look {
		const SectionStyle &style;
		int appearType = commonAutoScrollList::AppearAniType::FadeAppear;
		double paddingTop = 20, paddingBottom = 10;
	};
	EventSectionList(const Ref<ScrollView> &scroll, const Ref<Node> &row, const Look &look, std::function<void()> eventIsOver)
		: scroll_(scroll), row_(row), look_(look), eventIsOver_(std::move(eventIsOver))
	{
	}
	void fill(int chapterID); // a chapter without stages changes nothing
	void startChallenge(int chapterID, int sectionID);
	void updateStamina();

private:
	void start(const ActivityChapterCtrl::Section &section);
	Ref<ScrollView> scroll_;
	Ref<Node> row_;
	Look look_;
	std::function<void()> eventIsOver_;
	std::vector<ActivityChapterCtrl::Section> sections_;
};

// The next stage at the top of a list that is filled already, or the last page when it stands there.
void jumpToNext(const Ref<ScrollView> &scroll, double rowHeight, int next, int count);

// A screen with an event's stages goes with the event: to be asked when the calendar has changed.
void closeIfOver(basePanel &panel, int activityID);

} // namespace game
