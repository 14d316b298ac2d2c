#pragma once

#include "server/Player.h"

namespace server {

// The people who have logged in, a file each, and the world they live in, in "kingdom.json".
//
// An account begins as the sample kingdom of res/server/start. Its file's name tells nothing of its owner.
class Accounts {
public:
	Accounts(std::string folder, std::function<int64_t()> now);

	World &world() { return *world_; }
	std::shared_ptr<Player> player(const std::string &account); // made at its first login
	void saveChanged(); // what has changed since the last time

private:
	std::shared_ptr<Player> enter(const std::string &file, const Value &stored); // nothing stored: as the start tells
	void save(const Player &player) const;
	std::string fileOf(const std::string &account) const;
	void saveList() const;

	struct List {                       // of all accounts, in a file of its own
		int64_t born = 0;               // the world's first day
		std::vector<std::string> names; // of their files
		FIELDS(born, names)
	};
	std::string folder_;
	std::function<int64_t()> now_;
	List list_;
	Value start_;
	std::unique_ptr<World> world_;
	std::map<std::string, std::shared_ptr<Player>> players_; // by file
};

} // namespace server
