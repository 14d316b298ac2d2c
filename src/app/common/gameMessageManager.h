#pragma once

#include "app/common/TextMap.h"
#include "engine/base/Hidden.h"
#include "engine/base/Owner.h"
#include "engine/base/Value.h"

#include <memory>
#include <vector>

namespace game {

// Carries named messages between parts of the game that don't know each other.
//
// A message is a record whose msg is one of the names in res/messages/ (a file for each feature, a name in each line; add yours
// there), with any other fields. All listeners are called before send() returns, in the order in which they began to listen, with
// the same record. An unknown name is only reported. Outside of screens and controllers, write listen(*this, "MESSAGE_X", ...)
//
//	listen("MESSAGE_ACADEMY_UP_LEV", [this](const Value &message) { showLevel(message["level"].toInt()); });
//	send("MESSAGE_ACADEMY_UP_LEV", {{"level", 3}});
class gameMessageManager {
public:
	using Handler = std::function<void(const Value &message)>;

	gameMessageManager(); // reads the names
	~gameMessageManager();

	int getMessageByDefine(std::string_view name) const; // 0: unknown, and reported

	// Each owner has one handler for a message; listening again replaces it and moves the owner to the end.
	void listen(const Owner &owner, std::string_view name, Handler handler);
	void send(const Value &message);
	void remove(const Owner &owner);
	void remove(const Owner &owner, std::string_view name);
	void removeAll();
	bool isListening(const Owner &owner, std::string_view name) const;
	bool isListening(const Owner &owner) const; // has ever listened, until remove(owner)
	bool isHeard(std::string_view name) const;

private:
	struct Queue;
	struct Target {
		Owner::Life life;
		std::vector<int> messages;
	};
	const Target *find(const Owner &owner) const;
	void drop(const Owner *owner);
	void forgetEnded();

	using Targets = std::unordered_map<const Owner *, Target>;
	Hidden<TextMap<int>> ids_;
	std::vector<std::shared_ptr<Queue>> queues_; // by id
	Hidden<Targets> targets_;
	size_t sweepAt_ = 64;
};

extern gameMessageManager *gMessage;

inline void listen(const Owner &owner, std::string_view name, gameMessageManager::Handler handler)
{
	gMessage->listen(owner, name, std::move(handler));
}
void send(std::string_view name, std::initializer_list<std::pair<Value, Value>> fields = {});

// The same by the names that the rest of the game knows.
inline void ZadaDAddMessage(const Owner &target, std::string_view name, gameMessageManager::Handler handler)
{
	listen(target, name, std::move(handler));
}
void ZadaDSendMessage(Value message, const Value &content = {}); // the content's clientData goes into the message
inline void ZadaDRemoveMessageByTarget(const Owner &target)
{
	gMessage->remove(target);
}
inline void ZadaDRemoveMessageFromTargetByName(const Owner &target, std::string_view name)
{
	gMessage->remove(target, name);
}
inline void ZadaDRemoveAllMessage()
{
	gMessage->removeAll();
}
inline bool ZadaDIsMessageAddByTarget(const Owner &target, std::string_view name)
{
	return gMessage->isListening(target, name);
}
inline bool ZadaDHasMessageByTarget(const Owner &target)
{
	return gMessage->isListening(target);
}
inline bool ZadaDIsMessageAdd(std::string_view name)
{
	return gMessage->isHeard(name);
}

} // namespace game
