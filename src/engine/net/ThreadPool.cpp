/*
 * Runs queued work on its threads, first come first served; the destructor lets them empty the
 * queue before it joins them.
 */
#include "engine/net/ThreadPool.h"

namespace engine {

ThreadPool::~ThreadPool()
{
	{
		std::lock_guard lock(mutex_);
		isEnding_ = true;
	}
	changed_.notify_all();
	for (auto &thread : threads_)
		thread.join();
}

void ThreadPool::add(int threads)
{
	for (int i = 0; i < threads; i++)
		threads_.emplace_back([this] { takeWork(); });
}

void ThreadPool::run(std::function<void()> work)
{
	{
		std::lock_guard lock(mutex_);
		work_.push_back(std::move(work));
	}
	changed_.notify_one();
}

void ThreadPool::takeWork()
{
	std::unique_lock lock(mutex_);
	while (true) {
		changed_.wait(lock, [this] { return isEnding_ || !work_.empty(); });
		if (work_.empty())
			return;
		auto work = std::move(work_.front());
		work_.pop_front();
		lock.unlock();
		work();
		// Destroys what the work had captured while the lock is free, and not only when the next
		// work arrives.
		work = nullptr;
		lock.lock();
	}
}

} // namespace engine
