#include "app/game/commonView/events/stageTime.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game {

Value stageTimeText(const Activity &event)
{
	enum { NOTICE = 1, OPEN };
	if (event.isEnd())
		return i18nt("offers_over");
	int stage = event.getStageCurrent();
	Value text = stage == NOTICE ? Value("offers_opens_in") : stage == OPEN ? Value(723110) : Value("offers_claim_in");
	double left = double(event.getNextTimestamp() - ctrl<TimeCtrl>().getServerTime());
	return i18nt_rich_html(text, Value::table({{"time", ZadaDGetRemainTimeString(left)}}));
}

} // namespace game
