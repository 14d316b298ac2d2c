/*
 * Keeps a player's list of lifelong goals, one entry for each chain that has opened to him.
 * Loading and deeds work alike: the list is read from the state "achievementDataSync" as a copy,
 * its entries are changed with the help of the quest functions, and keep() writes the whole list
 * back. A finished goal waits as COMPLETE until the player asks for its reward, which also puts
 * the chain's next goal in its place.
 */
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/tasks.h"

#include <algorithm>

// What a lord achieves in all his life: chains, of which he sees one goal after another.
namespace server {

namespace {

// One chain of the list: achievementType names the chain, curAchievementID the goal it has come
// to. The entry stays after the last goal is rewarded, since addOpened() would otherwise begin the
// chain again.
struct Achievement {
	int achievementType = 0, curAchievementID = 0;
	int64_t progress = 0;
	int state = 0; // QuestStateEnum
	FIELDS(achievementType, curAchievementID, progress, state)
};
using Achievements = std::vector<Achievement>;

const Value &rowOf(Player &player, int achievementID)
{
	return player.world().table("achievement")[achievementID];
}

Achievements achievementsOf(Player &player)
{
	return engine::fromRecord<Achievements>(std::as_const(player).state("achievementDataSync")["achievementData"]);
}
void keep(Player &player, const Achievements &all)
{
	player.state("achievementDataSync").set("achievementData", engine::toRecord(all));
}

// What he has done before counts.
Achievement begin(Player &player, int achievementID)
{
	const Value &row = rowOf(player, achievementID);
	Quest quest = beginQuest(player, achievementID, row["taskID"].toInt());
	return {row["achievementType"].toInt(), achievementID, quest.progress, quest.state};
}

// Chains come when the lord can go where they are done.
bool addOpened(Player &player, Achievements &all)
{
	size_t before = all.size();
	for (auto [id, row] : player.world().table("achievement").entries()) {
		// The test looks for the chain and not for the goal, so a lord who has come to its third
		// goal isn't given the first one anew.
		bool isThere = std::any_of(all.begin(), all.end(),
								   [&, type = row["achievementType"].toInt()](auto &one) { return one.achievementType == type; });
		if (row["isFirst"].toBool() && !isThere && isOffered(player, row))
			all.push_back(begin(player, id.toInt()));
	}
	return all.size() != before;
}

// An update may have lowered a goal to what he had already done, or below.
bool finishLowered(Player &player, Achievements &all)
{
	bool isAny = false;
	for (Achievement &one : all) {
		// With an aim lowered from 20 to 10, a progress of 12 becomes 10 and the goal COMPLETE. A
		// goal without an aim, one still short of it and one that isn't in PROGRESS stay as they
		// are.
		int64_t aim = player.world().table("task")[rowOf(player, one.curAchievementID)["taskID"]]["aimParam"].toWhole();
		if (one.state != QuestStateEnum::PROGRESS || !aim || one.progress < aim)
			continue;
		one.progress = aim;
		one.state = QuestStateEnum::COMPLETE;
		isAny = true;
	}
	return isAny;
}

void load(Player &player)
{
	Achievements all = achievementsOf(player);
	// On a line of its own, as both steps must run: behind the || it would be skipped whenever a
	// chain had opened.
	bool isLowered = finishLowered(player, all);
	if (addOpened(player, all) || isLowered)
		keep(player, all);
}

void count(Player &player, const Happening &deed)
{
	Achievements all = achievementsOf(player), changed;
	for (Achievement &one : all) {
		Quest quest{one.curAchievementID, one.progress, one.state};
		if (!countQuest(player, quest, rowOf(player, one.curAchievementID)["taskID"].toInt(), deed))
			continue;
		one.progress = quest.progress;
		one.state = quest.state;
		changed.push_back(one);
	}
	// Counting comes first, so a chain opened by this deed starts with what beginQuest() finds and
	// doesn't go through countQuest() for the same deed.
	bool hasNew = opensTasks(deed) && addOpened(player, all);
	if (changed.empty() && !hasNew)
		return;
	keep(player, all);
	// New chains are told with the whole list, which holds the changed entries too; otherwise each
	// changed entry goes out alone.
	if (hasNew)
		player.push("achievementDataSync", player.state("achievementDataSync").clone());
	else
		for (const Achievement &one : changed)
			player.push("achievementDataUpdate", Value::table({{"achievementData", engine::toRecord(one)}}));
}

Answer reqGetAchievementReward(Player &player, const Value &asked)
{
	int achievementID = asked["achievementID"].toInt();
	Achievements all = achievementsOf(player);
	auto found = std::find_if(all.begin(), all.end(), [&](auto &one) { return one.curAchievementID == achievementID; });
	if (found == all.end() || found->state != QuestStateEnum::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	// The entry is overwritten in place, so the reward below must be looked up by achievementID:
	// found may already show the next goal. A chain whose next is 0 ends here and keeps its last
	// goal as REWARDED.
	int next = rowOf(player, achievementID)["next"].toInt();
	if (next)
		*found = begin(player, next);
	else
		found->state = QuestStateEnum::REWARDED;
	Value now = engine::toRecord(*found);
	// Written back before the reward is given, so that this goal no longer stands there as
	// COMPLETE when give() runs.
	keep(player, all);
	player.give(costs(rowOf(player, achievementID)["reward"]));
	return Value::table({{"achievementData", now}});
}

Answer reqAchievementProgress(Player &player, const Value &)
{
	player.push("achievementDataSync", player.state("achievementDataSync").clone());
	return Value::table();
}

// --- for developers

// The goals that he sees now, all or one.
Answer finish(Player &player, const Value &args)
{
	// 0, when no achievementID comes with the command, means all of them.
	int wanted = argument(args, 1, "achievementID").toInt();
	Achievements all = achievementsOf(player);
	for (Achievement &one : all) {
		Quest quest{one.curAchievementID, one.progress, one.state};
		if ((wanted && wanted != one.curAchievementID) ||
			!finishQuest(player, quest, rowOf(player, one.curAchievementID)["taskID"].toInt()))
			continue;
		one.progress = quest.progress;
		one.state = quest.state;
	}
	keep(player, all);
	return reqAchievementProgress(player, {});
}
const Command finishAll{"finishAllAchievement", "", [](Player &player, const Value &) { return finish(player, {}); }};
const Command finishOne{"finishAchievement", "{achievementID = N}", finish};

const Register achievement{
	{.name = "achievement",
	 .requests = {{"reqGetAchievementReward", reqGetAchievementReward}, {"reqAchievementProgress", reqAchievementProgress}},
	 .load = load,
	 .heard = count}};

} // namespace

} // namespace server
