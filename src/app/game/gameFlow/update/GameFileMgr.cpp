/*
 * Queues whole files and has them written one after another by jobs. A request adds to the queue
 * and calls goOn(), which starts tabWriteLoop() once the manager is started and no loop runs; the
 * loop then takes files until none is left. The queue and isWriting together tell whether work
 * remains, and the tab and the callback form of asking share both.
 */
#include "app/game/gameFlow/update/GameFileMgr.h"

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/JobDef.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Log.h"
#include "engine/net/JobSystem.h"

namespace game {

GameFileMgr *gGameFileMgr = nullptr;

namespace {

constexpr const char *idle = "MESSAGE_GAME_FILE_WRITE_THREAD_IDLE";

}

void GameFileMgr::s1()
{
	jobs().initFileThreadPool(1);
}

// What a job has to say of a file.
bool GameFileMgr::event(const Value &message)
{
	if (message["event"] != JobDef::JOB_EVENT)
		return false;
	if (message["eventName"] == JobDef::JOB_EVENT_ERROR) {
		reportTrouble("can't write a file: " + message["response"]["errorMsg"].toText());
		upwardNotify(Value::table(
			{{"name", "WRITE_FILE_ASYNC_EVENT"}, {"jobEventName", message["eventName"]}, {"response", message["response"]}}));
	}
	return true;
}

Tab GameFileMgr::tabInitFileMgr()
{
	return Tab{{"s1", [this] {
					if (std::exchange(isInit, true))
						log("GameFileMgr:tabInitFileUtil 已经初始化过了");
					goOn();
				}}};
}

void GameFileMgr::reqWriteFileAsync(const Owner &owner, File file, std::function<void(bool)> done)
{
	writePrepareJobList.push_back({std::move(file), owner.life(), std::move(done)});
	goOn();
}

void GameFileMgr::goOn()
{
	if (!isInit || isWriting || writePrepareJobList.empty())
		return;
	// Set before the loop begins, so that a callback asking for another file lengthens the queue
	// instead of starting a second loop.
	isWriting = true;
	call("tabWriteLoop", flow(this, &GameFileMgr::tabWriteLoop));
}

Flow<> GameFileMgr::tabWriteLoop(Context &c)
{
	while (!writePrepareJobList.empty()) {
		Item item = std::move(writePrepareJobList.front());
		writePrepareJobList.pop_front();
		Value args = Value::table({{"fileWritePath", item.file.fileWritePath}, {"fileContent", item.file.fileContent}});
		Value result = co_await c.call("d1", JobMgr::tabJob("WriteFileAsync", args));
		upwardNotify(Value::table({{"name", "WRITE_FILE_ASYNC_OVER"}, {"response", result["response"]}}));
		// The job has already run here: an owner that is gone loses the answer, not the file.
		if (!item.done || item.owner.expired())
			continue;
		try {
			item.done(result["response"]["code"] == JobDef::JobCode::SUCCESS);
		} catch (...) { // ends this loop; the others' files go on in a new one
			isWriting = false;
			if (writePrepareJobList.empty())
				send(idle);
			goOn();
			throw;
		}
	}
	isWriting = false;
	send(idle);
}

TabOf<bool> GameFileMgr::tabWriteFileAsync(File file)
{
	return Tab{{"s1",
				[this, file](Context &c) {
					// The context may be held by reference because it is also the owner: once its
					// life has expired, the loop drops this callback.
					reqWriteFileAsync(c, file, [&c](bool isSuccess) {
						c.output(isSuccess);
						c.stop();
					});
				}},
			   {"event", g_t::empty_event}};
}

TabOf<bool> GameFileMgr::tabWaitForWriteJobsEnd(std::optional<double> waitTimeOut)
{
	return flow([this, waitTimeOut](Context &) -> Flow<bool> {
		// During the last write the queue is already empty, so isWriting has to be asked as well.
		if (!isWriting && writePrepareJobList.empty())
			co_return true;
		if (waitTimeOut)
			co_return co_await g_t::select(g_t::waitMessage(idle), g_t::delay(*waitTimeOut)) == 1;
		co_await g_t::waitMessage(idle);
		co_return true;
	});
}

} // namespace game
