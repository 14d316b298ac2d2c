#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

#include <map>

namespace game {

ENUM(LocalNotifyDefine, NOTIFICATION_PARNTER_FULL = 1, NOTIFICATION_STAMINA_FULL, NOTIFICATION_SEARCH_FULL,
	 NOTIFICATION_COLLECTION_ALL_FULL = 5, NOTIFICATION_COMPETITION_FULL, NOTIFICATION_CHILD_VITALITY_FULL, NOTIFICATION_PRISON,
	 NOTIFICATION_ACADEMY, NOTIFICATION_ACADEMY_TOUR, NOTIFICATION_SENTRY_TOWER_FULL = 13,
	 NOTIFICATION_ALLIANCE_BOSS_POWER_FULL = 15);

// Lets the player's phone remind him when something in his kingdom is ready: his strength is back, a book is read.
//
// What is to come is told to the phone whenever the game leaves the foreground, and at once when a feature says that its moment
// has changed: send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_ACADEMY"}}). Which reminders there are, and
// their texts, stands in push_rule; NotifyMgr.cpp knows when each is due. A desktop reminds nobody.
class NotifyMgr : public CtrlBase {
public:
	void fireAll(bool force = false); // force: also those that the phone knows already
	void fireOne(int id, bool force = false);

	// One that isn't in push_rule, by a key of its own. With coverOld it takes the place of the one before.
	void addNotification(double delay, const std::string &key, const std::string &text, bool coverOld = true,
						 bool repeatDaily = false);
	void cancelNotification(const std::string &key);

	// Seconds until that time of the device's day, so many days from today: 1 is tomorrow.
	static int64_t reFutureDayTheTime(int days = 1, int hour = 0, int minute = 0, int second = 0);

	// In so many seconds one of LocalNotifyDefine is due; not above 0: there is nothing to wait for.
	static double getFireTime(int id);

	void onMessageRegister() override;
	void onEnterGame() override;

private:
	std::map<int, double> recorded_;  // for when the phone has been told each
	std::map<std::string, int> keys_; // what their numbers are on a phone that wants numbers
	int lastKey_ = 1000;
};

inline void ZadaDAddNotice(double delaySeconds, const std::string &key, const std::string &message, bool coverOld = true,
						   bool repeatDaily = false)
{
	ctrl<NotifyMgr>().addNotification(delaySeconds, key, message, coverOld, repeatDaily);
}

} // namespace game
