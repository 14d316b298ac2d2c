/*
 * Chains util's list functions so that a query reads from left to right. A step that changes the
 * list hands its result to a new TableStream, while walk and each go on with the same one; value,
 * reduce, any and all end a chain.
 */
#pragma once

#include "app/common/util/functional.h"

#include <algorithm>

namespace game {

// Steps over a list, one after another; the list itself stays as it is.
//
//	util::stream(heroes).filter([](auto &hero, auto &) { return hero["level"].toInt() > 3; }).sort(byPower).value()
class TableStream {
public:
	explicit TableStream(Value list) : value_(std::move(list)) {}
	const Value &value() const { return value_; }

	TableStream filter(const util::Fun &f) const { return TableStream(util::filter(f, value_)); }
	TableStream map(const util::Fun &f) const { return TableStream(util::map(f, value_)); }
	TableStream flatMap(const util::Fun &f) const { return TableStream(util::flatMap(f, value_)); }
	// Gives this very stream, not a copy. In a chain of temporaries the reference holds only until
	// the full expression ends, so take value() out of it there.
	const TableStream &walk(const util::Fun &f) const
	{
		util::each(f, value_);
		return *this;
	}
	const TableStream &each(const util::Fun &f) const { return walk(f); }
	TableStream sort(const std::function<bool(const Value &a, const Value &b)> &comparison) const
	{
		ValueList items;
		for (const Value &item : value_.items())
			items.push_back(item);
		// Items that compare equal keep their order. The comparison must be strict: false for two
		// equal items.
		std::stable_sort(items.begin(), items.end(), comparison);
		return TableStream(Value(std::move(items)));
	}
	Value reduce(const std::function<Value(const Value &sum, const Value &value, int64_t index)> &f) const
	{
		return util::reduce(f, value_);
	}
	bool any(const util::Fun &f) const { return !filter(f).value_.empty(); }
	bool all(const util::Fun &f) const
	{
		// Looks for an item that fails f, so an empty list gives true.
		return !any([&f](const Value &value, const Value &index) { return Value(!f(value, index)); });
	}

private:
	Value value_;
};

namespace util {

inline TableStream stream(const Value &list)
{
	return TableStream(list);
}

} // namespace util
} // namespace game
