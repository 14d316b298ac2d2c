#pragma once

#include "engine/base/Log.h"
#include "engine/base/Value.h"

#include <cstddef>
#include <optional>
#include <unordered_map>
#include <utility>

namespace game {

// Values under keys, in the order in which they came: a key that is pushed again becomes the newest.
//
// One may walk it from the oldest entry while entries come and go, inside a Walk: an entry that is
// removed then keeps its links until the walk has ended.
template <class Key, class Value> class pexQueue {
public:
	struct Entry {
		Key key;
		Value value;
		Entry *newer = nullptr, *older = nullptr;
		bool isRemoved = false;
	};

	pexQueue() = default;
	pexQueue(const pexQueue &) = delete;
	pexQueue &operator=(const pexQueue &) = delete;
	~pexQueue()
	{
		while (oldest_)
			delete std::exchange(oldest_, oldest_->newer);
		sweep();
	}

	Entry &pushFront(const Key &key, Value value)
	{
		remove(key);
		auto *entry = new Entry{key, std::move(value), nullptr, newest_};
		(newest_ ? newest_->newer : oldest_) = entry;
		newest_ = entry;
		entries_.emplace(key, entry);
		return *entry;
	}
	std::optional<Value> remove(const Key &key) // gives what was there
	{
		auto found = entries_.find(key);
		if (found == entries_.end())
			return {};
		Entry *entry = found->second;
		entries_.erase(found);
		(entry->newer ? entry->newer->older : newest_) = entry->older;
		(entry->older ? entry->older->newer : oldest_) = entry->newer;
		entry->isRemoved = true;
		entry->older = removed_;
		removed_ = entry;
		std::optional<Value> value = entry->value; // a copy: a walk may be using it
		if (walks_ == 0)
			sweep();
		return value;
	}
	std::optional<Value> popBack() { return oldest_ ? remove(Key(oldest_->key)) : std::nullopt; }

	Entry *get(const Key &key) const
	{
		auto found = entries_.find(key);
		return found == entries_.end() ? nullptr : found->second;
	}
	Entry *head() const { return newest_; }
	Entry *tail() const { return oldest_; }
	size_t size() const { return entries_.size(); }
	void printCache() const // to the console: each key and its value, the oldest first
	{
		for (const Entry *entry = oldest_; entry; entry = entry->newer) {
			engine::log(engine::Value(entry->key).toText());
			engine::log(engine::Value(entry->value).toText());
		}
		engine::log("------------------------------\t" + std::to_string(size()));
	}

	class Walk {
	public:
		explicit Walk(pexQueue &queue) : queue_(queue) { queue_.walks_++; }
		~Walk()
		{
			if (--queue_.walks_ == 0)
				queue_.sweep();
		}
		Walk(const Walk &) = delete;
		Entry *first() const { return queue_.oldest_; }
		// The next newer entry that is still there, also from one that has gone.
		static Entry *next(const Entry *entry)
		{
			do
				entry = entry->newer;
			while (entry && entry->isRemoved);
			return const_cast<Entry *>(entry);
		}

	private:
		pexQueue &queue_;
	};

private:
	void sweep()
	{
		while (Entry *entry = removed_) { // a value's end may remove others
			removed_ = entry->older;
			delete entry;
		}
	}

	std::unordered_map<Key, Entry *> entries_;
	Entry *newest_ = nullptr, *oldest_ = nullptr, *removed_ = nullptr;
	int walks_ = 0;
};

} // namespace game
