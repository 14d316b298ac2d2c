#include "engine/node/Touch.h"

namespace engine {

struct TouchDispatcher::Entry {
	Id id;
	Ref<Node> node;
	Listener listener;
	bool enabled = true;
};

namespace {

// True when a is drawn after b, so is touched before it.
bool inFront(const Node *a, const Node *b)
{
	auto path = [](const Node *node) {
		std::vector<const Node *> nodes;
		for (; node; node = node->getParent())
			nodes.insert(nodes.begin(), node);
		return nodes;
	};
	auto one = path(a), other = path(b);
	size_t i = 0;
	while (i < one.size() && i < other.size() && one[i] == other[i])
		i++;
	if (i == one.size() || i == other.size()) {
		// one stands inside the other: children are in front, but for those of negative z
		if (i == one.size() && i == other.size())
			return false;
		bool aInside = i == other.size();
		bool behind = (aInside ? one[i] : other[i])->getLocalZOrder() < 0;
		return aInside != behind;
	}
	if (i == 0)
		return false;
	for (auto &child : one[i - 1]->getChildren())
		if (child == one[i] || child == other[i])
			return child == other[i];
	return false;
}

} // namespace

TouchDispatcher::Id TouchDispatcher::listen(Node &node, Listener listener)
{
	entries_.push_back(std::make_shared<Entry>(Entry{++lastId_, Ref<Node>(&node), std::move(listener)}));
	return lastId_;
}

void TouchDispatcher::remove(Id id)
{
	std::erase_if(entries_, [id](auto &entry) { return entry->id == id; });
}

void TouchDispatcher::setSwallow(Id id, bool swallow)
{
	for (auto &entry : entries_)
		if (entry->id == id)
			entry->listener.swallow = swallow;
}

void TouchDispatcher::setEnabled(Id id, bool enabled)
{
	for (auto &entry : entries_)
		if (entry->id == id)
			entry->enabled = enabled;
}

void TouchDispatcher::touch(int finger, TouchPhase phase, Point world)
{
	auto running = std::find_if(running_.begin(), running_.end(), [&](auto &one) { return one.touch.id == finger; });
	if (phase == TouchPhase::began) {
		if (running != running_.end())
			touch(finger, TouchPhase::cancelled, world); // its end was lost
		std::erase_if(entries_, [](auto &entry) { return !entry->node; });
		std::vector<std::shared_ptr<Entry>> order;
		for (auto &entry : entries_)
			if (entry->enabled && (entry->node->isRunning() || entry->listener.priority != 0))
				order.push_back(entry);
		std::stable_sort(order.begin(), order.end(), [](auto &a, auto &b) {
			int pa = a->listener.priority, pb = b->listener.priority;
			return pa != pb ? pa < pb : pa == 0 && inFront(a->node.get(), b->node.get());
		});
		Running fresh{{finger, world, world, world}, {}};
		for (auto &entry : order) {
			if (!entry->node || !entry->enabled || !entry->listener.began)
				continue;
			auto began = entry->listener.began; // it may replace itself
			if (!began(fresh.touch))
				continue;
			fresh.takers.push_back(entry);
			if (entry->listener.swallow)
				break;
		}
		running_.push_back(std::move(fresh));
		return;
	}
	if (running == running_.end())
		return;
	running->touch.previous = running->touch.current;
	running->touch.current = world;
	Running now = *running;
	if (phase != TouchPhase::moved)
		running_.erase(running);
	for (auto &entry : now.takers) {
		auto &listener = entry->listener;
		auto callback = phase == TouchPhase::moved ? listener.moved : phase == TouchPhase::ended ? listener.ended : listener.cancelled;
		auto still = std::find_if(running_.begin(), running_.end(), [&](auto &one) { return one.touch.id == finger; });
		if (phase == TouchPhase::moved && (still == running_.end() || std::find(still->takers.begin(), still->takers.end(), entry) == still->takers.end()))
			continue; // cancelled by one before it
		if (callback && entry->node)
			callback(now.touch);
	}
}

void TouchDispatcher::cancel(Id id)
{
	auto touches = running_;
	for (auto &one : touches)
		for (auto &taker : one.takers)
			if (taker->id == id) {
				for (auto &running : running_)
					if (running.touch.id == one.touch.id)
						std::erase(running.takers, taker);
				if (taker->listener.cancelled && taker->node)
					taker->listener.cancelled(one.touch);
			}
}

void TouchDispatcher::cancelAll()
{
	auto touches = std::exchange(running_, {});
	for (auto &one : touches)
		for (auto &taker : one.takers)
			if (taker->listener.cancelled && taker->node)
				taker->listener.cancelled(one.touch);
}

} // namespace engine
