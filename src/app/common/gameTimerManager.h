#pragma once

#include "engine/node/Scheduler.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace game {

// Remembers which timers of the director's scheduler belong to whom, so that an owner, or the game at a
// logout, can end all of its own at once. It starts none: that is what the timer helpers do.
class gameTimerManager {
public:
	using Handle = Scheduler::Handle;
	// Whoever timers are listed under: an object by its place in memory, or a text.
	struct Target {
		Target(const Owner &owner) : object(&owner), life(owner.life()), isOwned(true) {}
		Target(std::string name) : text(std::move(name)) {}
		Target(std::string name, const Owner &owner)
			: life(owner.life()), text(std::move(name)), isOwned(true) {} // free again when the owner ends
		Target(const char *name) : text(name) {}
		bool operator==(const Target &other) const { return object == other.object && text == other.text; }
		bool hasEnded() const { return isOwned && life.expired(); } // with its timers; another may stand in its place
		const void *object = nullptr;
		Owner::Life life;
		std::string text;
		bool isOwned = false;
		struct Hash {
			size_t operator()(const Target &target) const
			{
				return std::hash<const void *>()(target.object) ^ std::hash<std::string>()(target.text);
			}
		};
	};

	explicit gameTimerManager(Ref<Scheduler> scheduler) : scheduler_(std::move(scheduler)) {}
	~gameTimerManager() { removeAll(); }
	gameTimerManager(const gameTimerManager &) = delete;

	void add(const Target &target, Handle handle);
	void remove(const Target &target, Handle handle);       // one entry; only when it is listed there
	void removeHandle(const Target &target, Handle handle); // every entry of it
	void remove(const Target &target);
	void removeAll();
	bool has(const Target &target) const;
	bool has(const Target &target, Handle handle) const;

private:
	Ref<Scheduler> scheduler_;
	std::unordered_map<Target, std::vector<Handle>, Target::Hash> timers_; // no empty lists
	size_t checkAt_ = 64; // with so many targets those that have ended are dropped
};

extern gameTimerManager *gTimers;

inline void ZadaDManagerAddTimer(const gameTimerManager::Target &target, uint64_t handle)
{
	gTimers->add(target, handle);
}
inline void ZadaDManagerRemoveTimer(const gameTimerManager::Target &target, uint64_t handle)
{
	gTimers->remove(target, handle);
}
inline void ZadaDManagerRemoveTimerCustom(Scheduler &scheduler, uint64_t handle)
{
	scheduler.unschedule(handle);
}
inline void ZadaDManagerRemoveTimerByTarget(const gameTimerManager::Target &target)
{
	gTimers->remove(target);
}
inline void ZadaDManagerRemoveTimerByTargetHandle(const gameTimerManager::Target &target, uint64_t handle)
{
	gTimers->removeHandle(target, handle);
}
inline bool ZadaDManagerFindTimerByTarget(const gameTimerManager::Target &target)
{
	return gTimers->has(target);
}
inline bool ZadaDManagerFindTimerByTargetHandle(const gameTimerManager::Target &target, uint64_t handle)
{
	return gTimers->has(target, handle);
}
inline void ZadaDManagerRemoveAllTimer()
{
	gTimers->removeAll();
}

} // namespace game
