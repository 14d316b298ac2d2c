#pragma once

#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "battle/ChallengeScore.h"

namespace game {

// The ranked challenge: what the player has scored on each stage, everybody's best, the places. Levels are 1 to 3
// (ChallengeBattleLvEnum).
//
// Stages and places are asked for and come with a message each; MESSAGE_ACTIVITY_CHALLENGE_SYNC tells of the event itself.
class ActivityChallengeCtrl : public OneAtATime<ActivityBaseCtrl> {
public:
	using Card = ActivityChapterCtrl::Card; // activityID is 0, stageCurrent a gActivityChallengeState
	std::vector<Card> getActivityList() const;
	Activity getActivityChapterByID(int chapterID) const; // an empty one when it isn't on
	void enter(const Card &card, const Owner &from);      // a tap on its card: its story, when that is due, then its screen

	struct Section {
		int sectionID = 0, chapterID = 0, level = 0, index = 0; // index from 1
		int64_t score = 0;
		int challengeCount = 0, passCount = 0;
		std::optional<battle::ChallengeScore::Deeds> bonusDetail; // of the best fight
		FIELDS(sectionID, score, challengeCount, passCount, bonusDetail)
	};
	bool hasCachedSectionInfo(int chapterID) const { return chapterID_ == chapterID; }
	void requestActivityChallengeSectionInfo(int chapterID); // MESSAGE_CHALLENGE_SECTION_INFO
	std::vector<Section> getActivitySectionList(int chapterID, int level) const;
	int getPassedSectionIndex(int chapterID, int level) const;
	bool hasSectionPassed(int sectionID) const;
	int64_t getLevelScore(int chapterID, int level) const;

	bool getPassedRewardAvailable(int chapterID, int level) const;
	bool isLevelRewarded(int level) const;                          // it has been taken already
	void requestChallengeLevelPassReward(int chapterID, int level); // MESSAGE_CHALLENGE_LEVEL_PASSREWARD {rewards}; one at a time

	void requestChallengeRankingInfos(int level); // MESSAGE_RANK_CHALLENGE_LIST {rankData {level, rankList}}
	void requestSelfRankingInfo();                // MESSAGE_CHALLENGE_SELF_RANKINFO {rankData {rankingData}}
	int getActivityRangeGroupByChapterID(int chapterID) const;

	Value getHighestData(int sectionID) const; // everybody's best fight {score, uid, heroInfos}, or nothing
	Value getSectionHighestPlayer(int64_t uid) const;
	void storeSectionHighestPlayer(int64_t uid, const Value &info) { players_[uid] = info; }

	// What the last challenge has brought: [{level, rank, score, reward}], until it has been looked at.
	Value getResult() const { return result_; }
	void setResultSeen();

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &mine) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
	void takeSection(const Value &record);

	int chapterID_ = 0; // whose stages have come; 0: none yet
	std::map<int, Section> sections_;
	std::map<int, Value> records_;
	std::vector<int> rewardedLevels_;
	std::map<int64_t, Value> players_; // profiles of those who hold records
	Value result_;
};

} // namespace game
