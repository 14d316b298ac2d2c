#pragma once

#include "app/common/tabMachine/Flow.h"

#include <deque>
#include <optional>

namespace game {

// Writes whole files beside the game: one at a time, in the order in which they were asked for.
//
// The root flow starts it on the way to the login; what is asked for earlier waits until then. When nothing is left to
// write, "MESSAGE_GAME_FILE_WRITE_THREAD_IDLE" goes out.
class GameFileMgr : public vandoContext {
public:
	STEPS(GameFileMgr, s1, event)
	struct File {
		std::string fileWritePath, fileContent;
	};

	virtual Tab tabInitFileMgr();             // once; later runs end at once
	TabOf<bool> tabWriteFileAsync(File file); // true when it is on disk. Stopping it leaves the file to be written
	void reqWriteFileAsync(const Owner &owner, File file, std::function<void(bool isSuccess)> done = {});
	TabOf<bool> tabWaitForWriteJobsEnd(std::optional<double> waitTimeOut = {}); // seconds; false: they were not enough

private:
	struct Item {
		File file;
		Owner::Life owner;
		std::function<void(bool)> done;
	};
	void s1();
	bool event(const Value &message);
	void goOn();
	Flow<> tabWriteLoop(Context &c);

	std::deque<Item> writePrepareJobList; // the oldest first
	bool isInit = false, isWriting = false;
};

extern GameFileMgr *gGameFileMgr;

} // namespace game
