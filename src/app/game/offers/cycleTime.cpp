#include "app/game/offers/cycleTime.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

static int64_t now()
{
	return ctrl<TimeCtrl>().getServerTime();
}

Value cycleTimeLeft(int groupID)
{
	auto times = ctrl<ActivityCycleTimeCtrl>().getStageTimes(groupID);
	int64_t next = now() < times.startTime ? times.startTime : times.settleTime;
	if (now() >= times.settleTime)
		return i18nt(880011);
	return i18nt(now() < times.startTime ? 125010 : 160098, {{"time", ZadaDGetRemainTimeString(double(next - now()))}});
}

bool isCycleSettled(int groupID)
{
	return now() >= ctrl<ActivityCycleTimeCtrl>().getStageTimes(groupID).settleTime;
}

Value cycleEventRule(int eventID)
{
	Value row = activityCycleTimeRead::getTimeEventCfgByID(eventID);
	return i18nt(row["describe"], {{"count", row["count"]}, {"score", row["score"]}});
}

int64_t cyclePointsOf(int64_t total, const Value &event)
{
	return total / std::max<int64_t>(1, event["count"].toWhole()) * event["score"].toWhole();
}

} // namespace game
