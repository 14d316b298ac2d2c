#pragma once

#include "engine/base/Fields.h"

namespace game {

using engine::Value;

// An event of the server's calendar, as all event controllers keep it. Its stages have names in constdef:
// gActivityChapterStage...
struct Activity {
	int id = 0, activityType = 0; // ActivityTypeEnum
	int stageCurrent = 0;         // from 1
	std::vector<int64_t> stageTimestamp;
	int64_t endTimestamp = 0;
	int round = 0; // how often it has come
	int chapterID = 0;
	Value parameter, data; // records
	FIELDS(id, activityType, stageCurrent, stageTimestamp, endTimestamp, round, chapterID, parameter, data)
	explicit operator bool() const { return id != 0; }

	int getActivityType() const { return activityType; }
	int getStageCurrent() const { return stageCurrent; }
	int getRoundCurrent() const { return round; }
	int getChapterID() const { return chapterID; }
	bool isEnd() const; // over, or not there at all
	bool isOpen(int stage) const { return !isEnd() && stageCurrent == stage; }
	std::optional<int64_t> getTimestamp(int stage) const; // when it begins, server seconds
	int64_t getNextTimestamp() const;                     // when the next stage begins, or all ends
	int64_t getEndTimestamp() const { return endTimestamp; }
	int getPassDay(int stage) const; // the stage's day, from 1; 0 before it
	void copyValue(const Activity &other) { *this = other; }
};

} // namespace game
