#pragma once

#include "engine/base/Value.h"

#include <atomic>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

namespace engine {

class ThreadPool;

// A job's own view of itself, on the thread that runs it.
class Job {
public:
	Value arguments;
	void progress(int64_t done, int64_t total);       // "JOB_EVENT_PROGRESS" {progress, total}; only the newest is told
	void error(int code, const std::string &message); // "JOB_EVENT_ERROR" {errorCode, errorMsg}; it may go on
	bool isAborted() const { return isAborted_; }
	Value result = Value::table(); // goes with the last event, beside its code

private:
	friend class JobSystem;
	struct Event {
		std::string name;
		Value response;
	};
	int64_t id_ = 0;
	std::atomic<bool> isAborted_ = false;
	std::mutex mutex_;
	std::deque<Event> events_;
	bool hasEnded_ = false;
};

// Does file work beside the game: downloads, unpacking, writing. Reports between frames, from poll().
//
// Each job tells of any number of progress and error events, then of exactly one "JOB_EVENT_STOP" {code},
// 0 for success, or "JOB_EVENT_ABORT". Arguments and responses are JSON texts. Files are worked on in
// a pool of one thread, so writes keep their order; what comes on demand has another, larger one.
class JobSystem {
public:
	using Work = std::function<bool(Job &job)>; // true: success
	using Listener = std::function<void(int64_t jobID, const std::string &eventName, const std::string &jsonResponse)>;

	JobSystem();  // registers itself for jobs()
	~JobSystem(); // aborts what runs and waits for it
	JobSystem(const JobSystem &) = delete;
	JobSystem &operator=(const JobSystem &) = delete;

	void startJob(int64_t jobID, const std::string &jobName, const std::string &jsonArgs);
	void abortJob(int64_t jobID);
	void addJobEventListener(Listener listener) { listener_ = std::move(listener); } // there is one
	void poll();
	size_t running() const { return jobs_.size(); } // until their end has been told

	enum Pool { general, file, hd };
	void add(const std::string &jobName, Pool pool, Work work);
	void initFileThreadPool(int threads);
	void initHDThreadPool(int threads);
	void addHDThreadPool(int threads);
	int getHDThreadCount() const;
	void setIsHDThreadReuseCurl(bool reuses) { reusesCurl_ = reuses; }
	static int getHardwareConcurrency();

	bool validateUpdateHistory(const std::string &path); // removes what an interrupted unpacking has left there
	std::function<void()> launchReloadPex;               // ends and builds the client again, after this frame

private:
	struct Kind {
		Pool pool;
		Work work;
	};
	ThreadPool &poolOf(Pool pool);

	std::map<std::string, Kind> kinds_;
	std::map<int64_t, std::shared_ptr<Job>> jobs_;
	std::atomic<bool> reusesCurl_ = false;
	Listener listener_;
	JobSystem *former_;
	std::unique_ptr<ThreadPool> pools_[3]; // last: they end first, and use the rest until then
};

JobSystem &jobs();

} // namespace engine
