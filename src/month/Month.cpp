/*
 * Lets a simulated lord live through days and tells how he fares. Month sets the clock to a
 * sitting's hour and lets the Steward play, who moves the same clock on by what his deeds take;
 * after the last sitting evening() takes stock. The functions below it work on the finished
 * evenings, and sourcesOf() on the Steward's books. Days have to follow one another, as flows and
 * newcomers are told by comparison with the day before.
 */
#include "month/Month.h"

#include "engine/files/Table.h"
#include "server/ResourceEnum.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace month {

using namespace server;

namespace {

constexpr double hour = 3600, day = 24 * hour;
constexpr double firstMonday = 1767571200; // 5 January 2026, midnight UTC

struct Kind {
	int type;
	const char *name;
};
constexpr Kind kinds[] = {{ResourceTypeEnum::GOLD, "gold"},
						  {ResourceTypeEnum::FOOD, "food"},
						  {ResourceTypeEnum::CRYSTAL, "gems"},
						  {ResourceTypeEnum::FEAT, "feats"},
						  {ResourceTypeEnum::PVE_STA, "stamina"}};

__attribute__((format(printf, 1, 2))) std::string print(const char *format, ...)
{
	// A longer text is cut to 399 characters.
	char line[400];
	va_list arguments;
	va_start(arguments, format);
	vsnprintf(line, sizeof line, format, arguments);
	va_end(arguments);
	return line;
}

std::string shortly(int64_t amount) // 12,300 as "12.3k"
{
	return amount < 10000     ? std::to_string(amount)
		   : amount < 1000000 ? print("%.0fk", double(amount) / 1e3)
							  : print("%.1fM", double(amount) / 1e6);
}

} // namespace

const std::vector<Habit> &habits()
{
	const std::vector<double> evening{19}, thrice{7, 12.5, 20}, always{8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22};
	static const std::vector<Habit> all{{"ten minutes a day, a new lord", "", evening, 10},
										{"an hour a day, a new lord", "", thrice, 20},
										{"all day, a new lord", "", always, 50},
										{"ten minutes a day, from level 30 on", "mira", evening, 10},
										{"an hour a day, from level 30 on", "mira", thrice, 20},
										{"all day, from level 30 on", "mira", always, 50}};
	return all;
}

// The seed moves the start by as many seconds. Both closures hold this object's address, and the
// clock reads now_, which is therefore set before the server is made. Entering once gets the
// player whom the Steward needs.
Month::Month(const Habit &habit, int seed) : habit_(habit), begin_(firstMonday + seed), now_(begin_)
{
	server_ =
		std::make_unique<Server>(Server::Options{.clock = [this] { return now_; }, .folder = "month/", .kingdom = habit.kingdom});
	player_ = server_->enter("lord");
	server_->leave(*player_);
	steward_ = std::make_unique<Steward>(*server_, player_, [this](double seconds) { now_ += seconds; });
}

Month::~Month() = default;

const Evening &Month::playDay()
{
	for (double sitting : habit_.hours) {
		// If the last sitting ran past the next one's hour, he goes on from where the clock
		// stands, since time must not run back.
		now_ = std::max(now_, begin_ + sitting * hour);
		server_->enter("lord");
		steward_->play(habit_.minutes * 60);
		server_->leave(*player_);
	}
	evenings_.push_back(evening());
	begin_ += day;
	// The reference holds only until the next day is added, as the vector may move.
	return evenings_.back();
}

Evening Month::evening()
{
	Lord &lord = player_->lord();
	// The day is one more than the evenings kept so far, because this one is added only
	// afterwards.
	Evening now{.day = int(evenings_.size()) + 1,
				.level = lord.playerLev,
				.stages = steward_->stagesWon(),
				.trophies = lord.trophyNum,
				.rank = player_->world().rank(lord),
				.power = steward_->partyPower(),
				.deeds = steward_->takeDay(),
				.next = steward_->nextStep()};
	now.kingdom = lord.combat();
	now.heroLevel = steward_->lowestLevel();
	now.post = steward_->lowestPost();
	for (const Kind &kind : kinds) {
		int64_t id = 10000 + kind.type;
		// The deeds count from his beginning, so a day's flow is the difference to the last
		// evening: 5,000 earned by now and 3,800 by yesterday make 1,200. On the first day nothing
		// is subtracted.
		Flow ever{player_->hasDone(DeedEnum::RESOURCE_GOT, id), player_->hasDone(DeedEnum::RESOURCE_SPENT, id)};
		Flow &before = before_[kind.type];
		now.flows[kind.type] = {ever.earned - before.earned, ever.spent - before.spent, player_->count({.type = kind.type})};
		before = ever;
	}
	std::set<int> known;
	// A second entry of a hero fails to insert and is told as twice; a first one is new if
	// yesterday's set lacks him. On the first evening that set is empty, so whoever is there has
	// joined.
	for (const Hero &hero : lord.heroInfos)
		if (!known.insert(hero.heroID).second)
			now.twice.push_back(hero.heroID);
		else if (!heroes_.contains(hero.heroID))
			now.joined.push_back(hero.heroID);
	heroes_ = std::move(known);
	return now;
}

// --- what is wrong

namespace {

// Tells a complaint once for all the days on which it holds without a break.
class Spans {
public:
	Spans(std::vector<std::string> &into, int least) : into_(into), least_(least) {}
	void add(int of, bool holds, const std::string &what)
	{
		if (holds) {
			// 0 means that no span is open, so days have to count from 1. The text of the latest
			// day is the one told.
			first_ = first_ ? first_ : of;
			last_ = of, what_ = what;
		} else
			close();
	}
	void close()
	{
		// With least_ 3, days 4 to 6 are told and days 4 to 5 dropped. A span still open at the
		// end is told only if close() is called after the last day.
		if (first_ && last_ - first_ + 1 >= least_)
			into_.push_back(first_ == last_ ? print("day %d: ", first_) + what_ : print("day %d to %d: ", first_, last_) + what_);
		first_ = 0;
	}

private:
	std::vector<std::string> &into_;
	int least_, first_ = 0, last_ = 0;
	std::string what_;
};

} // namespace

std::vector<std::string> complaints(const std::vector<Evening> &evenings)
{
	constexpr int patience = 3, week = 7, often = 20;
	std::vector<std::string> all;
	Spans aimless(all, 1), stuck(all, patience), endless(all, 1), paysBack(all, 1);
	const Evening *last = nullptr;
	for (const Evening &now : evenings) {
		aimless.add(now.day, now.next.empty(), "nothing to strive for");
		// Level and stages have to be the same as the evening before, and neither power greater.
		// The first day has nothing to compare with.
		stuck.add(now.day,
				  last && !now.next.empty() && now.level == last->level && now.power <= last->power &&
					  now.kingdom <= last->kingdom && now.stages == last->stages,
				  "no step forward; " + now.next);
		endless.add(now.day, now.deeds.isEndless, "he can play without end");
		// More than half must come back: 260 of 500 holds, 250 doesn't. Days with fewer than 20
		// repeats don't count.
		paysBack.add(now.day, now.deeds.staminaOfLevels * 2 > now.deeds.staminaOfRepeats && now.deeds.repeats >= often,
					 print("levels give back %lld of the %lld stamina that repeated stages cost",
						   (long long)now.deeds.staminaOfLevels, (long long)now.deeds.staminaOfRepeats));
		last = &now;
	}
	for (Spans *spans : {&aimless, &stuck, &endless, &paysBack})
		spans->close();
	for (const Kind &kind : kinds) { // more than a fortnight's income lies there
		Spans piles(all, week);
		int64_t income = 0;
		for (size_t i = 0; i < evenings.size(); i++) {
			// A sliding sum of seven days: the day that falls out is taken off as the new one
			// comes in. The test starts on the eighth day and the span needs seven, so a pile is
			// told after 14 days at the earliest.
			income += evenings[i].flows.at(kind.type).earned - (i >= week ? evenings[i - week].flows.at(kind.type).earned : 0);
			int64_t left = evenings[i].flows.at(kind.type).left;
			piles.add(evenings[i].day, i >= week && left > 2 * income,
					  shortly(left) + " " + kind.name + " lie there, more than a fortnight brings");
		}
		piles.close();
	}
	// The last evening stands for the others, or the same hero would be told day after day.
	if (!evenings.empty())
		for (int heroID : evenings.back().twice)
			all.push_back(print("hero %d came twice", heroID));
	return all;
}

// --- how it is told

std::string heading()
{
	std::string line = " day level heroes posts  power stages fights repeats trophies  rank";
	for (const Kind &kind : kinds)
		line += print(" |%19s", kind.name);
	line += "\n" + std::string(68, ' ');
	for (size_t i = 0; i < std::size(kinds); i++)
		line += " | earned  spent   left";
	return line + "\n";
}

std::string lineOf(const Evening &evening, const std::vector<Evening> &since)
{
	// Fights, repeats and flows are summed over the days of since; level, power, rank and what is
	// left are those of the one evening.
	int fights = 0, repeats = 0;
	for (const Evening &one : since)
		fights += one.deeds.fights, repeats += one.deeds.repeats;
	std::string line =
		print("%4d %5d %6d %5d %6lld %6d %6d %7d %8d %5d", evening.day, evening.level, evening.heroLevel, evening.post,
			  (long long)evening.power, evening.stages, fights, repeats, evening.trophies, evening.rank);
	for (const Kind &kind : kinds) {
		Flow sum;
		for (const Evening &one : since)
			sum.earned += one.flows.at(kind.type).earned, sum.spent += one.flows.at(kind.type).spent;
		line += print(" | %6s %6s %6s", shortly(sum.earned).c_str(), shortly(sum.spent).c_str(),
					  shortly(evening.flows.at(kind.type).left).c_str());
	}
	return line + "\n";
}

std::string joinedOf(const std::vector<Evening> &evenings)
{
	const Value heroes = engine::readTable("tables/server/hero_template"), texts = engine::readTable("texts/en");
	std::string text = "joined";
	for (const Evening &one : evenings) {
		if (!one.joined.empty())
			text += print(" | day %d:", one.day);
		for (int heroID : one.joined)
			text += " " + texts[heroes[heroID]["name"]].toText();
	}
	return text + "\n";
}

std::string sourcesOf(const Steward &steward, int days)
{
	std::string text;
	// Opened things get a row too, under the number behind the 6 characters of "thing ", so that
	// one sees where they came from.
	std::vector<std::pair<int64_t, std::string>> rows;
	for (const Kind &kind : kinds)
		rows.emplace_back(10000 + kind.type, kind.name);
	for (auto &[source, things] : steward.sources())
		if (source.starts_with("thing "))
			rows.emplace_back(std::atoll(source.c_str() + 6), source);
	for (auto &[id, name] : rows) {
		std::vector<std::pair<int64_t, std::string>> all;
		int64_t sum = 0;
		for (auto &[request, things] : steward.sources())
			if (auto found = things.find(id); found != things.end())
				all.emplace_back(found->second, request), sum += found->second;
		std::ranges::sort(all, std::greater());
		// The books run from the beginning, so days must be as many as were played, and not 0.
		// Under ten a day one decimal is kept: 25 in 10 days are 2.5.
		text += print("%-15s %7s a day:", name.c_str(),
					  sum < 10 * days ? print("%.1f", double(sum) / days).c_str() : shortly(sum / days).c_str());
		// Shares up to a fiftieth are left out: of 1,000, 20 is dropped and 21 told as 2%.
		for (auto &[amount, request] : all)
			if (amount * 50 > sum)
				text += print(" %s %lld%%", request.c_str(), (long long)(amount * 100 / sum));
		text += "\n";
	}
	return text;
}

} // namespace month
