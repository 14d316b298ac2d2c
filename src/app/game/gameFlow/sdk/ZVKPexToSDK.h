#pragma once

#include "engine/base/Owner.h"
#include "engine/base/Value.h"

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

// The way to the maker's native SDK: accounts, reports, device questions. It outlives restarts of the client.
//
// A call gets its response at once. Answers and events come later, from poll(), to an owner that still lives.
// There is no SDK on a desktop: methods are functions here, set up in DesktopSDK.cpp to answer like a device
// without stores. Tests put their own in their places and look at what was sent.
class ZVKPexToSDK {
public:
	static constexpr int accepted = 200, refused = 404;
	struct Response {
		int code = accepted;
		Value data = {}; // of a question: number, text, JSON text or table
	};
	using Session = int64_t;
	using Callback = std::function<void(const Value &answer)>; // its payload stands in args
	struct Request {
		std::string name; // of MethodName.h
		Value args = {};
		Callback cb = {}, cbEvent = {}; // the one answer; any number of events
	};
	struct Call {
		Session session;
		Response response;
	};

	ZVKPexToSDK(); // sets gPexToSDK
	~ZVKPexToSDK();
	ZVKPexToSDK(const ZVKPexToSDK &) = delete;
	ZVKPexToSDK &operator=(const ZVKPexToSDK &) = delete;

	void init() {}
	Call Pex2SDK(const Owner &owner, Request request);
	Response Pex2SDK(const std::string &name, const Value &args = {}); // nobody waits for more than the response
	void unregister(Session session);                                  // of a call whose answer hasn't come
	void poll();

	// --- the SDK's side
	using Method = std::function<Response(Session session, const Value &args)>;
	void add(const std::string &name, Method method) { methods_[name] = std::move(method); }
	void remove(const std::string &name) { methods_.erase(name); }
	bool knows(const std::string &name) const { return methods_.contains(name); }
	void answer(Session session, const Value &args) { told_.push_back({session, true, args}); }
	void event(Session session, const Value &args) { told_.push_back({session, false, args}); }
	void event(const std::string &name, const Value &args); // to all who listen by that method
	bool refusesAll = false;

	struct Sent {
		std::string name;
		Value args;
	};
	std::deque<Sent> sent; // the newest 200
	std::vector<Value> argsOf(const std::string &name) const;
	size_t waiting() const { return calls_.size(); }

private:
	struct Waiting {
		std::string name;
		Owner::Life owner;
		Callback cb, cbEvent;
	};
	struct Told {
		Session session;
		bool isAnswer;
		Value args;
	};
	Response ask(Session session, const std::string &name, const Value &args);

	std::map<std::string, Method> methods_;
	std::map<Session, Waiting> calls_;
	std::vector<Told> told_;
	Session lastSession_ = 0;
	ZVKPexToSDK *former_;
};

extern ZVKPexToSDK *gPexToSDK;

void addDesktopSDK(ZVKPexToSDK &sdk); // its methods on a machine without stores

// Further methods that only some builds have: const DesktopPart store{[](ZVKPexToSDK &sdk) { sdk.add(...); }};
struct DesktopPart {
	explicit DesktopPart(void (*adds)(ZVKPexToSDK &sdk)) { all().push_back(adds); }
	static std::vector<void (*)(ZVKPexToSDK &sdk)> &all()
	{
		static std::vector<void (*)(ZVKPexToSDK &sdk)> parts;
		return parts;
	}
};

} // namespace game
