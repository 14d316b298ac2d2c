#pragma once

#include "app/common/tabMachine/Flow.h"

// The step library: what flows are built from. Each gives a Tab for call() or co_await:
//
//	c.call("s2", g_t::delay(0.5));
//	int first = co_await g_t::select(g_t::waitMessage("MESSAGE_X"), g_t::delay(3));
namespace game::g_t {

inline constexpr EmptyEvent empty_event; // keeps a context, or a step, until it is stopped
inline constexpr const char *flowCodeBreak = "break";
inline Names anyOutputVars()
{
	return {"a1", "a2", "a3", "a4", "a5", "a6", "a7", "a8", "a9", "a10"};
}

Tab delay();               // ends at once
Tab delay(double seconds); // on the clock of its context; 0 ends on the next frame
Tab skipFrames(int count);
Tab tabError();                             // waits until it is stopped
TabOf<Value> waitMessage(std::string name); // the next bus message of that name; puts out its record
TabOf<Value> waitMessageWithFilter(std::string name, std::function<bool(const Value &message)> filter);

Tab seqWithArray(std::vector<Tab> tabs);           // one after another
Tab joinWithArray(std::vector<Tab> tabs);          // all at once, until the last has ended
TabOf<int> selectWithArray(std::vector<Tab> tabs); // until the first has ended: its position from 1, then its outputs
inline Tab tabOf(double seconds)
{
	return delay(seconds);
}
inline Tab tabOf(Tab tab)
{
	return tab;
}
template <class... T> std::vector<Tab> tabsOf(T &&...tabs)
{
	std::vector<Tab> list;
	(list.push_back(tabOf(std::forward<T>(tabs))), ...);
	return list;
}
// Numbers among the steps are delays.
template <class... T> Tab seq(T &&...tabs)
{
	return seqWithArray(tabsOf(std::forward<T>(tabs)...));
}
template <class... T> Tab join(T &&...tabs)
{
	return joinWithArray(tabsOf(std::forward<T>(tabs)...));
}
template <class... T> TabOf<int> select(T &&...tabs)
{
	return selectWithArray(tabsOf(std::forward<T>(tabs)...));
}

// A tab that is called with these arguments; its first ten outputs are passed on.
Tab bindWithArray(Tab tab, ValueList arguments);
template <class... A> Tab bind(Tab tab, const A &...arguments)
{
	return bindWithArray(std::move(tab), {pack(arguments)...});
}

// Loops run their body as a child, which ends the loop with break_(). Even if the body ends at once, the stack doesn't grow.
Tab tabWhile(std::function<bool()> condition, Tab body);
Tab tabDoWhile(Tab body, std::function<bool()> condition);
Tab tabForIndex(int64_t beginIndex, int64_t endIndex, Tab body); // the body gets the index; both ends are included
Tab tabForIpairs(Value list, Tab body);                          // position, item
Tab tabForPairs(Value table, Tab body);                          // key, value

// Gives a context and all below it a clock of their own, which context.getScheduler() then pauses and
// scales. Called as a child of that context; when it ends, the director's clock is back.
Tab schedulerCtrl(vandoContext &target);

} // namespace game::g_t
