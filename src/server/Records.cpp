#include "server/Records.h"

#include <algorithm>
#include <utility>

namespace server {

// A state with the highest number that each list has given away, for lists whose last entry is gone. "" stands for all that were
// forgotten.
constexpr const char *lastNumbers = "lastNumbers";

void Records::take(const RecordName &name, Value content)
{
	Entries &all = all_[name.state];
	if (content)
		all[name.key] = std::move(content);
	else if (all.erase(name.key), all.empty())
		all_.erase(name.state);
}

const Value &Records::stored(const RecordName &name) const
{
	static const Value none;
	auto found = all_.find(name.state);
	if (found == all_.end())
		return none;
	auto entry = found->second.find(name.key);
	return entry == found->second.end() ? none : entry->second;
}

Value Records::state(std::string_view name)
{
	RecordName record{owner_, std::string(name)};
	changes_.lend(record, [&] {
		Value before = stored(record).clone();
		return Changes::Step{[this, record, before] { take(record, before); },
							 [this, record, before] { return !(stored(record) == before); }};
	});
	Value &state = all_[record.state][0];
	if (!state)
		state = start_.has(name) ? start_[name].clone() : Value::table();
	return state;
}

const Value &Records::state(std::string_view name) const
{
	static const Value none = Value::table();
	auto found = all_.find(name);
	const Value &state = found == all_.end() ? start_[name] : found->second.begin()->second;
	return state ? state : none;
}

const Records::Entries &Records::entries(std::string_view name) const
{
	static const Entries none;
	auto found = all_.find(name);
	return found == all_.end() ? none : found->second;
}

void Records::put(std::string_view name, int64_t key, Value of)
{
	const Entries &all = entries(name);
	if (!of && key > 0 && !all.empty() && all.rbegin()->first == key)
		state(lastNumbers).set(name, key);
	RecordName record{owner_, std::string(name), key};
	changes_.lend(record, [&] {
		return Changes::Step{[this, record, before = stored(record)] { take(record, before); }, [] { return true; }};
	});
	take(record, std::move(of));
}

int64_t Records::add(std::string_view name, Value of, size_t most)
{
	const Entries &all = entries(name);
	const Value &gone = std::as_const(*this).state(lastNumbers);
	int64_t last = std::max(gone[name].toWhole(), gone[""].toWhole());
	int64_t key = std::max(last, all.empty() ? 0 : all.rbegin()->first) + 1;
	put(name, key, std::move(of));
	for (const Entries &now = entries(name); now.size() > most;)
		put(name, now.begin()->first, {});
	return key;
}

void Records::changeAll()
{
	for (auto &[state, all] : all_)
		for (auto &[key, content] : all)
			changes_.add({owner_, state, key});
}

void Records::forget(std::string_view name)
{
	for (auto &[key, content] : Entries(entries(name)))
		put(name, key, {});
	if (int64_t last = std::as_const(*this).state(lastNumbers)[name].toWhole()) {
		Value numbers = state(lastNumbers);
		numbers.set("", std::max(last, numbers[""].toWhole()));
		numbers.remove(name);
	}
}

Value listIn(Value state, std::string_view name)
{
	if (!state[name])
		state.set(name, Value::list());
	return state[name];
}

} // namespace server
