#pragma once

#include "app/game/gameFlow/SystemBoxes.h"
#include "app/game/gameFlow/update/GameUpdate.h"

namespace game {

// Stands before every login: asks whether there is a newer client, helps the player to it, and makes the files ready.
//
// A new version out of the store may be forced, and then nobody passes. A small update is fetched here, after a question
// when it is large and the network dear; the whole client then starts anew.
class UpdateGate : public Owner {
public:
	explicit UpdateGate(SystemBoxes &boxes) : boxes_(boxes) {}
	~UpdateGate() { endLife(); }

	Tab tabUpdate() { return flow(this, &UpdateGate::update); }
	TabOf<VersionAnswer> tabOnlyCheckVersion() { return flow(this, &UpdateGate::checkQuietly); } // no boxes; at most two requests
	bool onUpdating = false; // a download runs: no second gate, and no login

	// "25M": rounded down, in the largest unit that leaves at least 1.
	struct DataSize {
		explicit DataSize(int64_t bytes);
		std::string text() const { return std::to_string(number) + unit; }
		int64_t number;
		char unit;
	};

private:
	enum class Fetched { passOn, checkAgain, unusable };
	Flow<> update(Context &c);
	Flow<VersionAnswer> checkVersion(Context &c);
	Flow<VersionAnswer> checkQuietly(Context &c);
	Flow<Fetched> fetch(Context &c, Value downInfo);
	Flow<Value> download(Context &c, Value downInfo);
	Flow<> repair(Context &c);
	Flow<> tellOfDamage(Context &c);
	Flow<> makeFilesReady(Context &c);
	Flow<bool> ask(Context &c, SystemBox box);
	Flow<> exit(Context &c, SystemBox box);
	bool onProgress(Context &c, const Value &message);

	SystemBoxes &boxes_;
	Value unzipError_;                     // the last of the running unpacking
	std::vector<std::string> patchErrors_; // differences that could not be applied
};

} // namespace game
