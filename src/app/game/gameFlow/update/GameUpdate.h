#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/UpdateDef.h"

namespace game {

// What the version service says about the running client.
struct VersionAnswer {
	int versionUpdateType = UpdateDef::VersionUpdateType::NOT_UPDATE;
	std::string content = {}; // tells of a new version in the store, in place of the client's own words
	Value downInfo = {};      // of a small update: {downUrl, downSize, downMd5, backDownUrl, downVersion}
	Value requestData = {};   // with it: all that the service has said
};

// Knows which version the client runs, asks whether there is a newer one, and fetches it.
//
// It is asked by the root flow's gate, which also talks with the player. A desktop's client is never updated, unless
// res/settings/server.json says so. hotUpdate.cpp has the fetching. Tests put their own in its place.
class GameUpdate : public vandoContext {
public:
	STEPS(GameUpdate, s1, event)

	std::string GAME_VERSION; // that runs now
	virtual std::string getVersion();
	bool writeVersion(const std::string &version);              // that the next start will find
	std::string getBaseVersion();                               // that was installed
	static bool compareVersion(const Value &a, const Value &b); // a is newer, or of another form
	// The installed client's version is the least that a former update may say; files of an older one go.
	virtual void makeSureVersion();
	virtual bool getIsWhite() const { return isWhite; } // this device may play on the developers' servers

	virtual TabOf<VersionAnswer> tabCheckUpdate();
	// Downloads and unpacks. It tells upward how that goes ("DOWNLOAD_EVENT", "UNZIP_EVENT" {jobEventName, response},
	// "DOWNLOAD_OVER") and puts out {name = "DOWNLOAD_OVER" or "UNZIP_OVER", response}, or nothing.
	virtual TabOf<Value> tabHotUpdate(Value downInfo);
	virtual void validateUpdateHistory(); // what an interrupted unpacking has left goes
	void dumpInfo() const;

private:
	void s1();
	Flow<VersionAnswer> checkUpdate(Context &c);
	VersionAnswer ownAnswer();
	VersionAnswer answerOf(const Value &answer);
	void takeClientIp(const Value &answer);
	std::vector<std::string> addresses();
	Flow<Value> hotUpdate(Context &c, Value downInfo);
	Flow<Value> download(Context &c, Value downInfo);
	Flow<Value> runJob(Context &c, std::string jobName, std::string told, Value args);
	void writeHistory(const Value &downInfo) const;

	std::string updatePath, updatingPath, manifestUrl;
	std::optional<std::string> baseVersion;
	std::vector<std::string> updateAddr; // of the last check
	bool isWhite = false;
	bool onUpdating = false; // a download-and-unpack runs
};

extern GameUpdate *gGameUpdate;

void PexWillReload(); // before the client is ended and built again

} // namespace game
