#pragma once

#include "server/Lord.h"

#include <memory>

namespace server {

Value readOrEmpty(const std::string &table); // what is wrong with it goes to the log

// All lords and alliances of the kingdom's world.
//
// Some hundred are generated from a fixed seed and act a little each day, always in the same way, so
// they need no file. The people who log in stand among them.
class World {
public:
	// The settings: seed, lords, born (the moment they start from), names, regions, alliances.
	explicit World(const Value &settings);

	void live(int64_t now);        // the generated lords act until now
	Lord *lord(int64_t uid) const; // null: there is none
	const std::vector<std::shared_ptr<Lord>> &lords() const { return lords_; }
	Alliance *alliance(int64_t aid);
	const std::vector<Alliance> &alliances() const { return alliances_; }
	int rank(const Lord &lord) const; // by trophies, from 1

	// The rows of a table in res/tables/server, by id. A missing one is told once and has none.
	const Value &table(const std::string &name);

	void enter(std::shared_ptr<Lord> lord); // a person, in place of an older record of the same uid

private:
	void makeLord(int uid, const Value &settings);
	void fillAlliances(const Value &settings);
	void actOneDay(Lord &lord, int64_t day) const;

	uint64_t seed_;
	int64_t day_;
	std::vector<std::shared_ptr<Lord>> lords_;
	std::vector<Alliance> alliances_;
	std::map<std::string, Value> tables_;
};

} // namespace server
