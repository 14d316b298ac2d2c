#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// Threads that take work from one queue, oldest first. Its end waits for all of it.
class ThreadPool {
public:
	explicit ThreadPool(int threads) { add(threads); }
	~ThreadPool();
	ThreadPool(const ThreadPool &) = delete;
	ThreadPool &operator=(const ThreadPool &) = delete;

	void add(int threads);
	int size() const { return static_cast<int>(threads_.size()); }
	void run(std::function<void()> work);

private:
	void takeWork();

	std::vector<std::thread> threads_;
	std::mutex mutex_;
	std::condition_variable changed_;
	std::deque<std::function<void()>> work_;
	bool isEnding_ = false;
};

} // namespace engine
