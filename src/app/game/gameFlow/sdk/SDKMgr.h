#pragma once

#include "engine/base/Value.h"

#include <map>
#include <optional>
#include <string>

namespace game {

// Facts of the device and of this build, and the way by which everybody reports to the maker's statistics.
//
// What can't change while the client runs is asked once. The client owns one, so a restart asks again.
class SDKMgr {
public:
	SDKMgr(); // sets gSDKMgr
	~SDKMgr();
	SDKMgr(const SDKMgr &) = delete;
	SDKMgr &operator=(const SDKMgr &) = delete;

	// --- asked once
	bool isBeta() const;
	std::string getChannel() const; // the edition: "en", "ar", "fa", "ko_android"..., or the store
	std::string getAppChannel() const;
	std::string getPackageName() const;
	std::string getBuildVersion() const;
	std::string getVersionShortName() const; // the edition's folder of "res/version/"
	std::string getSystemVersion() const;
	std::string getDeviceModel() const;

	// --- asked each time
	std::string getCarrier() const;
	std::string getDeviceOSVersion() const; // of iOS; its first two numbers count
	std::string getIDFA() const;            // for adverts
	std::string getGameName() const { return "QX"; }

	enum class clientMode { Release = 0, Develop = 2, CustomService = 3 };
	clientMode getClientMode() const;
	bool isGameDevelop() const;
	bool isGameService() const;
	bool CHEAT_LOGIN_FLAG = false; // the next login is a developer's, by name
	bool isDeveloperBuild() const; // a beta, or any for a desktop, the players' too: what would harm those on phones works

	bool isOpenPay() const; // the shop takes payments

	// --- the screen and the language, as the SDK sees them
	std::string getDeviceLanguage() const;
	double getSafeAreaTop() const;
	double getSafeAreaBottom() const;
	double getStatusBarHeight() const;
	Value isNotchScreen() const;
	Value getNotchProperty() const;

	bool isBaseVersionLessThan(const Value &targetVersion) const; // of what was installed; never in a beta build
	std::string getDownloadURL() const;                           // this game's page in its store
	void downloadNewVersion() const;
	void goToAppStore() const;                                                       // where players rate the game
	std::string getShareURL() const;                                                 // where a post about the game leads
	std::string getWebMaintainURL(int kingdomID, const std::string &language) const; // the page of a kingdom's events; "": none
	bool initApkExpansionPackage(const std::string &path, const std::string &helper = {}) const;

	void logEvent(std::string_view eventName,
				  Value parameters = {}) const; // of ZVKLogEventEnum; the time is added to a given table
	void logError(const std::string &errorName, const std::string &errorMsg = {}) const;

private:
	std::string fact(const char *key, const char *method, const char *otherwise, const char *onlyOn = "") const;

	mutable std::map<std::string, Value, std::less<>> cacheValues;
	SDKMgr *former_;
};

extern SDKMgr *gSDKMgr;

void openPage(const std::string &address); // in the system's browser; "": nothing happens

} // namespace game
