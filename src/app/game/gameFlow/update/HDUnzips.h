#pragma once

#include "app/game/gameFlow/update/HDModule.h"

namespace game {

// The archives that wait to be unpacked: one at a time, the oldest first. Decides alone, as HDDownloads does.
class HDUnzips {
public:
	struct Host {
		std::function<void(HDModule &)> start = [](auto &) {}; // finished() follows, in a later frame
		std::function<void()> changed = [] {};
		std::function<double()> clock = [] { return 0.0; };
	};
	explicit HDUnzips(Host host) : host_(std::move(host)) {}

	void request(HDModule &module,
				 const HDEventPair &pair); // answered at once when it has been unpacked in this run, or couldn't
	void finished(HDModule &module, bool isSuccess);
	static bool setPriority(HDModule &module, int hdResPriority);
	static void sort(HDModules &jobs);

	HDModules unzipPrepareJobList, unzipWorkingJobList, unzipFinishedJobList, unzipFailedJobList; // the first: newest in front

private:
	void runNext();
	Host host_;
};

} // namespace game
