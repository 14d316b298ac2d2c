#include "battle/Growth.h"

#include "engine/files/Table.h"

#include <algorithm>
#include <map>

using engine::Value;

namespace battle {

namespace {

constexpr int chapterWon = 3, hero = 98; // kinds of conditions and of things
constexpr size_t places = 5;

} // namespace

// What has been earned: heroes, and amounts by [type, id].
struct Growth::Purse {
	std::vector<Value> heroes;
	std::map<std::pair<int, int64_t>, int64_t> amounts;

	void take(const Value &things)
	{
		for (const Value &one : things.items())
			if (one.at(1) == hero)
				heroes.push_back(Value::table({{"heroID", one.at(2)}, {"level", 1}, {"quality", 1}}));
			else
				amounts[{one.at(1).toInt(), one.at(2).toWhole()}] += one.at(3).toWhole();
	}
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
	  levels_(engine::readTable("tables/server/hero_level")), battles_(engine::readTable("tables/server/battle_section")),
	  start_(engine::readTable("server/start")["account"])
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

void Growth::collectChapter(int chapter, std::set<int> &stages, std::set<int> &chapters) const
{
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
	for (const Value &before : chapter["sectionPrg"].items()) {
		if (before == stage)
			break;
		stages.insert(before.toInt());
	}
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
	if (purse.heroes.size() > places)
		purse.heroes.resize(places);
	auto weakest = [&]() -> Value & {
		return *std::min_element(purse.heroes.begin(), purse.heroes.end(),
								 [](const Value &a, const Value &b) { return a["level"].toInt() < b["level"].toInt(); });
	};
	while (!purse.heroes.empty() && purse.pay(levels_[weakest()["level"].toInt()]["needRes"]))
		weakest().set("level", weakest()["level"].toInt() + 1);
	Value party = Value::list();
	for (Value &one : purse.heroes) {
		one.set("posID", party.size() + 1);
		party.push(one);
	}
	return Value::table({{"heroInfos", party}});
}

} // namespace battle
