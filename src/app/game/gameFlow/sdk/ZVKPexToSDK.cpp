/*
 * Passes calls by name to the functions in methods_ and brings later answers back to those who
 * wait. Each call gets a new session number, under which its callbacks wait in calls_. The SDK's
 * side queues answers and events in told_, and poll() hands them out, so without poll() no
 * callback runs.
 */
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"

namespace game {

ZVKPexToSDK *gPexToSDK = nullptr;

ZVKPexToSDK::ZVKPexToSDK() : former_(gPexToSDK)
{
	gPexToSDK = this;
	addDesktopSDK(*this);
}

ZVKPexToSDK::~ZVKPexToSDK()
{
	if (gPexToSDK == this)
		gPexToSDK = former_;
}

ZVKPexToSDK::Response ZVKPexToSDK::ask(Session session, const std::string &name, const Value &args)
{
	sent.push_back({name, args.clone()});
	if (sent.size() > 200)
		sent.pop_front();
	auto method = methods_.find(name);
	if (refusesAll || method == methods_.end())
		return {refused};
	return method->second(session, args);
}

ZVKPexToSDK::Response ZVKPexToSDK::Pex2SDK(const std::string &name, const Value &args)
{
	return ask(++lastSession_, name, args);
}

ZVKPexToSDK::Call ZVKPexToSDK::Pex2SDK(const Owner &owner, Request request)
{
	Session session = ++lastSession_;
	// The call is entered before the method runs, so that an event raised by name inside it finds
	// this call too. A refusal takes it out again.
	calls_[session] = {request.name, owner.life(), std::move(request.cb), std::move(request.cbEvent)};
	Response response = ask(session, request.name, request.args);
	if (response.code != accepted)
		calls_.erase(session);
	return {session, response};
}

void ZVKPexToSDK::unregister(Session session)
{
	calls_.erase(session);
}

void ZVKPexToSDK::event(const std::string &name, const Value &args)
{
	for (auto &[session, call] : calls_)
		if (call.name == name)
			event(session, args);
}

void ZVKPexToSDK::poll()
{
	// The queue is emptied first: what callbacks add to told_ waits for the next poll().
	for (auto &told : std::exchange(told_, {})) {
		auto call = calls_.find(told.session);
		if (call == calls_.end())
			continue;
		auto owner = call->second.owner.lock();
		// A copy, because the erase below, or an unregister() inside the callback, destroys the
		// stored one.
		Callback callback = told.isAnswer ? call->second.cb : call->second.cbEvent;
		// An answer ends the call, so events queued behind it are dropped. A call whose owner is
		// gone ends at its next event.
		if (told.isAnswer || !owner)
			calls_.erase(call);
		if (owner && callback)
			callback(Value::table({{"args", told.args}}));
	}
}

std::vector<Value> ZVKPexToSDK::argsOf(const std::string &name) const
{
	std::vector<Value> found;
	for (auto &call : sent)
		if (call.name == name)
			found.push_back(call.args);
	return found;
}

} // namespace game
