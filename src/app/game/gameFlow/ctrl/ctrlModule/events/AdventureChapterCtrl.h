#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The adventure: an event with one chapter, and a strength for its battles that is new every day.
//
// MESSAGE_ADVENTURE_DATA_SYNC tells of a stage that was won, MESSAGE_ADVENTURE_STAMINA_SYNC of the strength,
// MESSAGE_ACTIVITY_ADVENTURE_SYNC {activityID} of the event itself.
class AdventureChapterCtrl : public CtrlBase {
public:
	int getActivityID() const { return data_.activityID; }
	int getChapterID() const { return data_.chapterID; }
	int getChapterPassSectionID() const { return data_.passSectionID; } // the last stage won; 0: none
	int getStamina() const { return data_.stamina; }
	int64_t getNextResetTime() const; // when it is full again, server seconds
	bool hasActivity() const { return data_.activityID != 0; }
	bool isCurrentActivity(int activityID) const { return hasActivity() && activityID == data_.activityID; }
	bool isActivityOpen(int activityID) const;    // or announced
	void updateMainBtnShow(int activityID) const; // asks the main screen for its button, or to take it away
	bool isFinishChapter(int chapterID) const;
	bool isFinishSection(int chapterID, int sectionID) const;
	// What had been won when the chapter was opened last: a stage that is won now isn't among it yet.
	void setRecordPassSectionID() { recordPassSectionID_ = data_.passSectionID; }
	bool isPassSection(int sectionID) const { return sectionID <= recordPassSectionID_; }

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}, recordPassSectionID_ = 0; }

private:
	struct Data {
		int activityID = 0, chapterID = 0, passSectionID = 0, stamina = 0;
		FIELDS(activityID, chapterID, passSectionID, stamina)
	} data_;
	int recordPassSectionID_ = 0;
};

} // namespace game
