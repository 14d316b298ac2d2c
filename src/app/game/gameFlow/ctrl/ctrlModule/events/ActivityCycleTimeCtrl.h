#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The event's chest: points that deeds bring, openings, and the chests that come after so many of them.
//
// MESSAGE_ACTIVITY_CYCLE_DATA_SYNC: totals or groups have changed; _EVENT_NORMAL and _EVENT_COUNT {reward}: one of the two kinds
// has been opened; _EVENT_FAIL: it hasn't.
class ActivityCycleTimeCtrl : public ActivityBaseCtrl {
public:
	struct Group {
		struct Event {
			int eventID = 0;
			int64_t total = 0;
			FIELDS(eventID, total)
		};
		int groupID = 0;
		int64_t beginTimestamp = 0;
		std::vector<Event> events;
		int openCount = 0, countIndex = 1;
		FIELDS(groupID, beginTimestamp, events, openCount, countIndex)
	};
	int getFirstCycleEventGroupID() const; // 0: none is on
	std::optional<Group> getCycleEventData(int groupID) const;
	std::vector<Group::Event> getEventDataList(int groupID) const;
	int getCountChestIndex(int groupID) const; // the next one to claim, from 1
	int getOpenChestCount(int groupID) const;
	bool isCountChestDue(int groupID) const;

	struct StageTimes {
		int64_t startTime = 0, settleTime = 0,
				endTime = 0; // server seconds: from when deeds count, until when, until when points are worth something
	};
	StageTimes getStageTimes(int groupID) const;

	int64_t getPoints(int groupID) const;
	int64_t getPrice(int groupID) const;     // of one opening
	int getMoreOpenTimes(int groupID) const; // how many the second button opens at once

	void requestOpenEventNormalChest(int groupID, int times) { open(groupID, times, "MESSAGE_ACTIVITY_CYCLE_EVENT_NORMAL"); }
	void requestOpenEventCountChest(int groupID) { open(groupID, 0, "MESSAGE_ACTIVITY_CYCLE_EVENT_COUNT"); }
	void setBannerCheckTime(); // today he has seen that he can open it: its door has no dot for that any more
	int getWaitingCount() const;

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isMine(const Activity &activity) const override;
	void onActivityChange(const Activity &, std::string_view) override { send("MESSAGE_ACTIVITY_CYCLE_DATA_SYNC"); }
	void open(int groupID, int times, const char *opened);
	std::vector<Group> groups_;
};

// How many openings the second button offers: what is missing for the next chest if the points are there for it, else ten; of who
// has them all and is rich, fifty. rest: openings to the next chest, 0 when there is none any more.
int cycleMoreOpenTimes(int rest, int64_t price, int64_t points);

} // namespace game
