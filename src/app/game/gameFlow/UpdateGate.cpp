/*
 * Leads from the start of the client to its login: damage is told, the version checked, a small
 * update fetched, then files are repaired and made ready. update() goes round between check and
 * fetch until no small update is offered or fetch() says to go on without one. When a later round
 * finds nothing more to fetch, the client is reloaded instead of started. Questions go through
 * boxes_ and so stand in line with those of others, and onUpdating is up while download() runs.
 */
#include "app/game/gameFlow/UpdateGate.h"

#include "app/MyApp/MyApp.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JobDef.h"
#include "app/game/gameFlow/GameLogin.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/AtEnd.h"
#include "engine/files/FileUtils.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/localSettingRead.h"
#include "engine/net/JobSystem.h"

namespace game {

using LoginDef::LoginBoxType;
using UpdateDef::DownLoaderErrorType;
using UpdateDef::UnzipErrorType;
using UpdateDef::VersionUpdateType;

namespace {

// Used twice: for failed version checks before the FAQ is offered, and for downloads begun anew
// while there is no network.
constexpr int maxFetches = 3;
constexpr double pause = 1; // seconds before a question that nobody answered comes again

// What went wrong with updates, a line each.
std::string patchErrorLog()
{
	return files().writablePath() + "dspatchErrorRecord.log";
}

bool isSet(const char *key)
{
	return localSettings().getItem(key).toBool();
}

ViewRef<QXLoginView> loginView()
{
	return gUIMgr->get<QXLoginView>();
}

// How far it is, with what is done and all there is in brackets.
Value progressOf(int tip, const Value &response, bool isData)
{
	// A total of 0 gives 0 percent instead of a division by zero. 512 of 2048 bytes gives 25 and
	// "(512B/2K)".
	int64_t done = response["progress"].toWhole(), total = response["total"].toWhole();
	auto text = [&](int64_t count) { return isData ? UpdateGate::DataSize(count).text() : groupThousands(count); };
	return Value::table({{"pro", total > 0 ? 100.0 * static_cast<double>(done) / static_cast<double>(total) : 0.0},
						 {"tip", i18n(tip) + " (" + text(done) + "/" + text(total) + ")"}});
}

// About a new version in the store, perhaps in its maker's own words.
SystemBox storeBox(int title, int message, int yes, const std::string &content)
{
	SystemBox asked = systemBox(title, message, yes);
	// This type makes SystemBoxes show UpdateView, for a recommended version as well as for a
	// forced one.
	asked.boxType = LoginBoxType::ForceUpdateBox;
	if (!content.empty())
		asked.showMsg = content;
	return asked;
}

} // namespace

// Each step rounds down: 26000000 bytes become 25390K and then 24M. A negative count is taken as
// 0, and in T, the last unit, the number may pass 1023.
UpdateGate::DataSize::DataSize(int64_t bytes) : number(std::max<int64_t>(bytes, 0)), unit('B')
{
	for (char larger : {'K', 'M', 'G', 'T'}) {
		if (number < 1024)
			break;
		number /= 1024;
		unit = larger;
	}
}

// Whichever way it is closed, only an answer leads on.
Flow<bool> UpdateGate::ask(Context &c, SystemBox asked)
{
	for (;;) {
		SystemBoxes::Answer answer = co_await c.call("box", boxes_.tabShow(asked));
		if (answer)
			co_return *answer;
		// A box whose view could not be made answers nothing at once; without the pause this loop
		// would spin.
		co_await g_t::delay(pause);
	}
}

// The player can do nothing more here.
Flow<> UpdateGate::exit(Context &c, SystemBox told)
{
	// The answer isn't looked at: closing the box in whatever way ends the application.
	co_await c.call("box", boxes_.tabShow(std::move(told)));
	gApp->exit();
	co_await g_t::tabError();
}

// --- the gate

Flow<> UpdateGate::update(Context &c)
{
	// Covers the early return and a stop from outside as well. The view is looked up again at that
	// moment, since it may have gone by then, and the manager too.
	AtEnd over{[] {
		if (auto view = gUIMgr ? loginView() : nullptr) {
			view->onRestore();
			view->endUpdate();
		}
	}};
	co_await c.call("damage", flow(this, &UpdateGate::tellOfDamage));
	// A banned client still asks for the version and hears of one in the store, but takes no small
	// update unless the second flag lets it.
	bool isBanned = isSet("Cheat_BanUpdateByTest-bool") && !isSet("cheat_custom_update_flag-bool");
	for (bool isNew = false;; isNew = true) {
		if (auto view = isBanned ? nullptr : loginView())
			view->startUpdate();
		// Another download is under way, so this gate leaves without startGame().
		if (onUpdating)
			co_return;
		VersionAnswer answer = co_await c.call("version", flow(this, &UpdateGate::checkVersion));
		if (isBanned || answer.versionUpdateType != VersionUpdateType::SMALL_VERSION_UPDATE || !answer.downInfo) {
			native::logEvent("MinorUpdateNotHasVersion");
			// isNew is true from the second round on, so fetch() has run before and files may have
			// changed under the running client.
			if (isNew) {
				jobs().launchReloadPex();
				co_await g_t::tabError(); // all this ends with the frame
			}
			break;
		}
		Fetched fetched = co_await c.call("fetch", flow(this, &UpdateGate::fetch, answer.downInfo));
		co_await c.call("unusable", flow(this, &UpdateGate::tellOfDamage));
		// If the first round's package is unusable, nothing was fetched before it and the game can
		// go on as it is. In a later round an earlier package may be in place, so the check comes
		// once more and can lead to the reload.
		if (fetched == Fetched::passOn || (fetched == Fetched::unusable && !isNew))
			break;
		gGameUpdate->validateUpdateHistory();
		if (auto view = loginView())
			view->endUpdate();
	}
	co_await c.call("repair", flow(this, &UpdateGate::repair));
	co_await c.call("files", flow(this, &UpdateGate::makeFilesReady));
	if (auto view = loginView()) {
		view->endUpdate();
		view->startGame();
	}
}

// What the game has gone on without. He plays all the same.
Flow<> UpdateGate::tellOfDamage(Context &c)
{
	// This notice stays due until it has been answered, so a stop in between doesn't lose it. The
	// one about the settings is taken down before its box comes up.
	if (InstalledUpdate::isUntold()) {
		co_await c.call("update", flow(this, &UpdateGate::ask, systemBox(160000, 140247, 140248)));
		InstalledUpdate::setUntold(false);
	}
	if (std::exchange(gSvrConfig->isUnreadable, false))
		co_await c.call("settings", flow(this, &UpdateGate::ask, systemBox(160000, 140244, 140248)));
}

// Once: when the same update fails again, it doesn't fit this client, who then plays without what it would change.
Flow<> UpdateGate::repair(Context &c)
{
	constexpr const char *repaired = "has_dspacth_error_flag-bool";
	bool isRepaired = isSet(repaired);
	// The mark says that an earlier pass has already repaired. It goes together with the log, so
	// no lines are found below and the game carries on; a failure after that counts as a first
	// one.
	if (isRepaired) {
		localSettings().setItem(repaired, false);
		files().remove(patchErrorLog());
	}
	if (files().readLines(patchErrorLog()).empty())
		co_return;
	co_await c.call("ask", flow(this, &UpdateGate::ask, systemBox(140081, 881403, 881401)));
	// Read before fixGame() and written back after it, so that they outlast whatever it does to
	// the settings. The mark goes with them, else the next pass would not know of this repair.
	std::vector<std::pair<const char *, Value>> kept{{repaired, true}};
	for (const char *who : {"System:LoginView:UserName-string", "System:LoginView:SvrTag-integer",
							"System:LoginView:Place-string"}) // else he would begin anew
		kept.emplace_back(who, localSettings().getItem(who));
	native::fixGame({"updatePerson", "updatePackage", "updateTest"});
	for (auto &[name, value] : kept)
		localSettings().setItem(name, value);
	co_await g_t::tabError(); // all this ends with the frame
}

Flow<> UpdateGate::makeFilesReady(Context &c)
{
	if (gSvrConfig->LOWD_PACKAGE == 1 && !isSet("gamehdres_download_close-bool")) {
		auto isOver = c.call("isOver", g_t::waitMessage("MESSAGE_HD_RES_INIT_OVER")); // it may come at once
		// Called on gGameHDRes and not on c, so the work belongs to that object and isn't stopped
		// with this flow. The wait above is begun first, or a message sent during this call would
		// be missed.
		gGameHDRes->call("tabInitHDRes", gGameHDRes->tabInitHDRes(gGameUpdate->getIsWhite()));
		co_await isOver;
	}
	gGameFileMgr->call("tabInitFileMgr", gGameFileMgr->tabInitFileMgr());
	co_await c.call("verify", gGameHDRes->tabVerifyAllFiles());
}

// --- is there a newer version?

Flow<VersionAnswer> UpdateGate::checkVersion(Context &c)
{
	native::logEvent("GetVersion");
	for (int attempt = 1;;) {
		// Only begun here and awaited below, so the login flow is told of the request while it
		// runs.
		auto check = c.call("checkUpdate", gGameUpdate->tabCheckUpdate());
		tellLoginFlow(c, "RequestVersion");
		VersionAnswer answer = co_await check;

		if (answer.versionUpdateType == VersionUpdateType::BIG_VERSION_FORCE_UPDATE) {
			tellLoginFlow(c, "NewMajorVersoin");
			native::logEvent("GetVersionHasMajorVersion");
			// No way leads out of this loop: after each trip to the store the same question is
			// there again, and the login is never reached.
			for (;;) {
				co_await c.call("ask", flow(this, &UpdateGate::ask, storeBox(610028, 610029, 610030, answer.content)));
				native::logEvent("GetVersionClickToDownload");
				native::downloadNewVersion();
			}
		}
		if (answer.versionUpdateType == VersionUpdateType::BIG_VERSION_RECOMMAND_UPDATE) {
			tellLoginFlow(c, "NewMajorVersoin");
			native::logEvent("GetVersionHasRecommandVersion");
			SystemBox asked = storeBox(610056, 610057, 160003, answer.content);
			asked.no = i18nt(160004);
			// Shown directly and not through ask(), which would insist on an answer. Closing the
			// box counts as no, since an empty answer doesn't equal true.
			SystemBoxes::Answer wants = co_await c.call("box", boxes_.tabShow(asked));
			if (wants == true) {
				native::logEvent("GetVersionClickToDownloadRecommand");
				native::downloadNewVersion();
			}
			// Whatever the player chose, this type isn't a small update, so update() goes on to
			// start the game.
			co_return answer;
		}
		tellLoginFlow(c, "NoMajorVersion");
		if (answer.versionUpdateType != VersionUpdateType::UPDATE_ERROR) {
			bool isSmall = answer.versionUpdateType == VersionUpdateType::SMALL_VERSION_UPDATE;
			native::logEvent(isSmall ? "MinorUpdateCheck" : "GetVersionHasNotToUpdate");
			co_return answer;
		}

		// A failure without a network doesn't raise attempt. With one, failures 1 to 3 offer
		// another try and the fourth leads to the FAQ; where there is no FAQ, the offer is
		// repeated without limit.
		if (!native::hasNetwork()) {
			native::logEvent("GetVersionNetErr");
			co_await c.call("ask", flow(this, &UpdateGate::ask, systemBox(610053, 610054, 160003)));
		} else if (attempt++ <= maxFetches || !native::hasFAQ()) { // nobody else could help
			tellLoginFlow(c, "MajorVersionRetry");
			co_await c.call("ask", flow(this, &UpdateGate::ask, systemBox(610022, 610023, 610024)));
		} else {
			tellLoginFlow(c, "MajorVersionFail");
			native::logEvent("GetVersionFail");
			for (;;) {
				co_await c.call("ask", flow(this, &UpdateGate::ask, systemBox(610025, 610026, 610027)));
				native::showFAQ();
			}
		}
	}
}

Flow<VersionAnswer> UpdateGate::checkQuietly(Context &c)
{
	for (int attempt = 1;; attempt++) {
		VersionAnswer answer = co_await c.call("checkUpdate", gGameUpdate->tabCheckUpdate());
		// An error is tried again once, 3 seconds later, and only with a network. The second
		// answer is returned even if it is an error, so the caller must look at its type.
		if (answer.versionUpdateType != VersionUpdateType::UPDATE_ERROR || !native::hasNetwork() || attempt == 2)
			co_return answer;
		co_await g_t::delay(3);
	}
}

// --- a small update

Flow<UpdateGate::Fetched> UpdateGate::fetch(Context &c, Value downInfo)
{
	native::logEvent("MinorUpdateHasVersoin");
	tellLoginFlow(c, "HasMinorVersion");
	DataSize size(downInfo["downSize"].toWhole());
	// The number is whole, so 10.5M still counts as 10 and is small, while 11M is not.
	bool isSmall = size.unit == 'B' || size.unit == 'K' || (size.unit == 'M' && size.number <= 10);
	if (!isSmall && !native::hasWiFi()) {
		SystemBox asked = systemBox(610033, 610011, 610034);
		// The box has one button, so it tells the size and waits for consent but offers no
		// refusal.
		asked.showMsg = i18nt(610011, {{"num2", size.text()}});
		co_await c.call("ask", flow(this, &UpdateGate::ask, asked));
	}

	// Goes round only while there is no network: with retries at 0, 1 and 2 the download begins
	// anew without a word, and the fourth failure asks the player.
	for (int retries = 0;; retries++) {
		native::logEvent("MinorUpdateStartDownload");
		Value result = co_await c.call("hotUpdate", flow(this, &UpdateGate::download, downInfo));
		const Value &response = result["response"];
		if (!result)
			co_return Fetched::passOn;

		// Any other name is taken for a failed download and judged below by its downErrorCode.
		if (result["name"] == "UNZIP_OVER") {
			// Logged before the outcome is looked at, so repair() learns of differences that
			// failed even if the unpacking as a whole succeeded.
			for (auto &error : patchErrors_)
				files().append(patchErrorLog(), error + "\n");
			if (response["code"].toInt() != JobDef::JobCode::SUCCESS) {
				bool isFull = unzipError_["errorCode"].toInt() == UnzipErrorType::insufficientMemory;
				native::logEvent(isFull ? "MinorUpdateUnzipInsufficientMem" : "MinorUpdateUnzipFail");
				// Insufficient memory ends the application here, ahead of the refusal below, which
				// blames the package itself.
				if (isFull)
					co_await c.call("exit", flow(this, &UpdateGate::exit, systemBox(140245, 140246, 140248)));
				InstalledUpdate::refuse(downInfo["downMd5"].toText());
				// update() calls tellOfDamage() right after this flow, which then shows the
				// notice.
				InstalledUpdate::setUntold(true);
				co_return Fetched::unusable;
			}
			native::logEvent("MinorUpdateUnzipSuccess");
			tellLoginFlow(c, "HotUpdateUnzipSuccess");
			if (!isSet("cheat_custom_update_flag-bool"))
				co_return Fetched::checkAgain;
			// update() skips this call after passOn, so it is made here. The flag is used up by
			// this one update, and a banned client is banned again from the next gate on.
			gGameUpdate->validateUpdateHistory();
			localSettings().setItem("cheat_custom_update_flag-bool", false);
			co_return Fetched::passOn;
		}

		int code = response["downErrorCode"].toInt();
		// Looked at before the code, since a lost network explains a failure whatever code came
		// with it.
		if (!native::hasNetwork()) {
			native::logEvent("MinorUpdateNetErr");
			if (retries < maxFetches)
				continue;
			co_await c.call("ask", flow(this, &UpdateGate::ask, systemBox(610053, 610054, 160003)));
		} else if (code == DownLoaderErrorType::CREATE_FILE || code == DownLoaderErrorType::INSUFFICIENT_MEMORY) {
			native::logEvent("MinorUpdateInsufficientMem");
			co_await c.call("exit", flow(this, &UpdateGate::exit, systemBox(140241, 140242, 140248)));
		} else {
			bool isGone = code == DownLoaderErrorType::INVALID_URL;
			native::logEvent(isGone ? "MinorUpdateInvalidURL" : "MinorUpdateFail");
			SystemBox again = isGone ? systemBox(140241, 140243, 140248) : systemBox(140241, 333063, 610024);
			co_await c.call("ask", flow(this, &UpdateGate::ask, again));
		}
		// The old downInfo isn't used again: a new version check brings a new one, which may name
		// another address.
		co_return Fetched::checkAgain;
	}
}

Flow<Value> UpdateGate::download(Context &c, Value downInfo)
{
	// fetch() reads both after each try, so nothing may be left of the one before.
	patchErrors_.clear();
	unzipError_ = {};
	onUpdating = true;
	AtEnd over{[this] { onUpdating = false; }};
	// s1 starts the update as s2, whose result is kept in ret; its messages pass through s2_event
	// meanwhile, and s3 hands ret on as the answer.
	Tab watched{{"s1", [downInfo](Context &steps) { steps.call("s2", gGameUpdate->tabHotUpdate(downInfo), {"ret"}); }},
				{"s2_event", [this](Context &steps, const Value &message) { return onProgress(steps, message); }},
				{"s3", [](Context &steps) { steps.output(steps.v["ret"]); }}};
	co_return co_await c.call("steps", TabOf<Value>(watched));
}

bool UpdateGate::onProgress(Context &c, const Value &message)
{
	const Value &name = message["name"], &event = message["jobEventName"], &response = message["response"];
	if (name == "DOWNLOAD_OVER" && response["code"].toInt() == JobDef::JobCode::SUCCESS)
		tellLoginFlow(c, "HotUpdateCompleteDownload");
	else if (name == "DOWNLOAD_EVENT" && event == "JOB_EVENT_PROGRESS")
		tellLoginFlow(c, "HotUpdateDownloadProgress", progressOf(611007, response, true));
	else if (name == "UNZIP_EVENT" && event == "JOB_EVENT_PROGRESS")
		tellLoginFlow(c, "HotUpdateUnzipProgress", progressOf(611008, response, false));
	else if (name == "UNZIP_EVENT" && event == "JOB_EVENT_ERROR") {
		// An error noted here doesn't end the update; fetch() decides by the code that comes with
		// UNZIP_OVER. A later error replaces this one, while failed differences are also
		// collected, as there can be several.
		unzipError_ = response;
		if (response["errorCode"].toInt() == UnzipErrorType::dspacth) {
			patchErrors_.push_back(response["errorMsg"].toText());
			FirebaseCrashlytics::getInstance().allSet("合并错误:" + patchErrors_.back());
		}
	}
	return false;
}

} // namespace game
