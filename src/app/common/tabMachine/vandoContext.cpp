/*
 * Runs a tree of contexts, each working through a step table and holding the children that its
 * steps call. When a child ends, its outputs go into the parent's variables and the parent runs
 * the step that follows the child's name, or ends itself when nothing keeps it. Ending goes
 * through a fixed order of stages guarded by flags, so that an error in one stage can have the
 * others finished from the error path. Children are sorted by birth number, which lets walks go on
 * while the tree changes. Messages go down with notify and up with upwardNotify, and proxies bring
 * a context's outputs, rising messages and end to another place in the tree.
 */
#include "app/common/tabMachine/vandoContext.h"

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"

#include <set>

namespace game {

namespace {

constexpr const char *eventContextStop = "context_stop", *eventContextEnter = "context_enter",
					 *eventProxyAttached = "proxy_attached";

// Null means that there is no such label, and callers test for it.
const Step *at(const Labels &labels, StepLabel label)
{
	return labels[static_cast<size_t>(label)];
}

vandoContext *contextOf(const Value &value)
{
	auto *held = value.as<Ref<vandoContext>>();
	return held ? held->get() : nullptr;
}

bool isEvent(const Value &message, const char *type)
{
	return message["eventType"].text() == type;
}

} // namespace

Value Call::outputs() const
{
	// The reference outlives the end of the context, so outputs can be read afterwards. A call
	// that made no context gives nothing.
	return context.get() ? context->getOutputs() : Value();
}

// Keeps a context from ending, and its memory, while one of its own operations runs.
struct vandoContext::Entered {
	explicit Entered(vandoContext &c) : context(&c) { c._addEnterCount(); }
	// The last one to leave may end the context here. The reference is a member, so it is let go
	// only after this body has run.
	~Entered() { context->_decEnterCount(); }
	Entered(const Entered &) = delete;
	Ref<vandoContext> context;
};

struct vandoContext::Listener {
	// One record is shared by the target's listeners_ and the listener's listensTo_. The flag
	// tells a walk over a copied list to pass over a relation that has ended meanwhile.
	vandoContext *target, *listener; // both live: the relation ends with either
	std::string name;
	bool detached = false;
};

struct vandoContext::ProxyRecord {
	Ref<vandoContext> proxy;
	bool detached = false;
	const Value *passing = nullptr; // the message that goes up by it: one below its own host would send it round and round
};

vandoContext::~vandoContext()
{
	endLife();
}

void vandoContext::_unreferenced()
{
	// The posted callback holds a new reference. When that one goes, this runs again with
	// _isBuried set and deletes the context.
	if (wasWatched() && !_isBuried && hasDirector()) { // one of the callbacks it owns may be running
		_isBuried = true;
		director().later([self = Ref<vandoContext>(this)] {});
		return;
	}
	delete this;
}

// ---- the tree

size_t vandoContext::_indexOf(uint64_t birth) const
{
	// Relies on subs_ being sorted by birth, which _enter ensures. With births 3, 5 and 9, asking
	// for 5 gives 1, for 6 gives 2, and for 10 gives 3, the size.
	return std::lower_bound(subs_.begin(), subs_.end(), birth, [](auto &sub, uint64_t b) { return sub->birth_ < b; }) -
		   subs_.begin();
}

// Visits the children from the oldest to the newest. The walk remembers the child's birth number, not its index, so children may
// be added or removed meanwhile. Those that are added are visited too, with one exception: when the newest child is removed
// during its own visit, the walk ends there; else it would also stop the step that follows that child.
template <class F> void vandoContext::_walkUp(F visit)
{
	uint64_t next = 0;
	for (size_t i; (i = _indexOf(next)) < subs_.size();) {
		Ref<vandoContext> sub = subs_[i];
		if (visit(*sub))
			return;
		// With births 3, 5 and 9, a 5 that leaves during its visit has noted 9 as the next. A 9
		// that leaves has noted the highest number, which finds nothing and ends the walk.
		next = sub->_isUnlinked ? sub->nextBirth_ : sub->birth_ + 1;
	}
}

template <class F> void vandoContext::_walkDown(F visit) const
{
	// Each round takes the newest child born before the last one visited, so children added during
	// the walk are passed by.
	uint64_t last = ~uint64_t(0);
	for (size_t i; (i = _indexOf(last)) > 0;) {
		Ref<vandoContext> sub = subs_[i - 1];
		last = sub->birth_;
		if (visit(*sub))
			return;
	}
}

Ref<vandoContext> vandoContext::getSub(std::string_view name) const
{
	// The newest of several with one name wins. The parent check passes over children that have
	// ended but are still listed because this context is stopping.
	for (auto sub = subs_.rbegin(); sub != subs_.rend(); ++sub)
		if ((*sub)->_name == name && (*sub)->_p == this)
			return *sub;
	return {};
}

bool vandoContext::hasSub(std::string_view name) const
{
	return std::any_of(subs_.begin(), subs_.end(), [&](auto &sub) { return sub->_name == name; });
}

void vandoContext::forEachSub(const std::function<bool(vandoContext &)> &callback) const
{
	_walkDown(callback);
}

Ref<vandoContext> vandoContext::getObject(std::string_view path)
{
	Ref<vandoContext> at(this);
	// An empty path gives the context itself, and a part that isn't found ends the walk with null.
	while (!path.empty() && at.get()) {
		size_t dot = path.find('.');
		std::string_view part = path.substr(0, dot);
		at = part == "^" ? Ref<vandoContext>(_p) : at->getSub(part);
		path = dot == path.npos ? std::string_view() : path.substr(dot + 1);
	}
	return at;
}

std::string vandoContext::describe() const
{
	std::string text = _name;
	if (const char *name = className())
		text.append("(").append(name).append(")");
	if (!_nickName.empty())
		text.append("[").append(_nickName).append("]");
	return text;
}

void vandoContext::_nick(const char *name)
{
	if (tm->debug)
		_nickName = name;
}

std::string vandoContext::path() const
{
	// Goes by keptParent_, since _p is cleared when a context detaches while later stages of its
	// end may still need the full path.
	return keptParent_.get() ? keptParent_->path() + "." + describe() : describe();
}

std::string vandoContext::getTreeMsg()
{
	std::string text;
	_treeMsg("", text);
	return text;
}

void vandoContext::_treeMsg(const std::string &prefix, std::string &text)
{
	std::string line = prefix + describe();
	log(line);
	text.append("\n").append(line);
	for (auto &sub : subs_)
		sub->_treeMsg(prefix + " ", text);
}

// ---- life

void vandoContext::_setPc(std::string_view action)
{
	if (_isLightMode)
		return;
	if (_pc.holder.get())
		_pc.holder = nullptr;
	_pc.name.clear();
	_pc.action = action;
}

void vandoContext::_setPc(std::string_view name, std::string_view action, vandoContext *holder)
{
	if (_isLightMode)
		return;
	// throw_ reads the holder to raise an error in the child that is being notified rather than
	// here.
	_pc.holder = holder;
	_pc.name = name;
	_pc.action = action;
}

void vandoContext::_installTab(const Tab &tab)
{
	_tab = tab.table();
	if (!_tab)
		return;
	for (size_t i = 0; i < own_.size(); i++)
		own_[i] = _tab->own(static_cast<StepLabel>(i));
}

Ref<vandoContext> vandoContext::_adopt(vandoContext *made, std::string_view name)
{
	// The reference is taken first, so that the new context is owned before anything else can take
	// and drop one.
	Ref<vandoContext> sub(made);
	made->tm = tm;
	made->_p = this;
	made->keptParent_ = this;
	made->cameFrom_ = this;
	made->_name = name;
	return sub;
}

void vandoContext::_enter(vandoContext &sub)
{
	// Numbers grow across the whole machine, so appending keeps subs_ sorted. The child must be
	// listed before it prepares, because listeners told of it then may look for it.
	sub.birth_ = ++tm->births_;
	subs_.emplace_back(&sub);
	sub._prepareEnter();
}

void vandoContext::_prepareEnter()
{
	// Settings come from the parent, or from the machine for a context without one.
	_debugger = _p ? _p->_debugger : tm->_debugger;
	_scheduler = _p ? _p->_scheduler : tm->_scheduler;
	_isLightMode = _p ? _p->_isLightMode : tm->_isLightMode;
	_setPc("prepare");
	_createTickAndUpdateTimers();
	if (_p && !_p->listeners_.empty())
		_p->_notifyLifeTimeEvent(eventContextEnter, _name, *this);
}

void vandoContext::_createTickAndUpdateTimers()
{
	// A context whose updates were stopped must not get timers again, even if setScheduler reaches
	// it later.
	if (_isUpdateTickNotifyStopped || !_scheduler)
		return;
	if (at(own_, StepLabel::update) || at(label_, StepLabel::update)) {
		// The interval given beside the call wins over the one in the context's own table: with
		// 0.5 there and 1 here, updates come every 0.5.
		const Step *interval =
			at(label_, StepLabel::updateInterval) ? at(label_, StepLabel::updateInterval) : at(own_, StepLabel::updateInterval);
		_updateTimer =
			_scheduler->createTimer(*this, [this](double seconds) { _update(seconds); }, interval ? interval->interval : 0);
	}
	if (at(own_, StepLabel::tick) || at(label_, StepLabel::tick))
		_tickTimer = _scheduler->createTimer(*this, [this](double) { _tick(); }, 1);
}

void vandoContext::_destroyTickAndUpdateTimers()
{
	// The id is cleared as the timer goes, so a second call finds 0 and does nothing.
	if (_updateTimer)
		_scheduler->destroyTimer(std::exchange(_updateTimer, 0));
	if (_tickTimer)
		_scheduler->destroyTimer(std::exchange(_tickTimer, 0));
}

void vandoContext::_update(double seconds)
{
	if (_isStopped)
		return;
	_setPc("update");
	Entered entered(*this);
	const Value passed(seconds);
	if (auto *own = at(own_, StepLabel::update))
		tm->_pcall(*this, *own, *this, {&passed, 1});
	// The label belongs to the parent's table and runs on the parent. The own update may have
	// ended this context, which clears _p, so it is checked only now.
	if (auto *label = at(label_, StepLabel::update); label && _p)
		tm->_pcall(*this, *label, *_p, {&passed, 1});
}

void vandoContext::_tick()
{
	if (_isStopped)
		return;
	_setPc("tick");
	Entered entered(*this);
	if (auto *own = at(own_, StepLabel::tick))
		tm->_pcall(*this, *own, *this, {});
	if (auto *label = at(label_, StepLabel::tick); label && _p)
		tm->_pcall(*this, *label, *_p, {});
}

void vandoContext::_addEnterCount()
{
	// The count is frozen once the context is stopped, here and in _decEnterCount.
	if (!_isStopped)
		_enterCount++;
}

void vandoContext::_decEnterCount()
{
	if (_isStopped)
		return;
	_enterCount--;
	_stopIfIdle();
}

void vandoContext::_stopIfIdle()
{
	// Only a context's own update, tick and event steps keep it. Labels that the parent gave it
	// don't; the children made by _runLabelled stay because their count starts at 1.
	if (_enterCount <= 0 && subs_.empty() && !at(own_, StepLabel::update) && !at(own_, StepLabel::tick) &&
		!at(own_, StepLabel::event))
		_stopSelf();
}

void vandoContext::_start(std::string_view name, Arguments arguments)
{
	if (_isStopped || !_tab)
		return;
	Entered entered(*this);
	// A name without a step, or with one that can't run, is ignored.
	const StepTable::Entry *step = _tab->find(name);
	if (step && step->step.run)
		_runStep(*step, arguments);
}

// Each step runs the next one before its own end, which shows only in the order of final labels.
void vandoContext::_runStep(const StepTable::Entry &first, Arguments arguments)
{
	// Steps without a final label follow each other in this loop, not by recursion, so a long
	// chain doesn't deepen the stack. Only the first step gets the arguments.
	for (const StepTable::Entry *step = &first; step && !_isStopped; arguments = {}) {
		_setPc(step->name);
		if (_debugger)
			_debugger->onContextStart(*this, step->name);
		const Step *final = at(step->labels, StepLabel::final);
		if (step->hasLabels && (at(step->labels, StepLabel::update) || at(step->labels, StepLabel::tick) ||
								at(step->labels, StepLabel::event) || at(step->labels, StepLabel::catch_))) {
			// The next step isn't run here: it follows when the labelled child stops, through
			// _checkNext.
			_runLabelled(*step, arguments);
			return;
		}
		// A plain step must not use the catch label of a labelled step that is still running
		// further out, so it is put aside meanwhile.
		const Step *saved = std::exchange(_curSubCatchFun, nullptr);
		tm->_pcall(*this, step->step, *this, arguments);
		_curSubCatchFun = saved;
		const StepTable::Entry *next = _isStopped ? nullptr : _next(step->next, step->name);
		if (!final) {
			step = next;
			continue;
		}
		// With steps s1, s2 and s3 and a final on s2, the order is s1, s2, s3, then the final of
		// s2.
		if (next)
			_runStep(*next, {});
		tm->_pcall(*this, *final, *this, arguments);
		return;
	}
}

// The step gets a child of its own, which carries the labels and, when it waits, stays until it is stopped.
void vandoContext::_runLabelled(const StepTable::Entry &step, Arguments arguments)
{
	bool waits = at(step.labels, StepLabel::update) || at(step.labels, StepLabel::tick) || at(step.labels, StepLabel::event);
	Ref<vandoContext> sub = _adopt(new vandoContext, step.name);
	sub->label_ = step.labels;
	sub->_enterCount = 1; // it never ends by itself
	// The child is in the tree before the step runs, so the step can find it by its own name, as
	// HostWait::t1 does.
	_enter(*sub);
	sub->_setPc("start");
	const Step *saved = std::exchange(_curSubCatchFun, at(step.labels, StepLabel::catch_));
	tm->_pcall(*this, step.step, *this, arguments);
	_curSubCatchFun = saved;
	// A child made for a catch label alone ends now, which lets the next step follow at once.
	if (!waits)
		sub->stop();
}

// A machine may know a name's successor from the way one counts; what is spelled otherwise then doesn't follow.
const StepTable::Entry *vandoContext::_next(const StepTable::Entry *found, std::string_view after) const
{
	if (found && !found->isPlain && tm->hasNextSubCache(after))
		return nullptr;
	return found && found->step.run ? found : nullptr;
}

void vandoContext::_checkNext(std::string_view name)
{
	if (!_tab)
		return;
	if (auto *next = _next(_tab->successor(name), name)) {
		Entered entered(*this);
		_runStep(*next, {});
	}
}

Call vandoContext::_call(std::string_view name, const Tab &tab, Names outputs, Arguments arguments)
{
	if (_debugger)
		_debugger->onTabCall(*this, name, tab);
	if (_isStopped)
		return {};
	Entered entered(*this);
	_setPc(name, "call");
	// An empty tab counts as a call that is over already, so the following step runs right away.
	if (!tab) {
		_checkNext(name);
		return {};
	}
	Ref<vandoContext> sub = _adopt(tab.maker() ? tab.maker()() : new vandoContext, name);
	sub->_installTab(tab);
	// Labels come from the caller's table: a call named s2 picks up its s2_event, for example.
	if (_tab)
		_tab->labelsOf(name, sub->label_);
	sub->_outputVars = std::move(outputs);
	// Entering tells listeners about the child before its first step, so a proxy that waits for it
	// is attached in time for its outputs and messages.
	_enter(*sub);
	sub->begin(arguments);
	return {sub};
}

void vandoContext::_output(ValueList values)
{
	_outputValues = std::move(values);
	// A proxy may be added or removed while the values are passed on, so a copy is walked and
	// detached records are skipped.
	auto proxies = proxies_;
	for (auto proxy = proxies.rbegin(); proxy != proxies.rend(); ++proxy)
		if (!(*proxy)->detached)
			(*proxy)->proxy->_passOutputs(_outputValues);
}

void vandoContext::_passOutputs(const Value &values)
{
	if (values.isNothing()) {
		_outputValues = {};
		return;
	}
	// The table counts from 1. Its values go out through _output again, so that proxies of this
	// proxy get them too.
	ValueList list;
	for (size_t i = 1; i <= values.size(); i++)
		list.push_back(values.at(static_cast<int64_t>(i)));
	_output(std::move(list));
}

void vandoContext::break_()
{
	output("break");
	stop();
}

// ---- the end

void vandoContext::stop()
{
	// Takes effect at once, even while one of the context's steps is running; a second call does
	// nothing.
	if (!_isStopped)
		_stopSelf();
}

void vandoContext::stop(std::string_view name)
{
	if (_isStopped)
		return;
	Ref<vandoContext> self(this);
	// The name may be a view of the child's own, which can go away during the walk.
	std::string wanted(name);
	tm->guarded(*this, [&] {
		// This walk also meets children that are added on the way, so one with the same name,
		// started by the end of another, is stopped too.
		_walkUp([&](vandoContext &sub) {
			if (sub._p == this && sub._name == wanted) {
				_setPc(wanted, "stop_sub");
				sub.stop();
			}
			return false;
		});
	});
}

void vandoContext::abort()
{
	// Under the changed name the end no longer leads to the next step: s2 ends as "__aborts2", and
	// s3 isn't run. Listeners to the old name aren't told either, while the outputs are still
	// handed over.
	_name.insert(0, "__abort");
	stop();
}

void vandoContext::abort(std::string_view name)
{
	if (Ref<vandoContext> sub = getSub(name); sub.get())
		sub->abort();
}

void vandoContext::stopAllSubs(std::string_view name)
{
	if (_isStopped)
		return;
	Ref<vandoContext> self(this);
	std::string wanted(name);
	// An empty name means every child. The end of one may start a following step, whose child is
	// newer and therefore left running.
	_walkDown([&](vandoContext &sub) {
		if (wanted.empty() || sub._name == wanted) {
			_setPc(sub._name, "stop_sub");
			sub.stop();
		}
		return false;
	});
}

void vandoContext::_stopSelf()
{
	Ref<vandoContext> self(this);
	if (_debugger)
		_debugger->onContextStop(*this);
	_setPc("stop_self");
	// Set before all the stages, so that a stop asked for from within them returns at once.
	// Children end before the context's own final, which can still set outputs because _detach
	// hands them over later. The parent goes on in _notifyStop, and proxies end after that. The
	// parent pointers go last, since errors climb by keptParent_.
	_isStopped = true;
	_stopUpdateTickNotify();
	_stopSubs();
	_stopLifeTimeRelation();
	_finalize();
	_detach();
	_dispose();
	_notifyStop();
	_stopProxy();
	_p = nullptr;
	keptParent_ = nullptr;
}

void vandoContext::_stopUpdateTickNotify()
{
	if (std::exchange(_isUpdateTickNotifyStopped, true))
		return;
	_setPc("stop_update_and_tick");
	_destroyTickAndUpdateTimers();
}

// No child can come any more. An error in the end of one of them asks for the rest of this stage, and for
// those after it, from inside; so all are walked again, and those that have ended do nothing.
void vandoContext::_stopSubs()
{
	if (_isFinalized)
		return;
	_setPc("stop subs");
	// Since this context is stopped already, its children neither leave subs_ nor hand over
	// outputs nor start following steps as they end.
	auto subs = subs_;
	for (auto sub = subs.rbegin(); sub != subs.rend(); ++sub)
		(*sub)->stop();
}

void vandoContext::_stopLifeTimeRelation()
{
	if (std::exchange(_isLifeTimeRelationStopped, true))
		return;
	// The relation holds plain pointers, so both directions must be undone. Each round unregisters
	// the last record, which shortens the list, and the local copy keeps its name alive meanwhile.
	while (!listensTo_.empty()) {
		auto newest = listensTo_.back();
		newest->target->unregisterLifeTimeListener(newest->name, *this);
	}
	while (!listeners_.empty()) {
		auto newest = listeners_.back();
		unregisterLifeTimeListener(newest->name, *newest->listener);
	}
}

void vandoContext::_finalize()
{
	if (std::exchange(_isFinalized, true))
		return;
	_setPc("finalize");
	// The list is emptied before the children are let go, so code that runs as they are deleted
	// finds no half-cleared list.
	std::exchange(subs_, {}).clear();
	onFinalize();
	if (auto *own = at(own_, StepLabel::final))
		tm->_pcall(*this, *own, *this, {});
	// This needs _p, so it has to come before _detach.
	if (auto *label = at(label_, StepLabel::final); label && _p)
		tm->_pcall(*this, *label, *_p, {});
}

void vandoContext::_detach()
{
	if (std::exchange(_isDetached, true))
		return;
	_setPc("detach");
	if (_isRoot)
		tm->_outputs = _outputValues;
	if (!_p || _p->_isStopped)
		return;
	// Names and values are paired by place: with the names "ip" and "port", the first output
	// becomes ip and the second port.
	for (size_t i = 0; i < _outputVars.size(); i++)
		_p->v.set(_outputVars[i], _outputValues.at(static_cast<int64_t>(i) + 1));
	size_t place = _p->_indexOf(birth_);
	if (place < _p->subs_.size() && _p->subs_[place] == this) {
		_p->subs_.erase(_p->subs_.begin() + static_cast<ptrdiff_t>(place));
		_isUnlinked = true;
		// Noted for _walkUp, which may be visiting this child and can't find its place once it is
		// gone.
		nextBirth_ = place < _p->subs_.size() ? _p->subs_[place]->birth_ : ~uint64_t(0);
	}
	_p = nullptr;
}

void vandoContext::_dispose()
{
	if (std::exchange(_isDisposed, true))
		return;
	_setPc("dispose");
	endLife(); // whatever keeps a callback for this context drops it
	if (_hasMsg && gMessage)
		gMessage->remove(*this);
}

void vandoContext::_notifyStop()
{
	if (std::exchange(_isNotifyStopped, true))
		return;
	_setPc("notify_stop");
	// _p is cleared by now, so the parent is reached through keptParent_. Without one, only the
	// root has something to tell: its machine is no longer running.
	vandoContext *parent = keptParent_.get();
	if (!parent) {
		if (_isRoot) {
			tm->_isRunning = false;
			tm->_rootContext = nullptr;
		}
		return;
	}
	bool told = !parent->listeners_.empty();
	if (told) {
		// A listener may end the parent's last other child. The raised count keeps the parent from
		// ending as idle before its next step has had its turn.
		parent->_addEnterCount();
		parent->_notifyLifeTimeEvent(eventContextStop, _name, *this);
	}
	// Listeners come first, then the following step, then onSubStopped. Only after these is the
	// parent checked for being idle, since the next step may have given it a new child.
	if (!parent->_isStopped) {
		parent->_checkNext(_name);
		parent->onSubStopped(*this);
		if (!parent->_isStopped)
			parent->_stopIfIdle();
	}
	if (told)
		parent->_decEnterCount();
}

void vandoContext::_stopProxy()
{
	if (std::exchange(_isProxyStopped, true))
		return;
	// Records are taken out first. A proxy that stops calls back into _removeProxy, which does
	// nothing on a stopped host.
	auto proxies = std::exchange(proxies_, {});
	for (auto record = proxies.rbegin(); record != proxies.rend(); ++record)
		if (!(*record)->detached)
			(*record)->proxy->stop();
}

// ---- inheritance

void vandoContext::setScheduler(const std::shared_ptr<SchedulerObject> &scheduler)
{
	if (scheduler == _scheduler)
		return;
	// The timers belong to the old scheduler and must be destroyed there before it is replaced.
	_destroyTickAndUpdateTimers();
	_scheduler = scheduler;
	_createTickAndUpdateTimers();
	_walkUp([&](vandoContext &sub) {
		sub.setScheduler(scheduler);
		return false;
	});
}

void vandoContext::setDebugger(tabDebugger *debugger)
{
	_debugger = debugger;
	for (auto &sub : subs_)
		sub->setDebugger(debugger);
}

void vandoContext::setIsLightMode(bool light)
{
	_isLightMode = light;
	for (auto &sub : subs_)
		sub->setIsLightMode(light);
}

// ---- messages

bool vandoContext::notify(const Value &message, int level)
{
	// The level counts generations: 1 reaches this context alone, 2 its children as well, and
	// allLevels has no limit. True means that a handler took the message, which ends the search.
	if (_isStopped || level == 0)
		return false;
	_setPc("notify");
	Entered entered(*this);
	// The parent's label is asked before the context's own event step. An empty event only keeps a
	// context waiting and is never run.
	if (auto *label = at(label_, StepLabel::event);
		label && _p && !label->isEmptyEvent && tm->_pcall(*this, *label, *_p, {&message, 1}))
		return true;
	if (_isStopped)
		return false;
	if (auto *own = at(own_, StepLabel::event); own && !own->isEmptyEvent && tm->_pcall(*this, *own, *this, {&message, 1}))
		return true;
	if (_isStopped || level == 1)
		return false;
	bool captured = false;
	_walkUp([&](vandoContext &sub) {
		// A handler may stop this context, which ends the walk, while a child that has left is
		// merely passed over.
		if (_isStopped || sub._p != this)
			return _isStopped;
		_setPc(sub._name, "notify_sub", &sub);
		return captured = sub.notify(message, level == allLevels ? allLevels : level - 1);
	});
	return captured;
}

bool vandoContext::upwardNotify(const Value &message, int level)
{
	if (level == 0)
		return false;
	Ref<vandoContext> self(this);
	bool captured = notify(message, 1);
	// A captured message goes no further up this line, but proxies below still get it, and their
	// answer doesn't change the result.
	if (!captured && _p && !_p->_isStopped)
		captured = _p->upwardNotify(message, level == allLevels ? allLevels : level - 1);
	auto proxies = proxies_;
	for (auto record = proxies.rbegin(); record != proxies.rend(); ++record) {
		if ((*record)->detached || (*record)->passing == &message)
			continue;
		// The address marks the message for as long as it travels. The earlier mark is put back
		// because a handler may send another message meanwhile.
		const Value *before = std::exchange((*record)->passing, &message);
		(*record)->proxy->upwardNotify(message, level);
		(*record)->passing = before;
	}
	return captured;
}

void vandoContext::registerLifeTimeListener(std::string_view name, vandoContext &listener)
{
	if (_isStopped || listener._isStopped)
		return;
	// Registering the same listener and name twice has no effect, so each event reaches it once.
	for (auto &known : listeners_)
		if (known->listener == &listener && known->name == name)
			return;
	auto record = std::make_shared<Listener>(Listener{this, &listener, std::string(name)});
	listeners_.push_back(record);
	listener.listensTo_.push_back(record);
}

void vandoContext::unregisterLifeTimeListener(std::string_view name, vandoContext &listener)
{
	auto found = std::find_if(listeners_.begin(), listeners_.end(),
							  [&](auto &known) { return known->listener == &listener && known->name == name; });
	if (found == listeners_.end())
		return;
	auto record = *found;
	record->detached = true;
	listeners_.erase(found);
	std::erase(listener.listensTo_, record);
}

void vandoContext::_notifyLifeTimeEvent(const char *eventType, const std::string &name, vandoContext &target)
{
	// Handlers may register or unregister, so a copy is walked. Level 1 keeps the event from going
	// down into the listener's children.
	auto listeners = listeners_;
	for (auto record = listeners.rbegin(); record != listeners.rend(); ++record)
		if (!(*record)->detached && (*record)->name == name)
			(*record)->listener->notify(Value::table({{"eventType", eventType},
													  {"p", Value::handle(Ref<vandoContext>(this))},
													  {"name", name},
													  {"target", Value::handle(Ref<vandoContext>(&target))}}),
										1);
}

void vandoContext::registerMsg(std::string_view message, std::function<void(const Value &)> handler)
{
	// Tells _dispose that there are subscriptions to remove.
	_hasMsg = true;
	// code in the handler runs as if the context still stood where it subscribed
	gMessage->listen(*this, message, [this, position = _pc, handler = std::move(handler)](const Value &record) {
		_pc = position;
		Ref<vandoContext> self(this);
		tm->guarded(*this, [&] { handler(record); });
	});
}

void vandoContext::registerMsgs(const Names &messages, const std::function<void(const Value &)> &handler)
{
	for (const std::string &message : messages)
		registerMsg(message, handler);
}

void vandoContext::after(double seconds, std::function<void()> callback)
{
	// The wait is a child named "after", so stop("after") or the end of this context cancels the
	// callback.
	call("after", Tab{{"s1", [seconds](vandoContext &c) { c.call("s2", g_t::delay(seconds)); }}, {"s3", std::move(callback)}});
}

// ---- join, waits and proxies

namespace {

class JoinContext : public vandoContext {
public:
	JoinContext(std::set<std::string> names, std::function<void()> callback)
		: handler_([this](const Value &message) { return onMessage(message); }), names_(std::move(names)),
		  callback_(std::move(callback))
	{
		// This context gets no table. The handler put here takes its messages and also keeps it
		// from ending as idle.
		own_[static_cast<size_t>(StepLabel::event)] = &handler_;
	}

private:
	bool onMessage(const Value &message)
	{
		if (!_p || _p->isStopped() || !isEvent(message, eventContextStop) || contextOf(message["p"]) != _p)
			return false;
		// The names are a set, so the first end of a child with an awaited name is enough, however
		// many share it.
		names_.erase(std::string(message["name"].text()));
		if (names_.empty()) {
			if (callback_)
				callback_();
			stop();
		}
		return false;
	}

	Step handler_;
	std::set<std::string> names_;
	std::function<void()> callback_;
};

// Waits for a child of the host to start, then goes on with found().
class HostWait : public vandoContext {
protected:
	HostWait(Ref<vandoContext> host, std::string name) : host_(std::move(host)), awaited_(std::move(name)) {}

	// The child of t1 is the listener, not this context, so the relation ends as soon as t1 is
	// stopped.
	void t1() { host_->registerLifeTimeListener(awaited_, *getSub("t1")); }
	bool t1_event(const Value &message)
	{
		if (!isEvent(message, eventContextEnter))
			return false;
		// Must come before the stop: without t1 the context may be idle and end, unless found has
		// given it something to wait for.
		found(*contextOf(message["target"]));
		stop("t1");
		return true;
	}
	virtual void found(vandoContext &) {}

	Ref<vandoContext> host_;
	std::string awaited_;
};

class WaitStart : public HostWait {
public:
	WaitStart(const Ref<vandoContext> &host, std::string name, bool ignoreCurSub)
		: HostWait(host, std::move(name)), ignoreCurSub_(ignoreCurSub)
	{
	}
	GAME_STEP_TABLE(WaitStart, nullptr, s1, t1, t1_event)

private:
	void s1()
	{
		_nick("waitStart");
		// When nothing is started here the context ends at once, which tells the waiter that the
		// child is there already or that the host is gone.
		if (!host_->isStopped() && (ignoreCurSub_ || !host_->hasSub(awaited_)))
			start("t1");
	}
	bool ignoreCurSub_;
};

class Proxy : public HostWait {
public:
	Proxy(const Ref<vandoContext> &host, std::string name, bool stopHostWhenStop)
		: HostWait(host, std::move(name)), stopHostWhenStop_(stopHostWhenStop)
	{
	}
	GAME_STEP_TABLE(Proxy, nullptr, s1, t1, t1_event, event, final)
	Ref<vandoContext> getHost() const override { return attached_; }

private:
	void s1()
	{
		_nick("proxy");
		if (host_->isStopped())
			stop();
		else if (awaited_.empty())
			found(*host_.get());
		else if (Ref<vandoContext> sub = host_->getSub(awaited_); sub.get())
			found(*sub.get());
		else
			start("t1");
	}
	void found(vandoContext &host) override
	{
		// The host passes on the outputs it has so far. The message then goes up from the proxy,
		// so that a PathProxy above learns which context was reached.
		attached_ = &host;
		host._addProxy(*this);
		upwardNotify(Value::table({{"eventType", eventProxyAttached},
								   {"host", Value::handle(attached_)},
								   {"proxy", Value::handle(Ref<vandoContext>(this))}}));
	}
	void final()
	{
		host_ = nullptr; // which may be this very one
		// The proxy leaves the host before stopping it, so the host's end doesn't come back to it.
		// If the host ended first, both calls do nothing.
		if (Ref<vandoContext> host = std::exchange(attached_, nullptr); host.get()) {
			host->_removeProxy(*this);
			if (stopHostWhenStop_)
				host->stop();
		}
	}

	Ref<vandoContext> attached_;
	bool stopHostWhenStop_;
};

class PathProxy : public HostWait {
public:
	// Path "a.b.c" gives the name "a" and the rest "b.c". The child "a" is then asked for "b.c",
	// and its child "b" for a plain proxy of "c".
	PathProxy(const Ref<vandoContext> &host, const std::string &path, bool stopHostWhenStop)
		: HostWait(host, path.substr(0, path.find('.'))), rest_(path.substr(path.find('.') + 1)),
		  stopHostWhenStop_(stopHostWhenStop)
	{
	}
	GAME_STEP_TABLE(PathProxy, nullptr, s1, s2, s3_event, t1, t1_event)
	Ref<vandoContext> getHost() const override { return attached_; }

private:
	void s1() {}
	void s2()
	{
		if (Ref<vandoContext> sub = host_->getSub(awaited_); sub.get())
			found(*sub.get());
		else
			start("t1");
	}
	void found(vandoContext &sub) override { call("s3", sub.tabProxyByPath(rest_, stopHostWhenStop_)); }
	bool s3_event(const Value &message)
	{
		if (!isEvent(message, eventProxyAttached))
			return false;
		attached_ = contextOf(message["host"]);
		// Sent on from here so that outer path proxies learn the host too. Returning true then
		// keeps the inner proxy from sending it up a second time.
		upwardNotify(message);
		return true;
	}

	Ref<vandoContext> attached_;
	std::string rest_;
	bool stopHostWhenStop_;
};

} // namespace

void vandoContext::join(const Names &names, std::string_view name, std::function<void()> callback)
{
	if (_isStopped || names.empty())
		return;
	_setPc(name, "join");
	tm->guarded(*this, [&] {
		std::set<std::string> awaited(names.begin(), names.end());
		Ref<vandoContext> sub = _adopt(new JoinContext(awaited, std::move(callback)), name);
		// Only ends that come from now on count: a child that ended before the join is waited for
		// again.
		for (const std::string &each : awaited)
			registerLifeTimeListener(each, *sub);
		_enter(*sub);
	});
}

Tab vandoContext::tabWait(Names names, std::string name)
{
	Ref<vandoContext> host(this);
	return Tab{{"s1",
				[host, names = std::move(names), name = std::move(name)](vandoContext &c) {
					// The join becomes a child of the host, so it sees the host's children end.
					// The empty event below keeps this tab waiting until the callback stops it.
					host->join(names, name, [self = Ref<vandoContext>(&c)] {
						self->output(true);
						self->stop();
					});
				}},
			   {"s1_event", empty_event}};
}

Tab vandoContext::tabWaitStart(std::string name, bool ignoreCurSub)
{
	return Tab::of<WaitStart>(Ref<vandoContext>(this), std::move(name), ignoreCurSub);
}

Tab vandoContext::tabProxy(std::string name, bool stopHostWhenStop)
{
	return Tab::of<Proxy>(Ref<vandoContext>(this), std::move(name), stopHostWhenStop);
}

Tab vandoContext::tabProxyByPath(const std::string &path, bool stopHostWhenStop)
{
	if (path.find('.') == path.npos)
		return tabProxy(path, stopHostWhenStop);
	return Tab::of<PathProxy>(Ref<vandoContext>(this), path, stopHostWhenStop);
}

void vandoContext::_addProxy(vandoContext &proxy)
{
	if (_isStopped)
		return;
	// A proxy attached late gets the outputs that were set before it came.
	proxy._passOutputs(_outputValues);
	proxies_.push_back(std::make_shared<ProxyRecord>(ProxyRecord{Ref<vandoContext>(&proxy)}));
}

void vandoContext::_removeProxy(vandoContext &proxy)
{
	if (_isStopped)
		return;
	// Marks each record as it is erased, so that a walk over a copy of the list skips it.
	std::erase_if(proxies_, [&](auto &record) { return record->proxy == &proxy && (record->detached = true); });
}

// ---- errors

void vandoContext::throw_(const Value &e)
{
	Exception exception;
	exception.isCustom = true;
	exception.e = e;
	Ref<vandoContext> self(this), holder = _pc.holder;
	// A label's handler runs on the parent but belongs to the child being notified, so the error
	// starts at that child and its catch comes first. In light mode no holder is recorded, and the
	// error starts here.
	bool isSub = holder.get() && holder->_p == this;
	(isSub ? *holder.get() : *this)._throwException(exception);
}

bool vandoContext::_throwException(Exception &exception)
{
	const Value given = Value::handle(&exception);
	for (Ref<vandoContext> x(this), parent; x.get(); x = parent) {
		parent = x->keptParent_; // a handler may end x
		// Past this stage the context has already reported its end, so the error counts as dealt
		// with and doesn't climb to the parent.
		if (x->_isNotifyStopped)
			return true;
		// The error came during the end of this context. The remaining work of these stages is
		// done before the error is offered to anyone, and the flags keep a finished stage from
		// running twice.
		if (x->_isStopped) {
			x->_stopUpdateTickNotify();
			x->_stopSubs();
			x->_finalize();
			x->_detach();
			x->_dispose();
		}
		if (x->_debugger)
			x->_debugger->onContextException(*x, exception);
		// The catch label of the step in progress is asked first, then the context's own catch,
		// then the label its parent gave it. One that returns false lets the error climb on.
		if (x->_offer(x->_curSubCatchFun, x.get(), given) || x->_offer(at(x->own_, StepLabel::catch_), x.get(), given) ||
			x->_offer(at(x->label_, StepLabel::catch_), x->_p && !x->_p->_isStopped ? x->_p : nullptr, given))
			return true;
		if (parent.get()) {
			// Notes where the parent stood and which child the error came from, for the handlers
			// further up.
			exception.pcName = parent->_pcName();
			exception.pcAction = parent->_pc.action;
			exception.scName = x->_name;
		}
	}
	return false;
}

// A catch handler that fails has not caught, and its own error is reported at once.
bool vandoContext::_offer(const Step *handler, vandoContext *self, const Value &exception)
{
	if (!handler || !handler->run || !self)
		return false;
	Ref<vandoContext> held(self);
	try {
		return bool(handler->run(*self, {&exception, 1}));
	} catch (...) {
		tm->_onErrorInCatch(*this);
		return false;
	}
}

} // namespace game
