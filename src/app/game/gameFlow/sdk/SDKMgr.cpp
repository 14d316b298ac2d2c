/*
 * Answers questions about the device and the build, and passes reports on to the SDK. Questions go
 * two ways: through device().callNative to classes of a phone's build, or through gPexToSDK to the
 * SDK's own methods. Answers worth keeping stand in cacheValues, one key per question, and a
 * fallback can be kept there too. Decisions such as getClientMode and isOpenPay combine these
 * facts with local settings and gSvrConfig. gPexToSDK must be set before the screen, language and
 * report methods are called, and gSvrConfig before those that open or name a page.
 */
#include "app/game/gameFlow/sdk/SDKMgr.h"

#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"

#include <SDL.h>

#include <ctime>

namespace game {

SDKMgr *gSDKMgr = nullptr;

namespace {

// Classes that a phone's build offers.
constexpr const char *build = "TargetConfigure", *utilities = "DeviceUtils", *activity = "AppActivity";

bool isOn(std::string_view platform)
{
	return device().platform == platform;
}
bool isPhone()
{
	return isOn("android") || isOn("ios");
}
bool isSet(const char *key)
{
	return localSettings().getItem(key).toBool();
}

// Any code but accepted gives the caller's fallback, so a question the SDK refuses reads as "en",
// 0 or an empty text.
Value toolKit(const char *method, Value otherwise)
{
	auto response = gPexToSDK->Pex2SDK(method);
	return response.code == ZVKPexToSDK::accepted ? response.data : otherwise;
}

} // namespace

// Remembers the manager that was current, so that gSDKMgr can go back to it when this one ends.
SDKMgr::SDKMgr() : former_(gSDKMgr)
{
	gSDKMgr = this;
}

SDKMgr::~SDKMgr()
{
	// A manager that is no longer the current one leaves gSDKMgr alone. former_ is a plain
	// pointer, so the former manager has to outlive this one.
	if (gSDKMgr == this)
		gSDKMgr = former_;
}

// Keeps the first answer under key, or the text of otherwise when the answer isn't ok. Either way
// the build isn't asked again by this manager.
std::string SDKMgr::fact(const char *key, const char *method, const char *otherwise, const char *onlyOn) const
{
	auto known = cacheValues.find(key);
	if (known == cacheValues.end()) {
		DeviceFacts::Native answer;
		// An empty onlyOn lets both phone platforms be asked. getBuildVersion passes "android", so
		// an iOS build isn't asked for it.
		if (isPhone() && (!*onlyOn || isOn(onlyOn)))
			answer = device().callNative(build, method);
		known = cacheValues.emplace(key, answer.ok ? answer.value : Value(otherwise)).first;
	}
	return known->second.toText();
}

// In doubt the build is a beta: an answer that isn't ok is kept as true. The client mode, payments
// and version checks all follow from this.
bool SDKMgr::isBeta() const
{
	auto known = cacheValues.find("isBeta");
	if (known == cacheValues.end()) {
		auto answer = isPhone() ? device().callNative(build, "isBeta") : DeviceFacts::Native();
		known = cacheValues.emplace("isBeta", answer.ok ? answer.value.toBool() : true).first;
	}
	return known->second.toBool();
}

std::string SDKMgr::getChannel() const
{
	return fact("channel", "getChannel", "en");
}
std::string SDKMgr::getPackageName() const
{
	return fact("appPackageName", "getPackageName", "com.kingdom.en.test");
}
std::string SDKMgr::getBuildVersion() const
{
	return fact("versionCode", "getBuildVersion", "1", "android");
}
std::string SDKMgr::getVersionShortName() const
{
	return fact("VersionShortName", "getVersionShortName", "en");
}

std::string SDKMgr::getAppChannel() const
{
	std::string channel = fact("appChannel", "getAppChannel", "qx", "android");
	// Publish and test names come down to the bare channel: "forkelpublish" and "forkeltest" both
	// give "kel". Other names pass unchanged. The cache holds the full name, so this is worked out
	// on each call.
	for (const char *known : {"qx", "kel"})
		if (channel == "for" + std::string(known) + "publish" || channel == "for" + std::string(known) + "test")
			return known;
	return channel;
}

std::string SDKMgr::getSystemVersion() const
{
	// The map's operator[] adds an empty Value, which here means not asked yet. The ok flag isn't
	// looked at, so a call that gives nothing is made again next time.
	auto &known = cacheValues["SystemVersion"];
	if (known.isNothing())
		known = isPhone() ? device().callNative(utilities, "getSystemVersion").value : "macosx";
	return known.toText();
}

std::string SDKMgr::getDeviceModel() const
{
	auto &known = cacheValues["deviceModel"];
	if (known.isNothing())
		known = isPhone() ? device().callNative(utilities, "getDeviceModel").value : "macosx";
	return known.toText();
}

std::string SDKMgr::getCarrier() const
{
	return isPhone()              ? device().callNative(utilities, "getCarrier").value.toText()
		   : device().isDesktop() ? "[I'am Macox]"
								  : "[no Carrier]";
}

std::string SDKMgr::getDeviceOSVersion() const
{
	return isOn("ios") ? device().callNative(build, "getDeviceOSVersion").value.toText() : "";
}

std::string SDKMgr::getIDFA() const
{
	// Android takes the id that the login stored in gGameSDK, so it is empty before the first
	// login; iOS asks the build.
	if (isOn("android"))
		return gGameSDK ? gGameSDK->deviceId : "";
	auto answer = isOn("ios") ? device().callNative(build, "getIDFA") : DeviceFacts::Native();
	return answer.ok ? answer.value.toText() : "";
}

// --- who uses this client

bool SDKMgr::isDeveloperBuild() const
{
	return device().isDesktop() || isBeta();
}
bool SDKMgr::isGameDevelop() const
{
	return isSet("System:GameDevelopMode-bool");
}
bool SDKMgr::isGameService() const
{
	return isSet("System:GameDevelopService-bool");
}

SDKMgr::clientMode SDKMgr::getClientMode() const
{
	// The order decides. The cheat login beats everything, and the release setting beats a
	// developer build, even on a desktop. The service setting comes last, so it counts only where
	// neither a developer build nor the develop setting applies.
	if (CHEAT_LOGIN_FLAG)
		return clientMode::Develop;
	if (isSet("System:GameReleaseMode-bool"))
		return clientMode::Release;
	if (isDeveloperBuild() || isGameDevelop())
		return clientMode::Develop;
	return isGameService() ? clientMode::CustomService : clientMode::Release;
}

bool SDKMgr::isOpenPay() const
{
	// On a beta phone payments are open unless the cheat closes them, and the check below isn't
	// reached.
	if (isPhone() && isBeta())
		return !isSet("cheat_switch_pay-bool");
	// While gDF_DEBUG_ON_TESTFLIGHT is on, payments on iOS stay closed until the local setting
	// equals true.
	if (isOn("ios") && gSvrConfig->gDF_DEBUG_ON_TESTFLIGHT)
		return localSettings().getItem("cheat_testFlightPay-bool") == true;
	return true;
}

// --- screen and language

std::string SDKMgr::getDeviceLanguage() const
{
	return toolKit(MethodName_ToolKit_deviceLanguage, "en").toText();
}
double SDKMgr::getSafeAreaTop() const
{
	return toolKit(MethodName_ToolKit_getSafeAreaTop, 0).toReal();
}
double SDKMgr::getSafeAreaBottom() const
{
	return toolKit(MethodName_ToolKit_getSafeAreaBottom, 0).toReal();
}
double SDKMgr::getStatusBarHeight() const
{
	return toolKit(MethodName_ToolKit_getStatusBarHeight, 0).toReal();
}
Value SDKMgr::isNotchScreen() const
{
	return toolKit(MethodName_ToolKit_isNotchScreen, 0);
}
Value SDKMgr::getNotchProperty() const
{
	// The SDK sends a JSON text. After a refusal an empty text is decoded instead, so callers
	// should check what they get before they read fields.
	return Json::decode(toolKit(MethodName_ToolKit_getNotchProperty, "").toText()).value;
}

// --- versions

bool SDKMgr::isBaseVersionLessThan(const Value &targetVersion) const
{
	if (isBeta() || !targetVersion.isText())
		return false;
	// When the versions can't be compared, value_or(0) leaves 0 < 0, so the installed one doesn't
	// count as too old.
	return versions::compare(versions::installed(), targetVersion.text()).value_or(0) < 0;
}

std::string SDKMgr::getDownloadURL() const
{
	return gSvrConfig->storePage;
}
void SDKMgr::downloadNewVersion() const
{
	openPage(getDownloadURL());
}

void SDKMgr::goToAppStore() const
{
	// The SDK's own way to rate comes first, and a page is opened only if it returns false.
	// Without a rating page the store page serves.
	if (userSDKManager->isFA() ? userSDKManager->gotoReviewPage() : userSDKManager->scoreInAppStore())
		return;
	openPage(gSvrConfig->ratingPage.empty() ? getDownloadURL() : gSvrConfig->ratingPage);
}

std::string SDKMgr::getShareURL() const
{
	return gSvrConfig->sharePage.empty() ? getDownloadURL() : gSvrConfig->sharePage;
}

std::string SDKMgr::getWebMaintainURL(int kingdomID, const std::string &language) const
{
	return engine::format(gSvrConfig->eventNoticePage, {kingdomID, engine::urlEncode(language)});
}

bool SDKMgr::initApkExpansionPackage(const std::string &path, const std::string &helper) const
{
	// Elsewhere there is nothing to set up, which counts as success.
	if (!isOn("android"))
		return true;
	// The helper's path is left out of the list when empty, not passed as an empty text.
	Value args = helper.empty() ? Value::list({path}) : Value::list({path, helper});
	bool isDone = device().callNative(activity, "initApkExpansionPackage", args).ok;
	log(std::string("the expansion package ") + (isDone ? "is in use" : "can't be used"));
	return isDone;
}

// --- statistics

void SDKMgr::logEvent(std::string_view eventName, Value parameters) const
{
	// Anything that can't hold fields, such as a plain text or the default, is replaced by an
	// empty table, since the time has to be set in it.
	if (!parameters.isTable() && !parameters.isList())
		parameters = Value::table();
	// Milliseconds by std::clock(), not a date: 2.5 seconds' worth of ticks gives 2500.
	parameters.set("time", 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC);
	gPexToSDK->Pex2SDK(MethodName_Report_ZVKReportEvent, Value::table({{"eventName", eventName}, {"parameters", parameters}}));
}

void SDKMgr::logError(const std::string &errorName, const std::string &errorMsg) const
{
	// The description goes on a line of its own after the caller's message. PayPurchaseFail ends
	// in "ErrDesc:the store refused a purchase".
	std::string message = errorMsg + "\nErrDesc:" + ZVKLogEventEnum::EventName[errorName];
	gPexToSDK->Pex2SDK(MethodName_Report_ZVKReportError, Value::table({{"errorName", errorName}, {"errorMsg", message}}));
}

void openPage(const std::string &address)
{
	if (address.empty() || !SDL_WasInit(SDL_INIT_VIDEO)) // nobody is there to read it
		return;
	// A failure is only reported, so callers can't tell whether a browser opened.
	if (SDL_OpenURL(address.c_str()) != 0)
		reportTrouble(SDL_GetError());
}

} // namespace game
