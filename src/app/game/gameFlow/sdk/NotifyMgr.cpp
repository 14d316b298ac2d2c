#include "app/game/gameFlow/sdk/NotifyMgr.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/localized/i18n.h"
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
#include "app/game/gameFlow/sdk/noticeModule.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

#include <cmath>

namespace game {

const Controller<NotifyMgr> entry{"NotifyMgr", Stage::DELAY};

double NotifyMgr::getFireTime(int id)
{
	switch (id) {
	case LocalNotifyDefine::NOTIFICATION_PARNTER_FULL: return ctrl<BeautyCtrl>().getRestoreMaxTimeEx();
	case LocalNotifyDefine::NOTIFICATION_STAMINA_FULL: return ctrl<ChapterBattleCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_SEARCH_FULL: return ctrl<VisitCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_COLLECTION_ALL_FULL: return double(ctrl<CollectCtrl>().getRestoreMaxTimeEx());
	case LocalNotifyDefine::NOTIFICATION_COMPETITION_FULL: return ctrl<competitionCtrl>().getRestoreMaxTime();
	case LocalNotifyDefine::NOTIFICATION_CHILD_VITALITY_FULL:
		return double(ctrl<ChildCtrl>().getTotalRecoverTime() - serviceFunctions::systemTime());
	case LocalNotifyDefine::NOTIFICATION_PRISON: return ctrl<PrisonCtrl>().getRestoreMaxTimeEx();
	case LocalNotifyDefine::NOTIFICATION_ACADEMY: return double(ctrl<AcademyCtrl>().getAllSeatRecoverTime());
	case LocalNotifyDefine::NOTIFICATION_ACADEMY_TOUR: return double(ctrl<AcademyCtrl>().getTourRecoverTime());
	case LocalNotifyDefine::NOTIFICATION_SENTRY_TOWER_FULL: return std::ceil(ctrl<competitionCtrl>().getResFullTime());
	case LocalNotifyDefine::NOTIFICATION_ALLIANCE_BOSS_POWER_FULL:
		return double(ctrl<AllianceBossCtrl>().getLeftTimeForFullStamina());
	default: return 0;
	}
}

namespace {

// --- the phones' own classes

constexpr const char *androidClass = "DeviceUtils", *iosClass = "NotificationHelper";
bool isAndroid()
{
	return device().platform == "android";
}
bool isApple()
{
	return device().platform == "ios";
}

// Android knows a reminder by its number, iOS by a text.
void addNotify(int id, const std::string &key, double delay, const std::string &text, bool repeatDaily = false)
{
	auto seconds = int64_t(delay);
	if (isAndroid())
		device().callNative(androidClass, "addNotify", Value::list({"", text, std::to_string(seconds), id, 0}));
	else if (isApple())
		device().callNative(
			iosClass, "addNotificationByPex",
			Value::table({{"firedate", seconds}, {"key", key}, {"message", text}, {"isReaptUnitDay", repeatDaily}}));
}

void cancelNotify(int id, const std::string &key)
{
	if (isAndroid())
		device().callNative(androidClass, "removeNotify", Value::list({id}));
	else if (isApple())
		device().callNative(iosClass, "removeNotificationByPex", Value::table({{"key", key}}));
}

void cancelAllNotify(const Value &ids)
{
	if (isApple()) {
		device().callNative(iosClass, "registerNotificationByPex");
		device().callNative(iosClass, "removeAllNotificationByPex");
	} else if (isAndroid() && !device().callNative(androidClass, "removeAllServerAndClientNotify").ok) {
		device().callNative(androidClass, "removeAllNotify", Value::list({Json::encode(ids)})); // an older build
	}
}

} // namespace

void NotifyMgr::onMessageRegister()
{
	listen("MESSAGE_LOCAL_NOTIFY_UPDATE", [this](const Value &changed) {
		if (auto id = membersOf<LocalNotifyDefine>().value(changed["notifyName"].text()))
			fireOne(*id);
	});
	listen("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", [this](const Value &moved) {
		if (moved["groudType"] == int(GOTO_BACK_GROUD))
			fireAll();
	});
}

// What an earlier run or another player has left behind is no longer true.
void NotifyMgr::onEnterGame()
{
	recorded_.clear();
	Value ids = Value::list();
	for (auto [id, row] : gConfig->getServerTable("push_rule").entries())
		ids.push(row["index"]);
	cancelAllNotify(ids);
	fireAll();
}

void NotifyMgr::fireAll(bool force)
{
	for (auto [id, row] : gConfig->getServerTable("push_rule").entries())
		fireOne(row["index"].toInt(), force);
}

void NotifyMgr::fireOne(int id, bool force)
{
	constexpr double day = 86400, sameMoment = 60;
	Value rule = gConfig->getServerTable("push_rule")[id];
	if (rule["pullMark"] != 1 || !ctrl<SystemUnlockCtrl>().isUnlock(rule["systemID"].toInt()))
		return;
	double delay = getFireTime(id), due = double(serviceFunctions::systemTime()) + std::max(0.0, delay);
	if (delay <= 0 && rule["pullPush"] != 1)
		return;
	if (auto told = recorded_.find(id);
		!force && told != recorded_.end() && delay > 0 && due >= told->second && due <= told->second + sameMoment)
		return;
	cancelNotify(id, std::to_string(id));
	recorded_[id] = due;
	addNotify(id, std::to_string(id), NoticeModule::checkTime(delay > 0 ? delay : day, serviceFunctions::systemTime()),
			  i18n(rule["text"]));
}

void NotifyMgr::addNotification(double delay, const std::string &key, const std::string &text, bool coverOld, bool repeatDaily)
{
	if (coverOld)
		cancelNotification(key);
	int number = keys_[key] = ++lastKey_;
	addNotify(number, key, delay, text, repeatDaily);
}

void NotifyMgr::cancelNotification(const std::string &key)
{
	if (auto known = keys_.extract(key))
		cancelNotify(known.mapped(), key);
}

int64_t NotifyMgr::reFutureDayTheTime(int days, int hour, int minute, int second)
{
	int64_t now = serviceFunctions::deviceTime();
	Date date = dateOf(now + days * 86400);
	return timeOf({.year = date.year, .month = date.month, .day = date.day, .hour = hour, .min = minute, .sec = second}) - now;
}

} // namespace game
