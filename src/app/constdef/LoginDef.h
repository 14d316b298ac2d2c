#pragma once

#include "engine/base/Enum.h"

// Starting up, logging in and out.
namespace game::LoginDef {

ENUM(LoginModel, USER_SDK = 0, DEBUG, TEST, ZANVIK_ID);
ENUM(LoginResult, CONNECT_SUCCESS = 1, CONNECT_FAILED, AUTH_SUCCESS, AUTH_FAILED, LOGIN_DATA_SUCCESS, LOGIN_DATA_FAILED,
	 LOGIN_SUCCESS, SDK_LOGIN_SUCCESS = 8, SDK_LOGIN_FAILED, LOGIN_DATA_TIMEOUT);
ENUM(LoginBoxType, Common = 1, ForceUpdateBox, AgreementView, AnnouncementView); // the root flow shows one at a time

// Kept in "latest_logout_reason-integer" just before the client logs out to log in again.
ENUM(LogoutReason, Cheat = 1, HasUpdate, InputTimeOut, DisconnectTimeOut, BackgroundTimeOut, SDKLoginFail, SDKReload,
	 SDKReloadUpdatePwd, SwitchServer = 9, TinyGemMatch, IMGUIPanel);

// What the login screen shows at each step of the start: its progress and a line of text.
struct LoginFlow {
	int pro = 0, tip = 0;
};
inline constexpr auto LoginFlowConfig = lookup<std::string_view, LoginFlow>({{"RequestVersion", {1, 611001}},
																			 {"MajorVersionRetry", {1, 611001}},
																			 {"MajorVersionFail", {1, 611002}},
																			 {"NoMajorVersion", {100, 611003}},
																			 {"NewMajorVersoin", {100, 611004}},
																			 {"HasObbRes", {1, 611005}},
																			 {"ObbDownloadProgress", {1, 611018}},
																			 {"ObbDownloadComplete", {100, 611019}},
																			 {"NoObbRes", {100, 611006}},
																			 {"HasMinorVersion", {1, 611007}},
																			 {"HotUpdateDownloadProgress", {50, 611007}},
																			 {"HotUpdateCompleteDownload", {100, 610045}},
																			 {"HotUpdateUnzip", {0, 611008}},
																			 {"HotUpdateUnzipProgress", {50, 611008}},
																			 {"HotUpdateUnzipSuccess", {100, 610059}},
																			 {"NoMinorVersion", {100, 611009}},
																			 {"HDResInit", {1, 611037}},
																			 {"HDPackageLoadOver", {4, 611038}},
																			 {"HDResVerifier", {6, 611039}},
																			 {"HDResStartLoop", {8, 611040}},
																			 {"SDKLogin", {10, 611010}},
																			 {"SDKLoginFail", {20, 611011}},
																			 {"ConnectServer", {31, 611012}},
																			 {"ConnectServerFail", {40, 611013}},
																			 {"Auth", {51, 611014}},
																			 {"AuthFail", {60, 611015}},
																			 {"SyncUserData", {71, 611016}},
																			 {"SyncUserDataFail", {80, 611017}},
																			 {"SyncUserDataOver", {100, 610001}}});

} // namespace game::LoginDef
