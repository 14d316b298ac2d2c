#pragma once

#include "app/game/activityChapter/ActivitySectionNode.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/lists/ScrollMap.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The events that are fought in battles as cards on a map, each at the seat of its kind. A tap on a dungeon goes near and shows
// its stages in place of the cards; seasons and challenges have screens of their own.
class ActivityChapterView : public topBarPanel, public EventSectionScreen {
public:
	struct Args {};
	explicit ActivityChapterView(Node &layout);
	void onInit(const Args &);
	void showSection(int chapterID, bool isAnimation);
	void startChallenge(int chapterID, int sectionID) override;

private:
	void onMessageListener() override;
	void onRestore() override;
	void onExitPanel() override;
	void onNavigateBack() override;
	void refreshItems();
	void addCard(int itemType, const ActivityCard &card);
	void tapped(int itemType, const ActivityCard &card);
	void showCards();
	void closeSection();
	void scrollToCard(int chapterID, double scale, bool isAnimation, std::function<void()> callback = {});

	ScrollMap *map_ = child("container")->as<ScrollMap>();
	ActivitySectionNode *sections_ = child("nodeSectionView")->as<ActivitySectionNode>();
	std::map<int, Ref<Node>> cards_; // by chapter
	int chapterID_ = 0;              // whose stages are seen; 0: the cards are
	Point cardPlace_;                // its card's, which goes with the event
};

} // namespace game
