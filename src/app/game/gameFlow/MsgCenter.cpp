#include "app/game/gameFlow/MsgCenter.h"

#include "app/common/tabMachine/vandoTabMachine.h"

#include <algorithm>

namespace game {

void MsgCenter::register_(const Owner &owner, std::string_view push, Callback callback)
{
	auto &all = pushes_.try_emplace(std::string(push)).first->second;
	auto life = owner.life();
	std::erase_if(all, [&](const Push &one) { return one.owner.expired() || one.owner.lock() == life.lock(); });
	all.push_back({life, std::move(callback)});
}

void MsgCenter::unregister(std::string_view push)
{
	if (auto found = pushes_.find(push); found != pushes_.end())
		pushes_.erase(found);
}

void MsgCenter::registerRequest(const Owner &owner, int64_t session, Callback callback, std::string_view push)
{
	requests_.push_back({.session = session, .push = std::string(push), .owner = owner.life(), .callback = std::move(callback)});
}

void MsgCenter::unregister(int64_t session)
{
	requests_.remove_if([&](const Request &request) { return request.session == session; });
}

void MsgCenter::call(const Owner::Life &owner, const Callback &callback, const Value &content, int code)
{
	if (owner.expired() || !callback)
		return;
	auto run = [&] { callback(content, code); };
	if (context_.tm)
		context_.tm->guarded(context_, run);
	else
		run();
}

void MsgCenter::handle(const WireHost::Incoming &message)
{
	int code = message.userData.toInt();
	if (userDataHandle_)
		userDataHandle_(code);
	if (message.isResponse && answerHandle_)
		answerHandle_(message.session);
	if (!message.isResponse)
		if (auto found = pushes_.find(message.name); found != pushes_.end())
			for (auto &[owner, callback] : std::vector(found->second)) // one may register or clean meanwhile
				call(owner, callback, message.content, code);
	auto request = std::find_if(requests_.begin(), requests_.end(), [&](const Request &one) {
		return message.isResponse ? one.push.empty() && one.session == message.session
								  : !one.push.empty() && one.push == message.name;
	});
	if (request == requests_.end())
		return;
	Request answered = std::move(*request);
	requests_.erase(request);
	call(answered.owner, answered.callback, message.content, code);
}

double MsgCenter::wait(double seconds)
{
	double longest = 0;
	for (Request &request : requests_)
		if (request.push.empty() && !request.isKept)
			longest = std::max(longest, request.waited += seconds);
	return longest;
}

void MsgCenter::lose(bool isKept)
{
	std::list<Request> lost;
	for (auto next = requests_.begin(); next != requests_.end();)
		if (auto one = next++; one->isKept == isKept)
			lost.splice(lost.end(), requests_, one);
	for (const Request &request : lost)
		call(request.owner, request.callback, {}, linkLost);
}

void MsgCenter::handlerOnSocketClose()
{
	lose(false);
}

void MsgCenter::keepOpen()
{
	for (Request &request : requests_)
		request.isKept = request.push.empty();
	lose(false); // a push that doesn't come
}

std::vector<int64_t> MsgCenter::kept() const
{
	std::vector<int64_t> sessions;
	for (const Request &request : requests_)
		if (request.isKept)
			sessions.push_back(request.session);
	return sessions;
}

void MsgCenter::loseKept()
{
	lose(true);
}

void MsgCenter::clean()
{
	pushes_.clear();
	requests_.remove_if([](const Request &request) { return !request.isKept; });
}

} // namespace game
