#pragma once

#include "server/Player.h"
#include "server/Store.h"

namespace server {

// The people who have logged in, a file each, and the world they live in, in "kingdom.json".
//
// An account begins as a new lord, with what the files of res/server/start give him and the name of the account. Developers
// and tests may have it begin as a prepared kingdom instead, a file of res/server/kingdoms, which holds only what differs.
// An account begins so when it has no file yet, and for no other reason; the file's name tells nothing of its owner.
class Accounts {
public:
	Accounts(std::string folder, std::function<int64_t()> now, const std::string &kingdom);

	// Why nobody can be let in, and nothing is saved: files that can't be read now. Make a new one later.
	const std::string &problem() const { return problem_; }
	const char *error() const { return store_.isTaken() ? "KINGDOM_IN_USE" : "KINGDOM_UNREADABLE"; } // what players are told then

	World &world() { return *world_; }
	struct Entry {
		std::shared_ptr<Player> player; // null: refused
		std::string error;              // with this one
	};
	Entry enter(const std::string &account); // made at its first login
	bool saveChanged();                      // what has changed since the last time; false: it has to be tried again

private:
	std::shared_ptr<Player> add(const std::string &file, const Value &stored); // nothing stored: as the start tells
	void readList();
	Value readWorld(const std::string &name); // a broken file is set aside
	std::string fileOf(const std::string &account) const;

	struct List {                       // of all accounts, in a file of its own
		int64_t born = 0;               // the world's first day
		std::vector<std::string> names; // of their files
		FIELDS(born, names)
	};
	std::function<int64_t()> now_;
	Store store_;
	std::string problem_;
	List list_;
	size_t savedNames_ = 0; // how many of them stand in its file
	Value start_;
	std::unique_ptr<World> world_;
	std::map<std::string, std::shared_ptr<Player>> players_; // by file
	std::set<int64_t> unsaved_;                              // by uid; 0: the world itself
};

} // namespace server
