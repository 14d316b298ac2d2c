#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

// Tells the maker's crash reports of errors, and beside each who, where and on what machine it was.
//
// A fact goes out when it has changed. The same error, with the same stack, is told once in 15 seconds.
class FirebaseCrashlytics {
public:
	explicit FirebaseCrashlytics(std::function<double()> clock); // seconds since 1970. It is the one of getInstance() from now on
	~FirebaseCrashlytics();
	FirebaseCrashlytics(const FirebaseCrashlytics &) = delete;
	FirebaseCrashlytics &operator=(const FirebaseCrashlytics &) = delete;
	static FirebaseCrashlytics &getInstance();
	static bool isThere();

	// The stages of the start, and the end of the link.
	void startGameSet() { reportBaseInfo(); }
	void sdkLoginSet();
	void loginAuthSet() { setReportKeyPair("loginAuth", "true"); }
	void loginDataSet();
	void onDisconnect();

	void areaSet(const std::string &area) { setReportKeyPair("Area", area.empty() ? "NULL" : area); }
	void clientIpSet(const std::string &ip) { setReportKeyPair("client_ip", ip.empty() ? "NULL" : ip); }
	void languageSet();
	void obbSet(bool isObb) { setReportKeyPair("isObb", isObb ? "True" : "False"); }

	void allSet(const std::string &errorMsg, const std::string &errorStack = {});
	void log(const std::string &line);

	void reportBaseInfo();
	void reportUserInfo();
	void reportUIViewInfo();
	void reportServerTime();
	void reportGuideInfo();
	void reportMemoryInfo();
	void setReportKeyPair(const std::string &key, const Value &val);
	void setUserID();
	static void reportPexErr(const Value &reportData);
	// Callers, one a line, as {file, func, funcline, line}: of a script's trace, and of the program's own.
	static ValueList formatStackInfo(std::string_view text);

private:
	struct Reported {
		int count = 0;
		int64_t time = 0; // of the last one
	};
	std::map<std::string, Value, std::less<>> _reporyKeyValueMap; // as last sent
	std::map<std::string, Reported> reportPool;                   // by the error's digest
	std::function<double()> clock_;
	FirebaseCrashlytics *former_;
};

} // namespace game
