#pragma once

#include "app/common/tabMachine/Flow.h"

#include <map>

namespace game {

// The game's side of the jobs that run beside it: gives them ids, and each its own events.
//
// Flows run a job as a child; others start one and hear its events until it has ended. The client owns one, so ids begin at 1
// after a restart.
class JobMgr {
public:
	using Callback = std::function<void(int64_t jobID, const std::string &eventName, const Value &response)>;
	struct Job {
		std::string jobName;
		Value args;
		Callback cb;
	};

	JobMgr(); // sets gJobMgr and hears the job system
	~JobMgr();
	JobMgr(const JobMgr &) = delete;
	JobMgr &operator=(const JobMgr &) = delete;

	// Puts out {response} of the job's last event. Tells upwards {event = "JOB_EVENT", jobID, jobName, eventName, response}
	// for those before. Stopping it aborts the job. The arguments are a table, or a text that goes as it is.
	static TabOf<Value> tabJob(std::string jobName, Value args);

	int64_t start(std::string name, const Value &args, Callback cb); // gives its id

	int64_t jobID = 1; // the next one
	void register_(int64_t id, Job job) { jobList[id] = std::move(job); }
	void unregister(int64_t id) { jobList.erase(id); }
	void onJobEvent(int64_t id, const std::string &eventName, const std::string &jsonResponse);

private:
	std::map<int64_t, Job> jobList;
	JobMgr *former_;
};

extern JobMgr *gJobMgr;

} // namespace game
