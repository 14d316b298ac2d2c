/*
 * Runs named jobs on thread pools and hands their events to a listener on the thread that calls
 * poll(). startJob() finds the work, decodes its arguments and queues it; the work leaves events
 * in its Job under that job's lock until poll() takes them. The list and the queued work share the
 * Job, so it outlives whichever lets go first. Aborting only sets a flag, which the work must look
 * at itself.
 */
#include "engine/net/JobSystem.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/net/FileJobs.h"
#include "engine/net/ThreadPool.h"

#include <algorithm>

namespace engine {

namespace {

constexpr const char *progressEvent = "JOB_EVENT_PROGRESS";

JobSystem *current = nullptr;

} // namespace

JobSystem &jobs()
{
	if (!current)
		throw std::logic_error("there are no jobs yet");
	return *current;
}

void Job::progress(int64_t done, int64_t total)
{
	Value response = Value::table({{"progress", done}, {"total", total}});
	std::lock_guard lock(mutex_);
	// Progress that nobody has fetched yet is overwritten: 1, 2 and 3 of 3 between two polls
	// arrive as 3 of 3 alone. An error in between keeps both sides apart.
	if (!events_.empty() && events_.back().name == progressEvent)
		events_.back().response = response;
	else
		events_.push_back({progressEvent, response});
}

void Job::error(int code, const std::string &message)
{
	std::lock_guard lock(mutex_);
	events_.push_back({"JOB_EVENT_ERROR", Value::table({{"errorCode", code}, {"errorMsg", message}})});
}

JobSystem::JobSystem() : former_(current)
{
	current = this;
	addFileJobs(*this, reusesCurl_);
}

JobSystem::~JobSystem()
{
	if (current == this)
		current = former_;
	for (auto &[id, job] : jobs_)
		job->isAborted_ = true;
}

void JobSystem::add(const std::string &jobName, Pool pool, Work work)
{
	kinds_[jobName] = {pool, std::move(work)};
}

ThreadPool &JobSystem::poolOf(Pool pool)
{
	if (!pools_[pool])
		pools_[pool] = std::make_unique<ThreadPool>(pool == file ? 1 : 2);
	return *pools_[pool];
}

void JobSystem::startJob(int64_t jobID, const std::string &jobName, const std::string &jsonArgs)
{
	auto job = std::make_shared<Job>();
	job->id_ = jobID;
	jobs_[jobID] = job;
	// The last event and the end mark are set under one lock, and poll() reads both under it, so a
	// job isn't dropped with its last event unread.
	auto end = [](Job &of, const char *event, int code) {
		std::lock_guard lock(of.mutex_);
		of.result.set("code", code);
		of.events_.push_back({event, of.result});
		of.hasEnded_ = true;
	};
	auto kind = kinds_.find(jobName);
	auto arguments = Json::decode(jsonArgs);
	// Empty arguments are allowed. A job that can't start still gets its stop event, with code 1,
	// at the next poll().
	if (kind == kinds_.end() || (!jsonArgs.empty() && !arguments)) {
		reportTrouble("job " + jobName + ": " + (kind == kinds_.end() ? "there is none of that name" : arguments.error));
		end(*job, "JOB_EVENT_STOP", 1);
		return;
	}
	job->arguments = arguments.value;
	poolOf(kind->second.pool).run([job, end, name = jobName, work = kind->second.work] {
		bool isDone = false;
		// Whatever the work throws is reported here and counts as not done, so the job ends with
		// an event all the same.
		try {
			isDone = !job->isAborted_ && work(*job);
		} catch (...) {
			reportTrouble("job " + name + ": " + currentError());
		}
		// An abort outweighs the result, even if the work was finished by then.
		if (job->isAborted_)
			end(*job, "JOB_EVENT_ABORT", 1);
		else
			end(*job, "JOB_EVENT_STOP", isDone ? 0 : 1);
	});
}

void JobSystem::abortJob(int64_t jobID)
{
	if (auto job = jobs_.find(jobID); job != jobs_.end())
		job->second->isAborted_ = true;
}

void JobSystem::poll()
{
	for (auto &[id, job] : std::map(jobs_)) { // the listener may start and abort others
		std::deque<Job::Event> events;
		bool hasEnded = false;
		{
			// The lock covers just the swap: the listener runs without it, and the work can go on
			// adding events meanwhile.
			std::lock_guard lock(job->mutex_);
			events.swap(job->events_);
			hasEnded = job->hasEnded_;
		}
		// A listener may have started another job under this id during the loop; comparing the
		// pointers keeps that one listed.
		if (auto listed = jobs_.find(id); hasEnded && listed != jobs_.end() && listed->second == job)
			jobs_.erase(listed);
		for (auto &event : events)
			if (listener_)
				guarded([&, id = id] { listener_(id, event.name, Json::encode(event.response)); });
	}
}

void JobSystem::initFileThreadPool(int threads)
{
	// This counts only before the pool's first use, which otherwise gives it its default size. 0
	// becomes 1 thread, 20 becomes 8.
	if (!pools_[file])
		pools_[file] = std::make_unique<ThreadPool>(std::clamp(threads, 1, 8));
}

void JobSystem::initHDThreadPool(int threads)
{
	if (!pools_[hd])
		pools_[hd] = std::make_unique<ThreadPool>(std::clamp(threads, 1, 8));
}

void JobSystem::addHDThreadPool(int threads)
{
	poolOf(hd).add(std::clamp(threads, 0, 16));
}

int JobSystem::getHDThreadCount() const
{
	return pools_[hd] ? pools_[hd]->size() : 0;
}

int JobSystem::getHardwareConcurrency()
{
	return std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
}

bool JobSystem::validateUpdateHistory(const std::string &path)
{
	bool isClean = true;
	// The removal stands before the && so that one failure doesn't keep the remaining files from
	// being removed.
	for (auto &entry : files().listAll(path))
		if (!entry.isFolder && entry.name.ends_with(".unpacking"))
			isClean = files().remove(path + "/" + entry.name) && isClean;
	return isClean;
}

} // namespace engine
