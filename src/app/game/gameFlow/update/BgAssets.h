#pragma once

#include "engine/base/Owner.h"
#include "engine/base/Value.h"

#include <functional>
#include <map>

namespace game {

// An older way by which pictures and sounds came: in the background, one after another, on a connection that costs nothing. The
// game begins it nowhere, developers can; until then it has nothing. What is fetched now comes by GameHDRes.
//
// Its list is {"assets": [{key, name, isSingle, md5, size}]}. Single pictures lie in "singleTextures", all others beside them.
class BgAssetsManager : public Owner {
public:
	static constexpr const char *storage = "hd_res/"; // in the writable folder
	~BgAssetsManager() { endLife(); }

	void initData(const std::string &address, const std::string &storageFolder, const std::string &listName,
				  const std::string &deleteListPath, int attempts); // so often a file is asked for
	using Listener = std::function<void(const std::string &state, const std::string &fileName)>;
	void setListener(Listener listener) { listener_ = std::move(listener); }
	bool isFileExistByFileName(const std::string &name, bool isSingle) const;
	bool isFileExistByKey(const std::string &key) const;
	void otherDownloadStep(); // fetches the next one that is missing, unless one comes already
	void clean();             // all that has come goes

private:
	struct Asset {
		std::string path, md5;
		int64_t size = 0;
		int attempts = 0; // that are left
	};
	void tell(const char *state, const Asset &asset) const;

	std::string address_, folder_;
	std::map<std::string, Asset> assets_; // by key
	bool isBusy_ = false;
	Listener listener_;
};

// What older code knows of it: see GameHDRes::bgAssets.
struct VellDHDResManager {
	bool isInit = false, isWiFi = false; // as it was when it began
	BgAssetsManager manager;
};
void ZadaDInitHDResManager();
std::pair<std::string, bool> ZadaDIsFileExistByFileName(const std::string &fileName, bool isSingle);
bool ZadaDIsFileExistByKey(const std::string &key);
void VellHDResDownloadByWIFIManager(); // the next step
void ZadaDCleanHDResManager();
bool ZadaDHasActivieyBg(const std::string &imgName); // a single picture, by its name without an ending
bool ZadaDHasBg(const std::string &imgName);

} // namespace game
