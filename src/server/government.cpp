#include "server/government.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/affairWorth.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/income.h"
#include "server/kingdom.h"
#include "server/luck.h"

#include <algorithm>
#include <set>

// Affairs of state: people come to the throne hall with their troubles, one at a time, and the lord decides. Some come back later
// and tell what has become of it.
namespace server {

namespace {

constexpr int throneHall = 7;          // of the systems
constexpr int daily = 1;               // a quality
constexpr int freeAnswer = 1;          // a choice: A
constexpr int64_t summons = 226010010; // brings one more person each

const Value &rulesOf(const Player &player)
{
	return player.world().table("report_config")[1];
}

// The people outside and before the throne, opened for one answer. keep() writes it back and tells it.
class Audience {
public:
	struct Told { // what "reportSync" tells
		int64_t times = 0, maxTimes = 0, next = 0, decided = 0, waitingReport = 0;
		FIELDS(times, maxTimes, next, decided, waitingReport)
	} now;
	struct Sequel {
		int64_t eventID = 0, turn = 0; // comes as the so many-th person
		FIELDS(eventID, turn)
	};
	struct Kept {                   // what he needn't know
		int64_t called = 0;         // people so far
		std::vector<int64_t> heard; // the last matters
		std::vector<Sequel> sequels;
		FIELDS(called, heard, sequels)
	} kept;

	std::vector<Item> reward; // of all decisions of one answer
	bool isWise = false;

	explicit Audience(Player &of) : player(of), rules(rulesOf(of))
	{
		now.times = rules["times"].toWhole(); // who comes for the first time is awaited
		engine::readRecord(std::as_const(of).state("reportSync"), now);
		engine::readRecord(std::as_const(of).state("report"), kept);
		now.maxTimes = rules["times"].toWhole();
		use(0);
		std::erase_if(kept.sequels, [this](const Sequel &one) { return !matter(one.eventID); });
		if (now.waitingReport && !matter(now.waitingReport)) // an update has taken it away
			now.waitingReport = choose();
	}

	void keep()
	{
		engine::writeRecord(player.state("report"), kept);
		engine::writeRecord(player.state("reportSync"), now);
		player.push("reportSync", engine::toRecord(now));
		if (isWise)
			tellPower(player);
	}
	Value answer(Value content)
	{
		content.set("reward", engine::toRecord(reward));
		content.set("isWise", isWise);
		keep();
		return content;
	}

	const Value &matter(int64_t eventID) const { return player.world().table("report_event")[eventID]; }
	const Value &waiting() const { return matter(now.waitingReport); }
	bool callIn() // false: there is nobody
	{
		if (!now.waitingReport && use(1))
			now.waitingReport = choose();
		return now.waitingReport != 0;
	}
	void decide(int choice)
	{
		const Value &one = waiting(), &chosen = one["choices"].at(choice);
		int share = houseShare(player, throneHall);
		std::vector<Item> brings = costs(chosen["reward"]);
		for (Item &thing : brings)
			thing.count = affairWorth(thing.type, thing.count, player.lord().playerLev, share);
		if (++now.decided % rules["wise"].toWhole(1) == 0) {
			isWise = true;
			addTo(brings, costs(rules["wiseReward"]));
		}
		if (chosen["next"])
			kept.sequels.push_back({.eventID = chosen["next"].toWhole(), .turn = kept.called + 2});
		now.waitingReport = 0;
		player.give(brings);
		addTo(reward, brings);
		player.happened({.what = DeedEnum::AFFAIR_DECIDED, .which = one["quality"].toWhole()});
	}

private:
	bool use(int64_t count)
	{
		CollectTimes outside{now.times, now.maxTimes, now.next, std::max<int64_t>(1, rules["interval"].toWhole())};
		int64_t used = outside.use(count, player.now());
		now.times = outside.times;
		now.next = outside.next;
		return used == count;
	}

	// Who comes next: somebody who was here before, the very first one, or whoever hasn't been heard for long.
	int64_t choose()
	{
		kept.called++;
		auto back = std::ranges::find_if(kept.sequels, [this](const Sequel &one) { return one.turn <= kept.called; });
		int64_t chosen = 0;
		if (back != kept.sequels.end()) {
			chosen = back->eventID;
			kept.sequels.erase(back);
		} else
			chosen = kept.called == 1 && matter(rules["first"].toWhole()) ? rules["first"].toWhole() : draw();
		kept.heard.push_back(chosen);
		return chosen;
	}
	int64_t draw()
	{
		if (auto rests = rules["rests"].toWhole(); std::ssize(kept.heard) > rests)
			kept.heard.erase(kept.heard.begin(), kept.heard.end() - rests);
		battle::NRand luck = luckOf(player, "affairs", kept.called);
		auto weights = engine::fromRecord<std::vector<int>>(rules["qualities"]);
		std::vector<int64_t> possible = matters(1 + int(drawByWeight(luck, weights)));
		if (possible.empty())
			possible = matters(daily);
		for (; possible.empty() && !kept.heard.empty(); possible = matters(daily))
			kept.heard.erase(kept.heard.begin());
		return possible[size_t(luck.RandomInt(1, int(possible.size()))) - 1];
	}
	std::vector<int64_t> matters(int quality) const // that begin something, and haven't been heard lately
	{
		const Value &all = player.world().table("report_event");
		std::set<int64_t> others(kept.heard.begin(), kept.heard.end());
		for (const Value &one : all.items())
			for (const Value &choice : one["choices"].items())
				others.insert(choice["next"].toWhole());
		std::vector<int64_t> found;
		for (auto [id, one] : all.entries())
			if (one["quality"] == quality && !others.contains(id.toWhole()))
				found.push_back(id.toWhole());
		return found;
	}

	Player &player;
	const Value &rules;
};

Answer reportNext(Player &player, const Value &)
{
	Audience audience(player);
	if (!isUnlocked(player, throneHall))
		return Answer::refused("WRONG_PARAMETER");
	if (!audience.callIn())
		return Answer::refused("REPORT_NONE");
	audience.keep();
	return Value::table({{"eventID", audience.now.waitingReport}});
}

Answer reportDecide(Player &player, const Value &asked)
{
	Audience audience(player);
	int64_t known = asked["decided"].toWhole(), eventID = audience.now.waitingReport;
	if (known < audience.now.decided) // a second tap
		return {};
	const Value &choice = audience.waiting()["choices"].at(asked["choice"].toInt());
	if (!isUnlocked(player, throneHall) || known != audience.now.decided || !choice)
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay(costs(choice["cost"])))
		return Answer::refused("NOT_ENOUGH");
	audience.decide(asked["choice"].toInt());
	return audience.answer(Value::table({{"eventID", eventID}, {"choice", asked["choice"]}}));
}

Answer reportMinister(Player &player, const Value &asked)
{
	Audience audience(player);
	int64_t from = audience.now.decided, known = asked["decided"].toWhole();
	if (known < from) // a second tap
		return {};
	if (!isUnlocked(player, throneHall) || known != from || !houseShare(player, throneHall))
		return Answer::refused("WRONG_PARAMETER");
	if (!audience.callIn())
		return Answer::refused("REPORT_NONE");
	while (audience.callIn() && audience.waiting()["quality"] == daily)
		audience.decide(freeAnswer);
	Value content = Value::table({{"count", audience.now.decided - from}});
	if (audience.now.decided > from)
		return audience.answer(content);
	audience.keep();
	return content;
}

Answer reportRecover(Player &player, const Value &asked)
{
	Audience audience(player);
	int64_t count = asked["count"].toWhole();
	if (!isUnlocked(player, throneHall) || count < 1 || count > audience.now.maxTimes)
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{ResourceTypeEnum::ITEM, summons, count}}))
		return Answer::refused("NOT_ENOUGH");
	audience.now.times += count; // also beyond those who come by themselves
	audience.keep();
	return {};
}

// --- for developers

Answer callAffair(Player &player, const Value &args)
{
	Audience audience(player);
	audience.now.waitingReport = argument(args, 1, "eventID").toWhole();
	audience.now.times = argument(args, 2, "times").toWhole(audience.now.times);
	audience.keep();
	return {};
}
const Command affairCommands[] = {
	{"callAffair", "{eventID = N, times = N}  who stands before the throne, or 0, and how many wait", callAffair}};

const Register government{{.name = "government",
						   .requests = {{"reportNext", reportNext},
										{"reportDecide", reportDecide},
										{"reportMinister", reportMinister},
										{"reportRecover", reportRecover}},
						   .load = [](Player &player) { Audience(player).keep(); }}};

} // namespace

int64_t governmentPower(Player &player)
{
	const Value &rules = rulesOf(player);
	int64_t decided = std::as_const(player).state("reportSync")["decided"].toWhole();
	return std::min(decided / rules["wise"].toWhole(1) * rules["wisePower"].toWhole(), rules["mostPower"].toWhole());
}

} // namespace server
