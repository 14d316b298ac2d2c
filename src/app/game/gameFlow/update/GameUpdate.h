#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/UpdateDef.h"

namespace game {

// What the version service says about the running client.
struct VersionAnswer {
	int versionUpdateType = UpdateDef::VersionUpdateType::NOT_UPDATE;
	std::string content = {}; // tells of a new version in the store, in place of the client's own words
	Value downInfo = {};      // of a small update: {downUrl, downSize, downMd5, backDownUrl, downVersion}
};

// Knows which version the client runs, asks whether there is a newer one, and fetches it.
//
// It is asked by the root flow's gate, which also talks with the player. Tests put their own in its place.
class GameUpdate : public vandoContext {
public:
	STEPS(GameUpdate, event)

	virtual std::string getVersion();
	virtual void makeSureVersion() {} // the installed client's version is the least that a former update may say
	virtual bool getIsWhite() const { return false; } // this device may play on the developers' servers
	virtual TabOf<VersionAnswer> tabCheckUpdate();
	// Downloads and unpacks. It tells upward how that goes ("DOWNLOAD_EVENT", "UNZIP_EVENT" {jobEventName, response},
	// "DOWNLOAD_OVER") and puts out {name = "DOWNLOAD_OVER" or "UNZIP_OVER", response}, or nothing.
	virtual TabOf<Value> tabHotUpdate(Value downInfo);
	virtual void validateUpdateHistory() {} // what an interrupted unpacking has left goes
};

extern GameUpdate *gGameUpdate;

} // namespace game
