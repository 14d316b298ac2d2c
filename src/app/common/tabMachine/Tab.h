#pragma once

#include "engine/base/Value.h"

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class vandoContext;
using Context = vandoContext;
struct Exception;
using Arguments = std::span<const Value>;

template <class T> struct IsVector : std::false_type {};
template <class T> struct IsVector<std::vector<T>> : std::true_type {};

// Any copyable thing as a Value and back: numbers, texts and records as they are, the rest as a handle.
template <class T> Value pack(T &&thing)
{
	if constexpr (std::is_constructible_v<Value, T &&> && !IsVector<std::remove_cvref_t<T>>::value)
		return Value(std::forward<T>(thing));
	else
		return Value::handle(std::decay_t<T>(std::forward<T>(thing)));
}

template <class T> T unpack(const Value &value)
{
	if constexpr (std::is_same_v<T, Value>)
		return value;
	else if constexpr (std::is_same_v<T, bool>)
		return value.toBool();
	else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
		return static_cast<T>(value.toWhole());
	else if constexpr (std::is_floating_point_v<T>)
		return static_cast<T>(value.toReal());
	else if constexpr (std::is_same_v<T, std::string>)
		return value.toText();
	else if constexpr (std::is_same_v<T, std::string_view>)
		return value.text();
	else {
		const T *held = value.as<T>();
		return held ? *held : T();
	}
}

extern const Value noValue;
Exception &exceptionOf(const Value &value); // what a catch step was given

// The agreed handler of what only waits: it keeps a context, or a step, until somebody stops it.
struct EmptyEvent {};

// One entry of a step table: a function, or the number of an updateInterval.
//
// Functions take the context first, if they want it, then as many of the arguments as they like, each
// in the type they like: [](Context &c, std::string word, int count) {}. What was not given is empty.
// An update gets the seconds passed, an event the message, a catch the Exception; the last two answer
// true when they took it.
class Step {
public:
	using Run = std::function<Value(Context &, Arguments)>;

	Step(double seconds) : interval(seconds) {}
	Step(EmptyEvent) : isEmptyEvent(true) {}
	template <class F, std::enable_if_t<std::is_class_v<F> && !std::is_same_v<F, Step>, int> = 0> Step(F function)
		: run(adapt(std::move(function), &F::operator()))
	{
	}
	// listed by STEPS: methods, and constants such as updateInterval
	template <class C, class R, class... A> static Step of(R (C::*method)(A...))
	{
		return Run([method](Context &c, Arguments given) {
			auto call = [&](A... a) -> R { return (static_cast<C &>(c).*method)(std::forward<A>(a)...); };
			return invoke<R, A...>(call, given, std::index_sequence_for<A...>());
		});
	}
	static Step of(const double *seconds) { return *seconds; }
	static Step of(const EmptyEvent *) { return EmptyEvent(); }

	Run run;
	double interval = 0;
	bool isEmptyEvent = false;

private:
	Step(Run function) : run(std::move(function)) {}

	template <class T> static decltype(auto) argument(Arguments given, size_t i)
	{
		const Value &value = i < given.size() ? given[i] : noValue;
		using Plain = std::remove_cvref_t<T>;
		if constexpr (std::is_same_v<Plain, Arguments>)
			return given;
		else if constexpr (std::is_same_v<Plain, Exception>)
			return (exceptionOf(value));
		else if constexpr (std::is_same_v<Plain, Value>)
			return (value);
		else
			return unpack<Plain>(value);
	}
	template <class R, class... A, class F, size_t... I>
	static Value invoke(F &function, Arguments given, std::index_sequence<I...>)
	{
		if constexpr (std::is_void_v<R>) {
			function(argument<A>(given, I)...);
			return {};
		} else {
			return pack(function(argument<A>(given, I)...));
		}
	}
	template <class F, class R, class... A> static Run wrap(F function)
	{
		return [function = std::move(function)](Context &, Arguments given) mutable {
			return invoke<R, A...>(function, given, std::index_sequence_for<A...>());
		};
	}
	template <class F, class R, class C, class... A> static Run wrapWithContext(F function)
	{
		return [function = std::move(function)](Context &c, Arguments given) mutable {
			auto call = [&](A... a) -> R { return function(static_cast<C &>(c), std::forward<A>(a)...); };
			return invoke<R, A...>(call, given, std::index_sequence_for<A...>());
		};
	}
	template <class F, class O, class R> static Run adapt(F function, R (O::*)() const)
	{
		return wrap<F, R>(std::move(function));
	}
	template <class F, class O, class R> static Run adapt(F function, R (O::*)()) { return wrap<F, R>(std::move(function)); }
	template <class F, class O, class R, class A, class... B> static Run adapt(F function, R (O::*)(A, B...) const)
	{
		if constexpr (std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
					  !std::is_same_v<A, Exception &>)
			return wrapWithContext<F, R, std::remove_reference_t<A>, B...>(std::move(function));
		else
			return wrap<F, R, A, B...>(std::move(function));
	}
	template <class F, class O, class R, class A, class... B> static Run adapt(F function, R (O::*)(A, B...))
	{
		return adapt<F>(std::move(function), static_cast<R (O::*)(A, B...) const>(nullptr));
	}
};

// The six things that may stand beside a step or child (s1_event, tab2_final) or in the table itself (final).
enum class StepLabel : uint8_t { update, updateInterval, tick, event, catch_, final, none };
using Labels = std::array<const Step *, 6>;

// The steps of a table and who follows whom, worked out once. Never changed afterwards.
class StepTable {
public:
	struct Entry {
		Entry(std::string_view key, Step what) : name(key), step(std::move(what)) {}
		std::string name;
		mutable Step step;                 // an initializer list gives only constants: it is moved out of them
		std::string_view stem;             // "s" of "s12", "s1" of "s1_event"
		int64_t number = -1;               // 12 of "s12"
		StepLabel label = StepLabel::none; // event of "s1_event"
		bool isPlain = true;               // spelled as one would count: s2, not s02
		const Entry *next = nullptr;
		bool hasLabels = false;
		Labels labels{};
	};

	StepTable(std::initializer_list<Entry> entries, const StepTable *base = nullptr);
	StepTable(const StepTable &) = delete;

	const Entry *find(std::string_view name) const;
	const Entry *successor(std::string_view name) const; // s2 of "s1", tab1 of "tab"
	bool labelsOf(std::string_view name, Labels &found) const;
	const Step *own(StepLabel label) const { return own_[static_cast<size_t>(label)]; }

private:
	std::vector<Entry> entries_;
	Labels own_{};
	bool hasLabels_ = false;
};

// What a context runs: steps built in place, a class that lists its steps, or a flow (Flow.h).
//
//	Tab{{"s1", [](Context &c) { c.call("s2", g_t::delay(0.5)); }},
//		{"s3", [this] { showResult(); }},
//		{"final", [this] { unlock(); }}}
//
// s2 follows s1, and s3 what was called as "s2". Cheap to copy; an empty one ends at once.
class Tab {
public:
	using Make = std::function<vandoContext *()>;

	Tab() = default;
	Tab(std::initializer_list<StepTable::Entry> entries);
	Tab(std::shared_ptr<const StepTable> table, Make make) : table_(std::move(table)), make_(std::move(make)) {}

	// a class that lists its steps, made anew for each call with these arguments
	template <class C, class... A> static Tab of(A... arguments);
	template <class C> Tab class_() const; // the same steps, run by contexts of this class

	explicit operator bool() const { return table_ || make_; }
	const std::shared_ptr<const StepTable> &table() const { return table_; }
	const Make &maker() const { return make_; }

private:
	std::shared_ptr<const StepTable> table_;
	Make make_;
};

// A Tab of which one knows what it puts out, for flows that await it.
template <class T> class TabOf : public Tab {
public:
	TabOf() = default;
	TabOf(Tab tab) : Tab(std::move(tab)) {}
};

} // namespace game
