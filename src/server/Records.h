#pragma once

#include "engine/base/Value.h"
#include "server/Changes.h"

#include <map>

namespace server {

using engine::Value;

// What features keep of a player or of the world. A save writes only the records that have changed.
//
// Small things stand in states, tables that are changed in place. What grows has entries, a record each. Reading through a const
// World or Player copies nothing.
class Records {
public:
	Value state(std::string_view name); // shared; made when it is missing
	const Value &state(std::string_view name) const;
	bool has(std::string_view name) const { return all_.contains(name) || start_.has(name); }

	using Entries = std::map<int64_t, Value>;               // by number
	const Entries &entries(std::string_view name) const;    // to be read only: a changed one is put there anew
	void put(std::string_view name, int64_t key, Value of); // in place of an older one; nothing takes it away
	// Behind the last; the oldest beyond `most` go. Gives its number, which no other has had before.
	int64_t add(std::string_view name, Value of, size_t most);
	void forget(std::string_view name); // the state or all entries

protected:
	void changeAll(); // it is saved as if all of it had changed
	Records(Changes &changes, int64_t owner, Value start = Value::table())
		: changes_(changes), owner_(owner), start_(std::move(start))
	{
	}
	~Records() = default;
	Records(const Records &) = delete;
	Records &operator=(const Records &) = delete;
	void take(const RecordName &name, Value content); // as it was stored; nothing: it goes
	const Value &stored(const RecordName &name) const;

	Changes &changes_;

private:
	int64_t owner_;
	Value start_;                                     // states that are still as they began
	std::map<std::string, Entries, std::less<>> all_; // a state is its only entry, with the number 0
};

// A list in a state, to be changed in place. It is made when it is missing: what is pushed to a missing one is forgotten.
Value listIn(Value state, std::string_view name);

} // namespace server
