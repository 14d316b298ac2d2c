/*
 * Numbers the actions, states and choices that go to and from the SDK's methods. A member without
 * a number takes the one after its neighbour, so a new one belongs at the end: put in the middle,
 * it would shift those behind it away from what the SDK means.
 */
#pragma once

#include "engine/base/Enum.h"

// What the methods of the maker's SDK take and answer.
namespace game::ZVKPexSDKEnum {

// Counting starts at -1, which makes NotReachable 0.
ENUM(AFNetworkReachabilityStatus, Unknown = -1, NotReachable, ReachableViaWWAN, ReachableViaWiFi);
// These differ from ClientLanguage in SDKDef.h: English is 2 here and 1 there, so the two can't be
// exchanged.
ENUM(AppLanguage, Arabic = 1, English, Deutsch, French, Spanish, Farsi, Turkey, Korea, Italian, Portugal, Russian, Japanese,
	 Thailand, Indonesia, Polski, Romanian, Dutch, Vietnamese, SimplifiedCH, TraditionalCH);
ENUM(LogLevel, LevelError = 1);

// GameSDK::login handles the first two, GameSDK::onAccountEvent the other three.
ENUM(ZVKAccountAction, Login = 1, LoginFail, Bind, Reload, UpdatePassword);
// GameSDK::getBindPlatform asks the SDK about each member, so a new one is asked about too.
ENUM(accountPlatform, Email = 1, Facebook, GOOGLE, HUAWEI, QQ, WECHAT, GameCenter, Apple);
ENUM(ZVKGameSupportAction, OpenGameMall = 1, OpenEventCenter, OpenGameInfoCenter, OpenGameMailList, QuestionPendingDetail,
	 QuestionIssueDetail, ShowAchievements, PauseMusic, ResumeMusic);
ENUM(ZVKTrackPlatform, Own = 1, Adverts, Social);

ENUM(ZanvikSharePlatform, Facebook = 1, Twitter, WhatsApp);
ENUM(ZanvikShareResult, Success = 0, Cancel, Fail, Uninstalled, IsLowerDevice, IncompleteParameter, NotSupportParameter,
	 NotPlatformParameter);

// Both are asked the same questions, so their first members are one.
ENUM(ZanvikPushAuthorizationStatus, NotDetermined = 0, Denied, RestrictedOpenSetting, RestrictedUnableOpenSetting);
// Denied is 2 here but 1 in the enumeration above.
ENUM(ZVKAutoriztionStatus, NotDetermined = 0, Restricted, Denied, Authorized, Unknow);
ENUM(ZVKUserNotificationType, Badge = 1, Sound, Alert, CarPlay, CriticalAlert, ProvidesAppNotificationSettings, Provisional);

ENUM(IMChatUIType, Single = 1, List, Group);
ENUM(payChannel, applePay = 1, googlePay);
ENUM(paykitCallBackAction, init = 1, purchase);
ENUM(showAdActionType, IsReady = 1, DidFailToPresent, UnPreloadShow, DidPresent, DidDismiss, DidEarnReward);
ENUM(AdMaxContentRating, General = 1);
ENUM(ChildDirectedTreatment, TRUE_ = 1);
ENUM(UpdateCallBackAction, initResult = 1, progress, result, report, updateInfo);
ENUM(UpdateResultCode, success = 0, memoryNotEnough, obbDownloadFail, obbDownloadProgress);

} // namespace game::ZVKPexSDKEnum
