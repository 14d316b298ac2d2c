#pragma once

#include "server/World.h"

#include <functional>

namespace server {

// What a request is answered with: a body and code 0, or an error code alone.
struct Answer {
	Value content;
	int code = 0;
	Answer() = default;
	Answer(Value body) : content(std::move(body)) {}
	static Answer refused(int code);
};

std::vector<Item> costs(const Value &column); // a table's list of [type, id, count]

// A person's account, as the answers of the features see it.
//
// Whatever a feature keeps lies in a state, a table of its own. A state that is called like a push is the
// content of that push and goes to the client at every login. What an answer changes here is undone when
// the answer is a refusal.
class Player {
public:
	Lord &lord() { return *lord_; }
	World &world() { return *world_; }
	int64_t now() const { return now_(); }         // server seconds
	int64_t awayTime() const { return awayTime_; } // between the last connection and this one; 0 at the first

	Value state(std::string_view name); // shared: change it in place; new ones start as res/server/start tells

	// Resources, bag and heroes. The client hears of changes before it gets the answer that made them.
	int64_t count(const Item &kind) const;
	bool pay(const std::vector<Item> &cost); // all of it, or nothing and false
	void give(const std::vector<Item> &goods);
	void heroChanged(const Hero &hero);
	const std::map<int64_t, int64_t> &resources() const { return kept_.resources; } // by resource id
	const std::map<int64_t, int64_t> &items() const { return kept_.items; }

	void push(std::string_view name, Value content);

private:
	friend class Server;
	friend class Accounts;
	struct Kept {                                    // in the account's file
		std::map<int64_t, int64_t> resources, items; // by resource id, by item id
		Value states = Value::table();
		int64_t leftTime = 0; // when the last connection ended
		FIELDS(resources, items, states, leftTime)
	};
	struct Changes {
		std::map<int64_t, bool> resources, items, heroes;
	};
	int64_t &amount(const Item &kind);
	void pushChanges();

	std::string account_;
	std::shared_ptr<Lord> lord_ = std::make_shared<Lord>();
	World *world_ = nullptr;
	std::function<int64_t()> now_;
	Value start_; // states of a new account
	Kept kept_;
	int64_t awayTime_ = 0;
	Changes changes_;
	std::vector<std::pair<std::string, Value>> pushes_; // until the answer is known
};

using Handler = std::function<Answer(Player &player, const Value &asked)>;

} // namespace server
