#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/UpdateDef.h"
#include "app/game/gameFlow/update/GameFileMgr.h"
#include "engine/base/Fields.h"

#include <map>

namespace game {

// A file of the list of what comes on demand.
struct HDFile {
	std::string path, md5, module; // the path is that below res/
	int resType = 0;               // HDResType
	std::string imgPath;           // of a sheet: its picture
	double width = 0, height = 0;  // of what stands in its place while it is missing
	int resStrategy = 0;           // HDResStrategy: what stands there
	FIELDS(path, md5, module, resType, imgPath, width, height, resStrategy)
};

// What is fetched in one piece: a file, or an archive of several.
struct HDModule : HDFile {
	double priority = -1;
	int64_t fileSize = 0;
	int autoDownload = 0; // 1: also when nobody asks for it
	std::vector<HDFile> files;
	FIELDS_AND(HDFile, priority, fileSize, autoDownload, files)

	bool isArchive() const { return resType == UpdateDef::HDResType::Zip; }
	bool hasSpine = false;
};

// The large pictures, films and sounds that come on demand: which there are, which are here, and whether they are whole.
//
// The list came with the game, or with its latest update. Files lie below "hdPackage", or below "updatePackage/res" when
// an update brought them. The root flow starts it on the way to the login, when the client was built without them.
class GameHDRes : public vandoContext {
public:
	STEPS(GameHDRes, s1, event)

	virtual Tab tabInitHDRes(bool isWhite); // sends "MESSAGE_HD_RES_INIT_OVER" however it ends
	virtual Tab tabVerifyAllFiles();        // every file against the list, when that has changed; 32 a frame
	virtual Tab tabStartAutoHDRes();

	// --- what nobody has asked for comes in the background, on a connection that costs nothing
	void pauseAutoDown() { isAutoDownPause = true; }
	void resumeAutoDown();    // unless a developer or the build forbids it
	void checkWifiAutoDown(); // either of them, as the network is now; called whenever it has changed
	bool isAutoDownPause = false;

	bool initSuccess = false;
	const std::string &getVersion() const { return list_.version; } // "0": there is no list

	const HDModule *getModuleInfo(const std::string &resModule) const;
	bool isFileExist(const std::string &path) const;             // here, whole or not
	bool isModuleDownloaded(const std::string &resModule) const; // also what the list doesn't know
	bool isModuleFileDownloaded(const std::string &resModule) const;
	bool verifyModuleFiles(const std::string &resModule) const;
	void removeMoudleFile(const std::string &resModule) const;

	enum VarifyFileCode { FILE_NOT_EXIST = 1, FILE_MD5_ERROR, FILE_OK };
	static VarifyFileCode varifyFile(const std::string &filePath, const std::string &filemd5 = {},
									 bool isRemoveWhenMd5Error = false);

	const std::vector<std::string> &getRecordLog() const { return recordLog_; } // of files that an update's list has made useless
	void dumpInfo() const;

private:
	struct List {
		std::string version = "0", md5, path;
		Value content;
		std::map<std::string, HDModule, std::less<>> modules;
		std::map<std::string, HDFile, std::less<>> files, archives; // by their paths
		explicit operator bool() const { return version != "0"; }
		const HDFile *find(const std::string &file) const;
	};
	void s1();
	void start(Context &c);
	static List read(const std::string &path);
	static void add(List &list, HDModule module);
	void verifyHDResVersion();
	void delUpdatePackageRes(const List &last);
	void removeStale(const List &last) const;
	bool isUpToDate(const List &last, const std::string &path) const;
	void removeFile(const std::string &path) const; // with a sheet's picture
	Flow<> verifyAllFiles(Context &c);
	bool testFile(const std::string &path) const;

	std::string updatePath, wPackagePath, hdJsonUrl, lastJsonUrl; // folders; the update's list, the one that the files belong to
	List list_;
	bool isInit = false;
	std::vector<std::string> recordLog_;
};

extern GameHDRes *gGameHDRes;

} // namespace game
