/*
 * Calls the phone's native code and takes in what it calls back. Requests go through ask, which
 * shapes the arguments for the platform. Some results come later through the NativeCallback
 * entries, which pass them on as messages or to AvatarCtrl; on iOS, registCallBackFunc has to hand
 * these entries over first. The manager also keeps work for later: one call per view, and calls
 * for the next return to the foreground.
 */
#include "app/game/gameFlow/sdk/userSDKManager.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/util/display.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/AvatarCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/SDKDef.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/nativeCallbacks.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

namespace game {

// Set when s1 runs, not by the constructor, and cleared by the destructor.
UserSDKManager *userSDKManager = nullptr;

namespace {

const Manager<UserSDKManager> userSDKManagerEntry{"userSDKManager", Stage::BEFORE};

// The native classes that are called: user on both systems, achievements on Android and gameCenter
// on iOS for pictures.
constexpr const char *user = "UserSDKManager", *achievements = "AchievementModule", *gameCenter = "RTBGameCenter";

// Android takes its arguments by place, iOS by name.
using Named = std::initializer_list<std::pair<Value, Value>>;
// The pair {"url", u} reaches iOS as a table with the key "url", and Android as a list holding
// just u. The order of the pairs must therefore be the order of the Android method's parameters,
// and renaming a key breaks iOS only.
DeviceFacts::Native ask(const char *method, Named arguments = {}, const char *android = user, const char *ios = user)
{
	// Without arguments iOS gets an empty Value, not an empty table; Android gets an empty list.
	if (isios())
		return device().callNative(ios, method, arguments.size() ? Value::table(arguments) : Value());
	// On any other system nothing is called and an empty answer is returned.
	if (!isandroid())
		return {};
	Value places = Value::list();
	for (auto &argument : arguments)
		places.push(argument.second);
	return device().callNative(android, method, places);
}
DeviceFacts::Native onPictures(const char *method, Named arguments = {})
{
	return ask(method, arguments, achievements, gameCenter);
}

void callWithPlayer(const char *method)
{
	auto &player = ctrl<PlayerBaseCtr>();
	// The server's number is sent as text. Android sees the three values by place, so their order
	// matters.
	ask(method, {{"gameUserId", player.getPlayerID()},
				 {"name", player.getPlayerName()},
				 {"serverId", std::to_string(player.getServerID())}});
}

// Used by the phone's callback and by the methods that find at once that the call failed, so a
// waiting screen hears the same message either way.
void tellOfPicture(bool isSuccess)
{
	send("MESSAGE_TOP_COMMON_SHARE_BACK", {{"isSuccess", isSuccess}});
}

// --- what the phone calls

struct Avatar {
	std::string address, file;
};
std::optional<Avatar> avatarIn(const Value &answer) // none: "false"
{
	// The text holds the address, the splitter, the file and perhaps more:
	// "a.png@avatar_split@/tmp/a.png@avatar_split@x" gives the address "a.png" and the file
	// "/tmp/a.png".
	constexpr std::string_view splitter = "@avatar_split@";
	std::string text = answer.toText();
	size_t at = text.find(splitter);
	if (text == "false" || at == std::string::npos)
		return {};
	std::string file = text.substr(at + splitter.size());
	// Anything after a second splitter is dropped. Without one, find returns npos and substr keeps
	// the whole rest.
	return Avatar{text.substr(0, at), file.substr(0, file.find(splitter))};
}

// avatar/2020/abc.png lies under /avatar/2020/108x108_abc.png.
std::string bigAvatarKey(const std::string &address)
{
	std::string key = "/";
	for (size_t from = 0; from <= address.size();) {
		// After the last slash find returns npos, which min turns into the end of the text. That
		// end is also how the last piece, the one to get the prefix, is recognized.
		size_t end = std::min(address.find('/', from), address.size());
		std::string piece = address.substr(from, end - from);
		// Empty pieces are left out, so "/avatar//abc.png" gives "/avatar/108x108_abc.png", with a
		// single slash at the front and between pieces.
		if (!piece.empty())
			key += end == address.size() ? "108x108_" + piece : piece + "/";
		from = end + 1;
	}
	return key;
}

const NativeCallback chosen{"userSDKManager_popSelectAvatarMenuSuccess",
							[](const Value &) { send("MESSAGE_LORDINFO_AVATAR_UPDATE"); }};
const NativeCallback small{"userSDKManager_downloadAvatarCallBack", [](const Value &answer) {
							   if (!hasCtrl<AvatarCtrl>())
								   return;
							   if (auto avatar = avatarIn(answer))
								   ctrl<AvatarCtrl>().ZadaDSetHeadToManager(avatar->address, avatar->file);
							   // Called whether or not the answer held a picture, so that
							   // AvatarCtrl also learns of a failed download.
							   ctrl<AvatarCtrl>().phoneAnswered();
						   }};
const NativeCallback big{"userSDKManager_downloadBigAvatarCallBack", [](const Value &answer) {
							 auto avatar = avatarIn(answer);
							 if (!avatar || !hasCtrl<AvatarCtrl>()) {
								 // Failure is answered as well, so that whoever asked for the big
								 // picture isn't left waiting.
								 send("MESSAGE_LORDINFO_BIG_HEAD", {{"ret", false}});
								 return;
							 }
							 std::string key = bigAvatarKey(avatar->address);
							 // The same file is stored under the plain address and under the key
							 // with the size in it. Both are set before the message below, whose
							 // listeners get the key.
							 for (const std::string &name : {avatar->address, key}) // heads wait for the first
								 ctrl<AvatarCtrl>().ZadaDSetHeadToManager(name, avatar->file, true);
							 send("MESSAGE_LORDINFO_BIG_HEAD", {{"avatar", key}, {"ret", true}});
						 }};
const NativeCallback refused{"userSDKManager_sdkLoginFailCallback", [](const Value &) { send("MESSAGE_SDK_LOGIN_FAILED"); }};
const NativeCallback picture{"userSDKManager_shareImageCallBack",
							 [](const Value &isSuccess) { tellOfPicture(isSuccess.toBool()); }};

// On the left is the key that iOS is given, on the right the name of a NativeCallback. Names are
// compared as written, and some begin with a capital, so copy them exactly.
constexpr std::pair<const char *, const char *> callbacks[] = {
	{"loginCallBack", "userSDKManager_sdkLoginCallBack"},
	{"messageCallBack", "userSDKManager_sdkMessageCallBack"},
	{"noticeBoardCallBack", "userSDKManager_sdkNoticeBoardMessageCallBack"},
	{"reloadCallBack", "userSDKManager_sdkReloadCallBack"},
	{"facebookShareCallBack", "userSDKManager_sdkFaceBookShareCallBack"},
	{"whatsappShareCallBack", "userSDKManager_sdkWhatsAppShareCallBack"},
	{"captureProgressCallBack", "userSDKManager_captureProgressCallBack"},
	{"stopCaptureCallBack", "userSDKManager_stopCaptureCallBack"},
	{"uploadRecCallBack", "userSDKManager_uploadRecCallBack"},
	{"downloadRecCallBack", "userSDKManager_downloadRecCallBack"},
	{"playOrStopRecProgressCallBack", "userSDKManager_playOrStopRecProgressCallBack"},
	{"pexEventDisposeCallBack", "userSDKManager_SDK2PexEventDispose"},
	{"popSelectAvatarMenuSuccess", "userSDKManager_popSelectAvatarMenuSuccess"},
	{"downloadAvatarCallBack", "userSDKManager_downloadAvatarCallBack"},
	{"downloadBigAvatarCallBack", "userSDKManager_downloadBigAvatarCallBack"},
	{"bindUserCallBack", "UserSDKManager_SdkBindCallBack"},
	{"oc2pexControlMuteVar", "UserSDKManager_ControlMuteVar"},
	{"userInfoChangeCallBack", "userSDKManager_sdkUserInfoChangeCallBack"},
};

} // namespace

UserSDKManager::~UserSDKManager()
{
	// Another instance may have taken the global over since, and must keep it.
	if (userSDKManager == this)
		userSDKManager = nullptr;
}

void UserSDKManager::s1()
{
	userSDKManager = this;
}

void UserSDKManager::onMessageRegister()
{
	listen(*this, "MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", [this](const Value &moved) {
		// The message tells of moves in both directions; only the return to the foreground runs
		// the waiting calls.
		if (moved["groudType"] == int(GOTO_FOREG_GROUD))
			onEnterForegroundEvent();
	});
}

// --- the edition

bool UserSDKManager::isAR()
{
	return gSDKMgr->getChannel() == "ar";
}
bool UserSDKManager::isEN()
{
	return gSDKMgr->getChannel() == "en";
}
bool UserSDKManager::isFA()
{
	return gSDKMgr->getChannel() == "fa";
}
bool UserSDKManager::isKO()
{
	std::string channel = gSDKMgr->getChannel();
	// This edition has three channels, one for each shop, while the other editions have one.
	return channel == "ko_android" || channel == "ko_onestore" || channel == "ko_ios";
}

// --- settings and pages

void UserSDKManager::setLanguage(int language) const
{
	log("setLanguage " + std::to_string(language));
	ask("setLanguage", {{"language", language}});
}
void UserSDKManager::setSDKNoticeEnable() const
{
	if (isios())
		ask("setSDKNoticeEnable");
}
void UserSDKManager::setChangeOrUpdatePasswordBlock() const
{
	if (isios())
		ask("setChangeOrUpdatePasswordBlock");
}
void UserSDKManager::setReloadListener() const
{
	if (isandroid())
		ask("setReloadListener");
}
void UserSDKManager::h5Preload() const
{
	log("start h5Preload");
	if (isios())
		ask("H5Preload");
}
bool UserSDKManager::scoreInAppStore() const
{
	// Elsewhere this is false without a call. True means that the native call worked, not that the
	// player has left a review.
	return isios() && ask("showStoreReview").ok;
}
bool UserSDKManager::gotoReviewPage() const
{
	return isandroid() && ask("ir_bazzer_goto_reviewPage").ok;
}
void UserSDKManager::logError(const std::string &errorname, const std::string &errormsg) const
{
	ask("logError", {{"errorname", errorname}, {"errormsg", errormsg}});
}
void UserSDKManager::openMadeleinePrice() const
{
	callWithPlayer("openMadeleinePrice");
}
void UserSDKManager::openNoticeBorad() const
{
	callWithPlayer("openNoticeBorad");
}

void UserSDKManager::registCallBackFunc() const
{
	if (!isios())
		return;
	// A name without a registered NativeCallback is left out of the table, so iOS gets only
	// functions that lead somewhere.
	Value known = Value::table();
	for (auto [key, name] : callbacks)
		if (NativeCallback::exists(name))
			known.set(key, ValueFunction([name = name](const ValueList &arguments) {
						  // Only the first argument is handed on; a call without any passes an
						  // empty Value.
						  NativeCallback::call(name, arguments.empty() ? Value() : arguments.front());
						  return Value();
					  }));
	device().callNative(user, "registCallBackFunc", known);
}

void UserSDKManager::causeACrash()
{
	gUIMgr->show("crashTest");
}

// --- voice and films

void UserSDKManager::capture() const
{
	if (isandroid())
		log("capture");
	ask("capture");
}
void UserSDKManager::cancelCapture() const
{
	ask("cancelCapture");
}
void UserSDKManager::stopCapture() const
{
	if (isandroid())
		log("stopCapture");
	ask("stopCapture");
}
void UserSDKManager::stopPlay() const
{
	ask("stopPlay");
}
void UserSDKManager::uploadRec(const std::string &recIdentifier) const
{
	ask("uploadRec", {{"recID", recIdentifier}});
}
void UserSDKManager::downloadRec(const std::string &recIdentifier) const
{
	ask("downloadRec", {{"recID", recIdentifier}});
}
void UserSDKManager::playOrStop(const std::string &recIdentifier) const
{
	ask("playOrStop", {{"recID", recIdentifier}});
}
int UserSDKManager::getDuration(const std::string &localRecIdentifier) const
{
	auto answer = ask("getduration", {{"localRecIdentifier", localRecIdentifier}});
	// A length of 0 can also mean that the call failed.
	return answer.ok ? answer.value.toInt() : 0;
}

bool UserSDKManager::isSupportReplay() const
{
	return ask("isSupportReplay").value.toBool();
}
bool UserSDKManager::isRecording() const
{
	return isios() && ask("isRecording").value.toBool();
}
void UserSDKManager::startRecording() const
{
	// The start is logged before the phone is asked, so refused recordings are logged too.
	logEvent(gSDKDef::TDonEvent("screen_recording_log"), Value::table({{"type", 1}}));
	ask("startRecording");
}
void UserSDKManager::stopRecording() const
{
	ask("stopRecording");
}
void UserSDKManager::discardRecording() const
{
	ask("discardRecording");
}
void UserSDKManager::displayRecordingContent() const
{
	ask("displayRecordingContent");
}

// --- pictures

std::string UserSDKManager::getDeviceImageDocumentPath() const
{
	auto answer = onPictures("getDocumentPath");
	// An empty path tells the caller that the phone gave none.
	if (!answer.ok)
		return "";
	log(answer.value.toText());
	return answer.value.toText();
}

void UserSDKManager::openAlbumSetting() const
{
	onPictures("openAlbumSetting");
}

// A platform that can't do it never calls back, and whoever waits for the message must not wait for ever.
void UserSDKManager::saveShareImage(const std::string &fileName) const
{
	// The file name is relative to the writable folder, where the picture must already lie. When
	// the call works, the result comes later through userSDKManager_shareImageCallBack.
	if (!onPictures("copyToPicturesDoucument", {{"path", files().writablePath() + fileName}, {"fileName", fileName}}).ok)
		tellOfPicture(false);
}

void UserSDKManager::commonShare(const std::string &sayWord, const std::string &fileName) const
{
	if (!onPictures("shareImages", {{"word", sayWord}, {"path", files().writablePath() + fileName}}).ok)
		tellOfPicture(false);
}

// --- the player's own head

void UserSDKManager::popSelectAvatarMenu() const
{
	// The choice comes back through userSDKManager_popSelectAvatarMenuSuccess, which sends a
	// message.
	ask("popSelectAvatarMenu");
}
void UserSDKManager::downloadAvatar(const std::string &url) const
{
	// The picture comes back through userSDKManager_downloadAvatarCallBack, where AvatarCtrl
	// stores it.
	ask("downloadAvatar", {{"url", url}});
}
void UserSDKManager::downloadBigAvatar(const std::string &url) const
{
	// The answer comes through userSDKManager_downloadBigAvatarCallBack, which sends
	// MESSAGE_LORDINFO_BIG_HEAD for success and failure.
	ask("downloadBigAvatar", {{"url", url}});
}

// --- what waits

bool UserSDKManager::insertNeedCallBack2SDK(const Owner &owner, const NeedCallBack &info)
{
	// A view's name, a function and data are all required; without one of them nothing is stored.
	if (info.viewName.empty() || !info.func || info.data.isNothing())
		return false;
	// Each view has one place, so a second call for the same view replaces the first. The owner's
	// life is kept beside it to tell later whether the owner still exists.
	need2CallBackEventList[info.viewName] = {owner.life(), info};
	return true;
}

bool UserSDKManager::needCallBack2SDK(const std::string &viewName)
{
	// The entry is taken out before its function runs, so it runs at most once and may itself
	// store a new call for the same view. When the owner is gone, the entry is dropped unused.
	auto waiting = need2CallBackEventList.extract(viewName);
	if (!waiting || waiting.mapped().owner.expired())
		return false;
	const NeedCallBack &info = waiting.mapped().call;
	// An error in the function is logged and goes no further; the result is still true, since the
	// call was found and made.
	try {
		info.func(info.data);
	} catch (const std::exception &error) {
		log("needCallBack2SDK " + viewName + ": " + error.what());
	}
	return true;
}

void UserSDKManager::addEnterForegroundEvent(const Owner &owner, std::function<void()> wanted)
{
	onEnterForegroundEventList.push_back({owner.life(), std::move(wanted)});
}

void UserSDKManager::onEnterForegroundEvent()
{
	// The list is emptied first, so a call that adds another one doesn't disturb this loop, and
	// the new one waits for the next return. Each owner is tested just before its turn, as an
	// earlier call may have ended it.
	for (auto &[owner, wanted] : std::exchange(onEnterForegroundEventList, {}))
		if (!owner.expired())
			wanted();
}

std::optional<Value> UserSDKManager::readFromSaveConstTable(const std::string &name) const
{
	auto found = sdkConstSaveTable.find(name);
	return found == sdkConstSaveTable.end() ? std::nullopt : std::optional(found->second);
}

std::string ZadaDGetPackageName()
{
	// The name is looked up once and then kept. This needs userSDKManager, so it can't be used
	// before s1 has run.
	if (auto known = userSDKManager->readFromSaveConstTable("ZadaDGetPackageName"))
		return known->toText();
	std::string name = device().isDesktop() ? "mac_vorlaks" : gSDKMgr->getPackageName();
	userSDKManager->saveConst("ZadaDGetPackageName", name);
	return name;
}

void UserSDKManager::resetTimeInfo()
{
	timeInfo = Value::table();
	for (const char *phase :
		 {"t_total", "t_sdk", "t_login", "t_gamelogin", "t_gamedata", "t_res", "t_mainui", "t_maincity", "t_maincityp"})
		timeInfo.set(phase, Value::table({{"tbegin", 0}, {"tend", 0}}));
	// This Value shares its table with timeInfo, so "taccu" ends up inside "t_res". The other
	// phases don't have that key.
	Value res = timeInfo["t_res"];
	res.set("taccu", 0);
}

// --- the older statistics

void UserSDKManager::onGuideEvent(int step) const
{
	log("onGuideEvent " + std::to_string(step));
	// The step is put at the end of the event's name, so every step is an event of its own: step
	// 12 ends in "12".
	logEvent(gSDKDef::TDonEvent("guideStep") + std::to_string(step), Value::table());
}

void UserSDKManager::logEvent(const std::string &name, const Value &eventData) const
{
	if (name.empty())
		return;
	log("logEvent " + name);
	// Other systems log the name alone. On Android the data is logged too, as JSON and again
	// URL-encoded.
	if (!isandroid())
		return;
	std::string data = Json::encode(eventData ? eventData : Value::table());
	log(data);
	log(urlEncode(data));
}

} // namespace game
