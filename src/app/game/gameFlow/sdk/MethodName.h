/*
 * Holds no logic, only a flat list of constants that callers hand on in place of a text, so a
 * mistyped method stops the build instead of showing at run time. GameSDK.cpp shows two uses:
 * megabytes() puts a name to the SDK and reads the reply at once, and listener() takes a name and
 * reports event after event.
 */
#pragma once

#include "engine/base/Enum.h"

// Methods of the maker's SDK, for ZVKPexToSDK::Pex2SDK. Each feature adds those that it calls.
namespace game {

NAMED(MethodName_SDK_online);
NAMED(MethodName_SDK_reline);
// MehodName_IM_offline further down is a separate method, so a caller has to choose between the
// two by the middle part of the name.
NAMED(MethodName_SDK_offline);
NAMED(MethodName_SDK_setAppVersion);
NAMED(MethodName_SDK_setAppLanguage);
NAMED(MethodName_SDK_setLogLevel);
NAMED(MethodName_SDK_getSdkVersion);
NAMED(MethodName_SDK_getAppInfo);
NAMED(MethodName_SDK_updateGamePlayer);

NAMED(MethodName_Account_login);
NAMED(MethodName_Account_setAccountCallBack);
NAMED(MethodName_Account_showUserCenter);
NAMED(MethodName_Account_showBindAccountView);
NAMED(MethodName_Account_showSwitchAccountView);
NAMED(MethodName_Account_showStartNewGameView);
NAMED(MethodName_Account_getAccountBindStatus);
NAMED(MethodName_Account_isAccountBind);
NAMED(MethodName_Account_currentUserIsBindGameCenter);
NAMED(MethodName_Account_getUserInfo);
NAMED(MethodName_Terms_showPolicyTerms);
NAMED(MethodName_Terms_hidePolicyTerms);

NAMED(MethodName_Report_reportFinishGuide);
NAMED(MethodName_Report_reportLevel);
NAMED(MethodName_Report_reportStartCheckout);
NAMED(MethodName_Report_reportCancelPay);
NAMED(MethodName_Report_reportPay);
NAMED(MethodName_Report_reportJoinGroup);
NAMED(MethodName_Report_reportAlliance);
NAMED(MethodName_Report_reportPvp);
NAMED(MethodName_Report_reportEnterGameStore);
NAMED(MethodName_Report_reportEnterGiftBagStore);
NAMED(MethodName_Report_reportGetGift);
NAMED(MethodName_Report_reportConsumerGold);
NAMED(MethodName_Report_reportShare);
// GameSDK::reportCustomEvent() takes a list of platforms, where an empty one means all of them;
// GameSDK::ZVKReportEvent() has no such choice.
NAMED(MethodName_Report_reportCustomEvent);
NAMED(MethodName_Report_ZVKReportEvent);
NAMED(MethodName_Report_ZVKReportError);

NAMED(MethodName_CrashFirebase_reportErrSupport);
NAMED(MethodName_CrashFirebase_reportPexError);
NAMED(MethodName_CrashFirebase_reportLog);
NAMED(MethodName_CrashFirebase_setUserID);

NAMED(MethodName_ToolKit_deviceLanguage);
NAMED(MethodName_ToolKit_getSafeAreaTop);
NAMED(MethodName_ToolKit_getSafeAreaBottom);
NAMED(MethodName_ToolKit_getStatusBarHeight);
NAMED(MethodName_ToolKit_isNotchScreen);
NAMED(MethodName_ToolKit_getNotchProperty);
// GameSDK.cpp asks these four without arguments and reads each reply as a whole number of
// megabytes. When refused it uses 4096 for available and 8192 for total memory, and 0 for the
// other two. A new question of this kind needs a fallback there as well.
NAMED(MethodName_ToolKit_getAvailableMemory);
NAMED(MethodName_ToolKit_getUsedMemory);
NAMED(MethodName_ToolKit_getTotalMemory);
NAMED(MethodName_ToolKit_getAvailableDiskSpace);

NAMED(MethodName_FAQ_showFAQ);
// This and the next name differ only in their middle part, FAQ or Community.
NAMED(MethodName_FAQ_setUnreadMessageBlock);
NAMED(MethodName_Community_setUnreadMessageBlock);
NAMED(MethodName_Support_setGameSupportCallback);
NAMED(MethodName_Support_setReachabilityStatusChangeBlock);
NAMED(MethodName_Support_showEventNoticeView);
// GameSDK::s1() listens to this on Android alone, and the event whose action is initResult sets
// bIsUpateInited.
NAMED(MethodName_Update_init);
NAMED(MethodName_Push_registerDidReceiveMessageCallback);
NAMED(MethodName_SDK_setGameReviewing);
// Four names end in _init: those of Update, PayKit, AdSDK and IM. None stands for another, and
// gPexToSDK->init() in GameSDK::s1() is a step apart from them that comes first.
NAMED(MethodName_PayKit_init);
NAMED(MethodName_PayKit_requestBizInfo);
NAMED(MethodName_PayKit_onBizInfoResponse);
NAMED(MethodName_PayKit_requestProductList);
NAMED(MethodName_PayKit_purchase);
NAMED(MethodName_PayKit_restoreTransaction);
NAMED(MethodName_PayKit_requestSubscriptionList);
NAMED(MethodName_PayKit_requestSubscriptionStatus);
NAMED(MethodName_PayKit_subscribe);
NAMED(MethodName_PayKit_processReward);
NAMED(MethodName_AdSDK_init);
NAMED(MethodName_AdSDK_isReady);
NAMED(MethodName_AdSDK_hasLoadedAd);
NAMED(MethodName_AdSDK_preloadWithinfos);
NAMED(MethodName_AdSDK_show);
NAMED(MethodName_AdSDK_setTestDeviceIdentifiers);
NAMED(MethodName_AdSDK_setApplicationVolume);
NAMED(MethodName_AdSDK_setApplicationMuted);
NAMED(MethodName_AdSDK_setMaxAdContentRating);
NAMED(MethodName_AdSDK_tagForChildDirectedTreatment);
NAMED(MethodName_AdSDK_showAdInspector);

NAMED(MethodName_IM_init);
NAMED(MethodName_IM_startChatUI);
NAMED(MethodName_IM_setChatUIStatus);
NAMED(MethodName_IM_destroyChatUI);
NAMED(MethodName_IM_setBottomHeight);
NAMED(MethodName_IM_setTitleBarHeight);
NAMED(MethodName_IM_setAdaptParams);
NAMED(MethodName_IM_showAppStyleToast);
NAMED(MethodName_IM_parsedMessageContent);
NAMED(MethodName_IM_getConversationList);
NAMED(MethodName_IM_getMuteStatus);
NAMED(MethodName_IM_sendShareMessage);
NAMED(MethodName_IM_registerParseMessageContentCallback);
NAMED(MethodName_IM_registerDidSelectMessageItemCallback);
NAMED(MethodName_IM_registerUnreadMessageCountCallback);
NAMED(MethodName_IM_registerOnUnreadCountChangedCallback);
NAMED(MethodName_IM_registerPortraitCallback);
NAMED(MethodName_IM_registerOnConversationSwitchedCallback);
NAMED(MethodName_IM_registerIMVisibleCallback);
NAMED(MethodName_IM_registerLatestMessagesCallback);
// From here to the end the names begin with MehodName_, and callers have to write them so; a
// search for MethodName_IM_ doesn't find these five.
NAMED(MehodName_IM_getLatestMessages);
NAMED(MehodName_IM_offline);
NAMED(MehodName_IM_setShowBlack);
NAMED(MehodName_IM_setTempAddress);
NAMED(MehodName_IM_showToast);

} // namespace game
