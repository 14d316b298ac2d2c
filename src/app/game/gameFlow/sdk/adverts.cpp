/*
 * Starts the adverts' kit, loads an advert ahead and shows it, with requests going to the native
 * SDK through gPexToSDK or as tabs made by tabSDK(). The longer steps are tabs that read the SDK's
 * answers from messages as they arrive. hasLoadedAd() decides both how a preload is reported and
 * whether showAD() goes ahead. testPreloadAdState follows an advert from loading through loaded or
 * failed to shown, and MESSAGE_ADVERTISEMENT_UPDATE goes out when one has been loaded or
 * dismissed. Within a showing one uuid ties the logged events together, and the tab's final step
 * gives the game back its screen and sound.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/timers.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SoundDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"

// Adverts that pay: loading them ahead, and showing one over the game.
namespace game {

using ZVKPexSDKEnum::showAdActionType;
namespace Game = ZVKLogEventEnum::Game;

namespace {

constexpr const char *initFlag = "ad_init_flag-bool", *switchedOn = "GameSDK_OpenAD-bool",
					 *showsErrors = "show_ad_error_info_flag-bool";
constexpr const char *advertVeil = "GameSDK:showAD";
// Least gap between two preloads on a phone, in the units of serverNow().
constexpr int64_t preloadInterval = 120;
constexpr int noAdvert = 726008;

// The platforms number their errors differently, so a code means nothing without its platform: 1
// is an empty answer on iOS but an invalid request on Android.
constexpr auto errorsOfIOS =
	lookup<int, const char *>({{0, "成功。"},
							   {1, "The ad request was successful, but no ad was returned."},
							   {2, "There was an error loading data from the network."},
							   {3, "The ad server experienced a failure processing the request."},
							   {4, "The current device's OS is below the minimum required version."},
							   {5, "The request was unable to be loaded before being timed out."},
							   {6, "Will not send request because the interstitial object has already been used."},
							   {7, "The mediation response was invalid."},
							   {8, "Error finding or creating a mediation ad network adapter."},
							   {9, "A mediation ad network adapter received an ad request, but did not fill. The adapter's error "
								   "is included as an underlyingError."},
							   {10, "Attempting to pass an invalid ad size to an adapter."},
							   {11, "Internal error."},
							   {12, "Invalid argument error."},
							   {13, "Received invalid response."},
							   {14, "Will not send request because the rewarded ad object has already been used."},
							   {19, "Will not send request because the ad object has already been used."},
							   {20, "Will not send request because the application identifier is missing."}});
constexpr auto errorsOfAndroid = lookup<int, const char *>({{-1, "未知错误。"},
															{0, "内部错误, 从广告服务器收到无效的响应."},
															{1, "广告请求无效；广告单元ID不正确"},
															{2, "网络异常."},
															{3, "广告请求成功，但由于缺少广告资源而没有返回任何广告."},
															{8, "缺少应用ID."},
															{9, "广告联盟未满足广告请求."},
															{10, "AdInfo广告请求中的对象具有不匹配的请求ID."}});

// By it the advert's network and the server know each showing: 8-4-4-4-12 hexadecimal digits.
std::string ADGUID()
{
	std::string id;
	for (int i = 0; i < 32; i++) {
		// i counts digits and not characters, so the dashes go in ahead of digits 8, 12, 16 and 20
		// and the finished id is 36 characters long.
		if (i == 8 || i == 12 || i == 16 || i == 20)
			id += '-';
		id += "0123456789abcdef"[randomWhole(0, 15)];
	}
	return id;
}

// Where the SDK has said which advert it is.
Value facts(const Value &advert, const std::string &unitID, const std::string &placementID)
{
	return Value::table({{"adnetworkclassname", advert["adNetworkClassName"].toText()},
						 {"adform", advert["adForm"].toText()},
						 {"adplatform", advert["adPlatform"].toText()},
						 {"adunitid", unitID},
						 {"placementid", placementID}});
}

} // namespace

// A desktop gets an empty id. On phones isBeta() picks the group of ids first, and the platform
// then picks the id within it.
std::string GameSDK::getDefaultUnitID() const
{
	return device().isDesktop() ? "" : gSvrConfig->adUnitID[gSDKMgr->isBeta() ? "beta" : "release"][device().platform].toText();
}

// --- starting

void GameSDK::ADInit()
{
	// The kel channel needs the switch in the local settings, other channels don't. A start that
	// has succeeded left initFlag behind and isn't repeated, and hasSub() keeps a second start
	// from running beside one that is still waiting for its answer.
	if ((gSDKMgr->getAppChannel() != "kel" || localSettings().getItem(switchedOn).toBool()) &&
		!localSettings().getItem(initFlag).toBool() && !hasSub("GameSDK:ADInit"))
		call("GameSDK:ADInit", tabInitAD());
}

Tab GameSDK::tabInitAD()
{
	log("[AD]adinit");
	Value network = Value::table(
		{{"app_id", gSvrConfig->adAppID[device().platform].toText()}, {"logging_enable", true}, {"sound_enable", false}});
	Value args = Value::table({{"info", Value::table({{"vungle", network}})}});
	return flow([this, args](Context &c) -> Flow<> {
		Value answer = co_await c.call("init", tabSDK(MethodName_AdSDK_init, args));
		const Value told = answer["args"];
		// The flag is set only on success, so after a failure the next ADInit() tries again. The
		// test devices are named here because the kit has just been started.
		if (told["success"].toBool()) {
			localSettings().setItem(initFlag, true);
			setTestDeviceIdentifiers();
		} else {
			for (auto [kind, status] : told["resultStatus"].entries())
				log("[AD]adinit error. adtype: " + kind.toText() + ", status: " + status.toText());
		}
	});
}

// --- loading ahead

std::optional<Value> GameSDK::isReady(const std::string &unitID, const std::string &placementID, const std::string &uuid,
									  bool isClick)
{
	auto response =
		gPexToSDK->Pex2SDK(MethodName_AdSDK_isReady, Value::table({{"adUnitID", unitID}, {"placementID", placementID}}));
	// The click is logged from the SDK's own description of the advert, so without data there is
	// nothing to log. This doesn't depend on the response code.
	if (isClick && response.data)
		gSDKMgr->logEvent(Game::ADClickShow, Value::table({{"adnetworkclassName", response.data["adNetworkClassName"].toText()},
														   {"adform", response.data["adForm"].toText()},
														   {"adplatform", response.data["adPlatform"].toText()},
														   {"adunitid", response.data["adUnitID"].toText()},
														   {"placementid", placementID},
														   {"uuid", uuid}}));
	// An empty optional means that the SDK didn't accept the question. An accepted answer is
	// handed back as it is, even if its data says no.
	return response.code == ZVKPexToSDK::accepted ? std::optional(response.data) : std::nullopt;
}

bool GameSDK::hasLoadedAd(const std::string &unitID) const
{
	// Other channels get false without the SDK being asked, and showAD() then tells the player
	// that there is no advert.
	if (gSDKMgr->getAppChannel() != "qx")
		return false;
	// Base versions below 1.27.001 are asked with the isReady method instead. The answer to either
	// question is read as a plain yes or no.
	const char *question = gSDKMgr->isBaseVersionLessThan("1.27.001") ? MethodName_AdSDK_isReady : MethodName_AdSDK_hasLoadedAd;
	auto response = gPexToSDK->Pex2SDK(question, Value::table({{"adUnitID", unitID}, {"placementID", "0"}}));
	return response.code == ZVKPexToSDK::accepted && response.data.toBool();
}

void GameSDK::preloadAD(const std::string &unitID, const std::string &placementID)
{
	testPreloadAdState = AdState::LOADING;
	// With the last preload at 1000, a call at 1100 is dropped because 100 is less than 120, and
	// one at 1120 goes through. Desktops aren't held back.
	if (!device().isDesktop() && serverNow() - lastPreloadCallTime < preloadInterval)
		return;
	lastPreloadCallTime = serverNow();
	safeCall(tabPreloadAD(unitID.empty() ? getDefaultUnitID() : unitID, placementID), "GameSDK:tabPreloadAD");
}

Tab GameSDK::tabPreloadAD(const std::string &unitID, const std::string &placementID)
{
	Value args = Value::table({{"preloadInfos", Value::list({Value::table({{"adUnitID", unitID}})})}});
	// begin is taken when the tab is made, so preloadtime covers the whole wait until the result
	// is there.
	auto loaded = [this, unitID, placementID, begin = serverNow()](int errorCode) {
		showADError(errorCode);
		log("[AD] preloadAD - showButton2 errorCode: " + std::to_string(errorCode));
		// The outcome rests on what hasLoadedAd() says now. The error code is shown and logged but
		// doesn't decide between loaded and failed.
		bool isThere = hasLoadedAd(unitID);
		testPreloadAdState = isThere ? AdState::LOADED : AdState::FAILED;
		gSDKMgr->logEvent(isThere ? Game::ADPreloadSuccess : Game::ADPreloadFail,
						  Value::table({{"adunitid", unitID},
										{"placementid", placementID},
										{"preloadtime", serverNow() - begin},
										{"errorcode", std::to_string(errorCode)}}));
		// Sent after the state has been set, so that a listener which looks at it finds LOADED.
		if (isThere)
			send("MESSAGE_ADVERTISEMENT_UPDATE");
	};
	return Tab{{"s1", [args](Context &c) { c.call("load", tabSDK(MethodName_AdSDK_preloadWithinfos, args)); }},
			   {"load_event", [loaded](Context &c, const Value &message) {
					// The answer to the call itself also passes here as a message of another kind.
					// Only an SDK event carries the results, so others are left alone and the tab
					// keeps waiting.
					if (message["event"] != "sdk_event")
						return false;
					// One unit was asked for, so one result is read. An answer without it reports
					// nothing but still ends the load.
					if (const Value result = message["response"]["args"]["results"].at(1))
						loaded(result["errorCode"].toInt());
					c.stop("load");
					return true;
				}}};
}

void GameSDK::showADError(int errorCode) const
{
	if (!localSettings().getItem(showsErrors).toBool())
		return;
	const std::string &platform = device().platform;
	// On platforms other than these two, and for codes missing from the table, the pointer is null
	// and the general text is shown. Code 5 has a text on iOS, for example, but none on Android.
	const char *const *known = platform == "ios"       ? errorsOfIOS.find(errorCode)
							   : platform == "android" ? errorsOfAndroid.find(errorCode)
													   : nullptr;
	ZadaDShowMsgTip((known ? std::string(*known) : "未知错误。 ") + "平台:" + platform + " code: " + std::to_string(errorCode));
}

// --- showing

void GameSDK::showAD(bool isClick, const std::string &unit, const std::string &placementID)
{
	std::string unitID = unit.empty() ? getDefaultUnitID() : unit;
	// Checked before a uuid is made or the veil goes up, so a missing advert costs the player no
	// more than a message.
	if (!hasLoadedAd(unitID)) {
		ZadaDShowMsgTip(i18nt(noAdvert));
		return;
	}
	std::string uuid = ADGUID();
	// The result isn't needed here. The call is made for the click event, which gets the same uuid
	// as the events of the showing that follows.
	isReady(unitID, placementID, uuid, isClick);
	safeCall(tabShowAD(unitID, placementID, uuid), "GameSDK:showAD");
}

// The game rests behind a veil while the advert stands over it; however that ends, the game goes on.
Tab GameSDK::tabShowAD(const std::string &unitID, const std::string &placementID, const std::string &uuid)
{
	Value args = Value::table({{"adUnitID", unitID},
							   {"ext", Value::table({{"uuid", uuid}})},
							   {"preload", true},
							   {"autoPreload", false},
							   {"placementID", placementID}});
	auto report = [unitID, placementID, uuid](const char *name, const Value &advert) {
		Value about = facts(advert, unitID, placementID);
		about.set("clicktime", std::to_string(serverNow()));
		about.set("uuid", uuid);
		// Only the two events about presenting carry a result, 1 for shown and 0 for failed. A
		// failure also gets the SDK's error code.
		if (name != Game::ADClose && name != Game::ADReward)
			about.set("result", int(name == Game::ADShowSuccess));
		if (name == Game::ADShowFail)
			about.set("errorcode", advert["error"]["errorCode"]);
		gSDKMgr->logEvent(name, about);
	};
	// Returns true so that it can stand at the end of the && chains below: when their conditions
	// hold, the showing is stopped and the message counts as dealt with.
	auto fail = [](Context &c) {
		ZadaDShowMsgTip(i18nt(noAdvert));
		c.stop("show");
		return true;
	};
	return Tab{{"s1",
				[args](Context &c) {
					// The veil and the silence come before the call, so the game is already
					// covered and quiet when the advert appears.
					gLoadingMgr->showLoading({.tag = advertVeil, .timeOut = 30});
					// a desktop's film is a screen of the game, whose buttons are heard
					device().isDesktop() ? soundAux->pauseBgm() : soundAux->pauseAll();
					c.call("show", tabSDK(MethodName_AdSDK_show, args));
				}},
			   {"show_event",
				[this, report, fail](Context &c, const Value &message) {
					// This is the SDK's reply to the call, not news of the advert. If the call was
					// accepted the expression is false and the tab waits on for events.
					if (message["event"] == "sdk_call")
						return message["response"]["code"] != ZVKPexToSDK::accepted && fail(c);
					if (message["event"] != "sdk_event")
						return false;
					const Value told = message["response"]["args"];
					switch (told["action"].toInt()) {
					case showAdActionType::IsReady:
						// A message without the field says nothing about readiness and must not
						// end the showing, hence the check with has().
						return told.has("isReadySuccess") && !told["isReadySuccess"].toBool() && fail(c);
					case showAdActionType::UnPreloadShow: return !told["isUnPreloadSuccess"].toBool() && fail(c);
					case showAdActionType::DidPresent:
						report(Game::ADShowSuccess, told);
						// On a phone the veil stays up behind the advert until the reward or the
						// end of the tab.
						if (device().isDesktop()) // there the film stands in the game itself
							gLoadingMgr->closeLoading(advertVeil);
						break;
					case showAdActionType::DidFailToPresent:
						report(Game::ADShowFail, told);
						c.stop("show");
						break;
					// The reward doesn't end the showing. The tab runs on until the dismissal,
					// which is reported as an event of its own.
					case showAdActionType::DidEarnReward:
						gLoadingMgr->closeLoading(advertVeil);
						report(Game::ADReward, told);
						break;
					case showAdActionType::DidDismiss:
						report(Game::ADClose, told);
						// The state is changed before the message, so that listeners already find
						// the advert used up.
						testPreloadAdState = AdState::SHOWN;
						send("MESSAGE_ADVERTISEMENT_UPDATE");
						c.stop("show");
						break;
					default: break;
					}
					return true;
				}},
			   {"final", [] {
					// The failing paths above stop the showing without touching the veil or the
					// sound, so both are put right here for them.
					gLoadingMgr->closeLoading(advertVeil);
					soundAux->restoreAll();
				}}};
}

// --- what the adverts' kit is told

void GameSDK::setTestDeviceIdentifiers()
{
	gPexToSDK->Pex2SDK(MethodName_AdSDK_setTestDeviceIdentifiers,
					   Value::table({{"testDeviceIdentifiers", gSvrConfig->adTestDevices}}));
}
void GameSDK::setApplicationVolume(std::optional<double> volume)
{
	// The game keeps its music volume in percent and the kit is given a share of 1, so a missing
	// setting counts as 100 and becomes 1. A volume passed in by the caller isn't converted and
	// must already be such a share.
	double music = soundAux->getVolumePercentMusicType(SoundDef::MusicType::BGM).value_or(100) / 100;
	gPexToSDK->Pex2SDK(MethodName_AdSDK_setApplicationVolume, Value::table({{"applicationVolume", volume.value_or(music)}}));
}
void GameSDK::setApplicationMuted()
{
	gPexToSDK->Pex2SDK(MethodName_AdSDK_setApplicationMuted, Value::table({{"applicationMuted", true}}));
}
void GameSDK::setMaxAdContentRating()
{
	gPexToSDK->Pex2SDK(MethodName_AdSDK_setMaxAdContentRating,
					   Value::table({{"maxAdContentRating", int(ZVKPexSDKEnum::AdMaxContentRating::General)}}));
}
void GameSDK::tagForChildDirectedTreatment()
{
	gPexToSDK->Pex2SDK(MethodName_AdSDK_tagForChildDirectedTreatment,
					   Value::table({{"childDirectedTreatment", int(ZVKPexSDKEnum::ChildDirectedTreatment::TRUE_)}}));
}
void GameSDK::showAdInspector()
{
	gPexToSDK->Pex2SDK(MethodName_AdSDK_showAdInspector);
}

} // namespace game
