#pragma once

#include "app/common/tabMachine/SchedulerObject.h"
#include "app/common/tabMachine/vandoContext.h"

#include <unordered_set>

namespace game {

// Told of everything that a machine does; tabDebugger itself writes a line for each to the log.
class tabDebugger {
public:
	virtual ~tabDebugger() = default;
	virtual void onMachineStart(vandoTabMachine &machine);
	virtual void onContextStart(vandoContext &context, std::string_view step);
	virtual void onTabCall(vandoContext &context, std::string_view name, const Tab &tab);
	virtual void onContextStop(vandoContext &context);
	virtual void onContextException(vandoContext &context, const Exception &exception);
};

extern std::function<void()> gVSDebugXpCall; // a debugger's, which may stop there: first of all at each error of a flow

// Runs a tree of contexts. Every function of a step table is called under its guard, so that an error
// goes to the catch handlers and, when none takes it, into a report; a table of steps goes on, a coroutine ends.
//
// The game has one, made by the root flow. It must outlive what it runs; its end stops the tree.
class vandoTabMachine {
public:
	vandoTabMachine(); // on the director's clock
	explicit vandoTabMachine(std::shared_ptr<SchedulerObject> scheduler);
	~vandoTabMachine();
	vandoTabMachine(const vandoTabMachine &) = delete;

	void installTab(const Tab &tab);
	template <class... A> void start(const A &...arguments)
	{
		const Value given[sizeof...(A) + 1] = {pack(arguments)...};
		_start({given, sizeof...(A)});
	}
	void stop();
	bool isRunning() const { return _isRunning; }
	bool notify(const Value &message, int level = vandoContext::allLevels);
	const Value &getOutputs() const { return _outputs; } // of the root, once it has ended
	const Ref<vandoContext> &root() const { return _rootContext; }
	Ref<vandoContext> getObject(std::string_view path) const;

	void setDebugger(tabDebugger *debugger) { _debugger = debugger; } // before start
	tabDebugger *getDebugger() const { return _debugger; }
	void setScheduler(const std::shared_ptr<SchedulerObject> &scheduler);
	const std::shared_ptr<SchedulerObject> &getScheduler() const { return _scheduler; }
	static std::shared_ptr<SchedulerObject> createSystemScheduler();
	void setIsLightMode(bool light) { _isLightMode = light; } // of the root: see vandoContext; before start

	// Names whose successors are spelled as one counts, whatever else a table holds: s1 to s30 for ("s", 30).
	void addNextSubCache(std::string_view prefix, int n);
	bool hasNextSubCache(std::string_view name) const
	{
		return !_nextSubCache.empty() && _nextSubCache.contains(std::string(name));
	}

	// Calls a function for a context; an error in it is dealt with here, and false returned.
	template <class F> bool guarded(vandoContext &target, F &&function)
	{
		Ref<vandoContext> held(&target);
		_contextStack.push_back(&target);
		bool well = true;
		try {
			function();
		} catch (...) {
			well = false;
			_onError(target);
		}
		_contextStack.pop_back();
		return well;
	}
	Value _pcall(vandoContext &target, const Step &step, vandoContext &self, Arguments arguments);

	bool debug = false; // waits and loops get nicknames, which dumps and reports show

	// Reports an error that no handler took: to these, and to the log.
	std::function<void(const std::string &errorMsg, const std::string &text)> onReport; // the crash reporter
	// An alert on the device, for developers: true when they want no further one.
	std::function<bool(const std::string &title, const std::string &text, const std::string &noMore, const std::string &yes)>
		onAlert;
	static std::string prettyStr(const std::vector<std::vector<Exception::StackEntry>> &tabStacks);

private:
	friend class vandoContext;
	void _start(Arguments arguments);
	void _onError(vandoContext &target);
	void _onErrorInCatch(vandoContext &context);
	void _addContextException(Exception &e, vandoContext &context);
	void _onUnCaughtException(const Exception &e);

	bool _isRunning = false, _isLightMode = false;
	Ref<vandoContext> _rootContext;
	Value _outputs;
	tabDebugger *_debugger = nullptr;
	std::shared_ptr<SchedulerObject> _scheduler;
	std::vector<vandoContext *> _contextStack; // the contexts of the guarded calls now running
	std::unordered_set<std::string> _nextSubCache;
	uint64_t births_ = 0;
};

} // namespace game
