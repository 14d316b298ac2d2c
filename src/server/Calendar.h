#pragma once

#include "engine/base/Fields.h"

namespace server {

using engine::Value;
class Player;
class World;

// An event that is on, as the protocol has it.
struct Activity {
	int id = 0, activityType = 0;        // ActivityTypeEnum
	int stageCurrent = 0;                // from 1
	std::vector<int64_t> stageTimestamp; // when each stage begins
	int64_t endTimestamp = 0;
	int round = 0; // how often it has come, from 1
	std::optional<int> chapterID;
	std::optional<std::string> parameter, data; // JSON texts
	FIELDS(id, activityType, stageCurrent, stageTimestamp, endTimestamp, round, chapterID, parameter, data)
	friend bool operator==(const Activity &, const Activity &) = default;

	bool isOver() const { return stageCurrent > static_cast<int>(stageTimestamp.size()); }
	int64_t stageEnd() const // when the next stage begins
	{
		auto next = static_cast<size_t>(stageCurrent);
		return next < stageTimestamp.size() ? stageTimestamp[next] : endTimestamp;
	}
};

// The calendar of events, made of the rows of activity_config:
//
//	"920100601": {"type": "ALLIANCE_DUEL", "beginTime": "7d", "stage": ["0d", "1d", "5d 8h"], "endTime": "14d", "cycle": "28d"}
//
// It comes again and again: in each cycle of four weeks on the second Monday, for a week; its second stage begins a day
// later. Cycles are counted from a Monday long ago. Without "cycle" it comes once, and the times are server seconds.
// "chapterID" may be a list, an entry a round; "parameter" is a record for the client.
//
// Whoever follows an event has a stageBegan (Feature.h). All clients hear of each stage.
class Calendar {
public:
	explicit Calendar(World &world) : world_(world) {}

	const std::map<int, Activity> &activities() const { return activities_; } // that are on, by id
	Activity *activity(int id);                                               // null: it isn't on; may be changed in place
	const Activity *activity(int id) const;
	Activity *activityOf(int type); // the first of an ActivityTypeEnum

	// Whatever the row says; for tests and developers.
	void start(int id); // now
	void nextStage(int id);
	void finish(int id);

	// For the world.
	void move(); // to where the clock is
	int64_t nextChange(int64_t after) const;
	Value toRecord() const;
	void take(const Value &record);
	static void load(Player &player); // what a login tells

private:
	void touch();
	void begin(int id, int64_t at, int round);
	void reach(int id, int stage); // one beyond the last: it is over
	void tell(const Activity &activity, const char *syncType);

	World &world_;
	std::map<int, Activity> activities_;
	std::map<int, int64_t> begun_; // when the last one that is over had begun, by id
};

// A row's time: seconds, or a text such as "1d 8h 30m".
int64_t secondsOf(const Value &time);

// The run of a row's event that is on at a moment, or the next one; nothing: it won't come any more.
struct Run {
	int64_t begin = 0, end = 0;
	int round = 0;
};
std::optional<Run> runAt(const Value &row, int64_t moment);

} // namespace server
