#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The chapters of events (dungeons, seasons, the recruits' dungeon): which are on, and how far the player is in each. Their
// stages are won one after another; only the next one can be fought.
//
// MESSAGE_ACTIVITY_CHAPTER_SYNC tells that events or their times have changed, MESSAGE_ACTIVITY_CHAPTER_INIT that progress has.
// The ranked challenge has a controller of its own.
class ActivityChapterCtrl : public ActivityBaseCtrl {
public:
	static constexpr int recruitUp = 920800003; // the event with the recruits' dungeon

	// An event's card. stageCurrent: gActivityChapterStage, of a season gActivityChallengeState.
	struct Card {
		int activityID = 0, chapterID = 0, stageCurrent = 0;
		int64_t endTime = 0;                    // when that stage ends, server seconds
		int sectionCount = 0, sectionIndex = 0; // stages, and those that are won; not of a season
		bool operator==(const Card &) const = default;
	};
	std::vector<Card> getActivityChapterList() const; // announced ones too; the open ones first
	std::vector<Card> getActivitySeasonList() const;
	std::optional<Card> getActivityChapterData(int activityID) const; // nothing when it isn't on

	struct Section {
		int sectionID = 0, chapterID = 0, index = 0; // from 1
		bool unlock = false;                         // won, or the next one
	};
	std::vector<Section> getActivitySectionList(int chapterID) const;
	int getPassedSectionIndex(int chapterID) const; // how many are won
	bool isNextSection(int chapterID, int sectionID) const;
	bool isFinishSection(int chapterID, int sectionID) const;
	bool isFinishChapter(int chapterID) const;
	bool isFinishActivityChapters(int activityID) const;
	std::vector<int> getChapterHeroUnable(int chapterID) const; // heroes who are barred from its battles

	Activity getActivityChapterByID(int chapterID) const;      // its event; an empty one when it isn't on
	bool isOpen(const Activity &activity) const;               // its stages can be fought
	int getActivityChapterID(int activityID, int level) const; // of a season's level, 1 to 3; 0: none
	bool getHasChapterData(int chapterID) const;               // the player has come as far as this chapter
	int getRecentlyOpenChapterID() const;                      // 0: none is open
	int getOpenChapterWith(int64_t thingID) const;             // whose next stages bring that; 0: none today

	// What the player hasn't looked at since it has come.
	bool getIsActivityUnCheck(int activityID) const;
	void setIsActivityUnCheck(int activityID, bool isUnCheck);
	void resetIsActivityUnCheckList(); // forgets events that are over

	static bool isSeason(int activityType);
	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	struct Progress {
		int root = 0, chapterID = 0, activityID = 0, round = 0, passed = 0;
		FIELDS(root, chapterID, activityID, round, passed)
	};
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &mine) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
	const Progress *progress(int chapterID) const;
	std::optional<Card> cardOf(const Activity &activity) const;

	std::vector<Progress> progress_;
};

} // namespace game
