/*
 * Words the time left in an event's stage, measured against the server's clock.
 */
#include "app/game/commonView/events/stageTime.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

Value stageTimeText(const Activity &event)
{
	// The end is checked first, because stages other than 1 and 2 would read as time to claim.
	return event.isEnd() ? i18nt("offers_over") : stageTimeText(event.getStageCurrent(), event.getNextTimestamp());
}

Value stageTimeText(int stage, int64_t end)
{
	enum { NOTICE = 1, OPEN };
	Value text = stage == NOTICE ? Value("offers_opens_in") : stage == OPEN ? Value(723110) : Value("offers_claim_in");
	double left = double(end - ctrl<TimeCtrl>().getServerTime());
	return i18nt_rich_html(text, Value::table({{"time", ZadaDGetRemainTimeString(left)}}));
}

} // namespace game
