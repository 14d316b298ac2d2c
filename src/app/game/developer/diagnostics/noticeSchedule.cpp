/*
 * Keeps a table of local reminders and hands those that are due to the phone. Each row carries a
 * function instead of a time, so its delays are worked out from the controllers whenever somebody
 * asks, while the table itself is built once. In once() a delay of 0 or less stands for nothing to
 * wait for and becomes an empty list, which addNotice() then passes over.
 */
#include "app/game/developer/diagnostics/noticeSchedule.h"

#include "app/common/helpers/timeTexts.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "engine/files/localSettingRead.h"

namespace game::developer::noticeSchedule {

// A time that is over gives a negative number for day 0, so the next day is asked: at 12:00, for
// 10:30, -5400 is dropped in favour of 81000. Exactly 0 still counts as today.
double nextAt(int hour, int minute)
{
	int64_t today = NotifyMgr::reFutureDayTheTime(0, hour, minute);
	return double(today >= 0 ? today : NotifyMgr::reFutureDayTheTime(1, hour, minute));
}

double cardReminder(int64_t left)
{
	// An end time of 0, or one below 0 for a subscription without end, leaves a negative rest and
	// lands here too, so neither brings a reminder.
	if (left <= 0)
		return 0;
	auto [days, seconds, hours] = ZadaDConverSecondToDayAndHours(left);
	if (days < 1)
		return 0;
	return double(days == 1 ? seconds : NotifyMgr::reFutureDayTheTime(int(days) - 1) + seconds);
}

const std::vector<Notice> &notices()
{
	using Delays = std::vector<double>;
	// Static, so that the functions in the table can use it without capturing it; they live on
	// after this call has returned.
	static const auto once = [](double delay) { return delay > 0 ? Delays{delay} : Delays(); };
	static const auto inDays = [](int days) { return [days] { return once(double(NotifyMgr::reFutureDayTheTime(days, 18))); }; };
	constexpr const char *training = "System:GameMessageView:LevelTrain-bool", *resource = "System:GameMessageView:Resource-bool",
						 *prison = "Game:heroJail:heroCanExecute-bool";
	static const std::vector<Notice> all{
		{"NOTIFICATION_LOCAL_TECHNOLOGY", "Your scholars have read their books.", training,
		 [] { return once(double(ctrl<AcademyCtrl>().getAllSeatRecoverTime())); }},
		{"NOTIFICATION_LOCAL_EPIC_WAR", "Your scouts are ready to explore.", "",
		 [] { return once(ctrl<VisitCtrl>().getRestoreMaxTime()); }},
		{"NOTIFICATION_LOCAL_HERO_CANEXECUTE", "A prisoner awaits your judgement.", prison,
		 [] {
			 // Finds the shortest wait above 0, with 0 for none yet: 300, 0 and 120 give 120. If
			 // no prisoner has time left, once() gets 0 and there is no reminder.
			 double first = 0;
			 for (auto &prisoner : ctrl<PrisonCtrl>().getPrisoners())
				 if (auto left = double(ctrl<PrisonCtrl>().getJudgeTime(prisoner)); left > 0 && (!first || left < first))
					 first = left;
			 return once(first);
		 }},
		{"NOTIFICATION_LOCAL_GROWUPFUND", "Your growth fund pays out.", "",
		 [] { return ctrl<GrowthFundCtrl>().getWaitingCount(0) ? Delays{nextAt(10, 30)} : Delays(); }},
		{"NOTIFICATION_LOCAL_RECHARGEWEEKLY_NOTICE", "Your subscription ends soon.", "",
		 [] { return once(cardReminder(int64_t(ctrl<SubscribeCtrl>().getEndTime()) - ctrl<TimeCtrl>().getServerTime())); }},
		{"NOTIFICATION_LOCAL_HARVESTTIME", "Your fields are ripe.", resource,
		 [] { return once(double(ctrl<CollectCtrl>().getRestoreMaxTimeEx())); }},
		{"NOTIFICATION_LOCAL_NOTICE_TREEDAY", "Your kingdom misses you.", "", inDays(3)},
		{"NOTIFICATION_LOCAL_NOTICE_SEVENDAY", "A week without its ruler: your kingdom waits.", "", inDays(7)},
		{"NOTIFICATION_LOCAL_NOTICE_FIFTEENDAY", "Your throne still stands empty.", "", inDays(15)}};
	return all;
}

bool isOn(const Notice &notice)
{
	return !*notice.setting || localSettings().getItem(notice.setting).toBool();
}

void addNotice()
{
	// Delays count from the moment of this call, and those of a notice that is switched off aren't
	// even worked out.
	for (const Notice &notice : notices())
		if (isOn(notice))
			for (double delay : notice.delays())
				ZadaDAddNotice(delay, notice.key, notice.text);
}

} // namespace game::developer::noticeSchedule
