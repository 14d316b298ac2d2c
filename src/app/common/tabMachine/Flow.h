#pragma once

#include "app/common/tabMachine/vandoContext.h"

#include <coroutine>
#include <exception>

namespace game {

class FlowContext;

struct ThisContext {};
inline constexpr ThisContext thisContext; // Context &c = co_await thisContext;

// The running part of a flow, for all types of results. Destroying it ends the coroutine.
struct FlowPromise {
	FlowContext *context = nullptr;
	std::exception_ptr error;

	std::suspend_always initial_suspend() noexcept { return {}; }
	std::suspend_always final_suspend() noexcept { return {}; }
	void unhandled_exception() { error = std::current_exception(); }

	template <class T> struct Awaiter {
		FlowPromise &flow;
		Ref<vandoContext> child;
		bool await_ready() const { return flow.mayGoOn(child); }
		void await_suspend(std::coroutine_handle<>) const { flow.await(child); }
		T await_resume() const
		{
			if constexpr (std::is_same_v<T, ValueList>) {
				ValueList outputs;
				for (size_t i = 1; child.get() && i <= child->getOutputs().size(); i++)
					outputs.push_back(child->getOutputs().at(static_cast<int64_t>(i)));
				return outputs;
			} else if constexpr (!std::is_void_v<T>) {
				return child.get() ? unpack<T>(child->getOutputs().at(1)) : T();
			}
		}
	};
	struct Self {
		vandoContext &context;
		bool await_ready() const noexcept { return true; }
		void await_suspend(std::coroutine_handle<>) const noexcept {}
		vandoContext &await_resume() const noexcept { return context; }
	};

	Self await_transform(ThisContext) { return {self()}; }
	Awaiter<ValueList> await_transform(Call call) { return {*this, std::move(call.context)}; }
	template <class T> Awaiter<T> await_transform(CallOf<T> call) { return {*this, std::move(call.context)}; }
	// without a name of its own: co_await g_t::delay(0.5)
	Awaiter<ValueList> await_transform(const Tab &tab) { return {*this, self().call("await", tab).context}; }
	template <class T> Awaiter<T> await_transform(const TabOf<T> &tab) { return {*this, self().call("await", tab).context}; }
	template <class T> Awaiter<T> await_transform(Flow<T> flow) { return {*this, self().call("await", std::move(flow)).context}; }

	vandoContext &self() const;
	bool mayGoOn(const Ref<vandoContext> &child) const;
	void await(const Ref<vandoContext> &child);
	void giveOut(Value result);
};

struct FlowFrame {
	FlowFrame() = default;
	FlowFrame(std::coroutine_handle<> h, FlowPromise *p) : handle(h), promise(p) {}
	FlowFrame(FlowFrame &&other) noexcept
		: handle(std::exchange(other.handle, nullptr)), promise(std::exchange(other.promise, nullptr))
	{
	}
	FlowFrame &operator=(FlowFrame &&other) noexcept
	{
		std::swap(handle, other.handle);
		std::swap(promise, other.promise);
		return *this;
	}
	~FlowFrame()
	{
		if (handle)
			handle.destroy();
	}
	std::coroutine_handle<> handle;
	FlowPromise *promise = nullptr;
};

template <class T> struct FlowPromiseOf : FlowPromise {
	void return_value(T result) { giveOut(pack(std::move(result))); }
};
template <> struct FlowPromiseOf<void> : FlowPromise {
	void return_void() {}
};

// A sequence that waits, written from top to bottom. It runs as one context, started with call():
//
//	Flow<> VisitMainView::tabPresent(Context &c, VisitResult result)
//	{
//		co_await g_t::delay(0.5);
//		co_await c.call("story", visits::tellStory(result));
//	}
//	c.call("present", flow(this, &VisitMainView::tabPresent, result));
//
// Stopping the context ends its children, then destroys the flow's locals. Arguments are taken by value,
// never by reference. A child that failed or was stopped gives an empty result, and the flow goes on;
// an error in the flow itself ends it, after it went to the catch handlers.
// GCC 12 has faults here, so keep lines with co_await simple. Write lists in braces (Tab{{...}}, Value::list({...})) and choices
// with ?: on a line before it. Put its result into a variable before an if, while or switch tests it: a co_await inside the
// condition compiles without a warning, and then the program crashes.
template <class T = void> class [[nodiscard]] Flow {
public:
	using Result = T;
	struct promise_type : FlowPromiseOf<T> {
		Flow get_return_object() { return Flow(FlowFrame(std::coroutine_handle<promise_type>::from_promise(*this), this)); }
	};

	explicit Flow(FlowFrame made) : frame(std::move(made)) {}
	operator TabOf<T>() &&; // runs once
	operator Tab() && { return static_cast<Flow &&>(*this).operator TabOf<T>(); }

	FlowFrame frame;
};

// The context of one flow. It keeps the function that made the flow, whose captures the flow may use.
class FlowContext : public vandoContext {
public:
	using Starter = std::function<FlowFrame(vandoContext &)>;
	static Tab tab(Starter starter, Life owner = {}, bool isOwned = false);

	FlowContext(Starter starter, Life owner, bool isOwned)
		: starter_(std::move(starter)), owner_(std::move(owner)), isOwned_(isOwned)
	{
	}

	// Keeps the memory of the object whose method runs. The flow's locals may still use it while they are destroyed.
	template <class C> void keep(C *object)
	{
		if constexpr (std::is_base_of_v<vandoContext, C>)
			kept_ = Value::handle(Ref<vandoContext>(object));
		else if constexpr (requires { object->node.life(), object->weak_from_this(); }) // a view
			kept_ = Value::handle(std::pair(Ref(&object->node), object->weak_from_this().lock()));
	}

private:
	friend struct FlowPromise;
	void begin(Arguments) override;
	void onFinalize() override;
	void onSubStopped(vandoContext &sub) override;
	void resume();
	void drop();

	Value kept_;
	Starter starter_;
	Life owner_;
	bool isOwned_, isRunning_ = false;
	FlowFrame frame_;
	Ref<vandoContext> awaited_;
};

// A Tab that runs a function which makes a flow, as often as it is called.
template <class F, class T = typename std::invoke_result_t<F, vandoContext &>::Result> TabOf<T> flow(F starter)
{
	return FlowContext::tab([starter = std::move(starter)](vandoContext &c) mutable { return std::move(starter(c).frame); });
}

// The same for a method of something that may end earlier: the flow then goes no further.
template <class C, class D, class T, class... P, class... A>
TabOf<T> flow(C *object, Flow<T> (D::*method)(vandoContext &, P...), A... arguments)
{
	auto starter = [=](vandoContext &c) {
		static_cast<FlowContext &>(c).keep(object);
		return std::move((object->*method)(c, arguments...).frame);
	};
	if constexpr (std::is_base_of_v<Owner, C>)
		return FlowContext::tab(starter, object->life(), true);
	else
		return FlowContext::tab(starter);
}

template <class T> Flow<T>::operator TabOf<T>() &&
{
	auto held = std::make_shared<FlowFrame>(std::move(frame));
	return FlowContext::tab([held](vandoContext &) { return std::move(*held); });
}

template <class T> CallOf<T> vandoContext::call(std::string_view name, Flow<T> flow)
{
	return call(name, TabOf<T>(std::move(flow)));
}

template <class F, class T> CallOf<T> vandoContext::call(std::string_view name, F starter)
{
	return call(name, game::flow(std::move(starter)));
}

} // namespace game
