#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

// What data and tools do with lists and tables by functions. Code that knows its types takes std's algorithms.
namespace game::util {

// What kind a value is of; each also serves as the function of all() and any().
inline bool isnil(const Value &v)
{
	return v.isNothing();
}
inline bool isnotnil(const Value &v)
{
	return !v.isNothing();
}
inline bool isnumber(const Value &v)
{
	return v.isNumber();
}
inline bool isstring(const Value &v)
{
	return v.isText();
}
inline bool isboolean(const Value &v)
{
	return v.isBool();
}
inline bool istable(const Value &v)
{
	return v.isTable() || v.isList();
}
inline bool isfunction(const Value &v)
{
	return v.isFunction();
}
inline bool isuserdate(const Value &v) // a node, or any other object of the program
{
	return v.isHandle();
}
inline Value iff(const Value &condition, const Value &a, const Value &b) // 0 and "" hold
{
	return condition ? a : b;
}
inline Value ifnil(const Value &v, const Value &fallback) // false stays
{
	return v.isNothing() ? fallback : v;
}

// Calls f. Its error goes to catchFn, and is gone unless that gives something: then this is thrown on. finallyFn
// runs after a call that went well.
Value try_(const std::function<Value()> &f, const std::function<Value(const std::string &error)> &catchFn = {},
		   const std::function<void()> &finallyFn = {});

// Lists are walked up to the first that is nothing or false; with containKey tables too, and their keys stay.
using Fun = std::function<Value(const Value &value, const Value &key)>;
void each(const Fun &fun, const Value &t, bool containKey = false);
Value filter(const Fun &fun, const Value &t, bool containKey = false);
Value map(const Fun &fun, const Value &t, bool containKey = false); // without what the function has no answer for
Value flatMap(const Fun &fun, const Value &list);                   // the lists that it answers, joined
// From the left; without an initial value it begins with the first item.
Value reduce(const std::function<Value(const Value &sum, const Value &value, int64_t index)> &fun, const Value &list,
			 const Value &initial = {});

// Of the values up to the first that is nothing or false.
using Holds = std::function<bool(const Value &value)>;
bool all(const Holds &fn, const ValueList &values);
bool any(const Holds &fn, const ValueList &values);
Value find(size_t n, const Holds &fn, const ValueList &values); // the first n as a list; for 1 the value itself

Value range(int64_t last); // 1 to last
Value range(double first, double last, double step = 1);

template <class T> T pipeline(T data)
{
	return data;
}
template <class T, class F, class... G> auto pipeline(T data, F first, G... then) // then(first(data))
{
	return pipeline(first(std::move(data)), std::move(then)...);
}

template <class F, class... A> auto callFun(F fn, A... arguments) // a function that calls fn with these
{
	return [fn = std::move(fn), arguments...] { return fn(arguments...); };
}

// Works a value out when it is first asked for, and keeps it.
class Memorized {
public:
	explicit Memorized(std::function<Value(const Value &key)> func) : func_(std::move(func)) {}
	Value operator()(const Value &key);
	void clear() { known_.clear(); }

private:
	std::function<Value(const Value &key)> func_;
	std::unordered_map<Value, Value> known_;
};

// A function of an expression: "_ * 2 + 1" of its one argument, or "|hero, i| hero.level > 3 and i < 5".
//
// It knows numbers, texts in quotes, true, false and nil, fields, calls, and the signs + - * / % ^ .. # == ~= < <= > >=
// and or not. Anything else throws when the function is made. Memorized(lambda) makes each only once.
Value lambda(const Value &text);

// Runs one function after another in the same place, until one fails or none is given.
class ReuseCoroutine {
public:
	struct Outcome {
		bool isWell = false;
		Value result; // or what the error says
	};
	Outcome call(const std::function<Value()> &f);
	const char *status() const { return isDead_ ? "dead" : isRunning_ ? "running" : "suspended"; }

private:
	bool isDead_ = false, isRunning_ = false;
};

} // namespace game::util
