/*
 * Gives data and tools the usual functions over lists and tables, a form of try and catch for
 * values, a cache and a reusable runner. The functions each, filter, map and flatMap go through
 * walk, which decides where a list ends; all and find stop by the same rule on their own, and any
 * relies on find. Errors are turned into text by currentError, in try_ for its handler and in
 * ReuseCoroutine for its outcome.
 */
#include "app/common/util/functional.h"

#include "engine/base/Errors.h"

#include <stdexcept>

namespace game::util {

// After an error that catchFn lets go, the result is nothing and finallyFn is not run. An error
// from finallyFn itself goes straight to the caller, as it is called outside the try block.
Value try_(const std::function<Value()> &f, const std::function<Value(const std::string &)> &catchFn,
		   const std::function<void()> &finallyFn)
{
	Value result, thrownOn;
	try {
		result = f();
	} catch (...) {
		thrownOn = catchFn ? catchFn(currentError()) : Value();
		if (thrownOn)
			throw std::runtime_error(thrownOn.toText());
		return {};
	}
	if (finallyFn)
		finallyFn();
	return result;
}

// Tells each entry with its key, or its place in a list, until one is false.
static void walk(const Value &t, bool containKey, const std::function<void(const Value &value, const Value &key)> &tell)
{
	if (containKey) {
		for (auto [key, value] : t.entries()) {
			if (!value)
				return;
			tell(value, key);
		}
		return;
	}
	// Places count from 1. A list of 5, 7, false, 9 is told as 5 and 7 only.
	for (int64_t i = 1; t[Value(i)]; i++)
		tell(Value(t[Value(i)]), i);
}

void each(const Fun &fun, const Value &t, bool containKey)
{
	walk(t, containKey, [&](const Value &value, const Value &key) { fun(value, key); });
}

// Without containKey the kept values close up: the odd ones of 5, 8, 9 become 5, 9 at places 1 and
// 2.
Value filter(const Fun &fun, const Value &t, bool containKey)
{
	Value result = containKey ? Value::table() : Value::list();
	walk(t, containKey, [&](const Value &value, const Value &key) {
		if (fun(value, key))
			containKey ? result.set(key, value) : result.push(value);
	});
	return result;
}

// Without containKey an answer of nothing is left out, so later ones move up, but false is kept.
Value map(const Fun &fun, const Value &t, bool containKey)
{
	Value result = containKey ? Value::table() : Value::list();
	walk(t, containKey, [&](const Value &value, const Value &key) {
		Value made = fun(value, key);
		if (containKey)
			result.set(key, made);
		else if (!made.isNothing())
			result.push(made);
	});
	return result;
}

Value flatMap(const Fun &fun, const Value &list)
{
	Value result = Value::list();
	walk(list, false, [&](const Value &value, const Value &key) {
		for (const Value &made : fun(value, key).items())
			result.push(made);
	});
	return result;
}

// The sum of 4, 5, 6 without an initial value starts as 4, then calls fun(4, 5, 2) and fun(9, 6,
// 3) for 15. An initial value of false counts as none.
Value reduce(const std::function<Value(const Value &, const Value &, int64_t)> &fun, const Value &list, const Value &initial)
{
	int64_t from = initial ? 1 : 2;
	Value sum = initial ? initial : list.at(1);
	for (int64_t i = from; i <= static_cast<int64_t>(list.size()); i++)
		sum = fun(sum, list.at(i), i);
	return sum;
}

// True when there are no values to test.
bool all(const Holds &fn, const ValueList &values)
{
	for (const Value &value : values) {
		if (!value)
			return true;
		if (!fn(value))
			return false;
	}
	return true;
}

bool any(const Holds &fn, const ValueList &values)
{
	return !find(1, fn, values).isNothing();
}

Value find(size_t n, const Holds &fn, const ValueList &values)
{
	Value found = Value::list();
	for (const Value &value : values) {
		if (!value || found.size() == n)
			break;
		if (fn(value))
			found.push(value);
	}
	return n == 1 ? found.at(1) : found;
}

Value range(int64_t last)
{
	return range(1, static_cast<double>(last));
}

// Counts down with a negative step; the list is empty when first already lies beyond last.
Value range(double first, double last, double step)
{
	if (step == 0)
		throw std::invalid_argument("a range needs a step");
	Value list = Value::list();
	// Each number is worked out from first, not from the one before, so that rounding errors don't
	// add up.
	for (int64_t i = 0; step > 0 ? first + double(i) * step <= last : first + double(i) * step >= last; i++) {
		double number = first + double(i) * step;
		list.push(number == double(int64_t(number)) ? Value(int64_t(number)) : Value(number));
	}
	return list;
}

// An answer of nothing is not kept, so the function is asked again for that key.
Value Memorized::operator()(const Value &key)
{
	if (auto found = known_.find(key); found != known_.end())
		return found->second;
	Value value = func_(key);
	if (!value.isNothing())
		known_.emplace(key, value);
	return value;
}

ReuseCoroutine::Outcome ReuseCoroutine::call(const std::function<Value()> &f)
{
	if (isDead_ || isRunning_)
		return {false, isDead_ ? "cannot resume dead coroutine" : "cannot resume non-suspended coroutine"};
	if (!f) {
		isDead_ = true;
		return {true, {}};
	}
	// Set while f runs, so that a call from inside f is refused instead of nested.
	isRunning_ = true;
	Outcome outcome{true, {}};
	try {
		outcome.result = f();
	} catch (...) {
		outcome = {false, currentError()};
		isDead_ = true;
	}
	isRunning_ = false;
	return outcome;
}

} // namespace game::util
