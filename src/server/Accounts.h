#pragma once

#include "server/Server.h"
#include "server/Store.h"

namespace server {

// The people who have logged in, and the world they live in, as the store keeps them.
//
// An account begins as a new lord, with what the files of res/server/start give him and the name of the account. Developers
// and tests may have it begin as a prepared kingdom instead, a file of res/server/kingdoms, which holds only what differs.
// All of that is saved at once, with the name of that kingdom: what a later version adds begins as it would have begun there.
//
// An account is known by a digest of its name. Whoever types a name with other capitals, or with blanks at its ends, is taken for
// its owner, unless somebody is called exactly so. Whoever has lost something because the disk was damaged is told so once, in
// place of a login.
//
// Without his lord a kingdom would be worth nothing, and without the world's records all would lose what they have reached and
// paid for in its events. So these are kept twice, far from each other.
class Accounts {
public:
	Accounts(std::string folder, std::function<int64_t()> now, const std::string &kingdom);

	// Why nobody can be let in, and nothing is saved: what can't be read now. Make a new one later.
	const std::string &problem() const { return problem_.empty() ? world_->problem() : problem_; }
	const char *error() const; // what players are told then

	World &world() { return *world_; }
	struct Entry {
		std::shared_ptr<Player> player; // null: refused
		std::string error;              // with this one
		std::string account;            // his name, as it is kept
	};
	struct Visitor {
		std::string name;       // as he has typed it
		bool onlyKnown = false; // else an account is made at its first login
		bool onlyNew = false;   // whoever has that name is refused, too
		std::string former;     // but for whom he surely is
	};
	Entry enter(const Visitor &visitor);
	Server::Guest guest(const std::string &former) const;
	void save(); // what has changed since the last time; the store tells when it is done
	Store &store() { return store_; }

private:
	using Stored = std::map<RecordName, Value>;
	std::map<int64_t, Stored> readAll(const std::string &folder);
	static bool takeCopies(const Store::Texts &texts, std::map<int64_t, Stored> &all, Store::Texts &changed,
						   std::set<RecordName> &broken);
	void noteLosses(std::map<int64_t, Stored> &all, const std::set<RecordName> &broken, bool hadCopies, Store::Texts &changed);
	using Means = bool (*)(const Player &player, const std::string &typed);
	const Player *meant(const std::string &typed, Means means) const; // null: nobody
	const Player *latest() const;                                     // who was here last
	const Value &startOf(const std::string &kingdom);
	std::shared_ptr<Player> add(int64_t uid, const std::string &account, const Stored &kept, const std::string &kingdom);

	static constexpr int64_t firstUid = 1000003; // no smaller one belongs to an account
	std::function<int64_t()> now_;
	Store store_;
	std::string problem_;
	bool areRulesBroken_ = false;         // it is what a new lord or the world begins with
	std::string kingdom_;                 // as which new accounts begin
	std::map<std::string, Value> starts_; // by kingdom
	std::unique_ptr<World> world_;
	std::map<std::string, std::shared_ptr<Player>> players_; // by account
	struct Broken {
		int64_t uid = 0; // 0: nobody knows whether he had a kingdom
		bool isTold = false;
	};
	std::map<std::string, Broken> broken_; // accounts, until they begin anew
	int64_t lastUid_ = firstUid - 1;
};

} // namespace server
