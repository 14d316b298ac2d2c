#pragma once

#include "server/Calendar.h"
#include "server/Lord.h"
#include "server/Records.h"

#include <memory>

namespace server {

class Player;

// The kingdom's world, which lasts: its lords, alliances and events, what features keep of it, and its clock.
//
// Some hundred lords are generated from a fixed seed. The people who log in stand among them, also while they are away.
// What an answer has changed here or in other players is undone when it refuses.
class World : public Records {
public:
	// The settings: seed, lords, names, regions, alliances. Kept: its records as they were saved; none: it begins.
	World(const Value &settings, const std::map<RecordName, Value> &kept, std::function<int64_t()> now);
	~World();
	Value recordOf(const RecordName &name) const; // to be saved, also a player's; nothing: it's gone

	// Server seconds. For what the clock calls (Feature.h) the moment that it is about, though the server was down then.
	int64_t now() const { return moment_ ? moment_ : now_(); }
	int64_t today() const { return now() / secondsOfDay; } // days change at midnight UTC
	static constexpr int64_t secondsOfDay = 86400;

	// Everybody, to be read; and one, who may be changed in place unless the world is const. Null: there is none.
	std::vector<const Lord *> lords() const;
	Lord *lord(int64_t uid);
	const Lord *lord(int64_t uid) const;
	const std::vector<std::shared_ptr<Player>> &people() const { return people_; } // who have an account
	Player *player(int64_t uid) const;                                             // null for a generated lord

	std::vector<const Alliance *> alliances() const;
	Alliance *alliance(int64_t aid);
	const Alliance *alliance(int64_t aid) const;
	Alliance &found(Alliance alliance); // gives it an aid of its own
	void dissolve(int64_t aid);
	void join(int64_t uid, int64_t aid); // leaves the old one; aid 0: none

	Calendar &calendar() { return calendar_; } // the events that are on
	const Calendar &calendar() const { return calendar_; }

	int rank(const Lord &lord) const; // by trophies, from 1

	// The rows of a table in res/tables/server, by id. Everybody shares them: clone() one before you change it.
	// If one can't be read, the server lets nobody in and saves nothing.
	const Value &table(const std::string &name) const;

	// Once, in so many seconds; forgotten when the server ends. What must happen stands in a state, too.
	void later(int64_t seconds, std::function<void()> work);

	bool isStoreOpen = false; // orders are paid by themselves: for developers and tests

	// For the server itself.
	void live();                                            // all that has come due since the last time
	void readTables();                                      // all, so that none can fail later
	const std::string &problem() const { return problem_; } // why what happens here counts for nothing: rules can't be read
	int64_t latest() const;                                 // the last moment that is known to have been
	void enter(std::shared_ptr<Player> player);             // a person, in place of an older record of the same uid
	std::string freeName(const Lord &lord) const;           // his, or another when somebody is called so
	bool attempt(const std::string &what, const std::function<bool()> &work); // undone when it gives false or throws
	Changes &changes() { return changes_; }
	void changeAll(); // every record is saved anew, everybody's too

private:
	void correctLife();
	void makeLord(int uid);
	void fillAlliances();
	void actOneDay(Lord &lord, int64_t day);
	void hour();
	int64_t nextMoment();

	Value settings_;
	std::function<int64_t()> now_;
	uint64_t seed_;
	int64_t born_, lived_, moment_ = 0;                   // lived_: until then all has been done
	int64_t next_ = 0;                                    // when something comes due
	std::multimap<int64_t, std::function<void()>> later_; // by their moment
	std::map<int64_t, std::shared_ptr<Lord>> lords_;      // by uid
	std::vector<std::shared_ptr<Player>> people_;
	std::map<int64_t, Player *> players_;                    // the same, by uid
	std::map<int64_t, std::shared_ptr<Alliance>> alliances_; // by aid
	Calendar calendar_{*this};
	mutable std::map<std::string, Value> tables_;
	mutable std::string problem_;
	bool areTablesRead_ = false;
	Changes changed_;
};

} // namespace server
