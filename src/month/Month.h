#pragma once

#include "month/Steward.h"
#include "server/Server.h"

namespace month {

// How somebody plays: from what he begins with, and when he sits down for how long.
struct Habit {
	std::string name;
	std::string kingdom; // as which he begins, a file of res/server/kingdoms; "": as a new lord
	std::vector<double> hours;
	double minutes = 10; // each time
};
const std::vector<Habit> &habits(); // ten minutes, an hour and all day; new lords, then those of level 30

struct Flow { // of a resource in a day
	int64_t earned = 0, spent = 0, left = 0;
};

struct Evening { // how a lord stands when a day is over
	int day = 0, level = 0, stages = 0, trophies = 0, rank = 0;
	int heroLevel = 0, post = 0;    // of the party's lowest
	int64_t power = 0, kingdom = 0; // of the party, of all heroes
	std::map<int, Flow> flows;      // by ResourceTypeEnum
	Steward::Day deeds;
	std::string next;        // what he lacks for his next step; "": there is none
	std::vector<int> joined; // heroes who have come today
	std::vector<int> twice;  // heroes who came though he had them
};

// One lord's weeks in a world of his own, with the real server, the real rows and a clock that is set forward.
class Month {
public:
	Month(const Habit &habit, int seed); // equal seeds give equal weeks
	~Month();
	const Evening &playDay();
	const std::vector<Evening> &evenings() const { return evenings_; }
	const Steward &steward() const { return *steward_; }

private:
	Evening evening();

	Habit habit_;
	double begin_, now_;
	std::unique_ptr<server::Server> server_;
	std::shared_ptr<server::Player> player_;
	std::unique_ptr<Steward> steward_;
	std::vector<Evening> evenings_;
	std::map<int, Flow> before_;
	std::set<int> heroes_; // who was there yesterday
};

// What a lord would complain of: nothing to strive for, a step that he can't afford for days, play without end, piles.
std::vector<std::string> complaints(const std::vector<Evening> &evenings);

std::string heading();
std::string lineOf(const Evening &evening, const std::vector<Evening> &since); // flows: of all these days together
std::string joinedOf(const std::vector<Evening> &evenings);                    // on which day each hero came
std::string sourcesOf(const Steward &steward, int days);                       // by what a day's income came

} // namespace month
