#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/update/BgAssets.h"
#include "app/game/gameFlow/update/GameFileMgr.h"
#include "app/game/gameFlow/update/HDDownloads.h"
#include "app/game/gameFlow/update/HDUnzips.h"
#include "engine/draw/HDResMgr.h"

#include <set>

namespace game {

// The finer pictures, films and sounds that come on demand: which there are, which are here, and whether they are whole; and
// their coming, asked for by what is shown, before a battle, or in the background.
//
// The list came with the game, or with its latest update. Files lie below "hdPackage", or below "updatePackage/res" when
// an update brought them. The root flow starts it on the way to the login, when the client was built without them. Until they
// come, and where no host is, all is shown as the game has it. HDDownloads and HDUnzips decide what comes next.
class GameHDRes : public vandoContext {
public:
	STEPS(GameHDRes, s1, event)
	GameHDRes();

	virtual Tab tabInitHDRes(bool isWhite); // sends "MESSAGE_HD_RES_INIT_OVER" however it ends
	virtual Tab tabVerifyAllFiles();        // every file against the list, when that has changed; 32 a frame
	struct ListFile {
		std::string path;
		Value content; // nothing: it can't be read
	};
	static ListFile getNewestList(); // that is here

	// --- one module: its file comes, is unpacked and tested. Each gives {isSuccess, moduleName}.
	TabOf<Value> tabDownResByModule(std::string resModule, int hdResPriority = UpdateDef::HDResPriority::Normal);
	TabOf<Value> tabDownAndUpdateResByModule(std::string resModule, int hdResPriority = UpdateDef::HDResPriority::Normal);
	TabOf<Value> tabDownResByPath(std::string path, int hdResPriority = UpdateDef::HDResPriority::Normal);
	Tab tabDownAndUpdateResByPath(std::string resPath);
	void reqDownResByPath(const std::string &path, int hdResPriority, const HDEventPair &pair);
	void reqDownResByModule(const std::string &resModule, int hdResPriority, const HDEventPair &pair);
	void removeResEvent(const std::string &path, int eventID);
	int getNewEventID() { return eventID++; }
	bool isModuleDownLoading(const std::string &resModule) const { return downLoadingModuleMap.contains(resModule); }

	// --- several: before a battle, or quietly
	struct Batch {
		bool showView = false; // a box says that the player has to wait...
		double delayTime = 5;  // ...and after so many seconds, for how much
		double patience = 0;   // after so many seconds the player goes on with what there is, and the rest follows; 0: never
		int queueType = 0;     // HDQueueType
		bool downloadLowdRes = false; // also what the game has a smaller form of
		int hdResPriority = UpdateDef::HDResPriority::Silent;
		bool isShowDownInfo = false; // a box tells developers how fast it was
	};
	struct BatchEnd {
		std::vector<std::string> failModule;
		bool isForceStop = false; // ended before all had come or failed
		FIELDS(failModule, isForceStop)
	};
	// Modules may be written "name@whatever".
	TabOf<Value> tabDownloadModules(std::vector<std::string> modules, Batch params);        // gives a BatchEnd
	TabOf<bool> tabDownloadAndCheckModules(std::vector<std::string> modules, Batch params); // asks whether to try again
	void downloadModules(const std::vector<std::string> &modules, const Batch &params);     // beside all else
	void stopDownloadWithView();
	// Says when a battle that shows these may begin; no: the player has called it off. At once, unless it has pictures that the
	// game can't do without; the finer ones of all others come while it is played.
	void prepareBattle(const std::vector<std::string> &modules, std::function<void(bool isReady)> answer);
	void prepareBattleDownloadResSilence(); // what the next stages of the campaign show
	HDModules getBattlePrepareList();       // of the present one
	void resetFailModulesToNormal(const std::vector<std::string> &modules);

	// --- what nobody has asked for comes in the background, on a connection that costs nothing
	Tab tabStartAutoHDRes(); // after the login
	void pauseAutoDown() { downloads_.setIsAutoPaused(true); }
	void resumeAutoDown();    // unless a developer or the build forbids it
	void checkWifiAutoDown(); // either of them, as the network is now; called whenever it has changed
	bool isAutoDownPause() const { return downloads_.isAutoPaused(); }
	void pause() { downloads_.setIsPaused(true); } // all of it; what runs goes on
	void resume() { downloads_.setIsPaused(false); }
	bool isPaused() const { return downloads_.isPaused(); }

	// --- pictures, films and sounds that are shown while their finer form is missing
	void onCppResEvent(const std::string &eventName, const std::string &param); // UpdateDef::HDResEvent
	std::string getResPathByFrameName(const std::string &frameName) const;

	// --- for developers
	const HDDownloads &downloads() const { return downloads_; }
	const HDUnzips &unzips() const { return unzips_; }
	HDModules getDownJobAllModuleList(); // in the order of their names
	bool isReuseCurl = false;
	void setEnableHighSpeed(bool isEnableHighSpeed);
	bool getEnableHighSpeed() const { return isEnableHighSpeed; }
	// Lists in the log, while it is on.
	void setIsLogOn(bool isLogOn_) { isLogOn = isLogOn_; }
	void dumpDownLoadingJobs() const;
	void dumpDownPrepareJobs() const;
	void dumpAutoDownJobs() const;
	void dumpDownFailedJobs() const;
	void dumpDownLoadedJobs() const;
	void dumpJobs() const;               // what is fetched, waits and has failed
	void dumpInfo() const;               // folders and addresses, and:
	static bool getIsLocalSpriteAsync(); // whether the game's own pictures are painted beside it
	// Answers as tabDownAndUpdateResByModule() does, after a few seconds and without fetching anything. testFlag of the
	// parameters tells how many: "1" 6 to 10, "2" 2 to 11, else 4 to 13.
	TabOf<Value> tabTestDownloadModules(std::string modulesName, Value param);
	Tab verifyHdpakcageJson(); // looks at nothing yet, and stays until it is stopped
	static std::string getPlatform();
	VellDHDResManager bgAssets;
	double GAME_HD_RES_TEST_TIME = 2; // seconds that each file takes when they come from a folder of the device

	bool initSuccess = false;
	const std::string &getVersion() const { return list_.version; } // "0": there is no list

	const HDModule *getModuleInfo(const std::string &resModule) const;
	const HDModule *getModuleItemByPath(const std::string &modulePath) const;   // by the file that is fetched for it
	const HDModule *getModuleItemByFilePath(const std::string &filePath) const; // by any of its files
	bool isFileExist(const std::string &path) const;                            // here, whole or not
	bool isModuleDownloaded(const std::string &resModule) const;                // also what the list doesn't know
	bool isModuleFileDownloaded(const std::string &resModule) const;
	bool verifyModuleFiles(const std::string &resModule) const;
	void removeMoudleFile(const std::string &resModule) const;

	enum VarifyFileCode { FILE_NOT_EXIST = 1, FILE_MD5_ERROR, FILE_OK };
	static VarifyFileCode varifyFile(const std::string &filePath, const std::string &filemd5 = {},
									 bool isRemoveWhenMd5Error = false);

	const std::vector<std::string> &getRecordLog() const { return recordLog_; } // of files that an update's list has made useless

private:
	struct List {
		std::string version = "0", md5, path;
		Value content;
		std::map<std::string, HDModule, std::less<>> modules;
		std::map<std::string, HDFile, std::less<>> files, archives; // by their paths
		std::map<std::string, std::string, std::less<>> byPath;     // modules by the path of what is fetched for them
		explicit operator bool() const { return version != "0"; }
		const HDFile *find(const std::string &file) const;
	};
	void s1();
	void start(Context &c);
	static Value readList(const std::string &path); // nothing: it can't be used
	static List listOf(const ListFile &file);
	static void add(List &list, HDModule module);
	void verifyHDResVersion();
	void delUpdatePackageRes(const List &last);
	void removeStale(const List &last) const;
	bool isUpToDate(const List &last, const std::string &path) const;
	void removeFile(const std::string &path) const; // with a sheet's picture
	Flow<> verifyAllFiles(Context &c);
	bool testFile(const std::string &path) const;

	void updateHDThreads();
	void printHDMsg(const std::string &line) const;
	void dumpList(const char *name, const HDModules &jobs, bool isNumbered = false) const;
	HDModule *moduleOf(const std::string &resModule);

	// --- downloads
	void wake();
	void tellFull();
	Flow<> waitForRoom(Context &c);
	Flow<> downJobItem(Context &c, HDModule *module);
	Flow<Value> hdDownFile(Context &c, HDModule *module);
	Flow<> unzipItem(Context &c, HDModule *module);
	Flow<bool> unzip(Context &c, HDModule *module, int hdResPriority);
	Flow<bool> isWhole(Context &c, HDModule *module);
	bool isFileWhole(const HDModule &module, const HDFile &file) const;
	bool dropDamaged(HDModule &module) const;
	bool checkAndRenameResModule(const HDModule &module) const;
	Flow<Value> downResByModule(Context &c, std::string resModule, int hdResPriority);
	Flow<bool> download(Context &c, HDModule *module, int hdResPriority);
	Flow<bool> copyLocal(Context &c, HDModule *module);
	Flow<Value> downResByPath(Context &c, std::string path, int hdResPriority);
	void prepareAutoDownFiles();

	// --- what is shown
	void processFrame(const std::string &frameName, const HDModule &module);
	void processTexture(const std::string &path, const HDModule &module);
	Flow<Value> downAndUpdate(Context &c, std::string resModule, int hdResPriority);
	Flow<> reload(Context &c, std::string path);
	Flow<> downAndUpdateByPath(Context &c, std::string path);

	// --- batches
	Flow<Value> downloadBatch(Context &c, std::vector<std::string> modules, Batch params);
	Flow<bool> downloadAndCheck(Context &c, std::vector<std::string> modules, Batch params);
	struct SectionRes {
		int section;
		std::vector<std::string> modules;
	};
	void updateSections();
	Flow<> prepareSections(Context &c);
	std::vector<SectionRes> curSectionRes;
	size_t lastSectionIdx = 0; // the next one to be fetched

	HDDownloads downloads_;
	HDUnzips unzips_;
	int eventID = 1;
	std::set<std::string> downLoadingModuleMap, mapDownAndUpdate; // modules of which one runs
	bool isAutoListMade = false, isEnableHighSpeed = false, isLogOn = false;
	std::string resUrl;

	std::string updatePath, wPackagePath, hdJsonUrl, lastJsonUrl; // folders; the update's list, the one that the files belong to
	List list_;
	bool isInit = false;
	std::vector<std::string> recordLog_;
};

extern GameHDRes *gGameHDRes;
HDResMgr *gHDResMgr(); // the engine's side: which pictures have a finer form

} // namespace game
