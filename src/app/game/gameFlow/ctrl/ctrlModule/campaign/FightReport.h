#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <string>
#include <string_view>

namespace game {

// What the game server is to be told of a fight, until it has answered: while the link is mended, after a later login, and when
// the game had to be started anew. Its controller sends it; this remembers it, on disk too.
//
//	FightReport report_{"Battle"};                      // outlives a logout
//	report_.enter(ctrl<PlayerBaseCtr>().getPlayerID()); // at each login
//	if (report_.isOpen())
//		report_.send([this](auto &&...asked) { request(asked...); }, [this](const Value &content) { ... });
class FightReport {
public:
	explicit FightReport(std::string name) : name_(std::move(name)) {}

	// Somebody has logged in. A report of another lord is put aside for him, and the own one comes back.
	void enter(const std::string &playerID);
	void open(std::string request, Value asked); // of the lord who is in the game, also while his link is being mended
	bool isOpen() const { return bool(asked_); }
	const Value &getAsked() const { return asked_; }

	// By its controller's request(). The answer, or nothing after a refusal, closes it, and is heard once; without a link it
	// stays open.
	using Answered = std::function<void(const Value &content)>;
	using Request =
		std::function<void(std::string_view name, const Value &asked, Answered done, std::function<void(int code)> refused)>;
	void send(const Request &request, Answered answered);

private:
	void close();
	std::string key() const;

	std::string name_, playerID_, request_;
	Value asked_;        // nothing: all has been reported
	int64_t number_ = 0; // another one for each report, so that an answer to an older one counts for nothing
};

} // namespace game
