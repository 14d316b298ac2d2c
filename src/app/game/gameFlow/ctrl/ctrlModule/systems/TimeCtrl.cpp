/*
 * Derives the server's time from the director's clock plus an offset that each sync measures anew,
 * and reports when a UTC day begins. Until the first sync the device's clock stands in and no day
 * is reported.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

#include "app/game/gameFlow/GameServer.h"
#include "engine/node/Director.h"

#include <chrono>

namespace game {

const Controller<TimeCtrl> timeCtrlEntry{"TimeCtrl", Stage::EARLY, true};

constexpr int64_t daySeconds = 86400;

int64_t TimeCtrl::getServerTime() const
{
	if (isKnown_)
		return static_cast<int64_t>(director().scheduler().now() + ahead_);
	using namespace std::chrono;
	return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

void TimeCtrl::onMessageRegister()
{
	push("serverTimeSync", [this](const Value &content) { sync(content); });
}

void TimeCtrl::sync(const Value &content)
{
	// With server time 1000 at clock 40, ahead_ is 960; at clock 45.5 the server's time is 1005,
	// the fraction being cut off.
	ahead_ = static_cast<double>(content["time"].toWhole()) - director().scheduler().now();
	if (!std::exchange(isKnown_, true)) // else a day that has begun while the device slept is told
		day_ = getServerTime() / daySeconds;
}

void TimeCtrl::updateTimeCallBack(double)
{
	if (!isKnown_ || getServerTime() / daySeconds == day_)
		return;
	day_ = getServerTime() / daySeconds;
	send(gGameServer->isServerConnected ? "MESSAGE_MAINSCEN_NEWDAY" : "MESSAGE_MAINSCEN_NEWDAY_DISCONNECT");
}

int64_t serverNow()
{
	return ctrl<TimeCtrl>().getServerTime();
}

} // namespace game
