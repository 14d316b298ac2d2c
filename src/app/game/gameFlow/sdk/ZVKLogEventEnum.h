/*
 * Declares the event names that SDKMgr::logEvent sends, grouped by namespace, and a table that
 * describes errors for SDKMgr::logError. Events and errors stay apart: an event goes out with its
 * parameters, an error with its name and a message that ends in the description found here.
 * GameSDK::login uses the SDK names of the Login group to report how each try went.
 */
#pragma once

#include "engine/base/Enum.h"

// What the maker's statistics are told, by SDKMgr::logEvent.
namespace game::ZVKLogEventEnum {

namespace Login {
NAMED(InitGameMgr);
NAMED(InitUIContext);
NAMED(InitGameCtrl);
NAMED(InitGameGuide);
NAMED(InitGameUpdate);
NAMED(InitRenderGroup);
NAMED(SetLanguage);
NAMED(InitSvrCfg);
NAMED(InitSound);
NAMED(SetFont);
NAMED(InitGameLogin);
NAMED(InitBeforeCtrl);
NAMED(CreateLoginView);
NAMED(InitSDK);
NAMED(InitGamePlay);
NAMED(OBBCheck);
NAMED(OBBHasLocalFile);
NAMED(OBBNotHasLoacalFile);
NAMED(OBBClickToDownload);
NAMED(OBBDownloadSuccess);
NAMED(OBBDownloadFail);
NAMED(OBBDownloadNetErr);
NAMED(OBBDownloadMemoryNotEnough);
NAMED(OBBDownloadGoogleServerErr);
NAMED(OBBInitSuccess);
NAMED(GetVersion);
NAMED(GetVersionSuccess);
NAMED(GetVersionSvrErr);
NAMED(GetVersionNetErr);
NAMED(GetVersionFail);
NAMED(GetVersionHasMajorVersion);
NAMED(GetVersionHasRecommandVersion);
NAMED(GetVersionHasNotToUpdate);
NAMED(GetVersionClickToDownload);
NAMED(GetVersionClickToDownloadRecommand);
NAMED(MinorUpdateCheck);
NAMED(MinorUpdateHasVersoin);
NAMED(MinorUpdateNotHasVersion);
NAMED(MinorUpdateStartDownload);
NAMED(MinorUpdateNetErr);
NAMED(MinorUpdateInsufficientMem);
NAMED(MinorUpdateInvalidURL);
NAMED(MinorUpdateFail);
NAMED(MinorUpdateUnzipSuccess);
NAMED(MinorUpdateUnzipFail);
NAMED(MinorUpdateUnzipInsufficientMem);
// GameSDK::login sends this and SDKOnLogin together before each try that asks the SDK, then at
// most one of the three names below. A login that takes three tries therefore reports three
// starts.
NAMED(SDKStartLogin);
NAMED(SDKOnLogin);
NAMED(SDKLoginSuccess);
NAMED(SDKLoginFail);
// Takes the place of SDKLoginFail when the SDK answers LoginFail while the network status is
// NotReachable, so that lost connections can be counted apart from refusals.
NAMED(SDKLoginNetErr);
NAMED(GameServerConnect);
NAMED(GameServerConnectSuccess);
NAMED(GameServerConnectNetErr);
NAMED(GameServerConnectSvrErr);
NAMED(GameServerAuth);
NAMED(GameServerAuthSuccess);
NAMED(GameServerAuthNetErr);
NAMED(GameServerAuthFail);
NAMED(GameServerSyncData);
NAMED(GameServerSyncDataNetErr);
NAMED(GameServerSyncDataTimeout);
NAMED(GameServerLoginOver);
NAMED(GameLoadEnterGameCtrl);
NAMED(GameLoadDelayCtrl);
} // namespace Login

namespace Game {
NAMED(ADClickPlacement);
NAMED(ADClickShow);
NAMED(ADPreloadSuccess);
NAMED(ADPreloadFail);
NAMED(ADShowSuccess);
NAMED(ADShowFail);
NAMED(ADClose);
NAMED(ADReward);
} // namespace Game

namespace Pay {
NAMED(PurchaseSource); // which way led to an order
NAMED(CycleTimeGiftClick);
NAMED(LimitedTimeGiftClick);
NAMED(FirstChargeGo);
NAMED(GrowthFundEntranceClick);
NAMED(GrowthFundKingClick);
NAMED(GrowthFundChapterClick);
NAMED(GrowthFundIntimateClick);
NAMED(GrowthFundPowerClick);
} // namespace Pay

namespace Click {
NAMED(ActivityDesc);
NAMED(Box);
NAMED(Daily);
NAMED(Main);
NAMED(Weekly);
NAMED(MainFirstChargeGo);
NAMED(KelMoveQX);
} // namespace Click

// What errors are, by their names.
inline constexpr auto EventName = lookup<std::string_view, const char *>(
	{{"PayCreateOrderFail", "the server gave no order for a purchase"}, {"PayPurchaseFail", "the store refused a purchase"}});

} // namespace game::ZVKLogEventEnum
