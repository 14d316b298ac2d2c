/*
 * Holds the states, error codes and event names by which downloading, unpacking and the HD
 * resources report what they do. The module's events are numbers, while the events of single
 * downloads, resources and unpackings are text constants. Downloading and unpacking keep separate
 * states with separate numbering. For the developer screens, tables and small functions turn such
 * numbers into words.
 */
#pragma once

#include "engine/base/Enum.h"

// The hot update and the HD resources that come on demand. Names of events and codes of errors are those
// that the download and unpacking jobs send.
namespace game::UpdateDef {

// The first ten events run from 0 to 9. Those about the version check start at 100, so
// GetVersionServerError is 102, and new progress events can follow 9 without moving them.
ENUM(UpdateModuleEvent, DownloadProgress = 0, DownloadSuccess, DownloadError, UnzipProgress, UnzipSuccess, UnzipError, HdResInit,
	 HdResFileStateUpdate = 7, HdResModuleComplete, HdResComplete, NotUpdate = 100, GetVersionError, GetVersionServerError);
// FileSizeError to TextureError are 4 to 7, between DownloadSuccess, 3, and Complete, 8. So a file
// that has been downloaded isn't yet complete, and a test for a number above 3 would take in
// errors.
ENUM(HdResState, NotStart = 0, DownloadStart, DownloadFail, DownloadSuccess, FileSizeError, FileMd5Error, RenameError,
	 TextureError, Complete = 8, NotInList); // of one HD file
// The explicit 8 is what counting would give anyway; FILE_MD5_ERROR ends up as 12. Only 0 means
// that there is no error.
ENUM(DownLoaderErrorType, AM_NO_ERROR = 0, CREATE_FILE, NETWORK, NO_NEW_VERSION, UNCOMPRESS, CURL_UNINIT, CURL_MULTI_ERROR,
	 CURL_EASY_ERROR, INVALID_URL = 8, INVALID_STORAGE_PATH, INSUFFICIENT_MEMORY, DECOMPRESS_ERROR, FILE_MD5_ERROR);
ENUM(UnzipErrorType, ordinary = 0, insufficientMemory, dspacth); // dspacth: a difference could not be applied
ENUM(DisconnectedCheckVersionStatus, noTask = 0, tasking, failed);
ENUM(VersionUpdateType, NOT_UPDATE = 1, BIG_VERSION_FORCE_UPDATE, BIG_VERSION_RECOMMAND_UPDATE, SMALL_VERSION_UPDATE,
	 UPDATE_ERROR);
// Counts from 1, whereas HDUnzipStatus counts from 0: Downloading is 3 but Unzipping is 2. A
// status must be read with its own enum.
ENUM(DownStatus, Normal = 1, DownloadPrepared, Downloading, Downloaded, DownloadFailed);
// Top leaves 5 to 98 free, so levels can be added after High and it still has the largest number.
ENUM(HDResPriority, Auto = 0, Silent, Normal, Medium, High, Top = 99);
ENUM(HDResStrategy, None = 0, PlaceHolder, HdTex, Default); // what stands for a picture while its HD file is missing
ENUM(HDResType, None = 0, Texture, PlistData, Atlas, SpineData, SpineTexture, Media, Zip, Sound);
ENUM(HDQueueType, None = 0, Auto, Trigger, Spine, Battle);
ENUM(HDUnzipStatus, Normal = 0, UnzipPrepared, Unzipping, UnzipSuccess, UnzipFailed);

namespace DownEvent {
// The texts begin with Down and the constants don't, so compare with the constant rather than with
// its name.
inline constexpr const char *Started = "DownStarted";
inline constexpr const char *Progress = "DownProgress";
inline constexpr const char *Success = "DownSuccess";
inline constexpr const char *Failed = "DownFailed";
} // namespace DownEvent

namespace HDResEvent {
inline constexpr const char *InitError = "ResEventInitError";
inline constexpr const char *InitSuccess = "ResEventInitSuccess";
inline constexpr const char *CheckAndCreateLocalSpriteFrame = "ResEventCheckAndCreateLocalSpriteFrame";
inline constexpr const char *CheckAndCreateSpriteFrame = "ResEventCheckAndCreateSpriteFrame";
inline constexpr const char *RequestDownRes = "ResEventRequestDownRes";
inline constexpr const char *CheckHDSpriteFrame = "ResEventCheckHDSpriteFrame";
inline constexpr const char *CheckAndCreateTexture = "ResEventCheckAndCreateTexture";
inline constexpr const char *CheckHDTexture = "ResEventCheckHDTexture";
inline constexpr const char *CheckHDMedia = "ResEventCheckHDMedia";
inline constexpr const char *CheckSound = "ResEventCheckSound";
} // namespace HDResEvent

namespace HDUnzipEvent {
// UnzipProgress, UnzipSuccess and UnzipError are also members of UpdateModuleEvent, where they are
// numbers; qualify them.
NAMED(UnzipStart);
NAMED(UnzipProgress);
NAMED(UnzipSuccess);
NAMED(UnzipError);
} // namespace HDUnzipEvent

// Words of the developer screens.
inline constexpr auto DownStatusStrMap = lookup<int, const char *>({{DownStatus::Normal, "正常"},
																	{DownStatus::DownloadPrepared, "准备"},
																	{DownStatus::Downloading, "下载中"},
																	{DownStatus::Downloaded, "下载成功"},
																	{DownStatus::DownloadFailed, "下载失败"}});
// Has a word for each member of HDQueueType; a new member needs its row here.
inline constexpr auto HDQueueTypeStrMap = lookup<int, const char *>({{HDQueueType::None, "无"},
																	 {HDQueueType::Auto, "自动"},
																	 {HDQueueType::Trigger, "触发"},
																	 {HDQueueType::Spine, "Spine"},
																	 {HDQueueType::Battle, "Battle"}});
inline constexpr auto HDResStrategyStrMap = lookup<int, const char *>({{0, "无"}, {1, "无"}, {2, "无"}, {3, "无"}});
inline constexpr auto HDResTypeStrMap = lookup<int, const char *>({{HDResType::None, "无"},
																   {HDResType::Texture, "纹理"},
																   {HDResType::PlistData, "plist"},
																   {HDResType::Atlas, "plist图集"},
																   {HDResType::SpineData, "Spine动画数据"},
																   {HDResType::SpineTexture, "Spine贴图"},
																   {HDResType::Media, "视频"},
																   {HDResType::Zip, "zip包"},
																   {HDResType::Sound, "音频"}});

// A value's name.
inline std::string_view DownStatusv2k(int status)
{
	// Gives the identifier, so 3 is Downloading, where DownStatusStrMap has the Chinese word.
	return membersOf<DownStatus>().name(status);
}
inline std::string_view HDResTypev2k(int type)
{
	return membersOf<HDResType>().name(type);
}

} // namespace game::UpdateDef
