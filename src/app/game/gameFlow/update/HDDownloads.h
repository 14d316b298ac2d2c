#pragma once

#include "app/game/gameFlow/update/HDModule.h"

namespace game {

// Which file is fetched next: four queues share a few slots, and what fails is tried again.
//
// Decides alone, without a network or a clock of its own. Who owns it starts what it names, tells how that ended, and calls
// check() a frame after each wake(). A module waits in downPrepareJobList, holds a slot in downLoadingJobList, and ends in one of
// the other lists.
class HDDownloads {
public:
	struct Host {
		std::function<bool(const HDModule &)> isHere = [](auto &) { return false; }; // the file that is fetched for it
		std::function<void(HDModule &)> start = [](auto &) {};                       // finished() follows, in a later frame
		std::function<void()> wake = [] {}, changed = [] {};
		std::function<double()> clock = [] { return 0.0; };
	};
	explicit HDDownloads(Host host) : host_(std::move(host)) {}

	void request(HDModule &module, int hdResPriority, const HDEventPair &pair);
	static bool setPriority(HDModule &module, int hdResPriority); // whether that changes anything
	void add(HDModule &module);                                   // for the background; sort() follows
	void check();
	void finished(HDModule &module, bool isSuccess, int downErrorCode);
	// A failed one may be asked for again. One whose file was a foreign one only when a player insists.
	void reset(const HDModule &module, bool isInsisted = false);

	void setIsPaused(bool isPaused) { isPaused_ = isPaused; } // what runs goes on
	bool isPaused() const { return isPaused_; }
	void setIsAutoPaused(bool isPaused) { isAutoPaused_ = isPaused; }
	bool isAutoPaused() const { return isAutoPaused_; }
	// No room on the disk: all that waits has failed, and what is asked for fails at once until there is some again.
	void setIsFull(bool isFull);
	bool isFull() const { return isFull_; }

	static void sort(HDModules &jobs); // the last one comes first
	void sortAutoList();
	bool hasSpineInDownLoadingList() const;         // a figure comes
	bool hasSpineInPrepareList(size_t count) const; // one is among the next so many

	HDModules downPrepareJobList, autoDownJobList, downLoadingJobList, downLoadedJobList, alreadyDownLoadedJobList,
		downFailedList;

	static constexpr int FAIL_RETRY_MAX_TIMES = 3, mostFailures = 9, slots = 5;

private:
	void runCycle();
	void takeFromAutoList();
	void turnToSpine();
	void giveSlots(int queueType, int most);
	void giveUp(HDModule &module);
	void prepare(HDModule &module);

	Host host_;
	int reqIndex_ = 1; // 0: a module that nobody has asked for
	bool isPaused_ = false, isAutoPaused_ = false, isFull_ = false;
};

} // namespace game
