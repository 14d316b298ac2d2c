#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "battle/BattleServer.h"

namespace battle {

// The same rules on a thread of their own. The host sends and takes as with BattleServer; what has been
// decided meanwhile waits here until it is taken.
class BattleThread {
public:
	explicit BattleThread(std::shared_ptr<const BattleConfig> config);
	~BattleThread(); // leaves what is still waiting undone

	void BattleC2SMsg(const engine::Value &message);
	std::optional<BattleServer::Root> take(); // never waits
	void finish();                            // waits until every message so far has been answered
	// The battle as it is then; null before NEW_GAME. It stands still until the function returns.
	void look(const std::function<void(const Battle *)> &at);

private:
	void run(std::shared_ptr<const BattleConfig> config);
	std::mutex mutex_;
	std::condition_variable changed_;
	std::deque<engine::Value> messages_;
	std::deque<BattleServer::Root> roots_;
	bool busy_ = false, ending_ = false;
	const BattleServer *server_ = nullptr;
	std::thread thread_; // last: it uses the others
};

} // namespace battle
