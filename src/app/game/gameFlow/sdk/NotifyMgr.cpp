/*
 * Works out when each reminder is due and hands it to the phone's own notification class as a
 * delay in seconds and a text. A message or the move to the background leads to fireOne() or
 * fireAll(), then to NotifyBase::fire(), which compares the due moment with the one last recorded
 * and calls tell() if the phone has to learn something new. NotifyBase asks NotifyMgr for times
 * and for cancelling, and cancelling resets the NotifyBase in turn. registerService() has to run
 * first, since it builds the notices and opens the gate in canFire().
 */
#include "app/game/gameFlow/sdk/NotifyMgr.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/localized/i18n.h"
#include "app/common/util/display.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/noticeModule.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

#include <cmath>

namespace game {

const Controller<NotifyMgr> notifyMgrEntry{"NotifyMgr", Stage::DELAY};

namespace {

std::map<int, double (*)()> &otherRules() // filled before main()
{
	// Made at the first call, so a ReminderRule constant in another source file can register
	// whatever the order in which the files' globals are initialised.
	static std::map<int, double (*)()> rules;
	return rules;
}

// Seconds until it is due.
double dueIn(int id)
{
	switch (id) {
	case LocalNotifyDefine::NOTIFICATION_PARNTER_FULL: return ctrl<BeautyCtrl>().getRestoreMaxTimeEx();
	case LocalNotifyDefine::NOTIFICATION_STAMINA_FULL: return ctrl<ChapterBattleCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_SEARCH_FULL: return ctrl<VisitCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_COLLECTION_ALL_FULL: return double(ctrl<CollectCtrl>().getRestoreMaxTimeEx());
	case LocalNotifyDefine::NOTIFICATION_COMPETITION_FULL: return ctrl<competitionCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_CHILD_VITALITY_FULL:
		// The controller gives a moment here, not a span, so the clock is taken off. A moment
		// already past gives a negative number, which NotifyBase::getFireTime() raises to 0.
		return double(ctrl<ChildCtrl>().getTotalRecoverTime() - serviceFunctions::systemTime());
	case LocalNotifyDefine::NOTIFICATION_PRISON: return ctrl<PrisonCtrl>().getRestoreMaxTimeEx();
	case LocalNotifyDefine::NOTIFICATION_ACADEMY: return double(ctrl<AcademyCtrl>().getAllSeatRecoverTime());
	case LocalNotifyDefine::NOTIFICATION_ACADEMY_TOUR: return double(ctrl<AcademyCtrl>().getTourRecoverTime());
	case LocalNotifyDefine::NOTIFICATION_SENTRY_TOWER_FULL: return std::ceil(ctrl<competitionCtrl>().getResFullTime());
	case LocalNotifyDefine::NOTIFICATION_ALLIANCE_BOSS_POWER_FULL:
		return double(ctrl<AllianceBossCtrl>().getLeftTimeForFullStamina());
	default: break;
	}
	// Reached only by ids without a case above, so a ReminderRule can't override one of those. An
	// id without any rule gives 0, nothing to wait for.
	auto rule = otherRules().find(id);
	return rule == otherRules().end() ? 0 : rule->second();
}

double now() // by the clock of the delays: another one is rounded elsewhere
{
	return double(serviceFunctions::systemTime());
}

// --- the phones' own classes

constexpr const char *androidClass = "DeviceUtils", *iosClass = "NotificationHelper";

// Android knows a reminder by its number, iOS by a text.
void add(int id, const std::string &key, double delay, const std::string &text, bool repeatDaily)
{
	// Fractions are cut off: 59.9 becomes 59. The repeatDaily flag goes only into the iOS call,
	// and on a desktop neither branch runs.
	auto seconds = int64_t(delay);
	if (isandroid())
		device().callNative(androidClass, "addNotify", Value::list({"", text, std::to_string(seconds), id, 0}));
	else if (isios())
		device().callNative(
			iosClass, "addNotificationByPex",
			Value::table({{"firedate", seconds}, {"key", key}, {"message", text}, {"isReaptUnitDay", repeatDaily}}));
}

void remove(int id, const std::string &key)
{
	if (isandroid())
		device().callNative(androidClass, "removeNotify", Value::list({id}));
	else if (isios())
		device().callNative(iosClass, "removeNotificationByPex", Value::table({{"key", key}}));
}

} // namespace

ReminderRule::ReminderRule(int id, double (*dueIn)())
{
	// A second rule for the same id replaces the first.
	otherRules()[id] = dueIn;
}

// --- one reminder

void NotifyBase::fire(bool force)
{
	constexpr double day = 86400;
	if (cfg["pullMark"] != 1 || !ctrl<SystemUnlockCtrl>().isUnlock(cfg["systemID"].toInt()))
		return;
	double delay = getFireTime();
	// While something is to come, the phone is told unless it already has a good moment, and force
	// skips that comparison. With nothing to wait for, pullPush alone decides, even under force,
	// and the reminder is set a day ahead: delay 0 with pullPush 1 gives 86400 s.
	bool isTold = delay > 0 ? force || !isSmallerEarly() : cfg["pullPush"] == 1;
	if (isTold)
		tell(delay > 0 ? delay : day);
	log(format("reminder %s %s: due in %s s, the phone has it for %s, now %s: %s",
			   {notifyid, isTold ? "told" : "left", delay, _recordFireTime, now(), getMessage()}));
}

void NotifyBase::tell(double delay)
{
	auto &manager = ctrl<NotifyMgr>();
	// Read before cancelNotify(), whose reset() would turn a daily reminder into a single one.
	bool isDaily = bIsRepeatUnitDay; // cancelling resets it
	if (bIsCoverOld)
		manager.cancelNotify(notifyid);
	// Has to follow the cancelling, which sets the record to 0. The record keeps the due moment as
	// it is, while the phone gets the delay that checkTime() returns, so isSmallerEarly() compares
	// like with like.
	recordFireTime();
	manager.addNotify(notifyid, NoticeModule::checkTime(delay, serviceFunctions::deviceTime()), getMessage(), isDaily);
}

double NotifyBase::getFireTime() const
{
	return std::max(0.0, ctrl<NotifyMgr>().getFireTime(notifyid));
}
std::string NotifyBase::getMessage() const
{
	// Looked up anew at each call, so a reminder has the language of the moment it is told.
	return i18n(cfg["text"]);
}
void NotifyBase::recordFireTime()
{
	_recordFireTime = now() + getFireTime();
}
bool NotifyBase::isSmallerEarly() const
{
	constexpr double sameMoment = 60;
	// Positive when the thing is ready later than the phone believes. With 1600 recorded, at 1200
	// and 430 s to go it is 30, so the phone is left alone; with 390 s to go it is -10, the phone
	// would be late, and it is told again. After reset() the record is 0, the difference is huge
	// and the next fire() tells.
	double later = now() + getFireTime() - _recordFireTime;
	return later >= 0 && later <= sameMoment;
}
bool NotifyBase::checkFire() const
{
	// Looks neither at the system's unlocking nor at pullPush, which fire() does test.
	return cfg["pullMark"] == 1 && getFireTime() > 0;
}
void NotifyBase::reset()
{
	bIsCoverOld = true;
	bIsRepeatUnitDay = false;
	_recordFireTime = 0;
}

// --- all of them

void NotifyMgr::registerService()
{
	if (isios())
		device().callNative(iosClass, "registerNotificationByPex");
	// Comes before the cancelling, because on Android cancelAllNotify() does nothing while
	// mapNoticeIns is empty.
	initAllNotice();
	isServiceRegister = true;
	cancelAllNotify();
}

void NotifyMgr::initAllNotice()
{
	mapNoticeIns.clear();
	Value rules = gConfig->getServerTable("push_rule");
	for (auto [name, id] : membersOf<LocalNotifyDefine>())
		if (Value row = rules[id])
			mapNoticeIns.emplace(id, NotifyBase(row));
		else
			log("NotifyMgr:initAllNotice() notify config not found. id:" + std::to_string(id));
}

void NotifyMgr::onMessageRegister()
{
	listen("MESSAGE_LOCAL_NOTIFY_UPDATE", [this](const Value &changed) { onUpdateNotify(changed); });
	listen("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", [this](const Value &moved) {
		// Coming back to the foreground does nothing; what was told stays on the phone.
		if (moved["groudType"] == int(GOTO_BACK_GROUD))
			fireAll();
	});
}

void NotifyMgr::onUpdateNotify(const Value &changed)
{
	std::string name = changed["notifyName"].toText();
	if (auto id = membersOf<LocalNotifyDefine>().value(name))
		fireOne(*id);
	else
		log("NotifyMgr:onUpdateNotify() no such reminder: " + name);
}

// What another player has left behind isn't true for this one.
void NotifyMgr::onEnterGame()
{
	cancelAllNotify();
	// Cancelling everything leaves the records as they were. Without this reset, isSmallerEarly()
	// could take a removed reminder for one the phone still has, and it would never be told.
	for (auto &[id, notice] : mapNoticeIns)
		notice.reset();
}

bool NotifyMgr::canFire(const char *operation) const
{
	// Only the first hindrance is logged: before the game is entered, a service that isn't
	// registered goes unmentioned.
	const char *hindrance = !gGameFlowContext->bEnterGame ? "not enter game"
							: !isServiceRegister          ? "service not register"
														  : nullptr;
	if (hindrance)
		log(std::string("NotifyMgr:") + operation + "() " + hindrance);
	return !hindrance;
}

void NotifyMgr::fireAll(bool force)
{
	if (canFire("fireAll"))
		for (auto &[id, notice] : mapNoticeIns)
			notice.fire(force);
}

void NotifyMgr::fireOne(int id)
{
	if (!canFire("fireOne"))
		return;
	if (auto notice = mapNoticeIns.find(id); notice != mapNoticeIns.end())
		notice->second.fire();
	else
		log("NotifyMgr:fireOne() notify instance not found. id: " + std::to_string(id));
}

double NotifyMgr::getFireTime(int id) const
{
	// May be negative, unlike NotifyBase::getFireTime(). An id without a row in push_rule gives 0
	// even if a rule for it exists.
	return mapNoticeIns.contains(id) ? dueIn(id) : 0;
}
std::string NotifyMgr::getMessage(int id) const
{
	auto notice = mapNoticeIns.find(id);
	return notice == mapNoticeIns.end() ? "" : notice->second.getMessage();
}

void NotifyMgr::addNotify(int id, double delay, const std::string &text, bool isDaily)
{
	// The number as text is the key, and cancelNotify() builds the same one, or iOS wouldn't find
	// the reminder. Nothing is recorded here; tell() does that.
	add(id, std::to_string(id), delay, text, isDaily);
}

void NotifyMgr::cancelNotify(int id)
{
	auto notice = mapNoticeIns.find(id);
	if (!isServiceRegister || notice == mapNoticeIns.end()) {
		log("NotifyMgr:cancelNotify() nothing to cancel. id: " + std::to_string(id));
		return;
	}
	// Puts the cover and daily flags back to their defaults too, so a caller who wants others has
	// to set them again afterwards.
	notice->second.reset();
	remove(id, std::to_string(id));
}

void NotifyMgr::cancelAllNotify()
{
	Value ids = Value::list();
	for (auto &[id, notice] : mapNoticeIns)
		ids.push(id);
	if (isios())
		device().callNative(iosClass, "removeAllNotificationByPex");
	else if (isandroid() && ids.size() && !device().callNative(androidClass, "removeAllServerAndClientNotify").ok)
		device().callNative(androidClass, "removeAllNotify", Value::list({Json::encode(ids)})); // an older build
}

// --- others

void NotifyMgr::addNotification(double delay, const std::string &key, const std::string &text, bool coverOld, bool repeatDaily)
{
	if (coverOld)
		cancelNotification(key);
	// Numbers start at 1001, clear of the push_rule ids, which end at 15, so on Android neither
	// kind replaces the other. Without coverOld the earlier reminder isn't removed, and the key
	// leads to the newer number from then on.
	int number = keys_[key] = ++lastKey_;
	add(number, key, delay, text, repeatDaily);
}

void NotifyMgr::cancelNotification(const std::string &key)
{
	// Looks up and forgets the key in one step; an unknown key gives an empty node, and the phone
	// isn't called.
	if (auto known = keys_.extract(key))
		remove(known.mapped(), key);
}

int64_t NotifyMgr::reFutureDayTheTime(int days, int hour, int minute, int second)
{
	int64_t now = serviceFunctions::deviceTime();
	Date date = dateOf(now + days * 86400);
	// Only the date is taken from the shifted moment, the time of day from the arguments. At
	// 15:00, one day and hour 8 give 17 hours, 61200 s; with days 0 the same hour is past and the
	// result is -25200.
	return timeOf({.year = date.year, .month = date.month, .day = date.day, .hour = hour, .min = minute, .sec = second}) - now;
}

} // namespace game
