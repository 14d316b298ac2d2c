#include "app/game/gameFlow/ExpansionStep.h"

#include "app/MyApp/MyApp.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/GameLogin.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/UpdateGate.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Format.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"

namespace game {

using ZVKPexSDKEnum::UpdateResultCode;
namespace Login = ZVKLogEventEnum::Login;

namespace {

// Fetches it; how that ended.
Flow<int> download(Context &c)
{
	int result = UpdateResultCode::obbDownloadFail;
	auto hear = [&result](Context &own, const Value &message) {
		const Value response = message["response"];
		if (message["event"] == "obb_event_result") {
			result = response["resultCode"].toInt();
			own.stop("s2");
		}
		if (message["event"] != "obb_event_progress")
			return false;
		auto done = response["progress"].toReal(), total = response["total"].toReal();
		auto size = [](double bytes) { return UpdateGate::DataSize(int64_t(bytes)).text(); };
		tellLoginFlow(own, "ObbDownloadProgress",
					  Value::table({{"pro", total > 0 ? 100 * done / total : 0},
									{"tip", i18n(611018) + " (" + size(done) + "/" + size(total) + ")"}}));
		return true;
	};
	Tab steps{{"s1", [](Context &own) { own.call("s2", gGameSDK->tabCheckAndDownloadOBB()); }}, {"s2_event", hear}};
	co_await c.call("checkAndDownloadOBB", steps);
	co_return result;
}

void use(bool isLocal)
{
	std::string path = isLocal ? "" : gGameSDK->getObbFilePath();
	if (isLocal)
		device().callNative("AppActivity", "setAssetsPath", {});
	else
		gSDKMgr->initApkExpansionPackage(path);
	native::logEvent(Login::OBBInitSuccess);
	soundAux->loadLanguageAcb(true);
	FirebaseCrashlytics::getInstance().log(format("gGameSDK:checkAndDownloadOBB return succcess obbPath: %s\n", {path}));
}

void useBundled()
{
	bool isOlder = gSDKMgr->getAppChannel() == "kel" && gSDKMgr->isBaseVersionLessThan("2.3.006"); // it has no helper yet
	gSDKMgr->initApkExpansionPackage("res/obbres.mp3", isOlder ? "" : "res/fdhelper.mp3");
}

Flow<> update(Context &c, SystemBoxes *boxes)
{
	if (device().platform == "android" && gSvrConfig->gDF_USE_AAB) {
		co_await g_t::delay(0.1);
		useBundled();
		co_return;
	}
	bool isUseObb = device().platform == "android" && device().callNative("TargetConfigure", "isUseObb", {}).value.toBool();
	if (device().platform == "android")
		FirebaseCrashlytics::getInstance().obbSet(isUseObb);
	if (!isUseObb) {
		tellLoginFlow(c, "NoObbRes");
		co_return;
	}
	bool isLocal = localSettings().getItem("local_obb_test-bool").toBool();
	if (!isLocal && native::isBeta())
		co_return;
	for (;;) {
		Value isMissing = gGameSDK->checkOBB();
		if (isMissing.isNothing())
			FirebaseCrashlytics::getInstance().allSet("gGameSDK:checkOBB return value is nil");
		if (isLocal || isMissing == false) {
			native::logEvent(Login::OBBHasLocalFile);
			tellLoginFlow(c, "NoObbRes");
			break;
		}
		tellLoginFlow(c, "HasObbRes");
		native::logEvent(Login::OBBNotHasLoacalFile);
		co_await c.call("fCheckDownload1", boxes->tabShow(systemBox(610031, 610032, 610030)));
		native::logEvent(Login::OBBClickToDownload);
		int result = co_await c.call("fCheckDownload2", download);
		if (result == UpdateResultCode::success) {
			native::logEvent(Login::OBBDownloadSuccess);
			break;
		}
		if (!native::hasNetwork()) {
			native::logEvent(Login::OBBDownloadNetErr);
			co_await c.call("fErroProcess1", boxes->tabShow(systemBox(610053, 611021, 160003)));
		} else if (result == UpdateResultCode::memoryNotEnough) {
			native::logEvent(Login::OBBDownloadMemoryNotEnough);
			co_await c.call("errToQuit1", boxes->tabShow(systemBox(610035, 611020, 140248)));
			gApp->exit();
			co_await g_t::tabError();
		} else if (result == UpdateResultCode::obbDownloadFail) {
			native::logEvent(Login::OBBDownloadGoogleServerErr);
			co_await c.call("fErroProcess1", boxes->tabShow(systemBox(610035, 611024, 160003)));
		} else {
			native::logEvent(Login::OBBDownloadFail);
			SystemBox help = systemBox(610025, 611022, 610027);
			help.closeWhenYes = false;
			help.onConfirm = [] { native::showFAQ(); };
			co_await c.call("onFailBox1", boxes->tabShow(help));
		}
	}
	tellLoginFlow(c, "ObbDownloadComplete");
	use(isLocal);
}

} // namespace

Tab tabObbUpdate(SystemBoxes &boxes)
{
	return flow([boxes = &boxes](Context &c) { return update(c, boxes); });
}

} // namespace game
