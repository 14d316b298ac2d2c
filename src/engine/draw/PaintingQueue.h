#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

namespace engine {

struct Art;
class ThreadPool;

// Pictures that other threads paint while the game goes on. Who can't wait for his turn has his own painted at once.
//
// All but the painting itself happens on the thread that has made the queue.
class PaintingQueue {
public:
	using Clock = std::chrono::steady_clock;
	using Painting = std::function<std::optional<Art>()>;    // done on any thread
	using Taken = std::function<void(std::optional<Art> &)>; // what is done with it then

	PaintingQueue();
	~PaintingQueue(); // what is being painted is waited for

	void prepare(); // the threads, which take a while to begin
	void order(const std::string &name, Painting painting, Taken taken);
	void orderBehind(Painting painting, Taken taken); // when nothing else is to be painted; nobody waits for it
	bool has(const std::string &name) const { return open_.contains(name); }
	void take(Clock::time_point until, bool waits); // those that are ready by then, or now
	void finish(const std::string &name);           // now, whatever state it is in
	void finishAll();

	// Whether all that had been ordered when that number was given has been taken.
	uint64_t lastNumber() const { return last_; }
	bool isDone(uint64_t number) const { return numbers_.empty() || numbers_.begin()->first > number; }

private:
	struct Work;
	struct Order {
		std::shared_ptr<Work> work;
		Taken taken;
	};
	void begin(const std::shared_ptr<Work> &work);
	void beginBehind();
	void take(const std::shared_ptr<Work> &work);

	std::map<std::string, Order> open_; // by name
	std::map<uint64_t, std::string> numbers_;
	std::deque<std::pair<Painting, Taken>> behind_;
	uint64_t last_ = 0;
	std::mutex mutex_; // guards what the threads tell:
	std::condition_variable changed_;
	std::deque<std::shared_ptr<Work>> ready_;
	std::unique_ptr<ThreadPool> threads_; // last: it ends first
};

} // namespace engine
