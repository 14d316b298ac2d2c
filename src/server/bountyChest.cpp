#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"
#include "server/campaign.h"
#include "server/competition.h"
#include "server/luck.h"
#include "server/tasks.h"

#include <algorithm>

// Chests that open when their task is done. Each stands in a place of its own, which rests after a claim; after some claims comes
// one of the elements' great chests. One place is the alliance's: its chest is filled by its members only, and sleeps for a while
// when somebody goes from one alliance to another.
namespace server {

namespace {

enum ChestType { common = 1, competition, chapter }; // what it holds follows the ladder, or the campaign

struct Chest {
	int index = 0, chestID = 0;
	int state = 0; // BountyChestEnun
	int64_t progress = 0;
	int64_t cooldownTimestamp = 0; // until when its place rests; 0: it doesn't
	FIELDS(index, chestID, state, progress, cooldownTimestamp)
};

// What "bountyChestSync" tells, opened for one answer. keep() writes it back.
struct Chests {
	std::vector<Chest> chests;
	int nextElementId = 0, nextElementNum = 0; // the great chest that comes next, and after how many claims
	int refreshTimes = 0;                      // rests ended for crystals today
	int64_t freezeEndTime = 0;                 // until when the alliance's chest sleeps; 0: it doesn't
	FIELDS(chests, nextElementId, nextElementNum, refreshTimes, freezeEndTime)

	explicit Chests(Player &of) : player(of), rules(of.world().table("bounty_variable")[1])
	{
		engine::readRecord(std::as_const(of).state("bountyChestSync"), *this);
		if (!nextElementId) {
			nextElementId = rules["elements"].at(1).toInt();
			nextElementNum = rules["guarantees"].toInt();
		}
	}
	void keep() const { engine::writeRecord(player.state("bountyChestSync"), *this); }
	Chest *find(const Value &index)
	{
		auto found = std::find_if(chests.begin(), chests.end(), [&](const Chest &one) { return index == one.index; });
		return found == chests.end() ? nullptr : &*found;
	}
	const Value &row(int chestID) const { return player.world().table("bounty_chest")[chestID]; }

	// Places open with the lord's level, and wake when they have rested.
	std::vector<Chest> refresh()
	{
		std::vector<Chest> changed;
		int index = 0;
		for (const Value &condition : rules["places"].items())
			if (!find(++index) && isMet(player, condition)) {
				chests.push_back({.index = index, .chestID = choose(index)});
				changed.push_back(chests.back());
			}
		for (Chest &chest : chests)
			if (chest.cooldownTimestamp && chest.cooldownTimestamp <= player.now()) {
				chest.cooldownTimestamp = 0;
				changed.push_back(chest);
			}
		return changed;
	}
	// A task that nobody can do any more gives its place to another.
	void replaceDead()
	{
		for (Chest &chest : chests)
			if (canGiveWay(chest) && (!chest.chestID || !isOffered(player, row(chest.chestID))))
				replace(chest);
	}
	// While a chest rests, the day may run out of what it will ask for.
	std::vector<Chest> replaceUsedUp()
	{
		std::vector<Chest> changed;
		for (Chest &chest : chests)
			if (canGiveWay(chest) && chest.cooldownTimestamp &&
				(!chest.chestID || !isLeftToday(player, row(chest.chestID)["taskID"].toInt())) && replace(chest))
				changed.push_back(chest);
		return changed;
	}
	bool canGiveWay(const Chest &chest) const // great chests and the alliance's stay
	{
		return chest.state == BountyChestEnun::PROGRESS && !isAlliances(chest.index) && !row(chest.chestID)["style"];
	}
	bool replace(Chest &chest) // false: there is no other
	{
		int next = choose(chest.index);
		if (!next)
			return false;
		chest.chestID = next;
		chest.progress = 0;
		return true;
	}
	// Those come that have stayed away longest; one that stands somewhere already, or whose task he can't do yet or any more
	// today, waits.
	int choose(int index)
	{
		if (isAlliances(index))
			return rules["titanChest"].toInt();
		std::vector<int> open;
		for (auto [id, one] : player.world().table("bounty_chest").entries())
			if (!one["style"] && isOffered(player, one) && isLeftToday(player, one["taskID"].toInt()) &&
				(one["type"] != int(competition) || isLadderOpen(player.world(), rules["rest"].toWhole())) &&
				std::none_of(chests.begin(), chests.end(),
							 [chestID = id.toInt()](const Chest &chest) { return chest.chestID == chestID; }))
				open.push_back(id.toInt());
		Value state = player.state("bountyChest");
		int64_t turn = state["turn"].toWhole();
		state.set("turn", turn + 1);
		if (open.empty())
			return 0;
		if (!state["last"])
			state.set("last", Value::table()); // by chest, the turn after its own
		Value last = state["last"];
		auto turnAfter = [&](int chestID) { return last[chestID].toWhole(); };
		int64_t longest = turnAfter(*std::ranges::min_element(open, {}, turnAfter));
		std::erase_if(open, [&](int chestID) { return turnAfter(chestID) > longest; });
		int chosen = open[size_t(turn) % open.size()];
		last.set(chosen, turn + 1);
		return chosen;
	}
	int chooseNext(int index)
	{
		if (nextElementNum > 1 || isAlliances(index)) { // the great one comes with the next claim elsewhere
			nextElementNum = std::max(1, nextElementNum - 1);
			return choose(index);
		}
		std::vector<int> elements = engine::fromRecord<std::vector<int>>(rules["elements"]);
		auto now = std::find(elements.begin(), elements.end(), nextElementId);
		nextElementNum = rules["guarantees"].toInt();
		return std::exchange(nextElementId, now == elements.end() || now + 1 == elements.end() ? elements.front() : *(now + 1));
	}

	// --- the alliance's place
	bool isAlliances(int index) const { return rules["titanBoxID"] == index; }
	bool isAsleep(int index) const { return isAlliances(index) && (!player.lord().allianceID || freezeEndTime > player.now()); }
	bool followAlliance() // whether something has changed
	{
		Value last = player.state("bountyChest"); // {aid: of his last alliance}
		int64_t aid = player.lord().allianceID, before = last["aid"].toWhole();
		bool hasWoken = freezeEndTime && freezeEndTime <= player.now();
		if (hasWoken)
			freezeEndTime = 0;
		if (!aid || aid == before)
			return hasWoken;
		last.set("aid", aid);
		if (!before)
			return hasWoken;
		freezeEndTime = player.now() + rules["freeze"].toWhole();
		return true;
	}

	Player &player;
	const Value &rules;
};

// Some chests hold more the higher their owner stands in the arena, others the more lands he has freed.
const Value &shownIn(Player &player, const Value &row)
{
	const Value &shown = row["rewardShow"];
	int64_t step = row["type"] == int(competition) ? ladderRank(player.world(), player.lord().trophyNum)
				   : row["type"] == int(chapter)   ? freedLands(player) + 1
												   : 0;
	return step ? shown.at(std::min(step, int64_t(shown.size()))) : shown;
}

// All of what a chest shows, and one of the things that it may bring besides.
std::vector<Item> contentOf(Player &player, const Value &row)
{
	std::vector<Item> reward = costs(shownIn(player, row)), lucky = costs(row["lucky"]);
	if (lucky.empty())
		return reward;
	battle::NRand luck = luckOf(player, "bounty chest", player.hasDone(DeedEnum::CHEST_OPENED));
	reward.push_back(lucky[size_t(luck.RandomInt(0, int(lucky.size()) - 1))]);
	return reward;
}

void tell(Player &player, const std::vector<Chest> &changed)
{
	if (!changed.empty())
		player.push("bountyChestUpdate", Value::table({{"chests", engine::toRecord(changed)}}));
}

void load(Player &player)
{
	Chests all(player);
	all.followAlliance();
	all.refresh();
	all.replaceDead();
	all.keep();
}

void newDay(Player &player)
{
	Chests all(player);
	all.refreshTimes = 0;
	all.refresh();
	all.replaceDead();
	all.keep();
	player.push("bountyChestSync", player.state("bountyChestSync").clone());
}

void count(Player &player, const Happening &deed)
{
	Chests all(player);
	if (all.followAlliance()) {
		all.keep();
		player.push("bountyChestSync", player.state("bountyChestSync").clone());
	}
	std::vector<Chest> changed = all.refresh();
	for (Chest &chest : all.chests) {
		Quest quest{chest.chestID, chest.progress, chest.state};
		if (chest.cooldownTimestamp || all.isAsleep(chest.index) ||
			!countQuest(player, quest, all.row(chest.chestID)["taskID"].toInt(), deed))
			continue;
		chest.progress = quest.progress;
		chest.state = quest.state;
		changed.push_back(chest);
	}
	if (deed.what == DeedEnum::TASK_DONE || deed.what == DeedEnum::TOUR_MADE)
		std::ranges::copy(all.replaceUsedUp(), std::back_inserter(changed));
	if (changed.empty())
		return;
	all.keep();
	tell(player, changed);
}

Answer bountyChestReward(Player &player, const Value &asked)
{
	Chests all(player);
	Chest *chest = all.find(asked["index"]);
	if (!chest || chest->state != BountyChestEnun::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	std::vector<Item> reward = contentOf(player, all.row(chest->chestID));
	int next = all.chooseNext(chest->index);
	*chest = {.index = chest->index, .chestID = next, .cooldownTimestamp = player.now() + all.rules["rest"].toWhole()};
	Value now = engine::toRecord(*chest);
	all.keep();
	player.give(reward);
	player.happened({.what = DeedEnum::CHEST_OPENED});
	return Value::table({{"reward", engine::toRecord(reward)},
						 {"chest", now},
						 {"nextElementId", all.nextElementId},
						 {"nextElementNum", all.nextElementNum}});
}

// Its rest ends at once, for crystals by the hour.
Answer bountyChestCooldown(Player &player, const Value &asked)
{
	constexpr int64_t hour = 3600;
	Chests all(player);
	Chest *chest = all.find(asked["index"]);
	if (!chest || all.isAsleep(chest->index) || all.refreshTimes >= all.rules["fefreshTime"].toInt())
		return Answer::refused("WRONG_PARAMETER");
	int64_t left = std::max<int64_t>(0, chest->cooldownTimestamp - player.now());
	int64_t cost = (left * all.rules["cost"].toWhole() + hour - 1) / hour;
	if (!player.pay({{.type = ResourceTypeEnum::CRYSTAL, .count = cost}}))
		return Answer::refused("NOT_ENOUGH");
	Chests now(player); // what has been paid may count for other chests
	chest = now.find(asked["index"]);
	chest->cooldownTimestamp = 0;
	now.refreshTimes += left > 0;
	now.keep();
	return Value::table({{"chest", engine::toRecord(*chest)}, {"refreshTimes", now.refreshTimes}});
}

// --- for developers

// Of one place's chest, or without an index of all.
Answer addProgress(Player &player, const Value &args)
{
	int wanted = argument(args, 1, "index").toInt();
	int64_t more = argument(args, 2, "progress").toWhole(1);
	Chests all(player);
	std::vector<Chest> changed;
	for (Chest &chest : all.chests) {
		const Value &task = player.world().table("task")[all.row(chest.chestID)["taskID"]];
		if ((wanted && chest.index != wanted) || chest.state != BountyChestEnun::PROGRESS || !task)
			continue;
		int64_t aim = std::max<int64_t>(1, task["aimParam"].toWhole());
		chest.progress = std::clamp<int64_t>(chest.progress + more, 0, aim);
		if (chest.progress == aim)
			chest.state = BountyChestEnun::COMPLETE;
		changed.push_back(chest);
	}
	all.keep();
	tell(player, changed);
	return {};
}
Answer addElementNum(Player &player, const Value &args) // the great chest comes so many claims sooner
{
	Chests all(player);
	all.nextElementNum = std::max(1, all.nextElementNum - argument(args, 1, "num").toInt(1));
	all.keep();
	player.push("bountyChestSync", player.state("bountyChestSync").clone());
	return {};
}
const Command chestCommands[] = {{"addBountyChestProgress", "{index = N, progress = N}", addProgress},
								 {"addBountyChestElementNum", "{num = N}", addElementNum}};

const Register bountyChest{{.name = "bountyChest",
							.requests = {{"bountyChestReward", bountyChestReward}, {"bountyChestCooldown", bountyChestCooldown}},
							.load = load,
							.heard = count,
							.playerNewDay = newDay}};

} // namespace

} // namespace server
