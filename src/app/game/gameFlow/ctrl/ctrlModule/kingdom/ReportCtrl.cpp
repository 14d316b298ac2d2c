/*
 * Mirrors how many people wait, when the next one comes and which event stands before the lord, as
 * the reportSync push tells it. Between pushes a countdown rule adds people one by one. Decisions
 * go out as requests, and their answers pass through tell, which announces the outcome and opens
 * the reward view. The hints and the reminder at the end derive from the same state.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ReportCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/reportRead.h"
#include "app/common/things.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "server/affairWorth.h"

namespace game {

const Controller<ReportCtrl> reportCtrlEntry{"ReportCtrl", Stage::EARLY};

void ReportCtrl::onMessageRegister()
{
	push("reportSync", [this](const Value &content) { take(content); });
	// The rule raises the number locally by one person at a time, without waiting for a push.
	// isMax compares with >= because times can stand above maxTimes.
	gCdMgr->setStaminaRule(*this, CdDef::REPORT,
						   {.restore = [this] { data_.times++; },
							.isMax = [this] { return data_.times >= data_.maxTimes; },
							.interval = [] { return reportRead::getConfigCfg()["interval"].toReal(); },
							.message = "MSSSAGE_SERVER_REPORT_TIMESCHANGE"});
}

void ReportCtrl::take(const Value &content)
{
	// The former event is kept because readRecord overwrites it. READR goes out when the event
	// changes from 0 to 7 or from 5 to 7, but not when 7 is told again or when it falls back to 0.
	int64_t before = data_.waitingReport;
	engine::readRecord(content, data_);
	gCdMgr->stopCd(CdDef::REPORT);
	gCdMgr->startCd(CdDef::REPORT, double(data_.next));
	send("MSSSAGE_SERVER_REPORT_TIMESCHANGE");
	send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_GOVERMENT_FULL"}});
	if (data_.waitingReport && data_.waitingReport != before)
		send("MSSSAGE_SERVER_REPORT_READR");
}

void ReportCtrl::resetData(bool)
{
	data_ = {};
	gCdMgr->stopCd(CdDef::REPORT);
}

// --- who waits

int ReportCtrl::getTimesState() const
{
	using State = ReportDef::TimesStateType;
	// Zero is tested first, so an empty hall is NOTENOUGH even if maxTimes is 0 too. With a
	// maximum of 10, 9 gives NORMAL, 10 FULL and 11 MAXLIMIT.
	if (data_.times <= 0)
		return State::NOTENOUGH;
	return data_.times > data_.maxTimes ? State::MAXLIMIT : data_.times == data_.maxTimes ? State::FULL : State::NORMAL;
}

double ReportCtrl::getRestoreMaxTimeEx() const
{
	int64_t missing = data_.maxTimes - data_.times;
	double interval = reportRead::getConfigCfg()["interval"].toReal();
	// The interval in progress counts only with what is left of it, hence missing - 1 full ones.
	// With 7 of 10 waiting, 100 seconds left and an interval of 600, the answer is 100 + 2 * 600 =
	// 1300.
	return missing <= 0 ? 0 : gCdMgr->getSTACdTime(CdDef::REPORT) + double(missing - 1) * interval;
}

int64_t ReportCtrl::getUntilWise() const
{
	int64_t each = reportRead::getConfigCfg()["wise"].toWhole(1);
	// Runs from each down to 1 and never reaches 0: with each at 5, 4 decisions made give 1, and 5
	// made give 5 again.
	return each - data_.decided % each;
}

ReportCtrl::Choice ReportCtrl::getChoice(int choice) const
{
	Value row = reportRead::getEventCfg(data_.waitingReport)["choices"].at(choice);
	Choice shown{i18nt(row["text"]), thingsOf(row["cost"]), thingsOf(row["reward"]), bool(row["next"])};
	int share = ctrl<DispatchCtrl>().getHouseShare(SystemDef::SystemID::CONGRESS);
	// The counts in the table are only a base; affairWorth works in the player's level and the
	// dispatch share. Costs are shown as the table has them.
	for (ItemInfo &thing : shown.reward)
		thing.count = server::affairWorth(thing.type, thing.count, ctrl<PlayerBaseCtr>().getLevel(), share);
	return shown;
}

// --- requests

void ReportCtrl::reqNext()
{
	request("reportNext", Value::table());
}
void ReportCtrl::reqDecide(int choice)
{
	// The number of decisions made goes along, so two taps before the next reportSync carry the
	// same number. tell drops the empty answer to the second.
	request("reportDecide", Value::table({{"decided", data_.decided}, {"choice", choice}}),
			[this](const Value &answer) { tell(answer); });
}
void ReportCtrl::reqMinister()
{
	request("reportMinister", Value::table({{"decided", data_.decided}}), [this](const Value &answer) { tell(answer); });
}
void ReportCtrl::reqRecover(int64_t summons)
{
	request("reportRecover", Value::table({{"count", summons}}));
}

// Serves both kinds of answer: one with a count comes from the minister, one without it from a
// single decision. That choice settles the message, the title and the text.
void ReportCtrl::tell(const Value &answer)
{
	Value count = answer["count"], reward = answer["reward"], isWise = answer["isWise"];
	if (!count && !answer["eventID"]) // a second tap
		return;
	if (count)
		send("MSSSAGE_SERVER_REPORT_READALL", {{"count", count}, {"reward", reward}, {"isWise", isWise}});
	else
		send("MSSSAGE_SERVER_REPORT_PROCESSBACK",
			 {{"eventID", answer["eventID"]}, {"choice", answer["choice"]}, {"reward", reward}, {"isWise", isWise}});
	// With a count of 0 the minister has settled nothing, so READALL is sent but no reward view
	// opens and no EVENTOVER follows.
	if (count == 0) // the next matter is for the lord himself
		return;
	// The event comes from the answer rather than from waitingReport, which a reportSync may have
	// changed by now.
	int64_t eventID = answer["eventID"].toWhole();
	Value result = reportRead::getEventCfg(eventID)["choices"].at(answer["choice"].toInt())["result"],
		  who = count ? Value() : i18nt(reportRead::getEventPerson(eventID)["nameID"]); // speaks
	gameUtil::commonShowReward(*this,
							   {.rewards = reward,
								.showType = gameUtil::ViewType::REPORT,
								.title = isWise.toBool() ? i18nt("affair_wise") : who,
								.describe = count ? i18nt("affair_minister_heard", {{"num", count}}) : i18nt(result)},
							   [] { send("MSSSAGE_SERVER_REPORT_EVENTOVER"); });
}

// --- what waits for the lord

const std::vector<const char *> changes{"MSSSAGE_SERVER_REPORT_TIMESCHANGE"};

// Lit while somebody stands before the lord or the places outside are full or more than full. The
// list of messages is defined above the hints because objects in one file are initialised in
// order.
const Hint hall{gHintType::GOVERNMENT,
				[](const Value &) {
					auto &reports = ctrl<ReportCtrl>();
					return int(reports.waitingReport() || reports.getTimesState() == ReportDef::TimesStateType::FULL ||
							   reports.getTimesState() == ReportDef::TimesStateType::MAXLIMIT);
				},
				changes};
const Hint wise{gHintType::GOVERNMENT_WISE, [](const Value &) { return int(ctrl<ReportCtrl>().getUntilWise() == 1); }, changes};
// Lit only if nobody stands inside, nobody waits outside and the player holds the item that brings
// people. Item messages are listed too, since gaining or spending that item changes the result.
const Hint add{gHintType::GOVERNMENT_BTNADD,
			   [](const Value &) {
				   auto &reports = ctrl<ReportCtrl>();
				   constexpr int64_t summons = 226010010;
				   return int(!reports.waitingReport() && !reports.getTimes() && getResourceOrItemNum(summons) > 0);
			   },
			   {"MSSSAGE_SERVER_REPORT_TIMESCHANGE", "MESSAGE_SERVER_ITEM_INFO_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE"}};

const ReminderRule full{LocalNotifyDefine::NOTIFICATION_GOVERMENT_FULL, [] { return ctrl<ReportCtrl>().getRestoreMaxTimeEx(); }};

} // namespace game
