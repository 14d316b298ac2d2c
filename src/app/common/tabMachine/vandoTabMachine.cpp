/*
 * Starts and stops a tree of contexts and handles the errors that its step functions throw. A step
 * runs through _pcall under guarded, which pushes its context on _contextStack. When it throws,
 * _onError works on that stack before the entry is popped, offers the error to the catch handlers,
 * and passes what they leave to _onUnCaughtException. installTab has to come before start, because
 * without a root, or with one that has been stopped, _start runs nothing.
 */
#include "app/common/tabMachine/vandoTabMachine.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"

namespace game {

namespace {

Exception currentException()
{
	Exception e;
	e.errorMsg = e.pexErrorMsg = currentError();
	e.pexStackTrace = throwTrace();
	return e;
}

} // namespace

// hasDirector() is asked first, so director() is not called while there is none.
bool SchedulerObject::isUsingDirectorScheduler() const
{
	return hasDirector() && scheduler_ == &director().scheduler();
}

std::shared_ptr<SchedulerObject> vandoTabMachine::createSystemScheduler()
{
	return std::make_shared<SchedulerObject>(&director().scheduler(), &director().actions());
}

std::function<void()> gVSDebugXpCall;

vandoTabMachine::vandoTabMachine() : vandoTabMachine(createSystemScheduler()) {}

vandoTabMachine::vandoTabMachine(std::shared_ptr<SchedulerObject> scheduler) : _scheduler(std::move(scheduler)) {}

vandoTabMachine::~vandoTabMachine()
{
	stop();
}

void vandoTabMachine::installTab(const Tab &tab)
{
	// A tab without a maker is a bare table of steps and runs in a plain context; a class's tab
	// makes its own.
	_rootContext = tab.maker() ? tab.maker()() : new vandoContext;
	_rootContext->tm = this;
	_rootContext->_name = "root";
	_rootContext->_isRoot = true;
	_rootContext->_installTab(tab);
}

void vandoTabMachine::_start(Arguments arguments)
{
	if (_debugger)
		_debugger->onMachineStart(*this);
	// This reference keeps the root alive while its steps run, even if one of them installs
	// another tab.
	Ref<vandoContext> root = _rootContext;
	if (!root.get() || root->isStopped())
		return;
	// Set before the first step, so that the steps already see isRunning() as true.
	_isRunning = true;
	root->_prepareEnter();
	root->begin(arguments);
}

void vandoTabMachine::stop()
{
	if (Ref<vandoContext> root = _rootContext; root.get())
		root->stop();
}

bool vandoTabMachine::notify(const Value &message, int level)
{
	Ref<vandoContext> root = _rootContext;
	return root.get() && root->notify(message, level);
}

Ref<vandoContext> vandoTabMachine::getObject(std::string_view path) const
{
	return _rootContext.get() ? _rootContext->getObject(path) : nullptr;
}

void vandoTabMachine::setScheduler(const std::shared_ptr<SchedulerObject> &scheduler)
{
	_scheduler = scheduler;
	if (_rootContext.get())
		_rootContext->setScheduler(scheduler);
}

// The set holds the names that have a successor, not the successors. For ("s", 3) it gets s, s0,
// s1 and s2, so the last step reached by counting is s3.
void vandoTabMachine::addNextSubCache(std::string_view prefix, int n)
{
	std::string stem(prefix);
	_nextSubCache.insert(stem);
	for (int i = 0; i < n; i++)
		_nextSubCache.insert(stem + std::to_string(i));
}

// A step gets ten arguments at most: three stay three, of twelve the last two are dropped. When
// the step throws, guarded deals with the error and the caller gets an empty Value.
Value vandoTabMachine::_pcall(vandoContext &target, const Step &step, vandoContext &self, Arguments arguments)
{
	constexpr size_t most = 10;
	Ref<vandoContext> held(&self); // whose table has the function that runs
	Value result;
	guarded(target, [&] { result = step.run(self, arguments.first(std::min(most, arguments.size()))); });
	return result;
}

// ---- errors

// Called while the guarded call that failed still stands on the stack. The stack falls into parts, each
// one path down the tree; each part's innermost context may catch, and one that doesn't is reported.
void vandoTabMachine::_onError(vandoContext &target)
{
	if (gVSDebugXpCall)
		gVSDebugXpCall();
	Exception e = currentException();
	bool caught = true;
	// A copy, so that guarded calls made by the handlers cannot shift the entries that the loop
	// still has to visit.
	std::vector<vandoContext *> stack = _contextStack;
	for (size_t top = stack.size(); top > 0;) {
		size_t i = top - 1;
		vandoContext &first = i == stack.size() - 1 ? target : *stack[i];
		// Goes down while the entry below is the same context or the parent of this one. With
		// root, a, b, x, y on the stack, where b is under a but x is not under b, y is offered the
		// error first and then b.
		for (; i > 0 && (stack[i - 1] == stack[i] || stack[i - 1] == stack[i]->cameFrom_); i--) {
		}
		top = i;
		if (&first == &target && first._isNotifyStopped)
			log("dropped: " + e.errorMsg + " in " + first.path() + ", which has ended");
		// Each part is asked, even after another has caught the error. Parts that did not catch it
		// add their stacks to one exception, so a single report covers them all.
		if (!first._throwException(e)) {
			_addContextException(e, first);
			caught = false;
		}
	}
	if (!caught)
		_onUnCaughtException(e);
}

// Goes straight to the report without asking the handlers again, so a failing handler cannot set
// off another search.
void vandoTabMachine::_onErrorInCatch(vandoContext &context)
{
	Exception e = currentException();
	_addContextException(e, context);
	_onUnCaughtException(e);
}

void vandoTabMachine::_addContextException(Exception &e, vandoContext &context)
{
	// Overwritten by each further part, so the heading of the report names the last one that did
	// not catch, while tabStacks keeps them all.
	e.pcName = context._pcName();
	e.pcAction = context._pc.action;
	auto &stack = e.tabStacks.emplace_back();
	// Climbs by keptParent_ rather than _p, so that a context already unlinked from its parent
	// still shows where it came from. The innermost comes first.
	for (vandoContext *at = &context; at; at = at->keptParent_.get())
		stack.push_back(
			{at->_name, at->_nickName, at->className() ? at->className() : "", at->_pcName(), std::string(at->_pc.action)});
}

std::string vandoTabMachine::prettyStr(const std::vector<std::vector<Exception::StackEntry>> &tabStacks)
{
	std::string text = "{\n";
	for (size_t i = 0; i < tabStacks.size(); i++) {
		text += "    [" + std::to_string(i + 1) + "] = {\n";
		// A full line reads login(GameLogin)[nick]:s1,action. Empty pieces are left out with their
		// brackets, and the step's name is left out too when there is no action.
		for (auto &entry : tabStacks[i]) {
			text += "        " + entry.name;
			if (!entry.className.empty())
				text += "(" + entry.className + ")";
			if (!entry.nickName.empty())
				text += "[" + entry.nickName + "]";
			if (!entry.pcAction.empty())
				text += ":" + entry.pcName + "," + entry.pcAction;
			text += "\n";
		}
		text += "    }\n";
	}
	return text + "}";
}

void vandoTabMachine::_onUnCaughtException(const Exception &e)
{
	// A child of the root named "report" can carry values for the report: its tree is printed as
	// reportVals.
	Ref<vandoContext> values = _rootContext.get() ? _rootContext->getSub("report") : nullptr;
	std::string text = "==== errorMsg ====\n" + (e.errorMsg.empty() ? "no errorMsg" : e.errorMsg);
	text += "\n\n==== reportVals ====\n" + (values.get() ? values->getTreeMsg() : "no reportVals");
	std::string where = "\n\n==== tabStacks ====\n" + (e.tabStacks.empty() ? "no tabStacks" : prettyStr(e.tabStacks));
	where += "\n\n==== pexStackTrace ====\n" + (e.pexStackTrace.empty() ? "no pexStackTrace" : e.pexStackTrace);
	// Logged before the callbacks run, so the entry exists even if one of them throws.
	reportTrouble("uncaught exception: " + e.errorMsg + " at " + e.pcName + "," + e.pcAction + where);
	text += where;
	text += "\n\n==== tabTreeInfo ====\n" + (_rootContext.get() ? _rootContext->getTreeMsg() : "");
	// This runs inside the catch block of guarded. An error that escaped from here would skip its
	// pop_back and leave a stale context on the stack.
	try {
		if (onReport)
			onReport(e.errorMsg, text);
		// Once the alert answers true it is cleared, and later errors go only to the log and
		// onReport.
		if (onAlert && onAlert("出错了,测试使用,请截图", text, "下次不再显示", "确定"))
			onAlert = {};
	} catch (...) {
		reportTrouble("a report of an error failed: " + currentError());
	}
}

// ---- the printing debugger

void tabDebugger::onMachineStart(vandoTabMachine &)
{
	log("start machine");
}

// The step follows the path after a dot, so s1 gives a line that ends in .s1. onTabCall does the
// same with the child's name.
void tabDebugger::onContextStart(vandoContext &context, std::string_view step)
{
	log("start \t" + context.path() + "." + std::string(step));
}

void tabDebugger::onTabCall(vandoContext &context, std::string_view name, const Tab &)
{
	log("call \t" + context.path() + "." + std::string(name));
}

void tabDebugger::onContextStop(vandoContext &context)
{
	log("stop \t" + context.path());
}

void tabDebugger::onContextException(vandoContext &context, const Exception &)
{
	log("throw exception \t" + context.path());
}

} // namespace game
