/*
 * Moves modules between the lists and tells the host which download to start. request() puts a
 * module into downPrepareJobList, check() leads to runCycle(), which hands out slots and starts
 * what isn't running, and finished() files the result and calls check() again. The lists are
 * sorted so that the next one is at the back, which is why the code walks them in reverse. A
 * failed module with tries left keeps its slot in downLoadingJobList, and the next cycle starts it
 * again. The lists hold plain pointers, so the modules have to outlive them.
 */
#include "app/game/gameFlow/update/HDDownloads.h"

#include <algorithm>
#include <tuple>

namespace game {

using namespace UpdateDef;

void tellAll(HDEvents &events, const std::string &eventName, const Value &response)
{
	// Walks a copy, because a callback may change the map. Who has left meanwhile is skipped, and
	// who joins meanwhile isn't told in this round.
	for (auto &[id, pair] : HDEvents(events))
		if (events.contains(id) && pair.cb)
			pair.cb(eventName, response);
}

namespace {

// A module that isn't in the list is no error; giveUp() relies on that.
void take(HDModules &from, const HDModule &module)
{
	auto found = std::find(from.begin(), from.end(), &module);
	if (found != from.end())
		from.erase(found);
}

// A connection that breaks off has not failed as long as each try brings a good piece more.
bool isFurther(HDModule &module)
{
	constexpr int64_t goodPiece = 64 * 1024;
	// Each failure moves the mark, whatever its cause. With 100000 bytes kept, a break at 170000
	// is further, since 165536 was enough; the next try is measured from 170000.
	int64_t kept = std::exchange(module.downKept, module.downProgress);
	return module.downErrorCode == DownLoaderErrorType::NETWORK && module.downProgress >= kept + goodPiece;
}

bool isHopeless(const HDModule &module)
{
	return module.tryTime >= HDDownloads::FAIL_RETRY_MAX_TIMES || module.downErrorCode == DownLoaderErrorType::FILE_MD5_ERROR ||
		   module.downErrorCode == DownLoaderErrorType::INSUFFICIENT_MEMORY;
}

} // namespace

void HDDownloads::sort(HDModules &jobs)
{
	auto key = [](const HDModule *job) {
		// The greatest key comes first in turn, so what should count against a module is negated:
		// of two otherwise equal ones, that with fewer failures goes first.
		return std::tuple(job->queueType, -job->downStatus, job->downPriority, job->priority, job->isSpine(),
						  std::string_view(job->module), -job->failedTime, -job->tryTime);
	};
	std::stable_sort(jobs.begin(), jobs.end(), [&](auto *one, auto *other) { return key(one) < key(other); });
}

void HDDownloads::sortAutoList()
{
	// Leaves out the queue and the figure test that sort() uses; the rest of the order is the
	// same.
	auto key = [](const HDModule *job) {
		return std::tuple(-job->downStatus, job->downPriority, job->priority, std::string_view(job->module), -job->failedTime,
						  -job->tryTime);
	};
	std::stable_sort(autoDownJobList.begin(), autoDownJobList.end(),
					 [&](auto *one, auto *other) { return key(one) < key(other); });
}

// --- who asks

bool HDDownloads::setPriority(HDModule &module, int hdResPriority)
{
	constexpr double step = 10000, most = 10000;
	// With priority 5, hdResPriority 2 and reqIndex 3 this is 5 + 20000 + 9997 = 30002; the next
	// one to ask, otherwise equal, gets 30001. One step of hdResPriority outweighs ten thousand
	// places in the order of asking.
	double priority = module.priority + hdResPriority * step + (most - module.reqIndex); // who asked first comes first
	return std::exchange(module.downPriority, priority) != priority;
}

void HDDownloads::add(HDModule &module)
{
	module.queueType = HDQueueType::Auto;
	autoDownJobList.push_back(&module);
}

void HDDownloads::request(HDModule &module, int hdResPriority, const HDEventPair &pair)
{
	// Asking again with the same eventID replaces the former callback.
	module.eventMap[pair.eventID] = pair;
	if (host_.isHere(module)) {
		tellAll(module.eventMap, DownEvent::Success);
		return;
	}
	if (isFull_) {
		tellAll(module.eventMap, DownEvent::Failed);
		return;
	}
	if (module.downStatus == DownStatus::Downloaded) // its file has gone since
		module.downStatus = DownStatus::Normal;
	// Given once, so that asking again doesn't cost a module its place.
	if (module.reqIndex == 0)
		module.reqIndex = reqIndex_++;
	bool isNew = module.downStatus == DownStatus::Normal;
	if (isNew) {
		// Otherwise the background queue would hand out the same module a second time.
		take(autoDownJobList, module);
		downPrepareJobList.push_back(&module);
		module.downStatus = DownStatus::DownloadPrepared;
		module.downReqTime = host_.clock();
	}
	if (module.downStatus == DownStatus::DownloadPrepared) {
		bool isOther = setPriority(module, hdResPriority);
		// A module from the background rises to a queue of those that are asked for, even when its
		// priority stays the same.
		if (module.queueType <= HDQueueType::Auto) {
			module.queueType = module.hasSpine ? HDQueueType::Spine : HDQueueType::Trigger;
			isOther = true;
		}
		if (isNew || isOther) {
			sort(downPrepareJobList);
			host_.wake();
		}
	} else if (module.downStatus == DownStatus::DownloadFailed && isHopeless(module)) {
		// One with tries left isn't told: it still holds its slot and its callers hear how the
		// next try ends. A hopeless one needs reset() to count as new again.
		tellAll(module.eventMap, DownEvent::Failed);
	}
	host_.changed();
}

void HDDownloads::reset(const HDModule &module, bool isInsisted)
{
	// Walks a copy, since take() shortens the list itself.
	for (HDModule *failed : HDModules(downFailedList))
		if (failed == &module && (isInsisted || failed->downErrorCode != DownLoaderErrorType::FILE_MD5_ERROR)) {
			take(downFailedList, module);
			failed->downStatus = DownStatus::Normal;
			// failedTime stays, so the limit of mostFailures goes on counting through resets.
			failed->tryTime = failed->downErrorCode = 0;
		}
}

// --- who comes next

void HDDownloads::check()
{
	// Failures get another round only when nothing else waits and there is room. tryTime isn't
	// cleared for it, so a module given up after three tries gets a single try in each round,
	// until failedTime reaches 9.
	if (downPrepareJobList.empty() && autoDownJobList.empty() && !isFull_) {
		HDModules failed = std::exchange(downFailedList, {});
		for (auto job = failed.rbegin(); job != failed.rend(); ++job)
			if ((*job)->failedTime < mostFailures)
				prepare(**job);
		std::copy_if(failed.begin(), failed.end(), std::back_inserter(downFailedList),
					 [](auto *job) { return job->failedTime >= mostFailures; });
		sort(downPrepareJobList);
	}
	// These hold a slot but don't run, so a cycle is needed even when both queues are empty.
	bool waitsForRetry = std::any_of(downLoadingJobList.begin(), downLoadingJobList.end(),
									 [](auto *job) { return job->downStatus == DownStatus::DownloadFailed; });
	if (!downPrepareJobList.empty() || !autoDownJobList.empty() || waitsForRetry)
		runCycle();
}

void HDDownloads::prepare(HDModule &module)
{
	module.downStatus = DownStatus::DownloadPrepared;
	downPrepareJobList.push_back(&module);
}

void HDDownloads::runCycle()
{
	if (isPaused_ || isFull_)
		return;
	if (!isAutoPaused_)
		takeFromAutoList();
	turnToSpine();
	// Called in order of rank, so that a battle's files have the first pick of the free slots.
	giveSlots(HDQueueType::Battle, 5);
	giveSlots(HDQueueType::Spine, 1);
	giveSlots(HDQueueType::Trigger, 1);
	if (!isAutoPaused_)
		giveSlots(HDQueueType::Auto, 1);
	sort(downLoadingJobList);
	// A copy, because the callbacks and the host may change the list during the walk.
	HDModules loading = downLoadingJobList;
	for (auto job = loading.rbegin(); job != loading.rend(); ++job) {
		if ((*job)->downStatus == DownStatus::Downloading)
			continue;
		(*job)->downStatus = DownStatus::Downloading;
		// The status is set before anyone is told, so a request() made from a callback finds the
		// module running and doesn't queue it again.
		tellAll((*job)->eventMap, DownEvent::Started);
		host_.start(**job);
	}
	host_.changed();
}

void HDDownloads::takeFromAutoList()
{
	// Only one background module waits among the prepared ones at a time; the rest stay in their
	// own list.
	bool isThere = std::any_of(downPrepareJobList.begin(), downPrepareJobList.end(),
							   [](auto *job) { return job->queueType == HDQueueType::Auto; });
	if (isThere || autoDownJobList.empty())
		return;
	prepare(*autoDownJobList.back());
	autoDownJobList.pop_back();
	sort(downPrepareJobList);
}

// Figures have a slot of their own.
void HDDownloads::turnToSpine()
{
	auto running = std::count_if(downLoadingJobList.begin(), downLoadingJobList.end(),
								 [](auto *job) { return job->queueType == HDQueueType::Spine; });
	if (running > 1)
		return;
	for (auto job = downPrepareJobList.rbegin(); job != downPrepareJobList.rend(); ++job)
		if ((*job)->queueType == HDQueueType::Trigger && (*job)->hasSpine) {
			(*job)->queueType = HDQueueType::Spine;
			// One module is turned in each cycle, the one nearest to its turn.
			return;
		}
}

void HDDownloads::giveSlots(int queueType, int most)
{
	int running = 0, ofQueue = 0; // those that have just got a slot don't count yet
	for (auto *job : downLoadingJobList)
		if (job->downStatus == DownStatus::Downloading) {
			running++;
			ofQueue += job->queueType == queueType;
		}
	// For a queue that may have 5 slots, with 2 downloads running and 1 of them its own, this is
	// min(5 - 1, 5 - 2) = 3. A result of zero or less gives nothing.
	for (int left = std::min(most - ofQueue, slots - running); left > 0; left--) {
		auto job = std::find_if(downPrepareJobList.rbegin(), downPrepareJobList.rend(),
								[&](auto *waiting) { return waiting->queueType == queueType; });
		if (job == downPrepareJobList.rend())
			return;
		downLoadingJobList.push_back(*job);
		// A reverse iterator's base lies one place further on, so stepping on first gives the
		// place of the job itself. The push has to come before, since erasing invalidates the
		// iterator.
		downPrepareJobList.erase(std::next(job).base());
	}
}

// --- how it ended

void HDDownloads::finished(HDModule &module, bool isSuccess, int downErrorCode)
{
	if (isSuccess) {
		take(downLoadingJobList, module);
		module.downStatus = DownStatus::Downloaded;
		downLoadedJobList.push_back(&module);
		tellAll(module.eventMap, DownEvent::Success);
	} else {
		module.downErrorCode = downErrorCode;
		// A try that got further costs nothing, so a big file on a poor line isn't given up after
		// three breaks.
		if (!isFurther(module)) {
			module.tryTime++;
			module.failedTime++;
		}
		// Has to precede setIsFull(), which gives up those slot holders that aren't marked as
		// Downloading, this one among them.
		module.downStatus = DownStatus::DownloadFailed;
		if (downErrorCode == DownLoaderErrorType::INSUFFICIENT_MEMORY && !isFull_)
			setIsFull(true); // this one ends with all others that don't run
		else if (isFull_ || isHopeless(module))
			giveUp(module);
	}
	check();
	host_.changed();
}

void HDDownloads::giveUp(HDModule &module)
{
	// It may wait or hold a slot, so both lists are cleared of it before it joins the failed ones.
	take(downLoadingJobList, module);
	take(downPrepareJobList, module);
	module.downStatus = DownStatus::DownloadFailed;
	downFailedList.push_back(&module);
	tellAll(module.eventMap, DownEvent::Failed);
}

void HDDownloads::setIsFull(bool isFull)
{
	if (std::exchange(isFull_, isFull) == isFull)
		return;
	if (!isFull) {
		// The check() that follows can bring the failed modules back.
		host_.wake();
		return;
	}
	// A copy of both lists, since giveUp() takes from them. Running downloads go on, and
	// finished() gives them up if they fail while the disk is full.
	HDModules waiting = downPrepareJobList;
	std::copy_if(downLoadingJobList.begin(), downLoadingJobList.end(), std::back_inserter(waiting),
				 [](auto *job) { return job->downStatus != DownStatus::Downloading; });
	for (auto *job : waiting) {
		job->downErrorCode = DownLoaderErrorType::INSUFFICIENT_MEMORY;
		giveUp(*job);
	}
}

bool HDDownloads::hasSpineInDownLoadingList() const
{
	return std::any_of(downLoadingJobList.begin(), downLoadingJobList.end(),
					   [](auto *job) { return job->isSpine() && job->downStatus == DownStatus::Downloading; });
}

bool HDDownloads::hasSpineInPrepareList(size_t count) const
{
	// The next ones are at the back, and the count is cut to the size so that the range stays
	// inside the list.
	auto end = downPrepareJobList.rbegin() + long(std::min(count, downPrepareJobList.size()));
	return std::any_of(downPrepareJobList.rbegin(), end, [](auto *job) { return job->isSpine(); });
}

} // namespace game
