#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

#include <map>

namespace game {

ENUM(LocalNotifyDefine, NOTIFICATION_PARNTER_FULL = 1, NOTIFICATION_STAMINA_FULL, NOTIFICATION_SEARCH_FULL,
	 NOTIFICATION_GOVERMENT_FULL, NOTIFICATION_COLLECTION_ALL_FULL, NOTIFICATION_COMPETITION_FULL,
	 NOTIFICATION_CHILD_VITALITY_FULL, NOTIFICATION_PRISON, NOTIFICATION_ACADEMY, NOTIFICATION_ACADEMY_TOUR,
	 NOTIFICATION_TRANSITIONING_FULL, NOTIFICATION_MAKING_FULL, NOTIFICATION_SENTRY_TOWER_FULL,
	 NOTIFICATION_ALLIANCE_BOSS_POWER_FULL = 15);

// Says when a reminder is due that NotifyMgr.cpp knows nothing of: in so many seconds. It stands beside what it is about.
//
//	const ReminderRule made{LocalNotifyDefine::NOTIFICATION_MAKING_FULL, [] { return secondsLeft(); }};
struct ReminderRule {
	ReminderRule(int id, double (*dueIn)());
};

// One reminder of push_rule, and for when the phone knows it.
class NotifyBase {
public:
	explicit NotifyBase(const Value &row) : cfg(row), notifyid(row["index"].toInt()) {}

	void fire(bool force = false); // tells the phone, unless it knows; force: also then
	double getFireTime() const;    // due in so many seconds; 0: there is nothing to wait for
	std::string getMessage() const;
	void recordFireTime();
	bool isSmallerEarly() const; // the phone knows a moment that is right or up to a minute early
	bool checkFire() const;      // it is on, and there is something to wait for
	void reset();
	void setIsCoverOld(bool isCoverOld) { bIsCoverOld = isCoverOld; }
	void setIsRepeatUnitDay(bool isDaily) { bIsRepeatUnitDay = isDaily; }

private:
	void tell(double delay);

	Value cfg;
	int notifyid;
	bool bIsCoverOld = true, bIsRepeatUnitDay = false;
	double _recordFireTime = 0;
};

// Lets the player's phone remind him when something in his kingdom is ready: his strength is back, a book is read.
//
// What is to come is told to the phone whenever the game leaves the foreground, and at once when a feature says that its moment
// has changed: send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY"}}). Which reminders there are, and
// their texts, stands in push_rule; NotifyMgr.cpp knows when each is due. A desktop reminds nobody.
class NotifyMgr : public CtrlBase {
public:
	void registerService();           // once at the start, before the login: what earlier runs have left is removed
	void fireAll(bool force = false); // only while a player is in the game, as fireOne()
	void fireOne(int id);

	double getFireTime(int id) const; // in so many seconds one of LocalNotifyDefine is due; not above 0: nothing to wait for
	std::string getMessage(int id) const;

	void addNotify(int id, double delay, const std::string &text, bool isDaily = false);
	void cancelNotify(int id);
	void cancelAllNotify();

	// One that isn't in push_rule, by a key of its own. With coverOld it takes the place of the one before.
	void addNotification(double delay, const std::string &key, const std::string &text, bool coverOld = true,
						 bool repeatDaily = false);
	void cancelNotification(const std::string &key);

	// Seconds until that time of the device's day, so many days from today: 1 is tomorrow.
	static int64_t reFutureDayTheTime(int days = 1, int hour = 0, int minute = 0, int second = 0);

	void onMessageRegister() override;
	void onEnterGame() override;

private:
	bool canFire(const char *operation) const;
	void initAllNotice();
	void onUpdateNotify(const Value &changed);

	bool isServiceRegister = false;
	std::map<int, NotifyBase> mapNoticeIns;
	std::map<std::string, int> keys_; // what their numbers are on a phone that wants numbers
	int lastKey_ = 1000;
};

inline void ZadaDAddNotice(double delaySeconds, const std::string &key, const std::string &message, bool coverOld = true,
						   bool repeatDaily = false)
{
	ctrl<NotifyMgr>().addNotification(delaySeconds, key, message, coverOld, repeatDaily);
}

} // namespace game
