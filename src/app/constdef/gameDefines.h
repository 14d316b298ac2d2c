#pragma once

#include "server/AllianceEnum.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

// Client-wide numbers and names.
namespace game {

namespace gEnum {
using ResourceID = ResourceIDEnum;
using ResourceType = ResourceTypeEnum;
using LinkQuest = LinkQuestEnum;
using AllianceNoticeOp = AllianceNoticeOpEnum;
using ImNotice = ImNoticeEnum;
using AttributeSource = AttributeSourceEnum;
} // namespace gEnum

enum : int { gCCNetworkStatusNotReachable = 0, gCCNetworkStatusReachableViaWiFi, gCCNetworkStatusReachableViaWWAN };
inline constexpr const char *gCarrierOnlySupportIpv6[] = {"310026", "310160", "310200", "310210", "310220", "310230",
														  "310240", "310250", "310260", "310270", "310280", "310290",
														  "310310", "310330", "310580", "310660", "310800"};

inline constexpr double TOUCH_MOVED_ERROR_VALUE = 8; // a touch that moved farther is no click

enum : int { GOTO_FOREG_GROUD = 1, GOTO_BACK_GROUD };             // `groudType` of MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD
enum : int { VIEW_TYPE_NONE = 0, VIEW_TYPE_CITY, VIEW_TYPE_MAP }; // `viewType` of MESSAGE_MAINSCEN_ONSHOW
enum : int { REDPOINT_VANISH = 1, REDPOINT_CANCEL };              // what a dragged red dot reports
enum : int {                                                      // what a message box answers
	MSGBOX_CALLBACK_YES = 0,
	MSGBOX_CALLBACK_NO,
	MSGBOX_CALLBACK_CANCEL,
	MSGBOX_CALLBACK_SPEEDUP,
	MSGBOX_CALLBACK_OTHER,
	MSGBOX_CALLBACK_TIME_END
};

ENUM(gLayoutAlignmentTypeDef, left = 0, right); // right: the language runs from right to left
ENUM(VERSION_RESULT, SMALLER = -1, EQUAL, BIGGER);
ENUM(gUpdateFailTypeDef, updateFailType_none = 0, updateFailType_checkVersion, updateFailType_freeUpdate, updateFailType_download,
	 updateFailType_md5 = 4);
ENUM(gLoginFailTypeDef, loginFailType_client = 1, loginFailType_server, loginFailType_version, loginFailType_startLogin,
	 loginFailType_getUserInfo = 5, loginFailType_sdkTokenError);
ENUM(gSwitchWorldMapTypeDef, switchWorldMapType_in = 1, switchWorldMapType_out);
ENUM(gUserKickOutTypeDef, userKickOutType_serverRepair = 1, userKickOutType_otherDeviceLogin, userKickOutType_accountBeClosed);
ENUM(gMainMenuBottomTab, NONE = 0, CASTLE, OUTSIDE, BATTLE, HERO, BAG);

// The folder of a developer's test build: one person's, or one of a version.
namespace gReplaceType {
inline constexpr const char *person = "updatePerson", *version = "updateTest";
}

inline constexpr bool GAME_DLE_GUIDE_SHOW = true;

} // namespace game
