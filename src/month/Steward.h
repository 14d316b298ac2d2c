#pragma once

#include "server/Player.h"

namespace server {
class Server;
}

namespace month {

using engine::Value;

// Plays one lord's days by the requests that a client sends: he collects, fights, builds, visits and claims as a person does who
// knows the game, and each thing takes its time. He never pays money.
//
// What he gets and spends is told by the server (DeedEnum); this keeps only what nobody else knows: by which request it came, and
// what he has been fighting for.
class Steward {
public:
	Steward(server::Server &server, std::shared_ptr<server::Player> player, std::function<void(double seconds)> pass);

	void play(double seconds); // one sitting

	// What came by each request, by resource and by thing.
	const std::map<std::string, std::map<int64_t, int64_t>> &sources() const { return sources_; }
	int stagesWon() const;
	int64_t partyPower() const;
	int lowestLevel() const, lowestPost() const; // of the party's heroes
	bool hasStageLeft() const;                   // one that he hasn't won, whether he can enter it now or not
	std::string nextStep(); // what he would do next if he could: what it costs, or for what he waits. "": nothing is left

	struct Day {
		int fights = 0, repeats = 0;
		int64_t staminaOfLevels = 0, staminaOfRepeats = 0; // what levels have given, and what repeated stages have cost
		bool isEndless = false;                            // stamina never came to an end
	};
	Day takeDay() { return std::exchange(day_, {}); }

	// --- what his errands need, too (Errand.h)
	Value ask(const char *request, const Value &asked = Value::table(), double seconds = 2); // nothing: it was refused
	bool hasTime() const { return left_ > 0; }
	bool isOpen(int systemID) const; // by unlock_config
	const server::Player &player() const { return *player_; }
	const Value &table(const char *name) const { return player_->world().table(name); }
	int64_t count(int resource) const;
	std::vector<int> party() const; // the strongest of each element
	Value partyRecord() const { return partyRecord(party()); }
	bool fight(Value begin); // a battle against monsters {battleType, sectionID}; false: lost, or refused

private:
	using Item = server::Item;

	void book(const std::string &source); // what has come since the last time
	void spend(double seconds);

	// --- heroes
	std::vector<int> rising() const; // who would take a place in the party, once he has learned as much as who has it
	std::map<int, Value> guards() const;
	Value partyRecord(const std::vector<int> &members) const;
	struct Lesson {
		int kind = 0; // HeroGrowthEnum; 0: a level
		int level = 0;
		std::vector<Item> price;
	};
	std::optional<Lesson> nextLesson(const server::Hero &hero) const; // his next level, or the quality that it asks for
	std::vector<Lesson> refinements(const server::Hero &hero) const;  // skill, limits and talent, as far as he may take them
	int weakest(const std::vector<int> &heroes, const std::set<int> &but = {}) const; // who can rise; 0: nobody
	std::vector<Lesson> wishes() const; // what his heroes would learn next, the first thing first
	bool teach(int heroID, const Lesson &lesson);
	void train();
	void trainGuards();

	// --- battles
	bool fightVersus(int battleType, const char *begin, const char *end, const Value &asked);
	void campaign();
	bool winNext(int sectionID);
	void openChapters();
	void outpost(int sectionID);
	void repeatStages(bool withBattles);
	void events();
	void ladder();
	void challenge();
	void raid();
	void titan();

	// --- the city
	void collect();
	void claim();
	void useThings();
	void callHeroes();
	void study();
	void hurryStudies();
	void council();
	void visit();
	void nursery();
	void carriages();
	void alliance();

	server::Server &server_;
	std::shared_ptr<server::Player> player_;
	std::function<void(double)> pass_;
	double left_ = 0; // of this sitting
	int64_t titanDay_ = 0;
	Day day_;
	std::map<std::string, std::map<int64_t, int64_t>> sources_;
	std::map<int64_t, int64_t> known_; // what he owned when it was booked last
	std::map<int, int64_t> lostWith_;  // by stage: the party's power when it was lost last
};

} // namespace month
