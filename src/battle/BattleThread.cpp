#include "battle/BattleThread.h"

using engine::Value;

namespace battle {

BattleThread::BattleThread(std::shared_ptr<const BattleConfig> config) : thread_([this, config] { run(config); }) {}

BattleThread::~BattleThread()
{
	{
		std::lock_guard lock(mutex_);
		ending_ = true;
	}
	changed_.notify_all();
	thread_.join();
}

void BattleThread::BattleC2SMsg(const Value &message)
{
	Value own = message.clone(); // records aren't locked, so each thread has its own
	{
		std::lock_guard lock(mutex_);
		messages_.push_back(std::move(own));
	}
	changed_.notify_all();
}

std::optional<BattleServer::Root> BattleThread::take()
{
	std::lock_guard lock(mutex_);
	if (roots_.empty())
		return std::nullopt;
	BattleServer::Root root = std::move(roots_.front());
	roots_.pop_front();
	return root;
}

void BattleThread::finish()
{
	look([](const Battle *) {});
}

void BattleThread::look(const std::function<void(const Battle *)> &at)
{
	std::unique_lock lock(mutex_);
	changed_.wait(lock, [&] { return messages_.empty() && !busy_; });
	at(server_ ? server_->battle() : nullptr);
}

void BattleThread::run(std::shared_ptr<const BattleConfig> config)
{
	BattleServer server(std::move(config));
	std::unique_lock lock(mutex_);
	server_ = &server;
	while (true) {
		changed_.wait(lock, [&] { return ending_ || !messages_.empty(); });
		if (ending_)
			return;
		Value message = std::move(messages_.front());
		messages_.pop_front();
		busy_ = true;
		lock.unlock();
		server.BattleC2SMsg(message);
		std::vector<BattleServer::Root> told;
		while (auto root = server.take())
			told.push_back(std::move(*root));
		message = {};
		lock.lock();
		for (BattleServer::Root &root : told)
			roots_.push_back(std::move(root));
		busy_ = false;
		changed_.notify_all();
	}
}

} // namespace battle
