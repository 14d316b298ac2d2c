#pragma once

#include "app/game/gameFlow/mgr/GameMgr.h"

namespace game {

// What a phone's own classes do beside the maker's SDK: voice and screen recording, the album, shared pictures, the player's own
// head. Calls go to the platform at once; where it has none nothing happens. Newer features ask gSDKMgr and gGameSDK.
class UserSDKManager : public MgrBase {
public:
	~UserSDKManager() override;

	// --- the edition of this build
	static bool isAR();
	static bool isEN();
	static bool isFA();
	static bool isKO();

	// --- settings and pages
	void setLanguage(int language) const;
	void setSDKNoticeEnable() const;
	void setChangeOrUpdatePasswordBlock() const;
	void setReloadListener() const;
	void h5Preload() const;
	bool scoreInAppStore() const; // the phone asks how the player likes the game; false: it can't
	bool gotoReviewPage() const;  // of the Persian edition's store, which Android alone has; false: it can't
	void logError(const std::string &errorname, const std::string &errormsg) const;
	void openMadeleinePrice() const;
	void openNoticeBorad() const;
	void registCallBackFunc() const;
	static void causeACrash();

	// --- voice
	void capture() const;
	void cancelCapture() const;
	void stopCapture() const;
	void stopPlay() const;
	void uploadRec(const std::string &recIdentifier) const;
	void downloadRec(const std::string &recIdentifier) const;
	void playOrStop(const std::string &recIdentifier) const;
	int getDuration(const std::string &localRecIdentifier) const; // 0 when nobody can tell

	// --- films of the screen
	bool isSupportReplay() const;
	bool isRecording() const; // an Android phone doesn't tell
	void startRecording() const;
	void stopRecording() const;
	void discardRecording() const;
	void displayRecordingContent() const;
	void setAudioTarget(const Value &target) { audioTarget = target; }

	// --- pictures; a file lies in the writable folder. When the phone has done it: MESSAGE_TOP_COMMON_SHARE_BACK {isSuccess}
	std::string getDeviceImageDocumentPath() const; // "": there is none
	void openAlbumSetting() const;
	void saveShareImage(const std::string &fileName) const;
	void commonShare(const std::string &sayWord, const std::string &fileName) const;

	// --- the player's own head
	void popSelectAvatarMenu() const;
	void downloadAvatar(const std::string &url) const;
	void downloadBigAvatar(const std::string &url) const;

	// --- what waits for a screen, or for the player's return
	struct NeedCallBack {
		std::string viewName;
		std::function<void(const Value &data)> func;
		Value data;
	};
	bool insertNeedCallBack2SDK(const Owner &owner, const NeedCallBack &info); // one a screen; false: something is missing in it
	bool needCallBack2SDK(const std::string &viewName);                        // calls and forgets it; false: there is none
	void addEnterForegroundEvent(const Owner &owner, std::function<void()> wanted);
	void onEnterForegroundEvent();

	std::optional<Value> readFromSaveConstTable(const std::string &name) const;
	void saveConst(const std::string &name, const Value &value) { sdkConstSaveTable[name] = value; }
	void resetTimeInfo();
	Value timeInfo; // {t_total = {tbegin, tend}, ...}; nothing before the first reset

	// The older statistics: what they are told stands on the console, and nobody collects it.
	void onGuideEvent(int step) const;
	void logEvent(const std::string &name, const Value &eventData = {}) const;

	Value userid; // the account as the maker's user centre knows it

	void onMessageRegister() override;

private:
	void s1() override;
	template <class T> struct Kept {
		Owner::Life owner;
		T call;
	};
	std::map<std::string, Value> sdkConstSaveTable;
	std::map<std::string, Kept<NeedCallBack>> need2CallBackEventList;
	std::vector<Kept<std::function<void()>>> onEnterForegroundEventList;
	Value audioTarget;
};

extern UserSDKManager *userSDKManager;

std::string ZadaDGetPackageName(); // of this build; known from then on

} // namespace game
