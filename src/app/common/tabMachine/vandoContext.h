#pragma once

#include "app/common/tabMachine/Tab.h"
#include "engine/node/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

class vandoTabMachine;
class SchedulerObject;
class tabDebugger;
using Names = std::vector<std::string>;

// An error on its way to a handler, or one that somebody threw with throw_().
struct Exception {
	struct StackEntry {
		std::string name, nickName, className, pcName, pcAction;
	};
	std::string errorMsg;
	bool isCustom = false;
	Value e;                              // what throw_() was given
	std::string pcName, pcAction, scName; // where the one stood that the search climbs to, and who it comes from
	std::string pexErrorMsg, pexStackTrace;
	std::vector<std::vector<StackEntry>> tabStacks; // one for each part of the tree that did not catch it
};

// What call() started. Flows await it: co_await c.call("s2", tab). Others may drop it.
struct Call {
	Ref<vandoContext> context; // none when nothing had to be started
	Value outputs() const;     // a list, or nothing
};
template <class T> struct CallOf : Call {}; // awaiting it gives a T: what the child put out, or an empty one
template <class C> struct CallTo : Call {   // call<GameLogin>("login").get(): the context itself, while somebody else keeps it
	C *get() const { return static_cast<C *>(context.get()); }
	C *operator->() const { return get(); }
};
template <class T> class Flow;

// One running instance of a Tab in the machine's tree, with its variables, children and timers.
//
// It ends by itself when nothing of its own runs, no child is left and its table has no update, tick or
// event; or when it, or one of its parents, is stopped. The step after its name then runs in its parent.
// What keeps a callback for a context drops it at that moment. A class derived from it lists its steps
// with STEPS and is started with call<Class>(name).
class vandoContext : public Owner {
public:
	vandoContext() = default;
	virtual ~vandoContext();

	Value v;               // variables; what children put out lands here
	std::string _name;     // the name it was called by
	std::string _nickName; // for dumps
	vandoTabMachine *tm = nullptr;
	void _nick(const char *name);          // sets it while the machine's debug switch is on
	vandoContext *p() const { return _p; } // the parent, while linked to it

	// Runs a step of this context's table, and those that follow it.
	template <class... A> void start(std::string_view step, const A &...arguments)
	{
		const Value given[sizeof...(A) + 1] = {pack(arguments)...};
		_start(step, {given, sizeof...(A)});
	}
	// Runs a table as a child: the arguments go to its s1, its outputs into these variables of v.
	template <class... A> Call call(std::string_view name, const Tab &tab, Names outputs = {}, const A &...arguments)
	{
		const Value given[sizeof...(A) + 1] = {pack(arguments)...};
		return _call(name, tab, std::move(outputs), {given, sizeof...(A)});
	}
	// Runs a class that lists its steps. Arguments go to its constructor, or else to its s1.
	template <class C, class... A>
		requires std::is_base_of_v<vandoContext, C>
	CallTo<C> call(std::string_view name, Names outputs = {}, const A &...arguments)
	{
		if constexpr (sizeof...(A) > 0 && std::is_constructible_v<C, const A &...>)
			return {_call(name, Tab::of<C>(arguments...), std::move(outputs), {})};
		else
			return {call(name, Tab::of<C>(), std::move(outputs), arguments...)};
	}
	template <class T, class... A>
	CallOf<T> call(std::string_view name, const TabOf<T> &tab, Names outputs = {}, const A &...arguments)
	{
		return {call(name, static_cast<const Tab &>(tab), std::move(outputs), arguments...)};
	}
	// Runs a flow, or a function that makes one: [this](Context &c) { return search(c); }. See Flow.h.
	template <class T> CallOf<T> call(std::string_view name, Flow<T> flow);
	template <class F, class T = typename std::invoke_result_t<F, vandoContext &>::Result>
	CallOf<T> call(std::string_view name, F starter);

	template <class... A> void output(const A &...values) { _output({pack(values)...}); }
	const Value &getOutputs() const { return _outputValues; } // a list, or nothing
	void break_();                                            // from a loop's body: ends the loop

	void stop();
	void stop(std::string_view name);             // every child of that name, oldest first
	void abort();                                 // stop, and no step follows
	void abort(std::string_view name);            // the newest of that name
	void stopAllSubs(std::string_view name = {}); // newest first
	bool isStopped() const { return _isStopped; }
	bool alive() const { return !_isStopped; }

	Ref<vandoContext> getSub(std::string_view name) const; // the newest of that name
	template <class C> Ref<C> getSub(std::string_view name) const { return Ref<C>(dynamic_cast<C *>(getSub(name).get())); }
	bool hasSub(std::string_view name) const;
	bool hasAnySub() const { return !subs_.empty(); }
	void forEachSub(const std::function<bool(vandoContext &)> &callback) const; // newest first, until true
	Ref<vandoContext> getObject(std::string_view path);                         // "a.b", "^.sibling"
	std::string getTreeMsg();                                                   // the tree from here, a line each; logged too

	// Messages within the tree, any Value; whoever answers true takes it. Levels: 1 is this context alone.
	static constexpr int allLevels = -1;
	bool notify(const Value &message, int level = allLevels);
	bool upwardNotify(const Value &message, int level = allLevels);
	void throw_(const Value &e); // offered to the catch handlers from here up; without one, nothing happens

	// Ends, as a child called name, when one child of each of these names has ended. Made before they are called.
	void join(const Names &names, std::string_view name, std::function<void()> callback = {});
	Tab tabWait(Names names, std::string name);
	Tab tabWaitStart(std::string name, bool ignoreCurSub = false);      // until a child of that name starts
	Tab tabProxy(std::string name = {}, bool stopHostWhenStop = false); // until this, or that child, has ended
	Tab tabProxyByPath(const std::string &path, bool stopHostWhenStop = false);
	void registerLifeTimeListener(std::string_view name, vandoContext &listener); // of children of that name
	void unregisterLifeTimeListener(std::string_view name, vandoContext &listener);
	virtual Ref<vandoContext> getHost() const { return {}; } // what a proxy stands for

	void _addProxy(vandoContext &proxy);
	void _removeProxy(vandoContext &proxy);

	// Bus messages, until this context ends.
	void registerMsg(std::string_view message, std::function<void(const Value &record)> handler);
	void registerMsgs(const Names &messages, const std::function<void(const Value &record)> &handler);
	void after(double seconds, std::function<void()> callback); // on its clock; it lives at least so long

	const std::shared_ptr<SchedulerObject> &getScheduler() const { return _scheduler; }
	virtual void setScheduler(const std::shared_ptr<SchedulerObject> &scheduler); // for the whole subtree
	void setDebugger(tabDebugger *debugger);
	void setIsLightMode(bool light);

	virtual const char *className() const { return nullptr; }
	std::string describe() const; // name(Class)[nickname]
	std::string path() const;

	// What a class may list in STEPS without defining it: it then lives until it is stopped.
	static constexpr EmptyEvent event{}, empty_event{};

protected:
	friend class vandoTabMachine;
	friend class Tab;
	template <class T> friend class engine::Ref;
	struct Entered;
	struct Listener;
	struct ProxyRecord;

	virtual void begin(Arguments arguments) { _start("s1", arguments); }
	virtual void onFinalize() {} // the children are gone, final handlers have not run
	virtual void onSubStopped(vandoContext &) {}

	void _start(std::string_view step, Arguments arguments);
	Call _call(std::string_view name, const Tab &tab, Names outputs, Arguments arguments);
	void _output(ValueList values);
	void _addEnterCount();
	void _decEnterCount();
	void _stopIfIdle();
	void _setPc(std::string_view action);
	void _setPc(std::string_view name, std::string_view action, vandoContext *holder = nullptr);
	Ref<vandoContext> _adopt(vandoContext *made, std::string_view name); // a child of this one, not yet linked
	void _enter(vandoContext &sub);
	void _stopSelf();

	vandoContext *_p = nullptr;
	Labels own_{};   // from its table; called with this context
	Labels label_{}; // from the parent's table, for the name it was called by; called with the parent

private:
	struct Position {
		Ref<vandoContext> holder; // none: this context
		std::string name;         // empty: "self"
		std::string_view action;
	};

	void addRef() { refs_++; }
	void dropRef()
	{
		if (--refs_ == 0)
			_unreferenced();
	}
	void _unreferenced();
	void _installTab(const Tab &tab);
	void _prepareEnter();
	void _createTickAndUpdateTimers();
	void _destroyTickAndUpdateTimers();
	void _update(double seconds);
	void _tick();
	void _runStep(const StepTable::Entry &step, Arguments arguments);
	void _runLabelled(const StepTable::Entry &step, Arguments arguments);
	void _checkNext(std::string_view name);
	void _stopUpdateTickNotify();
	void _stopSubs();
	void _stopLifeTimeRelation();
	void _finalize();
	void _detach();
	void _dispose();
	void _notifyStop();
	void _stopProxy();
	void _notifyLifeTimeEvent(const char *eventType, const std::string &name, vandoContext &target);
	bool _throwException(Exception &exception);
	bool _offer(const Step *handler, vandoContext *self, const Value &exception);
	void _passOutputs(const Value &values);
	const StepTable::Entry *_next(const StepTable::Entry *found, std::string_view after) const;
	std::string _pcName() const { return _pc.name.empty() ? "self" : _pc.name; }
	template <class F> void _walkUp(F visit);
	template <class F> void _walkDown(F visit) const;
	void _treeMsg(const std::string &prefix, std::string &text);
	size_t _indexOf(uint64_t birth) const; // the first child that is at least so young

	int refs_ = 0, _enterCount = 0;
	bool _isRoot = false, _isLightMode = false, _isBuried = false, _hasMsg = false, _isUnlinked = false;
	bool _isStopped = false, _isUpdateTickNotifyStopped = false, _isLifeTimeRelationStopped = false, _isFinalized = false,
		 _isDetached = false, _isDisposed = false, _isNotifyStopped = false,
		 _isProxyStopped = false;            // the stages of its end, each once
	Ref<vandoContext> keptParent_;           // until the end is complete, or a parent that keeps its child would stay for ever
	const vandoContext *cameFrom_ = nullptr; // the same, only to be compared
	std::vector<Ref<vandoContext>> subs_;    // oldest first
	uint64_t birth_ = 0, nextBirth_ = 0;     // in the order of the machine's contexts; of its neighbour when it left
	std::shared_ptr<const StepTable> _tab;
	const Step *_curSubCatchFun = nullptr;
	std::shared_ptr<SchedulerObject> _scheduler;
	uint64_t _updateTimer = 0, _tickTimer = 0;
	tabDebugger *_debugger = nullptr;
	Position _pc;
	Names _outputVars;
	Value _outputValues;
	std::vector<std::shared_ptr<Listener>> listeners_; // on children of this one, oldest first
	std::vector<std::shared_ptr<Listener>> listensTo_;
	std::vector<std::shared_ptr<ProxyRecord>> proxies_;
};

template <class C, class... A> Tab Tab::of(A... arguments)
{
	return Tab(std::shared_ptr<const StepTable>(std::shared_ptr<void>(), &C::stepTable()),
			   [... given = std::move(arguments)]() -> vandoContext * { return new C(given...); });
}

template <class C> Tab Tab::class_() const
{
	return Tab(table_, []() -> vandoContext * { return new C(); });
}

} // namespace game

// Stands once in a class derived from vandoContext (or from another such class, whose steps it inherits)
// and lists its steps: STEPS(GameLogin, s1, s2, s2_event, final). Names that are C++ words end in _.
#define STEPS(Class, ...) GAME_STEPS(Class, nullptr, __VA_ARGS__)
#define STEPS_ON(Class, Base, ...) GAME_STEPS(Class, &Base::stepTable(), __VA_ARGS__)
#define GAME_STEPS(Class, base, ...)                                                                                             \
	const char *className() const override                                                                                       \
	{                                                                                                                            \
		return #Class;                                                                                                           \
	}                                                                                                                            \
	GAME_STEP_TABLE(Class, base, __VA_ARGS__)
#define GAME_STEP_TABLE(Class, base, ...)                                                                                        \
	friend class ::game::Tab;                                                                                                    \
	friend class ::game::vandoContext;                                                                                           \
	static const ::game::StepTable &stepTable()                                                                                  \
	{                                                                                                                            \
		static const ::game::StepTable table({GAME_EACH(Class, __VA_ARGS__)}, base);                                             \
		return table;                                                                                                            \
	}
#define GAME_STEP(Class, name) {#name, ::game::Step::of(&Class::name)},
#define GAME_EACH(Class, ...) __VA_OPT__(GAME_EXPAND(GAME_EACH_1(Class, __VA_ARGS__)))
#define GAME_EACH_1(Class, name, ...) GAME_STEP(Class, name) __VA_OPT__(GAME_EACH_2 GAME_PAREN(Class, __VA_ARGS__))
#define GAME_EACH_2() GAME_EACH_1
#define GAME_PAREN ()
#define GAME_EXPAND(...) GAME_EXPAND3(GAME_EXPAND3(GAME_EXPAND3(__VA_ARGS__)))
#define GAME_EXPAND3(...) GAME_EXPAND2(GAME_EXPAND2(GAME_EXPAND2(__VA_ARGS__)))
#define GAME_EXPAND2(...) GAME_EXPAND1(GAME_EXPAND1(GAME_EXPAND1(__VA_ARGS__)))
#define GAME_EXPAND1(...) __VA_ARGS__
