/*
 * Asks in turn for three kinds of reward; a refusal doesn't stop the next.
 */
#include "month/Errand.h"
#include "month/Steward.h"

namespace month {

static void takePresents(Steward &lord)
{
	lord.ask("mailRewardAll");
	lord.ask("sevenDayReward");
	lord.ask("vipReward");
}

static const Errand presents{Errand::Time::presents, takePresents};

} // namespace month
