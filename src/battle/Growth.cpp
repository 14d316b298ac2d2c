/*
 * Works out which heroes a lord would bring to a stage, from the tables and the starting account.
 * partyAt follows the chapters back to find the stages won before it, puts their rewards into a
 * Purse, has one stage repeated until the lord's level would open the chapter, and spends the
 * result on hero levels. The order matters: chests need the full set of won stages, and the
 * levelling needs everything earned.
 */
#include "battle/Growth.h"

#include "engine/files/Table.h"

#include <algorithm>
#include <map>

using engine::Value;

namespace battle {

namespace {

constexpr int lordLevel = 1, chapterWon = 3; // kinds of conditions
constexpr int experience = 4, hero = 98;     // of things
constexpr size_t places = 5;

} // namespace

// What has been earned: heroes, and amounts by [type, id].
struct Growth::Purse {
	std::vector<Value> heroes;
	std::map<std::pair<int, int64_t>, int64_t> amounts;

	// An entry is [type, id, amount]. A hero joins once at level 1, whatever his amount; other
	// things are summed.
	void take(const Value &things)
	{
		for (const Value &one : things.items())
			if (one.at(1) == hero)
				heroes.push_back(Value::table({{"heroID", one.at(2)}, {"level", 1}, {"quality", 1}}));
			else
				amounts[{one.at(1).toInt(), one.at(2).toWhole()}] += one.at(3).toWhole();
	}
	// All or nothing: the first pass only checks, so a failed payment takes nothing. An empty need
	// returns false, which ends the levelling in partyAt at a level without needRes.
	bool pay(const Value &need)
	{
		for (const Value &one : need.items())
			if (amounts[{one.at(1).toInt(), one.at(2).toWhole()}] < one.at(3).toWhole())
				return false;
		for (const Value &one : need.items())
			amounts[{one.at(1).toInt(), one.at(2).toWhole()}] -= one.at(3).toWhole();
		return !need.empty();
	}
};

Growth::Growth()
	: sections_(engine::readTable("tables/server/main_section")), chapters_(engine::readTable("tables/server/main_chapter")),
	  levels_(engine::readTable("tables/server/hero_level")), lords_(engine::readTable("tables/server/player_level")),
	  battles_(engine::readTable("tables/server/battle_section")), start_(engine::readTable("server/start")["account"])
{
}

std::vector<int> Growth::stages() const
{
	std::vector<int> all;
	for (const Value &chapter : chapters_.items())
		for (const Value &stage : chapter["sectionPrg"].items())
			all.push_back(stage.toInt());
	for (const Value &chapter : chapters_.items())
		for (const Value &stage : chapter["advanced"].items())
			all.push_back(stage.toInt());
	return all;
}

std::vector<int> Growth::eventStages() const
{
	std::vector<int> all;
	for (auto [stage, battle] : battles_.entries())
		if (battle["after"] && !sections_[stage])
			all.push_back(stage.toInt());
	return all;
}

void Growth::collectChapter(int chapter, std::set<int> &stages, std::set<int> &chapters) const
{
	// Each chapter is entered once, which also ends the recursion should chapters unlock each
	// other.
	if (!chapters.insert(chapter).second)
		return;
	for (const Value &stage : chapters_[chapter]["sectionPrg"].items())
		stages.insert(stage.toInt());
	for (const Value &condition : chapters_[chapter]["unlock"].items())
		if (condition.at(1) == chapterWon)
			collectChapter(condition.at(2).toInt(), stages, chapters);
}

// The stages before it in its chapter, and the chapters that open this one. A stage may name chapters that a lord should have
// behind him besides.
void Growth::collectBefore(int stage, std::set<int> &stages, std::set<int> &chapters) const
{
	const Value &chapter = chapters_[sections_[stage]["chapterID"].toInt()];
	for (const Value &condition : chapter["unlock"].items())
		if (condition.at(1) == chapterWon)
			collectChapter(condition.at(2).toInt(), stages, chapters);
	for (const Value &after : battles_[stage]["after"].items())
		collectChapter(after.toInt(), stages, chapters);
	// Stops at the stage itself; one that isn't in sectionPrg has the whole list before it.
	for (const Value &before : chapter["sectionPrg"].items()) {
		if (before == stage)
			break;
		stages.insert(before.toInt());
	}
}

// What it has paid that the lord is of that level: the best of these stages, won again and again.
void Growth::repeatUntil(int level, const std::set<int> &stages, Purse &purse) const
{
	int64_t need = 0, best = 0;
	auto worth = [this](int stage, const char *reward) {
		for (const Value &one : sections_[stage][reward].items())
			if (one.at(1) == experience)
				return one.at(3).toWhole();
		return int64_t(0);
	};
	for (int before = 1; before < level; before++)
		need += lords_[before]["levelUpExp"].toWhole();
	int stage = 0;
	for (int one : stages) {
		// First wins have paid their share already. If 1000 are needed, first wins give 400 and
		// the best repeat 250, the loop below runs three times.
		need -= worth(one, "rewardFDShow");
		if (int64_t again = worth(one, "rewardShow"); again > best)
			best = again, stage = one;
	}
	// Without a stage that pays experience best is 0, and the loop mustn't start, as need would
	// never fall.
	for (; best && need > 0; need -= best)
		purse.take(sections_[stage]["rewardShow"]);
}

Value Growth::partyAt(int stage) const
{
	std::set<int> won, chapters;
	collectBefore(stage, won, chapters);
	Purse purse;
	for (const Value &one : start_["lord"]["heroInfos"].items())
		purse.heroes.push_back(
			Value::table({{"heroID", one["heroID"]}, {"level", one["level"].toInt(1)}, {"quality", one["quality"].toInt(1)}}));
	for (auto [id, count] : start_["kept"]["resources"].entries()) // a resource's id is its type plus 10000
		purse.amounts[{int(id.toWhole() - 10000), id.toWhole()}] += count.toWhole();
	for (int one : won)
		purse.take(sections_[one]["rewardFDShow"]);
	for (auto [id, chapter] : chapters_.entries()) {
		int wonHere = 0;
		for (const Value &one : chapter["sectionPrg"].items())
			wonHere += int(won.count(one.toInt()));
		for (const Value &chest : chapter["progressReward"].items())
			if (chest.at(1).toInt() <= wonHere)
				purse.take(chest.at(2).at(2));
	}
	int level = 0, own = sections_[stage]["chapterID"].toInt();
	// Only the set of stages shrinks, for repeatUntil; their rewards and chests are already in the
	// purse.
	std::erase_if(won, [&](int one) { return sections_[one]["chapterID"] == own; }); // he came to the chapter without them
	chapters.insert(own);
	for (int chapter : chapters)
		for (const Value &condition : chapters_[chapter]["unlock"].items())
			if (condition.at(1) == lordLevel)
				level = std::max(level, condition.at(2).toInt());
	repeatUntil(level, won, purse);
	// Starting heroes come first, so they keep their places. As the cut precedes the levelling,
	// nothing is spent on heroes left out.
	if (purse.heroes.size() > places)
		purse.heroes.resize(places);
	auto weakest = [&]() -> Value & {
		return *std::min_element(purse.heroes.begin(), purse.heroes.end(),
								 [](const Value &a, const Value &b) { return a["level"].toInt() < b["level"].toInt(); });
	};
	// Ties go to the first, so levels rise evenly: 1, 1, 2 becomes 2, 1, 2 and then 2, 2, 2. It
	// ends as soon as the weakest can't be paid for. The check for empty must come first, since
	// weakest needs at least one hero.
	while (!purse.heroes.empty() && purse.pay(levels_[weakest()["level"].toInt()]["needRes"]))
		weakest().set("level", weakest()["level"].toInt() + 1);
	Value party = Value::list();
	for (Value &one : purse.heroes) {
		// Comes last, so the stage's own fields replace even a level just paid for.
		for (auto [field, value] : battles_[stage]["comesWith"].entries())
			one.set(field, value);
		one.set("posID", party.size() + 1);
		party.push(one);
	}
	return Value::table({{"heroInfos", party}});
}

} // namespace battle
