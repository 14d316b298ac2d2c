/*
 * Decides when an advert may be watched, preloads it in time and passes on the reward. Two waits
 * count: the server's, from the last reward time and the number of rewards, and a short local
 * pause after a click, kept in the player's settings. Each push goes through take, which stores
 * both numbers and then calls refreshADButtonLogic; that one reschedules itself with timers until
 * the advert can be loaded. The limits come from the ad_reward row of the server config, with
 * defaults for missing values.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdvertisementCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/helpers/timers.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/localSettingRead.h"

namespace game {

const Controller<AdvertisementCtrl> advertisementCtrlEntry{"AdvertisementCtrl", Stage::EARLY};

using SystemDef::SystemID;

const MainBtnWay advertButton{SystemID::ADREWARD,
							  {.enter = [] { ctrl<AdvertisementCtrl>().onAdClick(); },
							   .until = [] { return ctrl<AdvertisementCtrl>().getCdTimestamp(); },
							   .changes = {"MESSAGE_ADVERTISEMENT_UPDATE"}}};

// Both in seconds: how long before the wait ends loading begins, and the wait when the config
// gives none.
constexpr int64_t PRELOAD_TIME = 120, usualWait = 600;
constexpr const char *clickCd = "Advertisement_clickCD-integer";

static Value rules()
{
	return gConfig->getServerConfig("ad_reward", 1, true);
}
static int64_t now()
{
	return ctrl<TimeCtrl>().getServerTime();
}

int AdvertisementCtrl::limitTime() const
{
	return rules()["limitTime"].toInt(5);
}
int AdvertisementCtrl::getLeft() const
{
	// Never below 0, even if the server counts more rewards than the config allows; callers test
	// for exactly 0.
	return std::max(0, limitTime() - rewardTimes);
}
int64_t AdvertisementCtrl::nextTime() const
{
	// The wait depends on how many have been rewarded: after the second, entry 2 of successCD
	// applies. With a last reward at 10000 and no number in that entry, the next may start at
	// 10600.
	const Value waits = rules()["successCD"];
	return lastRewardTime + waits.at(rewardTimes).toWhole(usualWait);
}

static void tell(const char *name, const Value &content)
{
	constexpr int depth = 5;
	log(std::string(name) + " " + content.dump(depth));
}

void AdvertisementCtrl::onMessageRegister()
{
	push("adDataSync", [this](const Value &content) {
		tell("adDataSync", content);
		take(content);
	});
	push("adSuccessSync", [this](const Value &content) {
		tell("adSuccessSync", content);
		takeReward(content);
	});
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) {
		if (message["systemID"] == int(SystemID::ADREWARD))
			refreshADButtonLogic();
	});
}

void AdvertisementCtrl::takeReward(const Value &content)
{
	// The counters are stored first, so that whatever the reward screen asks already sees the new
	// wait and the lower number left.
	take(content);
	gameUtil::commonShowReward({.rewards = content["list"], .title = i18nt(726004)});
}

void AdvertisementCtrl::take(const Value &content)
{
	rewardTimes = content["rewardTimes"].toInt();
	lastRewardTime = content["lastRewardTime"].toWhole();
	refreshADButtonLogic();
}

// Loads an advert shortly before it may be watched; until the kit has started, asks again each second.
void AdvertisementCtrl::refreshADButtonLogic()
{
	// On the "kel" channel adverts stay off unless the local setting turns them on. Then nothing
	// is loaded and no timer is set, but the update message still goes out.
	bool isOff = gSDKMgr->getAppChannel() == "kel" && !localSettings().getItem("GameSDK_OpenAD-bool").toBool();
	if (!isOff && !gGameSDK->hasLoadedAd(gGameSDK->getDefaultUnitID())) {
		auto again = [this](const char *key, double seconds) {
			ZadaDDelayCallOnce(*this, key, [this] { refreshADButtonLogic(); }, seconds);
		};
		int64_t wait = nextTime() - now();
		// Nothing can be loaded before the kit has set its flag, so this is checked ahead of the
		// limits and the unlock.
		if (!localSettings().getItem("ad_init_flag-bool").toBool()) {
			again("tryToPreloadAd", 1);
		} else if (getLeft() > 0 && ctrl<SystemUnlockCtrl>().isUnlock(SystemID::ADREWARD)) {
			if (wait < PRELOAD_TIME) {
				gGameSDK->preloadAD();
			} else {
				log("the next advert may be watched in " + std::to_string(wait) + " seconds");
				// The extra second brings the next call past the strict comparison above: a wait
				// of 300 asks again in 181 seconds, when 119 are left and loading starts. Without
				// it the wait would be exactly 120 and a further round needed.
				again("preload_new_ad", double(wait - PRELOAD_TIME + 1));
			}
		}
	}
	send("MESSAGE_ADVERTISEMENT_UPDATE");
}

void AdvertisementCtrl::onAdClick()
{
	std::string unitID = gGameSDK->getDefaultUnitID();
	gSDKMgr->logEvent(ZVKLogEventEnum::Game::ADClickPlacement, Value::table({{"adunitid", unitID}, {"placementid", "0"}}));
	// Both checks show their own tip, and the second runs only if the first passes, so the player
	// gets one reason at a time.
	if (!ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemID::ADREWARD) || !mayWatch())
		return;
	// The click starts the loading itself when no advert is ready; the player has to press again
	// later, as nothing opens the view afterwards.
	if (!gGameSDK->hasLoadedAd(unitID)) {
		gGameSDK->preloadAD();
		ZadaDShowMsgTip(i18nt(726008));
		return;
	}
	gUIMgr->show(SystemDef::getViewName(SystemID::ADREWARD));
}

bool AdvertisementCtrl::mayWatch() const
{
	constexpr int64_t minute = 60;
	// Both are seconds still to go, and 0 or less means over.
	int64_t wait = nextTime() - now(), pause = ZadaDConfigGet(clickCd, {.byUID = true}).toWhole() - now();
	// The order picks the one tip to show: none left comes before any wait. A wait of 150 is told
	// as 2 minutes and 30 seconds, one of 45 as 45 seconds. The click pause is named only when the
	// server's wait is over.
	if (getLeft() == 0)
		ZadaDShowMsgTip(i18nt(726007));
	else if (wait >= minute)
		ZadaDShowMsgTip(i18nt(726006, {{"num1", wait / minute}, {"num2", wait % minute}}));
	else if (wait > 0 || pause > 0)
		ZadaDShowMsgTip(i18nt(726005, {{"num", wait > 0 ? wait : pause}}));
	else
		return true;
	return false;
}

void AdvertisementCtrl::startClickCd() const
{
	// Stores the moment at which the pause ends, not its length, so it goes on counting while the
	// game is closed.
	ZadaDConfigSet(clickCd, now() + rules()["clickCD"].toWhole(30), {.byUID = true});
}

int64_t AdvertisementCtrl::getCdTimestamp() const
{
	int64_t pause = ZadaDConfigGet(clickCd, {.byUID = true}).toWhole();
	if (getLeft() == 0)
		return 0;
	// The server's wait goes first; the click pause counts only after it has run out.
	return now() < nextTime() ? nextTime() : now() < pause ? pause : 0;
}

std::vector<ItemInfo> AdvertisementCtrl::getRewards()
{
	std::vector<ItemInfo> drawn;
	const Value row = rules();
	// Each entry holds a number of draws, a chance out of 10000 and a pool. With {2, 2500, pool}
	// there are two draws, each hitting with 25 percent since 0 to 2499 of 0 to 9999 count. Every
	// hit takes a random item, so one item can appear twice and the list can also be empty.
	for (const Value &draws : row["clientRandomReward"].items()) {
		const Value &pool = draws.at(3);
		for (int i = 0; i < draws.at(1).toInt() && !pool.empty(); i++)
			if (randomWhole(0, 9999) < draws.at(2).toInt())
				drawn.push_back(ItemInfo::from(pool.at(randomWhole(1, int(pool.size())))));
	}
	return drawn;
}

} // namespace game
