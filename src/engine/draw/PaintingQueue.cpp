/*
 * Runs painting jobs on a thread pool and hands each result to its callback on the owner's thread.
 * A named order is filed under its name and a rising number, then given to the pool; whoever first
 * flips isBegun, a pool thread or finish(), does the painting. What the pool has painted goes
 * through ready_ under the mutex until take() or finish() delivers it. Orders from orderBehind()
 * start one at a time, when nothing else is open.
 */
#include "engine/draw/PaintingQueue.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/net/ThreadPool.h"

#include <atomic>

namespace engine {

struct PaintingQueue::Work {
	std::string name;
	uint64_t number = 0; // none: nobody waits for it
	Painting painting;
	std::atomic<bool> isBegun{false};
	bool isReady = false;
	std::optional<Art> art;
};

// A picture that can't be painted, such as one of absurd size, is none; the program goes on.
static std::optional<Art> paint(const PaintingQueue::Painting &painting)
{
	try {
		return painting();
	} catch (const std::exception &problem) {
		reportTrouble(std::string("a picture can't be painted: ") + problem.what());
		return {};
	}
}

PaintingQueue::PaintingQueue() = default;

PaintingQueue::~PaintingQueue()
{
	for (auto &[name, order] : open_) // nobody will look at what hasn't been begun
		order.work->isBegun = true;
	threads_.reset();
}

void PaintingQueue::prepare()
{
	// One less than the cores, from 1 to 4: 8 cores give 4 threads, 2 give 1, and an unknown count
	// of 0 gives 1 as well.
	if (!threads_)
		threads_ = std::make_unique<ThreadPool>(std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4));
}

void PaintingQueue::order(const std::string &name, Painting painting, Taken taken)
{
	auto work = std::make_shared<Work>();
	work->name = name;
	work->number = ++last_;
	work->painting = std::move(painting);
	open_[name] = {work, std::move(taken)};
	numbers_[work->number] = name;
	begin(work);
}

void PaintingQueue::orderBehind(Painting painting, Taken taken)
{
	behind_.emplace_back(std::move(painting), std::move(taken));
	beginBehind();
}

void PaintingQueue::beginBehind()
{
	if (!open_.empty() || behind_.empty())
		return;
	auto [painting, taken] = std::move(behind_.front());
	behind_.pop_front();
	auto work = std::make_shared<Work>();
	work->painting = std::move(painting);
	// The name stays empty and the number 0, so this order lies under the empty name and numbers_
	// doesn't know it.
	open_[work->name] = {work, std::move(taken)};
	begin(work);
}

void PaintingQueue::begin(const std::shared_ptr<Work> &work)
{
	prepare();
	threads_->run([this, work] {
		if (work->isBegun.exchange(true))
			return;
		std::optional<Art> art = paint(work->painting);
		std::lock_guard lock(mutex_);
		work->art = std::move(art);
		work->isReady = true;
		ready_.push_back(work);
		changed_.notify_all();
	});
}

void PaintingQueue::take(const std::shared_ptr<Work> &work)
{
	Taken taken = std::move(open_.extract(work->name).mapped().taken); // which may order the same again
	numbers_.erase(work->number);
	taken(work->art);
	work->art.reset();
	beginBehind();
}

void PaintingQueue::take(Clock::time_point until, bool waits)
{
	while (!open_.empty()) {
		std::unique_lock lock(mutex_);
		if (waits && !numbers_.empty())
			changed_.wait_until(lock, until, [this] { return !ready_.empty(); });
		if (ready_.empty())
			return;
		auto work = std::move(ready_.front());
		ready_.pop_front();
		// Unlocked before the callback runs, which may come back into the queue and lock again.
		lock.unlock();
		take(work);
		// Asked only after a delivery, so a time already past still lets one picture through.
		if (Clock::now() >= until)
			return;
	}
}

void PaintingQueue::finish(const std::string &name)
{
	auto open = open_.find(name);
	if (open == open_.end())
		return;
	auto work = open->second.work;
	// Winning the flag means painting here; the pool's job then finds it set and returns.
	if (!work->isBegun.exchange(true)) {
		work->art = paint(work->painting);
	} else {
		std::unique_lock lock(mutex_);
		changed_.wait(lock, [&] { return work->isReady; });
		// Taken out of the list, or the other take() would deliver it a second time.
		std::erase(ready_, work);
	}
	take(work);
}

void PaintingQueue::finishAll()
{
	while (!numbers_.empty())
		finish(numbers_.rbegin()->second); // the latest first: the threads are at the others
	while (!open_.empty())
		finish(open_.begin()->first);
}

} // namespace engine
