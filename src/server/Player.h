#pragma once

#include "server/Deed.h"
#include "server/World.h"

#include <deque>
#include <functional>

namespace server {

// What a request is answered with: a body, or the name of an error alone. Errors stand in res/tables/client/error_code,
// a file a feature, with their codes and the texts that the client shows.
struct Answer {
	Value content;
	std::string error = {};
	Answer() = default;
	Answer(Value body) : content(std::move(body)) {}
	static Answer refused(std::string error);
};
int errorCode(const std::string &error); // a code in digits is itself; an unknown name is told once and is INTERNAL_ERROR

std::vector<Item> costs(const Value &column);                      // a table's list of [type, id, count]
void addTo(std::vector<Item> &all, const std::vector<Item> &more); // each counted together with its like

// A person's account, as the answers of the features see it; also while he is away.
//
// Whatever a feature keeps lies in a state, a table of its own. A state that is called like a push is the
// content of that push and goes to the client at every login. What an answer changes here is undone when
// the answer is a refusal, whosever account it is.
class Player : public Records {
public:
	// Kept: his records as they were saved; none: he begins as the start tells. It has more than states: his lord and his things.
	Player(World &world, int64_t uid, const std::string &account, const Value &start, const std::map<RecordName, Value> &kept);

	Lord &lord();
	const Lord &lord() const { return *lord_; }
	int64_t uid() const { return lord_->uid; }
	World &world() { return world_; }
	const World &world() const { return world_; }
	int64_t now() const { return world_.now(); }   // server seconds
	int64_t awayTime() const { return awayTime_; } // between the last connection and this one; 0 at the first
	bool isOnline() const { return isOnline_; }
	int64_t leftTime() const { return things_.leftTime; } // when the last connection ended

	// Resources, bag and heroes. The client hears of changes before it gets the answer that made them.
	int64_t count(const Item &kind) const;
	bool pay(const std::vector<Item> &cost); // all of it, or nothing and false
	void give(const std::vector<Item> &goods);
	void heroChanged(const Hero &hero);
	const std::map<int64_t, int64_t> &resources() const { return things_.resources; } // by resource id
	const std::map<int64_t, int64_t> &items() const { return things_.items; }

	void push(std::string_view name, Value content); // to his client; while he is away, to nobody

	// Tells the other features what he has done, and counts it for ever. Paying, getting and growing tell it themselves.
	void happened(const Happening &deed);
	void tellHero(const Hero &hero);                                 // how far he has come; heroChanged() does it
	int64_t hasDone(DeedEnum::Number what, int64_t which = 0) const; // how often, or how far it came; 0: whichever

private:
	friend class Server;
	friend class Accounts;
	friend class World;
	struct Things {
		std::map<int64_t, int64_t> resources, items; // by resource id, by item id
		int64_t leftTime = 0;
		FIELDS(resources, items, leftTime)
	};
	struct Changed {
		std::map<int64_t, bool> resources, items, heroes;
	};
	int64_t &amount(const Item &kind);
	void touch(); // before his things are changed
	void pushChanges();
	Value recordOf(const RecordName &name) const;

	World &world_;
	std::string account_; // a digest of its name
	std::shared_ptr<Lord> lord_ = std::make_shared<Lord>();
	Things things_;
	int64_t awayTime_ = 0;
	bool isOnline_ = false;
	Changed changed_;
	std::vector<std::pair<std::string, Value>> pushes_; // until the answer is known
	struct Answered {
		int64_t run, session, day;
		std::string package;
	};
	std::deque<Answered> answered_; // the last ones, whose answers may have been lost with the link
};

using Handler = std::function<Answer(Player &player, const Value &asked)>;

} // namespace server
