/*
 * Carries messages by name to the handlers that owners have entered for them. Names read from the
 * message files become numbers from 1 up, which index the queues; 0 means unknown. Beside the
 * queues, targets_ notes each owner's life and the numbers it listens to, so that its handlers can
 * be found and removed. Both records must change together. The free functions at the end need
 * gMessage to be set.
 */
#include "app/common/gameMessageManager.h"

#include "app/common/pexQueue.h"
#include "engine/base/Errors.h"
#include "engine/base/Faults.h"
#include "engine/files/FileUtils.h"

namespace game {

gameMessageManager *gMessage = nullptr;

struct gameMessageManager::Queue {
	struct Subscription {
		Owner::Life life;
		Handler handler;
		uint64_t send = 0; // the send during which it began, if one was running
		int round = 0;     // 1: begun by a handler that was there before that send; 2: by one of round 1...
	};
	pexQueue<const Owner *, Subscription> subscriptions;
	// send is the number of the innermost send now running, 0 when there is none; lastSend only
	// grows, so no two sends share a number.
	uint64_t send = 0, lastSend = 0;
	// The round of the handler now running. What it enters gets one more.
	int round = 0;
};

// A file a feature, a name a line; what follows a # is for people.
gameMessageManager::gameMessageManager() : ids_(std::make_unique<TextMap<int>>()), targets_(std::make_unique<Targets>())
{
	TextMap<std::string> whose;
	for (auto &file : files().list("messages"))
		for (std::string &line : files().readLines("messages/" + file.name)) {
			// Cuts at the first blank or #; a line that begins with one gives an empty name and is
			// skipped.
			std::string name = line.substr(0, line.find_first_of(" \t\r#"));
			if (name.empty())
				continue;
			// A repeated name keeps its first number, and the report names both files.
			if (auto [known, isNew] = whose.emplace(name, file.name); isNew)
				ids_->emplace(name, static_cast<int>(ids_->size()) + 1);
			else
				reportFault("messages/" + file.name + " and " + known->second + " both have " + name);
		}
	// One more than there are names, since slot 0 belongs to unknown ones and stays empty.
	queues_.resize(ids_->size() + 1);
}

gameMessageManager::~gameMessageManager() = default;

int gameMessageManager::getMessageByDefine(std::string_view name) const
{
	if (auto found = ids_->find(name); found != ids_->end())
		return found->second;
	reportOnce("message " + std::string(name), std::string(name) + "\t: message not define\n" + stackTrace(1));
	return 0;
}

void gameMessageManager::listen(const Owner &owner, std::string_view name, Handler handler)
{
	if (!handler || owner.hasEnded())
		return;
	int id = getMessageByDefine(name);
	if (!id)
		return;
	if (targets_->size() >= sweepAt_)
		forgetEnded();
	if (!find(owner))
		drop(&owner); // another one that stood at the same place
	Target &target = (*targets_)[&owner];
	target.life = owner.life();
	// A number is noted once, however many handlers the owner enters for it.
	if (std::find(target.messages.begin(), target.messages.end(), id) == target.messages.end())
		target.messages.push_back(id);
	auto &queue = queues_[static_cast<size_t>(id)];
	if (!queue)
		queue = std::make_shared<Queue>();
	// Outside a send this stamps 0, which matches no send's number, so the handler counts as an
	// old one from the next send on.
	queue->subscriptions.pushFront(&owner, {owner.life(), std::move(handler), queue->send, queue->round + 1});
}

// What begins to listen during the send hears it too, after the others; but not what such a newcomer's
// handler begins, or two flows that wait for the message again and again would never let it end.
void gameMessageManager::send(const Value &message)
{
	int id = getMessageByDefine(message["msg"].text());
	// Declared before the two objects that refer to the queue, so it is destroyed after them.
	std::shared_ptr<Queue> queue = queues_[static_cast<size_t>(id)]; // stays when all are removed meanwhile
	if (!queue)
		return;
	// A handler may send the same message again. The inner send takes a new number, and the outer
	// one's number and round come back when it ends, also by an exception.
	struct Running {
		explicit Running(Queue &q) : queue(q), send(q.send), round(q.round) { q.send = ++q.lastSend; }
		~Running()
		{
			queue.send = send;
			queue.round = round;
		}
		Queue &queue;
		uint64_t send;
		int round;
	} running(*queue);
	pexQueue<const Owner *, Queue::Subscription>::Walk walk(queue->subscriptions);
	for (auto *entry = walk.first(); entry; entry = walk.next(entry)) {
		auto &subscription = entry->value;
		// Set before the handler runs, because listen reads it. Say send 5 calls an old handler
		// that enters B: B is stamped 5, round 1, and is heard. If B enters C, C is stamped 5,
		// round 2, and is passed over; in send 6 its stamp no longer matches and it is heard.
		queue->round = subscription.send == queue->send ? subscription.round : 0;
		if (queue->round < 2 && !subscription.life.expired())
			subscription.handler(message);
	}
}

void gameMessageManager::remove(const Owner &owner)
{
	drop(&owner);
}

// The pointer serves only as a key and must not be followed: the owner may be gone already.
void gameMessageManager::drop(const Owner *owner)
{
	auto found = targets_->find(owner);
	if (found == targets_->end())
		return;
	// Taken out first, because erasing the entry destroys the list.
	std::vector<int> messages = std::move(found->second.messages);
	targets_->erase(found);
	for (int id : messages)
		queues_[static_cast<size_t>(id)]->subscriptions.remove(owner);
}

void gameMessageManager::remove(const Owner &owner, std::string_view name)
{
	int id = getMessageByDefine(name);
	auto found = targets_->find(&owner);
	if (id && found != targets_->end() && std::erase(found->second.messages, id) > 0)
		queues_[static_cast<size_t>(id)]->subscriptions.remove(&owner);
}

// Both must be emptied together: removing an owner uses the queue of every number noted for it
// without checking that there is one.
void gameMessageManager::removeAll()
{
	targets_->clear();
	for (auto &queue : queues_)
		queue.reset();
}

// An owner that has ended counts as absent, though its entry may stay until the next sweep.
const gameMessageManager::Target *gameMessageManager::find(const Owner &owner) const
{
	auto found = targets_->find(&owner);
	return found == targets_->end() || found->second.life.expired() ? nullptr : &found->second;
}

bool gameMessageManager::isListening(const Owner &owner, std::string_view name) const
{
	int id = getMessageByDefine(name);
	const Target *target = find(owner);
	return id && target && std::find(target->messages.begin(), target->messages.end(), id) != target->messages.end();
}

bool gameMessageManager::isListening(const Owner &owner) const
{
	return find(owner);
}

// Searches through all owners and their lists, so it costs more than asking about a single owner.
bool gameMessageManager::isHeard(std::string_view name) const
{
	int id = getMessageByDefine(name);
	return id && std::any_of(targets_->begin(), targets_->end(), [&](auto &entry) {
			   auto &messages = entry.second.messages;
			   return !entry.second.life.expired() && std::find(messages.begin(), messages.end(), id) != messages.end();
		   });
}

void gameMessageManager::forgetEnded()
{
	// Collected first, since drop erases from the map that the loop walks through.
	std::vector<const Owner *> ended;
	for (auto &[owner, target] : *targets_)
		if (target.life.expired())
			ended.push_back(owner);
	for (const Owner *owner : ended)
		drop(owner);
	// With 100 owners left, the next sweep comes at 264. The limit grows with the number of
	// owners, so sweeps stay rare compared with calls of listen.
	sweepAt_ = 2 * targets_->size() + 64;
}

void send(std::string_view name, std::initializer_list<std::pair<Value, Value>> fields)
{
	Value message = Value::table(fields);
	// Set after the fields, so the name given here is the one that send looks up.
	message.set("msg", name);
	gMessage->send(message);
}

void ZadaDSendMessage(Value message, const Value &content)
{
	if (const Value &data = content["clientData"]; !data.isNothing())
		message.set("clientData", data);
	gMessage->send(message);
}

} // namespace game
