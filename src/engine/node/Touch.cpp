/*
 * Hands touches, wheel turns and keys to listeners and remembers who holds which finger. Each
 * listener is an Entry in entries_, sorted by its growing id. A landing finger goes through
 * touch(), which asks the entries in the order that frontToBack() works out and notes those that
 * accept in a Running; later moves and the lifting go to these takers only. cancel(), cancelIn(),
 * cancelAll() and claim() take fingers away through takeAway(). Callbacks may call back into the
 * dispatcher, so loops around them walk over copies or look at the list afresh, and remove() only
 * marks an entry.
 */
#include "engine/node/Touch.h"

#include "engine/base/Errors.h"
#include "engine/draw/Groups.h"
#include "engine/node/Director.h"

#include <unordered_map>

namespace engine {

// A round or a running touch may hold an entry after entries_ has dropped it, so alive() has to be
// asked before each call; it covers both remove() and the end of the node.
struct TouchDispatcher::Entry {
	Id id = 0;
	Node *node = nullptr;
	Owner::Life life; // of the node
	Listener listener;
	std::function<bool(Point, Point)> wheel;
	std::function<bool(const KeyEvent &)> key;
	bool enabled = true, removed = false;
	bool alive() const { return !removed && !life.expired(); }
};

// Whether a listener takes what it is offered; one that fails doesn't. By value: it may replace itself.
template <class F, class... A> static bool taken(F listener, const A &...what)
{
	bool takes = false;
	guarded([&] { takes = listener(what...); });
	return takes;
}

TouchDispatcher::TouchDispatcher() = default;
TouchDispatcher::~TouchDispatcher() = default;

// --- who listens

TouchDispatcher::Entry *TouchDispatcher::find(Id id) const
{
	// New ids are the highest and go to the back, and erasing keeps the order, so a binary search
	// works. The result is null once the entry has been dropped; a removed one may still be found
	// until then.
	auto at = std::lower_bound(entries_.begin(), entries_.end(), id, [](auto &entry, Id wanted) { return entry->id < wanted; });
	return at != entries_.end() && (*at)->id == id ? at->get() : nullptr;
}

TouchDispatcher::Id TouchDispatcher::add(Node &node, Entry entry)
{
	// Cleaning up passes through the whole list, so it waits until the list has doubled: with 50
	// of 64 entries alive the next pass comes at 100, with 10 alive at 64 again.
	if (entries_.size() >= checkAt_) {
		std::erase_if(entries_, [](auto &old) { return !old->alive(); });
		checkAt_ = std::max<size_t>(64, entries_.size() * 2);
	}
	entry.id = ++lastId_;
	entry.node = &node;
	entry.life = node.life();
	entries_.push_back(std::make_shared<Entry>(std::move(entry)));
	return lastId_;
}

TouchDispatcher::Id TouchDispatcher::listen(Node &node, Listener listener)
{
	return add(node, {.listener = std::move(listener)});
}

TouchDispatcher::Id TouchDispatcher::listenAll(Node &node, std::function<bool(TouchPhase, const Fingers &)> callback,
											   bool swallow, int priority)
{
	// Shared by all four callbacks of the listener, because they get copied before calls and must
	// still see the same fingers.
	struct State {
		std::function<bool(TouchPhase, const Fingers &)> callback;
		Fingers down;
	};
	auto state = std::make_shared<State>(State{std::move(callback), {}});
	auto lift = [state](TouchPhase phase) {
		return [state, phase](const Touch &touch) {
			std::erase_if(state->down, [&](auto &finger) { return finger.id == touch.id; });
			state->callback(phase, {touch});
		};
	};
	Listener listener;
	listener.began = [state](const Touch &touch) {
		// A refused finger must not enter the list: no later call would come for it and take it
		// out again.
		if (!state->callback(TouchPhase::began, {touch}))
			return false;
		state->down.push_back(touch);
		return true;
	};
	listener.moved = [state](const Touch &touch) {
		// Only one finger moves per call. The others are made to rest first, else they would show
		// their former step once more.
		for (auto &finger : state->down)
			finger.previous = finger.current;
		for (auto &finger : state->down)
			if (finger.id == touch.id)
				finger = touch;
		state->callback(TouchPhase::moved, Fingers(state->down));
	};
	listener.ended = lift(TouchPhase::ended);
	listener.cancelled = lift(TouchPhase::cancelled);
	listener.swallow = swallow;
	listener.priority = priority;
	return listen(node, std::move(listener));
}

TouchDispatcher::Id TouchDispatcher::listenWheel(Node &node, std::function<bool(Point, Point)> callback)
{
	return add(node, {.wheel = std::move(callback)});
}
TouchDispatcher::Id TouchDispatcher::listenKeys(Node &node, std::function<bool(const KeyEvent &)> callback)
{
	return add(node, {.key = std::move(callback)});
}

void TouchDispatcher::remove(Id id)
{
	// Only marked, since a round under way may hold the entry. If it has taken a finger, it hears
	// nothing more of it, as end() skips what isn't alive.
	if (Entry *entry = find(id))
		entry->removed = true;
	// Brings the next cleaning forward, though not below 64 entries: with 90 entries and a mark of
	// 128, the mark falls to 90.
	checkAt_ = std::min(checkAt_, std::max<size_t>(64, entries_.size()));
}

void TouchDispatcher::setSwallow(Id id, bool swallow)
{
	if (Entry *entry = find(id))
		entry->listener.swallow = swallow;
}

void TouchDispatcher::setEnabled(Id id, bool enabled)
{
	if (Entry *entry = find(id))
		entry->enabled = enabled;
}

// What is drawn last comes first: a node's children, the node, its children of negative z. Members of a render group stand
// where they are drawn.
TouchDispatcher::Entries TouchDispatcher::frontToBack(bool (*wanted)(const Entry &)) const
{
	// Listeners with a priority are sorted by it and need no running node. The others are gathered
	// by node and put in order by a walk from the scene, so one whose node isn't reached from
	// there is left out.
	Entries order;
	std::unordered_map<const Node *, Entries> byNode;
	for (auto &entry : entries_)
		if (entry->enabled && entry->alive() && wanted(*entry)) {
			if (entry->listener.priority != 0)
				order.push_back(entry);
			else if (entry->node->isRunning())
				byNode[entry->node].push_back(entry);
		}
	std::stable_sort(order.begin(), order.end(), [](auto &a, auto &b) { return a->listener.priority < b->listener.priority; });
	// Where the tree's entries go in: priorities -5 and 3 with A and B from the tree give -5, A,
	// B, 3.
	size_t before =
		static_cast<size_t>(std::count_if(order.begin(), order.end(), [](auto &entry) { return entry->listener.priority < 0; }));
	if (byNode.empty())
		return order;
	Entries found, tree;
	std::unordered_map<const Node *, Entries> members; // by their group's anchor, whose own entry has no id
	auto collect = [&](auto &self, const Node &node, Entries &outer) -> void {
		// A group member's own listeners go to its anchor's list; its children go there too only
		// if the group is passed on. These pointers stay valid while members grows, because an
		// unordered_map doesn't move its elements.
		Entries *own = &outer, *below = &outer;
		if (int group = node.getGroupID()) {
			Node *anchor = director().groups().anchorOf(node, group, nullptr);
			if (anchor == &node) {
				// A placeholder for the whole group, in front of the anchor's own subtree. Id 0 is
				// free for it, as add() starts at 1.
				outer.push_back(std::make_shared<Entry>());
				outer.back()->node = anchor;
			} else if (anchor) {
				own = &members[anchor];
				below = node.isGroupPassedOn() ? own : below;
			}
		}
		auto &children = node.getChildren();
		// Relies on children sorted by z: the first loop stops at the first negative one from the
		// back, and the second goes on from there.
		size_t i = children.size();
		for (; i > 0 && children[i - 1]->getLocalZOrder() >= 0; i--)
			self(self, *children[i - 1], *below);
		if (auto listeners = byNode.find(&node); listeners != byNode.end())
			own->insert(own->end(), listeners->second.begin(), listeners->second.end());
		for (; i > 0; i--)
			self(self, *children[i - 1], *below);
	};
	collect(collect, director().scene(), found);
	// Puts each group's list where its placeholder stands; that list may hold further
	// placeholders. Taking it out by exchange keeps it from being put in twice.
	auto join = [&](auto &self, const Entries &some) -> void {
		for (auto &entry : some)
			if (entry->id)
				tree.push_back(entry);
			else
				self(self, std::exchange(members[entry->node], {}));
	};
	join(join, found);
	order.insert(order.begin() + static_cast<ptrdiff_t>(before), tree.begin(), tree.end());
	return order;
}

// --- touches

void TouchDispatcher::end(const std::shared_ptr<Entry> &taker, const Touch &touch, TouchPhase phase)
{
	auto callback = phase == TouchPhase::ended ? taker->listener.ended : taker->listener.cancelled; // it may replace itself
	if (callback && taker->alive())
		guarded([&] { callback(touch); });
}

std::vector<Node *> TouchDispatcher::takersOf(int finger) const
{
	std::vector<Node *> nodes;
	for (auto &running : running_)
		if (running->touch.id == finger)
			for (auto &taker : running->takers)
				if (taker->alive())
					nodes.push_back(taker->node);
	return nodes;
}

const Touch *TouchDispatcher::running(int finger) const
{
	auto at = std::find_if(running_.begin(), running_.end(), [&](auto &one) { return one->touch.id == finger; });
	return at == running_.end() ? nullptr : &(*at)->touch;
}

void TouchDispatcher::refuseTap(int finger, double farthest)
{
	for (auto &running : running_)
		if (running->touch.id == finger)
			running->noTapWithin = farthest;
}

void TouchDispatcher::touch(int finger, TouchPhase phase, Point world)
{
	auto at = std::find_if(running_.begin(), running_.end(), [&](auto &one) { return one->touch.id == finger; });
	if (phase == TouchPhase::began) {
		if (at != running_.end())
			touch(finger, TouchPhase::cancelled, world); // its end was lost
		auto *typed = keysNode();
		bool endsTyping = typed && !typed->hits(world);
		if (endsTyping)
			dropKeys(*typed);
		// Listed before anybody is asked, so that callbacks find the finger with running() and
		// cancelAll() can reach it.
		auto running = std::make_shared<Running>(Running{{finger, endsTyping, world, world, world}, {}});
		running_.push_back(running);
		std::erase_if(entries_, [](auto &entry) { return !entry->alive(); });
		const Node *inside = nullptr; // who has swallowed it: only watchers around that are still asked
		for (auto &entry : frontToBack([](const Entry &one) { return bool(one.listener.began); })) {
			// Asked again although frontToBack() has filtered: a listener before this one may have
			// removed or disabled it.
			if (!entry->alive() || !entry->enabled || (inside && !(entry->listener.watches && inside->isInside(*entry->node))))
				continue;
			if (!taken(entry->listener.began, running->touch))
				continue;
			// The earlier takers have been told by cancelAll(), but this one wasn't among them
			// yet.
			if (std::find(running_.begin(), running_.end(), running) == running_.end()) {
				end(entry, running->touch, TouchPhase::cancelled); // all touches have been taken away meanwhile
				return;
			}
			running->takers.push_back(entry);
			if (entry->listener.swallow && !inside)
				inside = entry->node;
		}
		return;
	}
	if (at == running_.end())
		return;
	auto running = *at;
	running->touch.previous = running->touch.current;
	running->touch.current = world;
	Touch now = running->touch;
	// From here on running() no longer finds the finger, also within the ended and cancelled
	// callbacks.
	if (phase != TouchPhase::moved)
		running_.erase(at);
	// With noTapWithin at 10, a finger lifted 6 from its start is cancelled and one lifted 15 away
	// ends normally. The default -1 never applies, since a distance isn't negative.
	if (phase == TouchPhase::ended && now.travel() <= running->noTapWithin)
		phase = TouchPhase::cancelled;
	while (phase != TouchPhase::moved && !running->takers.empty()) {
		auto taker = running->takers.front(); // one at a time: it may claim or cancel those after it
		running->takers.erase(running->takers.begin());
		end(taker, now, phase);
	}
	for (auto &taker : Entries(running->takers)) {
		if (std::find(running->takers.begin(), running->takers.end(), taker) == running->takers.end())
			continue; // taken away by one before it
		auto moved = taker->listener.moved;
		if (moved && taker->alive())
			guarded([&] { moved(now); });
	}
}

template <class Which> void TouchDispatcher::takeAway(Running &running, Which which)
{
	// A taker leaves the list before its callback runs, and only a successful erase leads to the
	// call, so nested cancels don't tell it twice.
	for (auto &taker : Entries(running.takers))
		if (which(*taker) && std::erase(running.takers, taker))
			end(taker, running.touch, TouchPhase::cancelled);
}

void TouchDispatcher::cancel(Id id)
{
	for (auto &running : std::vector(running_))
		takeAway(*running, [&](Entry &taker) { return taker.id == id; });
}

void TouchDispatcher::cancelAll()
{
	for (auto &running : std::exchange(running_, {}))
		takeAway(*running, [](Entry &) { return true; });
}

void TouchDispatcher::cancelIn(const Node &node)
{
	for (auto &running : std::vector(running_))
		takeAway(*running, [&](Entry &taker) { return taker.alive() && taker.node->isInside(node); });
}

void TouchDispatcher::claim(int finger, Id id)
{
	Entry *claimer = find(id);
	if (!claimer)
		return;
	// Takers elsewhere in the tree, neither inside this node nor watching around it, keep the
	// finger.
	const Node *node = claimer->node;
	for (auto &running : std::vector(running_))
		if (running->touch.id == finger)
			takeAway(*running, [&](Entry &taker) {
				return taker.id != id && taker.alive() &&
					   (taker.node->isInside(*node) || (taker.listener.watches && node->isInside(*taker.node)));
			});
}

// --- the desktop's devices

void TouchDispatcher::wheel(Point cursor, Point amount)
{
	for (auto &entry : frontToBack([](const Entry &one) { return bool(one.wheel); }))
		if (entry->alive() && entry->enabled && taken(entry->wheel, cursor, amount))
			return;
}

void TouchDispatcher::takeKeys(Node &node, std::function<bool(const KeyEvent &)> keys, std::function<void()> lost)
{
	// The former holder hears of its loss before the new one is set, even if it is the same node
	// asking again.
	if (auto *before = keysNode())
		dropKeys(*before);
	focus_ = {&node, node.life(), std::move(keys), std::move(lost)};
}

void TouchDispatcher::dropKeys(const Node &node)
{
	if (focus_.node != &node)
		return;
	// Emptied before lost runs, so that keysNode() is null there and a nested dropKeys() returns
	// at once.
	Focus gone = std::exchange(focus_, {});
	if (!gone.life.expired() && gone.lost)
		gone.lost();
}

const Node *TouchDispatcher::keysNode() const
{
	return focus_.life.expired() ? nullptr : focus_.node;
}

bool TouchDispatcher::key(const KeyEvent &event)
{
	if (keysNode() && taken(focus_.keys, event))
		return true;
	// A copy, as a listener may add others while it is asked. Neither priority nor place in the
	// tree counts for keys, only age.
	auto round = entries_;
	for (size_t i = round.size(); i-- > 0;)
		if (round[i]->key && round[i]->alive() && round[i]->enabled && taken(round[i]->key, event))
			return true;
	return false;
}

} // namespace engine
