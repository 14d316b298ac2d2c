/*
 * Hands archives to the host one by one and tells those who wait how each ended. request() puts a
 * new module in front of unzipPrepareJobList, runNext() takes from the back once nothing is being
 * unpacked, and finished() files the result and calls runNext() again.
 */
#include "app/game/gameFlow/update/HDUnzips.h"

#include <algorithm>
#include <tuple>

namespace game {

using namespace UpdateDef;

bool HDUnzips::setPriority(HDModule &module, int hdResPriority)
{
	// Unlike the downloads' priority, this has no part for the order of asking. runNext() goes by
	// the place in the list alone.
	double priority = module.priority + hdResPriority * 10000;
	return std::exchange(module.zipPriority, priority) != priority;
}

void HDUnzips::sort(HDModules &jobs)
{
	auto key = [](const HDModule *job) {
		return std::tuple(-job->downStatus, job->downPriority, job->priority, std::string_view(job->module), -job->failedTime,
						  -job->tryTime);
	};
	std::stable_sort(jobs.begin(), jobs.end(), [&](auto *one, auto *other) { return key(one) < key(other); });
}

void HDUnzips::request(HDModule &module, const HDEventPair &pair)
{
	module.unzipEventMap[pair.eventID] = pair;
	switch (module.unzipStatus) {
	case HDUnzipStatus::Normal:
		module.unzipReqTime = host_.clock();
		module.unzipStatus = HDUnzipStatus::UnzipPrepared;
		setPriority(module, module.hdResPriority);
		unzipPrepareJobList.insert(unzipPrepareJobList.begin(), &module);
		runNext();
		break;
	case HDUnzipStatus::UnzipPrepared: setPriority(module, module.hdResPriority); break;
	// Tells the whole map, so those who were told before and are still in it hear it again.
	case HDUnzipStatus::UnzipSuccess: tellAll(module.unzipEventMap, HDUnzipEvent::UnzipSuccess); break;
	case HDUnzipStatus::UnzipFailed: tellAll(module.unzipEventMap, HDUnzipEvent::UnzipError); break;
	default: break; // it is told with the others
	}
	host_.changed();
}

void HDUnzips::runNext()
{
	if (!unzipWorkingJobList.empty() || unzipPrepareJobList.empty())
		return;
	HDModule &next = *unzipPrepareJobList.back();
	unzipPrepareJobList.pop_back();
	// Listed as working before anyone is told, so that a request() from a callback can't start a
	// second archive.
	unzipWorkingJobList.push_back(&next);
	next.unzipStatus = HDUnzipStatus::Unzipping;
	next.unzipStartTime = host_.clock();
	tellAll(next.unzipEventMap, HDUnzipEvent::UnzipStart);
	host_.start(next);
}

void HDUnzips::finished(HDModule &module, bool isSuccess)
{
	// Leaves the list before the callbacks run: a request() from one of them may then start the
	// next archive, and the runNext() below finds it and does nothing.
	std::erase(unzipWorkingJobList, &module);
	module.unzipStatus = isSuccess ? HDUnzipStatus::UnzipSuccess : HDUnzipStatus::UnzipFailed;
	if (isSuccess)
		module.unzipFinishTime = host_.clock();
	(isSuccess ? unzipFinishedJobList : unzipFailedJobList).push_back(&module);
	tellAll(module.unzipEventMap, isSuccess ? HDUnzipEvent::UnzipSuccess : HDUnzipEvent::UnzipError);
	runNext();
}

} // namespace game
