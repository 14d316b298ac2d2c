/*
 * Works out which version the client runs, asks the version service for a newer one, and turns the
 * reply into a VersionAnswer. s1() has to run first, because the paths it builds are used by
 * getVersion(), writeVersion() and makeSureVersion(). A check goes from addresses() through
 * VersionCheck to takeClientIp() and answerOf(); a developer's typed answer skips the network and
 * joins at the same two methods. The manifest in the update folder is what ties a check to the
 * next start: it overrules the installed version until makeSureVersion() finds it older.
 */
#include "app/game/gameFlow/update/GameUpdate.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/SDKDef.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/Http.h"
#include "engine/net/JobSystem.h"

namespace game {

GameUpdate *gGameUpdate = nullptr;

using UpdateDef::VersionUpdateType;
namespace Login = ZVKLogEventEnum::Login;

namespace {

constexpr double timeout = 15; // seconds

bool isNeverUpdated()
{
	return device().isDesktop() && !gSvrConfig->gDF_UpdateOnMac;
}

// Asks all addresses at once. Puts out the first good answer, or nothing when all have failed.
class VersionCheck : public vandoContext {
public:
	STEPS(VersionCheck, s1, event)
	explicit VersionCheck(const std::vector<std::string> &addresses) : addresses_(addresses), open_(addresses.size()) {}

private:
	void s1()
	{
		// open_ counts the addresses that haven't failed yet. With three of them, two failures
		// bring it from 3 to 1, and a good third answer still ends the check with a result.
		for (auto &address : addresses_)
			http().send(*this, {.url = address, .timeout = timeout}, [this](auto &answer) { take(answer); });
		// Without addresses no answer would ever come to end this context.
		if (open_ == 0)
			stop();
	}
	void take(const HttpAnswer &answer)
	{
		// Stays something other than a table when the request broke off, the status isn't 200 or
		// the text isn't a JSON table, so all of these count as one failed address.
		Value record;
		if (answer.event == "completed" && answer.status == 200) {
			record = Json::decode(answer.text).value;
			FirebaseCrashlytics::getInstance().clientIpSet(record["client_ip"].toText());
		}
		gSDKMgr->logEvent(record.isTable() ? Login::GetVersionSuccess : Login::GetVersionSvrErr);
		if (record.isTable())
			output(record);
		if (record.isTable() || --open_ == 0)
			stop();
	}

	std::vector<std::string> addresses_;
	size_t open_;
};

bool isDigest(std::string_view text)
{
	// Upper-case digits don't pass, so the service has to write its digests in lower case.
	return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// What is fetched from the net runs in the client, so only developers may take it from anywhere.
bool isTrusted(const std::string &address)
{
	return address.starts_with("https://") || (gSDKMgr->isDeveloperBuild() && address.starts_with("http://"));
}

} // namespace

void GameUpdate::s1()
{
	// The names are joined without a separator, so this path has to bring its own at the end:
	// "/data/" gives "/data/updatePackage" and "/data/updatePackage_updating".
	const std::string &own = files().writablePath();
	updatePath = own + "updatePackage";
	updatingPath = updatePath + "_updating";
	manifestUrl = updatePath + "/version.manifest";
	// Comes last, since getVersion() reads the manifest whose path has just been set.
	GAME_VERSION = getVersion();
}

// --- which version

std::string GameUpdate::getVersion()
{
	if (isNeverUpdated())
		return versions::desktop;
	auto updated = versions::read(manifestUrl);
	return updated ? *updated : versions::installed();
}

std::string GameUpdate::getBaseVersion()
{
	// Read once and kept. A failed read leaves it empty, so the next call tries again.
	if (!baseVersion)
		baseVersion = versions::read(versions::installedFile());
	return baseVersion.value_or(versions::unknown);
}

bool GameUpdate::writeVersion(const std::string &version)
{
	if (files().isDirectoryExist(manifestUrl)) // nothing could be written there
		files().removeFolder(manifestUrl);
	auto written = files().write(manifestUrl, Json::encode(Value::table({{"version", version}})));
	if (!written)
		reportTrouble("GameUpdate:writeVersionToFile open file failed");
	return bool(written);
}

bool GameUpdate::compareVersion(const Value &a, const Value &b)
{
	// Equal versions give 0 and so false. Two texts that can't be compared give 1 and count as
	// newer; a value that isn't text never does.
	return a.isText() && b.isText() && versions::compare(a.text(), b.text()).value_or(1) > 0;
}

void GameUpdate::makeSureVersion()
{
	std::string base = getBaseVersion();
	bool isUpdated = files().isFileExist(manifestUrl);
	// An update that is as new as the installed client or newer stays. With no manifest at all the
	// base version is written below.
	if (isUpdated && !compareVersion(base, versions::read(manifestUrl).value_or(versions::unknown)))
		return;
	// its pictures and tables would go before those of the newer client
	bool hadFiles = isUpdated && files().isDirectoryExist(updatePath + "/res");
	if (isUpdated)
		files().removeFolder(updatePath);
	files().removeFolder(updatePath + "_former"); // it is as old
	writeVersion(base);
	// Entries remembered from before the removal could still lead to files that are gone.
	files().purgeCachedEntries();
	// Without the second test a folder that couldn't be removed would bring a restart although
	// nothing has changed.
	if (hadFiles && !files().isDirectoryExist(updatePath + "/res"))
		jobs().launchReloadPex(); // some of them have been read already
}

void GameUpdate::validateUpdateHistory()
{
	jobs().validateUpdateHistory(updatePath);
}

void GameUpdate::dumpInfo() const
{
	log("update: " + updatePath + ", " + manifestUrl + ", " + versions::installedFile());
	for (auto &address : updateAddr)
		log("update: asked " + address);
}

// --- is there a newer one?

TabOf<VersionAnswer> GameUpdate::tabCheckUpdate()
{
	return flow(this, &GameUpdate::checkUpdate);
}

std::vector<std::string> GameUpdate::addresses()
{
	std::vector<std::string> list;
	std::string platform = gSvrConfig->gDF_UpdateOnMac ? gSvrConfig->gDF_UpdatePlatform : device().platform;
	ValueList slots;
	// The order is a contract with the patterns in the configuration, which pick their slots by
	// position: platform, running version, channel, installed version, language.
	for (auto &slot : {platform, getVersion(), gSDKMgr->getAppChannel(), getBaseVersion(), gConfig->getLanguage()})
		slots.push_back(urlEncode(slot));
	for (auto &pattern : gSvrConfig->updateAddr)
		list.push_back(engine::format(pattern, slots)); // std has one, too
	return list;
}

Flow<VersionAnswer> GameUpdate::checkUpdate(Context &c)
{
	if (isNeverUpdated()) {
		isWhite = false;
		co_return VersionAnswer();
	}
	c.upwardNotify(Value::table({{"name", "LOGIN_FLOW"}, {"flowName", "RequestVersion"}}));
	if (gSDKMgr->isDeveloperBuild() && localSettings().getItem("cheat_custom_update_flag-bool"))
		co_return ownAnswer();
	updateAddr = addresses();
	Value answer = co_await c.call("tabCheckVersion", TabOf<Value>(Tab::of<VersionCheck>(updateAddr)));
	dumpInfo();
	// VersionCheck puts out nothing only when no address gave a good answer, which differs from a
	// good answer that offers no update.
	if (!answer)
		co_return {.versionUpdateType = VersionUpdateType::UPDATE_ERROR};
	userSDKManager->logEvent(gSDKDef::TDonEvent("check_innerVer_success"));
	takeClientIp(answer);
	co_return answerOf(answer);
}

void GameUpdate::takeClientIp(const Value &answer)
{
	// An answer without client_ip leaves isWhite as it was. An empty ipWhite matches nobody.
	if (answer["client_ip"])
		isWhite = !gSvrConfig->ipWhite.empty() && answer["client_ip"] == gSvrConfig->ipWhite;
}

VersionAnswer GameUpdate::answerOf(const Value &answer)
{
	std::string content = answer["content"].toText();
	// The order of the cases is their rank: a forced update hides a package, and a package hides a
	// mere recommendation.
	if (answer["miniV"]) {
		userSDKManager->logEvent(gSDKDef::TDonEvent("check_need_force_update"));
		return {VersionUpdateType::BIG_VERSION_FORCE_UPDATE, content};
	}
	if (const Value &data = answer["data"]) {
		Value info = Value::table({{"downUrl", data["url"].toText()},
								   {"downSize", data["size"].toWhole()},
								   {"downMd5", data["md5"].toText()},
								   {"backDownUrl", data["burl"].toText()},
								   {"downVersion", answer["v"].toText()}});
		const std::string &backup = info["backDownUrl"].toText();
		// The backup address may be missing, but one that is given has to meet the same rule as
		// the first.
		bool isWhole = isDigest(info["downMd5"].text()) && info["downVersion"] != "" && isTrusted(info["downUrl"].toText()) &&
					   (backup.empty() || isTrusted(backup));
		if (!isWhole) {
			reportTrouble("update: the service offers a package that can't be told from any other");
			return {VersionUpdateType::UPDATE_ERROR};
		}
		if (info["downVersion"] == getVersion()) // it would be fetched again and again
			return {};
		// Refusal goes by digest, not by version: a package built anew under the same number has
		// another digest and is fetched.
		if (InstalledUpdate::isRefused(info["downMd5"].toText())) {
			reportTrouble("update: " + info["downVersion"].toText() + " has failed here and isn't fetched again");
			return {};
		}
		// With 1.5.0 installed, an offered 1.4.0 would be removed by makeSureVersion(). A version
		// that can't be compared is refused here too.
		if (compareVersion(getBaseVersion(), info["downVersion"])) { // it would give way to the installed one at the next start
			reportTrouble("update: refused, " + info["downVersion"].toText() + " isn't newer than the installed version " +
						  getBaseVersion());
			return {};
		}
		return {VersionUpdateType::SMALL_VERSION_UPDATE, "", info, answer};
	}
	if (answer["tipsV"])
		return {VersionUpdateType::BIG_VERSION_RECOMMAND_UPDATE, content};
	return {};
}

// The answer that a developer has typed in.
VersionAnswer GameUpdate::ownAnswer()
{
	Value answer = Json::decode(localSettings().getItem("cheat_custom_update_version-string").toText()).value;
	takeClientIp(answer);
	// Only data and v are handed on, so a typed answer can lead to a small update but never to a
	// forced or recommended one. The version that already runs counts as an error, which also
	// switches the flag off below.
	VersionAnswer own = !answer["data"] || answer["v"] == GAME_VERSION
							? VersionAnswer{VersionUpdateType::UPDATE_ERROR}
							: answerOf(Value::table({{"data", answer["data"]}, {"v", answer["v"]}}));
	if (own.versionUpdateType == VersionUpdateType::UPDATE_ERROR) // or every later start would end in the same failure
		localSettings().setItem("cheat_custom_update_flag-bool", false);
	return own;
}

} // namespace game
