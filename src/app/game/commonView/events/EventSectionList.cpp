/*
 * Fills a scroll view with the sections of a chapter, brings the one after the last passed into
 * sight, and starts a section on a tap or on request. Rows are clones of one template node, bound
 * to the look's style and to start(). fill() has to come first, since startChallenge() searches
 * the sections that it keeps. When a start reports that the event is over, the owner's callback
 * runs.
 */
#include "app/game/commonView/events/EventSectionList.h"
#include "app/common/developer.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/whenInFront.h"

#include <algorithm>

namespace game {

static void passNext(int chapterID) // without a battle, for developers
{
	int next = ctrl<ActivityChapterCtrl>().getPassedSectionIndex(chapterID) + 1;
	// An ID of 0 stands for no section at this index: then only a message appears.
	if (int sectionID = activityChapterRead::getSectionIDByIndex(chapterID, next))
		developer::cheat("passActivityChapter", {{"sectionID", sectionID}});
	else
		ZadaDShowMsgTip("已通关");
}

void EventSectionList::fill(int chapterID)
{
	auto sections = ctrl<ActivityChapterCtrl>().getActivitySectionList(chapterID);
	if (sections.empty())
		return;
	sections_ = sections;
	double height = row_->getContentSize().height, room = scroll_->getContentSize().height;
	int next = ctrl<ActivityChapterCtrl>().getPassedSectionIndex(chapterID) + 1;
	Cells cells = cellsOf<EventSectionRow>(row_, sections);
	// The callbacks hold this, so the list object has to outlive its rows.
	cells.make = [this](size_t) {
		Ref<Node> row = row_->clone();
		row->as<EventSectionRow>()->bind(look_.style, scroll_,
										 [this](const ActivityChapterCtrl::Section &section) { start(section); });
		return row;
	};
	// firstRow() can go below 1, hence the max: 3 sections with room for 4 and next 4 give min(4,
	// 0) = 0, so 1 is used.
	scroll_->as<commonAutoScrollList>()->updateScrollView(
		cells, {.paddingTop = look_.paddingTop,
				.paddingBottom = look_.paddingBottom,
				.appearType = look_.appearType,
				.moveTime = 0.2,
				.appearDelayTime = 0.03,
				.appearShiftScale = 0.625,
				.appearStartIndex = std::max(1, firstRow(next, int(sections.size()), int(room / height)))});
	if (!look_.appearType) // else it moves there as it appears
		jumpToNext(scroll_, height, next, int(sections.size()));
	scroll_->setTouchEnabled(height * double(sections.size()) > room);
	if (developer::canClearStages())
		developer::showButton(*scroll_->getParent(), "通过关卡", scroll_->getPosition(), [chapterID] { passNext(chapterID); });
}

void jumpToNext(const Ref<ScrollView> &scroll, double rowHeight, int next, int count)
{
	// With 10 rows and room for 4, next 6 goes to the top (4 < 4 fails), while next 7 jumps to the
	// bottom.
	if (count - next < int(scroll->getContentSize().height / rowHeight))
		scroll->jumpToBottom();
	else
		scroll->as<commonAutoScrollList>()->_jumpIndexToTop(next);
}

void closeIfOver(basePanel &panel, int activityID)
{
	// The end is checked inside the callback, so it is the event's state at that moment that
	// counts.
	whenInFront(panel.node, [&panel, activityID] { // a battle that has begun goes on
		if (!ctrl<ActivityChapterCtrl>().getActivity(activityID).isEnd())
			return;
		ZadaDShowMsgTip(i18nt(450010));
		panel.closePanel();
	});
}

void EventSectionList::start(const ActivityChapterCtrl::Section &section)
{
	// False means only that the event is over; a section that isn't next gives true, and the
	// screen stays.
	if (!startEventSection(section))
		eventIsOver_();
}

void EventSectionList::startChallenge(int chapterID, int sectionID)
{
	// Goes through a copy, because start() can call eventIsOver_, and outside code might change
	// sections_ during the loop.
	for (const auto &section : std::vector(sections_))
		if (section.chapterID == chapterID && section.sectionID == sectionID)
			start(section);
}

void EventSectionList::updateStamina()
{
	for (const Ref<Node> &row : scroll_->as<commonAutoScrollList>()->getChildrenByUse())
		row->as<EventSectionRow>()->updateStamina();
}

} // namespace game
