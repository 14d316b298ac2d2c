/*
 * Gives each background job a number and carries its events back to whoever started it.
 * JobMgr::start() registers a callback and starts the job, and onJobEvent() finds the callback by
 * number. tabJob() wraps this in a JobContext, which passes progress upward and ends with the
 * job's last response.
 */
#include "app/game/gameFlow/update/JobMgr.h"

#include "app/constdef/JobDef.h"
#include "engine/files/Json.h"
#include "engine/net/JobSystem.h"

namespace game {

JobMgr *gJobMgr = nullptr;

namespace {

class JobContext : public vandoContext {
public:
	STEPS(JobContext, s1, event, final)
	JobContext(std::string name, Value args) : name_(std::move(name)), args_(std::move(args)) {}

private:
	void s1()
	{
		id_ = gJobMgr->start(name_, args_,
							 [this](int64_t, const std::string &event_, const Value &response) { onEvent(event_, response); });
	}
	void onEvent(const std::string &event_, const Value &response)
	{
		if (event_ != JobDef::JOB_EVENT_STOP && event_ != JobDef::JOB_EVENT_ABORT) {
			upwardNotify(Value::table({{"event", JobDef::JOB_EVENT},
									   {"jobID", id_},
									   {"jobName", name_},
									   {"eventName", event_},
									   {"response", response}}));
			return;
		}
		hasEnded_ = true;
		output(Value::table({{"response", response}}));
		stop();
	}
	void final()
	{
		// A job that has ended needs nothing more. One whose context is stopped early is
		// unregistered first and then aborted, so that the abort isn't reported to a context that
		// is going away.
		if (hasEnded_ || !gJobMgr)
			return;
		gJobMgr->unregister(id_);
		jobs().abortJob(id_);
	}

	std::string name_;
	Value args_;
	int64_t id_ = 0;
	bool hasEnded_ = false;
};

} // namespace

JobMgr::JobMgr() : former_(gJobMgr)
{
	gJobMgr = this;
	jobs().addJobEventListener(
		[this](int64_t id, const std::string &eventName, const std::string &response) { onJobEvent(id, eventName, response); });
}

JobMgr::~JobMgr()
{
	jobs().addJobEventListener({});
	// The former manager returns only if no later one has taken the place.
	if (gJobMgr == this)
		gJobMgr = former_;
}

int64_t JobMgr::start(std::string name, const Value &args, Callback cb)
{
	int64_t id = jobID++;
	// Registered before the job starts, so that even its first event finds the callback.
	register_(id, {name, args, std::move(cb)});
	// Text goes out as it is; encoding it would wrap it in quotes.
	jobs().startJob(id, name, args.isText() ? args.toText() : Json::encode(args));
	return id;
}

void JobMgr::onJobEvent(int64_t id, const std::string &eventName, const std::string &jsonResponse)
{
	auto job = jobList.find(id);
	if (job == jobList.end() || !job->second.cb)
		return;
	// A copy, because the entry is erased before the call, and the callback may itself start or
	// unregister jobs.
	Callback callback = job->second.cb;
	if (eventName == JobDef::JOB_EVENT_STOP || eventName == JobDef::JOB_EVENT_ABORT)
		jobList.erase(job);
	callback(id, eventName, Json::decode(jsonResponse).value);
}

TabOf<Value> JobMgr::tabJob(std::string jobName, Value args)
{
	return Tab::of<JobContext>(std::move(jobName), std::move(args));
}

} // namespace game
