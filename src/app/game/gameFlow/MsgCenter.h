#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "engine/net/Wire.h"

#include <list>

namespace game {

// Finds the callback that an answer or a push belongs to.
//
// Pushes go to those who registered for them, until clean(). Requests wait for their answer, or for the
// push that completes them, and are called once. All callbacks run under the machine's guard, so one that
// fails harms no other, and end with their owner.
//
// When the link breaks, nobody knows what the server has done of the requests that are still open. They are kept until it is
// mended and the server has told.
class MsgCenter {
public:
	using Callback = std::function<void(const Value &content, int code)>;
	static constexpr int notSent = -1;
	static constexpr int linkLost = -999; // the server hasn't done it, or the player is on his way out
	static constexpr int userSealed = 801, notInWhitelist = 802, kingdomUnreadable = 804,
						 kingdomBroken = 805; // refused logins that have a box of their own

	explicit MsgCenter(vandoContext &context) : context_(context) {} // whose guard it is

	void register_(const Owner &owner, std::string_view push,
				   Callback callback); // again: in place of the owner's former one
	void unregister(std::string_view push);
	void registerRequest(const Owner &owner, int64_t session, Callback callback, std::string_view push = {});
	void unregister(int64_t session);

	void setUserDataHandle(std::function<void(int code)> handle) { userDataHandle_ = std::move(handle); }
	void setAnswerHandle(std::function<void(int64_t session)> handle) { answerHandle_ = std::move(handle); }
	void handle(const WireHost::Incoming &message);
	double wait(double seconds);       // they have passed; gives how long the oldest request has been open
	void handlerOnSocketClose();       // every open request is told once, but for those that are kept
	void keepOpen();                   // the link has broken and will be mended
	std::vector<int64_t> kept() const; // their sessions
	void loseKept();                   // tells those that are left
	void clean();                      // leaves what is kept

private:
	struct Push {
		Owner::Life owner;
		Callback callback;
	};
	struct Request {
		int64_t session;
		std::string push; // completes it; empty: its answer does
		Owner::Life owner;
		Callback callback;
		double waited = 0; // seconds, for the answer
		bool isKept = false;
	};
	void lose(bool isKept);
	void call(const Owner::Life &owner, const Callback &callback, const Value &content, int code);

	vandoContext &context_;
	std::map<std::string, std::vector<Push>, std::less<>> pushes_;
	std::list<Request> requests_;
	std::function<void(int code)> userDataHandle_;
	std::function<void(int64_t session)> answerHandle_;
};

} // namespace game
